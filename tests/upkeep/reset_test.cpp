/*
 * Checks the clearing of a shop's data by category and the backup that comes before it. The first
 * tests run the statements on databases of their own, compare every column before and after, and
 * check who may authorize a reset. The later ones use a whole shop, whose database is open on a
 * worker: a reset writes a backup, compares it with what is to be cleared and then clears all or
 * nothing. Failures are provoked at different steps, and at the end a child process that keeps
 * resetting is killed at different moments.
 */
#include "base/files.h"
#include "data/migrations.h"
#include "data/usersrepository.h"
#include "testing/childprocess.h"
#include "testing/printing.h"
#include "testing/sampleshop.h"
#include "testing/storage.h"
#include "upkeep/databasereset.h"
#include <QDir>
#include <QTemporaryDir>
#include <gtest/gtest.h>

static QStringList read(DatabaseService &db, const QString &sql)
{
    QStringList values;
    // Just the first column of each row is read, so queries have to put what they want there.
    for (Statement row = db.selectWithArguments(sql.toUtf8()); row.next();)
        values.append(row.text(0));
    return values;
}

/// A row in every table, in which every column says something.
static void fillAllTables(DatabaseService &db)
{
    // Random text would break the CHECK constraints of some columns.
    db.execute("PRAGMA ignore_check_constraints = 1");
    for (const QString &table : read(db, "SELECT name FROM sqlite_schema WHERE type = 'table'")) {
        // The number of columns gives the number of values: three columns get three times
        // hex(randomblob(12)), 24 random digits each. As the values differ, a changed column
        // shows.
        const qsizetype columns = read(db, QString("SELECT name FROM pragma_table_info('%1')").arg(table)).size();
        db.execute(QString("INSERT INTO %1 VALUES (%2)").arg(table, QStringList(columns, "hex(randomblob(12))").join(u',')).toUtf8());
    }
    // The client's address is set while there is just one to choose. The address added next
    // belongs to no client and has to survive when clients are cleared.
    db.execute("UPDATE Clients SET addressId = (SELECT id FROM Addresses)");
    db.execute("INSERT INTO Addresses (id, line1) VALUES ('of the company', '')");
    // This price belongs to a line of a document and goes with it, while the random one above
    // stands for the catalogue and stays.
    db.execute("INSERT INTO ItemPrices (id, priceId, value, itemId) SELECT 'of a line', '', 1, id FROM DocumentItems");
}

/// The values of every column.
static QMap<QString, QStringList> contentOf(DatabaseService &db)
{
    QMap<QString, QStringList> content;
    // Keys have the form "Table.column". Sorting by rowid makes two readings comparable value by
    // value, and needs tables that have a rowid.
    for (const QString &column :
         read(db, "SELECT t.name || '.' || c.name FROM sqlite_schema AS t JOIN pragma_table_info(t.name) AS c WHERE t.type = 'table'"))
        content[column] =
            read(db, QString("SELECT \"%2\" FROM %1 ORDER BY rowid").arg(column.section(u'.', 0, 0), column.section(u'.', 1)));
    return content;
}

/// The tables that have lost rows, and the columns that have changed in the others.
static QStringList changesBetween(const QMap<QString, QStringList> &before, const QMap<QString, QStringList> &after)
{
    QStringList changes;
    // Fewer values mean lost rows, which are reported as the table; otherwise the column itself is
    // named. An expense that stays but loses its voucher gives "Expenses.voucher". A cleared table
    // comes up once for each of its columns, which become one entry below.
    for (auto column = before.begin(); column != before.end(); ++column)
        if (const QStringList now = after[column.key()]; now != column.value())
            changes.append(now.size() < column->size() ? column.key().section(u'.', 0, 0) : column.key());
    changes.removeDuplicates();
    return changes;
}

