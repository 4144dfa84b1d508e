#pragma once
#include <QString>
#include <functional>

class DatabaseWorker;

/// Copies a shop's database to a new file while the shop goes on selling; blocks the calling thread. The copy belongs to one moment and has
/// all that was sent to the worker before. `onProgress` gets the part that is done, 0 to 1.
void copyDatabase(DatabaseWorker &worker, const QString &source, const QString &target, const std::function<void(double)> &onProgress);

/// Puts empty logs beside a copy. They replace those of a crashed shop over which the copy is laid one day, and which would be
/// played back into it. Whoever opens the copy deletes them.
void addEmptyLogs(const QString &copy);

/// Whether all of a database can be read; damaged sums, which are only a cache, are made anew for that. It reads the whole file, and is
/// given up once `isUnwanted` says so.
bool isSoundDatabase(const QString &path, const std::function<bool()> &isUnwanted = {});
