#include "platform/printersplugin.h"
#include <QObject>
#include <QPrinter>
#include <QPrinterInfo>
#include <stdexcept>
#include <windows.h>
#include <winspool.h>

static std::runtime_error lastError() { return std::runtime_error(qt_error_string(int(GetLastError())).toStdString()); }

/// Talks to the Windows spooler. Pages are painted by the printer's own driver.
class SpoolerPlugin : public QObject, public PrintersPlugin
{
    Q_OBJECT
    Q_PLUGIN_METADATA(IID "talvoro.PrintersPlugin")
    Q_INTERFACES(PrintersPlugin)
public:
    QList<SystemPrinter> printers() override
    {
        QList<SystemPrinter> printers;
        for (const QPrinterInfo &printer : QPrinterInfo::availablePrinters())
            printers.append({printer.printerName(), printer.printerName(), printer.makeAndModel(), printer.location(),
                             printer.description(), printer.isDefault(), printer.state() != QPrinter::Error});
        return printers;
    }

    void printPages(const QString &queue, const QString &job, const std::function<bool(QPagedPaintDevice &)> &paint) override
    {
        QPrinter printer(QPrinter::HighResolution);
        printer.setPrinterName(queue);
        if (!printer.isValid())
            throw std::runtime_error(qt_error_string(ERROR_INVALID_PRINTER_NAME).toStdString());
        printer.setDocName(job);
        printer.setFullPage(true);
        if (!paint(printer))
            throw lastError();
    }

    void printRaw(const QString &queue, const QString &job, const QByteArray &bytes) override
    {
        HANDLE printer = nullptr;
        std::wstring name = queue.toStdWString(), title = job.toStdWString(), type = L"RAW";
        if (!OpenPrinterW(name.data(), &printer, nullptr))
            throw lastError();
        const struct Closing
        {
            HANDLE printer;
            ~Closing() { ClosePrinter(printer); }
        } closing{printer};
        DOC_INFO_1W document{title.data(), nullptr, type.data()};
        if (StartDocPrinterW(printer, 1, reinterpret_cast<BYTE *>(&document)) == 0)
            throw lastError();
        DWORD written = 0;
        if (!StartPagePrinter(printer) || !WritePrinter(printer, const_cast<char *>(bytes.constData()), DWORD(bytes.size()), &written) ||
            written != DWORD(bytes.size()) || !EndPagePrinter(printer)) {
            const std::runtime_error error = lastError();
            AbortPrinter(printer);
            throw error;
        }
        if (!EndDocPrinter(printer))
            throw lastError();
    }
};

#include "printersplugin_windows.moc"
