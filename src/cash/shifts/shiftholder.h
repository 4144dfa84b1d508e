#pragma once
#include "base/flow.h"
#include <QObject>
#include <QVariant>
#include <memory>
#include <qqmlintegration.h>

/// What a shift came to, as far as the user may know it.
class ShiftHolder : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString end MEMBER m_end NOTIFY endChanged) ///< of a closed shift, as its record has it; empty for the open one
    Q_PROPERTY(QVariant from READ from NOTIFY changed)     ///< when it began; null where that isn't known
    Q_PROPERTY(QVariant to READ to NOTIFY changed)         ///< its end; of the open one the moment of these figures
    /// An object for all users, and one for each who made something in the shift, with
    /// - `userId` and `name`, which are empty for all, and the number of their `documents`
    /// - `incoming` and `outgoing`: objects with `title`, `total` and perhaps `discount`
    /// - `moved`, of the three kinds of vouchers: objects with `title`, `icon`, `tone`, `total`, `accounts` and `methods`
    /// - `balance` and `accounts`, what all money together has changed; without the right to see accounts there is no balance
    /// Accounts and methods are objects with `name` and `value`. Undefined until it was read.
    Q_PROPERTY(QVariant parts MEMBER m_parts NOTIFY changed)
    Q_PROPERTY(int deletedSince MEMBER m_deletedSince NOTIFY changed) ///< documents that went after its end: see `countDeletedSince`
    Q_PROPERTY(QString error MEMBER m_error NOTIFY changed)
public:
    explicit ShiftHolder(QObject *parent = nullptr);

    QVariant from() const { return m_from.isValid() ? m_from : QVariant(); }
    QVariant to() const { return m_to.isValid() ? m_to : QVariant(); }

    Q_INVOKABLE void load() { launch(doLoad()); }
    /// What a list of documents shows these by: those of a user, or without an id of all.
    Q_INVOKABLE QVariantMap whereDocuments(const QString &userId) const;

signals:
    void endChanged();
    void changed();

private:
    QCoro::Task<> doLoad();

    QString m_end;
    QDateTime m_from, m_to;
    QVariant m_parts;
    int m_deletedSince = 0;
    QString m_error;
    std::unique_ptr<QObject> m_request; ///< what a newer one replaces is no longer read
};
