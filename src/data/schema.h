#pragma once
#include <array>

class DatabaseService;

struct TableSchema
{
    const char *name;
    const char *columns; ///< columns and table constraints, in brackets
};

/// All tables, in the order in which they are made.
extern const std::array<TableSchema, 53> tableSchemas;

// What an opening completes. Each costs a look when nothing is missing.
void createMissingTables(DatabaseService &db);
void addMissingColumns(DatabaseService &db);
void bringIndexesUpToDate(DatabaseService &db); ///< those that queries count on; a table that is made anew has lost its own
