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

RecordLists::RecordLists(Session &session)
    : m_languagesRepository(session.worker()), m_rolesRepository(session.worker()), m_unitsRepository(session.worker()), m_usersRepository(session.worker()),
      m_languages(m_languagesRepository, {.titleField = "name", .searchFields = {"name", "nativeName"}, .emptyText = QT_TRID_NOOP("no languages found")}),
      m_roles(m_rolesRepository, {.titleField = "name", .searchesStoredText = true, .addRight = "canAddRoles", .editRight = "canEditRoles",
                                  .deleteRight = "canDeleteRoles", .emptyText = QT_TRID_NOOP("no roles found")}),
      m_units(m_unitsRepository, {.titleField = "name", .addRight = "canAddUnits", .editRight = "canEditUnits", .deleteRight = "canDeleteUnits",
                                  .emptyText = QT_TRID_NOOP("no units found"), .form = pageUrl("Settings/UnitForm")}),
      m_users(m_usersRepository, {.titleField = "username", .translated = false, .searchFields = {"username", "firstName", "lastName"}, .addRight = "canAddUsers",
                                  .editRight = "canEditUsers", .deleteRight = "canDeleteUsers", .emptyText = QT_TRID_NOOP("no users found"),
                                  .viewTypes = {"list", "grid"}, .viewType = "grid", .form = pageUrl("Settings/UserForm")}, session)
{
    for (RecordList *list : std::initializer_list<RecordList *>{&m_languages, &m_roles, &m_units, &m_users}) {
        list->setPermissionCheck([&session](const QString &right) { return session.hasPermission(right); });
        connect(&session, &Session::userChanged, list, &RecordList::rightsChanged);
        const auto followShop = [list, &session] { list->setPicturesFolder(session.picturesFolder()); };
        connect(&session, &Session::settingsChanged, list, followShop);
        followShop();
    }
}
