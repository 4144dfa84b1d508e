#include "printing/printing.h"
#include "base/dateformat.h"
#include "base/files.h"
#include "base/soundcues.h"
#include "base/translator.h"
#include "data/readrecords.h"
#include "platform/folders.h"
#include "platform/printers.h"
#include "printing/paperpreview.h"
#include "printing/receiptcommands.h"
#include "ui/forms.h"
#include "ui/messages.h"
#include <QBuffer>
#include <QCoroFuture>
#include <QDesktopServices>
#include <QDir>
#include <QPromise>

/// What was opened outside is left behind when the program is killed or the power fails.
static void removeLostFolders()
{
    const QString ours = QCoreApplication::applicationName() + QStringLiteral("-??????");
    const QDateTime yesterday = QDateTime::currentDateTime().addDays(-1);
    for (const QFileInfo &folder : QDir(QDir::tempPath()).entryInfoList({ours}, QDir::Dirs | QDir::NoSymLinks))
        if (folder.lastModified() < yesterday) {
            QDir papers(folder.filePath());
            for (const QString &paper : papers.entryList({QStringLiteral("*.pdf")}, QDir::Files))
                papers.remove(paper);
            papers.rmdir(papers.path()); // somebody may have put something else there
        }
}

Printing::Printing(Session &session) : QObject(&session), m_session(session)
{
    constexpr auto patience = std::chrono::seconds(30);
    m_orders.setInterval(patience);
    connect(&m_orders, &QTimer::timeout, this, [this, &session] {
        const bool isOpen = session.state() == Session::SignedIn || session.state() == Session::SignedOut; // guests wait all the same
        if (isOpen && m_kitchens.isFinished())
            launch(printStoredOrders()); // quietly: whoever has sent them knows
    });
    m_patientThread.run(&removeLostFolders);
}

Printing *Printing::create(QQmlEngine *engine, QJSEngine *script)
{
    engine->addImageProvider(QStringLiteral("paper"), new PaperPictures);
    return SessionPart::create(engine, script);
}

static QString nameOf(const std::optional<User> &user) { return user ? Author(*user).fullName() : qtTrId("Unknown User"); }

static std::optional<Company> readCompany(DatabaseService &db)
{
    const QList<Company> companies = readRecords<Company>(db);
    return companies.isEmpty() ? std::nullopt : std::optional(companies.first());
}

PaperFrame Printing::bareFrame(const PrintStation &station) const
{
    PaperFrame frame{{}, m_session.settings(), station, nameOf(m_session.user()), Translator::instance().locale()};
    frame.showsCosts = m_session.hasPermission(PermissionKey::canShowCostPrices);
    frame.showsPrices = m_session.hasPermission(PermissionKey::canShowSalePrices);
    frame.showsBalances = m_session.hasPermission(PermissionKey::canShowClientsBalance);
    frame.showsFunds = m_session.hasPermission(PermissionKey::canShowFundBalance);
    frame.showsExpenses = m_session.hasPermission(PermissionKey::canShowExpensesValue);
    frame.showsStock = m_session.hasPermission(PermissionKey::canShowQuantities);
    return frame;
}

QFuture<PaperFrame> Printing::frame(const PrintStation &station) const
{
    return m_session.worker().answerOnDatabaseWorker([frame = bareFrame(station)](DatabaseService &db) {
        PaperFrame whole = frame;
        whole.company = readCompany(db);
        return whole;
    });
}

QFuture<Printing::Paper> Printing::paperOf(const Document &document, const PrintStation &station) const
{
    return m_session.worker().answerOnDatabaseWorker([document, frame = bareFrame(station)](DatabaseService &db) {
        Paper paper{document, readDocumentFacts(db, document), frame};
        paper.frame.company = readCompany(db);
        return paper;
    });
}

QCoro::Task<std::function<paper::Printout()>> Printing::makerOf(Printable printable, PrintStation station) const
{
    if (const auto report = std::get_if<Report>(&printable)) {
        const QFuture<PaperFrame> framing = frame(station); // beside the report
        Report::Make make = report->make;
        if (!make)
            make = co_await report->read(false, this);
        co_return [make, frame = co_await framing] { return make(frame); };
    }
    co_return [paper = co_await paperOf(std::get<Document>(printable), station)] { return paper.printout(); };
}

