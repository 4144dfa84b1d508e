#pragma once
#include "data/databaseservice.h"
#include "records/catalogue.h"

/// What an item may cost once purchases and returns have come, or have gone again.
///
/// - The average starts from the item's cost of today and from what lies in all inventories, where nothing is below zero. What has come
///   adds its goods with their price, and what has gone takes them out again.
/// - As some of these may have been sold since, a purchase that has gone leaves a cost between that of today, that before it and the newest.
/// - The newest cost is the price of what has come, else that of the newest purchase that counts, else what the item cost before. It is the
///   average, too, where nothing is left to share a cost, or more went back than was paid for what lay there.
/// - What was sold keeps the cost at which it was sold.
struct ItemCosts
{
    Item item;
    double average = 0, newest = 0;
};

/// Of each item of which documents have changed the goods or their price, now that they were confirmed, deleted or restored.
QList<ItemCosts> readItemCosts(DatabaseService &db, const QStringList &documentIds);
