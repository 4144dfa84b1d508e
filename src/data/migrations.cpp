#include "data/migrations.h"
#include "data/databaseservice.h"

int newestSchemaVersion() { return 5; }

void runSchemaMigrations(DatabaseService &)
{
}
