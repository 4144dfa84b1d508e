#pragma once
#include "base/flow.h"
#include "documents/bills/documentlines.h"
#include "documents/vouchers/documentpayments.h"
#include "records/documentfigures.h"
#include <QFuture>
#include <QVariantMap>
#include <qqmlintegration.h>

class Session;

/// Says on which day a copy counts, unless that is the original's. Goods move when those of the original did.
QString countingDay(const Document &copy, const Document &original);

/// A document that is open on a page, with what was changed in it so far. Nothing is stored before somebody saves `document()`
/// through the `DocumentsList` and gives the stored one back by `replace`.
///
/// What it asks its user and reads meanwhile outlives the page: the answer changes the document as it is then.
class OpenDocument : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("opened by OpenDocuments")
    Q_PROPERTY(QString key READ key CONSTANT)
    Q_PROPERTY(QString type READ type CONSTANT) ///< as it is stored: "Sale"
    // What its type has, from the table of types
    Q_PROPERTY(bool isBill READ isBill CONSTANT)         ///< priced lines, a discount, a total
    Q_PROPERTY(bool isVoucher READ isVoucher CONSTANT)   ///< payments in place of lines
    Q_PROPERTY(bool isPurchase READ isPurchase CONSTANT) ///< or its return: lines at cost
    Q_PROPERTY(bool isCount READ isCount CONSTANT)
    Q_PROPERTY(QString partyLabel READ partyLabel CONSTANT) ///< what its client is called here; empty when it has none
    Q_PROPERTY(bool hasClient READ hasClient CONSTANT)
    Q_PROPERTY(bool hasDestination READ hasDestination CONSTANT) ///< an inventory that goods go to
    Q_PROPERTY(bool hasToFundAccount READ hasToFundAccount CONSTANT)

    Q_PROPERTY(QString displayTitle READ displayTitle NOTIFY headerChanged) ///< what it is and whose
    Q_PROPERTY(QString title READ title WRITE setTitle NOTIFY headerChanged)
    Q_PROPERTY(QString externalNumber READ externalNumber WRITE setExternalNumber NOTIFY headerChanged)
    Q_PROPERTY(QString notes READ notes WRITE setNotes NOTIFY headerChanged)
    Q_PROPERTY(QVariant date READ date WRITE setDate NOTIFY headerChanged) ///< nothing when it is to be that of the first save
    Q_PROPERTY(QVariant inventoryDate READ inventoryDate WRITE setInventoryDate NOTIFY headerChanged)
    // Records; empty maps without one. As plain values, because qmllint takes the members of a map as faults.
    Q_PROPERTY(QVariant client READ client WRITE setClient NOTIFY clientChanged)
    Q_PROPERTY(QVariant inventory READ inventory WRITE setInventory NOTIFY destinationChanged)
    Q_PROPERTY(QVariant toFundAccount READ toFundAccount WRITE setToFundAccount NOTIFY destinationChanged)
    /// What its user has to know while the document counts beside it that it was copied from; else empty.
    Q_PROPERTY(QString copyNote READ copyNote NOTIFY headerChanged)
    Q_PROPERTY(bool headerExpanded MEMBER m_headerExpanded NOTIFY headerExpandedChanged)

    Q_PROPERTY(QVariantMap discount READ discount WRITE setDiscount NOTIFY figuresChanged) ///< of 0 without one
    Q_PROPERTY(double quantity READ quantity NOTIFY figuresChanged)
    Q_PROPERTY(double subtotal READ subtotal NOTIFY figuresChanged)
    Q_PROPERTY(double total READ total NOTIFY figuresChanged) ///< of a voucher, too
    Q_PROPERTY(double unpaid READ unpaid NOTIFY figuresChanged)

    Q_PROPERTY(bool stored READ stored NOTIFY stateChanged)
    Q_PROPERTY(bool confirmed READ confirmed NOTIFY stateChanged)
    Q_PROPERTY(bool deleted READ deleted NOTIFY stateChanged)
    Q_PROPERTY(bool changed READ changed NOTIFY stateChanged)   ///< would something be lost without saving
    Q_PROPERTY(bool busy READ busy NOTIFY stateChanged)         ///< being saved
    Q_PROPERTY(bool locked READ locked NOTIFY stateChanged)     ///< it takes no more changes, and is only to be paid
    Q_PROPERTY(bool editable READ editable NOTIFY stateChanged) ///< neither confirmed nor deleted nor busy nor locked

    /// Of a voucher's client, for who may see it: positive when the shop owes. Nothing until it is known.
    Q_PROPERTY(QVariant clientBalance MEMBER m_clientBalance NOTIFY clientBalanceChanged)

    Q_PROPERTY(QAbstractItemModel *lines READ shownLines CONSTANT) ///< `DocumentLines`
    Q_PROPERTY(int lineCount READ lineCount NOTIFY figuresChanged)
    Q_PROPERTY(QAbstractItemModel *payments READ shownPayments CONSTANT) ///< `DocumentPayments`