QFuture<std::optional<PrintStation>> Printing::defaultStation() const
{
    return m_session.worker().answerOnDatabaseWorker([id = m_session.settings().defaultPrintStation](DatabaseService &db) {
        return id.isEmpty() ? std::nullopt : readById<PrintStation>(db, id);
    });
}

QFuture<std::optional<PrintStation>> Printing::onlyStation() const
{
    return m_session.worker().answerOnDatabaseWorker([](DatabaseService &db) {
        const QList<PrintStation> stations = readRecords<PrintStation>(db, "LIMIT 2");
        return stations.size() == 1 ? std::optional(stations.first()) : std::nullopt;
    });
}

static constexpr QLatin1String filePrinter("Print to File");

/// Some printers stand for a file. They are asked for one here, because text that goes through them is no text any more.
static bool isFile(const Printer &printer) { return printer.url == filePrinter || printer.url == QLatin1String("Microsoft Print to PDF"); }

QFuture<QList<Printer>> Printing::printers()
{
    return m_thread.run([] {
        QList<Printer> printers;
        for (const SystemPrinter &found : systemPrinters())
            printers.append({found.queue, found.name, found.model, found.location, found.comment, found.isDefault, found.isAvailable});
        if (std::none_of(printers.begin(), printers.end(), isFile)) // every shop can have its papers, also without a printer
            printers.append({.url = filePrinter, .name = qtTrId("Print to File")});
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
    } catch (const GivenUp &) {
        co_return false;
    } catch (const std::exception &error) {
        reportError(error);
        problem = messageOf(error);
    }
    Messages::instance()->showErrorToast(Translator::filled(qtTrId(failureKey), {{QStringLiteral("error"), problem}}), problem);
    co_return false;
}

static QCoro::Task<> finished(QFuture<void> work) { co_await work; }
static QCoro::Task<> done(QCoro::Task<bool> work) { co_await work; }

static constexpr char printingFailed[] = QT_TRID_NOOP("Printing failed: {error}");

static QByteArray pdf(const paper::Printout &printout)
{
    QBuffer file;
    file.open(QIODevice::WriteOnly);
    paper::writePdf(printout, file);
    return file.data();
}

QCoro::Task<QByteArray> Printing::pdfOf(Printable printable, PrintStation station)
{
    const std::function<paper::Printout()> make = co_await whileAlive(this, makerOf(printable, station));
    co_return co_await whileAlive(this, m_patientThread.run([make] { return pdf(make()); }));
}

/// Tells apart what was saved at different times.
static QString fileNameOf(const paper::Printout &printout)
{
    const QString time =
        formatDateTime(QDateTime::currentDateTime(), Translator::instance().locale(), QStringLiteral("E yyyy-MM-dd a HH;mm;ss"));
    return safeFileName(QStringLiteral("%1 - %2").arg(printout.title, time)) + QStringLiteral(".pdf");
}

QCoro::Task<> Printing::saveAsked(std::function<paper::Printout()> make)
{
    const paper::Printout printout = co_await whileAlive(this, m_patientThread.run([make] {
        QDir().mkpath(documentsFolder()); // a new account may lack it
        return make();
    }));
    const QUrl proposed = QUrl::fromLocalFile(documentsFolder() + u'/' + fileNameOf(printout));
    const QVariant file =
        co_await whileAlive(this, Forms::instance()->show(QStringLiteral("Printing/SavePdf"), {{QStringLiteral("file"), proposed}}));
    if (!file.isValid())
        co_return;
    co_await whileAlive(this, m_patientThread.run([printout, path = file.toUrl().toLocalFile()] { replaceFile(path, pdf(printout)); }));
    Messages::instance()->showSuccessToast(qtTrId("saved successfully"));
}

QCoro::Task<> Printing::doSaveAsFile(Printable printable, PrintStation station)
{
    const std::function<paper::Printout()> make = co_await whileAlive(this, makerOf(printable, station));
    co_await whileAlive(this, saveAsked(make));
}

QCoro::Task<bool> Printing::saveAsFile(Printable printable, PrintStation station)
{
    return told(doSaveAsFile(printable, station), "The file was not saved: {error}");
}

QCoro::Task<> Printing::openOutside(Printable printable, PrintStation station)
{
    const std::function<paper::Printout()> make = co_await whileAlive(this, makerOf(printable, station));
    if (!m_opened || !QFileInfo(m_opened->path()).isDir()) // what has lain among the temporary files for long is tidied up
        m_opened = std::make_unique<QTemporaryDir>();
    const QString file = co_await whileAlive(this, m_patientThread.run([make, folder = m_opened->path()] {
        const paper::Printout printout = make();
        const QString file = folder + u'/' + fileNameOf(printout);
        replaceFile(file, pdf(printout));
        return file;
    }));
    if (!QDesktopServices::openUrl(QUrl::fromLocalFile(file)))
        throw Failure(QStringLiteral("no program opens PDF files"));
}

QCoro::Task<bool> Printing::saveInstead(std::function<paper::Printout()> make, Maybe<Printer> printer)
{
    if (!printer)
        throw Failure(QStringLiteral("Invalid printer"));
    if (!isFile(*printer))
        co_return false;
    co_await saveAsked(make);
    co_return true;
}

QCoro::Task<> Printing::send(std::function<paper::Printout()> make, Maybe<Printer> printer, QByteArray tail)
{
    if (co_await saveInstead(make, printer))
        co_return;
    const PrintJob job{make, *printer, 1, tail};
    constexpr int room = 2 * fullQueue; // orders go before papers that wait for their turn
    if (!co_await whileAlive(this, m_thread.run([job] { return sendCopy(job, room - waitingJobs(job.printer.url)); })))
        throw Failure({Failure::fixed(QStringLiteral("\u2068%1\u2069: ").arg(printer->name)),
                       Failure::key(QStringLiteral("printer doesn't answer"))});
}

QCoro::Task<> Printing::sendInTurn(std::function<paper::Printout()> make, Maybe<Printer> printer, int copies, QByteArray tail, bool isLong)
{
    if (!co_await saveInstead(make, printer))
        co_await whileAlive(this, m_papers.add({make, *printer, copies, tail}, isLong));
}

QCoro::Task<bool> Printing::print(std::function<paper::Printout()> make, Printer printer, int copies)
{
    return told(sendInTurn(make, printer, copies, {}, true), printingFailed);
}

QCoro::Task<std::optional<PrintStation>> Printing::pickStation(QString title)
{
    if (const std::optional<PrintStation> only = co_await whileAlive(this, onlyStation()))
        co_return only;
    const QVariant picked =
        co_await whileAlive(this, Forms::instance()->show(QStringLiteral("Printing/StationPicker"),
                                                          {{QStringLiteral("title"), title.isEmpty() ? qtTrId("Select Printer") : title}}));
    co_return picked.isValid() ? std::optional(fromJson<PrintStation>(Json::fromVariant(picked.toMap()))) : std::nullopt;
}

void Printing::preview(const Printable &printable)
{
    const QVariant document = std::visit([](const auto &shown) { return QVariant::fromValue(shown); }, printable);
    Forms::instance()->show(QStringLiteral("Printing/DocumentPreview"), {{QStringLiteral("document"), document}});
}

QCoro::Task<bool> Printing::printDirectly(QList<Document> documents, bool isAsked)
{
    const DocumentRules &rules = rulesOf(documents.last().type);
    if (!rules.isBill() && !rules.isVoucher()) {
        Messages::instance()->showErrorToast(qtTrId("documentPrintNotSupported"));
        co_return false;
    }
    std::optional<PrintStation> station = co_await whileAlive(this, defaultStation());
    if (!station)
        station = co_await whileAlive(this, onlyStation());
    const auto isUnwanted = [&](const Document &document) {
        return !station->supportedTemplates.contains(rulesOf(document.type).printTemplate());
    };
    if (!station || (isAsked && isUnwanted(documents.last())))
        station = co_await whileAlive(this, pickStation(Translator::filled(qtTrId("Pick a printer for {documentType}"),
                                                                           {{QStringLiteral("documentType"), qtTrId(rules.labelKey)}})));
    else
        documents.removeIf(isUnwanted);
    co_return station && !documents.isEmpty() && co_await whileAlive(this, told(doPrintDocuments(documents, *station), printingFailed));
}

/// Tells once what has kept several from being printed.
QCoro::Task<> Printing::doPrintDocuments(QList<Document> documents, PrintStation station)
{
    // Papers wait for their printer together, so that nobody else's comes between them. Files are asked for one by one.
    const qsizetype together = station.printer && isFile(*station.printer) ? 1 : documents.size();
    std::exception_ptr problem;
    for (qsizetype from = 0; from < documents.size(); from += together) {
        std::vector<QCoro::Task<>> papers;
        for (const Document &document : documents.mid(from, together))
            papers.push_back(doPrintDocument(document, station));
        for (QCoro::Task<> &paper : papers)
            try {
                co_await whileAlive(this, std::move(paper));
            } catch (const GivenUp &) { // this may have gone
                throw;
            } catch (...) {
                problem = std::current_exception();
            }
    }
    if (problem)
        std::rethrow_exception(problem);
}

QCoro::Task<> Printing::doPrintDocument(Printable document, PrintStation station)
{
    const std::function<paper::Printout()> make = co_await whileAlive(this, makerOf(document, station));
    const bool isRoll = bareFrame(station).isRoll(), isLong = std::holds_alternative<Report>(document);
    co_await sendInTurn(make, station.printer, station.copies, isRoll ? cutAfterDocument() : QByteArray(), isLong);
}
QCoro::Task<bool> Printing::printDocument(Printable document, PrintStation station)
{
    return told(doPrintDocument(document, station), printingFailed);
}

static constexpr char kitchenFailed[] = QT_TRID_NOOP("The order didn't reach the kitchen: {error}");

QCoro::Task<bool> Printing::printKitchenTickets(bool isRefused) { return told(printStoredOrders(isRefused), kitchenFailed); }

void Printing::printWaitingOrders() { launch(done(printKitchenTickets())); }

QCoro::Task<> Printing::printOrder(WaitingOrder order)
{
    if (order.sale.lines.isEmpty()) // all of it was cancelled meanwhile
        co_return;
    const bool isCut = order.station.supportedTemplates.contains(PrintTemplate::KitchenTicket);
    try {
        co_await send([sale = order.sale, frame = bareFrame(order.station)] { return kitchenTicket(sale, frame); }, order.station.printer,
                      isCut ? cutAfterKitchenTicket() : QByteArray());
    } catch (const Unanswered &ticket) {
        m_unanswered.append({order, ticket.isTaken});
        throw;
    }
}

/// What a station doesn't take stays stored.
QCoro::Task<> Printing::printStoredOrders(bool isRefused)
{
    QPromise<void> done; // at the latest when this flow ends
    done.start();
    const QFuture<void> before = std::exchange(m_kitchens, done.future());
    co_await whileAlive(this, before); // two at a time would print the same
    m_orders.start();                  // until all are printed, also where this fails before it knows of any
    std::exception_ptr problem;
    QList<WaitingOrder> orders;
    try {
        for (; !m_unanswered.isEmpty(); m_unanswered.removeFirst())
            if (co_await whileAlive(this, m_thread.run(m_unanswered.first().second)))
                m_taken.append(m_unanswered.first().first);
        orders = co_await whileAlive(this, readOrders());
    } catch (const GivenUp &) {
        throw;
    } catch (...) { // the print service is still silent: all orders wait
        problem = std::current_exception();
    }
    QSet<QString> closedStations;
    for (const WaitingOrder &order : orders) {
        if (order.station.id.isEmpty() && !order.sale.lines.isEmpty()) {
            isRefused = true;
            continue;
        }
        if (closedStations.contains(order.station.id))
            continue;
        try {
            co_await whileAlive(this, printOrder(order));
        } catch (const GivenUp &) {
            throw;
        } catch (...) {
            problem = std::current_exception();
            closedStations.insert(order.station.id);
            continue;
        }
        const bool isFileFree = m_taken.isEmpty(); // else each try takes seconds
        m_taken.append(order);
        if (isFileFree)
            co_await whileAlive(this, storeTaken(orders));
    }
    const QList<WaitingOrder> left = co_await whileAlive(this, readOrders());
    showWaitingOrders(left);
    co_await whileAlive(this, storeTaken(left));
    if (left.isEmpty() && m_taken.isEmpty())
        m_orders.stop();
    if (problem)
        std::rethrow_exception(problem);
    if (isRefused)
        throw Failure(QStringLiteral("no print station takes these items"));
}

QFuture<QList<WaitingOrder>> Printing::readOrders() const
{
    return m_session.worker().answerOnDatabaseWorker([shopStation = m_session.settings().defaultPrintStation, taken = m_taken](
                                                         DatabaseService &db) { return readWaitingOrders(db, shopStation, taken); });
}

QCoro::Task<> Printing::storeTaken(QList<WaitingOrder> waiting)
{
    const auto store = [taken = m_taken, waiting](DatabaseService &db) {
        for (const WaitingOrder &order : taken)
            markTaken(db, order);
        deleteTaken(db, waiting);
    };
    try {
        co_await whileAlive(this, m_session.worker().runOnDatabaseWorker(store));
        m_taken.clear();
    } catch (const GivenUp &) {
        throw;
    } catch (const std::exception &error) {
        reportError(error);
    }
}

void Printing::showWaitingOrders(const QList<WaitingOrder> &orders)
{
    QStringList names;
    for (const WaitingOrder &order : orders)
        if (!order.sale.lines.isEmpty())
            names.append(QStringLiteral("%1 (%2)").arg(order.station.name, QString::number(order.sale.number.value_or(0))).trimmed());
    const QString waiting = names.join(qtTrId(", "));
    if (std::exchange(m_waitingOrders, waiting) != waiting)
        emit waitingOrdersChanged();
}

QCoro::Task<> Printing::doPrintTestPage(PrintStation station)
{
    const PaperFrame frame = co_await whileAlive(this, this->frame(station));
    co_await sendInTurn([frame] { return testPage(frame); }, station.printer, 1, frame.isRoll() ? cutAfterDocument() : QByteArray(), false);
    Messages::instance()->showSuccessToast(qtTrId("The print command was sent"));
}
QCoro::Task<bool> Printing::printTestPage(PrintStation station) { return told(doPrintTestPage(station), "Failed to print test"); }

void Printing::printTestPage(const QVariantMap &station)
{
    launch(done(printTestPage(fromJson<PrintStation>(Json::fromVariant(station)))));
}

QCoro::Task<bool> Printing::openCashDrawer()
{
    const Settings &settings = m_session.settings();
    if (!settings.defaultPrinter || settings.cashDrawerCommand.isEmpty())
        co_return true;
    co_return co_await openCashDrawer(*settings.defaultPrinter, settings.cashDrawerCommand);
}

QCoro::Task<bool> Printing::openCashDrawer(Printer printer, QString command)
{
    SoundCues::instance().play(SoundCues::Notify);
    constexpr int patience = 5000; // ms
    return told(finished(m_drawerThread.run([printer, command, until = QDeadlineTimer(patience)] {
                    const std::optional<QByteArray> bytes = commandBytes(command);
                    if (!bytes)
                        throw Failure(QStringLiteral("Invalid command"));
                    printRawNow(printer.url, QStringLiteral("cash drawer"), *bytes, until);
                })),
                "Failed to open cash drawer: {error}");
}

void Printing::testCashDrawer(const QVariantMap &printer, const QString &command)
{
    const QString wanted = command.trimmed();
    if (!commandBytes(wanted))
        return Messages::instance()->showErrorToast(qtTrId("Invalid command"));
    if (printer.isEmpty())
        return Messages::instance()->showErrorToast(qtTrId("Invalid printer"));
    launch(doTestCashDrawer(fromJson<Printer>(Json::fromVariant(printer)), wanted));
}

QCoro::Task<> Printing::doTestCashDrawer(Printer printer, QString command)
{
    if (co_await openCashDrawer(printer, command))
        Messages::instance()->showSuccessToast(qtTrId("The print command was sent"));
}
