#include "lists/pagedlist.h"
#include "lists/recordeditor.h"
#include "lists/recordfilter.h"
#include "records/namedrecords.h"
#include "records/people.h"
#include "testing/printing.h"
#include "testing/waiting.h"
#include <QAbstractItemModelTester>
#include <QSignalSpy>
#include <gtest/gtest.h>

/// Units by name, which is not the order in which they were added.
class UnitsByName : public PagedList<Unit>
{
public:
    using PagedList::PagedList;
    RowsQuery query(const QVariantMap &where, const QString &searchText) const override
    {
        return {whereOf<Unit>(kind(), where, searchText), {"name", "rowid"}, falling};
    }
    bool falling = false;
};

struct PagedListTest : testing::Test
{
    PagedListTest()
    {
        worker.openPosDatabase({}, {});
        worker.runOnDatabaseWorker([](DatabaseService &db) { db.execute("DELETE FROM Units"); }).waitForFinished();
    }
    /// "unit 00000" and so on, the last one first.
    void addUnits(int count)
    {
        worker
            .runOnDatabaseWorker([count](DatabaseService &db) {
                db.execute("WITH RECURSIVE numbers(n) AS (SELECT ? - 1 UNION ALL SELECT n - 1 FROM numbers WHERE n > 0) "
                           "INSERT INTO Units (id, name) SELECT printf('%024x', n), printf('unit %05d', n) FROM numbers",
                           count);
            })
            .waitForFinished();
    }
    static QString idOf(int number) { return QStringLiteral("%1").arg(number, 24, 16, QLatin1Char('0')); }

    DatabaseWorker worker;
    const Repository<Unit> units{worker};
    UnitsByName list{units, {.titleField = "name", .translated = false}};
};

static QStringList shown(const RecordFilter &rows)
{
    QStringList names;
    for (int row = 0; row < rows.rowCount(); ++row)
        names.append(rows.data(rows.index(row, 0), rows.roleNames().key("name")).toString());
    return names;
}

static bool isInOrder(const QStringList &names)
{
    return std::is_sorted(names.begin(), names.end()) && std::adjacent_find(names.begin(), names.end()) == names.end();
}

TEST_F(PagedListTest, PagesComeAsTheViewReadsOn)
{
    for (const bool falling : {false, true}) {
        SCOPED_TRACE(falling);
        list.falling = falling;
        if (!falling)
            addUnits(350);
        RecordFilter rows;
        QAbstractItemModelTester tester(&rows, QAbstractItemModelTester::FailureReportingMode::Fatal);
        rows.setList(&list);
        ASSERT_TRUE(comes([&] { return rows.loaded(); }));
        EXPECT_LT(rows.count(), 350);
        ASSERT_TRUE(comes([&] { return shown(rows).size() == 350; }));
        QStringList names = shown(rows);
        if (falling)
            std::reverse(names.begin(), names.end());
        EXPECT_TRUE(isInOrder(names));
    }
}

/// It reads each row as it comes, and none of them again.
TEST_F(PagedListTest, AViewWithRoomForMoreThanAPageFillsUp)
{
    addUnits(250);
    RecordFilter rows;
    QObject::connect(&rows, &RecordFilter::countChanged, &rows, [&] { shown(rows); });
    rows.setList(&list);
    EXPECT_TRUE(comes([&] { return rows.count() == 250; })) << rows.count();
}

