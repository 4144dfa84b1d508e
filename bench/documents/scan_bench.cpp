#include "../settings/shopwindow.h"
#include "data/writerecords.h"
#include "documents/lists/documentslist.h"
#include "items/itemsrepository.h"
#include "session/recordlists.h"

// From a scanned code to the painted line, in a shop of 100,000 items: at most 32 ms more than the bare look-up.

static QString codeOf(int item) { return QString::number(6'000'000'000'000 + item); }

static ShopWindow &fullShop()
{
    static const bool filled = [] {
        shopWindow->session->worker()
            .runOnDatabaseWorker([](DatabaseService &db) {
                Item item;
                ItemPrice price;
                price.price = readRecords<Price>(db).first();
                price.value = 12.5;
                item.salePriceList = {price};
                item.defaultSalePrice = price;
                for (int i = 0; i < 100'000; ++i) {
                    item.name = QStringLiteral("طماطم %1 بلدي").arg(i);
                    item.codes = {codeOf(i)};
                    insertRecord(db, item);
                }
            })
            .waitForFinished();
        Settings settings = shopWindow->session->settings();
        settings.askForNegativeQuantitySales = false;
        shopWindow->session->setSettings(settings);
        return true;
    }();
    Q_UNUSED(filled)
    return *shopWindow;
}

static std::optional<WeighedItem> lookUp(ShopWindow &shop, int item)
{
    const QFuture<std::optional<WeighedItem>> finding =
        shop.session->worker().runOnDatabaseWorker([code = codeOf(item)](DatabaseService &db) { return findScannedItem(db, code, {}); });
    while (!finding.isFinished())
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents, 1);
    return finding.result();
}

static void lookUpOnly(benchmark::State &state)
{
    ShopWindow &shop = fullShop();
    for (int item = 0; auto _ : state)
        benchmark::DoNotOptimize(lookUp(shop, item++ * 7919 % 100'000));
}
BENCHMARK(lookUpOnly)->Unit(benchmark::kMillisecond)->UseRealTime();

/// Into a bill that has some lines already.
static void scanned(benchmark::State &state)
{
    ShopWindow &shop = fullShop();
    OpenDocuments *bills = static_cast<DocumentsList *>(shop.session->lists().list(QStringLiteral("documents")))->till();
    bills->openNew(DocumentType::Sale);
    QQmlComponent component(&shop.engine);
    component.setData("import Talvoro.Documents\nBillEditorBody { anchors.fill: parent; headerShown: false }", {});
    const std::unique_ptr<QObject> page(component.createWithInitialProperties(
        {{"document", QVariant::fromValue(bills->current())}, {"parent", QVariant::fromValue(shop.window->contentItem())}}));
    int item = 0;
    const auto scan = [&] {
        const int before = bills->current()->lineCount();
        bills->addItem(toJson(*lookUp(shop, item++ * 7919 % 100'000)).toVariant().toMap());
        while (bills->current()->lineCount() == before)
            QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents, 1);
    };
    while (item < state.range(0))
        scan();
    for (auto _ : state) {
        scan();
        benchmark::DoNotOptimize(shop.window->grabWindow());
    }
}
BENCHMARK(scanned)->Arg(5)->Arg(500)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(100);

/// What painting the window costs without any change.
static void paintOnly(benchmark::State &state)
{
    ShopWindow &shop = fullShop();
    for (auto _ : state)
        benchmark::DoNotOptimize(shop.window->grabWindow());
}
BENCHMARK(paintOnly)->Unit(benchmark::kMillisecond)->UseRealTime();

int main(int argc, char **argv) { return runInterfaceBenchmarks(argc, argv); }
