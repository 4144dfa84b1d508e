#include "posprofilesholder.h"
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