public:
    /// One with an id counts as just loaded.
    OpenDocument(const Document &document, Session &session, QObject *parent = nullptr);

    Document document() const;                                         ///< as it would be saved now
    const std::optional<Document> &loaded() const { return m_loaded; } ///< as it was opened or last saved; what saving compares with
    const DocumentRules &rules() const { return rulesOf(m_document.type); }
    /// Shows the document as it is stored now. Rows that are the same stay as they are.
    void replace(const Document &stored);
    /// Shows what was stored elsewhere, with what was changed here and isn't stored yet.
    void merge(const Document &stored);
    /// While it is being saved: it takes no changes, and items that are scanned wait.
    void setBusy(bool busy);
    void lock() { m_isLocked = true; } ///< before anybody sees it

    QString key() const { return m_document.key; }
    QString type() const { return enumText(m_document.type); }
    bool isBill() const { return rules().isBill(); }
    bool isVoucher() const { return rules().isVoucher(); }
    bool isPurchase() const { return rules().changesCosts(); }
    bool isCount() const { return rules().setsStock; }
    QString partyLabel() const;
    bool hasClient() const { return rules().hasClient(); }
    bool hasDestination() const { return rules().party == DocumentParty::Inventory; }
    bool hasToFundAccount() const { return rules().party == DocumentParty::FundAccount; }

    QString displayTitle() const;
    QString title() const { return m_document.title; }
    void setTitle(const QString &title) { set(&Document::title, title, &OpenDocument::headerChanged); }
    QString externalNumber() const { return m_document.externalNumber; }
    void setExternalNumber(const QString &number) { set(&Document::externalNumber, number, &OpenDocument::headerChanged); }
    QString copyNote() const;
    QString notes() const { return m_document.notes; }
    void setNotes(const QString &notes) { set(&Document::notes, notes, &OpenDocument::headerChanged); }
    QVariant date() const { return m_document.date.isValid() ? QVariant(m_document.date) : QVariant(); }
    void setDate(const QVariant &date); ///< the day of it: the original's brings the moment of that
    QVariant inventoryDate() const { return m_document.inventoryDate.isValid() ? QVariant(m_document.inventoryDate) : QVariant(); }
    void setInventoryDate(const QVariant &date); ///< at the latest in the minute that has begun
    QVariant client() const;
    void setClient(const QVariant &client);
    QVariant inventory() const;
    void setInventory(const QVariant &inventory);
    QVariant toFundAccount() const;
    void setToFundAccount(const QVariant &account);
    QVariantMap discount() const;
    void setDiscount(const QVariantMap &discount);

    double quantity() const { return m_figures.quantity; }
    double subtotal() const { return m_figures.subtotal; }
    double total() const { return m_figures.total; }
    double unpaid() const;

    bool stored() const { return !m_document.id.isEmpty(); }
    bool confirmed() const { return m_document.submittedAt.isValid(); }
    bool deleted() const { return m_document.deletedAt.isValid(); }
    bool changed() const;
    bool busy() const { return m_busy; }
    bool locked() const { return m_isLocked; }
    bool editable() const { return !m_busy && !m_isLocked && !confirmed() && !deleted(); }

    const DocumentLines &lines() const { return m_lines; }
    QAbstractItemModel *shownLines() { return &m_lines; }
    int lineCount() const { return m_lines.rowCount(); }
    QAbstractItemModel *shownPayments() { return &m_payments; }

    Q_INVOKABLE void addPayment(const QVariantMap &method, const QVariantMap &fundAccount, double value = 0);
    /// One that is still to get its value, by the shop's usual account where the method has that, else by its first one. Money never goes to
    /// the account that it comes from.
    Q_INVOKABLE void payBy(const QVariantMap &method);
    /// The same by the method that the shop uses most, unless that is no longer in use. Until it is saved, the one that somebody chooses takes
    /// its place, with its value.
    Q_INVOKABLE void payAsUsual();
    /// Says what a stored voucher does, to be changed and confirmed in its place. Of one that is gone only the place is left.
    Q_INVOKABLE void correct(const QString &voucher);
    QString corrected() const { return m_corrected; } ///< the id of that; empty for none
    Q_INVOKABLE void setPaymentValue(int row, double value);
    Q_INVOKABLE void setPaymentAccount(int row, const QVariantMap &fundAccount);
    Q_INVOKABLE void removePayment(int row);

    // What a user does with lines. Each asks what there is to ask, one after the other.

    /// Adds an item as the browser or the scanner gives it, in whose window Enter was pressed already when it `isFollowed` by another one.
    /// False when the document was closed or saved meanwhile, so that the item belongs to the next one.
    QCoro::Task<bool> addItem(QVariantMap item, std::function<bool()> isFollowed);
    /// Ends when all that was begun so far has changed its line, or has not.
    QFuture<void> lastTurn() const { return m_lastTurn; }
    Q_INVOKABLE void toggleSelected(int row) { m_lines.toggleSelected(row); }
    Q_INVOKABLE QString lineAt(int row) const { return m_lines.rows().value(row).id; }
    Q_INVOKABLE void increase(const QString &lineId);
    Q_INVOKABLE void decrease(const QString &lineId);
    Q_INVOKABLE void editLine(const QString &lineId);
    Q_INVOKABLE void removeLine(const QString &lineId);