TEST(Reset, EachCategoryClearsItsTablesAndNothingElse)
{
    const QString documents =
        "BillItemKitchenNotes DocumentItems DocumentItemsCosts Documents DocumentsCosts Expenses.voucher ItemPrices KitchenOrders KitchenTickets Payments PaymentsDetails";
    // A name alone means that the table loses rows, a name with a dot that the rows stay and this
    // column changes. Clearing items takes everything with it that clearing documents does, as
    // documents refer to items.
    const std::pair<ResetCategory, QString> expected[] = {
        {ResetCategory::Documents, documents},
        {ResetCategory::Items, documents + " Codes ItemGroup ItemNotes ItemPrinters ItemTags Items ItemsTaxes Media"},
        {ResetCategory::Clients, "Addresses ClientTags Clients ClientsCategory Contacts Documents.client"},
        {ResetCategory::Expenses, "DocumentItemsCosts DocumentsCosts ExpenseTags Expenses ExpensesCategory"},
        {ResetCategory::Shifts, "Shifts"},
        {ResetCategory::Notifications, "Notifications"},
        {ResetCategory::Alerts, "Alerts"},
        {ResetCategory::Shortages, "Shortages"},
        {ResetCategory::AutomatedReports, "AutomatedReportRecipients AutomatedReports"},
        {ResetCategory::Logs, "Logs"},
    };
    for (const auto &[category, changes] : expected) {
        // A new database for each category, so that no earlier reset shows in the comparison.
        DatabaseService db{QString()};
        fillAllTables(db);
        const auto before = contentOf(db);
        runResetStatements(db, expandResetCategories({category}));
        QStringList sorted = changes.split(u' ');
        // The changes come out of a QMap and so in order of their names; the expected ones have to
        // be sorted to match.
        sorted.sort();
        EXPECT_EQ(changesBetween(before, contentOf(db)), sorted);
        EXPECT_EQ(read(db, "SELECT id FROM Addresses").last(), "of the company");
        if (category == ResetCategory::Documents)
            EXPECT_EQ(read(db, "SELECT count(*) FROM ItemPrices"), QStringList("1")) << "of the catalogue";
    }
}

TEST(Reset, OnlyAnAdministratorAuthorizesIt)
{
    DatabaseService db{QString()};
    const auto add = [&](const char *name, int level, bool active) {
        User user;
        user.firstName = user.username = name;
        user.level = level;
        user.isActive = active;
        // Takes the first role in the database, or a new one with all permissions where there is
        // none yet.
        user.role = readRecords<Role>(db).value(0, {{}, "Admin", Permissions::allBut()});
        return addUser(db, user, name + QStringLiteral("'s password")).id;
    };
    db.signedInUserId = add("owner", 1, true); // as the first user gets the highest level
    add("partner", 100, true);
    add("cashier", 5, true);
    add("retired", 200, false);
    db.execute("UPDATE Users SET deletedAt = '2024-01-01T00:00:00.000' WHERE id = ?", add("deleted", 300, true));
    // An empty stored password is not the same as an empty password that was set. No input fits
    // "blank", while "open" gets in with an empty one.
    db.execute("UPDATE Users SET password = '' WHERE id = ?", add("blank", 100, true));
    updateUserPassword(db, add("open", 100, true), {});

    struct Case
    {
        const char *name, *password, *refusal;
    };
    for (const auto &[name, password, refusal] : {
             Case{"owner", "owner's password", ""},
             {" partner ", "partner's password", ""},
             {"open", "", ""},
             {"  ", "owner's password", "Please enter a username"},
             {"nobody", "", "no user with username (\u2068nobody\u2069)"},
             {"deleted", "deleted's password", "no user with username (\u2068deleted\u2069)"},
             {"retired", "wrong", "user account is disabled"},
             {" cashier ", "wrong", "incorrect password for (\u2068cashier\u2069)"},
             {"cashier", "cashier's password", "not an administrator"},
             {"blank", "", "incorrect password for (\u2068blank\u2069)"},
             {"owner", " owner's password", "incorrect password for (\u2068owner\u2069)"},
         }) {
        QString answer;
        try {
            EXPECT_EQ(authorizeAdministrator(db, name, password, "not an administrator").username, QString(name).trimmed());
        } catch (const Failure &failure) {
            answer = failure.what();
        }
        EXPECT_EQ(answer, refusal);
    }
}

struct ShopToReset : Storage
{
    explicit ShopToReset(const QString &base) : Storage(base)
    {
        // A shop is made just where none is current, so a child process on the same folder opens
        // the shop of its parent instead of a second one.
        if (posId.isEmpty())
            posId = makeShop(folders, "Oasis");
    }
    void open() { worker.openPosDatabase(posDatabasePath(folders.data, posId), folders.data); }
    QFuture<QString> resetAll() { return resetDatabase(backups, worker, posId, ResetCategories::allBut()); }
    // Runs on the worker, and so on the open database and after the work queued there before.
    QMap<QString, QStringList> content() { return worker.runOnDatabaseWorker(contentOf).result(); }

    // Set before the body of the constructor runs, from the profiles of the base class.
    QString posId = profiles.currentPos();
};

struct ResetTest : testing::Test
{
    /// Expects that a reset fails for that reason and that nothing has changed.
    void expectRefusal(const char *reason)
    {
        SCOPED_TRACE(reason);
        const auto before = shop.content();
        // Without any rows, the comparison at the end would prove nothing.
        EXPECT_GT(before["Items.id"].size(), 0);
        QString refusal;
        try {
            shop.resetAll().waitForFinished();
        } catch (const Failure &failure) {
            refusal = failure.what();
        }
        // When nothing is thrown, refusal stays empty and this check fails.
        EXPECT_TRUE(refusal.contains(reason)) << refusal.toStdString();
        EXPECT_EQ(shop.content(), before);
    }

