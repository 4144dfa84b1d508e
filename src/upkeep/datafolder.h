#pragma once
#include "platform/files.h"
#include <memory>

/// Where everything of the program lies.
struct ProgramFolders
{
    QString data;      ///< "settings.json" and a folder for each shop, shared by all accounts of the machine
    QString support;   ///< the preferences of this account
    QString documents; ///< takes the backups until the user chooses another folder
};

/// The program's folders on this machine, made when they are missing. With a base everything lies in that folder alone: a
/// second installation, or a test.
ProgramFolders ensureDataFolder(const QString &base = qEnvironmentVariable("TALVORO_FOLDER"));

/// Keeps a second program out of the data folder while the result lives; throws when another one is running there.
std::unique_ptr<FileLock> lockDataFolder(const QString &dataFolder);

/// What lies in the data folder. A profile's id is the name of its folder, so these refuse an id that would lead elsewhere.
QString localSettingsJsonPath(const QString &dataFolder);
QString posFolder(const QString &dataFolder, const QString &posId);
QString posDatabasePath(const QString &dataFolder, const QString &posId);
QString posPicturesFolder(const QString &dataFolder, const QString &posId);
bool isPosId(const QString &text);
