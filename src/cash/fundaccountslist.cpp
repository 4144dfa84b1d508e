/*
 * Shows the balance beside each fund account and renews it with the documents.
 */
#include "cash/fundaccountslist.h"

FundAccountsList::FundAccountsList(const FundAccountsRepository &accounts, const RecordKind &kind, const RecordList &documents)
    : WithFigures(accounts, kind)
{
    // The ids go unused, as `balances` takes none.
    showFigures("balance",
                new RowFigures(*this, "canShowFundBalance", [this, &accounts](const QStringList &) { return accounts.balances(this); }));
    figures()->follow(documents);
}