    // Has to be declared before shop, which lives in this folder and must be gone before the
    // folder is removed.
    QTemporaryDir base;
    ShopToReset shop{base.path()};
};

TEST_F(ResetTest, TheBackupHoldsWhatIsCleared)
{
    shop.open();
    shop.worker.runOnDatabaseWorker(fillAllTables).waitForFinished();
    const QString beforeUpdate = copyBeforeUpdate(posDatabasePath(shop.folders.data, shop.posId));
    // The copy made before an update would still hold the cleared customers, so the reset has to
    // remove it and must not take it into the backup.
    replaceFile(beforeUpdate, "customers");
    const auto before = shop.content();
    const QString backup = shop.resetAll().result();
    EXPECT_FALSE(QFile::exists(beforeUpdate)) << "it holds what was cleared";
    EXPECT_FALSE(QFile::exists(copyBeforeUpdate(posDatabasePath(backup, shop.posId))));
    const auto after = shop.content();
    EXPECT_TRUE(after["Items.id"].isEmpty());
    EXPECT_EQ(after["Users.username"], before["Users.username"]);
    // The backup must equal the earlier content in every column, not just in the cleared tables.
    EXPECT_EQ(contentOf(*DatabaseService::openReadOnly(posDatabasePath(backup, shop.posId))), before);
}

TEST_F(ResetTest, AFailureClearsNothing)
{
    shop.open();
    shop.worker.runOnDatabaseWorker(fillAllTables).waitForFinished();

    shop.worker
        .runOnDatabaseWorker([](DatabaseService &db) {
            // The trigger stops the last deletion, when the others have already run, so the
            // content is unchanged just if those are undone.
            db.execute("CREATE TRIGGER stop BEFORE DELETE ON Logs BEGIN SELECT RAISE(ABORT, 'the last statement fails'); END");
        })
        .waitForFinished();
    expectRefusal("the last statement fails");
    shop.worker.runOnDatabaseWorker([](DatabaseService &db) { db.execute("DROP TRIGGER stop"); }).waitForFinished();

    // SQLite calls this function for each connection opened from now on. The shop's own was opened
    // before and is not affected, but the backup's new database may not grow beyond 20 pages, 80
    // KiB at 4096 bytes each.
    const auto smallDisk = reinterpret_cast<void (*)()>(+[](sqlite3 *db, char **, const sqlite3_api_routines *) {
        return sqlite3_exec(db, "PRAGMA max_page_count = 20", nullptr, nullptr, nullptr);
    });
    sqlite3_auto_extension(smallDisk);
    expectRefusal("disk full");
    // Must be undone, as every later connection in this process would get the same limit.
    sqlite3_cancel_auto_extension(smallDisk);

    shop.prefs.set("default_path", posFolder(shop.folders.data, shop.posId));
    expectRefusal("backup folder among the data");
    shop.prefs.set("default_path", base.filePath("removed drive"));
    // The chosen folder does not exist, so the reset depends on this other one. A file in its
    // place blocks that too, and the reset at the end works again once the file is gone.
    QDir(base.filePath("talvoro_pos")).removeRecursively();
    replaceFile(base.filePath("talvoro_pos"), "a file in the way");
    expectRefusal("folder cannot be made");
    QFile::remove(base.filePath("talvoro_pos"));

    // The profile made here becomes the one to reset while the worker still has the old shop open.
    const QString posId = std::exchange(shop.posId, shop.profiles.createPosProfile());
    expectRefusal("Not initialized yet"); // the shop that was meant is not the open one
    shop.posId = posId;
    // After all these refusals the same shop can still be reset, so none of them left it blocked.
    EXPECT_NO_THROW(shop.resetAll().waitForFinished());
}

/// Adds an item as soon as there is a finished backup. Another look always waits on the worker, and so before whatever follows the
/// backup there.
static void addBehindBackup(DatabaseWorker &worker, const QString &backups, const std::shared_ptr<std::atomic_bool> &isAdded)
{
    // The worker is captured by reference and has to outlive these jobs. The flag is shared, so it
    // lives as long as the last of them.
    worker.runOnDatabaseWorker([=, &worker](DatabaseService &db) {
        if (*isAdded)
            return;
        // Queued before looking, so that the next look is already waiting when this one ends
        // without a result.
        addBehindBackup(worker, backups, isAdded);
        QStringList finished = QDir(backups).entryList({"Backup-*"}, QDir::Dirs);
        // A name ending in ".part" belongs to a backup that is still being written.
        finished.removeIf([](const QString &name) { return name.endsWith(".part"); });
        if (finished.isEmpty())
            return;
        db.execute("INSERT INTO Items (id, name, defaultSalePrice) VALUES (hex(randomblob(12)), 'late', '')");
        *isAdded = true;
    });
}

