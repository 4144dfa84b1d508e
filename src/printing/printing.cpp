#include "printing/printing.h"
#include "base/files.h"
#include "base/soundcues.h"
#include "base/translator.h"
#include "data/recordsql.h"
#include "platform/printers.h"
#include "printing/kitchen.h"
#include "printing/receiptcommands.h"
#include "session/session.h"
#include "ui/messages.h"
#include <QBuffer>
#include <QCoroFuture>
#include <QPagedPaintDevice>
#include <QPointer>

Printing::Printing(Session &session) : QObject(&session), m_session(session) {}

Printing &Printing::of(Session &session)
{
    const auto made = session.findChild<Printing *>({}, Qt::FindDirectChildrenOnly);
    return made ? *made : *new Printing(session);
}

static QString nameOf(const std::optional<User> &user)
{
    return user ? QStringLiteral("%1 %2").arg(user->firstName, user->lastName).trimmed() : qtTrId("Unknown User");
}

static std::optional<Company> readCompany(DatabaseService &db)
{
    const QList<Company> companies = readRecords<Company>(db);
    return companies.isEmpty() ? std::nullopt : std::optional(companies.first());
}

PaperFrame Printing::bareFrame(const PrintStation &station) const
{
    return {{}, m_session.settings(), station, nameOf(m_session.user()), Translator::instance().locale()};
}

QFuture<PaperFrame> Printing::frame(const PrintStation &station) const
{
    return m_session.worker().readOnDatabaseWorker([frame = bareFrame(station)](DatabaseService &db) {
        PaperFrame whole = frame;
        whole.company = readCompany(db);
        return whole;
    });
}

QFuture<Printing::Paper> Printing::paperOf(const Document &document, const PrintStation &station) const
{
    return m_session.worker().readOnDatabaseWorker([document, frame = bareFrame(station)](DatabaseService &db) {
        Paper paper{document, readDocumentFacts(db, document), frame};
        paper.frame.company = readCompany(db);
        return paper;
    });
}

QFuture<std::optional<PrintStation>> Printing::defaultStation() const
{
    return m_session.worker().readOnDatabaseWorker([id = m_session.settings().defaultPrintStation](DatabaseService &db) {
        return id.isEmpty() ? std::nullopt : readById<PrintStation>(db, id);
    });
}

QFuture<QList<Printer>> Printing::printers()
{
    return m_thread.run([] {
        QList<Printer> printers;
        for (const SystemPrinter &found : systemPrinters())
            printers.append({found.queue, found.name, found.model, found.location, found.comment, found.isDefault, found.isAvailable});
        return printers;
    });
}

/// Says by a message why some work has failed. The key's text may have a place for the reason.
static QCoro::Task<bool> told(QCoro::Task<> work, const char *failureKey)
{
    QString problem;
    try {
        co_await work;
        co_return true;
    } catch (const std::exception &error) {
        reportError(error);
        problem = messageOf(error);
    }
    Messages::instance()->showErrorToast(Translator::filled(qtTrId(failureKey), {{QStringLiteral("error"), problem}}), problem);
    co_return false;
}

static QCoro::Task<> finished(QFuture<void> work) { co_await work; }

static constexpr char printingFailed[] = QT_TRID_NOOP("Printing failed: {error}");

QFuture<void> Printing::send(std::function<paper::Printout()> make, const Maybe<Printer> &printer, int copies, const QByteArray &tail)
{
    return m_thread.run([=] {
        if (!printer)
            throw Failure(QStringLiteral("Invalid printer"));
        const paper::Printout printout = make();
        for (int copy = 0; copy < copies; ++copy) {
            printPages(printer->url, printout.title, [&](QPagedPaintDevice &device) { return paper::print(printout, device); });
            if (!tail.isEmpty())
                printRaw(printer->url, printout.title, tail);
        }
    });
}

QCoro::Task<bool> Printing::print(std::function<paper::Printout()> make, Printer printer, int copies)
{
    return told(finished(send(make, printer, copies, {})), printingFailed);
}

QCoro::Task<bool> Printing::savePdf(std::function<paper::Printout()> make, QString file)
{
    return told(finished(m_thread.run([make, file] {
        QBuffer pdf;
        pdf.open(QIODevice::WriteOnly);
        paper::writePdf(make(), pdf);
        replaceFile(file, pdf.data());
    })), printingFailed);
}

QCoro::Task<> Printing::doPrintDocument(Document document, PrintStation station)
{
    const QPointer self = this;
    const QFuture<Paper> reading = paperOf(document, station);
    const Paper paper = co_await reading;
    if (!self)
        co_return;
    const QFuture<void> sending = send([paper] { return paper.printout(); }, station.printer, station.copies, paper.frame.isRoll() ? cutAfterDocument() : QByteArray());
    co_await sending;
}
QCoro::Task<bool> Printing::printDocument(Document document, PrintStation station) { return told(doPrintDocument(document, station), printingFailed); }

QCoro::Task<bool> Printing::printKitchenTickets(Document sale, std::optional<Document> known)
{
    const Document order = known ? kitchenChanges(*known, sale) : sale;
    if (order.lines.isEmpty())
        co_return true;
    const QPointer self = this;
    const QFuture<std::optional<PrintStation>> finding = defaultStation();
    const std::optional<PrintStation> shopStation = co_await finding;
    bool isDone = true;
    for (const KitchenOrder &ticket : kitchenOrders(order, shopStation)) {
        if (!self)
            co_return false;
        const PaperFrame frame = bareFrame(ticket.station);
        const bool isCut = ticket.station.supportedTemplates.contains(PrintTemplate::KitchenTicket);
        const QFuture<void> sending = send([sale = ticket.sale, frame] { return kitchenTicket(sale, frame); }, ticket.station.printer, 1, isCut ? cutAfterKitchenTicket() : QByteArray());
        const bool isSent = co_await told(finished(sending), printingFailed);
        isDone = isDone && isSent;
    }
    co_return isDone;
}

QCoro::Task<> Printing::doPrintTestPage(PrintStation station)
{
    const QPointer self = this;
    const QFuture<PaperFrame> reading = frame(station);
    const PaperFrame frame = co_await reading;
    if (!self)
        co_return;
    const QFuture<void> sending = send([frame] { return testPage(frame); }, station.printer, 1, frame.isRoll() ? cutAfterDocument() : QByteArray());
    co_await sending;
    Messages::instance()->showSuccessToast(qtTrId("The print command was sent"), Messages::Footer());
}
QCoro::Task<bool> Printing::printTestPage(PrintStation station) { return told(doPrintTestPage(station), "Failed to print test"); }

QCoro::Task<bool> Printing::openCashDrawer()
{
    const Settings &settings = m_session.settings();
    if (!settings.defaultPrinter || settings.cashDrawerCommand.isEmpty())
        co_return true;
    const QCoro::Task<bool> opening = openCashDrawer(*settings.defaultPrinter, settings.cashDrawerCommand);
    co_return co_await opening;
}

QCoro::Task<bool> Printing::openCashDrawer(Printer printer, QString command)
{
    SoundCues::instance().play(SoundCues::Notify);
    return told(finished(m_thread.run([printer, command] {
        const std::optional<QByteArray> bytes = commandBytes(command);
        if (!bytes)
            throw Failure(QStringLiteral("Invalid command"));
        printRaw(printer.url, QStringLiteral("cash drawer"), *bytes);
    })), "Failed to open cash drawer: {error}");
}
