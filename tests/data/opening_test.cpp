/*
 * Checks what becomes of a database file when it is opened, copied or moved. Scripts replay in a
 * temporary folder what older versions left; DatabaseService then opens that file, and its rows
 * and columns are compared with fixed texts or with a database made new. Other tests damage, lock
 * or fill the file, or kill the program, and ask what the next opening finds. The helper run goes
 * to SQLite directly and so changes a file without updating it, while DatabaseService updates on
 * opening and openReadOnly leaves the version as it was.
 */
#include "data/databaseservice.h"
#include "data/migrations.h"
#include "data/usersrepository.h"
#include "testing/dying.h"
#include "testing/printing.h"
#include <QDir>
#include <QFile>
#include <QRegularExpression>
#include <QTemporaryDir>
#include <csignal>
#include <future>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

// A failed ASSERT leaves only this function; the test that called it goes on.
static void run(const QString &path, const QByteArray &sql)
{
    sqlite3 *db = nullptr;
    sqlite3_open(path.toUtf8().constData(), &db);
    ASSERT_EQ(sqlite3_exec(db, sql.constData(), nullptr, nullptr, nullptr), SQLITE_OK) << sqlite3_errmsg(db);
    sqlite3_close(db);
}

// A file that cannot be opened fails the test and gives an empty array.
static QByteArray contentOf(const QString &path)
{
    QFile file(path);
    EXPECT_TRUE(file.open(QIODevice::ReadOnly)) << path.toStdString();
    return file.readAll();
}

/// Columns with |, rows with a blank between them.
static QString read(DatabaseService &db, const QByteArray &sql)
{
    // A column without a value leaves nothing between its bars: "draft||||Sale" has no number, no
    // order number and no time of submission.
    QStringList rows;
    for (Statement row = db.selectWithArguments(sql); row.next();) {
        QStringList columns;
        for (int i = 0; i < row.columnCount(); ++i)
            columns += row.text(i);
        rows += columns.join(u'|');
    }
    return rows.join(u' ');
}

/// What each version of the program did to a database, read once: an ordinary user may not see this checkout.
static const QList<QByteArray> &versions()
{
    static const QList<QByteArray> versions = [] {
        QList<QByteArray> scripts;
        for (int i = 0; i <= 4; ++i)
            scripts += contentOf(QStringLiteral(QT_TESTCASE_SOURCEDIR "/data/databases/version%1.sql").arg(i));
        return scripts;
    }();
    return versions;
}

/// A folder with a database as a program of the given version has left it.
struct Shop
{
    // The scripts build on each other: Shop(2) runs 0, 1 and 2 in this order. With -1 the loop
    // does not run and there is only a folder and a path, no file yet.
    explicit Shop(int version = -1)
    {
        for (int i = 0; i <= version; ++i)
            run(path, versions()[i]);
    }
    // In memory where there is such a folder: a killed process loses nothing there either, and nobody waits for a disk.
    QTemporaryDir folder{(QTemporaryDir("/dev/shm/try-XXXXXX").isValid() ? QString("/dev/shm") : QDir::tempPath()) + "/shop-XXXXXX"};
    // Has to be declared after folder, since members are initialised in the order of their
    // declaration.
    const QString path = folder.filePath("pos.db");
};

/// Every column and constraint of every table, without what means nothing.
static QSet<QString> columnsOf(DatabaseService &db)
{
    QSet<QString> columns;
    for (Statement row = db.selectWithArguments("SELECT name, sql FROM sqlite_schema WHERE type = 'table'"); row.next();) {
        // " (1)" has to go before the blanks do, for it is found by its blank. Quotes and white
        // space go too, so that two spellings of one column compare equal.
        QString sql = row.text(1).remove(" (1)").remove(u'"').remove(QRegularExpression("\\s"));
        // Keeps what is between the outer brackets. The comma added at the end closes the last
        // column, which would otherwise never be collected.
        sql = sql.sliced(sql.indexOf(u'(') + 1).chopped(1) + u',';
        int depth = 0, start = 0;
        for (int i = 0; i < sql.size(); ++i) {
            // Only a comma outside all inner brackets ends a column. Of "id TEXT, n INT CHECK (n
            // IN (1, 2))" in a table T come "T idTEXT" and "T nINTCHECK(nIN(1,2))"; the comma
            // between 1 and 2 is met at depth 2.
            depth += (sql[i] == u'(') - (sql[i] == u')');
            if (sql[i] == u',' && depth == 0) {
                columns += row.text(0) + u' ' + sql.sliced(start, i - start);
                start = i + 1;
            }
        }
    }
    return columns;
}

