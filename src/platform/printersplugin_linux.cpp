#include "platform/printersplugin.h"
#include <QBuffer>
#include <QHash>
#include <QObject>
#include <QPdfWriter>
#include <QRegularExpression>
#include <QThread>
#include <cstring>
#include <cups/cups.h>
#include <cups/pwg.h>
#include <memory>
#include <stdexcept>

using Options = QList<std::pair<const char *, QByteArray>>;

/// A connection to the print server. One that hangs takes everything and answers nothing, so each answer has its time. The library's
/// own functions for jobs and printers would open other connections, which wait for ever.
class Server
{
public:
    explicit Server(const QDeadlineTimer &until = QDeadlineTimer(patience))
    {
        const int time = std::max(int(until.remainingTime()), 1);
        m_connection = httpConnect2(cupsServer(), ippPort(), nullptr, AF_UNSPEC, cupsEncryption(), 1, time, nullptr);
        if (!m_connection)
            throw std::runtime_error("print service is gone");
        httpSetTimeout(m_connection, time / 1000.0, nullptr, nullptr);
    }
    Server(const Server &) = delete;
    ~Server() { httpClose(m_connection); }
    operator http_t *() const { return m_connection; }

    using Answer = std::unique_ptr<ipp_t, void (*)(ipp_t *)>;
    /// Null where there is none. The question may be about a job.
    Answer ask(ipp_op_t question, const QString &queue, const Options &options = {}, int job = 0) const
    {
        char printer[HTTP_MAX_URI];
        httpAssembleURIf(HTTP_URI_CODING_ALL, printer, sizeof printer, "ipp", nullptr, "localhost", 0, "/printers/%s",
                         queue.toUtf8().constData());
        ipp_t *const request = ippNewRequest(question);
        ippAddString(request, IPP_TAG_OPERATION, IPP_TAG_URI, "printer-uri", nullptr, printer);
        if (job != 0)
            ippAddInteger(request, IPP_TAG_OPERATION, IPP_TAG_INTEGER, "job-id", job);
        ippAddString(request, IPP_TAG_OPERATION, IPP_TAG_NAME, "requesting-user-name", nullptr, cupsUser());
        cups_option_t *encoded = nullptr;
        int count = 0;
        for (const auto &[name, value] : options)
            count = cupsAddOption(name, value, count, &encoded);
        cupsEncodeOptions2(request, count, encoded, IPP_TAG_OPERATION);
        cupsEncodeOptions2(request, count, encoded, IPP_TAG_JOB);
        cupsFreeOptions(count, encoded);
        const char *const path = std::strchr(printer + std::strlen("ipp://"), '/'); // to which the server's rules belong
        return {cupsDoRequest(m_connection, request, path), ippDelete};
    }

    /// Whether no answer came, nor a refusal of the connection. The library's own state is that of the question before then.
    bool isSilent(const Answer &answer) const { return !answer && httpGetStatus(m_connection) < HTTP_STATUS_BAD_REQUEST; }

private:
    static constexpr int patience = 10'000; ///< in ms
    http_t *m_connection;
};

/// Says what the user can do. The server's words are for the log: it says "No such file or directory" of a printer.
static std::runtime_error failure(const QString &queue)
{
    qWarning("Print server: %s", cupsLastErrorString());
    const ipp_status_t status = cupsLastError();
    const Server::Answer printer = Server(QDeadlineTimer(3000)).ask(IPP_OP_GET_PRINTER_ATTRIBUTES, queue);
    if (!printer)
        return std::runtime_error("print service is gone");
    if (ippGetStatusCode(printer.get()) == IPP_STATUS_ERROR_NOT_FOUND)
        return std::runtime_error("printer is gone");
    switch (status) {
    case IPP_STATUS_ERROR_FORBIDDEN:
    case IPP_STATUS_ERROR_NOT_AUTHENTICATED:
    case IPP_STATUS_ERROR_NOT_AUTHORIZED: return std::runtime_error("printer lets nobody in");
    case IPP_STATUS_ERROR_NOT_ACCEPTING_JOBS: return std::runtime_error("printer takes no jobs");
    case IPP_STATUS_ERROR_INTERNAL: return std::runtime_error("print service is gone"); // it didn't answer, and does so again
    default: return std::runtime_error("printer refused the job");
    }
}

