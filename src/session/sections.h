#pragma once
#include "lists/recordkind.h"
#include "records/permissions.h"
#include <optional>
#include <span>

/// A place of the program where a user can go.
struct Section
{
    enum InSettings { Listed, Greyed, Absent };

    const char *name;
    const char *title; ///< translation key
    const char *icon;
    const char *page;                        ///< module and file, "Catalogue/UnitsPage"; without one nothing leads to the section
    std::optional<PermissionKey> right = {}; ///< of those who may go there; without one everybody may
    int menuPlace = 0;       ///< in the side menu, for those that users can put there; their names are those of `AppSection`
    const char *routes = ""; ///< names in the links of notifications
    InSettings inSettings = Listed;
};

/// All of them, in the order of the settings' list. Menus, links and the checks of rights follow from this table alone.
std::span<const Section> allSections();

// Null when there is none.
const Section *sectionNamed(const QString &name);
const Section *sectionOfRoute(const QString &route); ///< "/units" or "/unit", to the letter
