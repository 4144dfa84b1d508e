#pragma once
#include "records/field.h"

// Records that are nothing but a text.

struct Unit : BaseRecord
{
    QString name;
    bool operator==(const Unit &) const = default;

    static constexpr const char *table = "Units";
    static constexpr const char *notFoundText = "unit not found";
    static constexpr auto fields = storedFields(field("name", &Unit::name, Required));
};

/// A price list. An item has at most one sale price in each.
struct Price : BaseRecord
{
    QString name;
    bool operator==(const Price &) const = default;

    static constexpr const char *table = "Prices";
    static constexpr const char *editText = "edit price";
    static constexpr const char *notFoundText = "price not found";
    static constexpr std::array usedBy{
        Place{"ItemPrices", "priceId", "deletedAt IS NULL AND itemId IN (SELECT id FROM Items WHERE deletedAt IS NULL)"},
        Place{"Settings", "defaultPrice"}};
    static constexpr const char *inUseText = "following_price_lists_are_in_use";
    static constexpr auto fields = storedFields(field("name", &Price::name, Required));
};

/// A place that holds stock.
struct Inventory : BaseRecord
{
    QString name;
    bool operator==(const Inventory &) const = default;

    static constexpr const char *table = "Inventories";
    static constexpr const char *notFoundText = "inventory not found";
    static constexpr auto fields = storedFields(field("name", &Inventory::name, Required));
};

/// A note for the kitchen that is offered again, until it is deleted. Orders keep it even so.
struct KitchenNote : BaseRecord
{
    QString value;
    bool operator==(const KitchenNote &) const = default;

    static constexpr const char *table = "KitchenNotes";
    static constexpr const char *notFoundText = "kitchen note not found";
    static constexpr auto fields = storedFields(field("value", &KitchenNote::value, Required));
};
