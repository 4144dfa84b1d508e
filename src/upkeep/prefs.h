#pragma once
#include "base/background.h"
#include "base/json.h"
#include <QMap>
#include <QTimer>
#include <mutex>
#include <optional>

/// What this account's users have chosen: texts, flags, numbers and lists of texts by key, in "shared_preferences.json".
///
/// Reading costs nothing. A change is seen at once and is on the disk within moments, written beside the interface. A copy of
/// the last good file lies next to it and takes its place when the file is lost or damaged.
class Prefs
{
public:
    explicit Prefs(const QString &folder);
    ~Prefs();
    Prefs(const Prefs &) = delete;

    const Json &value(const QString &key) const; ///< null when there is none
    bool containsKey(const QString &key) const { return m_values.contains(key); }
    /// The result is there when the change is on the disk; it fails when it cannot be written.
    QFuture<void> set(const QString &key, const Json &value);
    QFuture<void> remove(const QString &key);

    /// What stands before the keys of one user. The first call copies the choices that older versions kept for all users.
    QString userPrefix(const QString &userId);

private:
    using Values = QMap<QString, Json>;

    static std::optional<Values> readHealthyFile(const QString &path);
    void ensureHealthyStore();
    void refreshBackup();
    QFuture<void> write();

    const QString m_path;
    const QString m_backupPath;
    Values m_values;
    int m_version = 0; ///< counts changes

    std::mutex m_mutex; ///< guards the two that follow
    Values m_newest;
    int m_newestVersion = 0;
    int m_written = 0; ///< the version on the disk; only touched on the thread

    QTimer m_backupTimer;
    BackgroundThread m_thread; // the last member: it ends before what its jobs use
};
