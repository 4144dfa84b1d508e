#include "data/writerecords.h"
#include "records/catalogue.h"
#include "records/scales.h"
#include <benchmark/benchmark.h>

// Rows into records, against the bare SQLite loop that fills the same structs: at most 1.3 times as long.

static constexpr int rowCount = 100'000;

template <class Record> static std::unique_ptr<DatabaseService> filled(const Record &record)
{
    auto db = std::make_unique<DatabaseService>(QString());
    db->inTransaction([&] {
        for (int i = 0; i < rowCount; ++i)
            insertRecord(*db, record);
    });
    return db;
}

static LabelScale labelScale()
{
    LabelScale scale;
    scale.name = QStringLiteral("ميزان الخضار");
    scale.barcodeLength = 13;
    scale.pattern = QStringLiteral("999-cccc-qq.qqq-x");
    return scale;
}

template <class Record> static void readAsRecords(benchmark::State &state, Record (*sample)())
{
    const auto db = filled(sample());
    for (auto _ : state)
        benchmark::DoNotOptimize(readRecords<Record>(*db));
}

static QString text(sqlite3_stmt *row, int column)
{
    return QString::fromUtf8(reinterpret_cast<const char *>(sqlite3_column_text(row, column)), sqlite3_column_bytes(row, column));
}

static QDateTime time(sqlite3_stmt *row, int column)
{
    return sqlite3_column_type(row, column) == SQLITE_NULL ? QDateTime() : parseDateTimeText(text(row, column));
}

template <class Record> static void readBare(benchmark::State &state, Record (*sample)(), const char *sql, Record (*read)(sqlite3_stmt *))
{
    const auto db = filled(sample());
    for (auto _ : state) {
        QList<Record> records;
        sqlite3_stmt *row = nullptr;
        sqlite3_prepare_v2(db->connection(), sql, -1, &row, nullptr);
        while (sqlite3_step(row) == SQLITE_ROW)
            records.append(read(row));
        sqlite3_finalize(row);
        benchmark::DoNotOptimize(records);
    }
}

static LabelScale bareLabelScale(sqlite3_stmt *row)
{
    return {{text(row, 0), time(row, 1)},
            text(row, 2),
            text(row, 3),
            sqlite3_column_int(row, 4),
            text(row, 5),
            text(row, 6),
            sqlite3_column_int(row, 7) != 0,
            sqlite3_column_int(row, 8) != 0,
            text(row, 9)};
}
BENCHMARK_CAPTURE(readAsRecords, labelScales, labelScale)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(
    readBare, labelScales, labelScale,
    "SELECT id, deletedAt, name, url, barcodeLength, prefix, pattern, removeZerosFromCode, isActive, description FROM LabelScales",
    bareLabelScale)
    ->Unit(benchmark::kMillisecond);

/// An item with what the till needs of it: 100 of 100,000 as a list shows them, and all of them.
static void readItems(benchmark::State &state)
{
    static const auto db = [] {
        auto db = std::make_unique<DatabaseService>(QString());
        db->inTransaction([&] {
            Item item;
            item.unit = insertRecord(*db, Unit{{}, QStringLiteral("Kg")});
            item.group = insertRecord(*db, ItemGroup{{}, QStringLiteral("خضار")});
            ItemPrice price;
            price.price = insertRecord(*db, Price{{}, QStringLiteral("sale price")});
            price.value = 12.5;
            for (int i = 0; i < rowCount; ++i) {
                item.name = QStringLiteral("طماطم %1").arg(i);
                item.codes = {QString::number(6'000'000'000'000 + i)};
                item.salePriceList = {price};
                item.defaultSalePrice = price;
                insertRecord(*db, item);
            }
        });
        return db;
    }();
    for (auto _ : state)
        benchmark::DoNotOptimize(readRecords<Item>(*db, "ORDER BY rowid DESC LIMIT ?", int(state.range(0))));
}
BENCHMARK(readItems)->Arg(100)->Arg(rowCount)->Unit(benchmark::kMillisecond);

/// A search through 100,000 names: at most as long as LIKE takes.
static void search(benchmark::State &state, const char *condition)
{
    static const auto db = [] {
        auto db = std::make_unique<DatabaseService>(QString());
        db->inTransaction([&] {
            for (int i = 0; i < rowCount; ++i)
                insertRecord(*db, Unit{{}, QStringLiteral("كرتونة طماطم %1").arg(i)});
        });
        return db;
    }();
    for (auto _ : state)
        benchmark::DoNotOptimize(db->selectWithArguments(QByteArray("SELECT count(*) FROM Units WHERE ") + condition).next());
}
BENCHMARK_CAPTURE(search, containsText, "containsText(name, 'طماطم 99999')")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(search, like, "name LIKE '%طماطم 99999%'")->Unit(benchmark::kMillisecond);

BENCHMARK_MAIN();
