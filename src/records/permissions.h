/*
 * Defines the rights a role can grant and derives an enum, its stored texts and a set type from
 * one list. PERMISSION_KEYS is expanded twice, once into enumerators and once into string
 * literals, so a right and its text share a position. permissionGroups cuts the same sequence into
 * titled sections by naming where each starts, and so depends on the order of the list.
 * managerPermissionSet makes a ready set by taking rights away from the full one. A new right is
 * added in the list, and the enum and texts follow.
 */
#pragma once
#include "records/enumtexts.h"

/// The rights that a role grants, in the order in which the roles form shows them. Their names are stored.
// clang-format off
#define PERMISSION_KEYS(X) \
    X(canShowGeneralSettings) X(canShowDashboard) X(canShowQuickAccessSection) X(canShowCompanyInfoSection) X(canShowDBSettings) \
    X(canShowItems) X(canAddItems) X(canEditItems) X(canDeleteItems) X(canPrintBarcode) X(canImportAndExport) X(canShowQuantities) \
        X(canShowCostPrices) X(canEditItemCost) X(canShowSalePrices) X(canAddSalePrices) X(canEditSalePrices) \
    X(canShowDocuments) X(canAddDocuments) X(canEditDocuments) X(canDeleteDocuments) X(canConfirmDocuments) X(canDeletePermanently) \
    X(canShowFundAccounts) X(canAddFundAccounts) X(canEditFundAccounts) X(canDeleteFundAccounts) X(canShowFundHistory) \
        X(canShowFundBalance) \
    X(canShowReports) X(canShowProfitsReports) X(canShowQuantitiesReports) X(canShowFinancialReports) X(canShowDocumentsReports) \
        X(canShowExpensesReports) X(canShowInventoryReports) \
    X(canShowShifts) X(canAddShifts) X(canEditShifts) X(canDeleteShifts) X(canShowShiftsDetails) \
    X(canShowClients) X(canAddClients) X(canEditClients) X(canDeleteClients) X(canShowClientsBalance) \
    X(canShowAlerts) X(canAddAlerts) X(canEditAlerts) X(canDeleteAlerts) \
    X(canShowNotifications) X(canDeleteNotifications) \
    X(canShowAutomatedReports) X(canAddAutomatedReports) X(canEditAutomatedReports) X(canDeleteAutomatedReports) \
    X(canShowPricesList) X(canAddPricesList) X(canEditPricesList) X(canDeletePricesList) \
    X(canShowUsers) X(canAddUsers) X(canEditUsers) X(canDeleteUsers) \
    X(canShowRoles) X(canAddRoles) X(canEditRoles) X(canDeleteRoles) \
    X(canShowExpenses) X(canAddExpenses) X(canEditExpenses) X(canDeleteExpenses) X(canShowExpensesValue) \
    X(canShowShortages) X(canAddShortages) X(canEditShortages) X(canDeleteShortages) X(canPreviewShortages) X(canPrintShortages) \
    X(canShowLabelScales) X(canAddLabelScales) X(canEditLabelScales) X(canDeleteLabelScales) \
    X(canShowSmartScales) X(canAddSmartScales) X(canEditSmartScales) X(canDeleteSmartScales) \
    X(canShowPaymentMethods) X(canAddPaymentMethods) X(canEditPaymentMethods) X(canDeletePaymentMethods) \
    X(canShowInventories) X(canAddInventories) X(canEditInventories) X(canDeleteInventories) X(canShowInventoryHistory) \
    X(canShowPrintStations) X(canAddPrintStations) X(canEditPrintStations) X(canDeletePrintStations) \
    X(canShowUnits) X(canAddUnits) X(canEditUnits) X(canDeleteUnits) \
    X(canShowCountries) X(canAddCountries) X(canEditCountries) X(canDeleteCountries) \
    X(canShowCosts) X(canAddCosts) X(canEditCosts) X(canDeleteCosts)
// clang-format on

#define PERMISSION_NAME(key) key,
// The # operator makes a string literal of the name, so canShowItems gives "canShowItems".
// Renaming a right in the list therefore changes its stored text too, and roles saved under the
// old name would no longer match it. The comma left after the last entry is allowed both in an
// enum and in a braced initializer.
#define PERMISSION_TEXT(key) #key,
// Values count up from 0 in list order: canShowGeneralSettings is 0, canShowItems is 5,
// canShowDocuments is 17. A right inserted in the middle shifts the ones after it. Stored names do
// not notice this, but a number would then mean another right.
enum class PermissionKey { PERMISSION_KEYS(PERMISSION_NAME) };
template <> struct EnumTexts<PermissionKey>
{
    // The array's length is deduced from the expansion, so it has as many texts as the enum has
    // values, and texts[5] is "canShowItems".
    static constexpr std::array texts{PERMISSION_KEYS(PERMISSION_TEXT)};
    static constexpr const char *refusal = "Invalid PermissionKey";
};
#undef PERMISSION_NAME
#undef PERMISSION_TEXT

