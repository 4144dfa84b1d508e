/*
 * Checks the order, the atomicity and the ending of work that is sent to the database thread.
 * Tasks wait in a queue for the opening of a database, run one after another and are undone as a
 * whole when they throw. Readings of a database file run beside the writes, see one fixed moment
 * and can be given up. The futures carry results and exceptions back, so a future that never
 * finished would hang its test.
 */
#include "data/databaseworker.h"
#include "testing/printing.h"
#include <QDir>
#include <QSemaphore>
#include <QTemporaryDir>
#include <gtest/gtest.h>

static int countUnits(DatabaseService &db)
{
    // A count gives one row even for an empty table, but next() has to step onto it before it can
    // be read.
    Statement row = db.selectWithArguments("SELECT COUNT(*) FROM Units");
    row.next();
    return int(row.integer(0));
}

// The name serves as the id as well, so adding the same name twice throws DatabaseError. The tests
// below use that to make a task fail halfway.
static void addUnit(DatabaseService &db, const QString &name) { db.execute("INSERT INTO Units (id, name) VALUES (?, ?)", name, name); }

TEST(DatabaseWorker, TasksWaitForTheOpeningAndTheNextOne)
{
    DatabaseWorker worker;
    // Sent before there is a database. It has to wait for the opening, neither failing nor
    // running.
    const auto early = worker.runOnDatabaseWorker(countUnits);
    EXPECT_FALSE(early.isFinished());
    worker.openPosDatabase({}, {});
    EXPECT_EQ(early.result(), 0);

    // Nobody waits for this write. The count after it still sees 1, because tasks run in the order
    // they were sent.
    worker.runOnDatabaseWorker([](DatabaseService &db) { addUnit(db, "kg"); });
    const auto before = worker.runOnDatabaseWorker(countUnits);
    worker.closePosDatabase().waitForFinished();
    EXPECT_EQ(before.result(), 1) << "sent before the closing, so it sees the old database";

    // Sent after the closing, so it belongs to the next database, which is new and holds 0 units.
    const auto later = worker.runOnDatabaseWorker(countUnits);
    EXPECT_FALSE(later.isFinished());
    worker.openPosDatabase({}, {});
    EXPECT_EQ(later.result(), 0);
}

TEST(DatabaseWorker, AFailedOpeningFailsEveryTaskUntilTheNextOne)
{
    DatabaseWorker worker;
    // Already waiting when the opening fails, so it gets the error of that opening. A task sent
    // afterwards gets it too, instead of waiting for a database that didn't come.
    auto early = worker.runOnDatabaseWorker(countUnits);
    EXPECT_THROW(worker.openPosDatabase("/no/such/folder/pos.db", {}).waitForFinished(), DatabaseError);
    EXPECT_THROW(early.result(), DatabaseError);
    EXPECT_THROW(worker.runOnDatabaseWorker(countUnits).result(), DatabaseError);
    worker.closePosDatabase();
    worker.openPosDatabase({}, {});
    EXPECT_EQ(worker.runOnDatabaseWorker(countUnits).result(), 0);
}

TEST(DatabaseWorker, ATaskIsWholeOrNotAtAll)
{
    DatabaseWorker worker;
    worker.openPosDatabase({}, {});
    EXPECT_THROW(worker
                     .runOnDatabaseWorker([](DatabaseService &db) {
                         addUnit(db, "kg");
                         // The first insert succeeded and this one throws. The count of 0 below
                         // shows that the first was undone with it.
                         addUnit(db, "kg");
                     })
                     .waitForFinished(),
                 DatabaseError);
    EXPECT_EQ(worker.runOnDatabaseWorker(countUnits).result(), 0);

    // A failure inside a nested piece undoes that piece alone.
    worker
        .runOnDatabaseWorker([](DatabaseService &db) {
            addUnit(db, "kg");
            try {
                // The second "g" fails and takes the first one along, while "kg" stays because the
                // exception is caught outside the nested piece. That leaves 1, where undoing the
                // whole task would leave 0.
                db.inTransaction([&] {
                    addUnit(db, "g");
                    addUnit(db, "g");
                });
            } catch (const DatabaseError &) {
            }
        })
        .waitForFinished();
    EXPECT_EQ(worker.runOnDatabaseWorker(countUnits).result(), 1);
}

TEST(DatabaseWorker, EndsWithoutLosingQueuedWritesOrHangingCallers)
{
    const QTemporaryDir folder;
    const QString path = folder.filePath("pos.db");
    {
        // The worker is destroyed at the end of this block with writes that may still be queued.
        // Its destructor has to finish them, as the 200 rows in the file prove.
        DatabaseWorker worker;
        worker.openPosDatabase(path, folder.path());
        for (int i = 0; i < 200; ++i)
            worker.runOnDatabaseWorker([i](DatabaseService &db) { addUnit(db, QString::number(i)); });
    }
    EXPECT_EQ(countUnits(*DatabaseService::openReadOnly(path)), 200);

    QFuture<int> never;
    {
        DatabaseWorker worker;
        // No database is ever opened for this task. The end of the worker must fail it, or
        // result() would wait for ever.
        never = worker.runOnDatabaseWorker(countUnits);
    }
    EXPECT_THROW(never.result(), Failure);
}

struct ReadingTest : testing::Test
{
    ReadingTest() { worker.openPosDatabase(path, folder.path()); }

