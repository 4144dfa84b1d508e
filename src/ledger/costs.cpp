#include "ledger/costs.h"
#include "data/columns.h"
#include "data/heavyrecords.h"
#include "ledger/ledgersql.h"
#include "ledger/stock.h"

/// A purchase of an item, or a return, of which quantity and sum are below zero.
struct Delivery
{
    double quantity = 0, sum = 0;
    double price = 0, before = 0; ///< of a piece, and what that had cost until then, if it was known
    QDateTime moved;              ///< when the goods did
    QString confirmed, deleted;   ///< as the database compares them
    bool isAsked = false;

    bool isGone() const { return !deleted.isEmpty(); }
};

/// The sign keeps the engine from looking at all purchases.
static const QByteArray &boughtSql()
{
    static const QByteArray sql = "d.submittedAt IS NOT NULL AND +d.type IN " + typesSql(&DocumentRules::changesCosts);
    return sql;
}

/// As they were confirmed: all of an item, or only those that are asked for.
static QList<Delivery> readDeliveries(DatabaseService &db, const QString &itemId, const QStringList &documentIds, bool areAll)
{
    static const QByteArray sql = filledSql(R"(
        SELECT {sign} * sum(l.quantity), {sign} * sum(l.quantity * ({price})), {price}, l.costPrice, ifnull(d.inventoryDate, d.date),
            d.submittedAt, d.deletedAt, d.id IN (SELECT value FROM json_each(?2)), min(l.rowid)
        FROM DocumentItems l CROSS JOIN Documents d ON d.id = l.documentId {priceOfLine}
        WHERE l.itemId = ?1 AND (?3 OR l.documentId IN (SELECT value FROM json_each(?2))) AND {bought}
        GROUP BY d.id ORDER BY d.submittedAt, d.rowid)",
                                            {{"sign", signSql(&DocumentRules::stockSign)},
                                             {"price", afterDiscountSql("p.value", "p.discount")},
                                             {"priceOfLine", priceOfLineSql},
                                             {"bought", boughtSql()}});
    QList<Delivery> deliveries;
    for (Statement row = db.selectWithArguments(sql, itemId, documentIds, areAll); row.next();) {
        Delivery &delivery = deliveries.emplaceBack();
        readRow(row, delivery.quantity, delivery.sum, delivery.price, delivery.before, delivery.moved, delivery.confirmed, delivery.deleted,
                delivery.isAsked);
    }
    return deliveries;
}

/// What a piece costs once goods have come to those that lay there, or have left them.
static double averageCost(double cost, double stock, const Delivery &goods)
{
    const double lay = std::max(0.0, stock), left = lay + goods.quantity, value = lay * cost + goods.sum;
    const bool isShared = goods.quantity > 0 || (left > 0 && toAmount(value) > 0); // a return may leave nothing of either
    return isShared ? value / left : cost;
}

static ItemCosts newCosts(const Item &item, double stock, const Delivery &delivery)
{
    return {item, averageCost(item.costPrice, stock - delivery.quantity, delivery),
            delivery.quantity < 0 ? item.costPrice : delivery.price};
}

/// Whether a copy says the same as what it has just replaced.
static bool isUnchanged(const QList<Delivery> &deliveries, const QString &newest)
{
    double quantity = 0, sum = 0;
    for (const Delivery &delivery : deliveries)
        if (delivery.isAsked && !(delivery.isGone() && delivery.deleted < newest)) {
            quantity += delivery.isGone() ? -delivery.quantity : delivery.quantity;
            sum += delivery.isGone() ? -delivery.sum : delivery.sum;
        }
    return toAmount(quantity) == 0 && toAmount(sum) == 0;
}

static ItemCosts correctedCosts(DatabaseService &db, const Item &item, QList<Delivery> deliveries)
{
    const auto asked = std::find_if(deliveries.cbegin(), deliveries.cend(), [](const Delivery &delivery) { return delivery.isAsked; });
    // What it had cost is wrong where another mistake counted then, or what moved later.
    auto first = asked;
    for (auto earlier = first; earlier != deliveries.cbegin();)
        if ((--earlier)->deleted >= first->confirmed || earlier->moved > asked->moved)
            first = earlier;
    const QString since = first->confirmed;
    const bool isLeft = std::any_of(deliveries.cbegin(), deliveries.cend(),
                                    [](const Delivery &delivery) { return !delivery.isGone() && delivery.quantity > 0; });
    const double before = first->before > 0 || isLeft ? first->before : item.costPrice;

    deliveries.removeIf([](const Delivery &delivery) { return delivery.isGone(); });
    std::stable_sort(deliveries.begin(), deliveries.end(),
                     [](const Delivery &one, const Delivery &other) { return one.moved < other.moved; });
    ItemCosts costs{item, before, before};
    double together = 0; // what came at the same moment before, which the stock of that moment doesn't have yet
    for (qsizetype i = 0; i < deliveries.size(); ++i) {
        const Delivery &delivery = deliveries.at(i);
        together = i > 0 && deliveries.at(i - 1).moved == delivery.moved ? together + deliveries.at(i - 1).quantity : 0;
        if (delivery.quantity > 0)
            costs.newest = delivery.price;
        if (delivery.confirmed < since)
            continue;
        // Each asks for the stock of its time, and what lay there before the last dozen is sold.
        const double stock = i + 12 < deliveries.size() ? 0 : readTotalStock(db, {item.id}, delivery.moved).value(item.id) + together;
        costs.average = averageCost(costs.average, stock, delivery);
    }
    return costs;
}

QList<ItemCosts> readItemCosts(DatabaseService &db, const QStringList &documentIds)
{
    // A clock may have been ahead once.
    static const QByteArray asked = " WHERE d.id IN (SELECT value FROM json_each(?1)) AND " + boughtSql(),
                            findOlder = "SELECT 1 FROM Documents d" + asked +
                                        " AND (d.deletedAt IS NOT NULL OR EXISTS (SELECT 1 FROM Documents later WHERE"
                                        " later.submittedAt > d.submittedAt AND later.submittedAt <= ?2 AND +later.type IN " +
                                        typesSql(&DocumentRules::changesCosts) + "))",
                            findItems = "SELECT l.itemId FROM Documents d CROSS JOIN DocumentItems l ON l.documentId = d.id" + asked +
                                        " GROUP BY l.itemId ORDER BY min(l.rowid)";
    Statement last = db.selectWithArguments("SELECT max(d.submittedAt) FROM Documents d" + asked, documentIds);
    const QString newest = last.next() ? last.text(0) : QString();
    const bool isCorrection = db.selectWithArguments(findOlder, documentIds, QDateTime::currentDateTime()).next();
    QStringList ids;
    for (Statement row = db.selectWithArguments(findItems, documentIds); row.next();)
        ids.append(row.text(0));
    QHash<QString, Item> items; // some may be gone from the catalogue
    for (const Item &item : readByIds<Item>(db, ids))
        items.insert(item.id, item);
    const QHash<QString, double> stock = isCorrection ? QHash<QString, double>() : readTotalStock(db, ids);

    QList<ItemCosts> found;
    for (const QString &id : std::as_const(ids)) {
        const QList<Delivery> deliveries = readDeliveries(db, id, documentIds, isCorrection);
        if (!items.contains(id) || (isCorrection && isUnchanged(deliveries, newest)))
            continue;
        ItemCosts costs =
            isCorrection ? correctedCosts(db, items[id], deliveries) : newCosts(items[id], stock.value(id), deliveries.first());
        costs.average = roundTo3Decimals(costs.average);
        costs.newest = roundTo3Decimals(costs.newest);
        found.append(costs);
    }
    return found;
}
