#include "catalogue/itemgroupslist.h"

ItemGroupsList::ItemGroupsList(const ItemGroupsRepository &groups, const RecordKind &kind) : ListHolder(groups, kind), m_groups(groups)
{
    // A group carries those above it, and deleting one moves others.
    connect(this, &RecordList::edited, this, &RecordList::load);
}

QHash<int, QByteArray> ItemGroupsList::roleNames() const
{
    QHash<int, QByteArray> names = ListHolder::roleNames();
    names.insert(ParentId, QByteArrayLiteral("parentId"));
    return names;
}

QVariant ItemGroupsList::data(const QModelIndex &index, int role) const
{
    if (role != ParentId || !index.isValid())
        return ListHolder::data(index, role);
    return groupAbove(rows()[index.row()]);
}

void ItemGroupsList::decideRemoval(const QList<ItemGroup> &groups, const QSet<QString> &used)
{
    QVariantMap question;
    if (!used.isEmpty())
        question = {{QStringLiteral("text"), qtTrId("This group contains items. What would you like to do with them?")},
                    {QStringLiteral("yes"), qtTrId("Delete the group only and extract the content")},
                    {QStringLiteral("no"), qtTrId("cancel")},
                    {QStringLiteral("icon"), QStringLiteral("trash")},
                    {QStringLiteral("hasContent"), true}};
    emit removalPlanned(idsOf(groups), question);
}

QCoro::Task<> ItemGroupsList::doRemoveWithItems(QString id)
{
    const QPointer self = this;
    QString error;
    try {
        demand(isAllowed(QStringLiteral("canDeleteItems")));
        const QFuture<ItemGroup> removing = m_groups.removeWithItems(id);
        co_await removing;
    } catch (const std::exception &e) {
        error = messageOf(e);
    }
    if (!self)
        co_return;
    if (error.isEmpty())
        emit edited(id);
    else
        emit removeFailed(error);
}
