#pragma once
#include "data/databaseservice.h"
#include "items/progress.h"

/// Writes all items to a file, with their pictures and without ids, for `ItemsImport` to read. The file is there whole or not at
/// all. Only reads the shop. Their costs are left out for those who may not know them.
void exportItems(DatabaseService &db, const QString &path, Progress &progress, bool hasCosts = true);
