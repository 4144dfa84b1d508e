#include "data/settingsrepository.h"

std::optional<Settings> readSettings(DatabaseService &db)
{
    Statement row = db.selectWithArguments("SELECT " + selectColumns<Settings>() + " FROM Settings");
    if (!row.next())
        return {};
    auto settings = readRecord<Settings>(row, db.dataFolder());
    settings.complete();
    return settings;
}

Settings saveSettings(DatabaseService &db, Settings settings)
{
    if (const std::optional<Settings> stored = readSettings(db)) {
        settings.id = stored->id;
        settings.createdAt = stored->createdAt;
        return updateRecord(db, settings);
    }
    if (!settings.createdAt.isValid())
        settings.createdAt = QDateTime::currentDateTime();
    return insertRecord(db, settings);
}
