#include "firstrunholder.h"
#include "base/translator.h"
#include "session/recordlists.h"
#include "ui/messages.h"
#include "upkeep/firstrun.h"
#include "upkeep/posprofiles.h"
#include <QCoroFuture>

FirstRunHolder::FirstRunHolder(QObject *parent)
    : QObject(parent), m_session(*Session::instance()), m_localeBefore(Translator::instance().locale())
{
    try {
        m_canLeave = !m_session.profiles().currentPos().isEmpty();
    } catch (const Failure &failure) {
        reportError(failure);
    }
}

QCoro::Task<> FirstRunHolder::doInitialize()
{
    const QPointer self = this;
    m_error.clear();
    emit changed();
    Settings settings;
    QList<Language> languages;
    QList<Role> roles;
    QStringList otherShops;
    QString error;
    try {
        m_session.worker().closePosDatabase(); // of a try that has failed
        settings = co_await initializeDataWorker(m_session.worker(), m_session.folders().data);
        languages = co_await m_session.worker().runOnDatabaseWorker(
            [](DatabaseService &db) { return readRecords<Language>(db, "ORDER BY rowid"); });
        roles =
            co_await m_session.worker().runOnDatabaseWorker([](DatabaseService &db) { return readRecords<Role>(db, "ORDER BY rowid"); });
        if (m_canLeave)
            otherShops = co_await m_session.profiles().loadPosNames(m_session.profiles().posList(), m_session.worker());
    } catch (const std::exception &e) {
        reportError(e);
        error = messageOf(e);
    }
    if (!self)
        co_return;
    // The program may speak another language already, when this is a further shop.
    for (const Language &language : languages)
        if (language.locale() == m_localeBefore)
            settings.defaultLanguageId = language.id;
    m_error = error;
    m_ready = error.isEmpty();
    if (m_ready) {
        const QString name = QStringLiteral("Talvoro POS - %1").arg(QDate::currentDate().year());
        settings.posName = name;
        for (int number = 2; otherShops.contains(settings.posName); ++number)
            settings.posName = QStringLiteral("%1 (%2)").arg(name).arg(number);
        m_administrators = roles.first();
        m_session.setSettings(settings);
    }
    emit changed();
}

void FirstRunHolder::setSetting(QString Settings::*member, const QString &value)
{
    Settings settings = m_session.settings();
    settings.*member = value;
    m_session.setSettings(settings);
}

void FirstRunHolder::chooseLanguage(const QString &id)
{
    setSetting(&Settings::defaultLanguageId, id);
    const Language language = fromJson<Language>(Json::fromVariant(m_session.lists().list(QStringLiteral("languages"))->record(id)));
    if (Translator::instance().setLocale(language.locale()))
        perform(nameRoles());
}

/// As they are called in the language of the shop.
QCoro::Task<> FirstRunHolder::nameRoles() { co_await whileAlive(this, m_session.worker().runOnDatabaseWorker(nameDefaultRoles)); }

QVariantMap FirstRunHolder::firstUser() const
{
    User user;
    user.firstName = QStringLiteral("Admin");
    user.username = QStringLiteral("admin");
    user.role = m_administrators;
    user.role.name = qtTrId("Admin"); // as it is called since a language was chosen
    return toJson(user).toVariant().toMap();
}

void FirstRunHolder::finish(RecordEditor *editor)
{
    try {
        if (m_posId.isEmpty())
            m_posId = m_session.profiles().createPosProfile();
    } catch (const Failure &failure) {
        emit editor->failed(failure.message());
        return;
    }
    m_users.setPicturesFolder(posPicturesFolder(m_session.folders().data, m_posId));
    editor->save();
}

QFuture<User> FirstRunHolder::makeShop(const User &administrator, const QVariantMap &values)
{
    const QString path = posDatabasePath(m_session.folders().data, m_posId), password = values.value(QStringLiteral("password")).toString();
    // The wizard may be gone by then; the shop is there all the same.
    return completeFirstRunSetup(m_session.worker(), administrator, password, m_session.settings(), path)
        .then(&m_session, [&session = m_session, posId = m_posId, administrator] {
            session.profiles().setCurrentPos(posId);
            return administrator;
        });
}

void FirstRunHolder::leave()
{
    Translator::instance().setLocale(m_localeBefore);
    m_session.openShop();
}
