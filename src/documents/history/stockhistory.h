#pragma once
#include "documents/history/historyrows.h"
#include "ledger/stock.h"

/// What documents did to the stock of an item in an inventory.
class StockHistoryRows : public HistoryRows
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString inventoryId MEMBER m_inventoryId NOTIFY wishChanged)
    Q_PROPERTY(QString itemId MEMBER m_itemId NOTIFY wishChanged)
public:
    using HistoryRows::HistoryRows;

    QVariant initial() const override { return showsStock() ? m_history.initial : QVariant(); }
    int count() const override { return int(m_history.movements.size()); }

    QHash<int, QByteArray> roleNames() const override;
    QVariant data(const QModelIndex &index, int role) const override;

private:
    enum Role { Title = Qt::UserRole, Client, Date, Change, Balance, CostPrice };
    static bool showsStock();
    bool mayRead() const override;
    QCoro::Task<> read() override;

    QString m_inventoryId, m_itemId;
    StockHistory m_history;
};
