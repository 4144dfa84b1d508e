#include "../settings/shopwindow.h"
#include "data/writerecords.h"
#include "documents/lists/documentslist.h"
#include "items/itemsimport.h"
#include "ledger/salesfigures.h"
#include "session/recordlists.h"
#include "upkeep/backups.h"
#include <QFile>

// From "pay" until the bill is stored, with the next one on the screen. That may take 2 times as long as the bare inserts with one sync to
// the disk, and 2 frames (32 ms) more. The slowest of all payments stays under 100 ms, also while the program makes backups, imports items
// and reckons a year's figures: that one is what a cashier remembers.
//
// A shop that is short of 3,000 items, and is asked about them (`lowGoods`), sells them as fast as one that has enough (`goods`).
//
// "processor" is what a sale costs it on all threads, in ms, with adding the lines and all that follows. In an old shop it is as much as in
// a new one. The shop's question about goods that aren't there has to be turned off for the best sellers.
//
// A shop as it is after years: SHOP=/some/folder pay_bench makes one there, `bigshop /some/folder` fills it, and the next run measures it.

static constexpr int lineCount = 10;

static const QList<Item> &items()
{
    static const QList<Item> some = shopWindow->session->worker()
                                        .runOnDatabaseWorker([](DatabaseService &db) {
                                            for (int i = 0; i < lineCount; ++i) {
                                                Item item;
                                                item.name = QStringLiteral("طماطم %1 بلدي").arg(i);
                                                item.isService = true; // the question about the stock is another figure
                                                ItemPrice price;
                                                price.price = readRecords<Price>(db).first();
                                                price.value = 12.5;
                                                item.salePriceList = {price};
                                                item.defaultSalePrice = price;
                                                insertRecord(db, item);
                                            }
                                            return readRecords<Item>(db, "ORDER BY rowid DESC LIMIT 10");
                                        })
                                        .result();
    return some;
}

/// What the shop sells most, if it has sold anything.
static const QList<Item> &bestSellers()
{
    static const QList<Item> some = shopWindow->session->worker()
                                        .readOnDatabaseWorker([](DatabaseService &db) {
                                            return readRecords<Item>(db, "WHERE id IN (SELECT itemId FROM DocumentItems GROUP BY itemId"
                                                                         " ORDER BY count(*) DESC LIMIT 10)");
                                        })
                                        .result();
    return some.size() == lineCount ? some : items();
}

static void waitFor(const std::function<bool()> &isSo)
{
    while (!isSo())
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents, 1);
}

/// Some of 3,000 new items. Where there is less of them than there should be, the shop asks about all.
static QList<Item> addGoods(double minimum)
{
    static constexpr int goodsCount = 3000;
    Session &session = *shopWindow->session;
    const auto insert = [=, pattern = items().first(), user = *session.user(),
                         place = session.settings().defaultInventory](DatabaseService &db) {
        QList<Item> goods;
        Document count = newDocument(DocumentType::Inventory, Author(user), QDateTime::currentDateTime());
        count.submittedAt = count.date;
        for (int i = 0; i < goodsCount; ++i) {
            Item item = pattern;
            item.id.clear();
            item.name = QStringLiteral("سكر %1").arg(i);
            item.isService = false;
            item.minimumStock = minimum;
            item.salePriceList[0].id.clear();
            item.defaultSalePrice = item.salePriceList[0];
            goods.append(insertRecord(db, item));
            Line line;
            line.itemId = goods.last().id;
            line.name = item.name;
            line.quantity = 1'000'000;
            line.inventory.id = place;
            count.lines.append(line);
        }
        saveDocument(db, count);
        return goods;
    };
    const QList<Item> goods = session.worker().runOnDatabaseWorker(insert).result();
    QStringList ids;
    for (const Item &item : goods)
        ids.append(item.id);
    session.lists().list(QStringLiteral("items"))->refresh(ids);
    const RecordList *shortages = session.lists().list(QStringLiteral("shortages"));
    waitFor([&] { return shortages->property("asked") == (minimum > 0 ? goodsCount : 0); });
    return goods.first(lineCount);
}

static const QList<Item> &goods()
{
    static const QList<Item> some = addGoods(0);
    return some;
}

static const QList<Item> &lowGoods()
{
    static const QList<Item> some = addGoods(2'000'000);
    return some;
}

static void insertOnly(benchmark::State &state)
{
    static int number = 10'000'000;
    items();
    for (auto _ : state)
        shopWindow->session->worker()
            .runOnDatabaseWorker([](DatabaseService &db) {
                const QString bill = generateObjectId(), voucher = generateObjectId(), payment = generateObjectId();
                const QDateTime now = QDateTime::currentDateTime();
                const char *documents =
                    "INSERT INTO Documents (id, number, date, type, inventoryDate, submittedAt) VALUES (?, ?, ?, 'Loss', ?, ?)"; // leaves the numbers of sales alone
                db.execute(documents, bill, ++number, now, now, now);
                db.execute(documents, voucher, ++number, now, now, now);
                for (const Item &item : items()) {
                    const QString line = generateObjectId(), price = generateObjectId();
                    db.execute("INSERT INTO ItemPrices (id, priceId, value, itemId) VALUES (?, ?, ?, ?)", price,
                               item.defaultSalePrice.price.id, 12.5, line);
                    db.execute(
                        "INSERT INTO DocumentItems (id, itemId, name, costPrice, effectivePrice, quantity, documentId) VALUES (?, ?, ?, 0, ?, 1, ?)",
                        line, item.id, item.name, price, bill);
                }
                db.execute(
                    "INSERT INTO Payments (id, value, method, voucherId) VALUES (?, 125, (SELECT defaultPaymentMethod FROM Settings), ?)",
                    payment, voucher);
                db.execute("INSERT INTO PaymentsDetails (id, value, paymentId, referenceId) VALUES (?, 125, ?, ?)", generateObjectId(),
                           payment, bill);
            })
            .waitForFinished();
}
BENCHMARK(insertOnly)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(100);

