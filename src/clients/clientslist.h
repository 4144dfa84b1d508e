#pragma once
#include "clients/clientsrepository.h"
#include "documents/lists/documentslist.h"
#include "lists/pagedlist.h"
#include "lists/rowfigures.h"

/// The clients that aren't deleted. Beside the fields of a client, views have his `balance`, for those who may see that: positive
/// when the shop owes, negative when he does.
class ClientsList : public PagedList<Client>
{
public:
    /// Balances follow the list of documents.
    ClientsList(const ClientsRepository &clients, const RecordKind &kind, DocumentsList &documents);

    /// A search also finds the names that lie in what was typed.
    RowsQuery query(const QVariantMap &where, const QString &searchText) const override;
    /// A new one starts with a phone number to fill in.
    QVariantMap record(const QString &id) const override;
    /// Asks what becomes of the clients' documents.
    void remove(const QStringList &ids) override;

protected:
    PagedRowsOf<Client> *makeRows() override;

private:
    QCoro::Task<> askAndRemove(QStringList ids);

    const ClientsRepository &m_clients;
    RowFigures m_balances;
};
