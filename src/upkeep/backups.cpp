#include "upkeep/backups.h"
#include "base/files.h"
#include "base/numbers.h"
#include "data/databaseservice.h"
#include "platform/files.h"
#include "upkeep/databasecopy.h"
#include "upkeep/posprofiles.h"
#include "upkeep/prefs.h"
#include <QCoroFuture>
#include <QDir>
#include <QPointer>
#include <QStorageInfo>
#include <limits>
#include <numeric>

static const QString backupName = QStringLiteral("Backup-");
static const QString unfinished = QStringLiteral(".part");
static const QString originFile = QStringLiteral("/origin.txt");

static constexpr int fewestBackups = 3;            ///< however little room there is
static constexpr qint64 roomForSales = 50'000'000; ///< bytes that no backup takes

// Keys of the preferences, the same for all users.
static const QString maxNumberKey = QStringLiteral("max_number");
static const QString periodKey = QStringLiteral("save_period");
static const QString pathKey = QStringLiteral("default_path");

Backups::Backups(const ProgramFolders &folders, Prefs &prefs, DatabaseWorker &worker, QObject *parent)
    : QObject(parent), m_folders(folders), m_prefs(prefs), m_worker(worker)
{}

Backups::~Backups() { m_isEnding = true; }

/// A stored setting. One that is missing is stored with its default; one that makes no sense is read as the default.
template <class T, class IsValid> static T loadSetting(Prefs &prefs, const QString &key, const T &fallback, IsValid isValid)
{
    if (!prefs.containsKey(key))
        prefs.set(key, fallback);
    const auto stored = prefs.value(key).as<T>();
    return stored && isValid(*stored) ? *stored : fallback;
}

int Backups::loadMaxBackupNumber()
{
    return int(loadSetting(m_prefs, maxNumberKey, qint64(100), [](qint64 number) { return number >= 1 && number <= 1000; }));
}

int Backups::loadAutoBackupPeriod()
{
    return int(loadSetting(m_prefs, periodKey, qint64(60), [](qint64 minutes) { return minutes >= 1 && minutes <= INT_MAX; }));
}

QString Backups::loadDefaultBackupPath()
{
    return loadSetting(m_prefs, pathKey, m_folders.documents, [](const QString &path) { return !path.trimmed().isEmpty(); });
}

/// Whoever restores a backup replaces the data folder, and with it what lies in it.
static void refuseInside(const QString &dataFolder, const QString &folder)
{
    const auto place = [](const QString &path) { return QDir(path).canonicalPath() + u'/'; };
    if (place(folder).startsWith(place(dataFolder), Qt::CaseInsensitive))
        throw Failure(QStringLiteral("backup folder among the data"));
}

QFuture<void> Backups::saveBackupSettings(const QString &maxNumber, const QString &period, const QString &path)
{
    const auto number = parseInteger(maxNumber), minutes = parseInteger(period);
    const auto check = [=, data = m_folders.data] {
        if (!number || !minutes || *number < 1 || *minutes < 1 || *minutes > INT_MAX)
            throw Failure(QStringLiteral("Backup number and save period must be valid positive numbers"));
        if (*number > 1000)
            throw Failure(QStringLiteral("Backup max number must be between 1 and 1000"));
        if (path.isEmpty())
            throw Failure({Failure::key(QStringLiteral("Invalid path")), Failure::fixed(QStringLiteral(" ()"))});
        if (!isExistingFolder(path))
            throw Failure(QStringLiteral("Selected backup path no longer exists. Please choose a new folder"));
        refuseInside(data, path);
    };
    return runOn(*QThreadPool::globalInstance(), check)
        .then(this,
              [=, this] {
                  m_prefs.set(pathKey, path);
                  m_prefs.set(maxNumberKey, *number);
                  return m_prefs.set(periodKey, *minutes);
              })
        .unwrap();
}

void Backups::schedulePeriodicAutoBackup()
{
    // A timer holds no more than 24 days.
    const std::chrono::milliseconds period =
        std::min<std::chrono::milliseconds>(std::chrono::minutes(loadAutoBackupPeriod()), std::chrono::milliseconds(INT_MAX));
    m_timer.callOnTimeout([this] { launch(makePeriodicBackup()); });
    m_timer.start(period);
}