/// What else goes on in a busy shop, each over and over until this ends.
class OtherWork
{
public:
    explicit OtherWork(Session &session) : m_session(session), m_table(m_folder.filePath(QStringLiteral("items.csv")))
    {
        QFile table(m_table);
        if (!table.open(QFile::WriteOnly))
            qFatal("no place for a table of items");
        table.write("Name,ProductGroup,Description,MeasurementUnit,Price\n");
        for (int i = 0; i < 500; ++i)
            table.write(QStringLiteral("صنف %1,مستورد,,كرتون,%2\n").arg(i).arg(i + 0.5).toUtf8());
        table.close();
        const QFuture<void> saving = // each backup of a large shop is as large
            m_session.backups().saveBackupSettings(QStringLiteral("1"), QStringLiteral("60"), m_folder.path());
        waitFor([&] { return saving.isFinished(); });
        launch(repeat([this] { return QFuture<void>(m_session.backups().makeAutomaticBackup()); }));
        launch(repeat([this] { return reckonYear(); }));
        launch(repeat([this] { return importItems(); }));
    }
    ~OtherWork()
    {
        m_goesOn = false;
        waitFor([this] { return m_running == 0; });
    }

private:
    template <class Work> QCoro::Task<> repeat(Work work)
    {
        for (++m_running; m_goesOn;) {
            const auto once = work();
            co_await once;
        }
        --m_running;
    }
    QFuture<void> reckonYear()
    {
        return m_session.worker().reportOnDatabaseWorker([](DatabaseService &db) {
            DocumentFilter year;
            year.from = QDateTime::currentDateTime().addYears(-1);
            readSalesSummary(db, year);
            readTopProducts(db, year);
        });
    }
    QCoro::Task<> importItems()
    {
        const auto import = std::make_shared<ItemsImport>(m_table, m_session.picturesFolder());
        const QFuture<void> reading = runOn(*QThreadPool::globalInstance(), [import] { import->readEntries(); });
        co_await reading;
        const QFuture<void> comparing =
            m_session.worker().readOnDatabaseWorker([import](DatabaseService &db) { import->findConflicts(db); });
        co_await comparing;
        for (ItemsImport::Entry &entry : import->entries)
            entry.choice = ImportChoice::Replace;
        co_await storeItems(import, m_session.worker());
        if (import->report.skipped > 0)
            qFatal("items of the table are missing");
    }

    Session &m_session;
    const QTemporaryDir m_folder;
    const QString m_table;
    bool m_goesOn = true;
    int m_running = 0;
};

static void pay(benchmark::State &state, const QList<Item> &(*sold)(), bool isBusy)
{
    ShopWindow &shop = *shopWindow;
    QQmlComponent component(&shop.engine);
    component.setData("import QtQuick\nimport Talvoro.Pos\nPosPage { anchors.fill: parent; readonly property Till counter: Till {} }", {});
    const std::unique_ptr<QObject> page(
        component.createWithInitialProperties({{"parent", QVariant::fromValue(shop.window->contentItem())}}));
    QObject *till = page->property("counter").value<QObject *>();
    OpenDocuments *bills = static_cast<DocumentsList *>(shop.session->lists().list(QStringLiteral("documents")))->till();
    waitFor([&] { return !till->property("defaultMethod").isNull(); });
    const QString cash = till->property("defaultMethod").toMap().value(QStringLiteral("id")).toString();
    const std::unique_ptr<OtherWork> others = isBusy ? std::make_unique<OtherWork>(*shop.session) : nullptr;
    double longest = 0;
    sold(); // looking for them belongs to no sale
    const std::clock_t begun = std::clock();
    for (auto _ : state) {
        state.PauseTiming();
        for (const Item &item : sold())
            bills->addItem(toJson(item).toVariant().toMap());
        waitFor([&] { return bills->current()->lineCount() == lineCount; });
        shop.window->grabWindow();
        const QString key = bills->current()->key();
        state.ResumeTiming();
        QElapsedTimer time;
        time.start();
        QMetaObject::invokeMethod(till, "pay", Q_ARG(QString, cash));
        waitFor([&] { return !bills->holds(key); });
        benchmark::DoNotOptimize(shop.window->grabWindow());
        longest = std::max(longest, time.nsecsElapsed() / 1e6);
        state.PauseTiming();
        QTest::qWait(20); // what follows a sale
        state.ResumeTiming();
    }
    state.counters["longest"] = longest;
    state.counters["processor"] = double(std::clock() - begun) * 1000 / CLOCKS_PER_SEC / double(state.iterations());
}
BENCHMARK_CAPTURE(pay, alone, items, false)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(1000);
BENCHMARK_CAPTURE(pay, bestSellers, bestSellers, false)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(100);
BENCHMARK_CAPTURE(pay, amidOtherWork, items, true)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(1000);
BENCHMARK_CAPTURE(pay, goods, goods, false)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(1000);
BENCHMARK_CAPTURE(pay, lowGoods, lowGoods, false)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(1000);

static void paintOnly(benchmark::State &state)
{
    for (auto _ : state)
        benchmark::DoNotOptimize(shopWindow->window->grabWindow());
}
BENCHMARK(paintOnly)->Unit(benchmark::kMillisecond)->UseRealTime();

int main(int argc, char **argv) { return runInterfaceBenchmarks(argc, argv); }
