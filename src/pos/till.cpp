#include "till.h"
#include "base/failure.h"
#include "base/flow.h"
#include "cash/accounts/fundaccountsrepository.h"
#include "documents/lists/documentslist.h"
#include "documents/vouchers/voucherchecks.h"
#include "pos/handout.h"
#include "printing/printing.h"
#include "records/documentfigures.h"
#include "records/paymenticons.h"
#include "session/recordlists.h"
#include "session/session.h"
#include "ui/forms.h"
#include "ui/messages.h"
#include <QCoroFuture>
#include <QGuiApplication>
#include <QKeySequence>
#include <QStyleHints>

/// Something that is done with the current bill. Until it ends nothing else begins with that, and what is picked is for the next one.
class Till::Action
{
public:
    explicit Action(Till &till) : m_till(till), m_bills(till.m_documents.till())
    {
        const OpenDocument *current = m_bills->current();
        m_bill = current && !till.hasJustComeUp(*current) ? m_bills->take(current->key()) : nullptr;
        m_key = m_bill ? m_bill->key() : QString();
    }
    Action(const Action &) = delete;
    ~Action()
    {
        if (m_isFrozen && m_bill) {
            m_bill->setBusy(false);
            if (document.client)
                m_bill->setClient(
                    toJson(*document.client).toVariant().toMap()); // who was found stays, also when nothing is booked after all
        }
        if (m_bills && !m_key.isEmpty())
            m_bills->giveBack(m_key);
    }

    /// Takes the bill as it is to be booked, with what was scanned before. Gives up when there is none.
    QCoro::Task<> freeze()
    {
        if (!m_bill)
            throw GivenUp();
        co_await whileAlive(&m_till, m_bills->settle(m_key));
        if (m_bills->find(m_key) != m_bill || m_bill->busy()) // somebody may have closed it
            throw GivenUp();
        m_isFrozen = true;
        m_bill->setBusy(true);
        document = m_bill->document();
        known = m_bill->loaded();
    }

    /// Asks whose bill it is, unless it says so. Gives up without an answer.
    QCoro::Task<> findClient()
    {
        if (document.client)
            co_return;
        document.client = co_await whileAlive(&m_till, askForClient(document));
    }

    OpenDocument *bill() const { return m_bill; }

    Document document;
    std::optional<Document> known; ///< as it was stored before

private:
    const Till &m_till;
    const QPointer<OpenDocuments> m_bills;
    QPointer<OpenDocument> m_bill;
    QString m_key;
    bool m_isFrozen = false;
};

/// The key that pays by a method. One that only writes a letter would do so in the middle of a word.
static QString shortcutOf(const QString &typed)
{
    const QKeySequence keys(typed);
    if (keys.count() != 1)
        return {};
    const bool writes =
        keys[0].key() < Qt::Key_Escape && !(keys[0].keyboardModifiers() & (Qt::ControlModifier | Qt::AltModifier | Qt::MetaModifier));
    return writes ? QString() : keys.toString();
}

void Till::pay(const QString &methodId) { perform(doPay(methodId)); }
void Till::submitUnpaid() { perform(doSubmitUnpaid()); }
void Till::confirm() { perform(doConfirm()); }

Till::Till(QObject *parent)
    : QObject(parent), m_session(*Session::instance()), m_documents(DocumentsList::of(m_session)),
      m_allMethods(static_cast<ListHolder<PaymentMethod> &>(*m_session.lists().list(QStringLiteral("paymentMethods"))))
{
    for (const auto signal : {&RecordList::added, &RecordList::edited, &RecordList::removed})
        connect(&m_allMethods, signal, this, &Till::showMethods);
    connect(&m_allMethods, &RecordList::loadingChanged, this, &Till::showMethods);
    connect(&m_session, &Session::settingsChanged, this, &Till::showMethods);
    if (!m_allMethods.loaded() && !m_allMethods.loading())
        m_allMethods.load();
    showMethods();
}

