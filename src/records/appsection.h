#pragma once
#include "records/enumtexts.h"
#include <QStringList>

/// The program's sections, as the quick-access list of the side menu names them.
enum class AppSection {
    Dashboard,
    Items,
    Documents,
    Clients,
    Expenses,
    Shortages,
    LabelScales,
    SmartScales,
    Shifts,
    Inventories,
    Reports,
    Notifications,
    Alerts,
    Roles,
    Users,
    PriceList,
    Units,
    PrintStations,
    FundAccounts,
    PaymentMethods,
    Countries
};
template <> struct EnumTexts<AppSection>
{
    static constexpr std::array texts{"dashboard",    "items",          "documents", "clients",     "expenses", "shortages",
                                      "labelScales",  "smartScales",    "shifts",    "inventories", "reports",  "notifications",
                                      "alerts",       "roles",          "users",     "priceList",   "units",    "printStations",
                                      "fundAccounts", "paymentMethods", "countries"};
};

/// A name that no section has reads as items.
inline QList<AppSection> sectionsOfNames(const QStringList &names)
{
    QList<AppSection> sections;
    for (const QString &name : names)
        sections.append(enumFromText<AppSection>(name).value_or(AppSection::Items));
    return sections;
}

inline QStringList namesOfSections(const QList<AppSection> &sections)
{
    QStringList names;
    for (const AppSection section : sections)
        names.append(enumText(section));
    return names;
}