/// Printers that are told of the format take each document for itself, and no commands. The others read one stream.
static bool readsStream(ipp_t *printer)
{
    static const QRegularExpression toldOfFormats(QStringLiteral("^(ipp|http|implicitclass)|\\._ipp"));
    ipp_attribute_t *const device = ippFindAttribute(printer, "device-uri", IPP_TAG_URI);
    ipp_attribute_t *const takesSeveral = ippFindAttribute(printer, "multiple-document-jobs-supported", IPP_TAG_BOOLEAN);
    return device && !toldOfFormats.match(QString::fromUtf8(ippGetString(device, 0, nullptr))).hasMatch() && takesSeveral &&
           ippGetBoolean(takesSeveral, 0);
}

/// What the server knows of a printer and its paper.
class Media : public PrinterMedia
{
public:
    Media(const Server &server, const QString &queue)
    {
        const Server::Answer answer = server.ask(IPP_OP_GET_PRINTER_ATTRIBUTES, queue);
        if (!answer || ippGetStatusCode(answer.get()) > IPP_STATUS_OK_CONFLICTING)
            throw failure(queue);
        takesCommands = readsStream(answer.get());
        cups_dest_t *const printer = cupsGetNamedDest(server, queue.toUtf8(), nullptr);
        cups_dinfo_t *const info = printer ? cupsCopyDestInfo(server, printer) : nullptr;
        if (!info) {
            cupsFreeDests(1, printer);
            throw failure(queue);
        }
        for (int i = 0, count = cupsGetDestMediaCount(server, printer, info, 0); i < count; ++i)
            if (cups_size_t size; cupsGetDestMediaByIndex(server, printer, info, i, 0, &size))
                add(size, sheets.size());
        if (ipp_attribute_t *const usual = cupsFindDestDefault(server, printer, info, "media"))
            if (cups_size_t size; cupsGetDestMediaByName(server, printer, info, ippGetString(usual, 0, nullptr), 0, &size))
                add(size, 0);
        ipp_attribute_t *const names = cupsFindDestSupported(server, printer, info, "media");
        for (int i = 0, count = names ? ippGetCount(names) : 0; i < count; ++i) {
            const char *const name = ippGetString(names, i, nullptr);
            for (const auto &[prefix, bound] : {std::pair("custom_min_", &smallest), std::pair("custom_max_", &largest)})
                if (const pwg_media_t *size = QByteArrayView(name).startsWith(prefix) ? pwgMediaForPWG(name) : nullptr)
                    *bound = QSizeF(size->width, size->length) * pointsOfUnit;
        }
        if (ipp_attribute_t *const usual = cupsFindDestDefault(server, printer, info, "printer-resolution")) {
            int down = 0;
            ipp_res_t unit = IPP_RES_PER_INCH;
            const int across = ippGetResolution(usual, 0, &down, &unit);
            dotsPerInch = unit == IPP_RES_PER_CM ? across * 2.54 : across;
        }
        cupsFreeDestInfo(info);
        cupsFreeDests(1, printer);
    }

    bool takesCommands = false; ///< in the job of their pages

    /// None: the printer's usual one.
    QByteArray nameOf(const QSizeF &sheet) const
    {
        constexpr double rounding = 1;
        for (qsizetype i = 0; i < sheets.size(); ++i)
            if (const QSizeF off = sheets[i].size - sheet; std::abs(off.width()) <= rounding && std::abs(off.height()) <= rounding)
                return m_names[i];
        if (largest.isEmpty())
            return {};
        constexpr double reserve = 0.5; // the server cuts off parts of a point, and turns a page that is too wide
        const QSizeF size = (sheet + QSizeF(reserve, reserve)).boundedTo(largest);
        return "Custom." + QByteArray::number(size.width()) + 'x' + QByteArray::number(size.height());
    }

private:
    static constexpr double pointsOfUnit = 72 / 2540.0; // the server's is a hundredth of a millimetre

