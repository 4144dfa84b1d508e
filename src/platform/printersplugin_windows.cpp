#include "platform/printersplugin.h"
#include <QObject>
#include <QPrinter>
#include <QPrinterInfo>
#include <QThread>
#include <future>
#include <stdexcept>
#include <thread>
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

static std::runtime_error silence() { return std::runtime_error("printer doesn't answer"); }

/// Does something that the spooler may never come back from, as when a shared printer's computer has gone.
template <class Work> static auto inTime(const QDeadlineTimer &until, Work work)
{
    std::packaged_task<decltype(work())()> task(work);
    auto result = task.get_future();
    std::thread(std::move(task)).detach();
    if (result.wait_for(std::chrono::milliseconds(until.remainingTime())) == std::future_status::timeout)
        throw silence();
    return result.get();
}
constexpr int patience = 10'000; // ms

/// A printer's queue while something is asked of it or sent to it.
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

    PrinterMedia media()
    {
        PrinterMedia media;
        const LONG size = DocumentPropertiesW(nullptr, m_handle, m_name.data(), nullptr, nullptr, 0);
        std::vector<BYTE> buffer(std::max(size, LONG(sizeof(DEVMODEW))));
        DEVMODEW *const mode = reinterpret_cast<DEVMODEW *>(buffer.data());
        if (size <= 0 || DocumentPropertiesW(nullptr, m_handle, m_name.data(), mode, nullptr, DM_OUT_BUFFER) != IDOK)
            return media;
        mode->dmFields |= DM_ORIENTATION;
        mode->dmOrientation = DMORIENT_PORTRAIT;
        media.sheets = {paperOf(mode, &media.dotsPerInch)};
        constexpr double rounding = 3;
        PrinterMedia::Sheet &first = media.sheets.first();
        QList<PrinterMedia::Sheet> others;
        for (const POINT &paper : sizes()) {
            const QSizeF size = QSizeF(paper.x, paper.y) * pointsOfUnit, off = size - first.size;
            if (std::abs(off.width()) < rounding && std::abs(off.height()) < rounding)
                first.size = size; // it was measured in dots, and Qt finds a paper by its size
            else
                others.append({size, first.edges}); // about the same; drivers take their time to tell them
        }
        media.sheets += others;

        const QSizeF usual = media.sheets.first().size;
        constexpr double unusual = 123 * 72 / 25.4;
        mode->dmFields |= DM_PAPERSIZE | DM_PAPERWIDTH | DM_PAPERLENGTH;
        mode->dmPaperSize = DMPAPER_USER;
        mode->dmPaperWidth = short(usual.width() / pointsOfUnit);
        mode->dmPaperLength = short(unusual / pointsOfUnit);
        DocumentPropertiesW(nullptr, m_handle, m_name.data(), mode, mode, DM_IN_BUFFER | DM_OUT_BUFFER); // the driver's say
        if (std::abs(paperOf(mode).size.height() - unusual) < rounding) {
            const DWORD least = capability(DC_MINEXTENT), most = capability(DC_MAXEXTENT);
            media.smallest = QSizeF(LOWORD(least), HIWORD(least)) * pointsOfUnit;
            media.largest = most == 0 ? QSizeF(usual.width(), 3000 * 72 / 25.4) : QSizeF(LOWORD(most), HIWORD(most)) * pointsOfUnit;
        }
        return media;
    }

    int waitingJobs()
    {
        DWORD size = 0;
        GetPrinterW(m_handle, 2, nullptr, 0, &size);
        std::vector<BYTE> buffer(size);
        if (size == 0 || !GetPrinterW(m_handle, 2, buffer.data(), size, &size))
            throw failure();
        return int(reinterpret_cast<PRINTER_INFO_2W *>(buffer.data())->cJobs);
    }

    /// The job's number. What comes too late is not printed.
    DWORD send(const QString &job, const QByteArray &bytes, const QDeadlineTimer &until)
    {
        std::wstring title = job.toStdWString(), type = L"RAW";
        DOC_INFO_1W document{title.data(), nullptr, type.data()};
        const DWORD number = StartDocPrinterW(m_handle, 1, reinterpret_cast<BYTE *>(&document));
        if (number == 0)
            throw failure();
        DWORD written = 0;
        if (!StartPagePrinter(m_handle) || !WritePrinter(m_handle, const_cast<char *>(bytes.constData()), DWORD(bytes.size()), &written) ||
            written != DWORD(bytes.size()) || !EndPagePrinter(m_handle) || until.hasExpired()) {
            const std::runtime_error error = until.hasExpired() ? silence() : failure();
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
    static constexpr double pointsOfUnit = 72 / 254.0; // the system's is a tenth of a millimetre

    /// What comes out with these settings.
    PrinterMedia::Sheet paperOf(const DEVMODEW *mode, double *dotsPerInch = nullptr)
    {
        const HDC context = CreateICW(L"WINSPOOL", m_name.data(), nullptr, mode);
        if (!context)
            throw failure();
        const auto length = [context](int what, int dots) {
            return GetDeviceCaps(context, what) * 72.0 / std::max(GetDeviceCaps(context, dots), 1);
        };
        const QSizeF size(length(PHYSICALWIDTH, LOGPIXELSX), length(PHYSICALHEIGHT, LOGPIXELSY));
        const double left = length(PHYSICALOFFSETX, LOGPIXELSX), top = length(PHYSICALOFFSETY, LOGPIXELSY),
                     right = size.width() - left - length(HORZRES, LOGPIXELSX), bottom = size.height() - top - length(VERTRES, LOGPIXELSY);
        if (dotsPerInch)
            *dotsPerInch = GetDeviceCaps(context, LOGPIXELSX);
        DeleteDC(context);
        return {size, QMarginsF(left, top, std::max(right, 0.0), std::max(bottom, 0.0))};
    }

    DWORD capability(WORD which) { return std::max(DeviceCapabilitiesW(m_name.data(), nullptr, which, nullptr, nullptr), 0); }
    std::vector<POINT> sizes()
    {
        std::vector<POINT> sizes(capability(DC_PAPERSIZE));
        if (!sizes.empty())
            DeviceCapabilitiesW(m_name.data(), nullptr, DC_PAPERSIZE, reinterpret_cast<wchar_t *>(sizes.data()), nullptr);
        return sizes;
    }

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

    PrinterMedia media(const QString &queue) override
    {
        return inTime(QDeadlineTimer(patience), [=] { return Queue(queue).media(); });
    }

    void printPages(const QString &queue, const QString &job, const std::function<bool(QPagedPaintDevice &device)> &paint) override
    {
        PagesPrinter printer(queue);
        if (!printer.isValid())
            throw failure(ERROR_INVALID_PRINTER_NAME);
        printer.setDocName(job);
        if (!paint(printer))
            throw failure();
    }

    void printRaw(const QString &queue, const QString &job, const QByteArray &bytes) override
    {
        const QDeadlineTimer until(patience);
        inTime(until, [=] { Queue(queue).send(job, bytes, until); });
    }

    void printRawNow(const QString &queue, const QString &job, const QByteArray &bytes, const QDeadlineTimer &until) override
    {
        if (until.hasExpired())
            throw silence();
        inTime(until, [=] {
            Queue printer(queue);
            const DWORD number = printer.send(job, bytes, until);
            while (printer.isWaiting(number)) {
                if (until.hasExpired()) {
                    printer.drop(number);
                    throw silence();
                }
                QThread::msleep(100);
            }
        });
    }

    int waitingJobs(const QString &queue) override
    {
        return inTime(QDeadlineTimer(patience), [=] { return Queue(queue).waitingJobs(); });
    }
};

#include "printersplugin_windows.moc"
