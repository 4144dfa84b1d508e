#include "platform/printersplugin.h"
#include <QElapsedTimer>
#include <QObject>
#include <QPdfWriter>
#include <QTemporaryFile>
#include <QThread>
#include <cups/cups.h>
#include <cups/pwg.h>
#include <memory>
#include <stdexcept>

// Sizes are hundredths of a millimetre here, as the server's are.
constexpr double pointsOfUnit = 72 / 2540.0;

/// What the server knows of a printer; null when there is none of the name.
static std::unique_ptr<cups_dest_t, void (*)(cups_dest_t *)> destination(const QString &queue)
{
    return {cupsGetNamedDest(CUPS_HTTP_DEFAULT, queue.toUtf8().constData(), nullptr),
            [](cups_dest_t *printer) { cupsFreeDests(1, printer); }};
}

static bool isServerRunning()
{
    http_t *const connection = httpConnect2(cupsServer(), ippPort(), nullptr, AF_UNSPEC, cupsEncryption(), 1, 5000, nullptr);
    httpClose(connection);
    return connection;
}

/// Says what the user can do. The server's words are for the log: it says "No such file or directory" of a printer.
static std::runtime_error failure(const QString &queue)
{
    qWarning("Print server: %s", cupsLastErrorString());
    const ipp_status_t status = cupsLastError();
    if (!isServerRunning())
        return std::runtime_error("print service is gone");
    if (!destination(queue))
        return std::runtime_error("printer is gone");
    switch (status) {
    case IPP_STATUS_ERROR_FORBIDDEN:
    case IPP_STATUS_ERROR_NOT_AUTHENTICATED:
    case IPP_STATUS_ERROR_NOT_AUTHORIZED: return std::runtime_error("printer lets nobody in");
    case IPP_STATUS_ERROR_NOT_ACCEPTING_JOBS: return std::runtime_error("printer takes no jobs");
    default: return std::runtime_error("printer refused the job");
    }
}

static std::runtime_error failure(const QFile &file)
{
    qWarning("File for the printer: %s", qPrintable(file.errorString()));
    return std::runtime_error("no room to print");
}

/// What a page is printed on, and what the printer doesn't reach there.
struct Medium
{
    QByteArray name; ///< none: the printer's usual one
    QMarginsF edges; ///< of the page, which lies in the middle
    bool isHighEnough = true;
};

/// What the server knows of a printer's paper.
class Media
{
public:
    explicit Media(const QString &queue)
    {
        const auto found = destination(queue);
        cups_dest_t *const printer = found.get();
        if (cups_dinfo_t *const info = printer ? cupsCopyDestInfo(CUPS_HTTP_DEFAULT, printer) : nullptr) {
            for (int i = 0, count = cupsGetDestMediaCount(CUPS_HTTP_DEFAULT, printer, info, 0); i < count; ++i)
                if (cups_size_t size; cupsGetDestMediaByIndex(CUPS_HTTP_DEFAULT, printer, info, i, 0, &size))
                    m_sizes.append(size);
            ipp_attribute_t *const names = cupsFindDestSupported(CUPS_HTTP_DEFAULT, printer, info, "media");
            for (int i = 0, count = names ? ippGetCount(names) : 0; i < count; ++i)
                if (const char *name = ippGetString(names, i, nullptr); QByteArrayView(name).startsWith("custom_max_"))
                    if (const pwg_media_t *largest = pwgMediaForPWG(name))
                        m_largest = {double(largest->width), double(largest->length)};
            cupsFreeDestInfo(info);
        }
    }

    Medium mediumFor(const QSizeF &page, bool isRoll) const
    {
        constexpr double aboutAsWide = 600, same = 100;
        const cups_size_t *roll = nullptr;
        const auto unfitness = [&](const cups_size_t &size) {
            return std::tuple(std::abs(size.width - page.width()), size.length < page.height(), std::abs(size.length - page.height()));
        };
        for (const cups_size_t &size : m_sizes) {
            const bool isAsWide = std::abs(size.width - page.width()) <= (isRoll ? aboutAsWide : same);
            if (isAsWide && !isRoll && std::abs(size.length - page.height()) <= same)
                return {size.media, edgesOf(page, size.width, size)};
            if (isAsWide && isRoll && (!roll || unfitness(size) < unfitness(*roll)))
                roll = &size;
        }
        if (!m_largest.isEmpty()) { // any size will do, but a roll is as wide as it is
            const double width = std::min(roll ? roll->width : page.width(), m_largest.width());
            return {"Custom." + QByteArray::number(width / 100) + 'x' + QByteArray::number((page.height() + (isRoll ? reserve : 0)) / 100) +
                        "mm",
                    edgesOf(page, width, roll ? *roll : m_sizes.value(0))};
        }
        return roll ? Medium{roll->media, edgesOf(page, roll->width, *roll), roll->length >= page.height()} : Medium();
    }

private:
    static constexpr double reserve = 50; // drivers cut off parts of a point

