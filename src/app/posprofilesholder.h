#pragma once
#include "base/flow.h"
#include <QObject>
#include <QVariantList>
#include <qqmlintegration.h>

/// The shops of this installation, to choose one or add another.
class PosProfilesHolder : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QVariantList profiles READ profiles NOTIFY changed) ///< objects with `posId`, `name` and `current`
    Q_PROPERTY(bool loaded READ isLoaded NOTIFY changed)
    Q_PROPERTY(QString error READ error NOTIFY changed)
    Q_PROPERTY(bool authorizing READ isAuthorizing NOTIFY changed)
public:
    explicit PosProfilesHolder(QObject *parent = nullptr);

    QVariantList profiles() const { return m_profiles; }
    bool isLoaded() const { return m_loaded; }
    QString error() const { return m_error; }
    bool isAuthorizing() const { return m_authorizing; }

    /// Begins another shop, whose administrator gets at the backups of all, when one of the open shop agrees.
    Q_INVOKABLE void add(const QString &username, const QString &password) { launch(doAdd(username, password)); }

signals:
    void changed();
    void refused(const QString &reason);

private:
    QCoro::Task<> load();
    QCoro::Task<> doAdd(QString username, QString password);

    QVariantList m_profiles;
    bool m_loaded = false;
    QString m_error;
    bool m_authorizing = false;
};