void Till::showMethods()
{
    QSet<QString> keys; // one that two buttons had would do nothing
    const auto shown = [&](const PaymentMethod &method, const QString &usualKey) {
        const QString own = shortcutOf(method.shortcut), key = own.isEmpty() ? usualKey : own;
        const bool isFree = !keys.contains(key);
        keys.insert(key);
        return QVariantMap{{QStringLiteral("id"), method.id},
                           {QStringLiteral("title"), method.title},
                           {QStringLiteral("shortcut"), isFree ? key : QString()},
                           {QStringLiteral("icon"), QString::fromLatin1(paymentIconName(method.icon.value_or(0)))}};
    };
    QVariant defaultMethod = QVariant::fromValue(nullptr);
    QVariantList methods;
    const QString defaultId = m_session.settings().defaultPaymentMethod;
    for (const PaymentMethod &method : m_allMethods.rows())
        if (method.id == defaultId)
            defaultMethod = shown(method, QStringLiteral("F12"));
    for (const PaymentMethod &method : m_allMethods.rows())
        if (method.id != defaultId && method.showInMainWindow)
            methods.append(shown(method, {}));
    if (m_methods == methods && m_defaultMethod == defaultMethod)
        return; // the buttons stay
    m_methods = methods;
    m_defaultMethod = defaultMethod;
    emit methodsChanged();
}

void Till::openSale() { m_documents.till()->openNew(DocumentType::Sale); }
void Till::openReturn() { m_documents.till()->openNew(DocumentType::SaleReturn); }

QCoro::Task<QList<Payment>> Till::payWhole(PaymentMethod method, double total)
{
    const QList<FundAccount> &supported = method.supportedFundAccounts;
    const auto isDefault = [id = m_session.settings().defaultFundAccount](const FundAccount &account) { return account.id == id; };
    const auto usual = supported.size() == 1 ? supported.begin() : std::find_if(supported.begin(), supported.end(), isDefault);
    if (usual != supported.end())
        co_return QList{Payment{{}, total, method, *usual}};

    QVariantList offered;
    for (const FundAccount &account : supported)
        offered.append(account.id);
    const QVariant answer =
        co_await whileAlive(this, Forms::instance()->show(QStringLiteral("Pos/FundAccountChoice"), {{QStringLiteral("offered"), offered}}));
    if (!answer.isValid())
        throw GivenUp();
    const auto account = fromJson<FundAccount>(Json::fromVariant(answer));
    if (!offered.contains(account.id)) {
        const Messages::Question question{
            .text = qtTrId("Fund account doesn't supported by payment method, are you sure you want to continue ?"),
            .icon = QStringLiteral("wallet")};
        if (!co_await whileAlive(this, Messages::instance()->ask(question)))
            throw GivenUp();
    }
    co_return QList{Payment{{}, total, method, account}};
}

/// Takes what goes back to the customer off the payments: off the cash first.
static void giveChange(QList<Payment> &payments, double change)
{
    for (const bool fromDrawer : {true, false})
        for (Payment &payment : payments) {
            if (payment.method.openDrawer != fromDrawer)
                continue;
            const double given = std::min(change, payment.value);
            payment.value = toAmount(payment.value - given);
            change = toAmount(change - given);
        }
}

QCoro::Task<QList<Payment>> Till::split(double total)
{
    QVariantList methods;
    for (const PaymentMethod &method : m_allMethods.rows())
        methods.append(toJson(method).toVariant());
    const QList<FundAccount> accounts = co_await whileAlive(this, m_session.repository<FundAccountsRepository>().all());
    if (accounts.isEmpty())
        throw Failure(QStringLiteral("no fundAccounts found"));
    const QVariantMap properties{{QStringLiteral("total"), total},
                                 {QStringLiteral("methods"), methods},
                                 {QStringLiteral("anyAccount"), toJson(accounts.first()).toVariant()}};
    const QVariant answer = co_await whileAlive(this, Forms::instance()->show(QStringLiteral("Pos/SplitBill"), properties));
    if (!answer.isValid())
        throw GivenUp();
    const QVariantMap division = answer.toMap();
    QList<Payment> payments;
    for (const QVariant &payment : division.value(QStringLiteral("payments")).toList())
        payments.append(fromJson<Payment>(Json::fromVariant(payment)));
    if (division.value(QStringLiteral("change")).toBool())
        giveChange(payments, toAmount(sumOfAmounts(payments, &Payment::value) - total));
    co_return payments;
}

