#include "documents/opendocument.h"
#include "records/recordjson.h"
#include "session/session.h"

OpenDocument::OpenDocument(const Document &document, Session &session, QObject *parent) : QObject(parent), m_session(session), m_document(document)
{
    replace(document);
    follow(m_lines);
    follow(m_payments);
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
    document.lines = m_lines.rows();
    document.payments = m_payments.rows();
    return document;
}

void OpenDocument::replace(const Document &stored)
{
    m_document = stored;
    m_document.lines.clear();
    m_document.payments.clear();
    m_loaded = stored.id.isEmpty() ? std::nullopt : std::optional(stored);
    m_lines.replace(stored.lines);
    m_payments.replace(stored.payments);
    countFigures();
    emit headerChanged();
    emit clientChanged();
    emit destinationChanged();
}

void OpenDocument::setBusy(bool busy)
{
    m_busy = busy;
    emit stateChanged();
}

void OpenDocument::countFigures()
{
    m_figures = figuresOf(document());
    emit figuresChanged();
    emit stateChanged();
}

QString OpenDocument::partyLabel() const
{
    switch (rules().party) {
    case DocumentParty::Customer: return qtTrId("customer");
    case DocumentParty::Supplier: return qtTrId("vendor");
    case DocumentParty::Client: return qtTrId("client");
    default: return {};
    }
}

/// A record for QML: empty where there is none.
template <class Record>
static QVariantMap mapOf(const Record &record)
{
    return record.id.isEmpty() ? QVariantMap() : toJson(record).toVariant().toMap();
}

template <class Record>
static Record recordOf(const QVariantMap &map)
{
    return map.isEmpty() ? Record() : fromJson<Record>(Json::fromVariant(map));
}

QVariantMap OpenDocument::client() const { return m_document.client ? mapOf(*m_document.client) : QVariantMap(); }
QVariantMap OpenDocument::inventory() const { return mapOf(m_document.inventory); }
QVariantMap OpenDocument::toFundAccount() const { return mapOf(m_document.toFundAccount); }
QVariantMap OpenDocument::discount() const { return m_document.discount ? toJson(*m_document.discount).toVariant().toMap() : QVariantMap(); }

void OpenDocument::setClient(const QVariantMap &client)
{
    set(&Document::client, client.isEmpty() ? Maybe<Client>() : recordOf<Client>(client), &OpenDocument::clientChanged);
}

void OpenDocument::setInventory(const QVariantMap &inventory) { set(&Document::inventory, recordOf<Inventory>(inventory), &OpenDocument::destinationChanged); }
void OpenDocument::setToFundAccount(const QVariantMap &account) { set(&Document::toFundAccount, recordOf<FundAccount>(account), &OpenDocument::destinationChanged); }

void OpenDocument::setDiscount(const QVariantMap &map)
{
    const auto discount = recordOf<Discount>(map);
    set(&Document::discount, discount.value == 0 ? Maybe<Discount>() : discount, &OpenDocument::figuresChanged);
    countFigures();
}

double OpenDocument::unpaid() const { return toAmount(total() - sumOfAmounts(m_document.paymentDetails, &PaymentDetail::value)); }

bool OpenDocument::changed() const
{
    return m_loaded ? document() != *m_loaded : !m_lines.rows().isEmpty() || !m_payments.rows().isEmpty();
}

void OpenDocument::addPayment(const QVariantMap &method, const QVariantMap &fundAccount, double value)
{
    if (!editable())
        return;
    Payment payment;
    payment.method = recordOf<PaymentMethod>(method);
    payment.fundAccount = recordOf<FundAccount>(fundAccount);
    payment.value = toAmount(value);
    m_payments.add(payment);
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