QCoro::Task<> Backups::makePeriodicBackup()
{
    if (std::exchange(m_isPeriodicUnderWay, true)) // a slow disk: they would pile up, and whoever closes the program would wait for all
        co_return;
    const QPointer self = this;
    const QFuture<void> backup = makeBackupOfShops();
    QString problem;
    try {
        co_await backup;
    } catch (const std::exception &error) {
        qWarning("Periodic auto backup failed: %s", error.what());
        problem = messageOf(error);
    }
    if (!self)
        co_return;
    m_isPeriodicUnderWay = false;
    if (problem.isEmpty())
        m_isFailureKept = false;
    else if (!m_isFailureKept)
        emit periodicBackupFailed(problem);
}

QFuture<QString> Backups::makeManualBackup(const QString &folder, const std::function<void(const QString &)> &then)
{
    return m_thread.run([this, folder, then] {
        const QString place = isExistingFolder(folder) ? folder : m_folders.documents;
        refuseInside(m_folders.data, place);
        const QString backup = writeBackup(place + QStringLiteral("/talvoro_pos/Backups/Manual_Backups")).folder;
        if (then)
            then(backup);
        return backup;
    });
}

QString Backups::automaticBackupsFolder() { return automaticBackupsFolder(loadDefaultBackupPath()); }

QString Backups::automaticBackupsFolder(const QString &chosen) const
{
    const bool exists = isExistingFolder(chosen);
    if (!exists)
        qWarning("autoBackup: stored path \"%s\" no longer exists — falling back to documents dir", qUtf8Printable(chosen));
    return (exists ? chosen : m_folders.documents) + QStringLiteral("/talvoro_pos/Backups/Auto_Backups");
}

QFuture<QString> Backups::makeAutomaticBackup()
{
    return m_thread.run(
        [this, chosen = loadDefaultBackupPath(), maxNumber = loadMaxBackupNumber()] { return writeAutomaticBackup(chosen, maxNumber); });
}

QFuture<void> Backups::autoBackupOnClose() { return makeBackupOfShops(); }

/// What the list of shops says. One that is damaged is no reason to have no backup: the next start rebuilds it.
template <class Answer> static std::optional<Answer> askProfiles(const QString &dataFolder, Answer (PosProfiles::*question)() const)
{
    try {
        return (PosProfiles(dataFolder).*question)();
    } catch (const Failure &failure) {
        qWarning("%s", failure.what());
        return {};
    }
}

QFuture<void> Backups::makeBackupOfShops()
{
    return m_thread.run([this, isResting = m_isResting, chosen = loadDefaultBackupPath(), maxNumber = loadMaxBackupNumber()] {
        const std::optional<QStringList> shops = askProfiles(m_folders.data, &PosProfiles::posList);
        if (!isResting && (!shops || !shops->isEmpty()))
            writeAutomaticBackup(chosen, maxNumber);
    });
}

QFuture<bool> Backups::isSound(const QString &database)
{
    return m_thread.run([this, database] { return isWhole(database); });
}

bool Backups::isWhole(const QString &database) const
{
    return isSoundDatabase(database, [this] { return m_isEnding.load(); });
}

/// The number that a finished backup has in its name; 0 for any other folder.
static qint64 numberOfBackup(const QString &name)
{
    const QStringView digits = QStringView(name).sliced(std::min(name.size(), backupName.size()));
    const bool isBackup = name.startsWith(backupName) && digits.size() < 16 &&
                          std::all_of(digits.begin(), digits.end(), [](QChar c) { return c >= u'0' && c <= u'9'; });
    return isBackup ? digits.toLongLong() : 0;
}

/// Takes the name of a backup away first: a half deleted folder must not pass for one.
static void deleteBackup(const QString &path)
{
    const QString rest = path.endsWith(unfinished) ? path : path + unfinished;
    if ((rest != path && !QDir().rename(path, rest)) || !QDir(rest).removeRecursively())
        qWarning("Backup deletion failed: %s", qUtf8Printable(path));
}

/// What a backup says of where it was made: the machine and the data folder.
QByteArray Backups::origin() const { return QStringLiteral("%1 %2").arg(QSysInfo::machineHostName(), m_folders.data).toUtf8(); }

bool Backups::isOwn(const QString &backup) const
{
    if (QFile file(backup + originFile); file.open(QIODevice::ReadOnly))
        return file.readAll() == origin();
    const QString shop = askProfiles(m_folders.data, &PosProfiles::currentPos).value_or(QString()); // older versions didn't say it
    return !shop.isEmpty() && QFileInfo::exists(posFolder(backup, shop));
}

/// Newest first.
QStringList Backups::ownBackups(const QString &folder) const
{
    QStringList backups = QDir(folder).entryList({backupName + u'*'}, QDir::Dirs);
    backups.removeIf([&](const QString &name) { return numberOfBackup(name) == 0 || !isOwn(folder + u'/' + name); });
    std::sort(backups.begin(), backups.end(), [](const QString &a, const QString &b) { return numberOfBackup(a) > numberOfBackup(b); });
    for (QString &backup : backups)
        backup.prepend(folder + u'/');
    return backups;
}