    /// Runs until it is given up, and tells when it is under way.
    static int readForEver(DatabaseService &db, QSemaphore &started)
    {
        // Released before the query starts, because the query itself doesn't come back.
        started.release();
        return int(db.selectWithArguments("WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n) SELECT count(*) FROM n").next());
    }
    QFuture<int> startReadingForEver(const QObject *page = nullptr)
    {
        // Shared with the task, which may still be inside release() when this method has already
        // returned.
        const auto started = std::make_shared<QSemaphore>();
        const QFuture<int> reading =
            worker.readOnDatabaseWorker([started](DatabaseService &db) { return readForEver(db, *started); }, page);
        // Makes sure that the reading is running and not just queued, so the tests give up a query
        // in full course.
        started->acquire();
        return reading;
    }

    // The order matters: the path is made from the folder, and the worker, declared last, is
    // destroyed first and has let go of the file when the folder is deleted.
    const QTemporaryDir folder;
    const QString path = folder.filePath("pos.db");
    DatabaseWorker worker;
};

TEST_F(ReadingTest, HoldsUpNoSaleAndStaysInOneMoment)
{
    worker.runOnDatabaseWorker([](DatabaseService &db) { addUnit(db, "kg"); });
    // The two semaphores fix the order: the reading counts, a sale is written, the reading counts
    // again. Both counts are 1, since the reading keeps the moment in which it began.
    const auto counted = std::make_shared<QSemaphore>(), sold = std::make_shared<QSemaphore>();
    const auto counts = worker.readOnDatabaseWorker([=](DatabaseService &db) {
        const int before = countUnits(db);
        counted->release();
        sold->acquire();
        return std::pair(before, countUnits(db));
    });
    counted->acquire();
    worker.runOnDatabaseWorker([](DatabaseService &db) { addUnit(db, "g"); }).waitForFinished();
    // Answered while the reading is still held up by its semaphore, so it doesn't stand in line
    // behind it.
    EXPECT_EQ(worker.answerOnDatabaseWorker(countUnits).result(), 2) << "nor a receipt";
    sold->release();
    EXPECT_EQ(counts.result(), std::pair(1, 1));
    EXPECT_EQ(worker.readOnDatabaseWorker(countUnits).result(), 2);
}

TEST_F(ReadingTest, WritesNothing)
{
    const auto write = [](DatabaseService &db) { addUnit(db, "kg"); };
    EXPECT_THROW(worker.readOnDatabaseWorker(write).waitForFinished(), DatabaseError);
    worker.closePosDatabase();
    worker.openPosDatabase({}, {}); // in memory there is no second connection
    EXPECT_THROW(worker.readOnDatabaseWorker(write).waitForFinished(), DatabaseError);
    // The refusal holds for the reading alone. The same write, sent as an ordinary task, goes
    // through and is the one unit counted below.
    EXPECT_NO_THROW(worker.runOnDatabaseWorker(write).waitForFinished());
    EXPECT_EQ(worker.readOnDatabaseWorker(countUnits).result(), 1);
}

TEST_F(ReadingTest, EndsWithItsPageAndItsShop)
{
    auto page = std::make_unique<QObject>();
    QFuture<int> ofPage = startReadingForEver(page.get());
    // Waits behind the endless reading and belongs to the same page, so it has to be given up
    // without having run.
    QFuture<int> queued = worker.readOnDatabaseWorker(countUnits, page.get());
    // Belongs to no page, so it survives and gets its turn once the endless reading has ended.
    const QFuture<int> ofOthers = worker.readOnDatabaseWorker(countUnits);
    page.reset();
    EXPECT_THROW(ofPage.result(), GivenUp);
    EXPECT_THROW(queued.result(), GivenUp);
    EXPECT_EQ(ofOthers.result(), 0);

    QFuture<int> cancelled = startReadingForEver();
    cancelled.cancel();
    // This result would not come if the cancelled reading still ran.
    EXPECT_EQ(worker.readOnDatabaseWorker(countUnits).result(), 0);

    QFuture<int> ofShop = startReadingForEver();
    worker.closePosDatabase().waitForFinished();
    EXPECT_THROW(ofShop.result(), GivenUp);
    // The companion files that SQLite keeps beside an open database have to be gone after the
    // closing.
    EXPECT_EQ(QDir(folder.path()).entryList(QDir::Files), QStringList("pos.db")) << "a shop at rest is one file";

    const QFuture<int> next = worker.readOnDatabaseWorker(countUnits);
    EXPECT_FALSE(next.isFinished());
    worker.openPosDatabase({}, {});
    EXPECT_EQ(next.result(), 0);
}

TEST(Reading, EndsWithTheProgram)
{
    const QTemporaryDir folder;
    QFuture<int> reading;
    {
        DatabaseWorker worker;
        worker.openPosDatabase(folder.filePath("pos.db"), folder.path());
        // No single query here is endless, so stopping the one that runs isn't enough if the next
        // could start afresh. The loop ends only when countUnits throws.
        reading = worker.readOnDatabaseWorker([](DatabaseService &db) {
            for (;;)
                countUnits(db);
            // Isn't reached, but gives the lambda its return type, which the QFuture<int> needs.
            return 0;
        });
    }
    EXPECT_THROW(reading.result(), GivenUp);
}
