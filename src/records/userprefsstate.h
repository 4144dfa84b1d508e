/*
 * Models the choices of one user as a tree of plain structs with `UserPrefsState` at its root. The
 * structs that hold choices compare by value and list their fields with names and, for some, an
 * older key. Filters and looks are kept in maps whose keys are made from an `ItemPlace`;
 * `filterOf` and `uiPreferencesOf` build the key and give a default where the map has no entry.
 * `complete()` brings the locale into its short form.
 */
#pragma once
#include "records/itemfilter.h"
#include <QMap>
#include <QStringList>

// What a user has chosen for their own eyes, stored as one JSON text. The last name of a field is the key that older versions
// kept the value under. All these kinds take their defaults for what is missing or cannot be read.

enum class ThemeMode { Light, Dark, System };
template <> struct EnumTexts<ThemeMode>
{
    static constexpr std::array texts{"light", "dark", "system"};
    // Declares a message where an enum such as `SmartScaleType` declares a `fallback` value.
    static constexpr const char *refusal = "Invalid theme mode";
};

enum class ViewType { Grid, Group, List, Table, Tree };
template <> struct EnumTexts<ViewType>
{
    static constexpr std::array texts{"grid", "group", "list", "table", "tree"};
    static constexpr const char *refusal = "Invalid ViewType";
};

/// The places that show items to choose from. Each has a filter and a look of its own.
enum class ItemPlace { PointOfSale, ItemsField, ItemsPage, DocumentEditor, Inventories, Prices };
template <> struct EnumTexts<ItemPlace>
{
    // These texts differ from the enumerators' names, as "POSPage" does for `PointOfSale`. They
    // are part of the keys built below, so a changed text would no longer find the entries saved
    // under the old one.
    static constexpr std::array texts{"POSPage", "ItemsField", "ItemsPage", "AddEditDocument", "InventoriesPage", "PricesPage"};
};
// For `PointOfSale` the key is "itemsFiltersForPOSPage".
inline QString itemsFiltersKey(ItemPlace place) { return QStringLiteral("itemsFiltersFor") + enumText(place); }
// Has a beginning of its own, so that the filter and the look of one place never share a key.
inline QString itemsUIPreferencesKey(ItemPlace place) { return QStringLiteral("itemsUIPreferencesFor") + enumText(place); }

/// What a new item starts with: the choices of the item saved last.
struct ItemFormDefaults
{
    // Null until there is an item to take the unit from.
    QString unitId;
    QStringList printStationIds;
    bool isActive = true;
    bool isSalable = true;
    bool editOnSelection = false;
    bool canChangeName = false;
    bool canChangeCost = false;
    bool isPriceIncludeTaxes = true;
    bool isQuantityDividable = true;
    bool isPriceFixed = true;
    bool isService = false;
    bool operator==(const ItemFormDefaults &) const = default;

    static constexpr bool keepsDefaults = true;
    static constexpr auto fields =
        fieldList(field("unitId", &ItemFormDefaults::unitId, Optional, "last_item_unit_id"),
                  field("printStationIds", &ItemFormDefaults::printStationIds, Optional, "last_item_print_stations"),
                  field("isActive", &ItemFormDefaults::isActive, Optional, "last_item_is_active"),
                  field("isSalable", &ItemFormDefaults::isSalable, Optional, "last_item_is_salable"),
                  field("editOnSelection", &ItemFormDefaults::editOnSelection, Optional, "last_item_edit_on_selection"),
                  field("canChangeName", &ItemFormDefaults::canChangeName, Optional, "last_item_can_change_name"),
                  field("canChangeCost", &ItemFormDefaults::canChangeCost, Optional, "last_item_can_change_cost"),
                  field("isPriceIncludeTaxes", &ItemFormDefaults::isPriceIncludeTaxes, Optional, "last_item_price_include_tax"),
                  field("isQuantityDividable", &ItemFormDefaults::isQuantityDividable, Optional, "last_item_qty_dividable"),
                  field("isPriceFixed", &ItemFormDefaults::isPriceFixed, Optional, "last_item_price_fixed"),
                  field("isService", &ItemFormDefaults::isService, Optional, "last_item_is_service"));
};

