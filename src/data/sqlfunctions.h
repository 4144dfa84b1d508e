#pragma once

class DatabaseService;

/// Makes the program's own SQL functions known to a connection, once for each.
void registerSqlFunctions(DatabaseService &db);
