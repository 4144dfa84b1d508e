/*
 * Exercises backups on real files: databases in temporary folders are copied while shops sell, are
 * damaged, run out of disk or are killed. Most tests build shops with addPosProfile, make backups
 * through shop.backups and then compare the folder names or open the copied databases. A backup
 * has the layout of a data folder, so a second Shop or PosProfiles can be started right on it. The
 * tests named Child are the bodies of separate processes, which the tests after them start by name
 * and kill.
 */
#include "base/files.h"
#include "data/mediapath.h"
#include "testing/childprocess.h"
#include "testing/damage.h"
#include "testing/printing.h"
#include "testing/storage.h"
#include "testing/waiting.h"
#include "upkeep/databasereset.h"
#include "upkeep/posprofiles.h"
#include <QDir>
#include <QImage>
#include <QStorageInfo>
#include <QTemporaryDir>
#include <gtest/gtest.h>

static void addTwoUnits(DatabaseService &db)
{
    // Both rows are meant to be committed together, so an odd number of units in a copy shows that
    // it was taken between them.
    for (int i = 0; i < 2; ++i)
        db.execute("INSERT INTO Units (id, name) VALUES (hex(randomblob(12)), hex(randomblob(12)))");
}

static int countUnits(DatabaseService &db)
{
    // The check gives 'ok' as its first row only for a sound database; otherwise the condition
    // fails for every row and the count is 0. As 0 is even too, a test for evenness alone doesn't
    // show soundness.
    Statement row = db.selectWithArguments("SELECT COUNT(*) FROM Units WHERE (SELECT * FROM pragma_integrity_check) = 'ok'");
    row.next();
    return int(row.integer(0));
}

static QStringList names(const QString &folder)
{
    // Hidden entries are listed too, so leftovers can't escape a comparison. The order is that of
    // text: Backup-100 comes before Backup-2.
    return QDir(folder).entryList(QDir::AllEntries | QDir::NoDotAndDotDot | QDir::Hidden, QDir::Name);
}

struct Shop : Storage
{
    using Storage::Storage;

    /// A shop whose database takes several steps to copy.
    QString addPosProfile(const QString &name)
    {
        const QString id = profiles.createPosProfile();
        DatabaseService db(posDatabasePath(folders.data, id), folders.data);
        // hex doubles 4,000,000 random bytes to 8,000,000 characters, which fill nearly two
        // thousand pages of 4096 bytes.
        db.execute(
            "INSERT INTO Settings (id, posName, defaultFont, defaultLanguageId, cashDrawerCommand) VALUES ('1', ?, '', '', hex(randomblob(4000000)))",
            name);
        // The shop added last is the current one, so the order of calls matters in tests that
        // treat the current shop differently.
        profiles.setCurrentPos(id);
        return id;
    }
};

struct BackupsTest : testing::Test
{
    // Declared before the shop, which is built from its path, and so deleted only after the shop
    // is gone.
    QTemporaryDir base;
    Shop shop{base.path()};
    QString automatic = base.filePath("talvoro_pos/Backups/Auto_Backups");
    QString manual = base.filePath("talvoro_pos/Backups/Manual_Backups");
};

TEST_F(BackupsTest, AProgramStartedOnACopyFindsAll)
{
    shop.addPosProfile("B");
    const QString current = shop.addPosProfile("متجر");
    const QString pictures = posPicturesFolder(shop.folders.data, current), picked = base.filePath("picked.png");
    QImage(20, 10, QImage::Format_RGB32).save(picked);
    const QString picture = toStoredMediaPath(savePictureToPosFolder(picked, pictures), shop.folders.data);

    // The shop goes on selling meanwhile; what belongs together comes together.
    shop.worker.openPosDatabase(posDatabasePath(shop.folders.data, current), shop.folders.data);
    // At least these two units are committed early, so that the count in the copy can be expected
    // above 0.
    shop.worker.runOnDatabaseWorker(addTwoUnits);
    const QFuture<QString> backup = shop.backups.makeManualBackup(base.path());
    int sales = 0;
    // Each sale is waited for, so the number of sales made before the backup ends tells whether
    // the worker stayed available.
    for (; !backup.isFinished(); ++sales)
        shop.worker.runOnDatabaseWorker(addTwoUnits).waitForFinished();
    EXPECT_GT(sales, 5) << "the backup held up the shop";
    EXPECT_EQ(QFileInfo(backup.result()).path(), manual);

    const QTemporaryDir newMachine;
    // Moving the backup to the name of a data folder is all that a restore takes; no file is
    // changed or added.
    ASSERT_TRUE(QDir().rename(backup.result(), newMachine.filePath("Talvoro-POS")));
    Shop restored(newMachine.path());
    EXPECT_FALSE(restored.profiles.repairSettings());
    EXPECT_EQ(restored.profiles.currentPos(), current);
    EXPECT_EQ(restored.profiles.loadPosNames(restored.profiles.posList(), restored.worker).result(), QStringList({"B", "متجر"}));
    restored.worker.openPosDatabase(posDatabasePath(restored.folders.data, current), restored.folders.data).waitForFinished();
    const int units = restored.worker.runOnDatabaseWorker(countUnits).result();
    EXPECT_GT(units, 0);
    EXPECT_EQ(units % 2, 0) << "half a transaction was copied";
    // The stored path was made relative to the first shop's data folder and is resolved against
    // the new one, so it must lead to the copied picture.
    EXPECT_EQ(readFile(resolveMediaUri(picture, restored.folders.data)), readFile(picked));
}

