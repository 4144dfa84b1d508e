#include "settings/settingslist.h"
#include "session/session.h"

SettingsList::SettingsList(const RecordKind &kind, Session &session)
    : SingleRecord(session.repository<Repository<Settings>>(), kind), m_session(session)
{
    connect(&session, &Session::settingsChanged, this, &SettingsList::load);
    load();
    m_loaded = true;
}

void SettingsList::load() { assign({m_session.settings()}); }

QFuture<Settings> SettingsList::store(const Settings &settings, const std::optional<Settings> &loaded, const QVariantMap &)
{
    return m_session.saveSettings(loaded ? withChanges(m_session.settings(), *loaded, settings) : settings);
}
