#include "session/recordlists.h"

QFuture<User> UsersList::store(const User &user, const QVariantMap &values)
{
    const auto password = values.constFind(QStringLiteral("password"));
    return password == values.constEnd() ? m_users.save(user) : m_users.save(user, password->toString());
}

/// A page of a feature's QML module, by name: this layer may not include it.
static QUrl page(const char *path)
{
    return QUrl(QStringLiteral("qrc:/qt/qml/Talvoro/%1.qml").arg(QLatin1String(path)));
}

RecordLists::RecordLists(DatabaseWorker &worker, const std::function<bool(const QString &)> &hasPermission)
    : m_languagesRepository(worker), m_rolesRepository(worker), m_unitsRepository(worker), m_usersRepository(worker),
      m_languages(m_languagesRepository, {.titleField = "name", .emptyText = "no languages found"}),
      m_roles(m_rolesRepository, {.titleField = "name", .addRight = "canAddRoles", .editRight = "canEditRoles", .deleteRight = "canDeleteRoles",
                                  .emptyText = "no roles found"}),
      m_units(m_unitsRepository, {.titleField = "name", .addRight = "canAddUnits", .editRight = "canEditUnits", .deleteRight = "canDeleteUnits",
                                  .emptyText = "no units found", .form = page("Settings/UnitForm")}),
      m_users(m_usersRepository, {.titleField = "username", .addRight = "canAddUsers", .editRight = "canEditUsers", .deleteRight = "canDeleteUsers",
                                  .emptyText = "no users found", .viewTypes = {"list", "grid"}, .viewType = "grid", .form = page("Settings/UserForm")})
{
    for (RecordList *list : std::initializer_list<RecordList *>{&m_languages, &m_roles, &m_units, &m_users})
        list->setPermissionCheck(hasPermission);
}