TEST_F(BackupsTest, ShopsAreOpenedAndClosedMeanwhile)
{
    const QString first = shop.addPosProfile("A"), second = shop.addPosProfile("B");
    const QFuture<QString> backup = shop.backups.makeManualBackup(base.path());
    for (int i = 0; !backup.isFinished(); ++i) {
        // Odd rounds open the first shop and even ones the second, so the backup meets each
        // database both open and closed.
        shop.worker.openPosDatabase(posDatabasePath(shop.folders.data, i % 2 ? first : second), shop.folders.data);
        for (int sale = 0; sale < 5; ++sale)
            shop.worker.runOnDatabaseWorker(addTwoUnits).waitForFinished();
        shop.worker.closePosDatabase().waitForFinished();
        // Leaves the backup a moment in which the worker has no database open.
        QThread::msleep(5);
    }
    for (const QString &id : {first, second}) {
        DatabaseService copy(posDatabasePath(backup.result(), id));
        EXPECT_EQ(countUnits(copy) % 2, 0);
        Statement name = copy.selectWithArguments("SELECT posName FROM Settings");
        ASSERT_TRUE(name.next());
        // The names show that neither copy was filled from the other shop's database.
        EXPECT_EQ(name.text(0), id == first ? "A" : "B");
    }
}

TEST_F(BackupsTest, OnlyOldAutomaticBackupsAreDeleted)
{
    // The prepared folders contain this shop's id, because backups that hold only a foreign shop
    // are left alone, as TillsWithOneFolderKeepTheirOwn shows.
    const QString inside = shop.addPosProfile("A");
    shop.prefs.set("max_number", 3);
    for (const char *name : {"Backup-1", "Backup-20", "Backup-3", "Backup-100", "Backup-", "Backup-2x", "Photos", "Backup-7.part",
                             "Backup-9000000000000"}) // made before the clock was put back
        QDir().mkpath(automatic + '/' + name + '/' + inside);
    QDir().mkpath(manual + "/Backup-1");
    // A plain file with a backup's name is no backup: it is neither counted nor deleted.
    replaceFile(automatic + "/Backup-2", "a file");

    const QString backup = shop.backups.makeAutomaticBackup().result();
    // The highest number present is ahead of the clock, so the new backup takes the next one. A
    // name from the clock would sort as older and could be deleted at once.
    EXPECT_EQ(QFileInfo(backup).fileName(), "Backup-9000000000001");
    // Three numbered folders may stay: 100, 9000000000000 and the new one. Numbers 1, 3 and 20 go,
    // and so does the unfinished Backup-7.part. Compared as text, 3 would have outlived 100.
    const QStringList expected{"Backup-", "Backup-100", "Backup-2", "Backup-2x", "Backup-9000000000000", "Backup-9000000000001", "Photos"};
    EXPECT_EQ(names(automatic), expected);
    EXPECT_EQ(names(manual), QStringList("Backup-1"));
}

