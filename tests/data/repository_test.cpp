/*
 * Checks how a repository stores records and how a ListHolder mirrors them as a list model. Saves
 * and deletions are sent through the holder to the repository, which runs them on the database
 * worker. The holder then reports the change by signals, so the tests wait with comes() until the
 * event loop has delivered it. Where a test needs the stored truth, it asks the repository
 * directly and blocks on the future.
 */
#include "documents/stock/inventoriesrepository.h"
#include "lists/recordlist.h"
#include "records/namedrecords.h"
#include "records/places.h"
#include "testing/printing.h"
#include "testing/waiting.h"
#include <QAbstractItemModelTester>
#include <gtest/gtest.h>

// Each letter becomes one record, with its small form as the id and the letter itself as the name.
// So "aBc" has the same ids as "abc", but the record b is now named B, which makes it an edit and
// not another row.
static QList<Unit> units(const QString &ids)
{
    QList<Unit> rows;
    for (const QChar id : ids)
        rows.append({{id.toLower()}, id});
    return rows;
}

struct Database
{
    Database() { worker.openPosDatabase({}, {}); }
    DatabaseWorker worker;
    // Declared after the worker because it is built on it, and so it is also destroyed first.
    Repository<Unit> units{worker};
};

TEST(ListHolder, AssignReachesEveryOrder)
{
    Database db;
    struct Case
    {
        const char *before, *after;
    };
    // The pairs fill an empty list, rename one row, move a row to the front, mix everything at
    // once and empty the list. In "abcd" to "dxb", a and c go, x comes, and d and b change their
    // order.
    for (const auto &[before, after] : {Case{"", "abc"}, {"abc", "aBc"}, {"abc", "cab"}, {"abcd", "dxb"}, {"abc", ""}}) {
        SCOPED_TRACE(testing::Message() << before << " -> " << after);
        ListHolder<Unit> holder(db.units);
        // Watches the signals during each assign. Comparing the rows at the end would miss a wrong
        // or absent signal on the way there.
        QAbstractItemModelTester tester(&holder, QAbstractItemModelTester::FailureReportingMode::Fatal);
        holder.assign(units(before));
        holder.assign(units(after));
        EXPECT_EQ(holder.rows(), units(after));
    }
}

TEST(Repository, SavesFindsAndDeletes)
{
    Database db;
    const Unit stored = db.units.save({{}, "Kg"}).result();
    EXPECT_TRUE(isObjectIdText(stored.id));
    EXPECT_EQ(db.units.all().result(), QList{stored});

    // A record that brings the id of a stored one changes that one, while an empty id, as above,
    // asks for a new record.
    const Unit renamed = db.units.save({{stored.id}, "كيلوجرام"}).result();
    EXPECT_EQ(db.units.byId(stored.id).result(), renamed);
    // An id that no row has is refused, not inserted under that id.
    EXPECT_THROW(db.units.save({{generateObjectId()}, "g"}).result(), Failure);

    db.units.remove(renamed).waitForFinished();
    EXPECT_TRUE(db.units.all().result().isEmpty());
}

TEST(ListHolder, FollowsWhatItChanges)
{
    Database db;
    ListHolder<Unit> holder(db.units);
    QStringList events;
    QObject::connect(&holder, &RecordList::added, [&] { events.append("added"); });
    QObject::connect(&holder, &RecordList::edited, [&] { events.append("edited"); });
    QObject::connect(&holder, &RecordList::removed, [&] { events.append("removed"); });

    // The holder is a parameter and not a capture, because the lambda object dies with this
    // statement while the coroutine may still be suspended. Parameters live in the coroutine's own
    // frame.
    launch([](ListHolder<Unit> &holder) -> QCoro::Task<> {
        const QVariantMap kg = co_await holder.save({{"name", "Kg"}});
        // Needs the id that the first save was given, otherwise it would add a second unit instead
        // of editing the first.
        co_await holder.save({{"id", kg["id"]}, {"name", "kg"}});
    }(holder));
    ASSERT_TRUE(comes([&] { return events.size() == 2; }));
    EXPECT_EQ(holder.data(holder.index(0), holder.roleNames().key("name")), "kg");
    holder.remove(holder.ids());
    ASSERT_TRUE(comes([&] { return holder.count() == 0; }));
    EXPECT_EQ(events, QStringList({"added", "edited", "removed"}));
}

TEST(ListHolder, LetsOthersHaveTheirTurnWhileItDeletesThousands)
{
    Database db;
    db.worker
        .runOnDatabaseWorker([](DatabaseService &service) {
            for (int i = 0; i < 1000; ++i)
                insertRecord(service, Unit{{}, QString::number(i)});
        })
        .waitForFinished();
    ListHolder<Unit> holder(db.units);
    holder.load();
    ASSERT_TRUE(comes([&] { return holder.count() == 1000; }));

    QList<qsizetype> told;
    QObject::connect(&holder, &RecordList::removed, [&](const QStringList &ids) { told.append(ids.size()); });
    holder.remove(holder.ids());
    // Asked straight after the removal and answered while more than half of the 1000 rows are
    // still there. The deletion therefore runs in pieces, and other work gets in between them.
    EXPECT_GT(db.units.all().result().size(), 500) << "a sale would stand here";
    ASSERT_TRUE(comes([&] { return holder.count() == 0; }));
    // However many pieces the deletion took, listeners hear of it once, with the 1000 ids
    // together.
    EXPECT_EQ(told, QList<qsizetype>{1000}) << "many follow a list, and each has its work with what it hears";
}

TEST(ListHolder, DropsTheRowThatASaveReplaced)
{
    Database db;
    const Repository<Country> countries(db.worker);
    const Language arabic = Repository<Language>(db.worker).save({{}, "arabic"}).result();
    countries.save({{}, "Libya", arabic, "LY"}).waitForFinished();
    ListHolder<Country> holder(countries);
    holder.load();
    ASSERT_TRUE(comes([&] { return holder.count() == 1; }));
    holder.selection()->toggleSelection(holder.ids().first());

    QVariantMap again = holder.record(holder.ids().first());
    // Without its id the record is saved as a new one, yet it has the name of the stored Libya and
    // takes its place. The count stays 1, and the old id must leave the selection too.
    again.remove("id");
    again["flag"] = "TN";
    launch([](ListHolder<Country> &holder, QVariantMap again) -> QCoro::Task<> { co_await holder.save(again); }(holder, again));
    EXPECT_TRUE(comes([&] { return holder.count() == 1 && holder.rows()[0].flag == "TN"; }));
    EXPECT_EQ(holder.selection()->count(), 0) << "what is gone can't stay selected";
}

TEST(Inventories, AreNeverDeleted)
{
    Database db;
    const InventoriesRepository inventories(db.worker);
    inventories.save({{}, "Shop"}).waitForFinished();
    inventories.save({{}, "Store"}).waitForFinished();
    ListHolder<Inventory> holder(inventories);
    holder.load();
    ASSERT_TRUE(comes([&] { return holder.count() == 2; }));

    QString refusal;
    QObject::connect(&holder, &RecordList::removeFailed, [&](const QString &reasons) { refusal = reasons; });
    holder.remove(holder.ids());
    ASSERT_TRUE(comes([&] { return !refusal.isEmpty(); }));
    EXPECT_EQ(refusal, "notImplementedYet");
    // After the refusal both the database and the list still hold the two inventories, in the same
    // order.
    EXPECT_EQ(inventories.all().result(), holder.rows());
}
