#pragma once
#include "cash/accounts/fundaccountsrepository.h"
#include "lists/rowfigures.h"

/// The fund accounts. Beside the fields of an account, `balance` is the money in it, for those who may see that.
class FundAccountsList : public WithFigures<ListHolder<FundAccount>>
{
    Q_OBJECT
    /// In which the money of `balance` came and went, as `HistoryPeriodDialog` answers it; empty for all time, as pickers need it.
    Q_PROPERTY(QVariantMap period READ period WRITE setPeriod NOTIFY periodChanged)
    Q_PROPERTY(QVariantMap pagePeriod MEMBER m_pagePeriod NOTIFY pagePeriodChanged) ///< the one while the page of accounts is seen
    Q_PROPERTY(QVariantMap historyPeriod MEMBER m_historyPeriod NOTIFY historyPeriodChanged) ///< the one that was looked at last
public:
    /// Balances follow the list of documents.
    FundAccountsList(const FundAccountsRepository &accounts, const RecordKind &kind, const RecordList &documents);

    QVariantMap period() const { return m_period; }
    void setPeriod(const QVariantMap &period);

signals:
    void periodChanged();
    void pagePeriodChanged();
    void historyPeriodChanged();

private:
    QVariantMap m_period, m_pagePeriod, m_historyPeriod;
};
