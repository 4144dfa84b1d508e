#include "ledger/stock.h"
#include "data/columns.h"
#include "ledger/carrying.h"
#include "ledger/ledgersql.h"

/// A query with the pieces that all about the stock share. For them ?1 is the inventory, and ?2 the moment before which things count.
static QByteArray stockSql(const QByteArray &sql)
{
    return filledSql(
        sql,
        {
            // Lines that lie in the inventory, or that a transfer brings there.
            {"isMovement", "{counts} AND (l.inventory IS ?1 OR d.inventory IS ?1 AND {isTransfer}) AND (?2 IS NULL OR {time} < ?2)"},
            {"change", "l.quantity * CASE WHEN {isTransfer} THEN (d.inventory IS ?1) - (l.inventory IS ?1) ELSE {sign} END"},
            // The order in which movements happen, as texts: those of one time follow the counts of that time, and of these the one that
            // was confirmed last is the last.
            {"moment", "{time} || CASE WHEN {isCount} THEN d.submittedAt || d.id ELSE '~' END"},
            {"time", "ifnull(d.inventoryDate, d.date)"}, // old documents may lack a time of their own for that
            {"counts", countsSql},
            {"sign", signSql(&DocumentRules::stockSign)},
            {"isCount", "d.type IN " + typesSql(&DocumentRules::setsStock)},
            {"isTransfer", "d.type IN " + typesSql([](const DocumentRules &rules) { return rules.party == DocumentParty::Inventory; })},
        });
}

/// Items that are asked for, each with the document before which its lines end.
using AskedItems = QMap<QString, QString>;
static constexpr char someItems[] = "SELECT key AS item, value AS upTo FROM json_each(?4)";
static constexpr char allItems[] = "SELECT id AS item, '~' AS upTo FROM Items WHERE ?4 IS NULL";

/// What follows from each item's last sum, which counts as one movement, and from what has moved since. Only sums of what moved before ?3
/// are taken. `columns` and `rest` belong to the last part of the query.
struct MovedQuery
{
    explicit MovedQuery(const QByteArray &columns, const QByteArray &rest = {})
        : ofSome(make(someItems, columns, rest)), ofAll(make(allItems, columns, rest))
    {}
    const QByteArray ofSome, ofAll;

private:
    static QByteArray make(const QByteArray &asked, const QByteArray &columns, const QByteArray &rest)
    {
        return stockSql(filledSql(R"(
            WITH asked AS MATERIALIZED ({asked}),
            carried AS MATERIALIZED (
                SELECT asked.item, asked.upTo, ifnull(sum.upTo, '') AS since, value, counted, latest
                FROM asked LEFT JOIN CarriedStock sum ON sum.rowid = (
                    SELECT rowid FROM CarriedStock s WHERE s.owner = asked.item AND s.upTo <= asked.upTo AND inventory IS ?1 AND run IS NULL
                        AND (?2 IS NULL OR latest < ?2) AND (?3 IS NULL OR latest < ?3) ORDER BY s.upTo DESC LIMIT 1)),
            moved AS MATERIALIZED (
                SELECT item, true AS counts, counted AS moment, value AS change, latest FROM carried WHERE value IS NOT NULL
                UNION ALL SELECT carried.item, {isCount}, {moment}, {change}, NULL FROM carried
                CROSS JOIN DocumentItems l ON l.itemId = carried.item AND l.documentId >= since AND l.documentId < carried.upTo
                CROSS JOIN Documents d ON d.id = l.documentId WHERE {isMovement}),
            counted AS MATERIALIZED (
                SELECT item, max(moment) AS moment,
                    max(moment) > max(CASE WHEN latest IS NOT NULL THEN moment END) AND max(moment) < max(latest) AS isAmidSum
                FROM moved WHERE counts GROUP BY item)
            SELECT moved.item, counted.moment, isAmidSum, {columns}
            FROM moved LEFT JOIN counted ON counted.item = moved.item {rest} GROUP BY moved.item)",
                                  {{"asked", asked}, {"columns", columns}, {"rest", rest}}));
    }
};

