#include "documents/history/stockhistory.h"
#include "session/session.h"

QHash<int, QByteArray> StockHistoryRows::roleNames() const
{
    return {{Title, "title"}, {Client, "client"}, {Date, "date"}, {Change, "change"}, {Balance, "balance"}, {CostPrice, "costPrice"}};
}

QVariant StockHistoryRows::data(const QModelIndex &index, int role) const
{
    if (!checkIndex(index, CheckIndexOption::IndexIsValid))
        return {};
    const StockMovement &movement = m_history.movements[index.row()];
    switch (role) {
    case Title: {
        const QString type = qtTrId(documentTypeLabelKey(movement.type).toUtf8().constData());
        return movement.number ? QStringLiteral("%1 (%2)").arg(type).arg(*movement.number) : type;
    }
    case Client: return movement.clientName;
    case Date: return movement.date;
    case Change: return movement.change;
    case Balance: return showsStock() ? movement.balance : QVariant();
    case CostPrice: return Session::instance()->hasPermission(PermissionKey::canShowCostPrices) ? QVariant(movement.costPrice) : QVariant();
    default: return {};
    }
}

bool StockHistoryRows::showsStock() { return Session::instance()->hasPermission(PermissionKey::canShowQuantities); }

bool StockHistoryRows::mayRead() const
{
    return !m_inventoryId.isEmpty() && !m_itemId.isEmpty() && Session::instance()->hasPermission(PermissionKey::canShowInventoryHistory);
}

QCoro::Task<> StockHistoryRows::read()
{
    const auto order = m_isNewestFirst ? Qt::DescendingOrder : Qt::AscendingOrder;
    return readInto(m_history, [=, inventory = m_inventoryId, item = m_itemId, from = m_period.value("from").toDateTime(),
                                to = m_period.value("to").toDateTime()](const std::optional<StockMovement> &last, const QObject *request) {
        return Session::instance()->worker().readOnDatabaseWorker(
            [=](DatabaseService &db) { return readStockHistory(db, inventory, item, from, to, order, last, pageSize); }, request);
    });
}
