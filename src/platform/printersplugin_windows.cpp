#include "platform/printersplugin.h"
#include <QElapsedTimer>
#include <QObject>
#include <QPrinter>
#include <QPrinterInfo>
#include <QThread>
#include <stdexcept>
#include <vector>
#include <windows.h>
#include <winspool.h>

/// Says what the user can do. The system's words are for the log.
static std::runtime_error failure(DWORD error = GetLastError())
{
    qWarning("Spooler: %s", qPrintable(qt_error_string(int(error))));
    switch (error) {
    case ERROR_INVALID_PRINTER_NAME:
    case ERROR_PRINTER_DELETED: return std::runtime_error("printer is gone");
    case ERROR_ACCESS_DENIED: return std::runtime_error("printer lets nobody in");
    case ERROR_DISK_FULL: return std::runtime_error("no room to print");
    case RPC_S_SERVER_UNAVAILABLE:
    case RPC_S_CALL_FAILED: return std::runtime_error("print service is gone");
    default: return std::runtime_error("printer refused the job");
    }
}

/// A printer's queue while something is sent to it.
class Queue
{
public:
    explicit Queue(const QString &name) : m_name(name.toStdWString())
    {
        if (!OpenPrinterW(m_name.data(), &m_handle, nullptr))
            throw failure();
    }
    Queue(const Queue &) = delete;
    ~Queue() { ClosePrinter(m_handle); }

    /// What the driver doesn't reach at the edges of a page, in points.
    std::optional<QMarginsF> edges(const QSizeF &page)
    {
        const LONG size = DocumentPropertiesW(nullptr, m_handle, m_name.data(), nullptr, nullptr, 0);
        if (size <= 0)
            return {};
        std::vector<BYTE> buffer(size);
        DEVMODEW *const mode = reinterpret_cast<DEVMODEW *>(buffer.data());
        if (DocumentPropertiesW(nullptr, m_handle, m_name.data(), mode, nullptr, DM_OUT_BUFFER) != IDOK)
            return {};
        constexpr double tenthOfMillimetre = 72 / 254.0, usualRoll = 300 * 72 / 25.4;
        mode->dmFields |= DM_PAPERSIZE | DM_PAPERWIDTH | DM_PAPERLENGTH;
        mode->dmPaperSize = DMPAPER_USER;
        mode->dmPaperWidth = short(page.width() / tenthOfMillimetre);
        mode->dmPaperLength = short(std::min(page.height(), usualRoll) / tenthOfMillimetre);
        DocumentPropertiesW(nullptr, m_handle, m_name.data(), mode, mode, DM_IN_BUFFER | DM_OUT_BUFFER); // the driver's say
        const HDC context = CreateICW(L"WINSPOOL", m_name.data(), nullptr, mode);
        if (!context)
            return {};
        const auto length = [context](int what, int dotsPerInch) {
            return GetDeviceCaps(context, what) * 72.0 / std::max(GetDeviceCaps(context, dotsPerInch), 1);
        };
        const double left = length(PHYSICALOFFSETX, LOGPIXELSX), top = length(PHYSICALOFFSETY, LOGPIXELSY),
                     right = page.width() - left - length(HORZRES, LOGPIXELSX),
                     bottom = length(PHYSICALHEIGHT, LOGPIXELSY) - top - length(VERTRES, LOGPIXELSY);
        DeleteDC(context);
        const QMarginsF edges(left, top, std::max(right, 0.0), std::max(bottom, 0.0));
        return edges.isNull() ? std::nullopt : std::optional(edges); // one that claims to reach every edge doesn't know
    }

    /// The job's number.
    DWORD send(const QString &job, const QByteArray &bytes)
    {
        std::wstring title = job.toStdWString(), type = L"RAW";
        DOC_INFO_1W document{title.data(), nullptr, type.data()};
        const DWORD number = StartDocPrinterW(m_handle, 1, reinterpret_cast<BYTE *>(&document));
        if (number == 0)
            throw failure();
        DWORD written = 0;
        if (!StartPagePrinter(m_handle) || !WritePrinter(m_handle, const_cast<char *>(bytes.constData()), DWORD(bytes.size()), &written) ||
            written != DWORD(bytes.size()) || !EndPagePrinter(m_handle)) {
            const std::runtime_error error = failure();
            AbortPrinter(m_handle);
            throw error;
        }
        if (!EndDocPrinter(m_handle))
            throw failure();
        return number;
    }

    /// What is printed leaves the queue, unless that is told to keep it.
    bool isWaiting(DWORD number)
    {
        DWORD size = 0;
        GetJobW(m_handle, number, 1, nullptr, 0, &size);
        std::vector<BYTE> buffer(size);
        if (size == 0 || !GetJobW(m_handle, number, 1, buffer.data(), size, &size))
            return false;
        return !(reinterpret_cast<JOB_INFO_1W *>(buffer.data())->Status & (JOB_STATUS_PRINTED | JOB_STATUS_COMPLETE));
    }
    void drop(DWORD number) { SetJobW(m_handle, number, 0, nullptr, JOB_CONTROL_DELETE); }

private:
    std::wstring m_name;
    HANDLE m_handle = nullptr;
};

/// Has pages of any size, which begin at the edge of the paper. Qt takes a layout as a whole only where the driver has a name for its
/// size and its margins keep clear of what the printer doesn't reach; else receipts would end with the driver's usual paper.
class PagesPrinter : public QPrinter
{
public:
    explicit PagesPrinter(const QString &queue) : QPrinter(HighResolution)
    {
        setPrinterName(queue);
        setFullPage(true);
    }
    bool setPageLayout(const QPageLayout &layout) override
    {
        const bool isTaken = setPageSize(layout.pageSize());
        setPageMargins({}, QPageLayout::Point); // behind the size, with which Qt looks up where the printable area begins
        return isTaken;
    }
};

/// Talks to the Windows spooler. Pages are painted by the printer's own driver, which is told how large each of them is.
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

    void printPages(const QString &queue, const QString &job, const QSizeF &page, const PaintPages &paint) override
    {
        const std::optional<QMarginsF> edges = Queue(queue).edges(page);
        PagesPrinter printer(queue);
        if (!printer.isValid())
            throw failure(ERROR_INVALID_PRINTER_NAME);
        printer.setDocName(job);
        if (!paint(printer, edges))
            throw failure();
    }

    void printRaw(const QString &queue, const QString &job, const QByteArray &bytes) override { Queue(queue).send(job, bytes); }

    void printRawNow(const QString &queue, const QString &job, const QByteArray &bytes) override
    {
        Queue printer(queue);
        const DWORD number = printer.send(job, bytes);
        QElapsedTimer time;
        time.start();
        while (printer.isWaiting(number)) {
            if (time.hasExpired(patience)) {
                printer.drop(number);
                throw std::runtime_error("printer doesn't answer");
            }
            QThread::msleep(100);
        }
    }
};

#include "printersplugin_windows.moc"