/// A new migration makes this one more, and adds what it does to the cases below.
static constexpr int newestVersion = 8;

// The rows are the same whichever version the shop began with, so a migration that loses or
// changes something on one of the paths fails here.
static void expectShopOfToday(DatabaseService &db)
{
    EXPECT_EQ(read(db, "PRAGMA user_version"), QString::number(newestVersion));
    struct Case
    {
        const char *sql, *rows;
    };
    for (
        const auto &[sql, rows] : {
            Case{"PRAGMA integrity_check", "ok"},
            {"SELECT posName, currencyCode, defaultLanguageId, printBillDirectly, createdAt, appScale, dangerousSounds, mainPage FROM Settings",
             "دكان علي|LYD|arabic|0|2023-01-02T03:04:05.678|1.0|1.0|posPage"},
            {R"(SELECT "key", "value" FROM Permissions WHERE roleId = 'cashier' AND "key" IN ('canShowItems', 'canEditItems', 'canAddItems',
            'canShowClients', 'canShowReports', 'canShowDashboard') ORDER BY "key")",
             "canAddItems|1 canEditItems|0 canShowClients|0 canShowDashboard|0 canShowItems|1 canShowReports|1"},
            {R"(SELECT count(*), sum("value") FROM Permissions JOIN Roles ON Roles.id = roleId WHERE name = 'manager')", "112|93"},
            {R"(SELECT count(*) FROM Permissions WHERE roleId = 'waiter' AND "value")", "0"},
            {R"(SELECT id, number, orderNumber, submittedAt, type, discount, client, "by" FROM Documents ORDER BY date)",
             R"(bill|7|3|2023-05-01T12:01:00.000|Sale|{"type":"Percentage","value":10.0}|mona|2 draft||||Sale|||2 delivery|7||2023-05-02T08:00:00.000|Purchase|||1)"},
            {"SELECT id, name, costPrice, isQuantityDividable, canChangeCost, minimumStock FROM Items ORDER BY id",
             "delivery|Delivery|0.0|1|0|0.0 tea|شاي|2.5|0|0|0.0"},
            {"SELECT id, name, costPrice, effectivePrice, quantity FROM DocumentItems ORDER BY id",
             "line 1|شاي|2.5|line 1|1.5 line 2|Delivery|0.0|line 2|1.0"},
            {R"(SELECT id, "value", itemId FROM ItemPrices ORDER BY id)",
             "delivery price|5.0|delivery line 1|4.0|line 1 line 2|5.0|line 2 tea price|4.0|tea"},
            {"SELECT id, name FROM Prices", "retail|deleted price list"},
            {R"(SELECT id, pageSize, fontFactor, "left", copies, footer FROM PrintStations ORDER BY id)",
             "kitchen|roll80|1.5|2.0|2| office|a4Portrait|0.75|0.0|1|شكرا"},
            {"SELECT itemId, printerId FROM ItemPrinters", "tea|kitchen"},
            {"SELECT username, level, profileImageUri FROM Users ORDER BY id", "ali|100|Shop/Pictures/ali.png huda|1|"},
            {"SELECT uri FROM Media ORDER BY id", R"(media/a.png D:\old\b.png https://example.com/Talvoro-POS/c.png)"},
        })
        EXPECT_EQ(read(db, sql), rows) << sql;
}

