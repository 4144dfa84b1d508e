#pragma once
#include "records/userprefsstate.h"
#include "upkeep/prefs.h"
#include <QObject>

/// The preferences of the signed-in user. Every change is saved at once.
class UserPrefs : public QObject
{
    Q_OBJECT
public:
    explicit UserPrefs(Prefs &prefs, QObject *parent = nullptr);

    const UserPrefsState &state() const { return m_state; }
    /// The result is there when the change is on the disk; it fails when it cannot be written.
    QFuture<void> updateUserPrefs(const std::function<void(UserPrefsState &)> &change);

    void loadUserPrefs(const QString &userId); ///< at sign-in
    void resetUserPrefs();                     ///< at sign-out; what is changed then belongs to nobody

signals:
    void changed();

private:
    UserPrefsState read() const;
    void setState(const UserPrefsState &state);
    QFuture<void> save();

    Prefs &m_prefs;
    QString m_prefix; ///< before the user's keys; empty while nobody is signed in
    UserPrefsState m_state;
};
