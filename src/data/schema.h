#pragma once

class DatabaseService;

// What an opening completes. Each costs a look when nothing is missing.
void createMissingTables(DatabaseService &db);
void addMissingColumns(DatabaseService &db);
void bringIndexesUpToDate(DatabaseService &db); ///< those that queries count on; a table that is made anew has lost its own
