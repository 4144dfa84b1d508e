#include "data/databaseworker.h"
#include "testing/printing.h"
#include <QTemporaryDir>
#include <gtest/gtest.h>

static int countUnits(DatabaseService &db)
{
    Statement row = db.selectWithArguments("SELECT COUNT(*) FROM Units");
    row.next();
    return int(row.integer(0));
}

static void addUnit(DatabaseService &db, const QString &name)
{
    db.execute("INSERT INTO Units (id, name) VALUES (?, ?)", name, name);
}

TEST(DatabaseWorker, TasksWaitForTheOpeningAndTheNextOne)
{
    DatabaseWorker worker;
    const auto early = worker.runOnDatabaseWorker(countUnits);
    EXPECT_FALSE(early.isFinished());
    worker.openPosDatabase({}, {});
    EXPECT_EQ(early.result(), 0);

    worker.runOnDatabaseWorker([](DatabaseService &db) { addUnit(db, "kg"); });
    const auto before = worker.runOnDatabaseWorker(countUnits);
    worker.closePosDatabase().waitForFinished();
    EXPECT_EQ(before.result(), 1) << "sent before the closing, so it sees the old database";

    const auto later = worker.runOnDatabaseWorker(countUnits);
    EXPECT_FALSE(later.isFinished());
    worker.openPosDatabase({}, {});
    EXPECT_EQ(later.result(), 0);
}

TEST(DatabaseWorker, AFailedOpeningFailsEveryTaskUntilTheNextOne)
{
    DatabaseWorker worker;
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
    EXPECT_THROW(worker.runOnDatabaseWorker([](DatabaseService &db) {
        addUnit(db, "kg");
        addUnit(db, "kg");
    }).waitForFinished(), DatabaseError);
    EXPECT_EQ(worker.runOnDatabaseWorker(countUnits).result(), 0);

    // A failure inside a nested piece undoes that piece alone.
    worker.runOnDatabaseWorker([](DatabaseService &db) {
        addUnit(db, "kg");
        try {
            db.inTransaction([&] {
                addUnit(db, "g");
                addUnit(db, "g");
            });
        } catch (const DatabaseError &) {
        }
    }).waitForFinished();
    EXPECT_EQ(worker.runOnDatabaseWorker(countUnits).result(), 1);
}

TEST(DatabaseWorker, EndsWithoutLosingQueuedWritesOrHangingCallers)
{
    const QTemporaryDir folder;
    const QString path = folder.filePath("pos.db");
    {
        DatabaseWorker worker;
        worker.openPosDatabase(path, folder.path());
        for (int i = 0; i < 200; ++i)
            worker.runOnDatabaseWorker([i](DatabaseService &db) { addUnit(db, QString::number(i)); });
    }
    EXPECT_EQ(countUnits(*DatabaseService::openReadOnly(path)), 200);

    QFuture<int> never;
    {
        DatabaseWorker worker;
        never = worker.runOnDatabaseWorker(countUnits);
    }
    EXPECT_THROW(never.result(), Failure);
}
