#include "platform/printers.h"
#include "platform/printersplugin.h"
#include <QPluginLoader>
#include <stdexcept>

static PrintersPlugin &plugin()
{
    static QPluginLoader loader(QStringLiteral("talvoro-printers"));
    const auto plugin = qobject_cast<PrintersPlugin *>(loader.instance());
    if (!plugin) {
        qWarning("%s", qPrintable(loader.errorString()));
        throw std::runtime_error("program incomplete");
    }
    return *plugin;
}

QList<SystemPrinter> systemPrinters() { return plugin().printers(); }

void printPages(const QString &queue, const QString &job, const QSizeF &page, const PaintPages &paint)
{
    const PrinterPaper paper = paperFor(page, plugin().media(queue));
    plugin().printPages(queue, job, [&](QPagedPaintDevice &device) { return paint(device, paper); });
}

void printRaw(const QString &queue, const QString &job, const QByteArray &bytes) { plugin().printRaw(queue, job, bytes); }
void printRawNow(const QString &queue, const QString &job, const QByteArray &bytes, const QDeadlineTimer &until)
{
    plugin().printRawNow(queue, job, bytes, until);
}
int waitingJobs(const QString &queue) { return plugin().waitingJobs(queue); }
