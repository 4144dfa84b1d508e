#include "ledger/costs.h"
#include "ledger/documentsrepository.h"
#include "ledger/ledgersql.h"
#include "ledger/stock.h"
#include "records/documentfigures.h"

/// The one whose goods came last, as an older one may have been put right since.
static std::optional<double> newestPrice(DatabaseService &db, const QString &itemId)
{
    const QList<Line> lines =
        readRecords<Line>(db,
                          "WHERE itemId = ? AND documentId = (SELECT d.id FROM DocumentItems l JOIN Documents d ON d.id = l.documentId"
                          " WHERE l.itemId = ? AND type IS ? AND submittedAt IS NOT NULL AND d.deletedAt IS NULL"
                          " ORDER BY ifnull(inventoryDate, date) DESC, submittedAt DESC, d.rowid DESC LIMIT 1)",
                          itemId, itemId, DocumentType::Purchase);
    return lines.isEmpty() ? std::nullopt : std::optional(unitPrice(lines.first()));
}

QList<ItemCosts> readItemCosts(DatabaseService &db, const QStringList &documentIds)
{
    struct Change
    {
        double quantity = 0, sum = 0;
        std::optional<double> price; ///< of what has come
        QList<double> before;        ///< the costs before what has gone
    };
    QHash<QString, Change> changes;
    QStringList items; // in the order of the lines
    for (const Document &document : readDocuments(db, documentIds)) {
        if (!rulesOf(document.type).changesCosts() || !document.submittedAt.isValid())
            continue;
        const bool isGone = document.deletedAt.isValid();
        const int sign = rulesOf(document.type).stockSign * (isGone ? -1 : 1);
        for (const Line &line : document.lines) {
            if (!changes.contains(line.itemId))
                items.append(line.itemId);
            Change &change = changes[line.itemId];
            change.quantity += sign * line.quantity;
            change.sum += sign * line.quantity * unitPrice(line);
            if (isGone)
                change.before.append(line.costPrice);
            else if (!change.price)
                change.price = unitPrice(line);
        }
    }
    const QHash<QString, double> stock = readTotalStock(db, items);
    QList<ItemCosts> costs;
    for (const QString &id : std::as_const(items)) {
        const Change change = changes[id];
        const std::optional<Item> item = readById<Item>(db, id);
        if (!item ||
            (toAmount(change.quantity) == 0 && toAmount(change.sum) == 0)) // it is gone from the catalogue, or a copy says the same
            continue;
        const double known = change.before.value(0) > 0 ? change.before.first() : item->costPrice;
        const double newest = change.price ? *change.price : newestPrice(db, id).value_or(known);
        const double before = std::max(0.0, stock.value(id) - change.quantity), left = before + change.quantity;
        const double value = item->costPrice * before + change.sum;
        double average = left > 0 && value > 0 ? value / left : newest;
        if (!change.before.isEmpty()) {
            const auto [least, most] = std::ranges::minmax(change.before + QList{item->costPrice, newest});
            average = std::clamp(average, least, most);
        }
        costs.append({*item, roundTo3Decimals(average), roundTo3Decimals(newest)});
    }
    return costs;
}
