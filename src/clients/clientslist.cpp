#include "clients/clientslist.h"
#include "base/translator.h"
#include "documents/lists/documentactions.h"
#include "ui/messages.h"

/// The clients in one view, with what they owe.
class ClientRows : public WithFigures<PagedRowsOf<Client>>
{
public:
    ClientRows(PagedList<Client> &clients, RowFigures &balances) : WithFigures(clients) { showFigures("balance", &balances); }
};

ClientsList::ClientsList(const ClientsRepository &clients, const RecordKind &kind, DocumentsList &documents)
    : PagedList(clients, kind), m_clients(clients),
      m_balances(
          *this, "canShowClientsBalance", [this](const QStringList &ids) { return m_clients.balances(ids, this); }, this)
{
    m_balances.follow(documents);
}

PagedRowsOf<Client> *ClientsList::makeRows() { return new ClientRows(*this, m_balances); }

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

void ClientsList::remove(const QStringList &ids) { perform(askAndRemove(ids)); }

QCoro::Task<> ClientsList::askAndRemove(QStringList ids)
{
    const QStringList own = co_await whileAlive(this, m_clients.documentsOf(ids));
    Messages::Question question;
    question.icon = QStringLiteral("files");
    question.text = ids.size() == 1 ? qtTrId("delete_client_documents_prompt_single") : qtTrId("delete_client_documents_prompt_multiple");
    question.detail = Translator::filled(qtTrId("documents to delete: {count}"), {{QStringLiteral("count"), own.size()}});
    question.answers = Messages::yesNoOrCancel();
    question.answers.first().enter = false; // which has just deleted the client
    const QStringList documents = co_await whileAlive(this, DocumentActions::askToDelete(own, question));
    co_await whileAlive(this, DocumentActions::markDeleted(documents, removal(ids)));
    showRemoved(ids);
}
