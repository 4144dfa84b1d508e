#pragma once
#include "items/progress.h"
#include "data/databaseservice.h"
#include <QStringList>

class ItemsFile;

enum class ImportChoice { Skip, Duplicate, Replace };

struct ImportReport
{
    struct Problem
    {
        QString item; ///< its name, or where it stands in the file
        QString reason;
    };
    int imported = 0, duplicated = 0, replaced = 0, skipped = 0;
    QList<Problem> problems; ///< why items didn't come in that nobody has skipped; they count as skipped, too
};

/// One import, from the file to its report. The steps follow each other, on whatever threads.
class ItemsImport
{
public:
    /// An item of the file.
    struct Entry
    {
        int number;
        QString name;
        QStringList codes;
        QString conflictId; ///< of an item of the shop that has one of the codes
        ImportChoice choice = ImportChoice::Skip; ///< what becomes of it then
    };

    ItemsImport(const QString &path, const QString &picturesFolder) : m_path(path), m_picturesFolder(picturesFolder) {}

    /// Looks through the file. Refuses one that cannot be read as a whole.
    void readEntries();
    /// Finds out which entries the shop has already. Only reads.
    void findConflicts(DatabaseService &db);
    /// Stores the entries; one that can't be stored keeps no other out. What they name and the shop lacks is made: groups, units,
    /// price lists, print stations and taxes. As one task, so that an import which ends early has stored nothing.
    void store(DatabaseService &db);
    /// Deletes the pictures that no item names, once it is known whether the task succeeded.
    void deleteUnusedPictures(bool stored);

    QList<Entry> entries;
    ImportReport report;
    Progress progress;

private:
    void storeEntry(DatabaseService &db, const Entry &entry, class Relations &relations, ItemsFile &file);

    const QString m_path, m_picturesFolder;
    QStringList m_newPictures, m_replacedPictures;
};
