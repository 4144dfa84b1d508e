#include "ledger/stock.h"
#include "data/columns.h"
#include "ledger/ledgersql.h"

// In all queries ?1 is the inventory and ?2 the moment before which things count.

/// When a document counts for the stock. Old ones may lack a time of their own for that.
static constexpr char timeSql[] = "ifnull(d.inventoryDate, d.date)";

static const QByteArray &isCountSql()
{
    static const QByteArray sql = "d.type IN " + typesSql(&DocumentRules::setsStock);
    return sql;
}

/// The order in which movements happen, as texts: those of one time follow the counts of that time, and of these the one that was
/// confirmed last is the last.
static const QByteArray &momentSql()
{
    static const QByteArray sql = timeSql + (" || CASE WHEN " + isCountSql() + " THEN d.submittedAt || d.id ELSE '~' END");
    return sql;
}

static QByteArray transfersSql()
{
    return typesSql([](const DocumentRules &rules) { return rules.party == DocumentParty::Inventory; });
}

static const QByteArray &changeSql()
{
    static const QByteArray sql = "l.quantity * CASE WHEN d.type IN " + transfersSql() +
                                  " THEN (d.inventory IS ?1) - (l.inventory IS ?1) ELSE " + signSql(&DocumentRules::stockSign) + " END";
    return sql;
}

/// Lines that lie in the inventory, or that a transfer brings there.
static const QByteArray &movementsSql()
{
    static const QByteArray sql = " FROM DocumentItems l JOIN Documents d ON d.id = l.documentId WHERE " + QByteArray(countsSql) +
                                  " AND (l.inventory IS ?1 OR d.inventory IS ?1 AND d.type IN " + transfersSql() + ") AND (?2 IS NULL OR " +
                                  timeSql + " < ?2)";
    return sql;
}

/// For a few items their movements are kept while they are looked at twice; for a whole shop it is faster to read them again.
enum class Extent { FewItems, ManyItems };
static QByteArray stockSql(Extent extent, const QByteArray &items = {})
{
    return "WITH moved AS " + QByteArray(extent == Extent::FewItems ? "" : "NOT ") + "MATERIALIZED (SELECT l.itemId AS item, " +
           isCountSql() + " AS counts, " + momentSql() + " AS moment, " + changeSql() + " AS change" + movementsSql() + items +
           "),"
           " counted AS MATERIALIZED (SELECT item, max(moment) AS moment FROM moved WHERE counts GROUP BY item)"
           " SELECT moved.item, round(sum(change), 6) AS quantity FROM moved LEFT JOIN counted ON counted.item = moved.item"
           " WHERE counted.item IS NULL OR moved.moment >= counted.moment GROUP BY moved.item";
}

static QHash<QString, double> quantities(Statement row)
{
    QHash<QString, double> stock;
    while (row.next())
        stock.insert(row.text(0), row.real(1));
    return stock;
}

QHash<QString, double> readStock(DatabaseService &db, const QString &inventoryId, const QStringList &itemIds, const QDateTime &before)
{
    static const QByteArray sql = stockSql(Extent::FewItems, " AND l.itemId IN (SELECT value FROM json_each(?3))");
    return quantities(db.selectWithArguments(sql, inventoryId, before, itemIds));
}

QHash<QString, double> readTotalStock(DatabaseService &db, const QStringList &itemIds, const QDateTime &before)
{
    QHash<QString, double> total;
    for (Statement inventory = db.selectWithArguments("SELECT id FROM Inventories"); inventory.next();) {
        const QHash<QString, double> stock = readStock(db, inventory.text(0), itemIds, before);
        for (auto item = stock.begin(); item != stock.end(); ++item)
            total[item.key()] += item.value();
    }
    return total;
}

QHash<QString, double> readWholeStock(DatabaseService &db, const QString &inventoryId, const QDateTime &before)
{
    static const QByteArray sql = stockSql(Extent::ManyItems);
    return quantities(db.selectWithArguments(sql, inventoryId, before));
}

QList<StockedItem> readStockedItems(DatabaseService &db, const QString &inventoryId, const QDateTime &before)
{
    static const QByteArray sql = "WITH stock AS (" + stockSql(Extent::ManyItems) +
                                  ") SELECT i.id, i.groupId, i.name, ifnull(stock.quantity, 0), i.costPrice, " +
                                  afterDiscountSql("p.value", "p.discount") +
                                  " FROM Items i LEFT JOIN stock ON stock.item = i.id LEFT JOIN ItemPrices p ON p.id = i.defaultSalePrice"
                                  " WHERE NOT i.isService AND i.deletedAt IS NULL ORDER BY i.rowid";
    QList<StockedItem> items;
    for (Statement row = db.selectWithArguments(sql, inventoryId, before); row.next();)
        items.append({row.text(0), row.text(1), row.text(2), row.real(3), row.real(4), row.real(5)});
    return items;
}

