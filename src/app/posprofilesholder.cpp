#include "posprofilesholder.h"
#include "base/outcome.h"
#include "data/usersrepository.h"
#include "session/session.h"
#include "upkeep/posprofiles.h"
#include <QCoroFuture>

PosProfilesHolder::PosProfilesHolder(QObject *parent) : QObject(parent) { launch(load()); }

QCoro::Task<> PosProfilesHolder::load()
{
    const QPointer self = this;
    Session &session = *Session::instance();
    QVariantList profiles;
    QString error;
    try {
        const QStringList ids = session.profiles().posList();
        const QString current = session.profiles().currentPos();
        const QStringList names = co_await session.profiles().loadPosNames(ids, session.worker());
        for (int i = 0; i < ids.size(); ++i)
            profiles.append(QVariantMap{
                {QStringLiteral("posId"), ids[i]}, {QStringLiteral("name"), names[i]}, {QStringLiteral("current"), ids[i] == current}});
    } catch (const std::exception &e) {
        reportError(e);
        error = messageOf(e);
    }
    if (!self)
        co_return;
    m_profiles = profiles;
    m_error = error;
    m_loaded = true;
    emit changed();
}

QCoro::Task<> PosProfilesHolder::doAdd(QString username, QString password)
{
    m_authorizing = true;
    emit changed();
    const auto check = [username, password](DatabaseService &db) {
        return authorizeAdministrator(db, username, password, "no permission");
    };
    const auto [user, refusal] = co_await whileAlive(this, outcomeOf(Session::instance()->worker().runOnDatabaseWorker(check)));
    m_authorizing = false;
    emit changed();
    if (refusal.isEmpty())
        Session::instance()->addPosProfile();
    else
        emit refused(refusal);
}