/// Whether a backup has a shop's database free of damage. It has none of a younger shop.
bool Backups::hasWhole(const QString &database) const
{
    if (!QFile::exists(database))
        return false;
    const bool isGood = isWhole(database);
    addEmptyLogs(database);
    return isGood;
}

/// What can go of the own backups behind the newest `count`. Where the newest one holds a damaged database, the last older one that has it
/// whole stays as well.
QStringList Backups::surplus(const QString &folder, int count, QStringList damaged) const
{
    QStringList surplus;
    for (const QString &backup : ownBackups(folder).mid(count))
        if (damaged.removeIf([&](const QString &database) { return hasWhole(backup + database); }) == 0)
            surplus.append(backup);
    return surplus;
}

/// What a killed program has left. Younger ones may belong to another installation that is writing right now.
static void deleteUnfinished(const QString &folder)
{
    const qint64 yesterday = QDateTime::currentDateTime().addDays(-1).toMSecsSinceEpoch();
    for (const QString &name : QDir(folder).entryList({backupName + u'*' + unfinished}, QDir::Dirs)) {
        const qint64 number = numberOfBackup(name.chopped(unfinished.size()));
        if (number > 0 && number < yesterday)
            deleteBackup(folder + u'/' + name);
    }
}

/// All files and folders below `folder`, folders before what they hold.
static void listTree(const QString &folder, QFileInfoList &entries)
{
    for (const QFileInfo &entry :
         QDir(folder).entryInfoList(QDir::AllEntries | QDir::Hidden | QDir::System | QDir::NoDotAndDotDot | QDir::NoSymLinks)) {
        const QString path = entry.filePath();
        // Backups that the user keeps in here would copy themselves for ever. The rest belongs to the running program.
        static const QStringList leftOut{QStringLiteral("/talvoro_pos/Backups"), QStringLiteral(".lock"),      QStringLiteral(".part"),
                                         QStringLiteral("pos.db-journal"),       QStringLiteral("pos.db-wal"), QStringLiteral("pos.db-shm"),
                                         QStringLiteral("pos-before-update.db")};
        if (std::any_of(leftOut.begin(), leftOut.end(), [&](const QString &ending) { return path.endsWith(ending); }))
            continue;
        entries.append(entry);
        if (entry.isDir())
            listTree(path, entries);
    }
}

static qint64 sizeOf(const QFileInfoList &entries)
{
    return std::accumulate(entries.begin(), entries.end(), qint64(0),
                           [](qint64 sum, const QFileInfo &entry) { return sum + entry.size(); });
}

static qint64 sizeOf(const QString &folder)
{
    QFileInfoList entries;
    listTree(folder, entries);
    return sizeOf(entries);
}

/// Some network drives don't say how much is free.
static qint64 freeSpace(const QString &folder)
{
    const QStorageInfo disk(folder);
    return disk.bytesTotal() > 0 ? disk.bytesAvailable() : std::numeric_limits<qint64>::max();
}

/// Deletes the oldest own backups until the next one leaves as much free as an update of the shop takes, which is its size twice. None goes for
/// nothing.
void Backups::makeRoom(const QString &folder) const
{
    const qint64 size = sizeOf(m_folders.data), free = freeSpace(folder);
    qint64 missing = 3 * size + roomForSales - free;
    const QStringList backups = missing > 0 ? ownBackups(folder) : QStringList();
    if (backups.size() <= fewestBackups)
        return;
    QFileInfoList entries;
    listTree(backups.first(), entries);
    QStringList damaged;
    for (const QFileInfo &entry : entries)
        if (entry.fileName() == QLatin1String("pos.db") && !hasWhole(entry.filePath()))
            damaged.append(entry.filePath().sliced(backups.first().size()));
    const QStringList old = surplus(folder, fewestBackups, damaged);
    const auto sizeWith = [](qint64 sum, const QString &backup) { return sum + sizeOf(backup); };
    if (std::accumulate(old.begin(), old.end(), free, sizeWith) < size + roomForSales)
        return;
    for (auto oldest = old.rbegin(); missing > 0 && oldest != old.rend(); ++oldest) {
        missing -= sizeOf(*oldest); // the disk may tell it later
        deleteBackup(*oldest);
    }
}

