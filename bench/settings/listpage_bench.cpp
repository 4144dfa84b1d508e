#include "data/recordfilter.h"
#include "shopwindow.h"

// Opening a list page of 10,000 records, from making it to its rows being there: at most twice the bare query and 16 ms more.

static constexpr int rowCount = 10'000;

/// A shop with many units.
static ShopWindow &shopWithUnits()
{
    static const bool filled = [] {
        shopWindow->session->worker().runOnDatabaseWorker([](DatabaseService &db) {
            for (int i = 0; i < rowCount; ++i)
                insertRecord(db, Unit{{}, QStringLiteral("وحدة %1").arg(i)});
        }).waitForFinished();
        return true;
    }();
    Q_UNUSED(filled)
    return *shopWindow;
}

static void openListPage(benchmark::State &state)
{
    ShopWindow &shop = shopWithUnits();
    QQmlComponent component(&shop.engine);
    component.setData("import Talvoro.Ui\nListPage { anchors.fill: parent; title: qsTrId(\"units\") }", {});
    for (auto _ : state) {
        state.PauseTiming();
        auto lists = std::make_unique<RecordLists>(*shop.session); // as after signing in
        state.ResumeTiming();
        std::unique_ptr<QObject> page(component.createWithInitialProperties(
            {{"list", QVariant::fromValue(lists->units())}, {"parent", QVariant::fromValue(shop.window->contentItem())}}));
        while (!lists->units()->loaded())
            QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
        benchmark::DoNotOptimize(shop.window->grabWindow());
        state.PauseTiming();
        page.reset();
        lists.reset();
        state.ResumeTiming();
    }
}
BENCHMARK(openListPage)->Unit(benchmark::kMillisecond)->UseRealTime();

/// From a typed letter to the rows that are left.
static void search(benchmark::State &state)
{
    ShopWindow &shop = shopWithUnits();
    RecordList *units = shop.session->lists()->units();
    QQmlComponent component(&shop.engine);
    component.setData("import Talvoro.Ui\nListPage { anchors.fill: parent }", {});
    const std::unique_ptr<QObject> page(component.createWithInitialProperties(
        {{"list", QVariant::fromValue(units)}, {"parent", QVariant::fromValue(shop.window->contentItem())}}));
    while (!units->loaded())
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    RecordFilter *rows = page->findChild<RecordFilter *>();
    for (auto _ : state) {
        rows->setSearchText(rows->searchText() == u"1" ? QStringLiteral("12") : QStringLiteral("1"));
        benchmark::DoNotOptimize(shop.window->grabWindow());
    }
}
BENCHMARK(search)->Unit(benchmark::kMillisecond)->UseRealTime();

static void readBare(benchmark::State &state)
{
    ShopWindow &shop = shopWithUnits();
    for (auto _ : state) {
        shop.session->worker().runOnDatabaseWorker([](DatabaseService &db) {
            QList<Unit> units;
            sqlite3_stmt *row = nullptr;
            sqlite3_prepare_v2(db.connection(), "SELECT id, deletedAt, name FROM Units", -1, &row, nullptr);
            const auto text = [&](int column) { return QString::fromUtf8(reinterpret_cast<const char *>(sqlite3_column_text(row, column)), sqlite3_column_bytes(row, column)); };
            while (sqlite3_step(row) == SQLITE_ROW)
                units.append({{text(0), {}}, text(2)});
            sqlite3_finalize(row);
            benchmark::DoNotOptimize(units);
        }).waitForFinished();
    }
}
BENCHMARK(readBare)->Unit(benchmark::kMillisecond)->UseRealTime();

int main(int argc, char **argv) { return runInterfaceBenchmarks(argc, argv); }
