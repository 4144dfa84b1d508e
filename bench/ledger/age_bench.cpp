#include "ledger/balances.h"
#include "ledger/carrying.h"
#include "ledger/stock.h"
#include <QFile>
#include <QTemporaryDir>
#include <benchmark/benchmark.h>
#include <cstdlib>

// What every sale asks for, in an old shop beside the bare queries in one a tenth as old: OLD_SHOP=/path/to/pos.db
// NEW_SHOP=/path/to/pos.db age_bench. `bigshop` makes both, with a tenth of the bills, lines and days for the new one. An answer in the old
// shop may take a third longer than its bare query in the new one. "Changed" is the first answer after somebody has changed a document of
// the day before: sums that hold it are gone.

static DatabaseService &openCopy(const char *name)
{
    static const QTemporaryDir folder; // copies, because opening a shop may change it
    const QString file = folder.filePath(QString::fromLatin1(name));
    if (!QFile::copy(qEnvironmentVariable(name), file)) {
        std::fprintf(stderr, "%s must name the database of a shop\n", name);
        std::exit(1);
    }
    return *new DatabaseService(file); // ends with the program
}
static DatabaseService &youngShop()
{
    static DatabaseService &db = openCopy("NEW_SHOP");
    return db;
}

static QStringList texts(DatabaseService &db, const QByteArray &sql)
{
    QStringList found;
    for (Statement row = db.selectWithArguments(sql); row.next();)
        found.append(row.text(0));
    return found;
}
static QStringList bestSellers(DatabaseService &db, int count)
{
    return texts(db, "SELECT itemId FROM DocumentItems GROUP BY itemId ORDER BY count(*) DESC LIMIT " + QByteArray::number(count));
}
static QStringList frequentClient(DatabaseService &db)
{
    return texts(db, "SELECT client FROM Documents WHERE client IS NOT NULL GROUP BY client ORDER BY count(*) DESC LIMIT 1");
}
static QString inventory(DatabaseService &db) { return texts(db, "SELECT defaultInventory FROM Settings").first(); }
static QString drawer(DatabaseService &db) { return texts(db, "SELECT defaultFundAccount FROM Settings").first(); }

static void carryAll(DatabaseService &db)
{
    db.inTransaction([&] {
        carryStockForward(db, texts(db, "SELECT id FROM Items"), rowsOfStep);
        carryClientsForward(db, frequentClient(db), rowsOfStep);
        carryAccountsForward(db, rowsOfStep);
    });
}
/// As it is after a day of work with it.
static DatabaseService &oldShop()
{
    static DatabaseService &db = [] -> DatabaseService & {
        DatabaseService &opened = openCopy("OLD_SHOP");
        carryAll(opened);
        return opened;
    }();
    return db;
}

/// Runs a query that stands for the least that an answer takes, and reads its rows.
template <class... Arguments> static void bare(benchmark::State &state, const QByteArray &sql, const Arguments &...arguments)
{
    for (auto _ : state)
        for (Statement row = youngShop().selectWithArguments(sql, arguments...); row.next();)
            for (int column = 0; column < row.columnCount(); ++column)
                benchmark::DoNotOptimize(row.text(column));
}

static void stock(benchmark::State &state)
{
    const QString place = inventory(oldShop());
    const QStringList items = bestSellers(oldShop(), int(state.range(0)));
    for (auto _ : state)
        benchmark::DoNotOptimize(readStock(oldShop(), place, items));
}
static void stockBare(benchmark::State &state)
{
    bare(state, R"(SELECT l.itemId, sum(l.quantity * CASE d.type WHEN 'Purchase' THEN 1 WHEN 'SaleReturn' THEN 1 ELSE -1 END)
            FROM DocumentItems l JOIN Documents d ON d.id = l.documentId
            WHERE d.submittedAt IS NOT NULL AND d.deletedAt IS NULL AND l.inventory IS ?1 AND l.itemId IN (SELECT value FROM json_each(?2))
            GROUP BY l.itemId)",
         inventory(youngShop()), bestSellers(youngShop(), int(state.range(0))));
}
BENCHMARK(stock)->Arg(100)->Arg(1)->Unit(benchmark::kMillisecond);
BENCHMARK(stockBare)->Arg(100)->Arg(1)->Unit(benchmark::kMillisecond);

/// A best seller's latest movements.
static void stockPage(benchmark::State &state)
{
    const QString place = inventory(oldShop()), item = bestSellers(oldShop(), 1).first();
    for (auto _ : state)
        benchmark::DoNotOptimize(readStockHistory(oldShop(), place, item, {}, {}, Qt::DescendingOrder));
}
BENCHMARK(stockPage)->Unit(benchmark::kMillisecond);

