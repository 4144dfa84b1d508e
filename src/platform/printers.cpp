#include "platform/printers.h"
#include "platform/printersplugin.h"
#include <QPluginLoader>
#include <stdexcept>

static PrintersPlugin &plugin()
{
    static QPluginLoader loader(QStringLiteral("talvoro-printers"));
    const auto plugin = qobject_cast<PrintersPlugin *>(loader.instance());
    if (!plugin) {
        qWarning("%s", qUtf8Printable(loader.errorString()));
        throw std::runtime_error("program incomplete");
    }
    return *plugin;
}

QList<SystemPrinter> systemPrinters() { return plugin().printers(); }

void printPages(const QString &queue, const QString &job, const QSizeF &page, const PaintPages &paint, const QByteArray &commands)
{
    plugin().printPages(
        queue, job, [&](QPagedPaintDevice &device, const PrinterMedia &media) { return paint(device, paperFor(page, media)); }, commands);
}

void printRaw(const QString &queue, const QString &job, const QByteArray &bytes) { plugin().printRaw(queue, job, bytes); }
void printRawNow(const QString &queue, const QString &job, const QByteArray &bytes, const QDeadlineTimer &until)
{
    plugin().printRawNow(queue, job, bytes, until);
}
int waitingJobs(const QString &queue) { return plugin().waitingJobs(queue); }
