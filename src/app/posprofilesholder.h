#pragma once
#include <QCoroTask>
#include <QObject>
#include <QVariantList>
#include <qqmlintegration.h>

/// The shops of this installation, to choose one.
class PosProfilesHolder : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QVariantList profiles READ profiles NOTIFY changed) ///< objects with `posId`, `name` and `current`
    Q_PROPERTY(bool loaded READ isLoaded NOTIFY changed)
    Q_PROPERTY(QString error READ error NOTIFY changed)
public:
    explicit PosProfilesHolder(QObject *parent = nullptr);

    QVariantList profiles() const { return m_profiles; }
    bool isLoaded() const { return m_loaded; }
    QString error() const { return m_error; }

signals:
    void changed();

private:
    QCoro::Task<> load();

    QVariantList m_profiles;
    bool m_loaded = false;
    QString m_error;
};
