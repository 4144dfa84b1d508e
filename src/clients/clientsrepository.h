#pragma once
#include "data/heavyrecords.h"
#include "data/repository.h"
#include "records/clients.h"

/// The clients. One whom documents name is only marked as deleted, so that they go on saying who owes the money.
class ClientsRepository : public Repository<Client>
{
public:
    using Repository::Repository;
    using Repository::remove;
    std::optional<Client> remove(DatabaseService &db, const Client &client) const override;

    /// As `readClientBalances`. Given up when the `page` has gone.
    QFuture<QHash<QString, double>> balances(const QStringList &ids, const QObject *page) const;
    /// The ids of their documents that aren't deleted.
    QFuture<QStringList> documentsOf(const QStringList &ids) const;
};