TEST_F(ResetTest, WhatTheBackupLacksIsNotCleared)
{
    shop.open();
    addBehindBackup(shop.worker, base.filePath("talvoro_pos/Backups/Manual_Backups"), std::make_shared<std::atomic_bool>());
    EXPECT_THROW(shop.resetAll().waitForFinished(), Failure);
    // The shop had no items, so the one found is the late row, which the backup does not hold and
    // which clearing would have lost for good.
    EXPECT_EQ(shop.content()["Items.id"].size(), 1);
}

TEST_F(ResetTest, ADamagedShopIsNotCleared)
{
    const QString path = posDatabasePath(shop.folders.data, shop.posId);
    {
        // The block closes the database, so that the bytes below are changed in a file that no
        // connection is using.
        DatabaseService db(path);
        fillAllTables(db);
    }
    QFile file(path);
    ASSERT_TRUE(file.open(QIODevice::ReadWrite));
    const int page = [&] { // that holds the shifts
        const auto db = DatabaseService::openReadOnly(path);
        return read(*db, "SELECT rootpage FROM sqlite_schema WHERE name = 'Shifts'").first().toInt();
    }();
    // SQLite counts pages from 1, so page 3 starts at byte 8192.
    file.seek(4096 * (page - 1));
    file.write(QByteArray(4096, 'x'));
    file.close();
    shop.open();
    EXPECT_THROW(shop.resetAll().waitForFinished(), Failure);
    // Reads just the items, whose pages are intact; content() would run into the damaged one.
    EXPECT_EQ(shop.worker.runOnDatabaseWorker([](DatabaseService &db) { return read(db, "SELECT id FROM Items"); }).result().size(), 1);
    EXPECT_EQ(QDir(base.filePath("talvoro_pos/Backups/Manual_Backups")).entryList(QDir::Dirs | QDir::NoDotAndDotDot), QStringList())
        << "it would pass for a good backup";
}

// Enough rows for a reset to take a while, so that a kill can fall into the middle of it.
static constexpr int manyRows = 20000;

TEST(Child, DISABLED_KeepsResetting)
{
    ShopToReset shop(childFolder());
    shop.open();
    for (;;) {
        shop.worker
            .runOnDatabaseWorker([](DatabaseService &db) {
                // All three tables get ids from 1 to manyRows out of one recursive query, whose
                // three values suit the columns of each. The parent relies on the equal numbers of
                // rows.
                for (const char *table : {"Documents (id, date, type)", "Items (id, name, defaultSalePrice)", "Shifts (id, hash, endDate)"})
                    db.execute(
                        QByteArray("INSERT INTO ") + table +
                            " WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < ?) SELECT i, 'x', 'Sale' FROM n",
                        manyRows);
            })
            .waitForFinished();
        tell("filled");
        shop.resetAll().waitForFinished();
    }
}

TEST_F(ResetTest, AKilledResetClearsAllOrNothing)
{
    // The parent does not open the shop on its own worker here, which leaves the database to the
    // child.
    const QString path = posDatabasePath(shop.folders.data, shop.posId);
    const QString log = path + "-wal";
    int killedHalfway = 0;
    for (int round = 0; round < 12; ++round) {
        // Even rounds accept any moment. Odd ones wait until SQLite's write-ahead log is being
        // written, which is when a reset is under way.
        const auto isMoment = [&] { return round % 2 == 0 || isBeingWritten(log); };
        ChildProcess("Child.DISABLED_KeepsResetting", base.path()).killAfter(round * 17, isMoment);
        // Measured before the database is opened below, as opening it works through the log and
        // closing it may remove it.
        killedHalfway += QFileInfo(log).size() > 0;
        DatabaseService db(path);
        EXPECT_EQ(read(db, "PRAGMA integrity_check"), QStringList("ok"));
        // UNION ALL keeps equal numbers apart, where UNION would merge them into one row. A whole
        // reset leaves 0, 0, 0 and none leaves 20000 three times; 0, 20000, 20000 would be half a
        // reset.
        const QStringList counts =
            read(db, "SELECT COUNT(*) FROM Documents UNION ALL SELECT COUNT(*) FROM Items UNION ALL SELECT COUNT(*) FROM Shifts");
        EXPECT_EQ(counts.count(counts.first()), 3) << counts.join(u' ').toStdString();
        EXPECT_EQ(read(db, "SELECT username FROM Users"), QStringList("admin"));
        // The next child fills in the same ids, so it has to start with empty tables.
        for (const char *table : {"Documents", "Items", "Shifts"})
            db.execute(QByteArray("DELETE FROM ") + table);
    }
    EXPECT_GT(killedHalfway, 0) << "no round hit a reset in the middle";
}