signals:
    void headerChanged();
    void clientChanged();
    void clientBalanceChanged();
    void destinationChanged();
    void stockDateChanged();
    void headerExpandedChanged();
    void figuresChanged();
    void stateChanged();
    void lineTouched(int row); ///< the user has added or changed it and wants to see it

private:
    template <class Value> void set(Value Document::*member, const Value &value, void (OpenDocument::*signal)())
    {
        if (!editable() || m_document.*member == value)
            return;
        m_document.*member = value;
        emit(this->*signal)();
        emit stateChanged();
    }
    QCoro::Task<> showStock(std::optional<QStringList> changed); ///< in a count, for who may know it
    QCoro::Task<> showClientBalance();
    QCoro::Task<> showOriginal();
    QDateTime stockMomentOn(const QDateTime &date) const;
    QCoro::Task<> doPayAsUsual();
    QCoro::Task<> doCorrect();
    void countFigures(); ///< after every change of lines, payments or discount
    void showDocument(const Document &document);
    void tellLowPrices(); ///< as soon as something is sold for less than it may be, by whatever change
    void follow(const QAbstractItemModel &rows);
    /// Whenever a document is saved or removed, here or elsewhere.
    template <class Slot> void whenDocumentsChange(Slot slot)
    {
        const RecordList *documents = m_session.lists().list(QStringLiteral("documents"));
        for (const auto signal : {&RecordList::added, &RecordList::edited, &RecordList::removed})
            connect(documents, signal, this, [slot, documents] { slot(documents->touched()); });
    }

    // Each has the lines for itself until it ends: a second click waits for what the first one asks.
    struct Turn
    {
        QFuture<void> before;
        QPromise<void> own;
        ~Turn() { own.finish(); }
    };
    std::unique_ptr<Turn> takeTurn();
    QCoro::Task<std::unique_ptr<Turn>> turnAt(QString lineId);
    QCoro::Task<> doIncrease(QString lineId);
    QCoro::Task<> doDecrease(QString lineId);
    QCoro::Task<> doEditLine(QString lineId);
    QCoro::Task<> doRemoveLine(QString lineId);
    struct LineEdit
    {
        Line line;
        bool isToGo; ///< the user wants to delete it
    };
    bool hasQuantity(const Line &line) const { return isBill() ? line.quantity > 0 : !std::isnan(line.quantity); }
    QCoro::Task<std::optional<LineEdit>> edited(Line line); ///< nothing when the user gives up
    QCoro::Task<bool> mayTake(Line line, double others);
    QCoro::Task<> askToRemove(QString lineId);
    void putLine(Line line);
    void show(int row);

    Session &m_session;
    Document m_document; ///< without its rows, which the models hold
    std::optional<Document> m_loaded;
    Figures m_figures;
    QSet<QString> m_lowLines; ///< ids of those that are known to be sold for less than they may be
    bool m_replacing = false;
    std::optional<Document> m_original; ///< while it counts beside this one
    bool m_busy = false, m_isLocked = false;
    bool m_headerExpanded = true;
    QVariant m_clientBalance;
    int m_balanceQuestions = 0;
    DocumentLines m_lines;
    DocumentPayments m_payments;
    QString m_usualPayment; ///< id of the one that nobody has chosen
    QString m_corrected;
    int m_stockQuestions = 0;
    QHash<QString, int> m_askedFor; ///< the last question about an item in an inventory
    QFuture<void> m_lastTurn = QtFuture::makeReadyFuture();
};