    static QMarginsF edgesOf(const QSizeF &page, double width, const cups_size_t &size)
    {
        const auto edge = [beside = (page.width() - width) / 2](int unreached) {
            return unreached + beside > 0 ? unreached + beside + reserve : 0;
        };
        return QMarginsF(edge(size.left), size.top, edge(size.right), size.bottom);
    }

    QList<cups_size_t> m_sizes;
    QSizeF m_largest; ///< that a page may have which is none of the sizes
};

struct JobFile
{
    QTemporaryFile file;
};

/// Prints by files of its format. All pages of a job lie on the same paper, so those of another size are another job.
class PagesDevice : private JobFile, public QPdfWriter
{
public:
    using Send = std::function<void(const QFile &pages, const QSizeF &size)>;
    PagesDevice(const QString &title, const Send &send) : QPdfWriter(&file), m_send(send)
    {
        if (!file.open())
            throw failure(file);
        setTitle(title);
    }

    bool setPageLayout(const QPageLayout &layout) override
    {
        if (paintingActive())
            return false;
        finish();
        return QPdfWriter::setPageLayout(layout);
    }

    /// Sends what was painted.
    void finish()
    {
        if (file.size() == 0)
            return;
        if (!file.flush())
            throw failure(file);
        m_send(file, pageLayout().fullRect(QPageLayout::Point).size());
        file.resize(0);
        file.seek(0);
    }

private:
    const Send m_send;
};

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

    void printPages(const QString &queue, const QString &job, const QSizeF &page, const PaintPages &paint) override
    {
        const Media media(queue);
        const bool isRoll = std::isinf(page.height());
        const QMarginsF edges = media.mediumFor(page / pointsOfUnit, isRoll).edges * pointsOfUnit;
        PagesDevice device(job, [&](const QFile &pages, const QSizeF &size) {
            const Medium medium = media.mediumFor(size / pointsOfUnit, isRoll);
            Options options{{"print-scaling", medium.isHighEnough ? "none" : "fit"}, {"position", "top"}};
            if (!medium.name.isEmpty())
                options.append({"media", medium.name});
            send(queue, job, pages, options);
        });
        // One that claims to reach every edge doesn't know.
        if (!paint(device, edges.isNull() ? std::nullopt : std::optional(edges)))
            throw std::runtime_error("no room to print");
        device.finish();
    }

    void printRaw(const QString &queue, const QString &job, const QByteArray &bytes) override { sendRaw(queue, job, bytes); }

    void printRawNow(const QString &queue, const QString &job, const QByteArray &bytes) override
    {
        const int number = sendRaw(queue, job, bytes);
        QElapsedTimer time;
        time.start();
        while (isWaiting(queue, number)) {
            if (time.hasExpired(patience)) {
                cupsCancelJob(queue.toUtf8().constData(), number);
                throw std::runtime_error("printer doesn't answer");
            }
            QThread::msleep(100);
        }
    }

private:
    using Options = QList<std::pair<const char *, QByteArray>>;

    static int sendRaw(const QString &queue, const QString &job, const QByteArray &bytes)
    {
        QTemporaryFile file;
        if (!file.open() || file.write(bytes) != bytes.size() || !file.flush())
            throw failure(file);
        return send(queue, job, file, {{"document-format", CUPS_FORMAT_RAW}});
    }

    /// The job's number.
    static int send(const QString &queue, const QString &job, const QFile &file, const Options &wanted)
    {
        cups_option_t *options = nullptr;
        int count = 0;
        for (const auto &[name, value] : wanted)
            count = cupsAddOption(name, value.constData(), count, &options);
        const int number = cupsPrintFile(queue.toUtf8().constData(), QFile::encodeName(file.fileName()).constData(),
                                         job.toUtf8().constData(), count, options);
        cupsFreeOptions(count, options);
        if (number == 0)
            throw failure(queue);
        return number;
    }

    /// Network printers may leave the connection open when they have everything: that is no waiting.
    static bool isWaiting(const QString &queue, int number)
    {
        const auto printer = destination(queue);
        const char *const reasons = printer ? cupsGetOption("printer-state-reasons", printer->num_options, printer->options) : nullptr;
        const bool isSent = QByteArrayView(reasons).contains("cups-waiting-for-job-completed");
        cups_job_t *jobs = nullptr;
        const int count = cupsGetJobs(&jobs, queue.toUtf8().constData(), 0, CUPS_WHICHJOBS_ACTIVE);
        const bool isThere = std::any_of(jobs, jobs + std::max(count, 0), [&](const cups_job_t &job) {
            return job.id == number && !(isSent && job.state == IPP_JSTATE_PROCESSING);
        });
        cupsFreeJobs(count, jobs);
        return isThere;
    }
};

#include "printersplugin_linux.moc"
