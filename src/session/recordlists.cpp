#include "session/recordlists.h"
#include "session/sections.h"
#include "session/session.h"

User UsersList::permitted(const User &user) const
{
    const std::optional<User> &self = m_session.user();
    if (canEdit() || !self || user.id != self->id)
        return ListHolder::permitted(user);
    User allowed = user;
    allowed.role = self->role;
    allowed.level = self->level;
    allowed.isActive = self->isActive;
    return allowed;
}

QFuture<User> UsersList::store(const User &user, const QVariantMap &values)
{
    const auto password = values.constFind(QStringLiteral("password"));
    return password == values.constEnd() ? m_users.save(user) : m_users.save(user, password->toString());
}

SettingsList::SettingsList(const RecordKind &kind, Session &session) : SingleRecord(session.settingsRepository(), kind), m_session(session)
{
    connect(&session, &Session::settingsChanged, this, &SettingsList::load);
    load();
    m_loaded = true;
}

void SettingsList::load() { assign({m_session.settings()}); }

QFuture<Settings> SettingsList::store(const Settings &settings, const QVariantMap &) { return m_session.saveSettings(settings); }

RecordLists::RecordLists(Session &session)
    : m_companyRepository(session.worker()), m_countriesRepository(session.worker()), m_fundAccountsRepository(session.worker()),
      m_inventoriesRepository(session.worker()), m_languagesRepository(session.worker()), m_paymentMethodsRepository(session.worker()),
      m_pricesRepository(session.worker()), m_rolesRepository(session.worker()), m_unitsRepository(session.worker()), m_usersRepository(session.worker()),
      m_company(m_companyRepository, {.addRight = "canShowCompanyInfoSection", .editRight = "canShowCompanyInfoSection"}),
      m_countries(m_countriesRepository, {.titleField = "name", .emptyText = QT_TRID_NOOP("no countries found")}),
      m_fundAccounts(m_fundAccountsRepository, {.titleField = "title", .emptyText = QT_TRID_NOOP("no fundAccounts found")}),
      m_inventories(m_inventoriesRepository, {.titleField = "name", .emptyText = QT_TRID_NOOP("no inventories found")}),
      m_languages(m_languagesRepository, {.titleField = "name", .searchFields = {"name", "nativeName"}, .emptyText = QT_TRID_NOOP("no languages found")}),
      m_paymentMethods(m_paymentMethodsRepository, {.titleField = "title", .emptyText = QT_TRID_NOOP("no payment methods found")}),
      m_prices(m_pricesRepository, {.titleField = "name", .emptyText = QT_TRID_NOOP("no prices found")}),
      m_roles(m_rolesRepository, {.titleField = "name", .searchesStoredText = true, .addRight = "canAddRoles", .editRight = "canEditRoles",
                                  .deleteRight = "canDeleteRoles", .emptyText = QT_TRID_NOOP("no roles found")}),
      m_settings({.addRight = "canShowGeneralSettings", .editRight = "canShowGeneralSettings"}, session),
      m_units(m_unitsRepository, {.titleField = "name", .addRight = "canAddUnits", .editRight = "canEditUnits", .deleteRight = "canDeleteUnits",
                                  .emptyText = QT_TRID_NOOP("no units found"), .form = pageUrl("Settings/UnitForm")}),
      m_users(m_usersRepository, {.titleField = "username", .translated = false, .searchFields = {"username", "firstName", "lastName"}, .addRight = "canAddUsers",
                                  .editRight = "canEditUsers", .deleteRight = "canDeleteUsers", .emptyText = QT_TRID_NOOP("no users found"),
                                  .viewTypes = {"list", "grid"}, .viewType = "grid", .form = pageUrl("Settings/UserForm")}, session)
{
    for (RecordList *list : std::initializer_list<RecordList *>{&m_company, &m_countries, &m_fundAccounts, &m_inventories, &m_languages, &m_paymentMethods, &m_prices,
                                                                 &m_roles, &m_settings, &m_units, &m_users}) {
        list->setPermissionCheck([&session](const QString &right) { return session.hasPermission(right); });
        connect(&session, &Session::userChanged, list, &RecordList::rightsChanged);
        const auto followShop = [list, &session] { list->setPicturesFolder(session.picturesFolder()); };
        connect(&session, &Session::settingsChanged, list, followShop);
        followShop();
    }
}