QCoro::Task<> Till::doPay(QString methodId)
{
    Action action(*this);
    co_await action.freeze();
    if (action.document.lines.isEmpty())
        co_return;
    demandConfirmable(action.document);
    std::optional<PaymentMethod> method;
    for (const PaymentMethod &one : m_allMethods.rows())
        if (one.id == methodId)
            method = one;
    if (method && method->clientRequired)
        co_await action.findClient();

    const double total = figuresOf(action.document).total;
    const QList<Payment> payments = co_await (method ? payWhole(*method, total) : split(total));
    const auto is = [&](bool PaymentMethod::*flag) {
        return std::any_of(payments.begin(), payments.end(), [&](const Payment &payment) { return payment.method.*flag; });
    };
    if (is(&PaymentMethod::clientRequired) || sumOfAmounts(payments, &Payment::value) != total) // somebody has to owe the rest
        co_await action.findClient();
    if (is(&PaymentMethod::openDrawer))
        launch(Printing::of(m_session).openCashDrawer());
    const bool leavesShop = rulesOf(action.document.type).clientSign > 0;
    if (!leavesShop || co_await whileAlive(this, checkFundBalances(payments)))
        co_await book(action.document, action.known, payments);
}

QCoro::Task<> Till::doSubmitUnpaid()
{
    Action action(*this);
    co_await action.freeze();
    if (action.document.lines.isEmpty())
        co_return;
    demandConfirmable(action.document);
    co_await action.findClient();
    co_await book(action.document, action.known, {});
}

/// Whether a bill that waited for its money has taken the place of the last one by itself. Whoever presses a button twice, as many do,
/// hasn't seen it yet.
bool Till::hasJustComeUp(const OpenDocument &bill) const
{
    return bill.key() == m_next && m_sinceBooked.elapsed() < 2.5 * QGuiApplication::styleHints()->mouseDoubleClickInterval();
}

/// Goes on without the page.
QCoro::Task<> Till::book(Document bill, std::optional<Document> known, QList<Payment> payments)
{
    const QPointer self = this;
    const QPointer session = &m_session;
    const PaidBill paid = co_await m_documents.pay(bill, payments, known);
    if (self) {
        m_documents.till()->close(bill.key);
        const OpenDocument *next = m_documents.till()->current();
        m_next = next && next->lineCount() > 0 ? next->key() : QString();
        m_sinceBooked.start();
        emit booked();
    }
    if (!session)
        co_return;
    handOut(*session, paid, known);
    // What was scanned meanwhile comes to the next bill first: each new line takes the news about the last one away.
    if (const OpenDocument *next = self ? m_documents.till()->current() : nullptr)
        co_await m_documents.till()->settle(next->key());
    if (session)
        tellBooked(*session, paid);
}

QCoro::Task<> Till::doConfirm()
{
    Action action(*this);
    co_await action.freeze();
    if (action.document.type != DocumentType::Sale || (action.document.lines.isEmpty() && !action.known)) // nothing was ever ordered
        co_return;
    const QPointer session = &m_session;
    action.document.by = Author(*session->user());
    action.document = co_await m_documents.saveDocument(action.document, action.known);
    if (action.bill())
        action.bill()->replace(action.document);
    if (session)
        launch(Printing::of(*session).sendToKitchens(action.document, action.known));
}

void Till::openDrawer()
{
    const Settings &settings = m_session.settings();
    if (settings.cashDrawerCommand.isEmpty())
        Messages::instance()->showErrorToast(qtTrId("Set cash drawer command in the settings"));
    else if (!settings.defaultPrinter)
        Messages::instance()->showErrorToast(qtTrId("Set the cash drawer printer in the settings"));
    else
        launch(Printing::of(m_session).openCashDrawer());
}

void Till::closeNews() { Messages::instance()->closeAll(Messages::Success); }