TEST(Opening, KnowsTheOrdersThatAnOlderProgramHasSentToTheKitchen)
{
    // A shop of version 4 is first brought up to date, then its kitchen tables are put back into
    // the form of version 5, so that the next opening has to convert them.
    const Shop shop(4);
    DatabaseService(shop.path).executeBatch(R"(
        INSERT INTO KitchenNotes (id, value) VALUES ('hot', 'hot');
        INSERT INTO DocumentItems (id, itemId, name, costPrice, quantity, documentId) VALUES
            ('line 3', 'tea', 'Tea', 1, 2, 'draft'), ('line 4', 'tea', 'Tea', 1, 1.5, 'draft');
        INSERT INTO BillItemKitchenNotes VALUES ('line 4', 'hot');
        DELETE FROM KitchenOrders;
        DROP TABLE KitchenTickets;
        CREATE TABLE KitchenTickets (id TEXT NOT NULL PRIMARY KEY, documentId TEXT NOT NULL, printStationId TEXT NOT NULL, sale TEXT NOT NULL);
        INSERT INTO KitchenTickets VALUES ('1', 'draft', 'kitchen', '{}'), ('2', 'draft', 'gone', '{}');
        PRAGMA user_version = 5)");
    // The database above was a temporary and is closed by now, so this is a real second opening.
    DatabaseService db(shop.path);
    EXPECT_EQ(read(db, "SELECT documentId, lines FROM KitchenOrders"),
              R"(draft|[{"itemId":"tea","name":"Tea","quantity":2.0,"billItemNotes":[]},)"
              R"({"itemId":"tea","name":"Tea","quantity":1.5,"billItemNotes":[{"value":"hot"}]}])");
    // Ticket 1 was for the kitchen, so office, the other station, counts as having taken it.
    // Ticket 2 names a station that does not exist, and its list stays empty.
    EXPECT_EQ(read(db, "SELECT id, takenBy FROM KitchenTickets"), R"(1|["office"] 2|[])") << "what still waits";
}

TEST(Opening, BringsEveryVersionToTodaysTablesAndKeepsItsRows)
{
    DatabaseService fresh{QString()};
    for (int version = 0; version < versions().size(); ++version) {
        SCOPED_TRACE(version);
        const Shop shop(version);
        // Has to be read before the update, and read only, because an ordinary opening would
        // already change the tables.
        const auto columnsBefore = columnsOf(*DatabaseService::openReadOnly(shop.path));
        {
            DatabaseService db(shop.path);
            expectShopOfToday(db);
            // The difference is taken both ways: the first finds columns that the update left
            // over, the second those it did not add.
            EXPECT_EQ((columnsOf(db) - columnsOf(fresh)).values(), QStringList());
            EXPECT_EQ((columnsOf(fresh) - columnsOf(db)).values(), QStringList());
        }
        // The copy made before the update must still have the old version number and the old
        // columns.
        const auto old = DatabaseService::openReadOnly(copyBeforeUpdate(shop.path));
        EXPECT_EQ(read(*old, "PRAGMA user_version"), QString::number(version));
        EXPECT_EQ(columnsOf(*old), columnsBefore);
        const QByteArray after = contentOf(shop.path);
        // Opening a file that is up to date must not change a single byte of it.
        DatabaseService again(shop.path);
        EXPECT_EQ(contentOf(shop.path), after) << "nothing was left to do";
    }
}

