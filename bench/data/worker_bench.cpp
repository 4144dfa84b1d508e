#include "data/databaseworker.h"
#include <QCoreApplication>
#include <QElapsedTimer>
#include <QFuture>
#include <QTemporaryDir>
#include <algorithm>
#include <benchmark/benchmark.h>

// A task's way from the interface thread to the database and back, as the flows of the pages take it: at most 100 µs in the middle.

static void roundTrip(benchmark::State &state)
{
    DatabaseWorker worker;
    worker.openPosDatabase({}, {}).waitForFinished();
    QObject interface;
    std::vector<double> microseconds;
    for (auto _ : state) {
        bool isBack = false;
        QElapsedTimer clock;
        clock.start();
        worker.runOnDatabaseWorker([](DatabaseService &db) { return db.selectWithArguments("SELECT 1").next(); })
            .then(&interface, [&](bool row) { isBack = row; });
        while (!isBack)
            QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
        microseconds.push_back(double(clock.nsecsElapsed()) / 1000);
    }
    std::sort(microseconds.begin(), microseconds.end());
    state.counters["middle_us"] = microseconds[microseconds.size() / 2];
}
BENCHMARK(roundTrip)->Unit(benchmark::kMicrosecond)->UseRealTime();

/// A small change in a file while a report reads: what a sale takes until it is on the disk.
static void saleBesideReport(benchmark::State &state)
{
    const QTemporaryDir folder;
    DatabaseWorker worker;
    worker.openPosDatabase(folder.filePath(QStringLiteral("pos.db")), folder.path()).waitForFinished();
    worker.readOnDatabaseWorker([](DatabaseService &db) {
        return db.selectWithArguments("WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n) SELECT count(*) FROM n, Units")
            .next();
    });
    std::vector<double> microseconds;
    for (auto _ : state) {
        QElapsedTimer clock;
        clock.start();
        worker
            .runOnDatabaseWorker(
                [](DatabaseService &db) { db.execute("INSERT INTO Units (id, name) VALUES (hex(randomblob(12)), hex(randomblob(2000)))"); })
            .waitForFinished();
        microseconds.push_back(double(clock.nsecsElapsed()) / 1000);
    }
    std::sort(microseconds.begin(), microseconds.end());
    state.counters["middle_us"] = microseconds[microseconds.size() / 2];
    state.counters["longest_us"] = microseconds.back();
}
BENCHMARK(saleBesideReport)->Unit(benchmark::kMicrosecond)->UseRealTime();

int main(int argc, char **argv)
{
    QCoreApplication app(argc, argv);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
    benchmark::Shutdown();
}
