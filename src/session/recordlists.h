#pragma once
#include "data/fixedlist.h"
#include "data/inventoriesrepository.h"
#include "data/languagesrepository.h"
#include "data/recordlist.h"
#include "data/usersrepository.h"
#include "records/cash.h"
#include "records/money.h"
#include "records/namedrecords.h"
#include "records/places.h"
#include "records/shop.h"
#include "session/fundaccountslist.h"

class Session;

/// The users, whose form may come with a new password. Everybody may edit themselves, but only with the right to edit users
/// also their role, their level and whether they are active.
class UsersList : public ListHolder<User>
{
public:
    UsersList(const UsersRepository &users, const RecordKind &kind, const Session &session)
        : ListHolder(users, kind), m_users(users), m_session(session) {}

    bool canSave(const QString &id) const override { return ListHolder::canSave(id) || isSelf(id); }

protected:
    User permitted(const User &user) const override;
    QFuture<User> store(const User &user, const QVariantMap &values) override;
    /// Tells who will be deleted and who, because of what they have done, only deactivated.
    void decideRemoval(const QList<User> &users, const QSet<QString> &used) override;

private:
    bool isSelf(const QString &id) const;

    const UsersRepository &m_users;
    const Session &m_session;
};

/// The settings as the session has them, to be edited.
class SettingsList : public SingleRecord<Settings>
{
public:
    SettingsList(const RecordKind &kind, Session &session);
    void load() override;

protected:
    QFuture<Settings> store(const Settings &settings, const QVariantMap &values) override;

private:
    Session &m_session;
};

/// The lists of records that the pages of one session share. Each loads when it is first shown.
class RecordLists : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("Session.lists")
    Q_PROPERTY(RecordList *company READ company CONSTANT)
    Q_PROPERTY(RecordList *countries READ countries CONSTANT)
    Q_PROPERTY(RecordList *documentTypes READ documentTypes CONSTANT)
    Q_PROPERTY(RecordList *flags READ flags CONSTANT)
    Q_PROPERTY(RecordList *fundAccounts READ fundAccounts CONSTANT)
    Q_PROPERTY(RecordList *inventories READ inventories CONSTANT)
    Q_PROPERTY(RecordList *languages READ languages CONSTANT)
    Q_PROPERTY(RecordList *paymentMethods READ paymentMethods CONSTANT)
    Q_PROPERTY(RecordList *prices READ prices CONSTANT)
    Q_PROPERTY(RecordList *roles READ roles CONSTANT)
    Q_PROPERTY(RecordList *settings READ settings CONSTANT)
    Q_PROPERTY(RecordList *units READ units CONSTANT)
    Q_PROPERTY(RecordList *users READ users CONSTANT)
public:
    explicit RecordLists(Session &session);

    RecordList *company() { return &m_company; }
    RecordList *countries() { return &m_countries; }
    RecordList *documentTypes() { return &m_documentTypes; }
    RecordList *flags() { return &m_flags; }
    RecordList *fundAccounts() { return &m_fundAccounts; }
    RecordList *inventories() { return &m_inventories; }
    RecordList *languages() { return &m_languages; }
    RecordList *paymentMethods() { return &m_paymentMethods; }
    RecordList *prices() { return &m_prices; }
    RecordList *roles() { return &m_roles; }
    RecordList *settings() { return &m_settings; }
    RecordList *units() { return &m_units; }
    RecordList *users() { return &m_users; }

private:
    // A new kind: its repository, its list with what the screens need to know, its property.
    const Repository<Company> m_companyRepository;
    const Repository<Country> m_countriesRepository;
    const FundAccountsRepository m_fundAccountsRepository;
    const InventoriesRepository m_inventoriesRepository;
    const LanguagesRepository m_languagesRepository;
    const Repository<PaymentMethod> m_paymentMethodsRepository;
    const Repository<Price> m_pricesRepository;
    const RolesRepository m_rolesRepository;
    const Repository<Unit> m_unitsRepository;
    const UsersRepository m_usersRepository;

    SingleRecord<Company> m_company;
    ListHolder<Country> m_countries;
    FixedList m_documentTypes;
    FixedList m_flags;
    FundAccountsList m_fundAccounts;
    ListHolder<Inventory> m_inventories;
    ListHolder<Language> m_languages;
    ListHolder<PaymentMethod> m_paymentMethods;
    ListHolder<Price> m_prices;
    ListHolder<Role> m_roles;
    SettingsList m_settings;
    ListHolder<Unit> m_units;
    UsersList m_users;
};