/// The keys Home and End, a picker that opens at what is picked, and a page that shows what was just added.
TEST_F(PagedListTest, AViewGoesAnywhereWithoutReadingItsWayThere)
{
    addUnits(100'000);
    RecordFilter rows;
    rows.setList(&list);
    QSignalSpy reached(&rows, &RecordFilter::reached);
    const auto reach = [&] {
        reached.clear();
        EXPECT_TRUE(comes([&] { return !reached.isEmpty(); }));
        return reached.isEmpty() ? QString() : rows.idAt(reached.last().first().toInt());
    };
    EXPECT_EQ(reach(), idOf(0));
    rows.goToLast();
    EXPECT_EQ(reach(), idOf(99'999));
    rows.goTo(idOf(50'000));
    EXPECT_EQ(reach(), idOf(50'000));
    EXPECT_LT(rows.count(), 500);
    shown(rows); // as far as the view's ends
    const int before = rows.count();
    ASSERT_TRUE(comes([&] { return rows.count() >= before + 200; })) << "more on both sides";
    EXPECT_TRUE(isInOrder(shown(rows)));
    rows.goToFirst();
    EXPECT_EQ(reach(), idOf(0));
    EXPECT_EQ(rows.rowOf(idOf(0)), 0);
}

TEST_F(PagedListTest, ChangesTouchOnlyTheirRow)
{
    addUnits(300);
    RecordFilter rows;
    rows.setList(&list);
    ASSERT_TRUE(comes([&] { return rows.loaded(); }));
    const int count = rows.count();
    QSignalSpy reset(&rows, &QAbstractItemModel::modelReset), layout(&rows, &QAbstractItemModel::layoutChanged);
    QSignalSpy inserted(&rows, &QAbstractItemModel::rowsInserted), removed(&rows, &QAbstractItemModel::rowsRemoved);
    const auto save = [&](const QVariantMap &record) {
        launch([](UnitsByName &list, QVariantMap record) -> QCoro::Task<> { co_await list.save(record); }(list, record));
    };

    save({{"name", "unit 00003b"}});
    ASSERT_TRUE(comes([&] { return rows.count() == count + 1; }));
    EXPECT_EQ(list.record(rows.idAt(4))["name"], "unit 00003b");

    save({{"id", idOf(10)}, {"name", "unit 00000b"}});
    ASSERT_TRUE(comes([&] { return rows.rowOf(idOf(10)) == 1; })) << "moves up";
    save({{"id", idOf(0)}, {"name", "unit 00005b"}});
    ASSERT_TRUE(comes([&] { return rows.rowOf(idOf(0)) == 7; })) << "moves down";
    EXPECT_EQ(inserted.size(), 3);
    EXPECT_EQ(removed.size(), 2);

    save({{"id", idOf(5)}, {"name", "zebra"}});
    ASSERT_TRUE(comes([&] { return rows.rowOf(idOf(5)) < 0; })) << "goes where the view has not been";
    list.remove({idOf(1)});
    ASSERT_TRUE(comes([&] { return rows.rowOf(idOf(1)) < 0; }));
    worker.runOnDatabaseWorker([](DatabaseService &db) { db.execute("DELETE FROM Units WHERE name IS 'unit 00002'"); }).waitForFinished();
    list.refresh({idOf(2)});
    ASSERT_TRUE(comes([&] { return rows.rowOf(idOf(2)) < 0; })) << "something else has deleted it";
    EXPECT_EQ(reset.size() + layout.size(), 0);
    EXPECT_TRUE(isInOrder(shown(rows)));
}

TEST_F(PagedListTest, DeletingAllThatIsShownBringsTheNextRows)
{
    addUnits(150);
    RecordFilter rows;
    rows.setList(&list);
    ASSERT_TRUE(comes([&] { return rows.loaded(); }));
    list.remove(list.ids());
    ASSERT_TRUE(comes([&] { return rows.count() == 50 && rows.idAt(0) == idOf(100); }));
}

TEST_F(PagedListTest, OnlyTheLatestSearchIsAnswered)
{
    addUnits(2'000);
    RecordFilter rows;
    rows.setList(&list);
    ASSERT_TRUE(comes([&] { return rows.loaded(); }));
    QStringList answers;
    QObject::connect(&rows, &QAbstractItemModel::modelReset, [&] { answers.append(QString::number(rows.count())); });
    rows.setSearchText("unit");
    QCoreApplication::processEvents(); // on its way
    rows.setSearchText("UNIT 0012");
    rows.setSearchText("UNIT 0123");
    ASSERT_TRUE(comes([&] { return rows.count() == 10; }));
    EXPECT_EQ(answers.count("10"), 1) << "only the first may have been answered before the next one came";
    rows.setSearchText("nothing has this name");
    ASSERT_TRUE(comes([&] { return rows.count() == 0; }));
    EXPECT_TRUE(rows.loaded());
}

TEST_F(PagedListTest, AllOfAHundredThousandCanBeSelected)
{
    addUnits(100'000);
    RecordFilter rows;
    rows.setList(&list);
    rows.setSelection(list.selection());
    rows.setSearchText("unit 00007");
    ASSERT_TRUE(comes([&] { return rows.count() == 1; }));
    rows.chooseAll();
    ASSERT_TRUE(comes([&] { return list.selection()->count() == 100'000; }));
    rows.choose(0);
    EXPECT_FALSE(list.selection()->contains(idOf(7)));
    rows.chooseAll();
    ASSERT_TRUE(comes([&] { return list.selection()->count() == 100'000; }));
    rows.chooseAll();
    EXPECT_TRUE(comes([&] { return list.selection()->count() == 0; }));
    rows.setProperty("onlyFound", true);
    rows.chooseAll();
    EXPECT_TRUE(comes([&] { return list.selection()->ids() == QStringList(idOf(7)); }));
}

TEST_F(PagedListTest, AFormFetchesARecordThatNoViewHas)
{
    addUnits(1'000);
    RecordEditor editor;
    editor.setRecordId(idOf(999));
    editor.setList(&list);
    ASSERT_TRUE(comes([&] { return editor.isReady(); }));
    EXPECT_EQ(editor.values()["name"], "unit 00999");
    QSignalSpy saved(&editor, &RecordEditor::saved);
    editor.set("name", "last");
    editor.save();
    ASSERT_TRUE(comes([&] { return !saved.isEmpty(); }));
    EXPECT_EQ(list.record(idOf(999))["name"], "last");

    EXPECT_TRUE(comes([&] { return list.provide({idOf(5'000)}); })) << "there is no such record, and that is known now";
    EXPECT_TRUE(list.record(idOf(5'000)).isEmpty());
}

TEST_F(PagedListTest, AListThatCantBeReadSaysWhy)
{
    worker.runOnDatabaseWorker([](DatabaseService &db) { db.execute("ALTER TABLE Units RENAME TO Gone"); }).waitForFinished();
    RecordFilter rows;
    rows.setList(&list);
    ASSERT_TRUE(comes([&] { return !rows.error().isEmpty(); }));
    EXPECT_FALSE(rows.loaded());
    worker.runOnDatabaseWorker([](DatabaseService &db) { db.execute("ALTER TABLE Gone RENAME TO Units"); }).waitForFinished();
    addUnits(3);
    list.load();
    ASSERT_TRUE(comes([&] { return rows.count() == 3; }));
    EXPECT_TRUE(comes([&] { return rows.error().isEmpty(); }));
}

static QString firstNames(const RecordFilter &rows)
{
    QString names;
    for (int row = 0; row < rows.rowCount(); ++row)
        names += rows.data(rows.index(row, 0), rows.roleNames().key("firstName")).toString();
    return names;
}

/// Filters mean the same for a list in memory and for one that is read in pages.
TEST(RecordWhere, HoldsInMemoryAsInTheDatabase)
{
    DatabaseWorker worker;
    worker.openPosDatabase({}, {});
    const Repository<User> users(worker);
    const QStringList roles =
        worker
            .runOnDatabaseWorker([](DatabaseService &db) {
                const QList<Role> roles{insertRecord(db, Role{{}, "Sales"}), insertRecord(db, Role{{}, "Stock"})};
                const auto add = [&](const char *name, int level, bool isActive, const Role &role, const QString &lastName = {},
                                     const QDateTime &deletedAt = {}) {
                    insertRecord(
                        db, User{{{}, deletedAt}, QString::fromUtf8(name), lastName, QString::fromUtf8(name), {}, isActive, role, level});
                };
                add("a", 1, true, roles[0], "أحمد");
                add("b", 50, false, roles[0], {}, QDateTime({2024, 5, 1}, {10, 0}));
                add("c", 100, true, roles[1], "سالم", QDateTime({2024, 5, 2}, {10, 0}));
                return QStringList{roles[0].id, roles[1].id};
            })
            .result();
    const RecordKind kind{.titleField = "firstName lastName", .translated = false};
    ListHolder<User> whole(users, kind);
    whole.assign(worker.runOnDatabaseWorker([](DatabaseService &db) { return readRecords<User>(db); }).result());
    PagedList<User> paged(users, kind);
    RecordFilter inMemory, inDatabase;
    inMemory.setList(&whole);
    inDatabase.setList(&paged);

    using Map = QVariantMap;
    struct Case
    {
        const char *name;
        QVariantMap where;
        const char *search, *found;
    };
    for (const auto &[name, where, search, found] : {
             Case{"nothing", {}, "", "abc"},
             {"a flag", {{"isActive", true}}, "", "ac"},
             {"a set", {{"level", QVariantList{1, 100}}}, "", "ac"},
             {"an empty set", {{"level", QVariantList()}}, "", "abc"},
             {"a period of numbers", {{"level", Map{{"from", 50}}}}, "", "bc"},
             {"a period of days",
              {{"deletedAt", Map{{"from", QDateTime({2024, 5, 1}, {0, 0})}, {"to", QDateTime({2024, 5, 2}, {0, 0})}}}},
              "",
              "b"},
             {"no value", {{"deletedAt", QVariant::fromValue(nullptr)}}, "", "a"},
             {"another record", {{"role", Map{{"id", roles[1]}, {"name", "of any name"}}}}, "", "c"},
             {"one of several records", {{"role", QVariantList{Map{{"id", roles[0]}}, Map{{"id", roles[1]}}}}}, "", "abc"},
             {"two conditions", {{"isActive", true}, {"role", Map{{"id", roles[0]}}}}, "", "a"},
             {"a name as people spell it", {}, "احمد", "a"},
             {"across the parts of a title", {}, "C سال", "c"},
         }) {
        SCOPED_TRACE(name);
        for (RecordFilter *rows : {&inMemory, &inDatabase}) {
            rows->setWhere(where);
            rows->setSearchText(QString::fromUtf8(search));
            EXPECT_TRUE(comes([&] { return firstNames(*rows) == found; }))
                << (rows == &inMemory ? "in memory " : "in the database ") << qUtf8Printable(firstNames(*rows));
        }
    }
}