static void wholeStock(benchmark::State &state)
{
    for (auto _ : state)
        benchmark::DoNotOptimize(readWholeStock(oldShop(), inventory(oldShop())));
}
BENCHMARK(wholeStock)->Unit(benchmark::kMillisecond);

static void clientBalance(benchmark::State &state)
{
    const QStringList client = frequentClient(oldShop());
    for (auto _ : state)
        benchmark::DoNotOptimize(readClientBalances(oldShop(), client));
}
/// The balance on a receipt: of the latest bill, or of one from the middle of the shop's life that is printed again.
static void receiptBalance(benchmark::State &state)
{
    const QStringList client = frequentClient(oldShop());
    const int bills = texts(oldShop(), "SELECT count(*) FROM Documents WHERE client = '" + client.first().toUtf8() + '\'').first().toInt();
    const QStringList bill =
        texts(oldShop(), "SELECT id FROM Documents WHERE client = '" + client.first().toUtf8() +
                             "' ORDER BY submittedAt DESC LIMIT 1 OFFSET " + QByteArray::number(bills * state.range(0) / 100));
    for (auto _ : state)
        benchmark::DoNotOptimize(readBalanceChanges(oldShop(), client, bill));
}
static void clientBalanceBare(benchmark::State &state)
{
    bare(state, R"(SELECT d.type, sum(p.value * l.quantity) FROM Documents d JOIN DocumentItems l ON l.documentId = d.id
            JOIN ItemPrices p ON p.id = l.effectivePrice WHERE d.client = ?1 AND d.submittedAt IS NOT NULL AND d.deletedAt IS NULL GROUP BY 1
        UNION ALL SELECT d.type, sum(p.value) FROM Documents d JOIN Payments p ON p.voucherId = d.id
            WHERE d.client = ?1 AND d.submittedAt IS NOT NULL AND d.deletedAt IS NULL GROUP BY 1)",
         frequentClient(youngShop()).first());
}
BENCHMARK(clientBalance)->Unit(benchmark::kMillisecond);
BENCHMARK(receiptBalance)->Arg(0)->Arg(50)->Unit(benchmark::kMillisecond);
BENCHMARK(clientBalanceBare)->Unit(benchmark::kMillisecond);

static void accountBalance(benchmark::State &state)
{
    const QString account = drawer(oldShop());
    for (auto _ : state)
        benchmark::DoNotOptimize(readFundBalances(oldShop()).value(account));
}
static void accountPage(benchmark::State &state)
{
    const QString account = drawer(oldShop());
    for (auto _ : state)
        benchmark::DoNotOptimize(readFundHistory(oldShop(), account, {}, FundOrder::NewestFirst));
}
static void accountBalanceBare(benchmark::State &state)
{
    bare(state,
         R"(SELECT sum(CASE d.type WHEN 'PaymentIn' THEN p.value ELSE -p.value END) FROM Payments p JOIN Documents d ON d.id = p.voucherId
        WHERE p.fundAccount = ? AND d.submittedAt IS NOT NULL AND d.deletedAt IS NULL)",
         drawer(youngShop()));
}
BENCHMARK(accountBalance)->Unit(benchmark::kMillisecond);
BENCHMARK(accountPage)->Unit(benchmark::kMillisecond);
BENCHMARK(accountBalanceBare)->Unit(benchmark::kMillisecond);

/// All three figures again after a change of an old document.
static void changed(benchmark::State &state)
{
    const QStringList items = bestSellers(oldShop(), 100), client = frequentClient(oldShop());
    const QString place = inventory(oldShop()), account = drawer(oldShop());
    const QStringList days = texts(oldShop(), "SELECT id FROM Documents ORDER BY submittedAt DESC LIMIT 100 OFFSET 300");
    qsizetype next = 0;
    for (auto _ : state) {
        state.PauseTiming();
        carryAll(oldShop());
        oldShop().execute("UPDATE Documents SET deletedAt = date WHERE id = ?", days[next++ % days.size()]);
        state.ResumeTiming();
        benchmark::DoNotOptimize(readStock(oldShop(), place, items));
        benchmark::DoNotOptimize(readClientBalances(oldShop(), client));
        benchmark::DoNotOptimize(readFundBalances(oldShop()).value(account));
    }
}
BENCHMARK(changed)->Unit(benchmark::kMillisecond)->Iterations(20);

BENCHMARK_MAIN();
