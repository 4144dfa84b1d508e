#pragma once
#include <QList>
#include <algorithm>
#include <optional>

/// Entries that are open side by side, such as the bills in the tabs of a page or the contacts in a client's form, and the one
/// that is shown. No two are equal.
///
/// What is changed is given by value: callers pass entries of this very object.
template <class Entry>
class OpenedDocuments
{
public:
    OpenedDocuments() = default;
    /// The current one need not be among the entries.
    explicit OpenedDocuments(const QList<Entry> &entries, std::optional<Entry> current = {}) : m_current(std::move(current)) { assign(entries); }

    const QList<Entry> &entries() const { return m_entries; }
    const std::optional<Entry> &current() const { return m_current; }
    bool operator==(const OpenedDocuments &) const = default;

    /// Opens an entry, or returns to it when it is open.
    void addToSelection(Entry entry)
    {
        if (!m_entries.contains(entry))
            m_entries.append(entry);
        selectOpenedEntry(std::move(entry));
    }
    void selectOpenedEntry(Entry entry) { m_current = std::move(entry); }
    void clearCurrentOpenedEntry() { m_current.reset(); }
    /// Puts the new state of an entry in its place.
    void replaceInSelection(Entry old, Entry fresh)
    {
        if (!m_entries.contains(old))
            return;
        if (m_current == old)
            m_current = fresh;
        QList<Entry> entries = m_entries;
        std::replace(entries.begin(), entries.end(), old, fresh);
        assign(entries);
    }
    /// Leaves no current entry when any is removed.
    template <class Test>
    void removeOpenedEntriesWhere(const Test &test)
    {
        if (m_entries.removeIf(test) > 0)
            clearCurrentOpenedEntry();
    }
    /// Shows the replacement next, or instead of a closed current entry its neighbour.
    void closeOpenedEntry(Entry entry, std::optional<Entry> replacement = {})
    {
        const qsizetype place = m_entries.indexOf(entry);
        if (place < 0)
            return;
        m_entries.removeAt(place);
        if (replacement)
            addToSelection(*std::move(replacement));
        else if (m_current == entry)
            m_current = m_entries.isEmpty() ? std::nullopt : std::optional(m_entries[std::min(place, m_entries.size() - 1)]);
    }

private:
    void assign(const QList<Entry> &entries)
    {
        m_entries.clear();
        for (const Entry &entry : entries)
            if (!m_entries.contains(entry))
                m_entries.append(entry);
    }

    QList<Entry> m_entries;
    std::optional<Entry> m_current;
};
