#include "documents/bills/opendocument.h"
#include "base/dateformat.h"
#include "base/translator.h"
#include "data/readrecords.h"
#include "data/writerecords.h"
#include "documents/bills/editeddiscount.h"
#include "ledger/balances.h"
#include "ledger/stock.h"
#include "session/recordlists.h"
#include "session/session.h"
#include "ui/messages.h"

OpenDocument::OpenDocument(const Document &document, Session &session, QObject *parent)
    : QObject(parent), m_session(session), m_document(document)
{
    replace(document);
    follow(m_lines);
    follow(m_payments);
    connect(this, &OpenDocument::clientChanged, this, &OpenDocument::headerChanged); // its name says whose it is
    connect(this, &OpenDocument::stockDateChanged, this, &OpenDocument::headerChanged);
    if (!m_document.original.isEmpty()) {
        whenDocumentsChange([this](const auto &) { launch(showOriginal()); }); // it may have been deleted
        launch(showOriginal());
    }
    if (isVoucher() && hasClient() && session.hasPermission(PermissionKey::canShowClientsBalance)) {
        connect(this, &OpenDocument::clientChanged, this, [this] {
            m_clientBalance.clear();
            emit clientBalanceChanged();
            launch(showClientBalance());
        });
        whenDocumentsChange([this](const auto &) { launch(showClientBalance()); }); // he may have bought or paid
        launch(showClientBalance());
    }
    if (!isCount() || !session.hasPermission(PermissionKey::canShowQuantities))
        return;
    connect(this, &OpenDocument::lineTouched, this, [this] { launch(showStock(QStringList())); }); // it may be in another inventory now
    connect(this, &OpenDocument::stockDateChanged, this, [this] { launch(showStock({})); });
    whenDocumentsChange([this](const auto &items) { launch(showStock(items)); }); // each may have moved something
    launch(showStock({}));
}

void OpenDocument::follow(const QAbstractItemModel &rows)
{
    connect(&rows, &QAbstractItemModel::dataChanged, this, &OpenDocument::countFigures);
    connect(&rows, &QAbstractItemModel::rowsInserted, this, &OpenDocument::countFigures);
    connect(&rows, &QAbstractItemModel::rowsRemoved, this, &OpenDocument::countFigures);
}

Document OpenDocument::document() const
{
    Document document = m_document;
    document.discount = discountIn(document.discount);
    document.lines = m_lines.rows();
    document.payments = m_payments.rows();
    return document;
}

/// The ids of the lines that are sold for less than they may be.
static QSet<QString> lowLinesOf(const Document &document)
{
    QSet<QString> ids;
    if (!rulesOf(document.type).isSaleOrReturn())
        return ids;
    const QList<Figures> figures = figuresOfLines(document);
    for (qsizetype i = 0; i < figures.size(); ++i)
        if (isBelowMinimum(document.lines[i], figures[i].total))
            ids.insert(document.lines[i].id);
    return ids;
}

void OpenDocument::replace(const Document &stored)
{
    m_loaded = stored.id.isEmpty() ? std::nullopt : std::optional(stored);
    m_usualPayment.clear();
    showDocument(stored);
}

void OpenDocument::merge(const Document &stored)
{
    const Document merged = m_loaded ? withChanges(stored, *m_loaded, document()) : document();
    m_loaded = stored;
    showDocument(merged);
}

void OpenDocument::showDocument(const Document &document)
{
    m_document = document;
    m_document.lines.clear();
    m_document.payments.clear();
    m_replacing = true;
    m_lines.replace(document.lines);
    m_payments.replace(document.payments);
    m_lowLines = lowLinesOf(document);
    m_replacing = false;
    countFigures();
    emit clientChanged();
    emit destinationChanged();
}

QCoro::Task<> OpenDocument::showStock(std::optional<QStringList> changed)
{
    const QDateTime before = m_document.inventoryDate;
    const QHash<QString, QStringList> wanted = m_lines.withoutStock(changed);
    for (auto items = wanted.begin(); items != wanted.end(); ++items) {
        const int question = ++m_stockQuestions;
        for (const QString &id : items.value())
            m_askedFor[items.key() + id] = question;
        const QFuture<QHash<QString, double>> reading = m_session.worker().readOnDatabaseWorker(
            [inventory = items.key(), ids = items.value(), before](DatabaseService &db) { return readStock(db, inventory, ids, before); },
            this);
        const QHash<QString, double> stock = co_await whileAlive(this, reading);
        QStringList latest = items.value(); // the others are being read again
        latest.removeIf([&](const QString &id) { return m_askedFor.value(items.key() + id) != question; });
        m_lines.showStock(items.key(), latest, stock);
    }
}

QCoro::Task<> OpenDocument::showClientBalance()
{
    const QString id = m_document.client ? m_document.client->id : QString();
    if (id.isEmpty())
        co_return;
    const QFuture<double> reading =
        m_session.worker().readOnDatabaseWorker([id](DatabaseService &db) { return readClientBalances(db, {id}).value(id); }, this);
    const double balance = co_await whileLatest(this, &m_balanceQuestions, reading);
    if (!m_document.client || m_document.client->id != id)
        co_return;
    m_clientBalance = balance;
    emit clientBalanceChanged();
}

