#include "base/assetbundle.h"
#include "paper/pages.h"
#include <QElapsedTimer>
#include <QFile>
#include <QFontDatabase>
#include <QGuiApplication>
#include <QTemporaryFile>
#include <cstdio>

// Sheet reports of 10, 100 and 1,000 pages: time grows with the pages, memory with one of them. What a report of 1,000 pages
// needs above one of 10 may be 10 MB at most.

using namespace paper;

static double peakMegabytes()
{
    QFile status("/proc/self/status");
    if (!status.open(QIODevice::ReadOnly))
        return 0;
    for (const QByteArray &line : status.readAll().split('\n'))
        if (line.startsWith("VmHWM:"))
            return line.sliced(6).chopped(2).trimmed().toDouble() / 1024;
    return 0;
}

int main(int argc, char **argv)
{
    QGuiApplication app(argc, argv);
    for (const char *weight : {"Regular", "Bold"})
        QFontDatabase::addApplicationFontFromData(
            AssetBundle::load(QStringLiteral("assets/fonts/Almarai-%1.ttf").arg(QLatin1String(weight))));
    for (const int pages : {10, 100, 1000}) {
        constexpr int rowsOnAPage = 22;
        const auto cell = [](int row, int column) -> Block {
            return column == 0 ? QStringLiteral("صنف رقم %1").arg(row) : QString::number(row * 7.25 + column);
        };
        const Printout report{
            .title = "Report",
            .paper = Paper::a4(),
            .body = table(pages * rowsOnAPage,
                          {{"الاسم", 2.5, 0, Align::Start, {}},
                           {"كمية", 1, 0, Align::Centre, {}},
                           {"سعر", 1, 0, Align::Centre, {}},
                           {"المجموع", 1, 0, Align::Centre, {}}},
                          cell, {.firstNumber = 1}),
            .header = {},
            .footer = [](int page, int all) { return text(QStringLiteral("%1 / %2").arg(page).arg(all), {.align = Align::Centre}); }};
        QTemporaryFile file;
        if (!file.open())
            return 1;
        QElapsedTimer clock;
        clock.start();
        writePdf(report, file);
        int written = 0;
        forEachPage(report, [&](const Page &) { ++written; });
        std::printf("%5d pages %7lld ms %7.1f MB at most %8.1f kB file\n", written, clock.elapsed(), peakMegabytes(),
                    double(file.size()) / 1024);
    }
}
