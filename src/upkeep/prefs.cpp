/*
 * Holds the preferences in memory and writes them as one JSON file on a background thread.
 * `m_values` belongs to the calling side; `write` hands a snapshot of it to the thread through
 * `m_newest`, under the mutex. Each change also restarts a timer, after which `refreshBackup`
 * copies the stored file. The constructor loads the file or its backup, so values can be read as
 * soon as the object exists.
 */
#include "upkeep/prefs.h"
#include "base/files.h"
#include <QFile>

Prefs::Prefs(const QString &folder)
    : m_path(folder + QStringLiteral("/shared_preferences.json")), m_backupPath(folder + QStringLiteral("/shared_preferences.bak"))
{
    m_backupTimer.setSingleShot(true);
    m_backupTimer.setInterval(std::chrono::seconds(2));
    // Each `write` starts the timer again, so the copy is made two seconds after the last of
    // several changes.
    m_backupTimer.callOnTimeout([this] { refreshBackup(); });
    ensureHealthyStore();
}

Prefs::~Prefs() = default;

// The map is sorted by key, so equal values always give equal text. `refreshBackup` compares by
// that.
static QByteArray toText(const QMap<QString, Json> &values)
{
    Json::Object object;
    for (auto it = values.begin(); it != values.end(); ++it)
        object.emplace_back(it.key(), it.value());
    return Json(std::move(object)).toText();
}

// A missing file, one that can't be read or parsed, and JSON that isn't an object all give no
// result.
std::optional<Prefs::Values> Prefs::readHealthyFile(const QString &path)
{
    if (!QFile::exists(path))
        return {};
    try {
        const Json stored = Json::parse(readFile(path));
        if (const auto object = stored.as<Json::Object>())
            return Values(std::map<QString, Json>(object->begin(), object->end()));
    } catch (const Failure &failure) {
        qWarning("%s: %s", qUtf8Printable(path), failure.what());
    }
    return {};
}

void Prefs::ensureHealthyStore()
{
    if (const auto stored = readHealthyFile(m_path)) {
        m_values = *stored;
        refreshBackup();
        return;
    }
    // Asked before the restoring, which creates the file and would hide whether it was damaged or
    // missing.
    const bool isDamaged = QFile::exists(m_path);
    try {
        if (const auto copy = readHealthyFile(m_backupPath)) {
            // Taken over before the file is written, so the values are in use even if that fails.
            m_values = *copy;
            replaceFile(m_path, toText(*copy));
            qWarning(isDamaged ? "PrefsRecovery: store corrupt -> restored from .bak" : "PrefsRecovery: restored missing store from .bak");
        } else if (isDamaged) {
            removeFile(m_path);
            qWarning("PrefsRecovery: store corrupt, no valid .bak -> deleted; plugin will recreate");
        }
    } catch (const Failure &failure) {
        qWarning("PrefsRecovery.ensureHealthyStore failed: %s", failure.what());
    }
}

void Prefs::refreshBackup()
{
    m_thread.run([this] {
        try {
            // Reads the file back instead of copying `m_values`, so only what has reached the disk
            // and can be parsed replaces the older copy. It runs on the same thread as the writing
            // and never meets a half-done job.
            const auto stored = readHealthyFile(m_path);
            const QByteArray text = stored ? toText(*stored) : QByteArray();
            if (stored && !(QFile::exists(m_backupPath) && readFile(m_backupPath) == text)) // as it is at most starts
                replaceFile(m_backupPath, text);
        } catch (const Failure &failure) {
            qWarning("PrefsRecovery.scheduleBackup failed: %s", failure.what());
        }
    });
}

const Json &Prefs::value(const QString &key) const
{
    // Static because a reference is returned. A reference to a stored value shouldn't be kept
    // across a change.
    static const Json none;
    const auto found = m_values.constFind(key);
    return found == m_values.constEnd() ? none : *found;
}

QFuture<void> Prefs::set(const QString &key, const Json &value)
{
    m_values.insert(key, value);
    return write();
}

QFuture<void> Prefs::remove(const QString &key)
{
    m_values.remove(key);
    return write();
}

QFuture<void> Prefs::write()
{
    const int version = ++m_version;
    {
        const std::lock_guard lock(m_mutex);
        m_newest = m_values;
        m_newestVersion = version;
    }
    m_backupTimer.start();
    return m_thread.run([this, version] {
        // Three quick changes queue jobs 1, 2 and 3. If the first starts after the third change,
        // it writes version 3, and the other two end here with their change already on the disk.
        if (m_written >= version)
            return; // a burst of changes is written once
        Values values;
        int newest;
        {
            // Copied out so that the lock isn't held while the disk is busy and the interface
            // doesn't wait for it.
            const std::lock_guard lock(m_mutex);
            values = m_newest;
            newest = m_newestVersion;
        }
        try {
            replaceFile(m_path, toText(values));
        } catch (const Failure &failure) {
            qWarning("Preferences not saved: %s", failure.what());
            // Lets the future fail. `m_written` stays as it was, so the next job writes again.
            throw;
        }
        m_written = newest;
    });
}

/// Older versions kept these for all users together.
static bool isUserScopedKey(const QString &key)
{
    static const QStringList beginnings{QStringLiteral("itemsFiltersFor"), QStringLiteral("itemsUIPreferencesFor"),
                                        QStringLiteral("last_item_"), QStringLiteral("lbl_")};
    static const QStringList names{QStringLiteral("quick_access_items"), QStringLiteral("selectedFormat"),
                                   QStringLiteral("app_theme_mode")};
    return names.contains(key) ||
           std::any_of(beginnings.begin(), beginnings.end(), [&](const QString &beginning) { return key.startsWith(beginning); });
}

QString Prefs::userPrefix(const QString &userId)
{
    const QString prefix = QStringLiteral("u.%1.").arg(userId);
    const QString migrated = prefix + QStringLiteral("__migrated_v1");
    if (value(migrated) != Json(true)) {
        // Iterates over a copy because the loop inserts into `m_values`. The shared entries stay
        // for the next user, and a value this user already has isn't replaced.
        const Values shared = m_values;
        for (auto it = shared.begin(); it != shared.end(); ++it)
            if (isUserScopedKey(it.key()) && !containsKey(prefix + it.key()))
                m_values.insert(prefix + it.key(), it.value());
        // Goes into the same write as the copied values, so the file never has the mark without
        // them.
        m_values.insert(migrated, true);
        write();
    }
    return prefix;
}
