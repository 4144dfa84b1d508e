#include "posprofilesholder.h"
#include "base/outcome.h"
#include "data/usersrepository.h"
#include "session/session.h"
#include "upkeep/posprofiles.h"
#include <QCoroFuture>

PosProfilesHolder::PosProfilesHolder(QObject *parent) : QObject(parent) { launch(load()); }

static QCoro::Task<QVariantList> readProfiles()
{
    Session &session = *Session::instance();
    const QStringList ids = session.profiles().posList();
    const QString current = session.profiles().currentPos();
    const QStringList names = co_await session.profiles().loadPosNames(ids, session.worker());
    QVariantList profiles;
    for (int i = 0; i < ids.size(); ++i)
        profiles.append(QVariantMap{
            {QStringLiteral("posId"), ids[i]}, {QStringLiteral("name"), names[i]}, {QStringLiteral("current"), ids[i] == current}});
    co_return profiles;
}

QCoro::Task<> PosProfilesHolder::load()
{
    const auto [profiles, error] = co_await whileAlive(this, outcomeOf(reported(readProfiles())));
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
