#include "data/readrecords.h"
#include "ledger/documentsrepository.h"
#include <QFile>
#include <QTemporaryDir>
#include <benchmark/benchmark.h>
#include <cstdlib>

// Storing a sale of 20 lines, in a shop with 100,000 items and 1,000,000 lines in 100,000 bills: SHOP=/path/to/pos.db save_bench.
// It may take 2 times as long as the bare inserts of the same rows with one sync to the disk.

static DatabaseService &shop()
{
    static const QTemporaryDir folder(qEnvironmentVariable("SHOP") + QStringLiteral("-XXXXXX")); // on the same disk
    static DatabaseService db = [] {
        const QString file = folder.filePath(QStringLiteral("pos.db"));
        if (!QFile::copy(qEnvironmentVariable("SHOP"), file)) {
            std::fputs("SHOP must name the database of a shop\n", stderr);
            std::exit(1);
        }
        return DatabaseService(file);
    }();
    return db;
}

/// A new sale of 20 other items each time.
static Document newSale()
{
    static const QList<Item> items = readRecords<Item>(shop(), "WHERE deletedAt IS NULL LIMIT 2000");
    static const Inventory inventory = readRecords<Inventory>(shop()).first();
    static const Author seller = readRecords<Author>(shop()).first();
    static qsizetype next = 0;
    Document sale = newDocument(DocumentType::Sale, seller, QDateTime::currentDateTime());
    for (int i = 0; i < 20; ++i) {
        const Item &item = items[next++ % items.size()];
        Line line;
        line.itemId = item.id;
        line.name = item.name;
        line.costPrice = item.costPrice;
        line.price = item.defaultSalePrice;
        line.quantity = 1;
        line.inventory = inventory;
        sale.lines.append(line);
    }
    return sale;
}

static void saveSale(benchmark::State &state)
{
    for (auto _ : state) {
        state.PauseTiming();
        const Document sale = newSale();
        state.ResumeTiming();
        shop().inTransaction([&] { saveDocument(shop(), sale); });
    }
}

static void saveSaleBare(benchmark::State &state)
{
    static int number = 10'000'000;
    for (auto _ : state) {
        state.PauseTiming();
        const Document sale = newSale();
        state.ResumeTiming();
        shop().inTransaction([&] {
            shop().execute(
                "INSERT INTO Documents (id, number, orderNumber, date, type, \"by\", inventoryDate) VALUES (?, ?, 1, ?, 'Loss', ?, ?)", // leaves the numbers of sales alone
                sale.key, ++number, sale.date, sale.by.id, sale.date);
            Statement price = shop().prepare("INSERT INTO ItemPrices (id, priceId, value, itemId) VALUES (?, ?, ?, ?)");
            Statement row = shop().prepare(
                "INSERT INTO DocumentItems (id, itemId, name, costPrice, effectivePrice, quantity, inventory, documentId) VALUES (?, ?, ?, ?, ?, ?, ?, ?)");
            const auto insert = [](Statement &statement, const auto &...values) {
                int place = 0;
                (statement.bind(++place, values), ...);
                statement.next();
                statement.runAgain();
            };
            for (const Line &line : sale.lines) {
                const QString id = generateObjectId(), priceId = generateObjectId();
                insert(price, priceId, line.price->price.id, line.price->value, id);
                insert(row, id, line.itemId, line.name, line.costPrice, priceId, line.quantity, line.inventory.id, sale.key);
            }
        });
    }
}
BENCHMARK(saveSale)->Unit(benchmark::kMicrosecond)->UseRealTime();
BENCHMARK(saveSaleBare)->Unit(benchmark::kMicrosecond)->UseRealTime();

static void paySale(benchmark::State &state)
{
    static const PaymentMethod method = readRecords<PaymentMethod>(shop()).first();
    static const FundAccount account = readRecords<FundAccount>(shop()).first();
    for (auto _ : state) {
        state.PauseTiming();
        const Document sale = newSale();
        state.ResumeTiming();
        shop().inTransaction([&] { payBill(shop(), sale, {{{}, 100, method, account}}, sale.by); });
    }
}
BENCHMARK(paySale)->Unit(benchmark::kMicrosecond)->UseRealTime();

/// As an open bill is saved again: one line of it has changed.
static void changeSale(benchmark::State &state)
{
    Document sale = shop().inTransaction([] { return saveDocument(shop(), newSale()); });
    for (auto _ : state) {
        const Document loaded = sale;
        sale.lines[7].quantity += 1;
        sale = shop().inTransaction([&] { return saveDocument(shop(), sale, loaded); });
    }
}
BENCHMARK(changeSale)->Unit(benchmark::kMicrosecond)->UseRealTime();

static void loadSales(benchmark::State &state)
{
    QStringList ids;
    for (Statement row =
             shop().selectWithArguments("SELECT id FROM Documents WHERE type = 'Sale' ORDER BY date DESC LIMIT ?", int(state.range(0)));
         row.next();)
        ids.append(row.text(0));
    for (auto _ : state)
        benchmark::DoNotOptimize(readDocuments(shop(), ids));
}
BENCHMARK(loadSales)->Arg(1)->Arg(100)->Unit(benchmark::kMicrosecond);

BENCHMARK_MAIN();
