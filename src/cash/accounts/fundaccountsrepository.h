#pragma once
#include "data/repository.h"
#include "ledger/balances.h"
#include "records/cash.h"

/// The fund accounts, with the money that lies in them. One that a deleted transfer names is only marked as deleted: it comes back with
/// the transfer.
class FundAccountsRepository : public Repository<FundAccount>
{
public:
    using Repository::Repository;
    using Repository::remove;
    QList<FundAccount> readAll(DatabaseService &db) const override { return readRecords<FundAccount>(db, "WHERE deletedAt IS NULL"); }
    std::optional<FundAccount> remove(DatabaseService &db, const FundAccount &account) const override;

    /// By account. One that has never seen money is missing. Given up when the `page` has gone.
    QFuture<QHash<QString, double>> balances(const ConfirmedIn &period = {}, const QObject *page = nullptr) const;
};
