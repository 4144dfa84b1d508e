#include "documents/stockholder.h"
#include "base/outcome.h"
#include "ledger/stock.h"
#include "session/session.h"

static QVariantMap toMap(const StockMovement &movement, bool showsCosts)
{
    QString title = qtTrId(documentTypeLabelKey(movement.type).toUtf8().constData());
    if (movement.number)
        title += QStringLiteral(" (%1)").arg(*movement.number);
    return {{"title", title},
            {"client", movement.clientName},
            {"date", movement.date},
            {"change", movement.change},
            {"balance", movement.balance},
            {"costPrice", showsCosts ? QVariant(movement.costPrice) : QVariant()}};
}

/// Only what the user may know.
static QVariantMap readFigures(DatabaseService &db, const QString &inventoryId, const QString &itemId, const Permissions &rights)
{
    if (!itemId.isEmpty())
        return {{"quantity", readStock(db, inventoryId, {itemId}).value(itemId)}};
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
    const auto read = [inventoryId = m_inventoryId, itemId = m_itemId, withHistory = m_withHistory, from = m_from.toDateTime(),
                       to = m_to.toDateTime(), rights = user ? user->role.permissions : Permissions()](DatabaseService &db) {
        QVariantMap figures = readFigures(db, inventoryId, itemId, rights);
        if (withHistory) {
            const StockHistory history = readStockHistory(db, inventoryId, itemId, from, to);
            QVariantList movements;
            for (const StockMovement &movement : history.movements)
                movements.append(toMap(movement, rights.contains(PermissionKey::canShowCostPrices)));
            figures.insert({{"initial", history.initial}, {"movements", movements}});
        }
        return figures;
    };
    const QFuture<QVariantMap> reading = Session::instance()->worker().readOnDatabaseWorker(read, request);
    const Outcome<QVariantMap> figures = co_await outcomeOf(reading);
    if (!request)
        co_return;
    m_figures = figures.error.isEmpty() ? QVariant(figures.value) : QVariant();
    m_error = figures.error;
    emit changed();
}
