#pragma once
#include <QString>

class DatabaseService;

/// Gives a new database its tables and brings one of any older version up to date. Refuses one that a newer program has
/// written before anything in it changes.
void bringSchemaUpToDate(DatabaseService &db);

/// Where a database is kept as it was before the last update of its tables, until somebody signs in after a later opening.
QString copyBeforeUpdate(const QString &databasePath);
