/*
 * Keeps one user's preferences as a single JSON text, stored under a key that starts with that
 * user's prefix. Loading picks the prefix, reads the state and writes it back; an update edits a
 * copy, and setState signals only a real difference before the result is written. If the text is
 * absent, empty or unusable, read() builds the state from separate keys instead.
 */
#include "upkeep/userprefs.h"
#include "records/recordjson.h"

UserPrefs::UserPrefs(Prefs &prefs, QObject *parent) : QObject(parent), m_prefs(prefs) {}

QFuture<void> UserPrefs::updateUserPrefs(const std::function<void(UserPrefsState &)> &change)
{
    // The change works on a copy, so setState can still compare it with the old state. save()
    // follows even if nothing differs.
    UserPrefsState state = m_state;
    change(state);
    setState(state);
    return save();
}

void UserPrefs::loadUserPrefs(const QString &userId)
{
    // Must come first: read() and save() both build their keys from the prefix.
    m_prefix = m_prefs.userPrefix(userId);
    setState(read());
    // Stores what read() found, so a state rebuilt from separate keys is there as one text at the
    // next load.
    save();
}

void UserPrefs::resetUserPrefs()
{
    m_prefix.clear();
    setState({});
}

void UserPrefs::setState(const UserPrefsState &state)
{
    if (state == m_state)
        return;
    m_state = state;
    emit changed();
}

QFuture<void> UserPrefs::save() { return m_prefs.set(m_prefix + QStringLiteral("userPrefs"), QString::fromUtf8(toJson(m_state).toText())); }

/// A record's values from the keys that older versions kept them under, as the map that `fromJson` reads.
template <HasFields Record> static Json fromOlderKeys(const Prefs &prefs, const QString &prefix)
{
    Json map;
    forEachField<Record>([&](const auto &field) {
        using Value = std::remove_cvref_t<decltype(Record().*field.member)>;
        const QString key = QString::fromLatin1(field.key);
        // A nested record becomes a nested map, yet its values are looked up with the same prefix,
        // beside those of the outer record.
        if constexpr (HasFields<Value>)
            map.set(key, fromOlderKeys<Value>(prefs, prefix));
        else
            map.set(key, prefs.value(prefix + QLatin1String(field.column)));
    });
    return map;
}

UserPrefsState UserPrefs::read() const
{
    const auto text = m_prefs.value(m_prefix + QStringLiteral("userPrefs")).as<QString>();
    if (text && !text->isEmpty()) {
        try {
            const Json stored = Json::parse(text->toUtf8());
            if (!stored.as<Json::Object>())
                refuseJson("userPrefs", stored);
            return fromJson<UserPrefsState>(stored);
        } catch (const Failure &failure) {
            qWarning("UserPrefsHolder: corrupt userPrefs blob, rebuilding from keys: %s", failure.what());
        }
    }

    Json older = fromOlderKeys<UserPrefsState>(m_prefs, m_prefix);
    Json filters, preferences;
    // Each index is cast to an ItemPlace, so the values must run from 0 without gaps and match the
    // table of texts.
    for (size_t i = 0; i < EnumTexts<ItemPlace>::texts.size(); ++i) {
        // A place has stored choices when the key that was always written is there.
        const QString filter = itemsFiltersKey(ItemPlace(i)), look = itemsUIPreferencesKey(ItemPlace(i));
        if (m_prefs.containsKey(m_prefix + filter + QStringLiteral(".activityStatus")))
            filters.set(filter, fromOlderKeys<ItemFilter>(m_prefs, m_prefix + filter + u'.'));
        if (m_prefs.containsKey(m_prefix + look + QStringLiteral(".viewType")))
            preferences.set(look, fromOlderKeys<ItemsUIPreferences>(m_prefs, m_prefix + look + u'.'));
    }
    older.set(QStringLiteral("itemsFilters"), filters);
    older.set(QStringLiteral("itemsUIPreferences"), preferences);
    return fromJson<UserPrefsState>(older);
}
