#include "data/databaseworker.h"
#include <QCoreApplication>
#include <QElapsedTimer>
#include <QFuture>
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
        worker.runOnDatabaseWorker([](DatabaseService &db) { return db.selectWithArguments("SELECT 1").next(); }).then(&interface, [&](bool row) { isBack = row; });
        while (!isBack)
            QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
        microseconds.push_back(double(clock.nsecsElapsed()) / 1000);
    }
    std::sort(microseconds.begin(), microseconds.end());
    state.counters["middle_us"] = microseconds[microseconds.size() / 2];
}
BENCHMARK(roundTrip)->Unit(benchmark::kMicrosecond)->UseRealTime();

int main(int argc, char **argv)
{
    QCoreApplication app(argc, argv);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
    benchmark::Shutdown();
}
