#pragma once
#include "data/recordlist.h"
#include "data/usersrepository.h"
#include "records/money.h"
#include "records/namedrecords.h"
#include "records/places.h"

class Session;

/// The users, whose form may come with a new password. Everybody may edit themselves, but only with the right to edit users
/// also their role, their level and whether they are active.
class UsersList : public ListHolder<User>
{
public:
    UsersList(const UsersRepository &users, const RecordKind &kind, const Session &session)
        : ListHolder(users, kind), m_users(users), m_session(session) {}

protected:
    User permitted(const User &user) const override;
    QFuture<User> store(const User &user, const QVariantMap &values) override;

private:
    const UsersRepository &m_users;
    const Session &m_session;
};

/// The lists of records that the pages of one session share. Each loads when it is first shown.
class RecordLists : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("Session.lists")
    Q_PROPERTY(RecordList *languages READ languages CONSTANT)
    Q_PROPERTY(RecordList *roles READ roles CONSTANT)
    Q_PROPERTY(RecordList *units READ units CONSTANT)
    Q_PROPERTY(RecordList *users READ users CONSTANT)
public:
    explicit RecordLists(Session &session);

    RecordList *languages() { return &m_languages; }
    RecordList *roles() { return &m_roles; }
    RecordList *units() { return &m_units; }
    RecordList *users() { return &m_users; }

private:
    // A new kind: its repository, its list with what the screens need to know, its property.
    const Repository<Language> m_languagesRepository;
    const Repository<Role> m_rolesRepository;
    const Repository<Unit> m_unitsRepository;
    const UsersRepository m_usersRepository;

    ListHolder<Language> m_languages;
    ListHolder<Role> m_roles;
    ListHolder<Unit> m_units;
    UsersList m_users;
};
