#include "../settings/shopwindow.h"
#include "catalogue/items/itemslook.h"
#include "items/itemsrepository.h"
#include "lists/recordfilter.h"

// A view of 100,000 items, from making it to its first items being shown, stock included: at most 100 ms. From a typed word to the
// items that have it: at most 100 ms beside the pause in which a user types on.

static constexpr int itemCount = 100'000;

static ShopWindow &fullShop()
{
    static const bool filled = [] {
        shopWindow->session->worker()
            .runOnDatabaseWorker([](DatabaseService &db) {
                const Item item = saveItem(db, [&] {
                    Item first = makeNewItem(db, {}, {});
                    first.name = QStringLiteral("قهوة");
                    return first;
                }());
                const QString numbers =
                    QStringLiteral("WITH RECURSIVE numbers(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM numbers WHERE n < %1) ")
                        .arg(itemCount);
                db.execute(
                    (numbers +
                     QStringLiteral(
                         "INSERT INTO ItemPrices (id, priceId, value, itemId, editable) SELECT printf('a%023x', n), '%1', n, printf('b%023x', n), 0 FROM numbers")
                         .arg(item.defaultSalePrice.price.id))
                        .toUtf8());
                db.execute(
                    (numbers +
                     QStringLiteral(
                         "INSERT INTO Items (id, name, defaultSalePrice) SELECT printf('b%023x', n), printf('قهوة النخيل %05d', n), printf('a%023x', n) FROM numbers"))
                        .toUtf8());
                db.execute(
                    (numbers +
                     QStringLiteral("INSERT INTO Codes (code, itemId) SELECT printf('628%010d', n), printf('b%023x', n) FROM numbers"))
                        .toUtf8());
            })
            .waitForFinished();
        return true;
    }();
    Q_UNUSED(filled)
    return *shopWindow;
}

static std::unique_ptr<QObject> makeBrowser(ShopWindow &shop, const char *viewType)
{
    ItemsLook look;
    look.setPlace(QStringLiteral("POSPage"));
    look.setViewType(QString::fromLatin1(viewType));
    QQmlComponent component(&shop.engine);
    component.setData("import Talvoro.Catalogue\nItemsBrowser { anchors.fill: parent; place: \"POSPage\" }", {});
    std::unique_ptr<QObject> browser(component.createWithInitialProperties({{"parent", QVariant::fromValue(shop.window->contentItem())}}));
    if (!browser)
        qFatal("%s", qUtf8Printable(component.errorString()));
    return browser;
}

/// Until the last item that fits has its stock.
static void waitForStock(const RecordFilter &rows)
{
    const int role = rows.roleNames().key("stock");
    while (rows.rowCount() == 0 || !rows.index(0, 0).data(role).isValid())
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
}

static void openBrowser(benchmark::State &state, const char *viewType)
{
    ShopWindow &shop = fullShop();
    for (auto _ : state) {
        const std::unique_ptr<QObject> browser = makeBrowser(shop, viewType);
        waitForStock(*browser->findChild<RecordFilter *>());
        benchmark::DoNotOptimize(shop.window->grabWindow());
    }
}
BENCHMARK_CAPTURE(openBrowser, grid, "grid")->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(openBrowser, list, "list")->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(openBrowser, table, "table")->Unit(benchmark::kMillisecond)->UseRealTime();

static void search(benchmark::State &state)
{
    ShopWindow &shop = fullShop();
    const std::unique_ptr<QObject> browser = makeBrowser(shop, "grid");
    RecordFilter *rows = browser->findChild<RecordFilter *>();
    waitForStock(*rows);
    bool answered = false;
    QObject::connect(rows, &QAbstractItemModel::modelReset, browser.get(), [&] { answered = true; });
    for (auto _ : state) {
        answered = false;
        rows->setSearchText(rows->searchText() == u"9999" ? QStringLiteral("6280000054321") : QStringLiteral("9999"));
        while (!answered)
            QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
        benchmark::DoNotOptimize(shop.window->grabWindow());
    }
}
BENCHMARK(search)->Unit(benchmark::kMillisecond)->UseRealTime();

int main(int argc, char **argv) { return runInterfaceBenchmarks(argc, argv); }
