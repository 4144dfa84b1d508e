#pragma once
#include "data/databaseworker.h"
#include "records/shop.h"

/// The stored settings; nothing when the shop is not set up. Throws when they are there and cannot be read.
std::optional<Settings> readSettings(DatabaseService &db);

/// Writes the one row of settings, new or changed. The result keeps what settings carry beside their row.
Settings saveSettings(DatabaseService &db, Settings settings);

class SettingsRepository
{
public:
    explicit SettingsRepository(DatabaseWorker &worker) : m_worker(worker) {}

    QFuture<std::optional<Settings>> getSettings() const { return m_worker.runOnDatabaseWorker(readSettings); }
    QFuture<Settings> save(const Settings &settings) const
    {
        return m_worker.runOnDatabaseWorker([settings](DatabaseService &db) { return saveSettings(db, settings); });
    }

private:
    DatabaseWorker &m_worker;
};
