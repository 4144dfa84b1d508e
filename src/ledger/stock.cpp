#include "ledger/stock.h"
#include "data/columns.h"
#include "ledger/ledgersql.h"

// In all queries ?1 is the inventory and ?2 the moment before which things count.

static const QByteArray &isCount()
{
    static const QByteArray sql = "d.type IN " + typesSql(&DocumentRules::setsStock);
    return sql;
}

/// When a document counts for the stock. Old ones may lack a time of their own for that.
static constexpr char at[] = "ifnull(d.inventoryDate, d.date)";

/// Lines that lie in the inventory, or that a transfer brings there.
static const QByteArray &movements()
{
    static const QByteArray sql = QByteArray(countsSql) + " AND (l.inventory IS ?1 OR d.inventory IS ?1 AND d.type IN "
        + typesSql([](const DocumentRules &rules) { return rules.party == DocumentParty::Inventory; }) + ") AND (?2 IS NULL OR " + at + " < ?2)";
    return sql;
}

static const QByteArray &change()
{
    static const QByteArray sql = "l.quantity * CASE WHEN d.type IN "
        + typesSql([](const DocumentRules &rules) { return rules.party == DocumentParty::Inventory; })
        + " THEN (d.inventory IS ?1) - (l.inventory IS ?1) ELSE " + signSql(&DocumentRules::stockSign) + " END";
    return sql;
}

/// `items` picks lines by their item. It is read twice, first for the counts, and by the index of items each time.
static QByteArray stockSql(const QByteArray &items)
{
    // A count is told by its time and, among those of one time, by when it was confirmed; SQLite takes `document` and `since`
    // from the row that has the maximum.
    return "WITH counted AS MATERIALIZED (SELECT l.itemId AS item, d.id AS document, " + QByteArray(at) + " AS since, max(" + at + " || d.submittedAt || d.id)"
           " FROM DocumentItems l JOIN Documents d ON d.id = l.documentId WHERE " + (items.isEmpty() ? "" : "+") + isCount() + " AND " + movements() + items + " GROUP BY l.itemId)"
           " SELECT l.itemId AS item, round(sum(" + change() + "), 6) AS quantity"
           " FROM DocumentItems l CROSS JOIN Documents d ON d.id = l.documentId LEFT JOIN counted ON counted.item = l.itemId WHERE " + movements() + items
           + " AND (counted.item IS NULL OR CASE WHEN " + isCount() + " THEN d.id = counted.document ELSE " + at + " >= counted.since END) GROUP BY l.itemId";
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
    static const QByteArray sql = stockSql(" AND l.itemId IN (SELECT value FROM json_each(?3))");
    return quantities(db.selectWithArguments(sql, inventoryId, before, itemIds));
}

QHash<QString, double> readWholeStock(DatabaseService &db, const QString &inventoryId, const QDateTime &before)
{
    static const QByteArray sql = stockSql({});
    return quantities(db.selectWithArguments(sql, inventoryId, before));
}

StockHistory readStockHistory(DatabaseService &db, const QString &inventoryId, const QString &itemId, const QDateTime &from, const QDateTime &to)
{
    // A count comes before what moved at the same time, as readStock() has it.
    static const QByteArray sql = "SELECT d.id, d.type, d.number, c.name, " + QByteArray(at) + " AS at, d.submittedAt, sum(" + change() + "), l.costPrice, max(l.rowid)"
        " FROM DocumentItems l CROSS JOIN Documents d ON d.id = l.documentId LEFT JOIN Clients c ON c.id = d.client"
        " WHERE l.itemId IS ?3 AND " + movements() + " GROUP BY d.id ORDER BY at, " + isCount() + " DESC, d.submittedAt, d.id";
    StockHistory history;
    double balance = 0;
    for (Statement row = db.selectWithArguments(sql, inventoryId, to.isValid() ? to.addMSecs(1) : to, itemId); row.next();) {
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
        const bool isCounted = rulesOf(movement.type).setsStock;
        movement.balance = balance = isCounted ? movement.change : balance + movement.change;
        if (from.isValid() && movement.date < from)
            history.initial = balance;
        else if (isCounted || movement.change != 0)
            history.movements.append(movement);
    }
    return history;
}

QList<LowStockEntry> readLowStock(DatabaseService &db, const QString &inventoryId)
{
    static const QByteArray watched = "minimumStock > 0 AND NOT isService AND deletedAt IS NULL";
    static const QByteArray sql = "WITH stock AS (" + stockSql(" AND l.itemId IN (SELECT id FROM Items WHERE " + watched + ")") + ")"
        " SELECT id, name, ifnull(stock.quantity, 0) AS left, minimumStock FROM Items LEFT JOIN stock ON stock.item = id"
        " WHERE " + watched + " AND left <= minimumStock ORDER BY left - minimumStock, name";
    QList<LowStockEntry> items;
    for (Statement row = db.selectWithArguments(sql, inventoryId, QString()); row.next();)
        items.append({row.text(0), row.text(1), row.real(2), row.real(3)});
    return items;
}
