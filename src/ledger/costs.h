#pragma once
#include "data/databaseservice.h"
#include "records/catalogue.h"

/// What an item may cost once purchases and returns have come, or have gone again. What was sold keeps the cost at which it was sold.
///
/// - A new purchase says the newest cost. On average its goods share theirs with what lies in all inventories, at the cost of today. A return
///   takes its sum out of that, and the cost stays where it leaves nothing.
/// - When an older one was corrected, deleted or restored, the goods that came last say the newest cost. The average is reckoned again as if
///   nobody had erred: from one purchase to the next, beginning with what the item had cost before the mistake. A cost that was typed since
///   is only the previous one.
struct ItemCosts
{
    Item item;
    double average = 0, newest = 0;
};

/// Of each item of which documents have changed the goods or their price, now that they were confirmed, deleted or restored.
QList<ItemCosts> readItemCosts(DatabaseService &db, const QStringList &documentIds);
