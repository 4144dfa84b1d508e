#include "till.h"
#include "base/failure.h"
#include "base/flow.h"
#include "cash/accounts/fundaccountsrepository.h"
#include "documents/lists/documentactions.h"
#include "documents/vouchers/voucherchecks.h"
#include "ledger/payments.h"
#include "pos/handout.h"
#include "printing/printing.h"
#include "records/documentfigures.h"
#include "records/paymenticons.h"
#include "session/recordlists.h"
#include "session/session.h"
#include "ui/forms.h"
#include "ui/messages.h"
#include <QCoroFuture>
#include <QKeySequence>

/// Something that finishes the current bill. Until it ends nothing else changes that, and what is picked is for the next one.
class Till::Action
{
public:
    Action(Till &till, OpenDocuments::Kind kind) : m_till(till), m_bills(till.m_documents.till())
    {
        if (m_bills->waiting())
            Messages::instance()->showErrorToast(qtTrId("the bill is on hold"));
        else
            m_deed = m_bills->begin(m_bills->current()->key(), kind);
    }
    Action(const Action &) = delete;
    ~Action()
    {
        if (m_bill) {
            m_bill->setBusy(false);
            if (document.client)
                m_bill->setClient(
                    toJson(*document.client).toVariant().toMap()); // who was found stays, also when nothing is booked after all
        }
        if (m_bills && m_deed)
            m_bills->end(m_deed);
    }