TEST(Opening, KeepsTheOldFileUntilSomebodyComesBackToTheNewOne)
{
    const Shop shop(4);
    // Gives the users a password known to the test, hashed as signIn expects it.
    run(shop.path, "UPDATE Users SET password = '" + hashPassword("secret").toUtf8() + "'");
    // Opens the shop, tries to sign in, waits for the answer and tells whether the copy from
    // before the update is still there.
    const auto isKept = [&](const char *password) {
        DatabaseWorker worker;
        worker.openPosDatabase(shop.path, {});
        UsersRepository(worker).signIn("ali", password).waitForFinished();
        return QFile::exists(copyBeforeUpdate(shop.path));
    };
    DatabaseService(shop.path); // and dies before anybody has seen it
    EXPECT_TRUE(isKept("wrong"));
    EXPECT_FALSE(isKept("secret"));

    // Sends the shop back to version 6, so that the next opening updates again and makes a new
    // copy. A sign-in during that same opening does not remove it; one during a later opening
    // does.
    run(shop.path, "PRAGMA user_version = 6");
    EXPECT_TRUE(isKept("secret")) << "he sees it for the first time";
    EXPECT_FALSE(isKept("secret"));
}

TEST(Opening, LeavesTheHighestLevelToWhomeverIsInCharge)
{
    const char *levels = "SELECT username, level FROM Users ORDER BY id";
    const Shop shop(0);
    run(shop.path, "UPDATE Users SET role = iif(username = 'ali', 'cashier', 'admin')");
    // read takes a reference that no temporary can bind to, hence the pointer. It lives to the end
    // of the statement, so the file is closed before the next change.
    EXPECT_EQ(read(*std::make_unique<DatabaseService>(shop.path), levels), "ali|1 huda|100");

    run(shop.path, "INSERT INTO Users (id, firstName, username, role) VALUES ('3', 'Salma', 'salma', 'cashier')");
    struct Case // as an older version has left them, and their owner since
    {
        int version;
        const char *inCharge;
        int ali, huda, salma;
        const char *after;
    };
    for (const auto &[version, inCharge, ali, huda, salma, after] : {
             // With version 5 or 6 the highest level goes to somebody with the admin role: of huda
             // at 1 and salma at 20 it is salma, the higher one. Ali keeps it if he is an admin
             // himself, or if nobody is. With version 7 ali only falls back to 1 if huda has 100
             // as well; at 50 she does not count, and his 20 is left alone. With version 8 nothing
             // is done any more.
             Case{5, "huda", 100, 1, 1, "ali|1 huda|100 salma|1"},
             {6, "huda salma", 100, 1, 20, "ali|1 huda|1 salma|100"},
             {6, "ali huda", 100, 1, 1, "ali|100 huda|1 salma|1"},
             {6, "", 100, 1, 1, "ali|100 huda|1 salma|1"},
             {7, "huda", 100, 100, 1, "ali|1 huda|100 salma|1"},
             {7, "huda", 20, 100, 100, "ali|20 huda|100 salma|100"},
             {7, "huda", 100, 50, 1, "ali|100 huda|50 salma|1"},
             {8, "huda", 100, 100, 1, "ali|100 huda|100 salma|1"},
         }) {
        // instr finds a name anywhere in the list: in "ali huda" ali is at 1 and huda at 5, so
        // both become admin, while salma gives 0 and becomes cashier.
        run(shop.path, QStringLiteral("UPDATE Users SET role = iif(instr('%1', username), 'admin', 'cashier'),"
                                      " level = CASE username WHEN 'ali' THEN %2 WHEN 'huda' THEN %3 ELSE %4 END; PRAGMA user_version = %5")
                           .arg(QLatin1String(inCharge))
                           .arg(ali)
                           .arg(huda)
                           .arg(salma)
                           .arg(version)
                           .toUtf8());
        EXPECT_EQ(read(*std::make_unique<DatabaseService>(shop.path), levels), after) << version;
    }
}

