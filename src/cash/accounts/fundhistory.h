/*
 * Offers the movements of one fund account to QML as rows. The initial balance and the row count
 * are both taken from the same `FundHistory`, so they belong to the same reading.
 */
#pragma once
#include "documents/history/historyrows.h"
#include "ledger/balances.h"

/// What vouchers did to a fund account.
class FundHistoryRows : public HistoryRows
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString accountId MEMBER m_accountId NOTIFY wishChanged)
public:
    using HistoryRows::HistoryRows;

    // An invalid value rather than 0 when balances are hidden, so that a view can tell "not shown"
    // from an empty account.
    QVariant initial() const override { return showsBalance() ? m_history.initial : QVariant(); }
    int count() const override { return int(m_history.movements.size()); }

    QHash<int, QByteArray> roleNames() const override;
    QVariant data(const QModelIndex &index, int role) const override;

private:
    enum Role { Title = Qt::UserRole, Date, Method, Change, Balance };
    static bool showsBalance();
    bool mayRead() const override;
    QCoro::Task<> read() override;

    QString m_accountId;
    FundHistory m_history;
};
