#include "base/background.h"
#include "platform/printers.h"
#include "testing/printing.h"
#include "testing/printqueue.h"
#include <QPagedPaintDevice>
#include <QPainter>
#include <QProcess>
#include <gtest/gtest.h>

static bool paintPage(QPagedPaintDevice &device, const PrinterPaper &)
{
    QPainter painter(&device);
    painter.drawText(100, 100, "page");
    return painter.end();
}

static const QByteArray kick("\x1b\x70\x00\x94\x31", 5);
static void openDrawer(const QDeadlineTimer &until = QDeadlineTimer(2000)) { printRawNow("till", "drawer", kick, until); }

template <class Job> QString failureOf(Job job)
{
    try {
        job();
    } catch (const std::exception &error) {
        return QString::fromUtf8(error.what());
    }
    return {};
}

TEST(Printers, TakePagesAndBytesAndSayWhatFails)
{
    if (!PrintQueue::isPossible())
        GTEST_SKIP() << "only root can run a print server";
    PrintQueue queue;
    const QList<SystemPrinter> printers = systemPrinters();
    ASSERT_EQ(printers.size(), 1);
    EXPECT_EQ(printers[0].queue, "till");
    EXPECT_EQ(printers[0].name, "The till's printer");
    EXPECT_TRUE(printers[0].isAvailable);

    BackgroundThread().run([] { openDrawer(QDeadlineTimer(30'000)); }).waitForFinished();
    ASSERT_TRUE(comes([&] { return queue.jobs().size() == 1; }));
    EXPECT_EQ(queue.jobs()[0], kick);

    ASSERT_TRUE(comes([] { return waitingJobs("till") == 0; })); // the server is done with it, too
    queue.switchOff();
    BackgroundThread().run([&] { EXPECT_EQ(failureOf([] { openDrawer(); }), "printer doesn't answer"); });
    BackgroundThread().run([] { printPages("till", "paper", {595, 842}, paintPage); }).waitForFinished();
    queue.switchOn();
    ASSERT_TRUE(comes([&] { return queue.jobs().size() == 2; }))
        << "a job waits for its printer, but a drawer opens now or never";
    EXPECT_TRUE(queue.jobs()[1].startsWith("%PDF"));
    BackgroundThread thread;
    const QFuture<QString> opening = thread.run([] { return failureOf([] { openDrawer(QDeadlineTimer(30'000)); }); });
    ASSERT_TRUE(comes([&] { return opening.isFinished(); }));
    EXPECT_EQ(opening.result(), QString());

    const QByteArray cut("\x1dV0");
    BackgroundThread().run([&] { printPages("till", "receipt", {595, 842}, paintPage, cut); }).waitForFinished();
    ASSERT_TRUE(comes([&] { return queue.jobs().last().endsWith(cut); }));
    EXPECT_TRUE(queue.jobs().last().startsWith("%PDF")) << "after a job many printers pause, and the paper hangs uncut";
    queue.addDeadPrinter("shared", "ipp");
    BackgroundThread().run([&] { printPages("shared", "receipt", {595, 842}, paintPage, cut); }).waitForFinished();
    EXPECT_EQ(waitingJobs("shared"), 2) << "such a printer takes the commands for a part of the pages";
    BackgroundThread receipts, orders;
    for (int paper = 0; paper < 5; ++paper)
        for (BackgroundThread *const thread : {&receipts, &orders})
            thread->run([&] { printPages("shared", "paper", {595, 842}, paintPage, cut); });
    ASSERT_TRUE(comes([] { return waitingJobs("shared") == 22; }));
    QProcess list;
    list.start("lpstat", {"-o", "shared"});
    list.waitForFinished();
    for (int job = 0; !list.atEnd(); ++job)
        EXPECT_EQ(list.readLine().contains(" 1024 "), job % 2 == 1) << "two papers before a cut hang together";
    queue.addDeadPrinter("picky", "ipp");
    QProcess::execute("lpadmin", {"-p", "picky", "-o", "job-quota-period=3600", "-o", "job-k-limit=1"}); // refuses its second job
    EXPECT_EQ(failureOf([&] { printPages("picky", "order", {595, 842}, paintPage, cut); }), "") << "a kitchen would get it again";
    EXPECT_EQ(waitingJobs("picky"), 1);

    queue.removePrinter("till");
    EXPECT_EQ(failureOf([] { openDrawer(); }), "printer is gone");
    EXPECT_EQ(failureOf([] { printPages("till", "paper", {595, 842}, paintPage); }), "printer is gone");
}

TEST(PrinterPaper, IsTheRollThatLiesInThePrinter)
{
    constexpr double mm = 72 / 25.4, endless = std::numeric_limits<double>::infinity();
    const auto sheet = [](double width, double height, double edge = 0) {
        return PrinterMedia::Sheet{QSizeF(width, height) * mm, QMarginsF(edge, 0, edge, 0) * mm};
    };
    const QSizeF card(25, 25), roll(2000, 2000);
    const struct
    {
        const char *name;
        PrinterMedia media;
        double width, left, right; ///< in mm, the reserve for parts of a point left out
    } cases[] = {
        {"a driver that says nothing", {}, 75, 0, 0},
        {"one for two rolls", {{sheet(48, 210), sheet(72, 210)}}, 48, 0, 0},
        {"one that knows its edges", {{sheet(80, 297, 4)}}, 80, 4, 4},
        {"one that claims to print on the edges of 58 mm", {{sheet(58, 297)}}, 58, 5, 10},
        {"one for a receipt printer that nobody has set up", {{sheet(210, 297, 5), sheet(58, 210, 5), sheet(80, 210, 4)}}, 80, 4, 4},
        {"one of an office printer that takes cards", {{sheet(210, 297, 5), sheet(76.2, 127, 5)}, card * mm, roll * mm}, 75, 0, 0}};
    for (const auto &[name, media, width, left, right] : cases) {
        const PrinterPaper paper = paperFor({75 * mm, endless}, media);
        const QMarginsF edges = paper.edges.value_or(QMarginsF());
        EXPECT_NEAR(paper.width / mm, width, 0.1) << name;
        EXPECT_NEAR(edges.left() / mm, left, 0.4) << name;
        EXPECT_NEAR(edges.right() / mm, right, 0.4) << name;
    }
}

TEST(Printers, OpenNoDrawerLaterWhenTheServerHung)
{
    if (!PrintQueue::isPossible())
        GTEST_SKIP() << "only root can run a print server";
    PrintQueue queue;
    queue.hang();
    BackgroundThread clicks;
    const QDeadlineTimer until(1000);
    QElapsedTimer time;
    time.start();
    for (int click = 0; click < 3; ++click)
        clicks.run([=] { EXPECT_NE(failureOf([=] { openDrawer(until); }), ""); });
    clicks.run([] {}).waitForFinished();
    EXPECT_LT(time.elapsed(), 15'000);
    queue.goOn();
    clicks.run([] { printPages("till", "paper", {595, 842}, paintPage); }).waitForFinished();
    ASSERT_TRUE(comes([&] { return !queue.jobs().isEmpty() && !queue.jobs().last().isEmpty(); }));
    EXPECT_EQ(queue.jobs().size(), 1);
    EXPECT_TRUE(queue.jobs().last().startsWith("%PDF"));
}

TEST(Printers, AreNoneWithoutAServer)
{
    qputenv("CUPS_SERVER", "/nowhere/socket");
    BackgroundThread()
        .run([] {
            EXPECT_EQ(systemPrinters().size(), 0);
            EXPECT_EQ(failureOf([] { openDrawer(); }), "print service is gone");
        })
        .waitForFinished();
}
