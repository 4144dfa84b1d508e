#pragma once
#include "data/recordlist.h"
#include "data/usersrepository.h"
#include "records/money.h"
#include "records/namedrecords.h"
#include "records/places.h"
#include <functional>

/// The users, whose form may come with a new password.
class UsersList : public ListHolder<User>
{
public:
    UsersList(const UsersRepository &users, const RecordKind &kind) : ListHolder(users, kind), m_users(users) {}

protected:
    QFuture<User> store(const User &user, const QVariantMap &values) override;

private:
    const UsersRepository &m_users;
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
    RecordLists(DatabaseWorker &worker, const std::function<bool(const QString &)> &hasPermission);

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