void OpenDocument::setBusy(bool busy)
{
    m_busy = busy;
    emit stateChanged();
}

void OpenDocument::countFigures()
{
    m_figures = figuresOf(document());
    tellLowPrices();
    emit figuresChanged();
    emit stateChanged();
}

void OpenDocument::tellLowPrices()
{
    if (m_replacing || m_figures.total < 0) // which the discount's field says
        return;
    const QSet<QString> before = std::exchange(m_lowLines, lowLinesOf(document()));
    QStringList names;
    for (const Line &line : m_lines.rows())
        if (m_lowLines.contains(line.id) && !before.contains(line.id))
            names.append(line.name);
    if (!names.isEmpty())
        Messages::instance()->showErrorToast(qtTrId("The price value is less than the minimum price of the item"), names.join(u'\n'));
}

QString OpenDocument::displayTitle() const
{
    const QString title = documentTitle(m_document);
    return m_document.client && !m_document.client->name.isEmpty()
               ? QStringLiteral("%1 (%2)").arg(title, Translator::isolated(m_document.client->name))
               : title;
}

QCoro::Task<> OpenDocument::showOriginal()
{
    const QFuture<std::optional<Document>> reading = m_session.worker().readOnDatabaseWorker(
        [id = m_document.original](DatabaseService &db) { return readById<Document>(db, id); }, this);
    m_original = co_await whileAlive(this, reading);
    if (m_original && m_original->deletedAt.isValid())
        m_original.reset();
    emit headerChanged();
}

QString countingDay(const Document &copy, const Document &original)
{
    const QDateTime date = copy.date.isValid() ? copy.date : QDateTime::currentDateTime();
    if (rulesOf(copy.type).rows == DocumentRows::StockLines || date.date() == original.date.date())
        return {};
    return Translator::filled(qtTrId("counts on {day}"),
                              {{QStringLiteral("day"), formatDateTime(date, Translator::instance().locale(), QStringLiteral("yMMMMd"))}});
}

QString OpenDocument::copyNote() const
{
    if (!m_original)
        return {};
    const QString label = documentLabel(m_original->type, m_original->number);
    const QString note = Translator::filled(qtTrId("a copy beside {document}"), {{QStringLiteral("document"), label}});
    return (note + u'\n' + countingDay(m_document, *m_original)).trimmed();
}

QString OpenDocument::partyLabel() const
{
    if (rules().party == DocumentParty::Customer)
        return qtTrId("customer");
    return hasClient() ? qtTrId(rules().partyKey()) : QString();
}

/// What was counted or lost on an earlier day lay there or not when that day ended. Of today the confirmation tells the moment, and of what
/// stands in another one's place that does.
QDateTime OpenDocument::stockMomentOn(const QDateTime &date) const
{
    if (m_original && date == m_original->date)
        return m_original->inventoryDate;
    return date.isValid() && date.date() < QDate::currentDate() ? QDateTime(date.date(), QTime(23, 59)) : QDateTime();
}

void OpenDocument::setDate(const QVariant &date)
{
    const QDateTime now = QDateTime::currentDateTime(), before = m_document.date, followed = stockMomentOn(before);
    const QDate day = date.toDateTime().date();
    QDateTime moment;
    if (m_original && day == m_original->date.date())
        moment = m_original->date; // by which it stays in the shift of that
    else if (day.isValid())        // with its time: at midnight it would belong to another shift
        moment = std::min(now, QDateTime(day, before.isValid() ? before.time() : now.time()));
    set(&Document::date, moment, &OpenDocument::headerChanged);
    const bool isChosen = m_document.inventoryDate.isValid() && m_document.inventoryDate != followed;
    if (rules().rows == DocumentRows::StockLines && !isChosen) // the goods of a bill may come on another day than the bill
        set(&Document::inventoryDate, stockMomentOn(m_document.date), &OpenDocument::stockDateChanged);
}

void OpenDocument::setInventoryDate(const QVariant &date)
{
    const QDateTime now = QDateTime::currentDateTime(), time = date.toDateTime();
    const QDateTime minute(now.date(), QTime(now.time().hour(), now.time().minute()));
    set(&Document::inventoryDate, time.isValid() ? qMin(time, minute) : time, &OpenDocument::stockDateChanged);
}

/// A record for QML: empty where there is none.
template <class Record> static QVariantMap mapOf(const Record &record)
{
    return record.id.isEmpty() ? QVariantMap() : toJson(record).toVariant().toMap();
}

template <class Record> static Record recordOf(const QVariantMap &map)
{
    return map.isEmpty() ? Record() : fromJson<Record>(Json::fromVariant(map));
}

QVariant OpenDocument::client() const { return m_document.client ? mapOf(*m_document.client) : QVariantMap(); }
QVariant OpenDocument::inventory() const { return mapOf(m_document.inventory); }
QVariant OpenDocument::toFundAccount() const { return mapOf(m_document.toFundAccount); }
QVariantMap OpenDocument::discount() const { return shownDiscount(m_document.discount); }

