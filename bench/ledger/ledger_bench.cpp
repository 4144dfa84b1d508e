#include "cash/shifts/shiftfigures.h"
#include "ledger/balances.h"
#include "ledger/documentpage.h"
#include "ledger/salesfigures.h"
#include "ledger/stock.h"
#include <QFile>
#include <QTemporaryDir>
#include <benchmark/benchmark.h>
#include <cstdlib>
#include <malloc.h>

// What follows from the documents, in a shop with 100,000 items and 1,000,000 lines in 100,000 bills, against bare queries for the
// same rows: SHOP=/path/to/pos.db ledger_bench. Stock and balances may take 1.2 times as long as the best single query, a page of
// documents and the dashboard of a day with 1,000 bills 2 times as long as grouped queries that know no discounts, the summary of a
// shift with 1,000 bills 1.5 times as long as grouped queries for the same figures. The first page of an account's history may take
// 2 times as long as its rows alone, and 16 ms more.

static DatabaseService &shop()
{
    static const QTemporaryDir folder; // a copy, because opening a shop may change it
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

static QStringList texts(const QByteArray &sql)
{
    QStringList found;
    for (Statement row = shop().selectWithArguments(sql); row.next();)
        found.append(row.text(0));
    return found;
}
static const QString &inventory()
{
    static const QString id = texts("SELECT defaultInventory FROM Settings").first();
    return id;
}
static const QString &account()
{
    static const QString id = texts("SELECT defaultFundAccount FROM Settings").first();
    return id;
}

static const QStringList &items(int which)
{
    static const QStringList sets[]{texts("SELECT id FROM Items ORDER BY rowid LIMIT 100 OFFSET 50000"),
                                    texts("SELECT itemId FROM DocumentItems GROUP BY itemId ORDER BY count(*) DESC LIMIT 100"),
                                    texts("SELECT itemId FROM DocumentItems LIMIT 1")};
    return sets[which];
}

/// Runs a query that stands for the least that an answer takes, and reads its rows.
template <class... Arguments> static void bare(benchmark::State &state, const QByteArray &sql, const Arguments &...arguments)
{
    for (auto _ : state)
        for (Statement row = shop().selectWithArguments(sql, arguments...); row.next();)
            for (int column = 0; column < row.columnCount(); ++column)
                benchmark::DoNotOptimize(row.text(column));
}

static void stock(benchmark::State &state)
{
    for (auto _ : state)
        benchmark::DoNotOptimize(readStock(shop(), inventory(), items(int(state.range(0)))));
}
static void stockBare(benchmark::State &state)
{
    bare(state, R"(WITH m AS (SELECT l.itemId, d.id doc, d.type, d.inventoryDate t, d.submittedAt s, l.quantity *
            CASE d.type WHEN 'GoodsTransfer' THEN (d.inventory IS ?1) - (l.inventory IS ?1) WHEN 'Purchase' THEN 1 WHEN 'SaleReturn' THEN 1 WHEN 'Inventory' THEN 1 ELSE -1 END q
            FROM DocumentItems l JOIN Documents d ON d.id = l.documentId
            WHERE d.submittedAt IS NOT NULL AND d.deletedAt IS NULL AND (l.inventory IS ?1 OR d.type = 'GoodsTransfer' AND d.inventory IS ?1) AND l.itemId IN (SELECT value FROM json_each(?2))),
        c AS (SELECT itemId, doc, t FROM (SELECT *, row_number() OVER (PARTITION BY itemId ORDER BY t DESC, s DESC) n FROM m WHERE type = 'Inventory') WHERE n = 1)
        SELECT m.itemId, sum(q) FROM m LEFT JOIN c ON c.itemId = m.itemId
        WHERE c.t IS NULL OR m.doc = c.doc OR (m.type <> 'Inventory' AND m.t >= c.t) GROUP BY m.itemId)",
         inventory(), items(int(state.range(0))));
}
BENCHMARK(stock)->Arg(0)->Arg(1)->Arg(2)->Unit(benchmark::kMillisecond);
BENCHMARK(stockBare)->Arg(0)->Arg(1)->Arg(2)->Unit(benchmark::kMillisecond);

static void wholeStock(benchmark::State &state)
{
    for (auto _ : state)
        benchmark::DoNotOptimize(readWholeStock(shop(), inventory()));
}
BENCHMARK(wholeStock)->Unit(benchmark::kMillisecond);

static void lowStock(benchmark::State &state)
{
    for (auto _ : state)
        benchmark::DoNotOptimize(readLowStock(shop(), inventory()));
}
BENCHMARK(lowStock)->Unit(benchmark::kMillisecond);

