#include "cash/accounts/fundaccountsrepository.h"

std::optional<FundAccount> FundAccountsRepository::remove(DatabaseService &db, const FundAccount &account) const
{
    static constexpr Place transfers{"Documents", "toFundAccount"};
    if (!isNamed(db, transfers, account.id) || isUsed<FundAccount>(db, account.id))
        return removeRecord(db, account); // which says why one in use stays
    db.execute("UPDATE FundAccounts SET deletedAt = ? WHERE id = ?", QDateTime::currentDateTime(), account.id);
    return {};
}

QFuture<QHash<QString, double>> FundAccountsRepository::balances(const ConfirmedIn &period, const QObject *page) const
{
    return worker().readOnDatabaseWorker([period](DatabaseService &db) { return readFundBalances(db, period); }, page);
}
