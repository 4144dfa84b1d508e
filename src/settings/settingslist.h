#pragma once
#include "lists/recordlist.h"
#include "records/shop.h"

class Session;

/// The settings as the session has them, to be edited.
class SettingsList : public SingleRecord<Settings>
{
public:
    SettingsList(const RecordKind &kind, Session &session);
    void load() override;

protected:
    QFuture<Settings> store(const Settings &settings, const std::optional<Settings> &loaded, const QVariantMap &values) override;

private:
    Session &m_session;
};
