#pragma once
#include "data/repository.h"
#include "records/catalogue.h"

/// The nearest group above that isn't deleted; null at the top.
QString groupAbove(const ItemGroup &group);

/// The groups of items, which lie in each other. No two have the same title, whatever its letter case. A deleted group leaves
/// what lay in it to the group above, and is back once it is saved.
class ItemGroupsRepository : public Repository<ItemGroup>
{
public:
    using Repository::Repository;
    using Repository::remove;

    ItemGroup insert(DatabaseService &db, const ItemGroup &group) const override;
    ItemGroup update(DatabaseService &db, const ItemGroup &group) const override;
    std::optional<ItemGroup> remove(DatabaseService &db, const ItemGroup &group) const override;

    /// Deletes groups together with their items. Their sub-groups stay, in the group above.
    QFuture<QList<ItemGroup>> removeWithItems(const QStringList &ids) const;
};