StockValue readStockValue(DatabaseService &db, const QString &inventoryId)
{
    StockValue value;
    for (const StockedItem &item : readStockedItems(db, inventoryId)) {
        value.quantity += item.quantity;
        value.cost += item.totalCost();
        value.sale += item.totalSale();
    }
    return {std::round(value.quantity * 1e6) / 1e6, toAmount(value.cost), toAmount(value.sale)};
}

/// Says what was there after each movement, the oldest of which comes first.
static void addBalances(QList<StockMovement> &movements, double before)
{
    double balance = before;
    for (StockMovement &movement : movements) {
        balance = rulesOf(movement.type).setsStock ? movement.change : balance + movement.change;
        movement.balance = balance = std::round(balance * 1e6) / 1e6;
    }
}

StockHistory readStockHistory(DatabaseService &db, const QString &inventoryId, const QString &itemId, const QDateTime &from,
                              const QDateTime &to, Qt::SortOrder order, const std::optional<StockMovement> &last, int limit)
{
    const bool isForwards = order == Qt::AscendingOrder;
    // ?3 is the item, ?4 the start of the period, ?5 the limit, ?6 the document behind which the history goes on.
    const QByteArray sql = filledSql(R"(
        SELECT d.id, d.type, d.number, (SELECT name FROM Clients WHERE id = d.client), {time}, d.submittedAt, sum({change}) AS change,
            l.costPrice, max(l.rowid)
        {movements} AND l.itemId IS ?3 AND (?4 IS NULL OR {time} >= ?4) AND
            (?6 IS NULL OR ({moment}, d.submittedAt, d.id) {behind} (SELECT {moment}, d.submittedAt, d.id FROM Documents d WHERE d.id = ?6))
        GROUP BY d.id HAVING {isCount} OR round(change, 6) != 0
        ORDER BY {moment} {direction}, d.submittedAt {direction}, d.id {direction} LIMIT ?5)",
                                     {{"movements", movementsSql()},
                                      {"change", changeSql()},
                                      {"moment", momentSql()},
                                      {"time", timeSql},
                                      {"isCount", isCountSql()},
                                      {"behind", isForwards ? ">" : "<"},
                                      {"direction", isForwards ? "ASC" : "DESC"}});
    const QDateTime end = to.isValid() ? to.addMSecs(1) : to;
    QList<StockMovement> movements;
    for (Statement row = db.selectWithArguments(sql, inventoryId, end, itemId, from, limit, last ? last->documentId : QString());
         row.next();) {
        StockMovement movement;
        readColumn(row, 0, movement.documentId);
        readColumn(row, 1, movement.type);
        if (!row.isNull(2))
            readColumn(row, 2, movement.number);
        readColumn(row, 3, movement.clientName);
        readColumn(row, 4, movement.date);
        readColumn(row, 5, movement.submittedAt);
        readColumn(row, 6, movement.change);
        readColumn(row, 7, movement.costPrice);
        movements.append(movement);
    }

    const auto stockBefore = [&](const QDateTime &time) { return readStock(db, inventoryId, {itemId}, time).value(itemId); };
    const auto isCount = [](const StockMovement &movement) { return rulesOf(movement.type).setsStock; };
    StockHistory history;
    if (!last && from.isValid())
        history.initial = stockBefore(from);
    if (isForwards) {
        addBalances(movements, last ? last->balance : history.initial);
    } else {
        // What lies before a count follows from what was there before its time, as all else of that time stands behind the counts.
        std::reverse(movements.begin(), movements.end());
        const auto oldest = std::find_if(movements.begin(), movements.end(), isCount);
        double before = 0;
        if (oldest != movements.begin()) {
            before = oldest != movements.end() ? stockBefore(oldest->date)
                     : !last                   ? stockBefore(end)
                     : isCount(*last)          ? stockBefore(last->date)
                                               : last->balance - last->change;
            for (auto movement = movements.begin(); movement != oldest; ++movement)
                before -= movement->change;
        }
        addBalances(movements, before);
        std::reverse(movements.begin(), movements.end());
    }
    history.movements = movements;
    return history;
}

QList<LowStockEntry> readLowStock(DatabaseService &db, const QString &inventoryId)
{
    static const QByteArray watched = "minimumStock > 0 AND NOT isService AND deletedAt IS NULL";
    static const QByteArray sql =
        "WITH stock AS (" + stockSql(Extent::ManyItems, " AND l.itemId IN (SELECT id FROM Items WHERE " + watched + ")") +
        ")"
        " SELECT id, name, ifnull(stock.quantity, 0) AS left, minimumStock FROM Items LEFT JOIN stock ON stock.item = id"
        " WHERE " +
        watched + " AND left <= minimumStock ORDER BY left - minimumStock, name";
    QList<LowStockEntry> items;
    for (Statement row = db.selectWithArguments(sql, inventoryId, QString()); row.next();)
        items.append({row.text(0), row.text(1), row.real(2), row.real(3)});
    return items;
}
