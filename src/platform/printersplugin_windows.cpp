/*
 * Prints through the Windows spooler: it lists printers, lets their drivers paint pages and sends
 * raw bytes as jobs. `SpoolerPlugin` opens a `Queue` for a request, mostly on a detached thread
 * under `inTime`, so that a spooler which hangs costs the caller a limited time. For pages, the
 * sheets that `Queue::media` finds go to the painting function; a layout set on the `PagesDevice`
 * then makes a device context of that size for the ink. Raw bytes go past the driver's painting,
 * and their job's number serves to watch the job or take it back.
 */
#include "platform/driverink_windows.h"
#include "platform/printersplugin.h"
#include <QObject>
#include <QPageLayout>
#include <QPagedPaintDevice>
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
    // The default argument reads the last error where this function is called, before this line
    // can change it. So the call has to follow directly on the one that failed.
    qWarning("Spooler: %s", qUtf8Printable(qt_error_string(int(error))));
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
    // The thread may outlive this call, so the work has to capture by value and own what it uses.
    // The future of a packaged task doesn't wait in its destructor, as that of std::async would,
    // which lets the caller leave.
    std::packaged_task<decltype(work())()> task(work);
    auto result = task.get_future();
    std::thread(std::move(task)).detach();
    // The deadline must have an end: `remainingTime()` is -1 for one that never expires, and the
    // wait would be over at once.
    if (result.wait_for(std::chrono::milliseconds(until.remainingTime())) == std::future_status::timeout)
        throw silence();
    // Throws here what the work threw on its own thread.
    return result.get();
}
constexpr int patience = 10'000; // ms