    void add(const cups_size_t &size, qsizetype place)
    {
        sheets.insert(place, {QSizeF(size.width, size.length) * pointsOfUnit,
                              QMarginsF(size.left, size.top, size.right, size.bottom) * pointsOfUnit});
        m_names.insert(place, size.media);
    }

    QList<QByteArray> m_names; ///< of the sheets
};

struct PagesBuffer
{
    QBuffer pages;
};

/// Prints by files of its format. All pages of a job lie on the same paper, so those of another size are another job.
class PagesDevice : private PagesBuffer, public QPdfWriter
{
public:
    using Send = std::function<void(const QByteArray &pages, const QSizeF &sheet, const QByteArray &commands)>;
    PagesDevice(const QString &title, const Send &send) : QPdfWriter(&pages), m_send(send)
    {
        pages.open(QIODevice::WriteOnly);
        setTitle(title);
    }

    bool setPageLayout(const QPageLayout &layout) override
    {
        if (paintingActive())
            return false;
        finish();
        return QPdfWriter::setPageLayout(layout);
    }

    /// Sends what was painted, and commands behind it.
    void finish(const QByteArray &commands = {})
    {
        if (pages.size() == 0)
            return;
        m_send(pages.data(), pageLayout().fullRect(QPageLayout::Point).size(), commands);
        pages.buffer().clear();
        pages.seek(0);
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
        int count = 0;
        try {
            count = cupsGetDests2(Server(), &found);
        } catch (const std::runtime_error &error) { // a shop without printers prints to files
            qWarning("Printers: %s", error.what());
        }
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

    void printPages(const QString &queue, const QString &job, const PaintSheets &paint, const QByteArray &commands) override
    {
        const Media media(Server(), queue);
        PagesDevice device(job, [&](const QByteArray &pages, const QSizeF &sheet, const QByteArray &commands) {
            Options options{{"print-scaling", "none"}, {"position", "top-left"}, {"pdfAutoRotate", "no"}};
            if (const QByteArray name = media.nameOf(sheet); !name.isEmpty())
                options.append({"media", name});
            QList<Content> contents{{pages, CUPS_FORMAT_PDF}};
            if (!commands.isEmpty())
                contents.append({commands, CUPS_FORMAT_RAW});
            send(Server(), queue, job, contents, options);
        });
        try {
            if (!paint(device, media))
                throw std::runtime_error("no room to print");
        } catch (const Unanswered &part) { // the rest isn't sent
            throw std::runtime_error(part.what());
        }
        if (commands.isEmpty() || media.takesCommands)
            device.finish(commands);
        else
            printTwoJobs(queue, job, commands, [&] { device.finish(); });
    }

    void printRaw(const QString &queue, const QString &job, const QByteArray &bytes) override
    {
        send(Server(), queue, job, {{bytes, CUPS_FORMAT_RAW}});
    }

    void printRawNow(const QString &queue, const QString &job, const QByteArray &bytes, const QDeadlineTimer &until) override
    {
        const std::runtime_error silence("printer doesn't answer");
        if (until.hasExpired())
            throw silence;
        const Server server(until);
        const int number = create(server, queue, job);
        try {
            fill(server, queue, number, {{bytes, CUPS_FORMAT_RAW}});
            while (isWaiting(server, queue, number)) {
                if (until.hasExpired())
                    throw silence;
                QThread::msleep(100);
            }
        } catch (const std::runtime_error &) {
            cupsCancelJob2(server, queue.toUtf8().constData(), number, 0); // a server that hangs reads this, too, when it goes on
            throw;
        }
    }

    int waitingJobs(const QString &queue) override
    {
        const QHash<int, ipp_jstate_t> jobs = jobsOf(Server(), queue);
        return int(jobs.size() - std::count(jobs.begin(), jobs.end(), IPP_JSTATE_STOPPED)); // by a fault in themselves, and for good
    }

private:
    struct Content
    {
        QByteArray bytes;
        const char *format;
    };
    static void send(const Server &server, const QString &queue, const QString &job, const QList<Content> &contents,
                     const Options &options = {})
    {
        const int number = create(server, queue, job, options);
        try {
            fill(server, queue, number, contents);
        } catch (const Unanswered &) {
            throw;
        } catch (const std::runtime_error &) {
            cupsCancelJob2(server, queue.toUtf8().constData(), number, 0);
            throw;
        }
    }

    /// The job's number. The server has no document before it has answered, so it prints nothing of which nobody knows.
    static int create(const Server &server, const QString &queue, const QString &job, Options options = {})
    {
        const QByteArray title = job.toUtf8();
        options.append({"job-name", title});
        const Server::Answer answer = server.ask(IPP_OP_CREATE_JOB, queue, options);
        ipp_attribute_t *const number = ippFindAttribute(answer.get(), "job-id", IPP_TAG_INTEGER);
        if (!number)
            throw failure(queue);
        return ippGetInteger(number, 0);
    }

    static void fill(const Server &server, const QString &queue, int job, const QList<Content> &contents)
    {
        const QByteArray name = queue.toUtf8();
        for (qsizetype i = 0; i < contents.size(); ++i) {
            const auto &[bytes, format] = contents[i];
            const bool isSent = cupsStartDocument(server, name, job, nullptr, format, i == contents.size() - 1) == HTTP_STATUS_CONTINUE &&
                                cupsWriteRequestData(server, bytes, bytes.size()) == HTTP_STATUS_CONTINUE;
            const Server::Answer answer{isSent ? cupsGetResponse(server, "/printers/" + name) : nullptr, ippDelete};
            if (server.isSilent(answer))
                throw Unanswered([=] { return isTaken(queue, job); });
            if (!answer || ippGetStatusCode(answer.get()) > IPP_STATUS_OK_CONFLICTING)
                throw failure(queue);
        }
    }

    /// Whether the server has all of a job. If not, it is taken back.
    static bool isTaken(const QString &queue, int job)
    {
        const Server server;
        const auto readState = [&] {
            const Server::Answer answer = server.ask(IPP_OP_GET_JOB_ATTRIBUTES, queue, {}, job);
            if (server.isSilent(answer))
                throw std::runtime_error("print service is gone");
            ipp_attribute_t *const state = ippFindAttribute(answer.get(), "job-state", IPP_TAG_ENUM);
            return state ? ippGetInteger(state, 0) : int(IPP_JSTATE_ABORTED);
        };
        if (readState() == IPP_JSTATE_HELD) // until its last document comes
            cupsCancelJob2(server, queue.toUtf8().constData(), job, 0);
        const int state = readState();
        return state != IPP_JSTATE_HELD && state != IPP_JSTATE_CANCELED && state != IPP_JSTATE_ABORTED;
    }

    /// With the state of each.
    static QHash<int, ipp_jstate_t> jobsOf(const Server &server, const QString &queue)
    {
        cups_job_t *found = nullptr;
        const int count = cupsGetJobs2(server, &found, queue.toUtf8(), 0, CUPS_WHICHJOBS_ACTIVE);
        if (count < 0)
            throw failure(queue);
        QHash<int, ipp_jstate_t> jobs;
        for (int i = 0; i < count; ++i)
            jobs.insert(found[i].id, found[i].state);
        cupsFreeJobs(count, found);
        return jobs;
    }

    /// Network printers may leave the connection open when they have everything: that is no waiting.
    static bool isWaiting(const Server &server, const QString &queue, int number)
    {
        const Server::Answer printer = server.ask(IPP_OP_GET_PRINTER_ATTRIBUTES, queue);
        ipp_attribute_t *const reasons = ippFindAttribute(printer.get(), "printer-state-reasons", IPP_TAG_KEYWORD);
        const bool isSent = reasons && ippContainsString(reasons, "cups-waiting-for-job-completed");
        const QHash<int, ipp_jstate_t> jobs = jobsOf(server, queue);
        return jobs.contains(number) && !(isSent && jobs[number] == IPP_JSTATE_PROCESSING);
    }
};

#include "printersplugin_linux.moc"
