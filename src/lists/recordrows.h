#pragma once
#include "records/recordjson.h"
#include <QAbstractItemModel>
#include <QSet>

/// Records as the rows of a model. Roles are the keys of their fields.
template <class Record, class Model> class RecordRows : public Model
{
public:
    using Model::Model;

    const QList<Record> &rows() const { return m_rows; }

    int rowCount(const QModelIndex &parent = {}) const override { return parent.isValid() ? 0 : int(m_rows.size()); }
    QHash<int, QByteArray> roleNames() const override
    {
        QHash<int, QByteArray> names;
        int role = Qt::UserRole;
        forEachField<Record>([&](const auto &field) { names.insert(role++, field.key); });
        return names;
    }
    QVariant data(const QModelIndex &index, int role) const override
    {
        QVariant value;
        if (!this->checkIndex(index, QAbstractItemModel::CheckIndexOption::IndexIsValid))
            return value;
        const Record &row = m_rows[index.row()];
        int current = Qt::UserRole;
        forEachField<Record>([&](const auto &field) {
            if (current++ == role)
                value = valueToJson(row.*field.member).toVariant();
        });
        return value;
    }

protected:
    int find(const QString &id, int from = 0) const
    {
        const auto it = std::find_if(m_rows.begin() + from, m_rows.end(), [&](const Record &row) { return row.id == id; });
        return it == m_rows.end() ? -1 : int(it - m_rows.begin());
    }
    /// Takes new rows and touches only what differs, so that a view keeps its place. Gives the ids of those that are gone.
    QStringList replaceRows(const QList<Record> &fresh);
    void insertRecords(int row, const QList<Record> &records)
    {
        if (records.isEmpty())
            return;
        this->beginInsertRows({}, row, row + int(records.size()) - 1);
        m_rows = m_rows.first(row) + records + m_rows.sliced(row);
        this->endInsertRows();
    }
    void putRecord(const Record &record)
    {
        const int row = find(record.id);
        if (row < 0) {
            insertRecords(int(m_rows.size()), {record});
            return;
        }
        m_rows[row] = record;
        emit this->dataChanged(this->index(row), this->index(row));
    }
    void takeRow(int row)
    {
        this->beginRemoveRows({}, row, row);
        m_rows.removeAt(row);
        this->endRemoveRows();
    }

    void takeRecords(const QStringList &ids)
    {
        takeRows([gone = QSet(ids.begin(), ids.end())](const QString &id) { return gone.contains(id); });
    }

    QList<Record> m_rows;

private:
    /// Takes out all whose id `goes`, neighbours at one go: a view arranges itself anew each time. Gives their ids.
    template <class Goes> QStringList takeRows(Goes goes)
    {
        QStringList gone;
        for (int end = int(m_rows.size()), begin; end > 0; end = begin - 1) {
            for (begin = end; begin > 0 && goes(m_rows[begin - 1].id); --begin)
                gone.append(m_rows[begin - 1].id);
            if (begin == end)
                continue;
            this->beginRemoveRows({}, begin, end - 1);
            m_rows.remove(begin, end - begin);
            this->endRemoveRows();
        }
        return gone;
    }
};

template <class Record, class Model> QStringList RecordRows<Record, Model>::replaceRows(const QList<Record> &fresh)
{
    if (m_rows.isEmpty()) { // the first rows come at once
        insertRecords(0, fresh);
        return {};
    }
    QSet<QString> kept, present;
    for (const Record &row : fresh)
        kept.insert(row.id);
    const QStringList gone = takeRows([&](const QString &id) { return !kept.contains(id); });
    for (const Record &row : std::as_const(m_rows))
        present.insert(row.id);
    // One that has moved is taken out and put in again: a proxy model tells of a move as if all had changed.
    for (int i = 0; i < fresh.size(); ++i) {
        const QString &id = fresh[i].id;
        if (i + 1 < m_rows.size() && m_rows[i].id != id && m_rows[i + 1].id == id) { // its turn comes further down
            present.remove(m_rows[i].id);
            takeRow(i);
        }
        if (i >= m_rows.size() || m_rows[i].id != id) {
            if (present.contains(id))
                takeRow(find(id, i));
            insertRecords(i, {fresh[i]});
        } else if (!(m_rows[i] == fresh[i])) {
            m_rows[i] = fresh[i];
            emit this->dataChanged(this->index(i), this->index(i));
        }
    }
    return gone;
}
