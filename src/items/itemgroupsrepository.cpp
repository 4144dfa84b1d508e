/*
 * Saves and deletes groups while keeping their titles unique and their tree connected. Inserting
 * and updating both check the title first. Before a group goes, its sub-groups are hung below the
 * nearest group above that still stands; its items move there too, or are deleted with it in
 * `removeWithItems`.
 */
#include "items/itemgroupsrepository.h"

/// Deleted groups keep their titles, because they may come back.
static void refuseTakenTitle(DatabaseService &db, const ItemGroup &group)
{
    const QString title = group.title.toLower();
    // IS NOT holds for a null id as well, where <> would match no row. Titles are compared in Qt
    // because lower() of SQLite changes only ASCII letters by default, so "Äpfel" and "äpfel"
    // would count as different.
    for (Statement row = db.selectWithArguments("SELECT title, deletedAt FROM ItemGroup WHERE id IS NOT ?", group.id); row.next();) {
        if (row.text(0).toLower() != title)
            continue;
        std::vector why{Failure::key(QStringLiteral("A group with this title already exists"))};
        if (!row.isNull(1))
            why.insert(why.end(), {Failure::fixed(QStringLiteral(" ")),
                                   Failure::key(QStringLiteral("but it is deleted; the search filters can show it"))});
        throw Failure(why);
    }
}

ItemGroup ItemGroupsRepository::insert(DatabaseService &db, const ItemGroup &group) const
{
    refuseTakenTitle(db, group);
    return Repository::insert(db, group);
}

ItemGroup ItemGroupsRepository::update(DatabaseService &db, const ItemGroup &group) const
{
    refuseTakenTitle(db, group);
    ItemGroup saved = group;
    saved.deletedAt = {};
    return Repository::update(db, saved);
}

QString groupAbove(const ItemGroup &group)
{
    Maybe<ItemGroup> above = group.parent;
    while (above && above->deletedAt.isValid())
        above = Maybe<ItemGroup>(above->parent);
    return above ? above->id : QString();
}

static ItemGroup storedGroup(DatabaseService &db, const QString &id)
{
    const std::optional<ItemGroup> group = readById<ItemGroup>(db, id);
    if (!group)
        throw notFound<ItemGroup>();
    return *group;
}

std::optional<ItemGroup> ItemGroupsRepository::remove(DatabaseService &db, const ItemGroup &group) const
{
    // Read from the database, since the parent in the group that was passed may be out of date.
    const QString above = groupAbove(storedGroup(db, group.id));
    db.execute("UPDATE Items SET groupId = ? WHERE groupId IS ?", above, group.id);
    db.execute("UPDATE ItemGroup SET parent = ? WHERE parent IS ?", above, group.id);
    return removeRecord(db, group);
}

QFuture<QList<ItemGroup>> ItemGroupsRepository::removeWithItems(const QStringList &ids) const
{
    return worker().runOnDatabaseWorker([ids](DatabaseService &db) {
        QList<ItemGroup> removed;
        for (const QString &id : ids) {
            // Read anew for each id, because an earlier round may have moved this group: if P and
            // its sub-group C are both deleted, C already lies in the group above P when its turn
            // comes.
            const ItemGroup group = storedGroup(db, id);
            // Items that were deleted before keep their earlier time.
            db.execute("UPDATE Items SET deletedAt = ? WHERE groupId IS ? AND deletedAt IS NULL", QDateTime::currentDateTime(), id);
            db.execute("UPDATE ItemGroup SET parent = ? WHERE parent IS ?", groupAbove(group), id);
            removed.append(removeRecord(db, group).value());
        }
        return removed;
    });
}
