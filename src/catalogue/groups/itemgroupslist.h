#pragma once
#include "items/itemgroupsrepository.h"
#include "lists/recordlist.h"

class Session;

/// The groups of items. To their fields they add `parentId`, the group in which they are found: the nearest one above that isn't
/// deleted, or nothing.
class ItemGroupsList : public ListHolder<ItemGroup>
{
    Q_OBJECT
    Q_PROPERTY(
        QString openId READ openId WRITE setOpenId NOTIFY openIdChanged) ///< the group whose content views of items show; empty for the top
public:
    ItemGroupsList(const ItemGroupsRepository &groups, const RecordKind &kind);
    static ItemGroupsList &of(const Session &session);

    QString openId() const { return m_openId; }
    void setOpenId(const QString &id);
    Q_INVOKABLE QString above(const QString &id) const; ///< the group in which one lies; empty at the top

    QHash<int, QByteArray> roleNames() const override;
    QVariant data(const QModelIndex &index, int role) const override;

signals:
    void openIdChanged();

protected:
    /// A group may go alone or together with its items, which is asked here.
    void decideRemoval(const QList<ItemGroup> &groups, const QSet<QString> &used) override;

private:
    enum { ParentId = Qt::UserRole - 100 };
    QCoro::Task<> askAndRemove(QList<ItemGroup> groups);
    QCoro::Task<> removeWithItems(QStringList ids);

    const ItemGroupsRepository &m_groups;
    QString m_openId;
};