/// How item labels are printed. Sizes are in millimetres.
struct ItemLabelSettings
{
    int copies = 1;
    bool withCompany = true;
    bool withName = true;
    bool withPrice = true;
    bool withBarcode = true;
    bool withExpDate = true;
    // Nothing while no kind has been chosen. Being a position, it means another kind as soon as
    // the order of that list changes.
    std::optional<int> barcodeTypeIndex; ///< in the list of barcode kinds
    // With the paddings below, the default label of 40 by 25 leaves 36 by 25 for its content.
    double paperWidth = 40;
    double paperHeight = 25;
    double padLeft = 2;
    double padTop = 0;
    double padRight = 2;
    double padBottom = 0;
    bool operator==(const ItemLabelSettings &) const = default;

    static constexpr bool keepsDefaults = true;
    static constexpr auto fields =
        fieldList(field("copies", &ItemLabelSettings::copies, Optional, "lbl_copies"),
                  field("withCompany", &ItemLabelSettings::withCompany, Optional, "lbl_with_company"),
                  field("withName", &ItemLabelSettings::withName, Optional, "lbl_with_name"),
                  field("withPrice", &ItemLabelSettings::withPrice, Optional, "lbl_with_price"),
                  field("withBarcode", &ItemLabelSettings::withBarcode, Optional, "lbl_with_barcode"),
                  field("withExpDate", &ItemLabelSettings::withExpDate, Optional, "lbl_with_exp_date"),
                  field("barcodeTypeIndex", &ItemLabelSettings::barcodeTypeIndex, Optional, "lbl_barcode_type_idx"),
                  field("paperWidth", &ItemLabelSettings::paperWidth, Optional, "lbl_paper_w"),
                  field("paperHeight", &ItemLabelSettings::paperHeight, Optional, "lbl_paper_h"),
                  field("padLeft", &ItemLabelSettings::padLeft, Optional, "lbl_pad_l"),
                  field("padTop", &ItemLabelSettings::padTop, Optional, "lbl_pad_t"),
                  field("padRight", &ItemLabelSettings::padRight, Optional, "lbl_pad_r"),
                  field("padBottom", &ItemLabelSettings::padBottom, Optional, "lbl_pad_b"));
};

/// What the tiles and rows of items show in one place.
struct ItemsUIPreferences
{
    bool showIcons = true;
    bool showImages = true;
    bool showGroupIcons = true;
    bool showGroupImages = true;
    // The values given here are only the common start. What a place really begins with comes from
    // `defaultItemsUIPreferences`, which sets the cost price and both totals anew.
    bool showCostPrice = false;
    bool showSalePrice = true;
    bool showTotalCost = false;
    bool showTotalSale = false;
    bool showQuantities = true;
    bool showUnits = true;
    ViewType viewType = ViewType::Grid;
    bool operator==(const ItemsUIPreferences &) const = default;

    static constexpr bool keepsDefaults = true;
    static constexpr auto fields = fieldList(
        field("showIcons", &ItemsUIPreferences::showIcons), field("showImages", &ItemsUIPreferences::showImages),
        field("showGroupIcons", &ItemsUIPreferences::showGroupIcons), field("showGroupImages", &ItemsUIPreferences::showGroupImages),
        field("showCostPrice", &ItemsUIPreferences::showCostPrice), field("showSalePrice", &ItemsUIPreferences::showSalePrice),
        field("showTotalCost", &ItemsUIPreferences::showTotalCost), field("showTotalSale", &ItemsUIPreferences::showTotalSale),
        field("showQuantities", &ItemsUIPreferences::showQuantities), field("showUnits", &ItemsUIPreferences::showUnits),
        field("viewType", &ItemsUIPreferences::viewType));
};

