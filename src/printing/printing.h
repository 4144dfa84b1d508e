#pragma once
#include "base/background.h"
#include "printing/documentpapers.h"
#include "printing/kitchen.h"
#include "printing/waitingpapers.h"
#include "session/sessionpart.h"
#include <QCoroTask>
#include <QObject>
#include <QTemporaryDir>
#include <QTimer>
#include <QVariantMap>
#include <memory>
#include <qqmlintegration.h>

/// What is printed on any paper of the shop and is no document, such as a list of records.
struct Report
{
    using Make = std::function<paper::Printout(const PaperFrame &)>;
    QString title;
    Make make;             ///< runs on a printing thread
    bool isPrinted = true; ///< the user may print what they look at
    /// Starts to read what a report without `make` says, and gives that up when `page` has gone. Too much to look at fails with
    /// `PageLimitExceeded` where it is `forPreview`.
    std::function<QFuture<Make>(bool forPreview, const QObject *page)> read = {};
    QStringList steps = {}; ///< what it does meanwhile, in words
};
using Printable = std::variant<Document, Report>;

/// Puts papers into the queues of the printers. The till never waits for that: documents are read beside what is stored, pages are laid
/// out and sent on threads of their own. Whatever fails says so by a message; the results only tell whether the printer's queue has it.
///
///     launch(Printing::of(session).printDirectly({sale}));
class Printing : public QObject, public SessionPart<Printing>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    /// The orders that a kitchen still waits for because they couldn't be printed: "Bar (12), ...".
    Q_PROPERTY(QString waitingOrders READ waitingOrders NOTIFY waitingOrdersChanged)
public:
    static Printing *create(QQmlEngine *engine, QJSEngine *);

    /// What papers of a station say beside their document.
    QFuture<PaperFrame> frame(const PrintStation &station) const;
    /// A document as its station prints it, to print, to show or to save. Belongs on a thread that may take its time.
    struct Paper
    {
        Document document;
        DocumentFacts facts;
        PaperFrame frame;
        paper::Printout printout() const { return documentPrintout(document, facts, frame); }
    };
    QFuture<Paper> paperOf(const Document &document, const PrintStation &station) const;
    /// What lays a document or report out as the station prints it.
    QCoro::Task<std::function<paper::Printout()>> makerOf(Printable printable, PrintStation station) const;

    /// The same as a file, to be sent.
    QCoro::Task<QByteArray> pdfOf(Printable printable, PrintStation station);

    /// Prints documents that belong together as the shop's settings say: on its station, or on one that the user picks where it has
    /// none. What that station doesn't take is left out, unless somebody has asked for it. Stock papers are printed from their own page only.
    QCoro::Task<bool> printDirectly(QList<Document> documents, bool isAsked = false);
    /// Shows the pages of a document or report, from where it can be printed and saved.
    void preview(const Printable &printable);
    /// Lets the user pick a station, where there are several. Nothing when they don't.
    QCoro::Task<std::optional<PrintStation>> pickStation(QString title = {});

    /// Writes a document or report into a file that the user names, on the paper of the station. It needs no printer.
    QCoro::Task<bool> saveAsFile(Printable printable, PrintStation station);
    /// The same for the system's own reader of such files, in one that goes with the program. Fails in words.
    QCoro::Task<> openOutside(Printable printable, PrintStation station);

    /// All copies that the station makes.
    QCoro::Task<bool> printDocument(Printable document, PrintStation station);
    /// The tickets that the kitchens still wait for; see `Waiter`. What a station's queue doesn't take is tried again. Fails in the end
    /// where somebody has sent what no station takes.
    QCoro::Task<bool> printKitchenTickets(bool isRefused = false);
    Q_INVOKABLE void printWaitingOrders();
    QString waitingOrders() const { return m_waitingOrders; }
    QCoro::Task<bool> printTestPage(PrintStation station);
    Q_INVOKABLE void printTestPage(const QVariantMap &station);
    /// Anything else. `make` runs on the printing thread.
    QCoro::Task<bool> print(std::function<paper::Printout()> make, Printer printer, int copies = 1);

    /// Sends the command to the drawer's printer, both as the settings have them. A shop without either has no drawer.
    QCoro::Task<bool> openCashDrawer();
    QCoro::Task<bool> openCashDrawer(Printer printer, QString command);
    /// Tries out what the settings may become.
    Q_INVOKABLE void testCashDrawer(const QVariantMap &printer, const QString &command);

    /// For which printers papers still wait here, to be lost when the program ends: "Till printer (12), …".
    QString waitingPapers() const { return m_papers.summary(); }

    QFuture<QList<Printer>> printers();
    /// The station of the settings, if there is one.
    QFuture<std::optional<PrintStation>> defaultStation() const;

signals:
    void waitingOrdersChanged();

private:
    QFuture<std::optional<PrintStation>> onlyStation() const; ///< nothing where there are several
    friend SessionPart;
    explicit Printing(Session &session);
    PaperFrame bareFrame(const PrintStation &station) const;
    /// For what is stored until then: fails when the printer has stopped.
    QCoro::Task<> send(std::function<paper::Printout()> make, Maybe<Printer> printer, QByteArray tail);
    QCoro::Task<> sendInTurn(std::function<paper::Printout()> make, Maybe<Printer> printer, int copies, QByteArray tail, bool isLong);
    /// Tells whether the printer is a file, which then is written.
    QCoro::Task<bool> saveInstead(std::function<paper::Printout()> make, Maybe<Printer> printer);
    QCoro::Task<> saveAsked(std::function<paper::Printout()> make);
    QCoro::Task<> doSaveAsFile(Printable printable, PrintStation station);
    QCoro::Task<> doPrintDocument(Printable document, PrintStation station);
    QCoro::Task<> doPrintDocuments(QList<Document> documents, PrintStation station);
    QCoro::Task<> printOrder(WaitingOrder order);
    QCoro::Task<> printStoredOrders(bool isRefused = false);
    QFuture<QList<WaitingOrder>> readOrders() const;
    /// Tells the file what was printed. While it is locked or the disk is full that is only known here, and told later.
    QCoro::Task<> storeTaken(QList<WaitingOrder> waiting);
    void showWaitingOrders(const QList<WaitingOrder> &orders);
    QCoro::Task<> doPrintTestPage(PrintStation station);
    QCoro::Task<> doTestCashDrawer(Printer printer, QString command);

    Session &m_session;
    QFuture<void> m_kitchens = QtFuture::makeReadyFuture();             ///< ends when the last orders are on their way
    QList<WaitingOrder> m_taken;                                        ///< printed, and not stored yet
    QList<std::pair<WaitingOrder, std::function<bool()>>> m_unanswered; ///< that may be printed; see `Unanswered`
    QString m_waitingOrders;
    QTimer m_orders;                         ///< tries those again
    std::unique_ptr<QTemporaryDir> m_opened; ///< holds what was opened outside
    WaitingPapers m_papers;
    BackgroundThread m_thread;        ///< for orders
    BackgroundThread m_drawerThread;  ///< waits for the drawer's printer
    BackgroundThread m_patientThread; ///< for files and reports, which may have a thousand pages
};
