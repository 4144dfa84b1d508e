/*
 * Models items with their prices, groups, taxes and costs, and describes in constexpr tables how
 * each is stored. An Item points to a group, links to taxes, has its own prices and repeats one of
 * them as the default. Item::complete() brings list and default into agreement, so it has to run
 * after either has changed and before the item's row is written. WeighedItem adds what a scale
 * reported and reuses the fields of Item.
 */
#pragma once
#include "base/objectid.h"
#include "records/money.h"
#include "records/namedrecords.h"
#include "records/printing.h"
#include <algorithm>
#include <optional>

// What the shop sells.

/// Whether an amount counts for each piece, or is divided among them.
enum class Spread { PerItem, Dividable };
template <> struct EnumTexts<Spread>
{
    // The texts stand in the order of the enumerators, so a new value needs its text at the same
    // position.
    static constexpr std::array texts{"PerItem", "Dividable"};
    static constexpr const char *refusal = "Invalid value";
};

struct Tax : BaseRecord
{
    QString title;
    double value = 0;
    AmountType valueType = AmountType::Percentage;
    QString description;
    Spread type = Spread::PerItem;
    bool operator==(const Tax &) const = default;

    static constexpr const char *table = "Taxes";
    static constexpr const char *notFoundText = "tax not found";
    static constexpr auto fields = storedFields(field("title", &Tax::title, Required), field("value", &Tax::value, Required),
                                                field("valueType", &Tax::valueType, Required), field("description", &Tax::description),
                                                field("type", &Tax::type, Required));
};

/// What a purchase costs beside its goods.
struct Cost : BaseRecord
{
    QString title;
    double value = 0;
    QString description;
    Spread type = Spread::PerItem;
    bool operator==(const Cost &) const = default;

    static constexpr const char *table = "Costs";
    static constexpr const char *notFoundText = "cost not found";
    // Unlike the type of a Tax, that of a Cost isn't Required; the member starts as PerItem.
    static constexpr auto fields = storedFields(field("title", &Cost::title, Required), field("value", &Cost::value, Required),
                                                field("description", &Cost::description), field("type", &Cost::type));
};

struct ItemGroup : BaseRecord
{
    QString title;
    // An opaque colour starts at 0xFF000000, which is 4278190080 and too large for a signed 32-bit
    // number. No colour differs from 0, which is a fully transparent black.
    std::optional<qint64> color; ///< ARGB
    QString image;
    Maybe<ItemGroup> parent;
    bool operator==(const ItemGroup &) const = default;

    static constexpr const char *table = "ItemGroup";
    static constexpr const char *editText = "edit ItemGroup";
    static constexpr const char *notFoundText = "ItemGroup not found";
    static constexpr bool softDeleted = true;
    // Deleted items and subgroups don't hold a group: one whose three items all have a deletedAt
    // counts as unused. ItemGroup names its own table because subgroups point to their parent
    // within it.
    static constexpr std::array usedBy{Place{"Items", "groupId", "deletedAt IS NULL"}, Place{"ItemGroup", "parent", "deletedAt IS NULL"}};
    static constexpr auto fields = storedFields(field("title", &ItemGroup::title, Required), field("color", &ItemGroup::color),
                                                field("image", &ItemGroup::image, MediaPath), reference("parent", &ItemGroup::parent));
};

/// What an item costs in one price list.
struct ItemPrice : BaseRecord
{
    double value = 0;
    Maybe<Discount> discount;
    Price price; ///< the price list
    // Without it isBelowMinimum() lets any price pass. It reads only the item's default price and
    // takes the lower of this and the discounted value: with a minimum of 8 and a value of 10 that
    // the discount brings to 7, three pieces may go for 21 but not for less.
    std::optional<double> minPrice;
    bool editable = false;
    bool operator==(const ItemPrice &) const = default;

    static constexpr const char *table = "ItemPrices";
    static constexpr bool softDeleted = true; // lines of old bills may name these rows
    static constexpr auto fields = storedFields(field("value", &ItemPrice::value), field("discount", &ItemPrice::discount),
                                                reference("price", &ItemPrice::price, Required, "priceId"),
                                                field("minPrice", &ItemPrice::minPrice), field("editable", &ItemPrice::editable));
};

