#include "documents/stock/stockholder.h"
#include "base/outcome.h"
#include "ledger/stock.h"
#include "session/session.h"

/// Only what the user may know.
static QVariantMap readFigures(DatabaseService &db, const QString &inventoryId, const QString &itemId, const Permissions &rights)
{
    if (!itemId.isEmpty())
        return rights.contains(PermissionKey::canShowQuantities)
                   ? QVariantMap{{"quantity", readStock(db, inventoryId, {itemId}).value(itemId)}}
                   : QVariantMap();
    const StockValue value = readStockValue(db, inventoryId);
    QVariantMap figures;
    for (const auto &[right, name, figure] : {std::tuple(PermissionKey::canShowQuantities, "quantity", value.quantity),
                                              {PermissionKey::canShowCostPrices, "cost", value.cost},
                                              {PermissionKey::canShowSalePrices, "sale", value.sale}})
        if (rights.contains(right))
            figures.insert(QString::fromLatin1(name), figure);
    return figures;
}

QCoro::Task<> StockHolder::doLoad()
{
    m_request = std::make_unique<QObject>();
    const QPointer request = m_request.get();
    if (m_inventoryId.isEmpty())
        co_return;
    const std::optional<User> &user = Session::instance()->user(); // none while the page goes with the session
    const Outcome<QVariantMap> figures = co_await outcomeOf(Session::instance()->worker().readOnDatabaseWorker(
        [inventoryId = m_inventoryId, itemId = m_itemId, rights = user ? user->role.permissions : Permissions()](DatabaseService &db) {
            return readFigures(db, inventoryId, itemId, rights);
        },
        request));
    if (!request)
        co_return;
    m_figures = figures.error.isEmpty() ? QVariant(figures.value) : QVariant();
    m_error = figures.error;
    emit changed();
}
