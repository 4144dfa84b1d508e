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

protected:
    /// `planRemoval` asks itself: a group may go alone or together with its items.
    void decideRemoval(const QList<ItemGroup> &groups, const QSet<QString> &used) override { launch(askAndRemove(idsOf(groups), !used.isEmpty())); }

private:
    enum { ParentId = Qt::UserRole - 100 };
    QCoro::Task<> askAndRemove(QStringList ids, bool haveContent);
    QCoro::Task<> removeWithItems(QStringList ids);

    const ItemGroupsRepository &m_groups;
};
