#pragma once
#include "cash/fundaccountsrepository.h"
#include "lists/recordlist.h"

/// The fund accounts. Beside the fields of an account, `balance` is the money in it, for those who may see that. It is
/// undefined until it is known; `balanceError` says why it isn't. `balancePlaces` and `balanceDecimals` are the most digits that
/// any balance has before and after its point, so that all can stand in line.
class FundAccountsList : public ListHolder<FundAccount>
{
public:
    FundAccountsList(const FundAccountsRepository &accounts, const RecordKind &kind);

    QHash<int, QByteArray> roleNames() const override;
    QVariant data(const QModelIndex &index, int role) const override;
    void load() override;

private:
    enum { Balance = Qt::UserRole + 100, BalanceError, BalancePlaces, BalanceDecimals };
    QCoro::Task<> loadBalances();

    const FundAccountsRepository &m_accounts;
    std::optional<QHash<QString, double>> m_balances;
    QString m_balanceError;
    int m_places = 1, m_decimals = 0;
};