/// Hands each item's row to `read`; of all items where none are named. A count that was dated back to a time amid a sum says what was
/// there then: such an item is read again, with a sum from before it.
template <class Read>
static void readMoved(DatabaseService &db, const MovedQuery &query, const QString &inventoryId, const QDateTime &before,
                      const AskedItems &items, const Read &read, const QString &sumsBefore = {})
{
    const QString asked = items.isEmpty() ? QString() : toJsonObject(items);
    QList<std::pair<QString, QString>> again;
    for (Statement row = db.selectWithArguments(items.isEmpty() ? query.ofAll : query.ofSome, inventoryId, before, sumsBefore, asked);
         row.next();)
        if (row.integer(2) != 0)
            again.append({row.text(0), row.text(1)});
        else
            read(row);
    for (const auto &[item, counted] : std::as_const(again))
        readMoved(db, query, inventoryId, before, {{item, items.value(item, QStringLiteral("~"))}}, read, counted);
}

/// Carries the stock of some items forward, in all inventories.
class CarryingStock : public CarryingEach
{
public:
    explicit CarryingStock(const QStringList &items, int rowsOfStep = ::rowsOfStep)
        : CarryingEach({"CarriedStock", "DocumentItems WHERE itemId = ?1", "documentId", "Inventories", &CarriedUpTo::id}, items,
                       rowsOfStep)
    {}

    void addUp(DatabaseService &db, const QString &) override
    {
        static const MovedQuery query("sum(CASE WHEN counted.moment IS NULL OR moved.moment >= counted.moment THEN change ELSE 0 END),"
                                      " max(ifnull(latest, moved.moment))");
        if (m_ends.isEmpty())
            return;
        for (Statement inventory = db.selectWithArguments("SELECT id FROM Inventories"); inventory.next();)
            readMoved(db, query, inventory.text(0), {}, m_ends, [&](const Statement &row) {
                m_sums.append({row.text(0), inventory.text(0), row.real(3), row.text(1), row.text(4)});
            });
    }
};

void carryStockForward(DatabaseService &db, const QStringList &itemIds, int rowsOfStep, const Meanwhile &meanwhile)
{
    CarryingStock sums(itemIds, rowsOfStep);
    carryForwardNow(db, sums, meanwhile);
}

/// When the lines since the last sums have become many, all items that have any are carried forward together: in the whole shop's stock
/// most lines are of goods that seldom move.
static void carryWhatHasMoved(DatabaseService &db, const QStringList &itemIds)
{
    if (!db.worker)
        return;
    static constexpr int many = 256;
    static constexpr char sql[] = R"(
        SELECT item, (SELECT count(*) FROM (SELECT 1 FROM DocumentItems WHERE itemId = asked.item AND documentId < ?2 AND
            documentId >= (SELECT ifnull(max(upTo), '') FROM CarriedStock WHERE owner = asked.item AND run IS NULL) LIMIT ?3)) AS lines
        FROM ({items}) AS asked WHERE lines > 0 ORDER BY lines DESC)";
    static const QByteArray ofSome = filledSql(sql, {{"items", "SELECT value AS item FROM json_each(?1)"}}),
                            ofAll = filledSql(sql, {{"items", "SELECT id AS item FROM Items WHERE ?1 IS NULL"}});
    const QString end = readCarriedUpTo(db).id;
    QStringList moved;
    qint64 sum = 0;
    for (Statement row = itemIds.isEmpty() ? db.selectWithArguments(ofAll, nullptr, end, many)
                                           : db.selectWithArguments(ofSome, itemIds, end, many);
         row.next(); sum += row.integer(1))
        moved.append(row.text(0));
    if (sum >= many)
        carryForward<CarryingStock>(db, moved);
}