TEST(Opening, MendsWhatWouldKeepAnOldShopClosed)
{
    const Shop shop(0);
    // CREATE TABLE AS copies the rows but no keys or constraints, so the new Documents accepts
    // three sales with the number 7.
    run(shop.path, R"(
        UPDATE Settings SET defaultLanguageId = 'gone', defaultFundAccount = 'gone';
        CREATE TABLE Copy AS SELECT * FROM Documents;
        DROP TABLE Documents;
        ALTER TABLE Copy RENAME TO Documents;
        INSERT INTO Documents (id, number, date, type) VALUES
            ('third', 7, '2023-07-01T10:00:00.000', 'Sale'), ('second', 7, '2023-06-01T10:00:00.000', 'Sale'), ('other', 8, '2023-06-01T10:00:00.000', 'Sale'))");
    DatabaseService db(shop.path);
    // The earliest sale keeps its number. Those after it get the next ones above the highest,
    // which is 8: second, of June, becomes 9 and third, of July, becomes 10.
    EXPECT_EQ(read(db, "SELECT id, number FROM Documents WHERE type = 'Sale' AND number ORDER BY number"),
              "bill|7 other|8 second|9 third|10");
    // Two documents were renumbered, but there is a single notice about it.
    ASSERT_EQ(db.notices.size(), 1);
    EXPECT_TRUE(QString(db.notices[0].what()).contains("7 \u2192 9")) << db.notices[0].what();
    // A language that does not exist gives way to the first one in the table, a fund account that
    // does not exist to none.
    EXPECT_EQ(
        read(db, "SELECT defaultLanguageId = (SELECT id FROM Languages ORDER BY rowid LIMIT 1), defaultFundAccount IS NULL FROM Settings"),
        "1|1");
}

TEST(Opening, AddsWhatAFailedUpdateOfAnOldProgramLeftOut)
{
    // There is no file yet; the opening below creates it with the newest tables.
    const Shop shop;
    {
        DatabaseService db(shop.path);
    }
    // The version number stays the newest, so it does not tell the next opening that anything is
    // missing.
    run(shop.path,
        "DROP TABLE Alerts; DROP INDEX index_Documents_date; CREATE INDEX index_Documents_old ON Documents(type, number); ALTER TABLE Settings DROP COLUMN mainPage;"
        "ALTER TABLE Settings DROP COLUMN showBillNumber; ALTER TABLE Items DROP COLUMN minimumStock");
    DatabaseService db(shop.path), fresh{QString()};
    EXPECT_EQ((columnsOf(fresh) - columnsOf(db)).values(), QStringList());
    // With the table and the date index back, the counts agree only if index_Documents_old has
    // gone again.
    EXPECT_EQ(read(db, "SELECT count(*) FROM sqlite_schema"), read(fresh, "SELECT count(*) FROM sqlite_schema"));
}

TEST(Opening, AnUpdateThatIsKilledIsFinishedByTheNextOpening)
{
    const Shop old(0);
    int statement = 1;
    // Kills the update at statement 1, 8, 15 and so on, until one opening gets through before its
    // statement is reached.
    for (bool died = true; died; statement += 7) {
        SCOPED_TRACE(statement);
        const Shop shop;
        // QFile::copy does not overwrite; it works here because a Shop without a version has no
        // file.
        QFile::copy(old.path, shop.path);
        died = diesAtStatement(statement, [&] { DatabaseService db(shop.path); });
        // Read only, so that looking at the file does not finish the update.
        const QString reached = read(*DatabaseService::openReadOnly(shop.path), "PRAGMA user_version");
        // The file is either untouched or done, never at a version between.
        EXPECT_TRUE(reached == "0" || reached == QString::number(newestVersion)) << reached.toStdString();
        DatabaseService db(shop.path);
        expectShopOfToday(db);
        // If the update had not come through, the opening above has done it anew, and the copy
        // must hold the old content, with its PrinterItems.
        if (reached == "0") {
            const auto copy = DatabaseService::openReadOnly(copyBeforeUpdate(shop.path));
            EXPECT_EQ(read(*copy, "SELECT user_version, (SELECT count(*) FROM PrinterItems) FROM pragma_user_version"), "0|1");
        }
    }
    // Guards against a loop that ends too early: to pass 150 in steps of 7 it takes 22 rounds, of
    // which all but the last died.
    EXPECT_GT(statement, 150);
}

// Turns the outcome into a text that can be compared, also from another thread or process. Other
// exceptions than Failure pass through.
static QString failureOfOpening(const QString &path)
{
    try {
        DatabaseService db(path);
        return QStringLiteral("opened");
    } catch (const Failure &failure) {
        return QString::fromUtf8(failure.what());
    }
}