TEST_F(BackupsTest, DamageOfAYoungShopKeepsNoOldBackups)
{
    const QString current = shop.addPosProfile("A");
    shop.prefs.set("max_number", 1);
    shop.backups.makeAutomaticBackup().waitForFinished();
    // addPosProfile runs first, as an argument, and makes B the current shop; the next line puts A
    // back, since a damaged current shop would refuse the backup.
    replaceFile(posDatabasePath(shop.folders.data, shop.addPosProfile("B")), "damaged");
    shop.profiles.setCurrentPos(current);
    const QString latest = shop.backups.makeAutomaticBackup().result();
    // B never had a whole copy, so there is nothing to preserve in the older backup and the limit
    // of 1 holds.
    EXPECT_EQ(names(automatic), QStringList(QFileInfo(latest).fileName()));
}

TEST_F(BackupsTest, PeriodicOnesDoNotPileUp)
{
    shop.addPosProfile("A");
    // The limit is far above the number of ticks, so deletion can't hide a pile of backups.
    shop.prefs.set("max_number", 1000);
    shop.backups.schedulePeriodicAutoBackup();
    for (int due = 0; due < 100; ++due) // on a disk that is slower than their period
        QMetaObject::invokeMethod(shop.backups.findChild<QTimer *>(), "timeout");
    shop.backups.autoBackupOnClose().waitForFinished(); // behind all that were begun
    // One from the hundred ticks and one from closing: a tick that comes while a backup is under
    // way adds none.
    EXPECT_EQ(names(automatic).size(), 2);
}

TEST_F(BackupsTest, TillsWithOneFolderKeepTheirOwn)
{
    shop.addPosProfile("A");
    const QTemporaryDir secondTill; // set up with all that the first one has
    // The second till has the same shop ids as the first, so the ids alone can't tell whose backup
    // is whose.
    ASSERT_TRUE(QDir().rename(shop.backups.makeManualBackup(secondTill.path()).result(), secondTill.filePath("Talvoro-POS")));
    Shop other(secondTill.path());
    QDir().mkpath(automatic + "/Backup-1/a shop elsewhere, of an older version");
    for (Shop *till : {&shop, &other}) {
        till->prefs.set("max_number", 2);
        till->prefs.set("default_path", base.path());
    }
    QStringList expected{"Backup-1", QFileInfo(other.backups.makeAutomaticBackup().result()).fileName()};
    for (int i = 0; i < 4; ++i)
        expected.append(QFileInfo(shop.backups.makeAutomaticBackup().result()).fileName());
    // Of six names the two at index 2 and 3 go, the first till's oldest. The foreign Backup-1, the
    // other till's only backup and the first till's last two stay, although the limit is 2.
    expected.remove(2, 2);
    EXPECT_EQ(names(automatic), expected);
}

TEST_F(BackupsTest, ABackupInsideTheDataFolderDoesNotCopyItself)
{
    shop.addPosProfile("A");
    shop.prefs.set("default_path", shop.folders.data);
    shop.backups.makeAutomaticBackup().waitForFinished();
    // Only the second backup can show the fault, as it is the first to find an earlier one among
    // the data.
    const QString second = shop.backups.makeAutomaticBackup().result();
    EXPECT_TRUE(second.startsWith(shop.folders.data));
    EXPECT_EQ(names(second).filter("POS").size(), 1);
    // A folder that doesn't exist lists nothing as well, so it may be absent or empty in the copy.
    EXPECT_EQ(names(second + "/talvoro_pos"), QStringList());
}

