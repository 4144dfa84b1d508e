#include "base/background.h"
#include "platform/printers.h"
#include "testing/printing.h"
#include "testing/printqueue.h"
#include <QPagedPaintDevice>
#include <QPainter>
#include <gtest/gtest.h>

static bool paintPage(QPagedPaintDevice &device, const std::optional<QMarginsF> &)
{
    QPainter painter(&device);
    painter.drawText(100, 100, "page");
    return painter.end();
}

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

    const QByteArray kick("\x1b\x70\x00\x94\x31", 5);
    BackgroundThread().run([&] { printRaw("till", "drawer", kick); }).waitForFinished();
    ASSERT_TRUE(comes([&] { return queue.jobs().size() == 1 && queue.jobs()[0].size() >= kick.size(); }));
    EXPECT_EQ(queue.jobs()[0], kick);

    queue.switchOff();
    BackgroundThread().run([&] { EXPECT_EQ(failureOf([&] { printRawNow("till", "drawer", kick); }), "printer doesn't answer"); });
    BackgroundThread().run([] { printPages("till", "paper", {595, 842}, paintPage); }).waitForFinished();
    queue.switchOn();
    ASSERT_TRUE(comes([&] { return queue.jobs().size() == 2 && queue.jobs()[1].contains("%%EOF"); }))
        << "a job waits for its printer, but a drawer opens now or never";
    EXPECT_TRUE(queue.jobs()[1].startsWith("%PDF"));
    BackgroundThread thread;
    const QFuture<QString> opening = thread.run([&] { return failureOf([&] { printRawNow("till", "drawer", kick); }); });
    ASSERT_TRUE(comes([&] { return opening.isFinished(); }));
    EXPECT_EQ(opening.result(), QString());

    queue.removePrinter("till");
    EXPECT_EQ(failureOf([&] { printRaw("till", "drawer", kick); }), "printer is gone");
    EXPECT_EQ(failureOf([] { printPages("till", "paper", {595, 842}, paintPage); }), "printer is gone");
}

TEST(Printers, AreNoneWithoutAServer)
{
    qputenv("CUPS_SERVER", "/nowhere/socket");
    BackgroundThread()
        .run([] {
            EXPECT_EQ(systemPrinters().size(), 0);
            EXPECT_EQ(failureOf([] { printRaw("till", "drawer", "x"); }), "print service is gone");
        })
        .waitForFinished();
}