/// Root may write everywhere; the cashier may not.
struct OrdinaryUser
{
    OrdinaryUser()
    {
        if (wasRoot)
            EXPECT_EQ(seteuid(65534), 0);
    }
    // Only the effective user was changed, so the process may take root back.
    ~OrdinaryUser()
    {
        if (wasRoot)
            EXPECT_EQ(seteuid(0), 0);
    }
    // Initialised before the constructor's body runs, and so still tells who the user was before
    // the change.
    const bool wasRoot = geteuid() == 0;
};

TEST(Opening, SaysWhatIsWrongAndLeavesTheFileAlone)
{
    // Has to come before OrdinaryUser: the scripts are read while that is still allowed, and later
    // calls get the stored list.
    versions();
    const OrdinaryUser user;
    struct Case
    {
        const char *failure;
        std::function<void(const QString &)> spoil;
    };
    const auto write = [](const QString &path, const QByteArray &content) {
        QFile file(path);
        ASSERT_TRUE(file.open(QIODevice::WriteOnly) && file.write(content) == content.size());
    };
    const auto forbidWriting = [](const QString &path) {
        // Takes the right to write from owner, user, group and others: 0x6644 becomes 0x4444.
        QFile::setPermissions(path, QFile::permissions(path) & ~QFile::Permissions(0x2222));
    };
    for (const bool wasUpdated : {false, true})
        for (const auto &[failure, spoil] : {
                 // Every case runs on a shop of version 4 and on one already updated. The last
                 // damage begins at byte 100, behind the header of an SQLite file, so the file
                 // still looks like a database at first. In the last case the file may be written
                 // but nothing can be created beside it.
                 Case{"database newer than program",
                      [](const QString &path) { run(path, "PRAGMA user_version = " + QByteArray::number(newestVersion + 1)); }},
                 {"database damaged", [&](const QString &path) { write(path, "Dear diary"); }},
                 {"database damaged", [&](const QString &path) { write(path, contentOf(path).first(20000)); }},
                 {"database damaged", [&](const QString &path) { write(path, contentOf(path).replace(100, 2000, QByteArray(2000, 'x'))); }},
                 {"database read only", forbidWriting},
                 {"database read only", [&](const QString &path) { forbidWriting(QFileInfo(path).path()); }},
             }) {
            SCOPED_TRACE(testing::Message() << failure << wasUpdated);
            const Shop shop(4);
            if (wasUpdated) {
                DatabaseService(shop.path);
                // The copy comes from this preparation; left there, it would spoil the list of
                // files below.
                QFile::remove(copyBeforeUpdate(shop.path));
            }
            spoil(shop.path);
            // Taken after the damage, since opening must leave the file just as it found it.
            const QByteArray before = contentOf(shop.path);
            EXPECT_EQ(failureOfOpening(shop.path), failure);
            QFile::setPermissions(shop.folder.path(), QFile::Permissions(0x7700)); // so that it can be removed
            EXPECT_EQ(contentOf(shop.path), before);
            QStringList files = QDir(shop.folder.path()).entryList(QDir::Files);
            // SQLite's own files beside the database are accepted as long as the -wal is empty or
            // absent, for then no change is waiting in it.
            files.removeIf([&](const QString &name) {
                return name.startsWith("pos.db-") && QFileInfo(shop.folder.filePath("pos.db-wal")).size() == 0;
            });
            EXPECT_EQ(files, QStringList("pos.db"));
        }
}

/// Another program that has locked the whole file.
struct Lock
{
    explicit Lock(const QString &path)
    {
        sqlite3_open(path.toUtf8().constData(), &db);
        EXPECT_EQ(sqlite3_exec(db, "BEGIN EXCLUSIVE", nullptr, nullptr, nullptr), SQLITE_OK);
    }
    // Closing rolls the open transaction back and so releases the lock.
    ~Lock() { sqlite3_close(db); }
    sqlite3 *db = nullptr;
};

