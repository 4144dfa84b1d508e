#pragma once
#include <array>

class DatabaseService;

struct TableSchema
{
    const char *name;
    const char *columns; ///< columns and table constraints, in brackets
};

/// All tables, in the order in which they are made.
extern const std::array<TableSchema, 52> tableSchemas;

/// Makes the tables that are missing. A new, empty database gets `newestVersion` as its version at once.
void createSchema(DatabaseService &db, int newestVersion);

/// Makes the indexes that queries count on. Table rebuilds drop them, so this runs at every opening.
void createIndexes(DatabaseService &db);
