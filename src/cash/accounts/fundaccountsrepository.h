#pragma once
#include "data/repository.h"
#include "ledger/balances.h"
#include "records/cash.h"

/// The fund accounts, with the money that lies in them.
class FundAccountsRepository : public Repository<FundAccount>
{
public:
    using Repository::Repository;

    /// By account. One that has never seen money is missing. Given up when the `page` has gone.
    QFuture<QHash<QString, double>> balances(const ConfirmedIn &period = {}, const QObject *page = nullptr) const;
};
