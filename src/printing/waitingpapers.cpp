#include "printing/waitingpapers.h"
#include "base/flow.h"
#include "base/translator.h"
#include "platform/printers.h"
#include "ui/messages.h"
#include <QCoroTimer>
#include <QDeadlineTimer>
#include <QPagedPaintDevice>

/// Lays a paper out for the printer that gets it.
static void putInto(const PrinterPaper &printer, paper::Paper &paper)
{
    if (paper.isRoll())
        paper.size.setWidth(printer.width);
    if (printer.edges && !paper.edges.isNull()) // labels are laid out as somebody measured them
        paper.edges = *printer.edges;
    if (constexpr double coarsest = 100; printer.dotsPerInch > coarsest) // drivers say nonsense, too
        paper.dotsPerInch = printer.dotsPerInch;
    paper.firstDot = printer.firstDot;
    paper.sheetFor = printer.sheetFor;
}

bool sendCopy(const PrintJob &job, int room)
{
    if (room <= 0)
        return false;
    paper::Printout printout = job.make();
    const QSizeF size = printout.paper.size;
    const auto paint = [&](QPagedPaintDevice &device, const PrinterPaper &paper) {
        putInto(paper, printout.paper);
        return paper::print(printout, device);
    };
    printPages(job.printer.url, printout.title, size, paint, job.commands);
    return true;
}

/// Comes right by itself: a print service starts again, the computer of a shared printer wakes up.
static bool isPassing(const std::exception &problem)
{
    const QByteArrayView key = problem.what();
    return key == "print service is gone" || key == "printer doesn't answer";
}

WaitingPapers::~WaitingPapers()
{
    if (const QString lost = summary(); !lost.isEmpty())
        qWarning("Papers that were not printed: %s", qUtf8Printable(lost));
}

QFuture<void> WaitingPapers::add(const PrintJob &job, bool isLong)
{
    if (job.copies <= 0)
        return QtFuture::makeReadyFuture();
    Line &line = m_lines[{job.printer.url, isLong}];
    Waiting &paper = line.papers.emplace_back(Waiting{job, {}});
    paper.done.start();
    const QFuture<void> done = paper.done.future();
    if (line.papers.size() == 1)
        launch(workOff(line));
    return done;
}

QCoro::Task<> WaitingPapers::workOff(Line &line)
{
    using namespace std::chrono_literals;
    constexpr std::chrono::seconds patience = 15s;
    QDeadlineTimer stopped(patience);
    bool hasWaited = false;
    while (!line.papers.empty()) {
        Waiting &paper = line.papers.front();
        bool isSent = false;
        QString silence; // why nobody knows whether there is room
        std::exception_ptr problem;
        try {
            std::tie(isSent, silence) = co_await whileAlive(this, line.thread.run([job = paper.job, hasWaited] {
                int room = 0;
                try {
                    if (job.isTaken && job.isTaken())
                        return std::pair(true, QString());
                    room = fullQueue - waitingJobs(job.printer.url);
                } catch (const std::exception &problem) {
                    if (!hasWaited) // else somebody may be setting the printer up anew
                        throw;
                    return std::pair(false, messageOf(problem));
                }
                return std::pair(sendCopy(job, room), QString());
            }));
        } catch (const GivenUp &) { // this has gone
            throw;
        } catch (const Unanswered &copy) {
            paper.job.isTaken = copy.isTaken;
            silence = messageOf(copy);
        } catch (const std::exception &error) {
            if (isPassing(error))
                silence = messageOf(error);
            else
                problem = std::current_exception();
        }
        if (!isSent && !problem) {
            const bool isNews = !hasWaited && !silence.isEmpty();
            hasWaited = true;
            if (isNews || stopped.hasExpired()) {
                stopped = QDeadlineTimer(silence.isEmpty() ? 1h : 5min); // a printer that is off can be seen
                const QString text =
                    Translator::filled(qtTrId("printer has stopped: {printer}"), {{QStringLiteral("printer"), line.summary()}});
                Messages::instance()->showErrorToast(silence.isEmpty() ? text : text + u'\n' + silence);
            }
            co_await whileAlive(this, QCoro::sleepFor(1s));
            continue;
        }
        stopped = QDeadlineTimer(patience);
        paper.job.isTaken = {};
        --paper.job.copies;
        if (problem)
            paper.done.setException(problem);
        if (problem || paper.job.copies == 0) {
            paper.done.finish();
            line.papers.pop_front();
        }
    }
}

QString WaitingPapers::Line::summary() const
{
    int copies = 0;
    for (const Waiting &paper : papers)
        copies += paper.job.copies;
    return QStringLiteral("\u2068%1\u2069 (%2)").arg(papers.front().job.printer.name).arg(copies);
}

QString WaitingPapers::summary() const
{
    QStringList printers;
    for (const auto &[of, line] : m_lines)
        if (!line.papers.empty())
            printers.append(line.summary());
    return printers.join(qtTrId(", "));
}
