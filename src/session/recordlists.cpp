#include "session/recordlists.h"
#include "base/translator.h"
#include "records/documenttype.h"
#include "records/flags.h"
#include "session/sections.h"
#include "session/session.h"

bool UsersList::isSelf(const QString &id) const { return m_session.user() && m_session.user()->id == id; }

User UsersList::permitted(const User &user) const
{
    User allowed = ListHolder::permitted(user);
    if (!canEdit() && isSelf(user.id)) {
        const User &self = *m_session.user();
        allowed.role = self.role;
        allowed.level = self.level;
        allowed.isActive = self.isActive;
    }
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

/// Names who goes and who only stops working here. Empty when all go: that needs no words of its own.
static QVariantMap removalQuestion(const QStringList &deleted, const QStringList &deactivated)
{
    const auto naming = [](const QString &text, const QStringList &names) {
        return Translator::filled(text, {{QStringLiteral("userNames"), names.join(QStringLiteral(", "))}});
    };
    QVariantMap question{{QStringLiteral("icon"), QStringLiteral("user-gear")}, {QStringLiteral("no"), qtTrId("cancel")}};
    if (deactivated.isEmpty())
        return {};
    if (deleted.isEmpty()) {
        question[QStringLiteral("text")] = deactivated.size() == 1 ? qtTrId("user_in_use_message") : naming(qtTrId("users_in_use_message"), deactivated);
        question[QStringLiteral("yes")] = qtTrId("deactivate");
    } else {
        question[QStringLiteral("title")] = qtTrId("mixed_user_action");
        question[QStringLiteral("text")] = naming(qtTrId("users_to_delete"), deleted) + u'\n' + naming(qtTrId("users_to_deactivate"), deactivated);
        question[QStringLiteral("yes")] = qtTrId("proceed_action");
    }
    return question;
}

void UsersList::decideRemoval(const QList<User> &users, const QSet<QString> &used)
{
    QStringList deleted, deactivated;
    for (const User &user : users)
        if (!isSelf(user.id))
            (used.contains(user.id) ? deactivated : deleted).append(titleOf(toJson(user).toVariant().toMap()));
    if (deleted.isEmpty() && deactivated.isEmpty())
        emit removeFailed(qtTrId("you cannot delete yourself"));
    else
        emit removalPlanned(idsOf(users), removalQuestion(deleted, deactivated));
}

static QList<FixedList::Row> documentTypeRows()
{
    QList<FixedList::Row> rows;
    for (size_t i = 0; i < EnumTexts<DocumentType>::texts.size(); ++i)
        if (const auto type = DocumentType(i); isDocumentTypeAvailable(type))
            rows.append({enumText(type), documentTypeLabelKey(type)});
    return rows;
}

static QList<FixedList::Row> flagRows()
{
    QList<FixedList::Row> rows;
    for (const QString &code : QString::fromLatin1(flagCodes).split(u' '))
        rows.append({code, QStringLiteral("flags.") + code});
    return rows;
}

RecordLists::RecordLists(Session &session)
    : m_companyRepository(session.worker()), m_countriesRepository(session.worker()), m_fundAccountsRepository(session.worker()),
      m_inventoriesRepository(session.worker()), m_languagesRepository(session.worker()), m_paymentMethodsRepository(session.worker()),
      m_pricesRepository(session.worker()), m_rolesRepository(session.worker()), m_unitsRepository(session.worker()), m_usersRepository(session.worker()),
      m_company(m_companyRepository, {.addRight = "canShowCompanyInfoSection", .editRight = "canShowCompanyInfoSection"}),
      m_countries(m_countriesRepository, {.titleField = "name", .searchesStoredText = true, .addRight = "canAddCountries", .editRight = "canEditCountries",
                                          .deleteRight = "canDeleteCountries", .pickerAddRight = "canEditCountries", .emptyText = QT_TRID_NOOP("no countries found"),
                                          .viewTypes = {"list", "grid"}, .viewType = "grid", .form = pageUrl("Settings/CountryForm")}),
      m_documentTypes({.titleField = "name", .emptyText = QT_TRID_NOOP("no documentTypes found")}, documentTypeRows()),
      m_flags({.titleField = "name", .searchFields = {"id", "name"}, .emptyText = QT_TRID_NOOP("no countries found"), .row = pageUrl("Settings/FlagRow")}, flagRows()),
      m_fundAccounts(m_fundAccountsRepository, {.titleField = "title", .addRight = "canAddFundAccounts", .editRight = "canEditFundAccounts",
                                                .deleteRight = "canDeleteFundAccounts", .emptyText = QT_TRID_NOOP("no fundAccounts found"),
                                                .viewTypes = {"list", "grid"}, .form = pageUrl("Settings/FundAccountForm"),
                                                .row = pageUrl("Settings/FundAccountRow"), .cell = pageUrl("Settings/FundAccountCell")}),
      m_inventories(m_inventoriesRepository, {.titleField = "name", .addRight = "canAddInventories", .editRight = "canEditInventories",
                                              .deleteRight = "canDeleteInventories", .emptyText = QT_TRID_NOOP("no inventories found"),
                                              .viewTypes = {"list", "grid"}, .viewType = "grid"}),
      m_languages(m_languagesRepository, {.titleField = "name", .searchFields = {"name", "nativeName"}, .emptyText = QT_TRID_NOOP("no languages found")}),
      m_paymentMethods(m_paymentMethodsRepository, {.titleField = "title", .activeField = "enabled", .inactiveText = QT_TRID_NOOP("disabled"),
                                                    .searchesStoredText = true, .addRight = "canAddPaymentMethods",
                                                    .editRight = "canEditPaymentMethods", .deleteRight = "canDeletePaymentMethods",
                                                    .emptyText = QT_TRID_NOOP("no payment methods found"), .viewTypes = {"list", "grid"}, .viewType = "grid",
                                                    .form = pageUrl("Settings/PaymentMethodForm"), .row = pageUrl("Settings/PaymentMethodRow"),
                                                    .cell = pageUrl("Settings/PaymentMethodCell")}),
      m_prices(m_pricesRepository, {.titleField = "name", .searchesStoredText = true, .addRight = "canAddPricesList", .editRight = "canEditPricesList",
                                    .deleteRight = "canDeletePricesList", .emptyText = QT_TRID_NOOP("no prices found"), .form = pageUrl("Settings/PriceForm")}),
      m_roles(m_rolesRepository, {.titleField = "name", .searchesStoredText = true, .addRight = "canAddRoles", .editRight = "canEditRoles",
                                  .deleteRight = "canDeleteRoles", .emptyText = QT_TRID_NOOP("no roles found"), .form = pageUrl("Settings/RoleForm")}),
      m_settings({.addRight = "canShowGeneralSettings", .editRight = "canShowGeneralSettings"}, session),
      m_units(m_unitsRepository, {.titleField = "name", .addRight = "canAddUnits", .editRight = "canEditUnits", .deleteRight = "canDeleteUnits",
                                  .emptyText = QT_TRID_NOOP("no units found"), .form = pageUrl("Settings/UnitForm")}),
      m_users(m_usersRepository, {.titleField = "firstName lastName", .translated = false, .activeField = "isActive", .inactiveText = QT_TRID_NOOP("inactive"),
                                  .searchFields = {"username", "firstName", "lastName"}, .addRight = "canAddUsers", .editRight = "canEditUsers",
                                  .deleteRight = "canDeleteUsers", .emptyText = QT_TRID_NOOP("no users found"),
                                  .viewTypes = {"list", "grid"}, .viewType = "grid", .where = {{"isActive", true}},
                                  .form = pageUrl("Settings/UserForm"), .filterForm = pageUrl("Settings/UserFilters")}, session)
{
    for (RecordList *list : std::initializer_list<RecordList *>{&m_company, &m_countries, &m_documentTypes, &m_flags, &m_fundAccounts, &m_inventories, &m_languages, &m_paymentMethods,
                                                                &m_prices, &m_roles, &m_settings, &m_units, &m_users}) {
        list->setPermissionCheck([&session](const QString &right) { return session.hasPermission(right); });
        connect(&session, &Session::userChanged, list, &RecordList::rightsChanged);
        const auto followShop = [list, &session] { list->setPicturesFolder(session.picturesFolder()); };
        connect(&session, &Session::settingsChanged, list, followShop);
        followShop();
    }
}
