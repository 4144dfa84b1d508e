#pragma once
#include "data/databaseworker.h"
#include "items/importconflicts.h"
#include "items/itemsrepository.h"
#include "items/progress.h"
#include "records/catalogue.h"
#include <QCoroTask>
#include <memory>

class ItemsFile;
struct FileItem;

/// What somebody may do by an import. Without the right to add prices a new item keeps only the one that it is sold for at first.
/// Items that name what the shop lacks stay out for whoever may not add that.
struct ImportRights : PriceRights
{
    bool addItems = true, editItems = true;
    bool addUnits = true, addPriceLists = true, addPrintStations = true;
};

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
    using Entry = ImportEntry;

    ItemsImport(const QString &path, const QString &picturesFolder);
    ~ItemsImport();

    /// Looks through the file. Refuses one that cannot be read as a whole.
    void readEntries();
    /// Finds out which entries the shop has already. Only reads.
    void findConflicts(DatabaseService &db) { ::findConflicts(db, entries); }

    // The entries are stored by tasks that are short enough for a sale between them. One that can't be stored keeps no other out. What
    // they name and the shop lacks is made: groups, units, price lists, print stations and taxes.
    /// Takes some from the file, on any thread; false behind the last one.
    bool readNext();
    void storeNext(DatabaseService &db);
    /// Until then nothing counts: an import that ends earlier, however it does, has stored nothing.
    void finish(DatabaseService &db);
    void undo(DatabaseService &db);

    /// Deletes the pictures that no item names, once it is known whether the task succeeded.
    void deleteUnusedPictures(bool stored);

    ImportRights rights;
    QList<Entry> entries;
    ImportReport report;
    Progress progress;

private:
    struct ReadItem
    {
        const Entry *entry;
        Item item;
        bool isNew;           ///< else it takes the place of the one with its id
        QStringList told;     ///< the keys of what a table says of it; empty when the file says all
        QStringList pictures; ///< that were made for it
        bool hasCost;         ///< the file says it
    };
    template <class Work> bool attempt(const Entry &entry, Work work);
    void storeItems(DatabaseService &db, const QList<ReadItem> &items);
    void startStoring();
    std::optional<ReadItem> completed(DatabaseService &db, const Entry &entry, FileItem read, const std::exception_ptr &failure);

    struct Storing;
    const QString m_path, m_picturesFolder;
    std::unique_ptr<ItemsFile> m_file;
    QStringList m_newPictures, m_unusedPictures;
    std::unique_ptr<Storing> m_storing;
};

/// Stores all that an import has read, or nothing.
QCoro::Task<> storeItems(std::shared_ptr<ItemsImport> import, DatabaseWorker &worker);