/// What `ask(buffer, size, &neededSize)` tells. Empty when it fails.
template <class Ask> static std::vector<BYTE> told(Ask ask)
{
    DWORD size = 0;
    // This call just finds the needed size; the second fills the buffer. A list that grows in
    // between makes the second fail, and the result is as empty as if there were nothing to tell,
    // so callers decide what empty means.
    ask(nullptr, 0, &size);
    std::vector<BYTE> buffer(size);
    if (size == 0 || !ask(buffer.data(), size, &size))
        buffer.clear();
    return buffer;
}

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
        Settings settings = userSettings();
        if (settings.empty())
            return media;
        // The user's own paper is measured, so it is there even where the driver's list lacks it.
        media.sheets = {paperOf(settings, &media.dotsPerInch)};
        PrinterMedia::Sheet &first = media.sheets.first();
        QList<PrinterMedia::Sheet> others;
        // A4 at 600 dots per inch may measure 595.2 points across, while the list has 2100 tenths
        // of a millimetre, or 595.28. That is one sheet, and the listed size replaces the measured
        // one.
        for (const QSizeF &size : sizes()) {
            if (isSame(size, first.size))
                first.size = size; // it was measured in dots
            else
                others.append({size, first.edges}); // about the same; drivers take their time to tell them
        }
        // Appended after the loop, because `first` refers into this list and growing it could move
        // the sheets.
        media.sheets += others;

        // A trial shows whether the driver takes free sizes: it is asked for a height of 123 mm,
        // about 348.7 points. If another paper comes out, the bounds stay empty.
        const QSizeF usual = media.sheets.first().size, unusual(usual.width(), 123 * 72 / 25.4);
        setSize(settings, unusual);
        if (isSame(paperOf(settings).size, unusual)) {
            // Each extent is packed into one number, with the width in the low word and the length
            // in the high one.
            const DWORD least = capability(DC_MINEXTENT), most = capability(DC_MAXEXTENT);
            media.smallest = QSizeF(LOWORD(least), HIWORD(least)) * pointsOfUnit;
            // No answer, which `capability` turns into 0, becomes the usual width by three metres.
            // These are 30000 tenths of a millimetre, which still fit the 16 bits of the length in
            // `setSize`.
            media.largest = most == 0 ? QSizeF(usual.width(), 3000 * 72 / 25.4) : QSizeF(LOWORD(most), HIWORD(most)) * pointsOfUnit;
        }
        return media;
    }

    /// For pages on this sheet. The user's own paper stays as it is: others of that size may be cut or fed in another way.
    HDC context(const QSizeF &sheet)
    {
        Settings settings = userSettings();
        if (!settings.empty() && !isSame(paperOf(settings).size, sheet)) {
            // The driver tells paper numbers and sizes in the same order, so the place of a size
            // is also that of its number.
            const QList<QSizeF> sizes = this->sizes();
            std::vector<WORD> papers(capability(DC_PAPERS));
            if (!papers.empty())
                DeviceCapabilitiesW(m_name.data(), nullptr, DC_PAPERS, reinterpret_cast<wchar_t *>(papers.data()), nullptr);
            const auto off = [&](const QSizeF &size) { return std::hypot(size.width() - sheet.width(), size.height() - sheet.height()); };
            // The nearest size, not the first within the tolerance, as several may be that close.
            const auto own =
                std::min_element(sizes.begin(), sizes.end(), [&](const QSizeF &one, const QSizeF &other) { return off(one) < off(other); });
            if (const size_t place = own - sizes.begin(); place < papers.size() && isSame(*own, sheet)) {
                // The paper's number has to stand alone: width, length or form name could override
                // it.
                modeOf(settings)->dmFields = (modeOf(settings)->dmFields | DM_PAPERSIZE) & ~(DM_PAPERWIDTH | DM_PAPERLENGTH | DM_FORMNAME);
                modeOf(settings)->dmPaperSize = short(papers[place]);
            } else {
                setSize(settings, sheet);
            }
        }
        return CreateDCW(L"WINSPOOL", m_name.data(), nullptr, settings.empty() ? nullptr : modeOf(settings));
    }

    SystemPrinter described()
    {
        // The structure's text pointers lead into this buffer, so it has to live until the strings
        // are copied.
        const std::vector<BYTE> buffer = state();
        const auto state = reinterpret_cast<const PRINTER_INFO_2W *>(buffer.data());
        constexpr DWORD away =
            PRINTER_STATUS_OFFLINE | PRINTER_STATUS_NOT_AVAILABLE | PRINTER_STATUS_ERROR | PRINTER_STATUS_PENDING_DELETION;
        const QString name = QString::fromStdWString(m_name);
        return {name,
                name,
                QString::fromWCharArray(state->pDriverName),
                QString::fromWCharArray(state->pLocation),
                QString::fromWCharArray(state->pComment),
                false,
                !(state->Status & away) && !(state->Attributes & PRINTER_ATTRIBUTE_WORK_OFFLINE)};
    }

    int waitingJobs()
    {
        constexpr DWORD justStates = 1, most = 1000;
        DWORD count = 0;
        // The pack stands for the buffer, its size and the needed size. Both calls write `count`,
        // and the second one's value belongs to the buffer.
        const std::vector<BYTE> jobs = told([&](auto... into) { return EnumJobsW(m_handle, 0, most, justStates, into..., &count); });
        const auto first = reinterpret_cast<const JOB_INFO_1W *>(jobs.data());
        return jobs.empty() ? 0 : int(std::count_if(first, first + count, &isUnprinted));
    }

    /// The job's number. What comes too late is not printed.
    DWORD send(const QString &job, const QByteArray &bytes, const QDeadlineTimer &until)
    {
        // The data type tells the spooler to leave the bytes alone; drivers based on XPS need
        // another name for that.
        std::wstring title = job.toStdWString(), type = takesXps() ? L"XPS_PASS" : L"RAW";
        DOC_INFO_1W document{title.data(), nullptr, type.data()};
        const DWORD number = StartDocPrinterW(m_handle, 1, reinterpret_cast<BYTE *>(&document));
        if (number == 0)
            throw failure();
        DWORD written = 0;
        // The steps stop at the first that fails. The clock is looked at last, so bytes that were
        // written completely but too late are dropped as well.
        if (!StartPagePrinter(m_handle) || !WritePrinter(m_handle, const_cast<char *>(bytes.constData()), DWORD(bytes.size()), &written) ||
            written != DWORD(bytes.size()) || !EndPagePrinter(m_handle) || until.hasExpired()) {
            // Made before the job is aborted, because that call can overwrite the last error.
            const std::runtime_error error = until.hasExpired() ? silence() : failure();
            AbortPrinter(m_handle);
            throw error;
        }
        if (!EndDocPrinter(m_handle))
            throw failure();
        return number;
    }

    bool isWaiting(DWORD number)
    {
        const std::vector<BYTE> job = told([=, this](auto... into) { return GetJobW(m_handle, number, 1, into...); });
        return !job.empty() && isUnprinted(*reinterpret_cast<const JOB_INFO_1W *>(job.data()));
    }
    void drop(DWORD number) { SetJobW(m_handle, number, 0, nullptr, JOB_CONTROL_DELETE); }

