#pragma once
#include "data/usersrepository.h"
#include "lists/recordlist.h"
#include "session/session.h"

/// The users, whose form may come with a new password. Everybody may edit themselves, but only with the right to edit users
/// also their role, their level and whether they are active.
class UsersList : public ListHolder<User>
{
public:
    UsersList(const RecordKind &kind, Session &session)
        : ListHolder(session.repository<UsersRepository>(), kind), m_users(session.repository<UsersRepository>()), m_session(session)
    {}

    bool canSave(const QString &id) const override { return ListHolder::canSave(id) || isSelf(id); }

protected:
    User permitted(const User &user) const override;
    QFuture<User> store(const User &user, const std::optional<User> &loaded, const QVariantMap &values) override;
    /// Tells who will be deleted and who, because of what they have done, only deactivated.
    void decideRemoval(const QList<User> &users, const QSet<QString> &used) override;

private:
    bool isSelf(const QString &id) const;

    const UsersRepository &m_users;
    const Session &m_session;
};
