#include "lists/fixedlist.h"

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

QCoro::Task<QVariantMap> FixedList::save(QVariantMap)
{
    throw Failure(QStringLiteral("no permission"));
    co_return QVariantMap(); // makes it a coroutine
}