    /// Takes the bill as it is to be booked, with what was scanned before. Gives up when there is none.
    QCoro::Task<> freeze()
    {
        if (!m_deed)
            throw GivenUp();
        m_bill = co_await whileAlive(&m_till, m_bills->reach(m_deed));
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

    /// Asks whether it stands in the place of the bill that it was copied from.
    QCoro::Task<> findPlace()
    {
        const DocumentActions::Successor successor = co_await whileAlive(&m_till, DocumentActions::askToReplace(m_bill, true));
        document = successor.document;
        replaced = successor.replaced;
    }

    OpenDocument *bill() const { return m_bill; }

    Document document;
    std::optional<Document> known; ///< as it was stored before
    QStringList replaced;          ///< what no longer counts once it is paid

private:
    const Till &m_till;
    const QPointer<OpenDocuments> m_bills;
    std::shared_ptr<OpenDocuments::Deed> m_deed;
    QPointer<OpenDocument> m_bill;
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

/// Those in use.
QList<PaymentMethod> Till::offeredMethods() const
{
    QList<PaymentMethod> methods = m_allMethods.rows();
    methods.removeIf([](const PaymentMethod &method) { return !method.enabled; });
    return methods;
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
    const QList<PaymentMethod> offered = offeredMethods();
    for (const PaymentMethod &method : offered)
        if (method.id == defaultId)
            defaultMethod = shown(method, QStringLiteral("F12"));
    for (const PaymentMethod &method : offered)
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

/// The account that the shop's money goes to, if it is among these.
const FundAccount *Till::usualAmong(const QList<FundAccount> &accounts) const
{
    const auto isUsual = [id = m_session.settings().defaultFundAccount](const FundAccount &account) { return account.id == id; };
    const auto usual = std::find_if(accounts.begin(), accounts.end(), isUsual);
    return usual == accounts.end() ? nullptr : &*usual;
}

QCoro::Task<FundAccount> Till::askForAccount(QList<FundAccount> accounts)
{
    QVariantList offered;
    for (const FundAccount &account : accounts)
        offered.append(account.id);
    const QVariant answer =
        co_await whileAlive(this, Forms::instance()->show(QStringLiteral("Pos/FundAccountChoice"), {{QStringLiteral("offered"), offered}}));
    if (!answer.isValid())
        throw GivenUp();
    co_return fromJson<FundAccount>(Json::fromVariant(answer));
}

QCoro::Task<QList<Payment>> Till::payWhole(PaymentMethod method, double total)
{
    const QList<FundAccount> &supported = method.supportedFundAccounts;
    const FundAccount *account = supported.size() == 1 ? &supported.first() : usualAmong(supported);
    co_return QList{Payment{{}, total, method, account ? *account : co_await askForAccount(supported)}};
}

QCoro::Task<QList<Payment>> Till::split(DocumentType type, double total)
{
    const QList<FundAccount> accounts = co_await whileAlive(this, m_session.repository<FundAccountsRepository>().all());
    if (accounts.isEmpty())
        throw Failure(QStringLiteral("no fundAccounts found"));
    QVariantList offered;
    for (const PaymentMethod &method : offeredMethods()) {
        const FundAccount *usual = usualAmong(method.supportedFundAccounts);
        offered.append(toJson(Payment{{}, 0, method, usual ? *usual : method.supportedFundAccounts.value(0)}).toVariant());
    }
    const QVariantMap properties{
        {QStringLiteral("total"), total}, {QStringLiteral("paysBack"), rulesOf(type).clientSign > 0}, {QStringLiteral("offered"), offered}};
    const QVariant answer = co_await whileAlive(this, Forms::instance()->show(QStringLiteral("Pos/SplitBill"), properties));
    if (!answer.isValid())
        throw GivenUp();
    const QVariantMap division = answer.toMap();
    QList<Payment> payments;
    for (const QVariant &payment : division.value(QStringLiteral("payments")).toList())
        payments.append(fromJson<Payment>(Json::fromVariant(payment)));
    if (division.value(QStringLiteral("change")).toBool())
        giveChange(payments, total, m_session.settings().defaultPaymentMethod);
    payments.removeIf([](const Payment &payment) { return payment.value == 0; });
    for (Payment &payment : payments)
        if (payment.fundAccount.id.isEmpty())
            payment.fundAccount = co_await askForAccount({});
    co_return payments;
}

QCoro::Task<> Till::doPay(QString methodId)
{
    Action action(*this, OpenDocuments::Finishes);
    co_await action.freeze();
    if (action.document.lines.isEmpty())
        co_return;
    demandConfirmable(action.document);
    co_await action.findPlace();
    std::optional<PaymentMethod> method;
    for (const PaymentMethod &one : offeredMethods())
        if (one.id == methodId)
            method = one;
    if (method && method->clientRequired)
        co_await action.findClient();

    const double total = figuresOf(action.document).total;
    const QList<Payment> payments = co_await (method ? payWhole(*method, total) : split(action.document.type, total));
    m_documents.demandPaid(action.document, payments);
    if (needsClient(action.document, payments))
        co_await action.findClient();
    if (std::any_of(payments.begin(), payments.end(), [](const Payment &payment) { return payment.method.openDrawer; }))
        launch(Printing::of(m_session).openCashDrawer());
    const QList<Payment> leaving = leavingPayments(action.document, payments);
    if (leaving.isEmpty() || co_await whileAlive(this, checkFundBalances(leaving, action.replaced)))
        co_await book(action.document, action.known, payments, action.replaced);
}

QCoro::Task<> Till::doSubmitUnpaid()
{
    Action action(*this, OpenDocuments::Finishes);
    co_await action.freeze();
    if (action.document.lines.isEmpty())
        co_return;
    demandConfirmable(action.document);
    m_documents.demandPaid(action.document);
    co_await action.findPlace();
    co_await action.findClient();
    co_await book(action.document, action.known, {}, action.replaced);
}

/// Goes on without the page.
QCoro::Task<> Till::book(Document bill, std::optional<Document> known, QList<Payment> payments, QStringList replaced)
{
    const QPointer session = &m_session;
    const QPointer bills = m_documents.till();
    bills->sendOff(bill.key);
    emit finished();
    PaidBill paid;
    try {
        paid = co_await m_documents.pay(bill, payments, known, replaced);
    } catch (const std::exception &error) {
        reportError(error);
        OpenDocument *back = bills ? bills->takeBack(bill.key) : nullptr;
        if (const auto *changed = dynamic_cast<const ChangedElsewhere *>(&error); changed && back)
            back->merge(changed->stored);
        if (session)
            tellUnbooked(*session, bill, back != nullptr, error);
        throw GivenUp();
    }
    if (bills)
        bills->close(bill.key);
    if (!session)
        co_return;
    handOut(*session, paid);
    // What was scanned meanwhile comes to the next bill first: each new line takes the news about the last one away.
    if (bills)
        co_await bills->settle();
    if (session)
        tellBooked(*session, paid);
}

QCoro::Task<> Till::doConfirm()
{
    Action action(*this, OpenDocuments::Stores);
    co_await action.freeze();
    if (action.document.type != DocumentType::Sale || (action.document.lines.isEmpty() && !action.known)) // nothing was ever ordered
        co_return;
    action.document.by = Author(*m_session.user());
    action.document = co_await m_documents.sendToKitchens(action.document, action.known);
    if (action.bill())
        action.bill()->replace(action.document);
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
