#pragma once

class DatabaseService;

int newestSchemaVersion();

/// Brings a database of an older version up to date; refuses one that a newer program has written.
void runSchemaMigrations(DatabaseService &db);