TEST(Opening, WaitsForAnotherProgram)
{
    const Shop shop(4);
    auto lock = std::make_unique<Lock>(shop.path);
    // std::launch::async is needed: a deferred call would not start before get, and wait_for would
    // not report a timeout.
    auto opening = std::async(std::launch::async, failureOfOpening, shop.path);
    EXPECT_EQ(opening.wait_for(std::chrono::milliseconds(200)), std::future_status::timeout);
    lock.reset();
    EXPECT_EQ(opening.get(), "opened");
}

TEST(Opening, TwoProgramsUpdateOneFile)
{
    const Shop old(4);
    for (int round = 0; round < 10; ++round) {
        const Shop shop;
        QFile::copy(old.path, shop.path);
        std::array<pid_t, 2> programs;
        // Each child leaves with _exit, so that it runs no destructors and does not remove the
        // folder that the parent and the other child still use. Its status is 0 if the shop
        // opened.
        for (pid_t &program : programs)
            if (program = fork(); program == 0)
                _exit(failureOfOpening(shop.path) != "opened");
        for (const pid_t program : programs) {
            int status = 0;
            waitpid(program, &status, 0);
            EXPECT_EQ(status, 0);
        }
        if (QFile::exists(copyBeforeUpdate(shop.path))) // else one began when the other was done
            EXPECT_EQ(read(*DatabaseService::openReadOnly(copyBeforeUpdate(shop.path)), "PRAGMA user_version"), "4");
        DatabaseService db(shop.path);
        expectShopOfToday(db);
    }
}

TEST(Opening, AnUpdateOnAFullDiskChangesNothingThatTheNextOneMisses)
{
    // Static, because a lambda that becomes a function pointer cannot capture anything.
    static int pages;
    // SQLite calls this for each new connection, with the three arguments of an extension's entry
    // point, although it is registered as a function without any.
    const auto limit = reinterpret_cast<void (*)()>(+[](sqlite3 *db, char **, const sqlite3_api_routines *) {
        return sqlite3_exec(db, "PRAGMA max_page_count = " + QByteArray::number(pages), nullptr, nullptr, nullptr);
    });
    const Shop old(0);
    QString failure;
    for (pages = 10; failure != "opened"; pages += 10) {
        SCOPED_TRACE(pages);
        const Shop shop;
        QFile::copy(old.path, shop.path);
        sqlite3_auto_extension(limit);
        failure = failureOfOpening(shop.path);
        // Has to be taken back before the next opening, which must have room to finish the update.
        sqlite3_cancel_auto_extension(limit);
        EXPECT_TRUE(failure == "opened" || failure.endsWith("disk full")) << failure.toStdString();
        DatabaseService db(shop.path);
        expectShopOfToday(db);
    }
    // At least 100 pages were needed, so at least nine tries, from 10 to 90, met a full disk.
    EXPECT_GT(pages, 100);
}

static void fillUnits(DatabaseService &db, int rows, const QString &name)
{
    db.execute("DELETE FROM Units");
    // The first row is there in any case, so rows = 1 gives one; then i grows until it reaches
    // rows.
    db.execute(
        "WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < ?) INSERT INTO Units (id, name) SELECT i, ? FROM n", rows,
        name);
}

TEST(Copy, IsWholeOrTheOldOneWheneverTheProgramDies)
{
    const Shop shop;
    DatabaseService one{QString()}, other{QString()};
    // The two contents differ in both count and name, so a mixture of them cannot pass for either.
    fillUnits(one, 20000, "one");
    fillUnits(other, 30000, "other");
    one.copyToFile(shop.path);
    for (int round = 0; round < 30; ++round) {
        const pid_t child = fork();
        // The child copies in turns until it is killed; the parent skips the loop.
        while (child == 0) {
            other.copyToFile(shop.path);
            one.copyToFile(shop.path);
        }
        // Kills after 5 ms in the first round and about 15.7 ms in the last, to hit different
        // moments of the copying.
        usleep(5000 + round * 370);
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        const auto db = DatabaseService::openReadOnly(shop.path);
        EXPECT_EQ(read(*db, "PRAGMA integrity_check"), "ok");
        const QString units = read(*db, "SELECT count(*), min(name), max(name) FROM Units");
        EXPECT_TRUE(units == "20000|one|one" || units == "30000|other|other") << units.toStdString();
    }
}