QString Backups::writeAutomaticBackup(const QString &chosen, int maxNumber)
{
    const QString folder = automaticBackupsFolder(chosen);
    makeRoom(folder);
    const Written backup = writeBackup(folder);
    for (const QString &old : surplus(folder, maxNumber, backup.damaged))
        deleteBackup(old);
    return backup.folder;
}

/// The time, but later than all others: where the clock was put back, a new backup must not pass for the oldest.
static qint64 nextNumber(const QString &folder)
{
    qint64 newest = 0;
    for (QString name : QDir(folder).entryList(QDir::Dirs))
        newest = std::max(newest, numberOfBackup(name.remove(unfinished)));
    return std::max(QDateTime::currentMSecsSinceEpoch(), newest + 1);
}

/// On Windows a folder keeps its name while somebody reads in it, and a cloud drive may be sending what has just been written.
static void giveName(const QString &partial, const QString &target)
{
    constexpr std::chrono::seconds patience(20);
    if (!insist([&] { return QDir().rename(partial, target); }, patience))
        throw pathFailure("folder cannot be made", target);
}

Backups::Written Backups::writeBackup(const QString &kindFolder)
{
    Written backup;
    deleteUnfinished(kindFolder);
    makeFolder(kindFolder);
    if (freeSpace(kindFolder) < sizeOf(m_folders.data) + roomForSales)
        throw pathFailure("no room for a backup", kindFolder);
    qint64 number = nextNumber(kindFolder);
    const auto path = [&] { return kindFolder + u'/' + backupName + QString::number(number); };
    while (!QDir().mkdir(path() + unfinished) && QFileInfo::exists(path() + unfinished)) // another till has just taken it
        ++number;
    const QString target = path(), partial = target + unfinished;
    setProgress(0);
    try {
        backup.damaged = copyFolderTree(m_folders.data, partial);
        replaceFile(partial + originFile, origin());
        giveName(partial, target);
    } catch (...) {
        setProgress(-1);
        QDir(partial).removeRecursively();
        throw;
    }
    setProgress(-1);
    backup.folder = target;
    return backup;
}

/// A shop's first opening gives it a row of settings, without which it can't be opened again.
static bool hasSettings(const QString &database)
{
    return DatabaseService::openReadOnly(database)->selectWithArguments("SELECT 1 FROM Settings").next();
}

QStringList Backups::copyFolderTree(const QString &source, const QString &target)
{
    // A backup without a whole copy of the shop in use would pass for the latest good one.
    const QString current = askProfiles(source, &PosProfiles::currentPos).value_or(QString()),
                  currentDatabase = current.isEmpty() ? QString() : posDatabasePath(source, current);
    if (!current.isEmpty() && !QFile::exists(currentDatabase))
        throw Failure(QStringLiteral("database missing"));

    QStringList damaged;
    QFileInfoList entries;
    listTree(source, entries);
    const double size = 1 + double(sizeOf(entries));
    double copied = 0;

    makeFolder(target);
    for (const QFileInfo &entry : entries) {
        const QString from = entry.filePath(), to = target + from.sliced(source.size());
        const auto report = [&](double part) {
            if (m_isEnding)
                throw Failure(QStringLiteral("backup interrupted"));
            setProgress(int(100 * (copied + part * double(entry.size())) / size));
        };
        report(0);
        if (entry.isDir()) {
            makeFolder(to);
        } else if (entry.fileName() == QLatin1String("pos.db")) {
            try {
                copyDatabase(m_worker, from, to, report);
                if (!isWhole(to)) {
                    if (isWhole(from))
                        throw Failure(QStringLiteral("backup unreadable"));
                    throw DatabaseError(SQLITE_CORRUPT, {});
                }
                if (from == currentDatabase && !hasSettings(to))
                    throw Failure(QStringLiteral("database without settings"));
            } catch (const DatabaseError &error) {
                // Another shop's damaged file must not keep this one from having backups.
                if (from == currentDatabase || (error.code() != SQLITE_NOTADB && error.code() != SQLITE_CORRUPT))
                    throw;
                qWarning("%s is copied as it is: %s", qUtf8Printable(from), error.what());
                removeFile(to);
                copyFile(from, to);
                damaged.append(from.sliced(source.size()));
            }
            addEmptyLogs(to);
        } else if (QFile::exists(from)) { // a picture may have been deleted since
            copyFile(from, to);
        }
        copied += double(entry.size());
    }
    return damaged;
}

void Backups::setProgress(int percent)
{
    QMetaObject::invokeMethod(
        this,
        [this, percent] {
            if (m_progress == percent)
                return;
            m_progress = percent;
            emit progressChanged();
        },
        Qt::QueuedConnection);
}
