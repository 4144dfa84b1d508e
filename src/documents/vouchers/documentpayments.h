#pragma once
#include "lists/recordrows.h"
#include "records/document.h"

/// The payments of an open voucher, by the keys of their fields: `value`, `method`, `fundAccount`.
class DocumentPayments : public RecordRows<Payment, QAbstractListModel>
{
public:
    void add(const Payment &payment) { insertRecords(int(m_rows.size()), {payment}); }
    template <class Value> void set(int row, Value Payment::*member, const Value &value)
    {
        if (row < 0 || row >= m_rows.size() || m_rows.at(row).*member == value)
            return;
        m_rows[row].*member = value;
        emit dataChanged(index(row), index(row));
    }
    /// Money never goes to the account that it comes from: where that one now receives, the account that received before pays.
    void giveWay(const FundAccount &receiving, const FundAccount &before)
    {
        if (receiving.id.isEmpty() || before.id.isEmpty() || before.id == receiving.id)
            return;
        for (int row = 0; row < m_rows.size(); ++row) {
            const Payment &payment = m_rows.at(row);
            const QList<FundAccount> &possible = payment.method.supportedFundAccounts;
            if (payment.fundAccount.id == receiving.id &&
                std::any_of(possible.begin(), possible.end(), [&](const FundAccount &account) { return account.id == before.id; }))
                set(row, &Payment::fundAccount, before);
        }
    }
    void remove(int row)
    {
        if (row >= 0 && row < m_rows.size())
            takeRow(row);
    }
    void replace(const QList<Payment> &payments) { replaceRows(payments); }
};
