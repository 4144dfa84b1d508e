#include "platform/printersplugin.h"
#include <QObject>
#include <QPdfWriter>
#include <QTemporaryFile>
#include <cups/cups.h>
#include <stdexcept>

/// Talks to the CUPS server. Pages go there as PDF.
class CupsPlugin : public QObject, public PrintersPlugin
{
    Q_OBJECT
    Q_PLUGIN_METADATA(IID "talvoro.PrintersPlugin")
    Q_INTERFACES(PrintersPlugin)
public:
    QList<SystemPrinter> printers() override
    {
        cups_dest_t *found = nullptr;
        const int count = cupsGetDests(&found);
        QList<SystemPrinter> printers;
        for (cups_dest_t *printer = found; printer < found + count; ++printer) {
            const auto said = [printer](const char *key) {
                return QString::fromUtf8(cupsGetOption(key, printer->num_options, printer->options));
            };
            constexpr QLatin1String stopped("5"); // the protocol's number
            const QString queue = QString::fromUtf8(printer->name), name = said("printer-info");
            printers.append({queue,
                             name.isEmpty() ? queue : name,
                             said("printer-make-and-model"),
                             said("printer-location"),
                             {},
                             bool(printer->is_default),
                             said("printer-state") != stopped && said("printer-is-accepting-jobs") != QLatin1String("false")});
        }
        cupsFreeDests(count, found);
        return printers;
    }

    void printPages(const QString &queue, const QString &job, const std::function<bool(QPagedPaintDevice &)> &paint) override
    {
        QTemporaryFile file;
        if (!file.open())
            throw std::runtime_error(file.errorString().toStdString());
        QPdfWriter pages(&file);
        pages.setTitle(job);
        if (!paint(pages) || !file.flush())
            throw std::runtime_error(file.errorString().toStdString());
        send(queue, job, file, "print-scaling", "none");
    }

    void printRaw(const QString &queue, const QString &job, const QByteArray &bytes) override
    {
        QTemporaryFile file;
        if (!file.open() || file.write(bytes) != bytes.size() || !file.flush())
            throw std::runtime_error(file.errorString().toStdString());
        send(queue, job, file, "document-format", CUPS_FORMAT_RAW);
    }

private:
    static void send(const QString &queue, const QString &job, const QTemporaryFile &file, const char *option, const char *value)
    {
        cups_option_t *options = nullptr;
        const int count = cupsAddOption(option, value, 0, &options);
        const int number = cupsPrintFile(queue.toUtf8().constData(), QFile::encodeName(file.fileName()).constData(),
                                         job.toUtf8().constData(), count, options);
        cupsFreeOptions(count, options);
        if (number == 0) // what the server says of a printer that is gone sounds like a missing file
            throw std::runtime_error(cupsLastError() == IPP_STATUS_ERROR_NOT_FOUND ? "The printer does not exist." : cupsLastErrorString());
    }
};

#include "printersplugin_linux.moc"
