#pragma once
#include "data/databaseservice.h"
#include "records/document.h"
#include "records/money.h"
#include <QHash>

// Stock isn't stored: it follows from the lines of confirmed documents. An item's latest count says what was there, and what
// has moved since adds to it. These run on a thread of the database, inside a task.

/// What lies in an inventory of some items, by their ids. Items that have never moved there are missing. `before` asks for an
/// earlier moment, whose own movements don't count yet.
QHash<QString, double> readStock(DatabaseService &db, const QString &inventoryId, const QStringList &itemIds, const QDateTime &before = {});

/// What there is of them in all inventories together.
QHash<QString, double> readTotalStock(DatabaseService &db, const QStringList &itemIds, const QDateTime &before = {});

/// The same as the first of all items. In a large shop this takes seconds.
QHash<QString, double> readWholeStock(DatabaseService &db, const QString &inventoryId, const QDateTime &before = {});

/// From when on the goods of a document count that is confirmed now, unless its user has chosen a moment: behind the last count of any of
/// them, and what is counted behind all that has moved, even where a clock was put back meanwhile.
QDateTime readStockMoment(DatabaseService &db, const Document &document, const QDateTime &now);

/// Reading does this by itself, when there is a worker that can do it later: see ledger/carrying.h.
void carryStockForward(DatabaseService &db, const QStringList &itemIds, int rowsOfStep, const std::function<void()> &meanwhile = {});

/// An item as it lies in an inventory, at what it has cost and at the shop's own price.
struct StockedItem
{
    QString itemId, group, name;
    double quantity = 0, costPrice = 0, salePrice = 0;
    double totalCost() const { return toAmount(quantity * costPrice); }
    double totalSale() const { return toAmount(quantity * salePrice); }
};
/// All goods of the catalogue, in its order, with those of which none is there.
QList<StockedItem> readStockedItems(DatabaseService &db, const QString &inventoryId, const QDateTime &before = {});

/// All that lies in an inventory, at what it has cost and at the shop's own prices.
struct StockValue
{
    double quantity = 0, cost = 0, sale = 0;
};
/// Like readWholeStock() this may take seconds.
StockValue readStockValue(DatabaseService &db, const QString &inventoryId);

/// What a document did to an item in an inventory.
struct StockMovement
{
    QString documentId;
    DocumentType type = DocumentType::Sale;
    std::optional<int> number;
    QString clientName;
    QDateTime date; ///< when it counted for the stock
    QDateTime submittedAt;
    double change = 0;  ///< of a count, what was counted
    double balance = 0; ///< what was there afterwards
    double costPrice = 0;
};

struct StockHistory
{
    double initial = 0;             ///< what was there at the start of the period; 0 where that has none
    QList<StockMovement> movements; ///< in the order that was asked for
};

/// A page of how the stock of an item came about: the first one of a period, or the one behind `last`, whose `initial` is left out. The
/// latest balance is what readStock() says for the end of the period.
StockHistory readStockHistory(DatabaseService &db, const QString &inventoryId, const QString &itemId, const QDateTime &from = {},
                              const QDateTime &to = {}, Qt::SortOrder order = Qt::AscendingOrder,
                              const std::optional<StockMovement> &last = {}, int limit = 100);

/// An item of which no more is left than there should be at least.
struct LowStockEntry
{
    QString itemId, name;
    double quantity = 0, minimum = 0;
};

/// Those that lack most come first.
QList<LowStockEntry> readLowStock(DatabaseService &db, const QString &inventoryId);
