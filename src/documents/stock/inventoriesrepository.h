#pragma once
#include "data/repository.h"
#include "records/namedrecords.h"

/// The inventories. Stock is counted from all documents that ever named one, so none can be deleted.
class InventoriesRepository : public Repository<Inventory>
{
public:
    using Repository::Repository;
    using Repository::remove;
    std::optional<Inventory> remove(DatabaseService &, const Inventory &) const override
    {
        throw Failure(QStringLiteral("notImplementedYet"));
    }
};
