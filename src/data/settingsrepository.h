#pragma once
#include "data/repository.h"
#include "records/shop.h"

/// The stored settings; nothing when the shop is not set up. Throws when they are there and cannot be read.
std::optional<Settings> readSettings(DatabaseService &db);

/// Writes the one row of settings, new or changed. The result keeps what settings carry beside their row.
Settings saveSettings(DatabaseService &db, Settings settings);
