#pragma once
#include <QHash>
#include <QList>

/// Groups that are found by a key and keep the order in which they were first met. A new one is made from its key.
template <class Group> class OrderedGroups
{
public:
    Group &operator[](const QString &key)
    {
        const auto known = m_places.constFind(key);
        if (known != m_places.cend())
            return m_groups[*known];
        m_places.insert(key, m_groups.size());
        m_groups.append(Group{key});
        return m_groups.last();
    }
    const QList<Group> &all() const { return m_groups; }

private:
    QList<Group> m_groups;
    QHash<QString, qsizetype> m_places;
};
