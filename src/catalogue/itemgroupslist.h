#pragma once
#include "items/itemgroupsrepository.h"
#include "lists/recordlist.h"

/// The groups of items. To their fields they add `parentId`, the group in which they are found: the nearest one above that isn't
/// deleted, or nothing.
class ItemGroupsList : public ListHolder<ItemGroup>
{
    Q_OBJECT
public:
    ItemGroupsList(const ItemGroupsRepository &groups, const RecordKind &kind);

    QHash<int, QByteArray> roleNames() const override;
    QVariant data(const QModelIndex &index, int role) const override;

    /// Deletes a group together with its items; `remove` leaves them to the group above.
    Q_INVOKABLE void removeWithItems(const QString &id) { launch(doRemoveWithItems(id)); }

protected:
    /// Asks other words for a group with content, and says by `hasContent` that both ways of deleting are to be offered.
    void decideRemoval(const QList<ItemGroup> &groups, const QSet<QString> &used) override;

private:
    enum { ParentId = Qt::UserRole - 100 };
    QCoro::Task<> doRemoveWithItems(QString id);

    const ItemGroupsRepository &m_groups;
};
