#include "cash/accounts/fundaccountsrepository.h"

QFuture<QHash<QString, double>> FundAccountsRepository::balances(const ConfirmedIn &period, const QObject *page) const
{
    return worker().readOnDatabaseWorker([period](DatabaseService &db) { return readFundBalances(db, period); }, page);
}
