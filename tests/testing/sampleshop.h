/*
 * Builds a ready shop below a data folder. The settings get a name and a language, the user gets
 * the first role that is read, and the first-run setup takes both together with a new profile's
 * database path. Every step on the worker is waited for before the profile becomes current.
 */
#pragma once
#include "data/repository.h"
#include "upkeep/datafolder.h"
#include "upkeep/firstrun.h"
#include "upkeep/posprofiles.h"

/// An English shop with one user, "admin" with the password "secret".
inline QString makeShop(const ProgramFolders &folders, const QString &name)
{
    DatabaseWorker worker;
    Settings settings = initializeDataWorker(worker, folders.data).result();
    settings.posName = name;
    // The call of first() needs at least one match, so this query and the one for the role rely on
    // records being there already.
    settings.defaultLanguageId =
        worker.runOnDatabaseWorker([](DatabaseService &db) { return readRecords<Language>(db, "WHERE countryCode = 'US'").first().id; })
            .result();
    User admin;
    admin.firstName = "Admin";
    admin.username = "admin";
    admin.role = worker.runOnDatabaseWorker([](DatabaseService &db) { return readRecords<Role>(db).first(); }).result();
    const PosProfiles profiles(folders.data);
    const QString posId = profiles.createPosProfile();
    completeFirstRunSetup(worker, admin, "secret", settings, posDatabasePath(folders.data, posId)).waitForFinished();
    worker.closePosDatabase().waitForFinished();
    profiles.setCurrentPos(posId);
    return posId;
}