/// Of all items where none are named.
static QHash<QString, double> readQuantities(DatabaseService &db, const QString &inventoryId, const QStringList &itemIds,
                                             const QDateTime &before)
{
    static const MovedQuery query("round(sum(change), 6)", "WHERE counted.item IS NULL OR moved.moment >= counted.moment");
    AskedItems items;
    for (const QString &item : itemIds)
        items.insert(item, QStringLiteral("~"));
    QHash<QString, double> stock;
    readMoved(db, query, inventoryId, before, items, [&](const Statement &row) { stock.insert(row.text(0), row.real(3)); });
    carryWhatHasMoved(db, itemIds);
    return stock;
}

QHash<QString, double> readStock(DatabaseService &db, const QString &inventoryId, const QStringList &itemIds, const QDateTime &before)
{
    return itemIds.isEmpty() ? QHash<QString, double>() : readQuantities(db, inventoryId, itemIds, before);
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
    return readQuantities(db, inventoryId, {}, before);
}

QList<StockedItem> readStockedItems(DatabaseService &db, const QString &inventoryId, const QDateTime &before)
{
    const QHash<QString, double> stock = readWholeStock(db, inventoryId, before);
    static const QByteArray sql = "SELECT i.id, i.groupId, i.name, i.costPrice, " + afterDiscountSql("p.value", "p.discount") +
                                  " FROM Items i LEFT JOIN ItemPrices p ON p.id = i.defaultSalePrice"
                                  " WHERE NOT i.isService AND i.deletedAt IS NULL ORDER BY i.rowid";
    QList<StockedItem> items;
    for (Statement row = db.selectWithArguments(sql); row.next();)
        items.append({row.text(0), row.text(1), row.text(2), stock.value(row.text(0)), row.real(3), row.real(4)});
    return items;
}

QDateTime readStockMoment(DatabaseService &db, const Document &document, const QDateTime &now)
{
    // With what is deleted: it may come back. Hardly ever is there anything ahead of the clock.
    static const QByteArray sql = stockSql(R"(
        SELECT {time}, l.itemId, l.inventory, d.inventory FROM Documents d CROSS JOIN DocumentItems l ON l.documentId = d.id
        WHERE d.type = ?1 AND {time} >= ?2 AND d.submittedAt IS NOT NULL ORDER BY {time} DESC)");
    QSet<std::pair<QString, QString>> goods; // where they lie
    for (const Line &line : document.lines)
        for (const QString &inventory : {line.inventory.id, document.inventory.id})
            if (!inventory.isEmpty())
                goods.insert({line.itemId, inventory});
    const bool isCount = rulesOf(document.type).setsStock;
    QDateTime moment = now;
    for (const DocumentType type :
         documentTypesWhere([&](const DocumentRules &rules) { return isCount ? rules.hasLines() : rules.setsStock; }))
        for (Statement row = db.selectWithArguments(sql, type, moment); row.next();)
            if (goods.contains({row.text(1), row.text(2)}) || goods.contains({row.text(1), row.text(3)})) {
                moment = momentBehind(row.text(0));
                break;
            }
    return moment;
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

/// Documents from `documentId` on, and what happened behind `moment`: all that an item's sum doesn't hold.
struct BehindSum
{
    QString documentId = QStringLiteral(""), moment = QStringLiteral("");
};

/// The newest first, and at last what no sum holds: all.
static QList<BehindSum> readBehindSums(DatabaseService &db, const QString &inventoryId, const QString &itemId)
{
    QList<BehindSum> places;
    for (Statement row = db.selectWithArguments("SELECT upTo, latest FROM CarriedStock WHERE owner IS ? AND inventory IS ? AND run IS NULL"
                                                " ORDER BY upTo DESC",
                                                itemId, inventoryId);
         row.next();)
        places.append({row.text(0), row.text(1)});
    places.append(BehindSum());
    return places;
}

/// A page of movements without their balances, in the order that is asked for. Documents have no order in time, so that all lines are read
/// but those that a sum holds and that lie before the page.
static QList<StockMovement> readMovements(DatabaseService &db, const QString &inventoryId, const QString &itemId, const QDateTime &from,
                                          const QDateTime &end, Qt::SortOrder order, const std::optional<StockMovement> &last, int limit)
{
    const bool isForwards = order == Qt::AscendingOrder;
    // ?3 is the item, ?4 the start of the period, ?5 the limit, ?6 the document behind which the history goes on, ?7 and ?8 a BehindSum.
    const QByteArray sql = stockSql(filledSql(R"(
        SELECT d.id, d.type, d.number, (SELECT name FROM Clients WHERE id = d.client), {time}, d.submittedAt, sum({change}) AS change,
            l.costPrice, max(l.rowid)
        FROM DocumentItems l CROSS JOIN Documents d ON d.id = l.documentId
        WHERE {isMovement} AND l.itemId IS ?3 AND l.documentId >= ?7 AND {moment} > ?8 AND (?4 IS NULL OR {time} >= ?4) AND
            (?6 IS NULL OR ({moment}, d.submittedAt, d.id) {behind} (SELECT {moment}, d.submittedAt, d.id FROM Documents d WHERE d.id = ?6))
        GROUP BY d.id HAVING {isCount} OR round(change, 6) != 0
        ORDER BY {moment} {direction}, d.submittedAt {direction}, d.id {direction} LIMIT ?5)",
                                              {{"behind", isForwards ? ">" : "<"}, {"direction", isForwards ? "ASC" : "DESC"}}));
    const QString start = isForwards && last ? toDateTimeText(last->date) : from.isValid() ? toDateTimeText(from) : QStringLiteral("");
    const QList<BehindSum> places = readBehindSums(db, inventoryId, itemId);
    QList<StockMovement> movements;
    for (qsizetype place = 0, step = 1;; place = std::min(place + step, places.size() - 1), step *= 2) {
        const BehindSum &behind = places[place];
        const bool holdsAll = behind.moment < start || place == places.size() - 1;
        if (isForwards && !holdsAll)
            continue;
        movements.clear();
        for (Statement row = db.selectWithArguments(sql, inventoryId, end, itemId, from, limit, last ? last->documentId : QString(),
                                                    behind.documentId, behind.moment);
             row.next();) {
            StockMovement movement;
            readRow(row, movement.documentId, movement.type, movement.number, movement.clientName, movement.date, movement.submittedAt,
                    movement.change, movement.costPrice);
            movements.append(movement);
        }
        if (holdsAll || movements.size() == limit)
            return movements;
    }
}

