#include "items/itemsexport.h"
#include "items/itemsimport.h"
#include "items/itemsrepository.h"
#include <QTemporaryDir>
#include <benchmark/benchmark.h>

// A shop of 100,000 items on the disk. The first page of a list, and of a search, takes at most twice as long as the bare queries
// that fetch the same values, plus 16 ms. Importing 10,000 items takes at most three times as long as their bare inserts.

struct Shop
{
    Shop(int items)
    {
        db = std::make_unique<DatabaseService>(folder.filePath(QStringLiteral("pos.db")), folder.path());
        db->inTransaction([&] {
            Item item;
            item.unit = insertRecord(*db, Unit{{}, QStringLiteral("Kg")});
            item.tags = {QStringLiteral("طازج")};
            ItemPrice price;
            price.price = readOwnPriceList(*db).value_or(Price{});
            if (price.price.id.isEmpty())
                price.price = insertRecord(*db, Price{{}, QStringLiteral("sale price")});
            price.value = 12.5;
            for (int i = 0; i < items; ++i) {
                if (i % 500 == 0)
                    item.group = insertRecord(*db, ItemGroup{{}, QStringLiteral("خضار %1").arg(i)});
                item.name = QStringLiteral("طماطم %1 بلدي").arg(i);
                item.codes = {QString::number(6'000'000'000'000 + i)};
                item.salePriceList = {price};
                item.defaultSalePrice = price;
                insertRecord(*db, item);
            }
        });
    }
    QTemporaryDir folder;
    std::unique_ptr<DatabaseService> db;
};

static Shop &largeShop()
{
    static Shop shop(100'000);
    return shop;
}

static ItemQuery search(const char *text)
{
    ItemQuery query;
    query.searchText = QString::fromUtf8(text);
    return query;
}

static void firstPage(benchmark::State &state, const char *text)
{
    DatabaseService &db = *largeShop().db;
    for (auto _ : state) {
        QStringList ids;
        for (Statement row = itemWhere(search(text)).select(db, "SELECT id FROM Items", " ORDER BY rowid LIMIT 100"); row.next();)
            ids.append(row.text(0));
        benchmark::DoNotOptimize(readByIds<Item>(db, ids));
    }
}

/// Fetches every column of the rows, as texts.
static void fetch(DatabaseService &db, const QByteArray &sql)
{
    sqlite3_stmt *row = nullptr;
    if (sqlite3_prepare_v2(db.connection(), sql, -1, &row, nullptr) != SQLITE_OK)
        qFatal("%s", sqlite3_errmsg(db.connection()));
    while (sqlite3_step(row) == SQLITE_ROW)
        for (int column = 0; column < sqlite3_column_count(row); ++column)
            benchmark::DoNotOptimize(
                QString::fromUtf8(reinterpret_cast<const char *>(sqlite3_column_text(row, column)), sqlite3_column_bytes(row, column)));
    sqlite3_finalize(row);
}

static void bareFirstPage(benchmark::State &state, const char *condition)
{
    DatabaseService &db = *largeShop().db;
    const QByteArray page =
        "(SELECT id FROM Items WHERE deletedAt IS NULL AND isActive AND " + QByteArray(condition) + " ORDER BY rowid LIMIT 100)";
    for (auto _ : state) {
        fetch(db, "CREATE TEMP TABLE Page AS SELECT * FROM " + page);
        fetch(db, "SELECT * FROM Items WHERE id IN (SELECT id FROM Page)");
        fetch(db, "SELECT * FROM ItemGroup");
        fetch(db, "SELECT * FROM Units");
        for (const char *table : {"ItemPrices", "Codes", "ItemNotes", "ItemsTaxes", "Media", "ItemPrinters"})
            fetch(db, QByteArray("SELECT * FROM ") + table + " WHERE itemId IN (SELECT id FROM Page)");
        fetch(db, "SELECT tag, itemId FROM ItemTags JOIN Tags ON Tags.id = tagId WHERE itemId IN (SELECT id FROM Page)");
        fetch(db, "DROP TABLE Page");
    }
}
BENCHMARK_CAPTURE(firstPage, all, "")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(bareFirstPage, all, "TRUE")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(firstPage, word, "99 بلدي")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(bareFirstPage, word, "name LIKE '%99 بلدي%'")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(firstPage, code, "6000000099999")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(bareFirstPage, code, "(name LIKE '%6000000099999%' OR id IN (SELECT itemId FROM Codes WHERE code = '6000000099999'))")
    ->Unit(benchmark::kMillisecond);

static void scannedCode(benchmark::State &state)
{
    DatabaseService &db = *largeShop().db;
    for (auto _ : state)
        benchmark::DoNotOptimize(findScannedItem(db, QStringLiteral("6000000099999"), {}));
}
BENCHMARK(scannedCode)->Unit(benchmark::kMillisecond);

static constexpr int importedItems = 10'000;

static void importFile(benchmark::State &state)
{
    const Shop source(importedItems);
    Progress progress;
    const QString file = source.folder.filePath(QStringLiteral("export.json"));
    exportItems(*source.db, file, progress);
    for (auto _ : state) {
        state.PauseTiming();
        auto shop = std::make_unique<Shop>(0);
        state.ResumeTiming();
        ItemsImport import(file, shop->folder.path());
        import.readEntries();
        import.findConflicts(*shop->db);
        while (import.readNext())
            shop->db->inTransaction([&] { import.storeNext(*shop->db); });
        shop->db->inTransaction([&] { import.finish(*shop->db); });
        if (import.report.imported != importedItems)
            state.SkipWithError("items are missing");
        state.PauseTiming();
        shop.reset();
        state.ResumeTiming();
    }
}
BENCHMARK(importFile)->Unit(benchmark::kMillisecond);

static void bareInserts(benchmark::State &state)
{
    const Shop source(importedItems);
    for (auto _ : state) {
        state.PauseTiming();
        auto shop = std::make_unique<Shop>(0);
        sqlite3 *target = shop->db->connection();
        const auto prepare = [](sqlite3 *db, const QByteArray &sql) {
            sqlite3_stmt *statement = nullptr;
            if (sqlite3_prepare_v2(db, sql, -1, &statement, nullptr) != SQLITE_OK)
                qFatal("%s", sqlite3_errmsg(db));
            return statement;
        };
        state.ResumeTiming();
        sqlite3_exec(target, "BEGIN", nullptr, nullptr, nullptr);
        for (const QByteArray table : {"Items", "ItemPrices", "Codes", "ItemTags"}) {
            sqlite3_stmt *row = prepare(source.db->connection(), "SELECT * FROM " + table);
            const int columns = sqlite3_column_count(row);
            sqlite3_stmt *insert = prepare(target, "INSERT INTO " + table + " VALUES (?" + QByteArray(", ?").repeated(columns - 1) + ')');
            while (sqlite3_step(row) == SQLITE_ROW) {
                for (int column = 0; column < columns; ++column)
                    sqlite3_bind_value(insert, column + 1, sqlite3_column_value(row, column));
                sqlite3_step(insert);
                sqlite3_reset(insert);
            }
            sqlite3_finalize(insert);
            sqlite3_finalize(row);
        }
        sqlite3_exec(target, "COMMIT", nullptr, nullptr, nullptr);
        state.PauseTiming();
        shop.reset();
        state.ResumeTiming();
    }
}
BENCHMARK(bareInserts)->Unit(benchmark::kMillisecond);

BENCHMARK_MAIN();
