/*
 * Turns an item filter into SQL conditions on the table Items. `itemWhere` adds a condition for
 * each restriction that is set, and those that are unset or empty add none. The search text is
 * looked for in the places that the filter chooses, and these conditions are added together as
 * alternatives.
 */
#include "items/itemquery.h"

/// Where a search looks. What stands in other tables is searched once for the whole query.
static QByteArrayList searchConditions(const ItemFilter &filter)
{
    // Each of these conditions has exactly one placeholder, and it stands for the same search
    // text.
    QByteArrayList conditions;
    if (filter.searchInCodes)
        conditions += QByteArray("Items.id IN (SELECT itemId ") + sameCodes + ')';
    if (filter.searchInNames)
        conditions += "containsText(Items.name, ?)";
    if (filter.searchInDescription)
        conditions += "containsText(Items.description, ?)";
    if (filter.searchInTags)
        conditions += "Items.id IN (SELECT itemId FROM ItemTags JOIN Tags ON Tags.id = tagId WHERE containsText(tag, ?))";
    if (filter.searchInNotes)
        conditions += "Items.id IN (SELECT itemId FROM ItemNotes WHERE containsText(note, ?))";
    return conditions;
}

Where itemWhere(const ItemQuery &query)
{
    Where where;
    if (query.hideServices)
        where.add("NOT Items.isService");
    if (query.onlySalable)
        where.add("Items.isSalable");
    if (query.deletedStatus != DeletedStatus::NotSpecified)
        where.add(query.deletedStatus == DeletedStatus::Deleted ? "Items.deletedAt IS NOT NULL" : "Items.deletedAt IS NULL");
    if (query.activityStatus != ActivityStatus::NotSpecified)
        where.add("Items.isActive = ?", query.activityStatus == ActivityStatus::Active);
    // NULL needs a test of its own, because NULL NOT IN a filled list gives NULL and not true.
    if (query.withoutGroup)
        where.add("Items.groupId IS NULL OR Items.groupId NOT IN (SELECT id FROM ItemGroup WHERE deletedAt IS NULL)");
    if (!query.groups.isEmpty())
        where.add("Items.groupId IN (SELECT value FROM json_each(?))", query.groups);
    // With EXISTS an item with prices in two of the lists still comes once. The ids are a single
    // argument that json_each unfolds, so the statement is the same for any number of them.
    if (!query.priceLists.isEmpty())
        where.add(
            "EXISTS (SELECT 1 FROM ItemPrices WHERE itemId = Items.id AND deletedAt IS NULL AND priceId IN (SELECT value FROM json_each(?)))",
            query.priceLists);
    if (!query.searchText.isEmpty())
        where.addAny(searchConditions(query), query.searchText);
    return where;
}
