#include "clients/clientslist.h"
#include "base/numbers.h"
#include "base/outcome.h"
#include "ledger/documentsrepository.h"
#include "ui/messages.h"

/// The clients in one view, with what they owe.
class ClientRows : public PagedRowsOf<Client>
{
public:
    explicit ClientRows(ClientsList &clients) : PagedRowsOf(clients), m_clients(clients)
    {
        connect(&clients, &ClientsList::balancesChanged, this, [this] {
            if (const int count = rowCount())
                emit dataChanged(index(0), index(count - 1), {Balance, BalanceError});
        });
    }

    QHash<int, QByteArray> roleNames() const override
    {
        QHash<int, QByteArray> names = PagedRowsOf::roleNames();
        names.insert({{Balance, "balance"}, {BalanceError, "balanceError"}});
        return names;
    }
    QVariant data(const QModelIndex &index, int role) const override
    {
        switch (role) {
        case Balance: return index.isValid() ? m_clients.balance(idAt(index.row())) : QVariant();
        case BalanceError: return m_clients.balanceError();
        default: return PagedRowsOf::data(index, role);
        }
    }

private:
    enum { Balance = Qt::UserRole + 100, BalanceError };
    ClientsList &m_clients;
};

ClientsList::ClientsList(const ClientsRepository &clients, const RecordKind &kind, RecordList &documents)
    : PagedList(clients, kind), m_clients(clients), m_documents(documents)
{
    for (const auto change : {&RecordList::added, &RecordList::edited, &RecordList::removed})
        connect(&documents, change, this, &ClientsList::renewBalances);
    connect(this, &RecordList::rightsChanged, this, &ClientsList::renewBalances);
}

PagedRowsOf<Client> *ClientsList::makeRows() { return new ClientRows(*this); }

RowsQuery ClientsList::query(const QVariantMap &where, const QString &searchText) const
{
    RowsQuery query = PagedList::query(where, {});
    query.where.add("deletedAt IS NULL");
    if (!searchText.isEmpty())
        query.where.addAny({"containsText(name, ?)", "name != '' AND containsText(?, name)"}, searchText);
    return query;
}

QVariantMap ClientsList::record(const QString &id) const
{
    QVariantMap client = PagedList::record(id);
    if (id.isEmpty())
        client.insert(QStringLiteral("contacts"), QVariantList{QVariantMap{{QStringLiteral("type"), enumText(ContactType::Phone)},
                                                                           {QStringLiteral("value"), QStringLiteral("")}}});
    return client;
}

QVariant ClientsList::balance(const QString &id)
{
    if (!isAllowed(QStringLiteral("canShowClientsBalance")))
        return {};
    const auto known = m_balances.constFind(id);
    if (known == m_balances.constEnd() || known->renewal != m_renewal) {
        m_wanted.insert(id);
        if (!m_isReading) {
            m_isReading = true;
            QTimer::singleShot(0, this, [this] { launch(readBalances()); }); // the other rows ask meanwhile
        }
    }
    return known == m_balances.constEnd() || !known->value ? QVariant() : *known->value;
}

/// Views go on showing the old ones until the new ones are there.
void ClientsList::renewBalances()
{
    ++m_renewal;
    emit balancesChanged();
}

QCoro::Task<> ClientsList::readBalances()
{
    const QPointer self = this;
    const QStringList ids = std::exchange(m_wanted, {}).values();
    const int renewal = m_renewal;
    const QFuture<QHash<QString, double>> reading = m_clients.balances(ids, this);
    const auto [balances, error] = co_await outcomeOf(reading);
    if (!self)
        co_return;
    m_isReading = false;
    m_balanceError = error;
    for (const QString &id : ids) {
        if (!error.isEmpty()) { // until documents change again
            m_balances.insert(id, {{}, renewal});
            continue;
        }
        const double balance = balances.value(id);
        const QString text = formatNumberTrimmed(balance);
        m_places = std::max(m_places, int(text.section(u'.', 0, 0).size()));
        m_decimals = std::max(m_decimals, int(text.section(u'.', 1).size()));
        m_balances.insert(id, {balance, renewal});
    }
    emit balancesChanged();
}

void ClientsList::planRemoval(const QStringList &ids) { perform(askAndRemove(ids)); }

QCoro::Task<> ClientsList::askAndRemove(QStringList ids)
{
    if (ids.isEmpty() || !co_await whileAlive(this, Messages::instance()->askForDeletion()))
        co_return;
    QStringList documents;
    if (isAllowed(QStringLiteral("canDeleteDocuments")))
        documents = co_await whileAlive(this, m_clients.documentsOf(ids));
    if (!documents.isEmpty()) {
        enum { Yes, No, Cancel };
        Messages::Question question;
        question.icon = QStringLiteral("files");
        question.text =
            ids.size() == 1 ? qtTrId("delete_client_documents_prompt_single") : qtTrId("delete_client_documents_prompt_multiple");
        question.answers = {
            Messages::yes(), {qtTrId("no"), QStringLiteral("x"), QStringLiteral("bad")}, {.text = qtTrId("cancel"), .harmless = true}};
        const Messages::Reply reply = co_await whileAlive(this, Messages::instance()->choose(question));
        if (reply.answer == Cancel)
            co_return;
        if (reply.answer == Yes) {
            co_await whileAlive(
                this, m_clients.worker().runOnDatabaseWorker([documents](DatabaseService &db) { markDocuments(db, documents, true); }));
            m_documents.refresh(documents);
        }
    }
    remove(ids);
}