private:
    /// What is printed leaves the queue, unless that is told to keep it.
    static bool isUnprinted(const JOB_INFO_1W &job) { return !(job.Status & (JOB_STATUS_PRINTED | JOB_STATUS_COMPLETE)); }

    static constexpr double pointsOfUnit = 72 / 254.0; // the system's is a tenth of a millimetre

    using Settings = std::vector<BYTE>;
    static DEVMODEW *modeOf(Settings &settings) { return reinterpret_cast<DEVMODEW *>(settings.data()); }
    /// What the user has chosen in the driver's own dialog, upright. Nothing where the driver doesn't say.
    Settings userSettings()
    {
        // Without a buffer this tells the size, which includes the driver's private data behind
        // the DEVMODEW. That is why settings are kept as bytes.
        const LONG size = DocumentPropertiesW(nullptr, m_handle, m_name.data(), nullptr, nullptr, 0);
        Settings settings(std::max(size, LONG(sizeof(DEVMODEW))));
        if (size <= 0 || DocumentPropertiesW(nullptr, m_handle, m_name.data(), modeOf(settings), nullptr, DM_OUT_BUFFER) != IDOK)
            return {};
        // Sizes are compared as width by height, so a landscape choice must not swap them.
        modeOf(settings)->dmFields |= DM_ORIENTATION;
        modeOf(settings)->dmOrientation = DMORIENT_PORTRAIT;
        return settings;
    }
    /// A size for which the driver may have no name.
    static void setSize(Settings &settings, const QSizeF &sheet)
    {
        DEVMODEW *const mode = modeOf(settings);
        // The form name is switched off, as it would still name the earlier paper. A width of
        // 595.28 points becomes 2100.
        mode->dmFields = (mode->dmFields | DM_PAPERSIZE | DM_PAPERWIDTH | DM_PAPERLENGTH) & ~DM_FORMNAME;
        mode->dmPaperSize = DMPAPER_USER;
        mode->dmPaperWidth = short(std::lround(sheet.width() / pointsOfUnit));
        mode->dmPaperLength = short(std::lround(sheet.height() / pointsOfUnit));
    }
    static bool isSame(const QSizeF &one, const QSizeF &other)
    {
        // About a millimetre, in points: it absorbs rounding to dots, yet A4 and Letter, 595 by
        // 842 and 612 by 792, stay apart.
        constexpr double rounding = 3;
        return std::abs(one.width() - other.width()) < rounding && std::abs(one.height() - other.height()) < rounding;
    }

    /// A PRINTER_INFO_2W with the texts that it points to.
    std::vector<BYTE> state()
    {
        std::vector<BYTE> state = told([this](auto... into) { return GetPrinterW(m_handle, 2, into...); });
        // Elsewhere an empty answer is acceptable; here it isn't, because `described()` reads the
        // structure without a check.
        if (state.empty())
            throw failure();
        return state;
    }
    /// Such drivers take other bytes for pages.
    bool takesXps()
    {
        // A driver that doesn't answer counts as an ordinary one.
        const std::vector<BYTE> driver = told([this](auto... into) { return GetPrinterDriverW(m_handle, nullptr, 8, into...); });
        constexpr DWORD xps = 2; // PRINTER_DRIVER_XPS, which MinGW lacks
        return !driver.empty() && reinterpret_cast<const DRIVER_INFO_8W *>(driver.data())->dwPrinterDriverAttributes & xps;
    }

    /// What comes out with these settings.
    PrinterMedia::Sheet paperOf(Settings &settings, double *dotsPerInch = nullptr)
    {
        // An information context is enough for measures, and nothing can be printed on it.
        const HDC context = CreateICW(L"WINSPOOL", m_name.data(), nullptr, modeOf(settings));
        if (!context)
            throw failure();
        // Turns dots into points: 4960 dots at 600 per inch are 595.2. The lower bound of 1 avoids
        // a division by zero.
        const auto length = [context](int what, int dots) {
            return GetDeviceCaps(context, what) * 72.0 / std::max(GetDeviceCaps(context, dots), 1);
        };
        const QSizeF size(length(PHYSICALWIDTH, LOGPIXELSX), length(PHYSICALHEIGHT, LOGPIXELSY));
        // Right and bottom are what remains: of 4960 dots, with an offset of 100 and 4760
        // printable ones, 595.2 - 12 - 571.2 leaves 12 points. Rounding may take it a little below
        // 0, so it is bounded at the end.
        const double left = length(PHYSICALOFFSETX, LOGPIXELSX), top = length(PHYSICALOFFSETY, LOGPIXELSY),
                     right = size.width() - left - length(HORZRES, LOGPIXELSX), bottom = size.height() - top - length(VERTRES, LOGPIXELSY);
        if (dotsPerInch)
            *dotsPerInch = GetDeviceCaps(context, LOGPIXELSX);
        DeleteDC(context);
        return {size, QMarginsF(left, top, std::max(right, 0.0), std::max(bottom, 0.0))};
    }

    // The call gives -1 when it fails; as 0, the result can serve as the length of a list.
    DWORD capability(WORD which) { return std::max(DeviceCapabilitiesW(m_name.data(), nullptr, which, nullptr, nullptr), 0); }
    QList<QSizeF> sizes()
    {
        std::vector<POINT> found(capability(DC_PAPERSIZE));
        if (!found.empty())
            DeviceCapabilitiesW(m_name.data(), nullptr, DC_PAPERSIZE, reinterpret_cast<wchar_t *>(found.data()), nullptr);
        QList<QSizeF> sizes;
        for (const POINT &paper : found)
            sizes.append(QSizeF(paper.x, paper.y) * pointsOfUnit);
        return sizes;
    }

    std::wstring m_name;
    HANDLE m_handle = nullptr;
};

