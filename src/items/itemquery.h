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
    bool onlySalable = false;  ///< only what is for sale
    bool operator==(const ItemQuery &) const = default;

    static constexpr auto fields =
        extended(ItemFilter::fields, field("searchText", &ItemQuery::searchText), field("groups", &ItemQuery::groups),
                 field("withoutGroup", &ItemQuery::withoutGroup), field("priceLists", &ItemQuery::priceLists),
                 field("onlySalable", &ItemQuery::onlySalable));
};

/// The codes that are the one that is asked for, however each is spelled: "FROM" and what follows. Those in brackets are few, and
/// stand side by side in the index.
inline constexpr char sameCodes[] = R"(
    FROM json_each(codeSpellings(?)) AS spelling CROSS JOIN Codes
    ON code = spelling.value OR (code >= '(' AND code < ')' AND replace(replace(code, '(', ''), ')', '') = spelling.value) )";

/// The conditions of a query on the table Items.
Where itemWhere(const ItemQuery &query);