static const QStringList &busyClient()
{
    static const QStringList id =
        texts("SELECT client FROM Documents WHERE client IS NOT NULL GROUP BY client ORDER BY count(*) DESC LIMIT 1");
    return id;
}

static void clientBalance(benchmark::State &state)
{
    for (auto _ : state)
        benchmark::DoNotOptimize(readClientBalances(shop(), busyClient()));
}
static void clientBalanceBare(benchmark::State &state)
{
    bare(state, R"(SELECT type, computePriceAfterDiscount(net, discount) FROM (
            SELECT d.type, d.discount, sum(computePriceAfterDiscount(computePriceAfterDiscount(p.value, p.discount) * l.quantity, l.discount)) AS net
            FROM Documents d JOIN DocumentItems l ON l.documentId = d.id JOIN ItemPrices p ON p.id = l.effectivePrice
            WHERE d.client = ?1 AND d.submittedAt IS NOT NULL AND d.deletedAt IS NULL GROUP BY d.id)
        UNION ALL SELECT d.type, p.value FROM Documents d JOIN Payments p ON p.voucherId = d.id WHERE d.client = ?1 AND d.submittedAt IS NOT NULL AND d.deletedAt IS NULL)",
         busyClient().first());
}
BENCHMARK(clientBalance)->Unit(benchmark::kMillisecond);
BENCHMARK(clientBalanceBare)->Unit(benchmark::kMillisecond);

static void fundBalance(benchmark::State &state)
{
    for (auto _ : state)
        benchmark::DoNotOptimize(readFundBalances(shop()).value(account()));
}
static void fundBalanceBare(benchmark::State &state)
{
    bare(state,
         R"(SELECT sum(CASE d.type WHEN 'PaymentIn' THEN p.value ELSE -p.value END) FROM Payments p JOIN Documents d ON d.id = p.voucherId
        WHERE p.fundAccount = ? AND d.submittedAt IS NOT NULL AND d.deletedAt IS NULL)",
         account());
}
BENCHMARK(fundBalance)->Unit(benchmark::kMillisecond);
BENCHMARK(fundBalanceBare)->Unit(benchmark::kMillisecond);

static void fundHistory(benchmark::State &state)
{
    for (auto _ : state)
        benchmark::DoNotOptimize(readFundHistory(shop(), account(), {}, FundOrder(state.range(0))));
}
static void fundHistoryBare(benchmark::State &state)
{
    bare(
        state,
        "SELECT d.id, d.type, d.number, d.submittedAt, p.value, m.title FROM (SELECT * FROM Documents WHERE +type IN ('PaymentIn', 'PaymentOut',"
        " 'MoneyTransfer') AND submittedAt > '' ORDER BY submittedAt LIMIT 100) d CROSS JOIN Payments p ON p.voucherId = d.id"
        " CROSS JOIN PaymentMethods m ON m.id = p.method WHERE p.fundAccount = ?",
        account());
}
BENCHMARK(fundHistory)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond); // the newest first needs the balance
BENCHMARK(fundHistoryBare)->Unit(benchmark::kMillisecond);

static void documentPage(benchmark::State &state)
{
    for (auto _ : state)
        benchmark::DoNotOptimize(readDocumentPage(shop(), {}, 100, int(state.range(0))));
}
static void documentPageBare(benchmark::State &state)
{
    bare(state, R"(SELECT d.id, d.type, d.number, d.title, d.date, d.submittedAt, d.deletedAt, u.firstName, c.name,
        (SELECT sum(p.value * l.quantity) FROM DocumentItems l JOIN ItemPrices p ON p.id = l.effectivePrice WHERE l.documentId = d.id), (SELECT sum(value) FROM Payments WHERE voucherId = d.id)
        FROM (SELECT * FROM Documents WHERE deletedAt IS NULL ORDER BY date DESC LIMIT 100 OFFSET ?) d LEFT JOIN Users u ON u.id = d."by" LEFT JOIN Clients c ON c.id = d.client)",
         int(state.range(0)));
}
BENCHMARK(documentPage)->Arg(0)->Arg(50000)->Unit(benchmark::kMillisecond);
BENCHMARK(documentPageBare)->Arg(0)->Arg(50000)->Unit(benchmark::kMillisecond);

/// The time since which 1,000 bills were made.
static const QDateTime &thousandBillsAgo()
{
    static const QDateTime time =
        parseDateTimeText(texts("SELECT date FROM Documents WHERE type = 'Sale' ORDER BY date DESC LIMIT 1 OFFSET 999").first());
    return time;
}