void OpenDocument::setClient(const QVariant &client)
{
    set(&Document::client, client.toMap().isEmpty() ? Maybe<Client>() : recordOf<Client>(client.toMap()), &OpenDocument::clientChanged);
}

void OpenDocument::setInventory(const QVariant &inventory)
{
    set(&Document::inventory, recordOf<Inventory>(inventory.toMap()), &OpenDocument::destinationChanged);
}
void OpenDocument::setToFundAccount(const QVariant &account)
{
    const FundAccount before = m_document.toFundAccount;
    set(&Document::toFundAccount, recordOf<FundAccount>(account.toMap()), &OpenDocument::destinationChanged);
    m_payments.giveWay(m_document.toFundAccount, before);
}

void OpenDocument::setDiscount(const QVariantMap &discount)
{
    if (!isPurchase() && !m_session.hasPermission(PermissionKey::canEditSalePrices))
        return;
    set(&Document::discount, Maybe(recordOf<Discount>(discount)), &OpenDocument::figuresChanged);
    countFigures();
}

double OpenDocument::unpaid() const { return toAmount(total() - sumOfAmounts(m_document.paymentDetails, &PaymentDetail::value)); }

bool OpenDocument::changed() const
{
    const Document now = document();
    return m_loaded ? now != *m_loaded
                    : !now.lines.isEmpty() || !now.payments.isEmpty() || !(now.title + now.externalNumber + now.notes).isEmpty();
}

void OpenDocument::addPayment(const QVariantMap &method, const QVariantMap &fundAccount, double value)
{
    if (!editable())
        return;
    Payment payment;
    payment.id = generateObjectId();
    payment.method = recordOf<PaymentMethod>(method);
    payment.fundAccount = recordOf<FundAccount>(fundAccount);
    payment.value = toAmount(value);
    m_payments.add(payment);
}

void OpenDocument::payBy(const QVariantMap &map)
{
    const auto method = recordOf<PaymentMethod>(map);
    double value = 0;
    if (const Payment first = m_payments.rows().value(0); !first.id.isEmpty() && first.id == m_usualPayment) {
        value = first.value;
        removePayment(0);
        const auto title = [](const PaymentMethod &method) { return qtTrId(method.title.toUtf8().constData()); };
        if (first.method.id != method.id) // somebody may mean to pay a part by each
            Messages::instance()->showInfoFlash(
                Translator::filled(qtTrId("{method} in place of {before}"), {{"method", title(method)}, {"before", title(first.method)}}));
    }
    QList<FundAccount> accounts = method.supportedFundAccounts;
    std::stable_partition(accounts.begin(), accounts.end(),
                          [this](const FundAccount &account) { return account.id == m_session.settings().defaultFundAccount; });
    const auto other = std::find_if(accounts.begin(), accounts.end(),
                                    [this](const FundAccount &account) { return account.id != m_document.toFundAccount.id; });
    if (other == accounts.end() && !accounts.isEmpty())
        setToFundAccount(QVariantMap()); // the method has no other, so the user says anew where the money goes
    addPayment(map, mapOf(other != accounts.end() ? *other : accounts.value(0)), value);
}

void OpenDocument::payAsUsual() { perform(doPayAsUsual()); }

QCoro::Task<> OpenDocument::doPayAsUsual()
{
    const QFuture<std::optional<PaymentMethod>> reading = m_session.worker().readOnDatabaseWorker(
        [id = m_session.settings().defaultPaymentMethod](DatabaseService &db) { return readById<PaymentMethod>(db, id); });
    const std::optional<PaymentMethod> usual = co_await whileAlive(this, reading);
    if (!usual || !usual->enabled || usual->deletedAt.isValid() || !m_payments.rows().isEmpty())
        co_return;
    payBy(mapOf(*usual));
    m_usualPayment = m_payments.rows().value(0).id;
}

void OpenDocument::correct(const QString &voucher)
{
    m_corrected = voucher;
    perform(doCorrect());
}

QCoro::Task<> OpenDocument::doCorrect()
{
    const QFuture<std::optional<Document>> reading =
        m_session.worker().readOnDatabaseWorker([id = m_corrected](DatabaseService &db) { return readById<Document>(db, id); });
    const std::optional<Document> before = co_await whileAlive(this, reading);
    if (!before) {
        co_await doPayAsUsual();
        co_return;
    }
    Document anew = copyOf(*before, before->date);
    anew.key = m_document.key;
    anew.by = m_document.by;
    anew.externalNumber = before->externalNumber;
    m_loaded = anew; // nobody has changed anything yet
    showDocument(anew);
    if (anew.payments.size() == 1)
        m_usualPayment = anew.payments.first().id;
}

void OpenDocument::setPaymentValue(int row, double value)
{
    if (editable())
        m_payments.set(row, &Payment::value, toAmount(value));
}

void OpenDocument::setPaymentAccount(int row, const QVariantMap &fundAccount)
{
    if (editable())
        m_payments.set(row, &Payment::fundAccount, recordOf<FundAccount>(fundAccount));
}

void OpenDocument::removePayment(int row)
{
    if (editable())
        m_payments.remove(row);
}
