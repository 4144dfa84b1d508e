#include "ledger/costs.h"
#include "ledger/documentsrepository.h"
#include "ledger/ledgersql.h"
#include "ledger/stock.h"
#include "records/documentfigures.h"

static const QByteArray purchasesSql =
    " FROM DocumentItems l JOIN Documents d ON d.id = l.documentId WHERE l.itemId = ? AND type IS 'Purchase' AND " + QByteArray(countsSql);

/// The one whose goods came last, as an older one may have been put right since.
static std::optional<double> newestPrice(DatabaseService &db, const QString &itemId)
{
    const QList<Line> lines = readRecords<Line>(db,
                                                "WHERE itemId = ? AND documentId = (SELECT d.id" + purchasesSql +
                                                    " ORDER BY ifnull(inventoryDate, date) DESC, submittedAt DESC, d.rowid DESC LIMIT 1)",
                                                itemId, itemId);
    return lines.isEmpty() ? std::nullopt : std::optional(unitPrice(lines.first()));
}

/// How much of an item came since a moment, beside what some documents have brought.
static double boughtSince(DatabaseService &db, const QString &itemId, const QDateTime &moment, const QStringList &documentIds)
{
    Statement row = db.selectWithArguments("SELECT sum(l.quantity)" + purchasesSql +
                                               " AND ifnull(inventoryDate, date) >= ?"
                                               " AND d.id NOT IN (SELECT value FROM json_each(?))",
                                           itemId, moment, documentIds);
    row.next();
    return row.real(0);
}

QList<ItemCosts> readItemCosts(DatabaseService &db, const QStringList &documentIds)
{
    struct Goods
    {
        double quantity = 0, sum = 0;
    };
    struct Change
    {
        Item item;
        Goods come, gone;            ///< below zero where they were returned
        std::optional<double> price; ///< of what has come
        QList<double> before;        ///< the costs before what has gone, where they were known
    };
    QHash<QString, Change> changes;
    QStringList items; // in the order of the lines
    QDateTime since;   // when the first goods moved of which some have gone
    for (const Document &document : readDocuments(db, documentIds)) {
        if (!rulesOf(document.type).changesCosts() || !document.submittedAt.isValid())
            continue;
        const bool isGone = document.deletedAt.isValid();
        const int sign = rulesOf(document.type).stockSign;
        const QDateTime moved = document.inventoryDate.isValid() ? document.inventoryDate : document.date;
        if (isGone && (!since.isValid() || moved < since))
            since = moved;
        for (const Line &line : document.lines) {
            if (!line.item) // it is gone from the catalogue
                continue;
            if (!changes.contains(line.itemId))
                items.append(line.itemId);
            Change &change = changes[line.itemId];
            change.item = *line.item;
            Goods &goods = isGone ? change.gone : change.come;
            goods.quantity += sign * line.quantity;
            goods.sum += sign * line.quantity * unitPrice(line);
            if (!isGone && !change.price)
                change.price = unitPrice(line);
            else if (isGone && line.costPrice > 0)
                change.before.append(line.costPrice);
        }
    }
    const QHash<QString, double> stock = readTotalStock(db, items, since);
    QList<ItemCosts> costs;
    for (const QString &id : std::as_const(items)) {
        const auto &[item, come, gone, price, before] = changes[id];
        if (toAmount(come.quantity) == toAmount(gone.quantity) && toAmount(come.sum) == toAmount(gone.sum)) // a copy says the same
            continue;
        const double newest = price ? *price : newestPrice(db, id).value_or(before.value(0, item.costPrice));
        const double lay = since.isValid() ? std::max(0.0, stock.value(id)) + boughtSince(db, id, since, documentIds)
                                           : std::max(0.0, stock.value(id) - come.quantity);
        const double left = lay + come.quantity;
        const double value = item.costPrice * (lay + gone.quantity) - gone.sum + come.sum;
        double average = left > 0 && value > 0 ? value / left : newest;
        if (since.isValid()) {
            const auto [least, most] = std::ranges::minmax(before + QList{item.costPrice, newest});
            average = std::clamp(average, least, most);
        }
        costs.append({item, roundTo3Decimals(average), roundTo3Decimals(newest)});
    }
    return costs;
}