/// Rights that belong together. Each group goes on up to where the next begins.
struct PermissionGroup
{
    const char *title; ///< translation key
    // The end of a group is not stored. It lies just before the first right of the next group, or
    // at the end of the enum for the last one. "general" covers values 0 to 4 because "items"
    // starts at 5, and "items" covers 5 to 16 because "documents" starts at 17.
    PermissionKey first;
};
// The entries must stand in the same order as their first rights do in PERMISSION_KEYS, or the
// ranges between neighbours make no sense. A new family of rights needs an entry here too: without
// the one for "costs", the four cost rights would count as part of "countries.title". QT_TRID_NOOP
// only marks the title for the translation tools and leaves it untranslated.
inline constexpr auto permissionGroups = std::to_array<PermissionGroup>({
    {QT_TRID_NOOP("general"), PermissionKey::canShowGeneralSettings},
    {QT_TRID_NOOP("items"), PermissionKey::canShowItems},
    {QT_TRID_NOOP("documents"), PermissionKey::canShowDocuments},
    {QT_TRID_NOOP("fundAccounts"), PermissionKey::canShowFundAccounts},
    {QT_TRID_NOOP("reports"), PermissionKey::canShowReports},
    {QT_TRID_NOOP("shifts"), PermissionKey::canShowShifts},
    {QT_TRID_NOOP("clients"), PermissionKey::canShowClients},
    {QT_TRID_NOOP("alerts"), PermissionKey::canShowAlerts},
    {QT_TRID_NOOP("notifications"), PermissionKey::canShowNotifications},
    {QT_TRID_NOOP("automatedReports"), PermissionKey::canShowAutomatedReports},
    {QT_TRID_NOOP("pricesList"), PermissionKey::canShowPricesList},
    {QT_TRID_NOOP("users"), PermissionKey::canShowUsers},
    {QT_TRID_NOOP("roles"), PermissionKey::canShowRoles},
    {QT_TRID_NOOP("expenses"), PermissionKey::canShowExpenses},
    {QT_TRID_NOOP("shortages"), PermissionKey::canShowShortages},
    {QT_TRID_NOOP("labelScales"), PermissionKey::canShowLabelScales},
    {QT_TRID_NOOP("smartScales"), PermissionKey::canShowSmartScales},
    {QT_TRID_NOOP("paymentMethods"), PermissionKey::canShowPaymentMethods},
    {QT_TRID_NOOP("inventories"), PermissionKey::canShowInventories},
    {QT_TRID_NOOP("printStations"), PermissionKey::canShowPrintStations},
    {QT_TRID_NOOP("units"), PermissionKey::canShowUnits},
    {QT_TRID_NOOP("countries.title"), PermissionKey::canShowCountries},
    {QT_TRID_NOOP("costs"), PermissionKey::canShowCosts},
});

using Permissions = EnumSet<PermissionKey>;

/// What the default role "manager" may do: everything but change how the shop is set up.
inline Permissions managerPermissionSet()
{
    // Naming what is withheld means that a right added to the list later goes to managers unless
    // it is also put here. Of the fund accounts, only adding, editing and deleting are withheld;
    // showing them, their history and their balance stays granted.
    return Permissions::allBut({PermissionKey::canShowPricesList, PermissionKey::canAddPricesList, PermissionKey::canEditPricesList,
                                PermissionKey::canDeletePricesList, PermissionKey::canAddFundAccounts, PermissionKey::canEditFundAccounts,
                                PermissionKey::canDeleteFundAccounts, PermissionKey::canShowRoles, PermissionKey::canAddRoles,
                                PermissionKey::canEditRoles, PermissionKey::canDeleteRoles, PermissionKey::canShowPaymentMethods,
                                PermissionKey::canAddPaymentMethods, PermissionKey::canEditPaymentMethods,
                                PermissionKey::canDeletePaymentMethods, PermissionKey::canShowCountries, PermissionKey::canAddCountries,
                                PermissionKey::canEditCountries, PermissionKey::canDeleteCountries});
}
