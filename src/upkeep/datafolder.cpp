/*
 * Decides in which folders the program keeps its data, makes them, and builds the paths below the
 * data folder. `ensureDataFolder` comes first, and the `data` folder it returns is what
 * `lockDataFolder` and the path functions expect. The paths of a shop's database and pictures are
 * both built on `posFolder`, so its check of the id covers them too.
 */
#include "upkeep/datafolder.h"
#include "base/background.h"
#include "base/files.h"
#include "platform/folders.h"
#include <QDir>

static QString known(const QString &folder, const char *refusal)
{
    if (folder.isEmpty())
        throw Failure(QString::fromLatin1(refusal));
    return folder;
}

static ProgramFolders machineFolders()
{
    const QString documents = known(documentsFolder(), QT_TRID_NOOP("Unable to get application documents directory"));
    const QString support = known(applicationSupportFolder(), QT_TRID_NOOP("Unable to get application support directory"));
    const QString environment = QStringLiteral(TALVORO_ENVIRONMENT);
    // Development keeps the data among the user's documents; only Production uses the folder for
    // program data.
    if (environment == QLatin1String("Development"))
        return {documents, support, documents};
    if (environment == QLatin1String("Production"))
        return {programDataFolder(), support, documents};
    throw Failure({Failure::key(QStringLiteral("Missing data path for env")), Failure::fixed(QStringLiteral(" (%1)").arg(environment))});
}

ProgramFolders ensureDataFolder(const QString &base)
{
    const QString own = QDir(base).absolutePath();
    // With the base "/tmp/t" the data goes to "/tmp/t/Talvoro-POS", the preferences to
    // "/tmp/t/Preferences" and the backups to "/tmp/t".
    ProgramFolders folders = base.isEmpty() ? machineFolders() : ProgramFolders{own, own + QStringLiteral("/Preferences"), own};
    makeFolder(folders.data);
    makeFolder(folders.support);
    // A new account may lack it. Only backups need it, and they say so; it may lie on a server that doesn't answer.
    runOn(*QThreadPool::globalInstance(), [documents = folders.documents] { QDir().mkpath(documents); });
    // Until here `data` was the parent, which had to exist first. Only the program's own subfolder
    // is made as a shared one.
    folders.data += QStringLiteral("/Talvoro-POS");
    if (!makeSharedFolder(folders.data))
        throw pathFailure("folder cannot be made", folders.data);
    return folders;
}

std::unique_ptr<FileLock> lockDataFolder(const QString &dataFolder)
{
    const QString path = dataFolder + QStringLiteral("/program.lock");
    auto lock = std::make_unique<FileLock>(path);
    if (lock->state() == FileLock::HeldByAnother)
        throw Failure(QStringLiteral("program already running"));
    if (lock->state() == FileLock::Impossible)
        throw pathFailure("file cannot be written", path);
    return lock;
}

bool isPosId(const QString &text)
{
    // A colon names another drive, and Windows drops dots and blanks at the end of a name.
    static const QString separators = QStringLiteral("/\\:");
    // "POS-1" passes. An empty text, "a/b", "C:" and control characters are refused, and so is
    // "..", which would lead to the parent folder, because it ends with a dot.
    return !text.isEmpty() && !text.endsWith(u'.') && !text.endsWith(u' ') &&
           std::none_of(text.begin(), text.end(), [](QChar c) { return c < u' ' || separators.contains(c); });
}

QString localSettingsJsonPath(const QString &dataFolder) { return dataFolder + QStringLiteral("/settings.json"); }

QString posFolder(const QString &dataFolder, const QString &posId)
{
    if (!isPosId(posId))
        throw pathFailure("invalid profile", posId);
    return dataFolder + u'/' + posId;
}

QString posDatabasePath(const QString &dataFolder, const QString &posId)
{
    return posFolder(dataFolder, posId) + QStringLiteral("/pos.db");
}

QString posPicturesFolder(const QString &dataFolder, const QString &posId)
{
    return posFolder(dataFolder, posId) + QStringLiteral("/Pictures");
}
