#pragma once
#include "lists/recordlist.h"

/// A list of ids and names to choose from that lies in no table. It never changes, unless a kind of its own loads it.
class FixedList : public RecordList
{
public:
    struct Row
    {
        QString id, name;
        QVariantMap more = {}; ///< of the record, for whoever picks it
        QVariantMap toMap() const
        {
            QVariantMap record = more;
            record.insert({{QStringLiteral("id"), id}, {QStringLiteral("name"), name}});
            return record;
        }
    };
    enum Order { AsGiven, ByName };
    FixedList(const RecordKind &kind, const QList<Row> &rows, Order order = AsGiven);

    int rowCount(const QModelIndex &parent = {}) const override { return parent.isValid() ? 0 : int(m_rows.size()); }
    QHash<int, QByteArray> roleNames() const override { return {{Id, QByteArrayLiteral("id")}, {Name, QByteArrayLiteral("name")}}; }
    QVariant data(const QModelIndex &index, int role) const override;

    void load() override;
    QVariantMap record(const QString &id) const override;
    QStringList ids() const override;
    QCoro::Task<QVariantMap> saveChanges(QVariantMap values, QVariantMap loaded) override;
    void planRemoval(const QStringList &ids) override { remove(ids); }
    void remove(const QStringList &) override { emit removeFailed(qtTrId("no permission")); }

protected:
    void setRows(const QList<Row> &rows);

private:
    enum { Id = Qt::UserRole, Name };
    void sortByName();

    QList<Row> m_rows;
};