struct Item : BaseRecord
{
    QString name;
    Maybe<ItemGroup> group;
    QList<PrintStation> supportedPrintStations;
    // copyOf() puts this into the lines of a copied document whose item still exists; the lines of
    // the source keep the cost they had.
    double costPrice = 0;
    QList<ItemPrice> salePriceList;
    // This is a copy, so a change to the entry in salePriceList doesn't show here until complete()
    // has run again.
    ItemPrice defaultSalePrice; ///< one of the list
    QString description;
    Maybe<Unit> unit;
    std::optional<qint64> color; ///< ARGB
    int ageRestriction = 0;
    QStringList codes, tags, itemNotes;
    QList<Tax> taxes;
    QStringList media; ///< pictures: files or web addresses
    bool isService = false, isActive = true, isSalable = true, editOnSelection = false, isPriceFixed = false;
    bool canChangeName = false, canChangeCost = false, isPriceIncludeTaxes = false, isQuantityDividable = true;
    double minimumStock = 0;
    bool operator==(const Item &) const = default;

    /// New prices get their ids here, because the item's row names the default one.
    void complete()
    {
        // This has to come before the search by id: a new default has an empty id, which would
        // otherwise match the first new price in the list, whatever price list that one belongs
        // to.
        for (ItemPrice &price : salePriceList)
            if (price.id.isEmpty())
                price.id = generateObjectId();
        // Used for up to two searches: by id, then by price list among the undeleted prices, where
        // the first match wins.
        const auto find = [this](auto isIt) { return std::find_if(salePriceList.cbegin(), salePriceList.cend(), isIt); };
        auto found = find([this](const ItemPrice &price) { return price.id == defaultSalePrice.id; });
        if (found == salePriceList.cend()) // it is new itself, so it has no id yet
            found =
                find([this](const ItemPrice &price) { return !price.deletedAt.isValid() && price.price.id == defaultSalePrice.price.id; });
        // An empty salePriceList always ends here. The ids given above stay in the item when this
        // throws.
        if (found == salePriceList.cend())
            throw Failure(QStringLiteral("Can't find defaultSalePrice in item.salePriceList"));
        // The entry in the list wins over what the default came with: if the list says 12 and the
        // default said 10, the default becomes 12.
        defaultSalePrice = *found;
    }

    static constexpr const char *table = "Items";
    static constexpr const char *notFoundText = "item not found";
    static constexpr bool softDeleted = true;
    // Prices are children that carry the item's id in their itemId, while taxes are records of
    // their own, linked through ItemsTaxes. The column groupId is the one that ItemGroup::usedBy
    // looks at.
    static constexpr auto fields = storedFields(
        field("name", &Item::name, Required), reference("group", &Item::group, Optional, "groupId"),
        rows("supportedPrintStations", &Item::supportedPrintStations, "ItemPrinters", "itemId", "printerId", RowIds),
        field("costPrice", &Item::costPrice), children("salePriceList", &Item::salePriceList, "itemId", Required),
        reference("defaultSalePrice", &Item::defaultSalePrice, Required), field("description", &Item::description),
        reference("unit", &Item::unit), field("color", &Item::color), field("ageRestriction", &Item::ageRestriction),
        rows("codes", &Item::codes, "Codes", "itemId", "code", Optional, QT_TRID_NOOP("code already exists")),
        rows("tags", &Item::tags, "ItemTags", "itemId", "tagId", SharedTags),
        rows("itemNotes", &Item::itemNotes, "ItemNotes", "itemId", "note", Optional, QT_TRID_NOOP("note already exists")),
        rows("taxes", &Item::taxes, "ItemsTaxes", "itemId", "taxId"),
        rows("media", &Item::media, "Media", "itemId", "uri", RowIds | MediaPath), field("isService", &Item::isService),
        field("isActive", &Item::isActive), field("isSalable", &Item::isSalable), field("editOnSelection", &Item::editOnSelection),
        field("isPriceFixed", &Item::isPriceFixed), field("canChangeName", &Item::canChangeName),
        field("canChangeCost", &Item::canChangeCost), field("isPriceIncludeTaxes", &Item::isPriceIncludeTaxes),
        field("isQuantityDividable", &Item::isQuantityDividable), field("minimumStock", &Item::minimumStock));
};

/// An item read from the barcode of a label scale, which also tells its weight or its price.
struct WeighedItem : Item
{
    std::optional<double> quantity, totalPrice;
    bool operator==(const WeighedItem &) const = default;

    // Hides Item::fields, while table and complete() remain those of Item. Copying a WeighedItem
    // into a plain Item drops both of these values.
    static constexpr auto fields =
        extended(Item::fields, field("quantity", &WeighedItem::quantity), field("totalPrice", &WeighedItem::totalPrice));
};
