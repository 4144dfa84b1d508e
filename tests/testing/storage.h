#pragma once
#include "data/databaseworker.h"
#include "upkeep/backups.h"
#include "upkeep/posprofiles.h"
#include "upkeep/prefs.h"

/// A program's folder and all that writes there, without a session.
struct Storage
{
    explicit Storage(const QString &base) : folders(ensureDataFolder(base)), prefs(folders.support) {}

    const ProgramFolders folders;
    const PosProfiles profiles{folders.data};
    Prefs prefs;
    DatabaseWorker worker;
    Backups backups{folders, prefs, worker};
};
