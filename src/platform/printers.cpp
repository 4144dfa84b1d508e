/*
 * Hands the program's printing calls to the plug-in, and turns what a driver says of its paper
 * into what suits the page asked for.
 */
#include "platform/printers.h"
#include "platform/plugin.h"
#include "platform/printersplugin.h"

static PrintersPlugin &plugin() { return loadPlugin<PrintersPlugin>("talvoro-printers"); }

QList<SystemPrinter> systemPrinters() { return plugin().printers(); }

void printPages(const QString &queue, const QString &job, const QSizeF &page, const PaintPages &paint, const QByteArray &commands)
{
    // The inner function refers to this call's arguments, so the plug-in must paint before it
    // returns.
    plugin().printPages(
        queue, job, [&](QPagedPaintDevice &device, const PrinterMedia &media) { return paint(device, paperFor(page, media)); }, commands);
}

void printRawNow(const QString &queue, const QString &job, const QByteArray &bytes, const QDeadlineTimer &until)
{
    plugin().printRawNow(queue, job, bytes, until);
}
int waitingJobs(const QString &queue) { return plugin().waitingJobs(queue); }