// What a place shows until its user chooses otherwise. `Inventories` gets the cost price and both
// totals, `Prices` the cost price without totals, and `PointOfSale` none of the three.
inline ItemsUIPreferences defaultItemsUIPreferences(ItemPlace place)
{
    ItemsUIPreferences preferences;
    // Costs stay hidden in the two places named here. A new place would show them unless it is
    // added to this condition.
    preferences.showCostPrice = place != ItemPlace::PointOfSale && place != ItemPlace::ItemsField;
    // The comparison is made first, and both totals take its result.
    preferences.showTotalCost = preferences.showTotalSale = place == ItemPlace::Inventories;
    if (place == ItemPlace::ItemsField) // it has little room
        preferences.viewType = ViewType::List;
    return preferences;
}

/// The language and, when there is one, the country of a locale's text: "ar", "ar_LY". Null when there is no language.
inline QString parseLocaleText(const QString &text)
{
    // `split` keeps empty parts, so there is at least one part even for an empty text, and
    // `first()` is valid.
    const QStringList parts = text.split(u'_');
    if (parts.first().isEmpty())
        return {};
    // "ar_LY_x" gives "ar_LY", "ar_" gives "ar", and "_LY" has already given null. Only the
    // underscore divides: "ar-LY" stays whole.
    return parts.size() > 1 && !parts[1].isEmpty() ? parts[0] + u'_' + parts[1] : parts[0];
}

/// All that one user has chosen.
struct UserPrefsState
{
    ThemeMode themeMode = ThemeMode::System;
    std::optional<Qt::LayoutDirection> textDirection; ///< that of the language when there is none
    // In the form of `parseLocaleText` once `complete()` has run; null when no language is known.
    QString locale;
    QStringList quickAccessItems; ///< names of `AppSection`
    ItemFormDefaults itemFormDefaults;
    ItemLabelSettings itemLabelSettings;
    QString reportFormat; ///< the page format chosen for printouts
    // The keys come from `itemsFiltersKey`, those of the next map from `itemsUIPreferencesKey`. A
    // place without an entry still has its default.
    QMap<QString, ItemFilter> itemsFilters;
    QMap<QString, ItemsUIPreferences> itemsUIPreferences;
    bool operator==(const UserPrefsState &) const = default;

    // A place without an entry gets a default `ItemFilter`. The result is a copy, so changing it
    // leaves the state as it was; a new filter has to be put into the map.
    ItemFilter filterOf(ItemPlace place) const { return itemsFilters.value(itemsFiltersKey(place)); }
    // A saved entry is taken whole and not merged with the defaults of the place. Those count only
    // where no entry exists.
    ItemsUIPreferences uiPreferencesOf(ItemPlace place) const
    {
        return itemsUIPreferences.value(itemsUIPreferencesKey(place), defaultItemsUIPreferences(place));
    }

    // May run repeatedly: a text that is already in the short form comes out unchanged.
    void complete() { locale = parseLocaleText(locale); }

    static constexpr bool keepsDefaults = true;
    static constexpr auto fields = fieldList(
        field("themeMode", &UserPrefsState::themeMode, Optional, "app_theme_mode"), field("textDirection", &UserPrefsState::textDirection),
        field("locale", &UserPrefsState::locale),
        field("quickAccessItems", &UserPrefsState::quickAccessItems, Optional, "quick_access_items"),
        field("itemFormDefaults", &UserPrefsState::itemFormDefaults), field("itemLabelSettings", &UserPrefsState::itemLabelSettings),
        field("reportFormat", &UserPrefsState::reportFormat, Optional, "selectedFormat"),
        field("itemsFilters", &UserPrefsState::itemsFilters), field("itemsUIPreferences", &UserPrefsState::itemsUIPreferences));
};
