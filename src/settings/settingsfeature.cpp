#include "settings/settingsfeature.h"
#include "data/languagesrepository.h"
#include "data/usersrepository.h"
#include "lists/fixedlist.h"
#include "records/flags.h"
#include "session/recordlists.h"
#include "settings/people/userslist.h"
#include "settings/settingslist.h"

static QList<FixedList::Row> flagRows()
{
    QList<FixedList::Row> rows;
    for (const QString &code : QString::fromLatin1(flagCodes).split(u' '))
        rows.append({code, QStringLiteral("flags.") + code});
    return rows;
}

void addSettingsFeature(RecordLists &lists)
{
    Session &session = lists.session();
    lists.add("company", new SingleRecord<Company>(session.repository<Repository<Company>>(),
                                                   {.addRight = "canShowCompanyInfoSection", .editRight = "canShowCompanyInfoSection"}));
    lists.addTable<Country>("countries", {.titleField = "name",
                                          .addRight = "canAddCountries",
                                          .editRight = "canEditCountries",
                                          .deleteRight = "canDeleteCountries",
                                          .showRight = "canShowCountries",
                                          .pickerAddRight = "canEditCountries",
                                          .emptyText = QT_TRID_NOOP("no countries found"),
                                          .viewTypes = {"list", "grid"},
                                          .viewType = "grid",
                                          .form = pageUrl("Settings/CountryForm")});
    lists.add("flags", new FixedList({.titleField = "name",
                                      .searchFields = {"id", "name"},
                                      .emptyText = QT_TRID_NOOP("no countries found"),
                                      .row = pageUrl("Settings/FlagRow")},
                                     flagRows(), FixedList::ByName));
    lists.addTable<Language, LanguagesRepository>(
        "languages", {.titleField = "nativeName", .searchFields = {"name", "nativeName"}, .emptyText = QT_TRID_NOOP("no languages found")});
    RecordList *roles = lists.addTable<Role, RolesRepository>("roles", {.titleField = "name",
                                                                        .addRight = "canAddRoles",
                                                                        .editRight = "canEditRoles",
                                                                        .deleteRight = "canDeleteRoles",
                                                                        .showRight = "canShowRoles",
                                                                        .emptyText = QT_TRID_NOOP("no roles found"),
                                                                        .form = pageUrl("Settings/RoleForm")});
    lists.add("settings", new SettingsList({.addRight = "canShowGeneralSettings", .editRight = "canShowGeneralSettings"}, session));
    RecordList *users = lists.add("users", new UsersList({.titleField = "firstName lastName",
                                                          .translated = false,
                                                          .activeField = "isActive",
                                                          .inactiveText = QT_TRID_NOOP("inactive"),
                                                          .searchFields = {"username", "firstName", "lastName"},
                                                          .addRight = "canAddUsers",
                                                          .editRight = "canEditUsers",
                                                          .deleteRight = "canDeleteUsers",
                                                          .showRight = "canShowUsers",
                                                          .emptyText = QT_TRID_NOOP("no users found"),
                                                          .viewTypes = {"list", "grid"},
                                                          .viewType = "grid",
                                                          .where = {{"isActive", true}},
                                                          .form = pageUrl("Settings/UserForm"),
                                                          .filterForm = pageUrl("Settings/UserFilters")},
                                                         session));
    for (RecordList *list : {users, roles})
        QObject::connect(list, &RecordList::edited, &session, &Session::refreshUser);
}
