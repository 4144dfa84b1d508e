#include "lists/pagedlist.h"
#include "lists/recordfilter.h"
#include "records/namedrecords.h"
#include "session/recordlists.h"
#include "shopwindow.h"

// Opening a list page of 10,000 records, from making it to its rows being there: at most twice the bare query and 16 ms more.
// Opening one that is read in pages, of 100,000 records: at most 32 ms.

static constexpr int rowCount = 10'000;

/// A shop with many units, users and notes.
static ShopWindow &fullShop()
{
    static const bool filled = [] {
        shopWindow->session->worker()
            .runOnDatabaseWorker([](DatabaseService &db) {
                const Role role = readRecords<Role>(db).first();
                for (int i = 0; i < rowCount; ++i) {
                    insertRecord(db, Unit{{}, QStringLiteral("وحدة %1").arg(i)});
                    insertRecord(db,
                                 User{{}, QStringLiteral("سالم"), QString::number(i), QStringLiteral("user %1").arg(i), {}, true, role});
                }
                db.execute("WITH RECURSIVE numbers(n) AS (SELECT 0 UNION ALL SELECT n + 1 FROM numbers WHERE n < 99999) "
                           "INSERT INTO KitchenNotes (id, value) SELECT printf('%024x', n), printf('بدون سكر %05d', n) FROM numbers");
            })
            .waitForFinished();
        return true;
    }();
    Q_UNUSED(filled)
    return *shopWindow;
}

static RecordList *listIn(RecordLists &lists, const char *name)
{
    if (!lists.contains(QStringLiteral("notes")))
        lists.add("notes",
                  new PagedList(lists.session().repository<Repository<KitchenNote>>(), {.titleField = "value", .translated = false}));
    return lists.list(name);
}

static void openListPage(benchmark::State &state, const char *name)
{
    ShopWindow &shop = fullShop();
    QQmlComponent component(&shop.engine);
    component.setData("import Talvoro.Ui\nListPage { anchors.fill: parent; title: qsTrId(\"units\") }", {});
    for (auto _ : state) {
        state.PauseTiming();
        auto lists = std::make_unique<RecordLists>(*shop.session); // as after signing in
        RecordList *list = listIn(*lists, name);
        state.ResumeTiming();
        std::unique_ptr<QObject> page(component.createWithInitialProperties(
            {{"list", QVariant::fromValue(list)}, {"parent", QVariant::fromValue(shop.window->contentItem())}}));
        const RecordFilter *rows = page->findChild<RecordFilter *>();
        while (!rows->loaded())
            QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
        benchmark::DoNotOptimize(shop.window->grabWindow());
        state.PauseTiming();
        page.reset();
        lists.reset();
        state.ResumeTiming();
    }
}
BENCHMARK_CAPTURE(openListPage, units, "units")->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(openListPage, users, "users")->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(openListPage, notes, "notes")->Unit(benchmark::kMillisecond)->UseRealTime();

/// From a typed letter to the rows that are left.
static void search(benchmark::State &state, const char *name)
{
    ShopWindow &shop = fullShop();
    RecordList *records = listIn(shop.session->lists(), name);
    QQmlComponent component(&shop.engine);
    component.setData("import Talvoro.Ui\nListPage { anchors.fill: parent }", {});
    const std::unique_ptr<QObject> page(component.createWithInitialProperties(
        {{"list", QVariant::fromValue(records)}, {"parent", QVariant::fromValue(shop.window->contentItem())}}));
    RecordFilter *rows = page->findChild<RecordFilter *>();
    while (!rows->loaded())
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    bool answered = false;
    QObject::connect(rows, &QAbstractItemModel::modelReset, page.get(), [&] { answered = true; });
    for (auto _ : state) {
        answered = false;
        rows->setSearchText(rows->searchText() == u"1" ? QStringLiteral("12") : QStringLiteral("1"));
        while (!answered)
            QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
        benchmark::DoNotOptimize(shop.window->grabWindow());
    }
}
BENCHMARK_CAPTURE(search, units, "units")->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(search, users, "users")->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(search, notes, "notes")->Unit(benchmark::kMillisecond)->UseRealTime();

/// What SQLite itself needs for the rows of a list, without any of the program's reading.
template <class Record>
static void readBare(benchmark::State &state, const char *sql, void (*read)(Record &, const std::function<QString()> &next))
{
    ShopWindow &shop = fullShop();
    for (auto _ : state) {
        shop.session->worker()
            .runOnDatabaseWorker([=](DatabaseService &db) {
                QList<Record> records;
                sqlite3_stmt *row = nullptr;
                sqlite3_prepare_v2(db.connection(), sql, -1, &row, nullptr);
                int column = 0;
                const std::function next = [&] {
                    const int at = column++;
                    return QString::fromUtf8(reinterpret_cast<const char *>(sqlite3_column_text(row, at)), sqlite3_column_bytes(row, at));
                };
                for (; sqlite3_step(row) == SQLITE_ROW; column = 0)
                    read(records.emplaceBack(), next);
                sqlite3_finalize(row);
                benchmark::DoNotOptimize(records);
            })
            .waitForFinished();
    }
}
static void readUnit(Unit &unit, const std::function<QString()> &next)
{
    unit.id = next();
    next();
    unit.name = next();
}
static void readUser(User &user, const std::function<QString()> &next)
{
    for (QString *text : {&user.id, &user.firstName, &user.lastName, &user.username, &user.profileImageUri, &user.role.id, &user.role.name})
        *text = next();
}
BENCHMARK_CAPTURE(readBare, units, "SELECT id, deletedAt, name FROM Units", readUnit)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(
    readBare, users,
    "SELECT Users.id, firstName, lastName, username, profileImageUri, role, name, isActive, level, language FROM Users JOIN Roles ON role = Roles.id",
    readUser)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime();

int main(int argc, char **argv) { return runInterfaceBenchmarks(argc, argv); }