/// A database whose program died amid a large change, which was already written in part. Older programs wrote it into the file
/// and kept what was there in a journal.
struct CrashedShop : Shop
{
    explicit CrashedShop(bool byOldProgram)
    {
        const QString beside = path + (byOldProgram ? "-journal" : "-wal");
        {
            DatabaseService db(path);
            fillUnits(db, 20000, "old");
        }
        // The journal mode DELETE is what makes SQLite use a -journal instead of a -wal.
        if (byOldProgram)
            run(path, "PRAGMA journal_mode = DELETE");
        // The tiny cache makes SQLite write changed pages out before the COMMIT, which is the
        // fourth statement.
        diesAtStatement(4, [&] { run(path, "PRAGMA cache_size = 5; BEGIN; UPDATE Units SET name = 'half'; COMMIT"); });
        EXPECT_GT(QFileInfo(beside).size(), 0);
    }
};

TEST(Copy, MeetsNoJournalOfTheOldContent)
{
    DatabaseService source{QString()};
    fillUnits(source, 1, "new");
    for (const bool byOldProgram : {false, true})
        for (const bool fileIsLost : {false, true}) {
            const CrashedShop shop(byOldProgram);
            // The file is gone but its journal remains, and must not be applied to the copy that
            // takes its place.
            if (fileIsLost)
                QFile::remove(shop.path);
            source.copyToFile(shop.path);
            const auto copy = DatabaseService::openReadOnly(shop.path);
            EXPECT_EQ(read(*copy, "PRAGMA integrity_check"), "ok");
            EXPECT_EQ(read(*copy, "SELECT name FROM Units"), "new");
        }
}

TEST(ReadOnly, SeesWhatWasThereBeforeACrashAndChangesNothing)
{
    for (const bool byOldProgram : {false, true}) {
        const CrashedShop shop(byOldProgram);
        const auto db = DatabaseService::openReadOnly(shop.path);
        // DISTINCT would give a second row if any of the half-written change could be seen.
        EXPECT_EQ(read(*db, "SELECT DISTINCT name FROM Units"), "old");
        EXPECT_THROW(db->execute("DELETE FROM Units"), DatabaseError);
        EXPECT_THROW(DatabaseService::openReadOnly(shop.folder.filePath("none.db")), DatabaseError);
        EXPECT_FALSE(QFile::exists(shop.folder.filePath("none.db")));
    }
}

TEST(Copy, FailsWhereItCannotReadOrWrite)
{
    const Shop shop, other;
    DatabaseService db(shop.path);
    fillUnits(db, 1, "here");
    db.copyToFile(other.path);
    // A copy that fails must leave the earlier one at other.path as it was.
    EXPECT_THROW(db.copyToFile("/no/such/folder/pos.db"), DatabaseError);
    EXPECT_EQ(read(*DatabaseService::openReadOnly(other.path), "SELECT name FROM Units"), "here");

    // After a move that fails, db still works on its old file.
    EXPECT_THROW(db.moveToFile("/no/such/folder/pos.db"), DatabaseError);
    EXPECT_EQ(read(db, "SELECT name FROM Units"), "here");
    db.moveToFile(other.path);
    // After the move db writes to the new file only; the old one keeps "here".
    fillUnits(db, 1, "there");
    EXPECT_EQ(read(*DatabaseService::openReadOnly(shop.path), "SELECT name FROM Units"), "here");
    EXPECT_EQ(read(*DatabaseService::openReadOnly(other.path), "SELECT name FROM Units"), "there");
}