/// The sheets of a printer, from edge to edge. It can't tell its `pageLayout()`.
class PagesDevice : public QPagedPaintDevice
{
public:
    PagesDevice(const QString &queue, const QString &job) : QPagedPaintDevice(nullptr), m_queue(queue), m_ink(job) {}

    bool setPageLayout(const QPageLayout &layout) override
    {
        // The context can't be exchanged under a running painter.
        if (paintingActive())
            return false;
        // A new layout makes a new context, so the sheets of one printout may differ in size.
        m_ink.setContext(m_queue.context(layout.fullRect(QPageLayout::Point).size()));
        return m_ink.error() == 0;
    }
    bool newPage() override { return m_ink.newPage(); }
    QPaintEngine *paintEngine() const override { return &m_ink; }
    DWORD error() const { return m_ink.error(); }

protected:
    int metric(PaintDeviceMetric which) const override
    {
        switch (which) {
        case PdmWidth: return m_ink.capability(PHYSICALWIDTH);
        case PdmHeight: return m_ink.capability(PHYSICALHEIGHT);
        case PdmDpiX:
        case PdmDpiY:
        case PdmPhysicalDpiX:
        case PdmPhysicalDpiY: return m_ink.capability(LOGPIXELSX);
        case PdmDevicePixelRatio: return 1;
        case PdmDevicePixelRatioScaled: return int(devicePixelRatioFScale());
        default: return QPagedPaintDevice::metric(which);
        }
    }

private:
    Queue m_queue;
    // Mutable because `paintEngine()` is const, while Qt wants an engine that it can change.
    mutable DriverInk m_ink;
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
        // This level gives little more than names, which Windows knows without asking the
        // printers, so a silent one doesn't hold up the list itself.
        constexpr DWORD all = PRINTER_ENUM_LOCAL | PRINTER_ENUM_CONNECTIONS, justNames = 4;
        DWORD count = 0;
        const std::vector<BYTE> names = told([&](auto... into) { return EnumPrintersW(all, nullptr, justNames, into..., &count); });
        wchar_t usual[MAX_PATH] = {};
        DWORD length = MAX_PATH;
        GetDefaultPrinterW(usual, &length);
        QList<SystemPrinter> printers;
        for (auto found = reinterpret_cast<const PRINTER_INFO_4W *>(names.data()), end = found + count; found < end; ++found) {
            const QString name = QString::fromWCharArray(found->pPrinterName);
            // Stays in the list like this when the question below fails: known by name, but not
            // available.
            SystemPrinter printer{.queue = name, .name = name, .isAvailable = false};
            try {
                constexpr int glance = 2000; // ms: a shared printer's computer may be switched off
                // Printers are asked one after the other, so five silent ones take about ten
                // seconds.
                printer = inTime(QDeadlineTimer(glance), [=] { return Queue(name).described(); });
            } catch (const std::runtime_error &error) {
                qWarning("Printer %s: %s", qUtf8Printable(name), error.what());
            }
            // Set after the answer, which replaces the whole structure.
            printer.isDefault = name == QString::fromWCharArray(usual);
            printers.append(printer);
        }
        return printers;
    }

    void printPages(const QString &queue, const QString &job, const PaintSheets &paint, const QByteArray &commands) override
    {
        // The time limit covers these questions alone; the painting runs on the caller's thread
        // without one.
        const PrinterMedia media = inTime(QDeadlineTimer(patience), [=] { return Queue(queue).media(); });
        const auto print = [&] {
            // The device lives inside this function, so it is gone before `printTwoJobs` sends the
            // commands.
            PagesDevice pages(queue, job);
            // The ink's error is passed on, as the system's last one may have changed since.
            if (!paint(pages, media))
                throw failure(pages.error());
        };
        if (commands.isEmpty())
            print();
        else // a driver would send them before the dots of their page
            printTwoJobs(queue, job, commands, print);
    }

    void printRaw(const QString &queue, const QString &job, const QByteArray &bytes) override
    {
        // One deadline serves both the wait and the thread: when the caller has given up, a thread
        // that is still writing finds it expired and aborts the job.
        const QDeadlineTimer until(patience);
        inTime(until, [=] { Queue(queue).send(job, bytes, until); });
    }

    void printRawNow(const QString &queue, const QString &job, const QByteArray &bytes, const QDeadlineTimer &until) override
    {
        if (until.hasExpired())
            throw silence();
        // The caller leaves at the same deadline, but this thread goes on with its own copies and
        // can still delete the job.
        inTime(until, [=] {
            Queue printer(queue);
            const DWORD number = printer.send(job, bytes, until);
            // The job is looked at before the clock, so one that has just been printed isn't
            // dropped.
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
        // Throws when the queue can't be opened or stays silent, but a job list that can't be read
        // counts as 0.
        return inTime(QDeadlineTimer(patience), [=] { return Queue(queue).waitingJobs(); });
    }
};

#include "printersplugin_windows.moc"
