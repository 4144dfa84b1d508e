#pragma once
#include "data/where.h"
#include "records/itemfilter.h"
#include <QStringList>

/// Which items a view shows: what its user filters by, and what the view itself narrows that to.
struct ItemQuery : ItemFilter
{
    QString searchText;
    QStringList groups;        ///< only what lies in them, not in their sub-groups; empty for all items
    bool withoutGroup = false; ///< only what lies in no group, or in one that is deleted
    QStringList priceLists;    ///< only what has a price in one of them; empty for all items
    bool operator==(const ItemQuery &) const = default;

    static constexpr auto fields =
        extended(ItemFilter::fields, field("searchText", &ItemQuery::searchText), field("groups", &ItemQuery::groups),
                 field("withoutGroup", &ItemQuery::withoutGroup), field("priceLists", &ItemQuery::priceLists));
};

/// The conditions of a query on the table Items.
Where itemWhere(const ItemQuery &query);
