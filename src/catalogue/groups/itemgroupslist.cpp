#include "catalogue/groups/itemgroupslist.h"
#include "session/recordlists.h"
#include "ui/messages.h"

ItemGroupsList::ItemGroupsList(const ItemGroupsRepository &groups, const RecordKind &kind) : ListHolder(groups, kind), m_groups(groups)
{
    // A group carries those above it, and deleting one moves others.
    connect(this, &RecordList::edited, this, &RecordList::load);
    connect(this, &RecordList::edited, this, [this](const QStringList &ids) {
        QString open = m_openId;
        for (int row = find(open); ids.contains(open) && (row < 0 || rows()[row].deletedAt.isValid()); row = find(open))
            open = above(open); // which may have gone with it
        setOpenId(open);
    });
}

ItemGroupsList &ItemGroupsList::of(const Session &session)
{
    return dynamic_cast<ItemGroupsList &>(*session.lists().list(QStringLiteral("itemGroups")));
}

void ItemGroupsList::setOpenId(const QString &id)
{
    if (m_openId == id)
        return;
    m_openId = id;
    emit openIdChanged();
}

QString ItemGroupsList::above(const QString &id) const
{
    const int row = find(id);
    return row < 0 ? QString() : groupAbove(rows()[row]);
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
    if (used.isEmpty())
        ListHolder::decideRemoval(groups, used);
    else
        perform(askAndRemove(groups));
}

QCoro::Task<> ItemGroupsList::askAndRemove(QList<ItemGroup> groups)
{
    Messages::Question question;
    question.icon = QStringLiteral("trash");
    question.text = qtTrId("This group contains items. What would you like to do with them?");
    question.detail = namesOf(groups, groups.size()).join(u'\n');
    question.answers = {
        {qtTrId("Delete the group only and extract the content"), QStringLiteral("folder-open"), QStringLiteral("primary")}};
    if (isAllowed(QStringLiteral("canDeleteItems")))
        question.answers.append({qtTrId("Delete group and its content"), QStringLiteral("trash"), QStringLiteral("bad")});
    question.answers.append(Messages::no(qtTrId("cancel")));
    const int last = int(question.answers.size()) - 1;
    const Messages::Reply reply = co_await whileAlive(this, Messages::instance()->choose(question));
    if (reply.answer == last)
        co_return;
    if (reply.answer == 0)
        remove(idsOf(groups));
    else
        co_await removeWithItems(idsOf(groups));
}

QCoro::Task<> ItemGroupsList::removeWithItems(QStringList ids)
{
    const QList<ItemGroup> left = co_await whileAlive(this, m_groups.removeWithItems(ids));
    for (const ItemGroup &group : left)
        put(group);
    emit edited(idsOf(left));
}
