#include "platform/printersplugin.h"
#include <QBuffer>
#include <QObject>
#include <QPdfWriter>
#include <stdexcept>

/// Takes the place of the program's plug-in for printers in the tests of pages: two printers that need no paper. The second one
/// takes no jobs.
class PaperlessPlugin : public QObject, public PrintersPlugin
{
    Q_OBJECT
    Q_PLUGIN_METADATA(IID "talvoro.PrintersPlugin")
    Q_INTERFACES(PrintersPlugin)
public:
    QList<SystemPrinter> printers() override
    {
        return {{QStringLiteral("till"), QStringLiteral("Till printer"), {}, {}, {}, true, true},
                {QStringLiteral("gone"), QStringLiteral("Broken printer")}};
    }
    void printPages(const QString &queue, const QString &, const PaintSheets &paint, const QByteArray &) override
    {
        QBuffer pages;
        pages.open(QIODevice::WriteOnly);
        QPdfWriter device(&pages);
        paint(device, {});
        check(queue);
    }
    void printRaw(const QString &queue, const QString &, const QByteArray &) override { check(queue); }
    void printRawNow(const QString &queue, const QString &, const QByteArray &, const QDeadlineTimer &) override { check(queue); }
    int waitingJobs(const QString &) override { return 0; }

private:
    static void check(const QString &queue)
    {
        if (queue != QLatin1String("till"))
            throw std::runtime_error("printer is gone");
    }
};

#include "paperlessprinters.moc"
