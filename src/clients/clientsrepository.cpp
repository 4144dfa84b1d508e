#include "clients/clientsrepository.h"
#include "ledger/balances.h"
#include "ledger/documentpage.h"

std::optional<Client> ClientsRepository::remove(DatabaseService &db, const Client &client) const
{
    static constexpr Place documents{"Documents", "client"};
    if (!isNamed(db, documents, client.id))
        return removeRecord(db, client);
    Client hidden = client;
    hidden.deletedAt = QDateTime::currentDateTime();
    return updateRecord(db, hidden);
}

QFuture<QHash<QString, double>> ClientsRepository::balances(const QStringList &ids, const QObject *page) const
{
    return worker().readOnDatabaseWorker([ids](DatabaseService &db) { return readClientBalances(db, ids); }, page);
}

QFuture<QStringList> ClientsRepository::documentsOf(const QStringList &ids) const
{
    return worker().runOnDatabaseWorker([ids](DatabaseService &db) {
        DocumentFilter filter;
        filter.clients = ids;
        return readDocumentIds(db, filter);
    });
}
