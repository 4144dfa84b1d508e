#include "lists/fixedlist.h"
#include "base/translator.h"
#include <QCollator>

FixedList::FixedList(const RecordKind &kind, const QList<Row> &rows, Order order) : RecordList(kind), m_rows(rows)
{
    m_loaded = order == AsGiven; // the others are put in order when they are first shown
    if (order == ByName)
        connect(&Translator::instance(), &Translator::localeChanged, this, [this] {
            if (m_loaded)
                sortByName();
        });
}

void FixedList::load()
{
    if (m_loaded)
        return;
    setLoading(true);
    sortByName();
    m_loaded = true;
    setLoading(false);
}

/// By the names in the language in use.
void FixedList::sortByName()
{
    const QCollator collator{QLocale()};
    std::vector<std::pair<QCollatorSortKey, Row>> sorted;
    for (const Row &row : std::as_const(m_rows))
        sorted.emplace_back(collator.sortKey(qtTrId(row.name.toUtf8())), row);
    std::stable_sort(sorted.begin(), sorted.end(), [](const auto &a, const auto &b) { return a.first < b.first; });
    beginResetModel();
    std::transform(sorted.begin(), sorted.end(), m_rows.begin(), [](const auto &entry) { return entry.second; });
    endResetModel();
}

QVariant FixedList::data(const QModelIndex &index, int role) const
{
    const Row row = m_rows.value(index.row());
    return role == Id ? row.id : role == Name ? row.name : QVariant();
}

QVariantMap FixedList::record(const QString &id) const
{
    const auto found = std::find_if(m_rows.begin(), m_rows.end(), [&](const Row &row) { return row.id == id; });
    return found == m_rows.end() ? QVariantMap() : found->toMap();
}

QStringList FixedList::ids() const
{
    QStringList ids;
    for (const Row &row : m_rows)
        ids.append(row.id);
    return ids;
}

void FixedList::setRows(const QList<Row> &rows)
{
    beginResetModel();
    m_rows = rows;
    m_loaded = true;
    endResetModel();
}

QCoro::Task<QVariantMap> FixedList::saveChanges(QVariantMap, QVariantMap)
{
    throw Failure(QStringLiteral("no permission"));
    co_return QVariantMap(); // makes it a coroutine
}