/// Overwrites some pages in the middle, which no opening reads.
static void damage(const QString &database)
{
    QFile file(database);
    // Rounds the middle down to the start of a page: a size of 10,000 gives 5,000 and then 4,096.
    // ReadWrite keeps the rest of the file, which WriteOnly would cut off.
    ASSERT_TRUE(file.open(QIODevice::ReadWrite) && file.seek(file.size() / 2 / 4096 * 4096));
    file.write(QByteArray(40'000, 'x'));
}

TEST_F(BackupsTest, DamageNeverPushesOutAGoodBackup)
{
    const QString other = shop.addPosProfile("A"), current = shop.addPosProfile("B");
    const QString database = posDatabasePath(shop.folders.data, current);
    shop.prefs.set("max_number", 2);
    const QString first = shop.backups.makeAutomaticBackup().result(), second = shop.backups.makeAutomaticBackup().result();

    // Another shop's damage goes into new backups, but its last whole copy stays.
    damage(posDatabasePath(shop.folders.data, other));
    for (int i = 0; i < 3; ++i)
        shop.backups.makeAutomaticBackup().waitForFinished();
    // One more than the limit: the newest two, and the second backup with the last whole copy of
    // shop A.
    EXPECT_EQ(names(automatic).size(), 3);
    EXPECT_TRUE(names(automatic).contains(QFileInfo(second).fileName()));

    const QStringList before = names(automatic);
    EXPECT_TRUE(shop.backups.isSound(database).result());
    const auto expectRefusal = [&](const char *reason) {
        // Stays empty when nothing is thrown, and then differs from the reason, so a backup that
        // succeeds here fails the test.
        QString refusal;
        try {
            shop.backups.autoBackupOnClose().waitForFinished();
        } catch (const Failure &failure) {
            refusal = failure.what();
        }
        EXPECT_EQ(refusal, reason);
        EXPECT_EQ(names(automatic), before);
    };
    damageTable(database, "CarriedStock"); // a cache
    EXPECT_TRUE(shop.backups.isSound(database).result());
    // Taken after the cache was damaged, which doesn't matter for soundness, and put back between
    // the two refusals so that each has one cause.
    const QByteArray whole = readFile(database);
    DatabaseService(database).execute("DELETE FROM Settings");
    expectRefusal("database without settings");
    replaceFile(database, whole);
    damage(database);
    EXPECT_FALSE(shop.backups.isSound(database).result());
    expectRefusal("database damaged");
    // While resting, closing neither fails nor adds a backup, even though the database is still
    // damaged.
    shop.backups.setResting(true);
    EXPECT_NO_THROW(shop.backups.autoBackupOnClose().waitForFinished()) << "a shop that can't be opened keeps nobody here";
    EXPECT_EQ(names(automatic), before);
}

/// A file that has this size and takes no room.
static void pretend(const QString &path, qint64 size)
{
    QFile file(path);
    ASSERT_TRUE(file.open(QIODevice::WriteOnly) && file.resize(size)) << path.toStdString();
}

TEST_F(BackupsTest, TheOldestMakeRoomForTheNext)
{
    const QString other = shop.addPosProfile("A");
    shop.addPosProfile("B");
    QStringList made;
    for (int i = 0; i < 7; ++i)
        made.append(QFileInfo(shop.backups.makeAutomaticBackup().result()).fileName());
    // From index 2 on the copies of shop A are damaged, so made[1] holds its last whole copy and
    // must survive whatever is deleted.
    for (const QString &name : made.mid(2))
        damage(posDatabasePath(automatic + '/' + name, other));
    QDir().mkpath(automatic + "/Backup-1/a shop elsewhere");
    shop.backups.makeManualBackup(base.path()).waitForFinished();
    const QStringList byHand = names(manual);

    const QString film = shop.folders.data + "/film";
    // Measured once, before the pretended files are made; their sizes are multiples of it so that
    // small changes on the disk don't matter.
    const qint64 free = QStorageInfo(base.path()).bytesAvailable();
    pretend(film, 2 * free);   // or it would be copied when somebody else deletes something
    for (const int i : {0, 2}) // as large as what is missing, together
        pretend(automatic + '/' + made[i] + "/film", 3 * free);
    const auto expectRefusal = [&](const QStringList &left) {
        // The films in the old backups look large but occupy nothing, so deleting them gains
        // almost no room and the backup is still refused. Backups 0 and 2 are given up for it,
        // while 1 is passed over.
        EXPECT_THROW(shop.backups.makeAutomaticBackup().waitForFinished(), Failure);
        EXPECT_EQ(names(automatic), left);
    };
    for (int i = 0; i < 2; ++i) // what is left would not be enough, and so stays
        expectRefusal({"Backup-1", made[1], made[3], made[4], made[5], made[6]});
    EXPECT_THROW(shop.backups.makeManualBackup(base.path()).waitForFinished(), Failure) << "the last room is for sales";
    EXPECT_EQ(names(manual), byHand);
    QFile::remove(film);
    // With the film gone the data fit again, so the refusals before left nothing behind that
    // blocks a later backup.
    EXPECT_NO_THROW(shop.backups.makeAutomaticBackup().waitForFinished());
}

TEST_F(BackupsTest, AFailureLeavesNothing)
{
    shop.prefs.set("default_path", base.filePath("removed drive"));
    EXPECT_TRUE(shop.backups.makeAutomaticBackup().result().startsWith(automatic)) << "the documents take it";

    const QString damaged = shop.addPosProfile("A"), healthy = shop.addPosProfile("B");
    replaceFile(posDatabasePath(shop.folders.data, damaged), "damaged");
    // A shop that isn't current is copied as it is, damage included.
    EXPECT_EQ(readFile(posDatabasePath(shop.backups.makeAutomaticBackup().result(), damaged)), "damaged")
        << "one damaged shop must not end all backups";
    // The same damage in the current shop ends the backup, and so does its missing file below.
    shop.profiles.setCurrentPos(damaged);
    EXPECT_THROW(shop.backups.makeAutomaticBackup().waitForFinished(), Failure) << "it would pass for the latest good backup";
    QFile::remove(posDatabasePath(shop.folders.data, damaged));
    EXPECT_THROW(shop.backups.makeAutomaticBackup().waitForFinished(), Failure);
    shop.profiles.setCurrentPos(healthy);

    const QString blocked = base.filePath("blocked");
    QDir().mkdir(blocked);
    // A file stands where the backup needs a folder, so the folder can't be made. Afterwards this
    // file must still be the only entry.
    replaceFile(blocked + "/talvoro_pos", "a file in the way");
    shop.prefs.set("default_path", blocked);
    EXPECT_THROW(shop.backups.makeAutomaticBackup().waitForFinished(), Failure);
    EXPECT_THROW(shop.backups.autoBackupOnClose().waitForFinished(), Failure);
    EXPECT_EQ(names(blocked), QStringList("talvoro_pos"));
    // The progress must return to -1 after a failure too; it may do so a little after the future
    // has finished, hence the waiting.
    EXPECT_TRUE(comes([&] { return shop.backups.progress() == -1; }));
}

TEST_F(BackupsTest, RefusesSettingsThatMakeNoSense)
{
    const QString here = base.path(), numbers = "Backup number and save period must be valid positive numbers";
    struct Case
    {
        QString number, period, path, refusal;
    };
    // The valid case comes last because it is the only one that stores anything. Until then every
    // refusal must leave the defaults of 100 and 60, afterwards 1000 and 7 are read.
    for (const Case &c : {Case{"0", "5", here, numbers},
                          {"abc", "5", here, numbers},
                          {"5", "", here, numbers},
                          {"5", "5a", here, numbers},
                          {"1001", "5", here, "Backup max number must be between 1 and 1000"},
                          {"5", "5", here + "/gone", "Selected backup path no longer exists. Please choose a new folder"},
                          {"5", "5", " ", "Selected backup path no longer exists. Please choose a new folder"},
                          {"5", "5", "", "Invalid path ()"},
                          {"5", "5", shop.folders.data, "backup folder among the data"},
                          {"1000", "7", here, {}}}) {
        QString refusal;
        try {
            QFuture<void> saved = shop.backups.saveBackupSettings(c.number, c.period, c.path);
            EXPECT_TRUE(comes([&] { return saved.isFinished(); }));
            // Rethrows the failure that the future carries; isFinished alone wouldn't show it.
            saved.waitForFinished();
        } catch (const Failure &failure) {
            refusal = failure.what();
        }
        EXPECT_EQ(refusal, c.refusal);
        EXPECT_EQ(shop.backups.loadMaxBackupNumber(), c.refusal.isEmpty() ? 1000 : 100);
        EXPECT_EQ(shop.backups.loadAutoBackupPeriod(), c.refusal.isEmpty() ? 7 : 60);
    }
    // Values that bypass saveBackupSettings are checked on reading: 5000 becomes the default of
    // 100 and not the nearest limit, 1000.
    shop.prefs.set("max_number", 5000);
    shop.prefs.set("save_period", 0);
    shop.prefs.set("default_path", "  ");
    EXPECT_EQ(shop.backups.loadMaxBackupNumber(), 100);
    EXPECT_EQ(shop.backups.loadAutoBackupPeriod(), 60);
    EXPECT_EQ(shop.backups.loadDefaultBackupPath(), shop.folders.documents);
}

TEST(Child, DISABLED_KeepsMakingBackups)
{
    Shop shop(childFolder());
    shop.worker.openPosDatabase(posDatabasePath(shop.folders.data, shop.profiles.currentPos()), shop.folders.data);
    shop.prefs.set("max_number", 2);
    // Never ends by itself; the parent kills it at some point between two reports or within a
    // backup.
    for (;;) {
        shop.backups.makeAutomaticBackup().waitForFinished();
        tell("saved");
    }
}

TEST_F(BackupsTest, AKilledBackupCountsAsNone)
{
    shop.addPosProfile("A");
    const QString pictures = posPicturesFolder(shop.folders.data, shop.addPosProfile("B"));
    for (int i = 0; i < 50; ++i)
        replaceFile(QString("%1/%2.png").arg(pictures).arg(i), "picture");
    int killedHalfway = 0;
    for (int round = 0; round < 8; ++round) {
        // The delay grows from 0 to 77 over the rounds, to hit different moments. Odd rounds also
        // wait until a .part folder exists, so that some kills fall into a backup.
        ChildProcess("Child.DISABLED_KeepsMakingBackups", base.path()).killAfter(round * 11, [&] {
            return round % 2 == 0 || !names(automatic).filter(".part").isEmpty();
        });
        int whole = 0;
        for (const QString &name : names(automatic)) {
            if (name.endsWith(".part")) {
                ++killedHalfway;
                continue;
            }
            // A name without .part promises a complete backup: all shops, all 50 pictures and
            // sound databases with settings.
            ++whole;
            const QString backup = automatic + '/' + name;
            const PosProfiles copied(backup);
            EXPECT_EQ(copied.posList(), shop.profiles.posList());
            EXPECT_EQ(names(posPicturesFolder(backup, copied.currentPos())).size(), 50);
            for (const QString &id : copied.posList()) {
                DatabaseService db(posDatabasePath(backup, id));
                Statement ok = db.selectWithArguments("SELECT 1 FROM Settings WHERE (SELECT * FROM pragma_integrity_check) = 'ok'");
                EXPECT_TRUE(ok.next());
            }
        }
        EXPECT_GE(whole, 1);
    }
    EXPECT_GT(killedHalfway, 0) << "no round hit a backup in the middle";
}

TEST(Child, DISABLED_DiesInATransaction)
{
    DatabaseService db(childFolder());
    // The parent passes the path of the database here. A cache of 5 pages can't hold the 8,000,000
    // characters, so SQLite writes uncommitted pages to the log, and no COMMIT follows.
    db.executeBatch("PRAGMA cache_size = 5; BEGIN; UPDATE Settings SET posName = 'half', cashDrawerCommand = hex(randomblob(4000000))");
    tell("written");
    QThread::sleep(60);
}

TEST_F(BackupsTest, WhatAKilledShopHalfWroteIsNotInTheCopy)
{
    const QString id = shop.addPosProfile("A");
    const QString database = posDatabasePath(shop.folders.data, id);
    ChildProcess("Child.DISABLED_DiesInATransaction", database).killAfter(0);
    // Without a log left by the killed process the test would prove nothing.
    ASSERT_TRUE(QFile::exists(database + "-wal"));
    const QString copy = posDatabasePath(shop.backups.makeManualBackup(base.path()).result(), id);
    const auto db = DatabaseService::openReadOnly(copy);
    Statement name = db->selectWithArguments("SELECT posName FROM Settings WHERE (SELECT * FROM pragma_integrity_check) = 'ok'");
    ASSERT_TRUE(name.next());
    EXPECT_EQ(name.text(0), "A");
}

TEST(Child, DISABLED_DiesBehindAChange)
{
    DatabaseService db(childFolder());
    // Committed at once, unlike the change in DiesInATransaction; the sleep keeps the connection
    // open, so that the kill leaves the change in the log.
    db.execute("UPDATE Settings SET posName = 'crashed'");
    tell("written");
    QThread::sleep(60);
}

TEST_F(BackupsTest, MeetsNoLogOfTheCrashedShopThatItReplaces)
{
    const QString id = shop.addPosProfile("A"), folder = posFolder(shop.folders.data, id);
    for (const bool isForReset : {false, true}) {
        const QString backup =
            isForReset ? resetDatabase(shop.backups, shop.worker, id, {}).result() : shop.backups.makeAutomaticBackup().result();
        // Closed first, so that the child is the last to use the database and nobody tidies up its
        // log.
        shop.worker.closePosDatabase().waitForFinished();
        ChildProcess("Child.DISABLED_DiesBehindAChange", posDatabasePath(shop.folders.data, id)).killAfter(0);
        for (const QFileInfo &file :
             QDir(posFolder(backup, id)).entryInfoList(QDir::Files)) // as a file manager lays one folder over another
            replaceFile(folder + '/' + file.fileName(), readFile(file.filePath()));
        shop.worker.openPosDatabase(posDatabasePath(shop.folders.data, id), shop.folders.data);
        EXPECT_EQ(shop.profiles.loadPosNames({id}, shop.worker).result(), QStringList("A"));
    }
}
