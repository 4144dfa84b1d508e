#pragma once
#include "data/databaseservice.h"
#include "records/catalogue.h"

/// What an item may cost once purchases and returns have come, or have gone again.
///
/// - The average starts from the item's cost of today. What has come adds its goods with their price to what lies in all inventories, where
///   nothing is below zero.
/// - What has gone is taken out of what lay there when it came and what was bought since, whatever was sold or counted meanwhile: the item
///   costs again what it did before. Where others came in between, that is only near, and stays between the cost of today, that before it
///   and the newest.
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