StockHistory readStockHistory(DatabaseService &db, const QString &inventoryId, const QString &itemId, const QDateTime &from,
                              const QDateTime &to, Qt::SortOrder order, const std::optional<StockMovement> &last, int limit)
{
    const QDateTime end = to.isValid() ? to.addMSecs(1) : to;
    QList<StockMovement> movements = readMovements(db, inventoryId, itemId, from, end, order, last, limit);

    const auto stockBefore = [&](const QDateTime &time) { return readStock(db, inventoryId, {itemId}, time).value(itemId); };
    const auto isCount = [](const StockMovement &movement) { return rulesOf(movement.type).setsStock; };
    StockHistory history;
    if (!last && from.isValid())
        history.initial = stockBefore(from);
    if (order == Qt::AscendingOrder) {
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
    QList<LowStockEntry> items;
    QStringList ids;
    for (Statement row = db.selectWithArguments("SELECT id, name, minimumStock FROM Items WHERE minimumStock > 0 AND NOT isService"
                                                " AND deletedAt IS NULL ORDER BY name");
         row.next();) {
        items.append({row.text(0), row.text(1), 0, row.real(2)});
        ids.append(items.last().itemId);
    }
    const QHash<QString, double> stock = readStock(db, inventoryId, ids);
    for (LowStockEntry &item : items)
        item.quantity = stock.value(item.itemId);
    items.removeIf([](const LowStockEntry &item) { return item.quantity > item.minimum; });
    std::stable_sort(items.begin(), items.end(), [](const LowStockEntry &one, const LowStockEntry &other) {
        return one.quantity - one.minimum < other.quantity - other.minimum;
    });
    return items;
}
