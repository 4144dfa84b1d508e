#include "../settings/shopwindow.h"
#include "base/numbers.h"
#include "ledger/figures.h"
#include "printing/documentpreviewholder.h"
#include "reports/reports.h"
#include <QElapsedTimer>

// In a shop with 1,000,000 lines: SHOP=/some/folder reports_bench makes one there, `bigshop /some/folder` fills it, and the next run
// measures it.
//
// - firstPage: from asking for a month with about 4,000 bills to its first page; at most 2 times its groupedQuery and 100 ms more.
// - saveThousandPages: the longest that the interface stands still while a report of about 1,000 pages is read and written; at most 16 ms.

static void waitFor(const std::function<bool()> &isSo)
{
    while (!isSo())
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents, 1);
}

/// The last weeks in which so many bills were sold.
static DocumentFilter latestBills(int count)
{
    return shopWindow->session->worker()
        .readOnDatabaseWorker([count](DatabaseService &db) {
            Statement row =
                db.selectWithArguments("SELECT min(date) FROM (SELECT date FROM Documents WHERE type = 'Sale' AND submittedAt IS"
                                       " NOT NULL ORDER BY date DESC LIMIT ?)",
                                       count);
            row.next();
            return confirmedDocuments({}, QDateTime::fromString(row.text(0), Qt::ISODateWithMs));
        })
        .result();
}

static void groupedQuery(benchmark::State &state)
{
    const auto read = [month = latestBills(4000)] {
        shopWindow->session->worker().reportOnDatabaseWorker([month](DatabaseService &db) { readSales(db, month); }).waitForFinished();
    };
    read(); // what was never read lies on the disk
    for (auto _ : state)
        read();
}
BENCHMARK(groupedQuery)->Unit(benchmark::kMillisecond)->UseRealTime();

static void firstPage(benchmark::State &state)
{
    const Report report = Reports::of(*shopWindow->session).report({.kind = ReportKind::NetProfit, .filter = latestBills(4000)});
    for (auto _ : state) {
        DocumentPreviewHolder holder;
        holder.setDocument(QVariant::fromValue(report));
        waitFor([&] { return !holder.preview()->pages().isEmpty() || holder.isTooLarge(); });
        if (holder.isTooLarge())
            state.SkipWithError("there is no page");
    }
}
BENCHMARK(firstPage)->Unit(benchmark::kMillisecond)->UseRealTime();

static void saveThousandPages(benchmark::State &state)
{
    const Report report = Reports::of(*shopWindow->session).report({.kind = ReportKind::DocumentsReport, .filter = latestBills(8'000)});
    PrintStation sheet;
    sheet.pageSize = PageSize::A4Portrait;
    double longest = 0;
    for (auto _ : state) {
        bool isDone = false;
        Printing::of(*shopWindow->session)
            .pdfOf(report, sheet)
            .then([&](const QByteArray &) { isDone = true; },
                  [&](const std::exception &error) {
                      state.SkipWithError(error.what());
                      isDone = true;
                  });
        QElapsedTimer clock;
        while (!isDone) {
            clock.start();
            QCoreApplication::processEvents(QEventLoop::AllEvents);
            longest = std::max(longest, clock.nsecsElapsed() / 1e6);
            QThread::usleep(500);
        }
    }
    state.counters["stood still, ms"] = longest;
}
BENCHMARK(saveThousandPages)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(1);

int main(int argc, char **argv) { return runInterfaceBenchmarks(argc, argv); }
