#include "cash/accounts/fundaccountslist.h"
#include "cash/accounts/fundperiod.h"

FundAccountsList::FundAccountsList(const FundAccountsRepository &accounts, const RecordKind &kind, const RecordList &documents)
    : WithFigures(accounts, kind)
{
    showFigures("balance", new RowFigures(*this, "canShowFundBalance", [this, &accounts](const QStringList &) {
                    return accounts.balances(fundPeriod(m_period), this);
                }));
    figures()->follow(documents);
}

void FundAccountsList::setPeriod(const QVariantMap &period)
{
    if (std::exchange(m_period, period) == period)
        return;
    figures()->forget();
    figures()->renew();
    emit periodChanged();
}
