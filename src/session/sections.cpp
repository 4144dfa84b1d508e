/*
 * Holds the fixed table of the program's sections and finds rows in it by name or by the route of
 * a notification. The navigation builds its menus and checks rights from these rows, so a change
 * here reaches all of them at once. Both lookups go through the table from the top and return the
 * first match, or null. The pointers lead into constant data and stay valid as long as the program
 * runs.
 */
#include "session/sections.h"
#include <QtGlobal>

using enum PermissionKey;

// The values of a row follow the order of the fields in Section, and those left out at the end
// take their defaults: "about" needs no right, has menu place 0 and no routes, and is listed in
// the settings. An empty pair of braces also means that no right is needed. The order of the rows
// is that of the settings' list, while the side menu goes by the number: users (6) come before
// roles (14) there. Names must differ, since a lookup stops at the first. Titles are only marked
// here and translated when an entry is made, so they can follow a change of language.
static constexpr Section sections[] = {
    {"posPage", QT_TRID_NOOP("POS"), "cash-register", "Pos/PosPage", {}, 0, "", Section::Absent},
    {"profile", QT_TRID_NOOP("Profile"), "user", "Settings/ProfilePage", {}, 0, "", Section::Absent},
    {"settings", QT_TRID_NOOP("Additional options"), "gear-six", "Settings/SettingsPage", {}, 0, "settings setting", Section::Absent},

    {"general", QT_TRID_NOOP("settings.sections.generalSettings"), "gear-six", "Settings/GeneralSettingsPage", canShowGeneralSettings},
    {"Quick Access Section", QT_TRID_NOOP("Quick Access Section"), "lightning", "Settings/QuickAccessPage", canShowQuickAccessSection},
    {"company", QT_TRID_NOOP("settings.sections.companyInfo"), "storefront", "Settings/CompanyPage", canShowCompanyInfoSection},
    {"dashboard", QT_TRID_NOOP("Dashboard"), "chart-pie-slice", "Dashboard/DashboardPage", canShowDashboard, 1, "", Section::Greyed},
    {"items", QT_TRID_NOOP("items"), "package", "Catalogue/ItemsPage", canShowItems, 3, "items item"},
    {"documents", QT_TRID_NOOP("management.sections.documents"), "files", "Documents/DocumentsPage", canShowDocuments, 4,
     "documents document bill"},
    {"roles", QT_TRID_NOOP("settings.sections.roles"), "shield-check", "Settings/RolesPage", canShowRoles, 14, "roles role"},
    {"users", QT_TRID_NOOP("settings.sections.users"), "user-gear", "Settings/UsersPage", canShowUsers, 6, "users user"},
    {"clients", QT_TRID_NOOP("suppliers & customers"), "users-three", "Clients/ClientsPage", canShowClients, 5, "clients client"},
    {"priceList", QT_TRID_NOOP("settings.sections.pricesList"), "tag", "Catalogue/PricesPage", canShowPricesList, 15, "prices price"},
    {"units", QT_TRID_NOOP("settings.sections.units"), "ruler", "Catalogue/UnitsPage", canShowUnits, 16, "units unit"},
    {"printStations", QT_TRID_NOOP("settings.sections.printStations"), "printer", "Printing/PrintStationsPage", canShowPrintStations, 17,
     "print_stations print_station"},
    {"fundAccounts", QT_TRID_NOOP("settings.sections.fundAccounts"), "wallet", "Cash/FundAccountsPage", canShowFundAccounts, 18,
     "fund_accounts fund_account"},
    {"paymentMethods", QT_TRID_NOOP("settings.sections.paymentMethods"), "credit-card", "Cash/PaymentMethodsPage", canShowPaymentMethods,
     19, "payment_methods payment_method"},
    {"expenses", QT_TRID_NOOP("expenses"), "money", "Cash/ExpensesPage", canShowExpenses, 7, "expenses expense"},
    {"shortages", QT_TRID_NOOP("shortages"), "warning", "Alerts/ShortagesPage", canShowShortages, 8, "shortages shortage"},
    {"labelScales", QT_TRID_NOOP("labelScales"), "barcode", "Scales/LabelScalesPage", canShowLabelScales, 9, "label_scales label_scale"},
    {"smartScales", QT_TRID_NOOP("smartScales"), "scales", "Scales/SmartScalesPage", canShowSmartScales, 10, "smart_scales smart_scale"},
    {"shifts", QT_TRID_NOOP("shifts"), "clock", "Cash/ShiftsPage", canShowShifts, 11, "shifts shift"},
    {"inventories", QT_TRID_NOOP("inventories"), "warehouse", "Documents/InventoriesPage", canShowInventories, 12, "inventories inventory"},
    {"reports", QT_TRID_NOOP("reports"), "chart-bar", "Reports/ReportsPage", canShowReports, 13, "reports report"},
    {"notifications", QT_TRID_NOOP("notifications"), "bell", "Alerts/NotificationsPage", canShowNotifications, 2,
     "notifications notification"},
    {"alerts", QT_TRID_NOOP("alert"), "megaphone", "Alerts/AlertsPage", canShowAlerts, 21, "alerts alert"},
    {"countries", QT_TRID_NOOP("settings.sections.countries"), "globe-hemisphere-east", "Settings/CountriesPage", canShowCountries, 20,
     "countries country"},
    {"automatedReports", QT_TRID_NOOP("automatedReports"), "paper-plane-tilt", "Mail/AutomatedReportsPage", canShowDBSettings},
    {"database", QT_TRID_NOOP("settings.sections.databaseSettings"), "database", "Settings/DatabaseSettingsPage", canShowDBSettings},
    {"about", QT_TRID_NOOP("settings.sections.about"), "info", "Settings/AboutPage"},
};

std::span<const Section> allSections() { return sections; }

const Section *sectionNamed(const QString &name)
{
    // The name must match to the letter. No row has an empty name, so the empty section of a
    // signed-out user gives null.
    const auto found =
        std::find_if(std::begin(sections), std::end(sections), [&](const Section &section) { return name == QLatin1String(section.name); });
    return found == std::end(sections) ? nullptr : found;
}

const Section *sectionOfRoute(const QString &route)
{
    const auto found = std::find_if(std::begin(sections), std::end(sections), [&](const Section &section) {
        // The slash is checked first, because sliced(1) needs at least one character. "/unit"
        // becomes "unit", which is one of the two words in "units unit"; "/uni" matches nothing,
        // as whole words are compared. Leaving out empty parts keeps "/" from matching the
        // sections that have no routes.
        return route.startsWith(u'/') && QString::fromLatin1(section.routes).split(u' ', Qt::SkipEmptyParts).contains(route.sliced(1));
    });
    return found == std::end(sections) ? nullptr : found;
}
