#include "catalogue/items/itemslook.h"
#include "session/session.h"
#include "upkeep/userprefs.h"

ItemsLook::ItemsLook(QObject *parent) : QObject(parent)
{
    connect(Session::instance(), &Session::preferencesChanged, this, &ItemsLook::refresh);
    connect(Session::instance(), &Session::userChanged, this, &ItemsLook::refresh);
    connect(Session::instance(), &Session::settingsChanged, this, &ItemsLook::refresh);
    refresh();
}

void ItemsLook::setPlace(const QString &place)
{
    const std::optional<ItemPlace> known = enumFromText<ItemPlace>(place);
    if (!known)
        qWarning("No place shows items by the name %s.", qUtf8Printable(place));
    m_place = known.value_or(m_place);
    refresh();
    emit changed();
}

void ItemsLook::refresh()
{
    using enum PermissionKey;
    const Session &session = *Session::instance();
    const UserPrefsState &state = session.userPrefs().state();
    const ItemFilter filter = state.filterOf(m_place);
    ItemsUIPreferences shown = state.uiPreferencesOf(m_place);
    const bool costs = session.hasPermission(canShowCostPrices), prices = session.hasPermission(canShowSalePrices);
    shown.showCostPrice = shown.showCostPrice && costs;
    shown.showTotalCost = shown.showTotalCost && costs;
    shown.showSalePrice = shown.showSalePrice && prices;
    shown.showTotalSale = shown.showTotalSale && prices;
    shown.showQuantities = shown.showQuantities && session.hasPermission(canShowQuantities) &&
                           (m_place != ItemPlace::PointOfSale || session.settings().showItemsQuantities);
    if (filter == m_filter && shown == m_shown)
        return;
    m_filter = filter;
    m_shown = shown;
    emit changed();
}

QVariantMap ItemsLook::filter() const
{
    QVariantMap filter = toJson(m_filter).toVariant().toMap();
    filter.insert(QStringLiteral("groups"), m_groups);
    return filter;
}

void ItemsLook::setFilter(const QVariantMap &filter)
{
    m_groups = filter.value(QStringLiteral("groups")).toList();
    UserPrefsState state = Session::instance()->userPrefs().state();
    state.itemsFilters.insert(itemsFiltersKey(m_place), fromJson<ItemFilter>(Json::fromVariant(filter)));
    Session::instance()->setPreference(QStringLiteral("itemsFilters"), toJson(state)[QStringLiteral("itemsFilters")].toVariant());
    emit changed();
}

QVariantMap ItemsLook::where() const
{
    QStringList groups;
    for (const QVariant &group : m_groups)
        groups.append(group.toMap().value(QStringLiteral("id")).toString());
    QVariantMap where = toJson(m_filter).toVariant().toMap();
    where.insert(QStringLiteral("groups"), groups);
    return where;
}

QVariantMap ItemsLook::preferences() const
{
    return toJson(Session::instance()->userPrefs().state().uiPreferencesOf(m_place)).toVariant().toMap();
}
void ItemsLook::setPreferences(const QVariantMap &preferences) { save(fromJson<ItemsUIPreferences>(Json::fromVariant(preferences))); }

void ItemsLook::setViewType(const QString &viewType)
{
    ItemsUIPreferences preferences = Session::instance()->userPrefs().state().uiPreferencesOf(m_place);
    preferences.viewType = enumFromText<ViewType>(viewType).value_or(preferences.viewType);
    save(preferences);
}

void ItemsLook::save(const ItemsUIPreferences &preferences)
{
    UserPrefsState state = Session::instance()->userPrefs().state();
    state.itemsUIPreferences.insert(itemsUIPreferencesKey(m_place), preferences);
    Session::instance()->setPreference(QStringLiteral("itemsUIPreferences"),
                                       toJson(state)[QStringLiteral("itemsUIPreferences")].toVariant());
}
