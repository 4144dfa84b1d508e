#pragma once
#include "lists/recordrows.h"
#include "records/document.h"

/// The payments of an open voucher, by the keys of their fields: `value`, `method`, `fundAccount`.
class DocumentPayments : public RecordRows<Payment, QAbstractListModel>
{
public:
    void add(Payment payment)
    {
        if (payment.id.isEmpty())
            payment.id = generateObjectId();
        insertRecords(int(m_rows.size()), {payment});
    }
    template <class Value> void set(int row, Value Payment::*member, const Value &value)
    {
        if (row < 0 || row >= m_rows.size() || m_rows.at(row).*member == value)
            return;
        m_rows[row].*member = value;
        emit dataChanged(index(row), index(row));
    }
    void remove(int row)
    {
        if (row >= 0 && row < m_rows.size())
            takeRow(row);
    }
    void replace(const QList<Payment> &payments) { replaceRows(payments); }
};
