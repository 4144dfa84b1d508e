/*
 * Reads the fund balances on the database worker for the `page` that asks.
 */
#include "cash/fundaccountsrepository.h"
#include "ledger/balances.h"

QFuture<QHash<QString, double>> FundAccountsRepository::balances(const QObject *page) const
{
    return worker().readOnDatabaseWorker([](DatabaseService &db) { return readFundBalances(db); }, page);
}