static void dashboard(benchmark::State &state)
{
    for (auto _ : state) {
        benchmark::DoNotOptimize(readSalesSummary(shop(), confirmedDocuments({}, thousandBillsAgo())));
        benchmark::DoNotOptimize(readTopProducts(shop(), confirmedDocuments({}, thousandBillsAgo())));
        benchmark::DoNotOptimize(readTotalExpenses(shop(), confirmedDocuments({}, thousandBillsAgo())));
    }
}
static void dashboardBare(benchmark::State &state)
{
    static const QByteArray rows =
        R"( FROM Documents d JOIN DocumentItems l ON l.documentId = d.id JOIN ItemPrices p ON p.id = l.effectivePrice
        WHERE d.type IN ('Sale', 'SaleReturn') AND d.date >= ? AND d.submittedAt IS NOT NULL AND d.deletedAt IS NULL GROUP BY )";
    for (auto _ : state) {
        for (const QByteArray &sql :
             {"SELECT substr(d.submittedAt, 1, 13), sum(p.value * l.quantity), sum(l.costPrice * l.quantity)" + rows + "1",
              "SELECT l.itemId, sum(l.quantity), sum(p.value * l.quantity) AS net" + rows + "l.itemId ORDER BY net DESC LIMIT 10"})
            for (Statement row = shop().selectWithArguments(sql, thousandBillsAgo()); row.next();)
                benchmark::DoNotOptimize(row.real(1));
    }
}
BENCHMARK(dashboard)->Unit(benchmark::kMillisecond);
BENCHMARK(dashboardBare)->Unit(benchmark::kMillisecond);

/// The open shift began before the last 1,000 bills.
static const QDateTime &endOfShift()
{
    static const QDateTime end = [] {
        shop().execute("INSERT INTO Shifts (id, number, hash, endDate) VALUES ('bench', 1000000, '', ?)", thousandBillsAgo());
        return QDateTime::currentDateTime().addYears(10);
    }();
    return end;
}

static void shiftSummary(benchmark::State &state)
{
    for (auto _ : state)
        benchmark::DoNotOptimize(readShiftFigures(shop(), endOfShift()));
}
static void shiftSummaryBare(benchmark::State &state)
{
    endOfShift();
    static const QByteArray shift = "WITH d AS MATERIALIZED (SELECT * FROM Documents WHERE submittedAt > ? AND deletedAt IS NULL) SELECT ";
    for (auto _ : state)
        for (
            const QByteArray &sql :
            {"\"by\", type, sum(listed), sum(computePriceAfterDiscount(net, discount)) FROM (SELECT d.\"by\", d.type, d.discount,"
             " sum(p.value * l.quantity) AS listed, sum(computePriceAfterDiscount(computePriceAfterDiscount(p.value, p.discount) * l.quantity,"
             " l.discount)) AS net FROM d JOIN DocumentItems l ON l.documentId = d.id JOIN ItemPrices p ON p.id = l.effectivePrice GROUP BY d.id)"
             " GROUP BY 1, 2",
             "\"by\", count(*) FROM d GROUP BY 1",
             "d.\"by\", d.type, p.fundAccount, p.method, d.toFundAccount, sum(p.value) FROM d CROSS JOIN Payments p ON p.voucherId = d.id"
             " GROUP BY 1, 2, 3, 4, 5",
             "e.\"by\", sum(p.value) FROM d CROSS JOIN Expenses e ON e.voucher = d.id CROSS JOIN Payments p ON p.voucherId = d.id GROUP BY 1"})
            for (Statement row = shop().selectWithArguments(shift + sql, thousandBillsAgo()); row.next();)
                benchmark::DoNotOptimize(row.text(0));
}
BENCHMARK(shiftSummary)->Unit(benchmark::kMillisecond);
BENCHMARK(shiftSummaryBare)->Unit(benchmark::kMillisecond);

int main(int argc, char **argv)
{
    // What only the C library of Linux does would hide the rest: it looks at the file of the time zone for every date, and gives
    // memory back after each query to take it again for the next.
    qputenv("TZ", ":/etc/localtime");
    mallopt(M_TRIM_THRESHOLD, 256 << 20);
    mallopt(M_MMAP_THRESHOLD, 256 << 20);
    benchmark::Initialize(&argc, argv);
    items(0); // opening the shop and looking for its busy items belong to no measurement
    benchmark::RunSpecifiedBenchmarks();
}
