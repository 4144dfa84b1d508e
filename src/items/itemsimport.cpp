#include "items/itemsimport.h"
#include "data/longchange.h"
#include "data/shorttask.h"
#include "items/importrelations.h"
#include "items/itemsfile.h"
#include "items/itemsrepository.h"
#include <QCoroFuture>
#include <QDeadlineTimer>
#include <QFileInfo>
#include <numeric>

static void rethrow(const std::exception_ptr &failure)
{
    if (failure)
        std::rethrow_exception(failure);
}

/// Whether a failure keeps out one item. The next ones would meet all others as well, and behind a full disk the engine has already
/// undone what the task did before.
static bool isOfItem(const Failure &failure)
{
    const auto ofDatabase = dynamic_cast<const DatabaseError *>(&failure);
    return !ofDatabase || ofDatabase->code() == SQLITE_CONSTRAINT;
}

/// Runs `work`, or reports why an item can't come in.
template <class Work> bool ItemsImport::attempt(const Entry &entry, Work work)
{
    try {
        work();
        return true;
    } catch (const Failure &failure) {
        if (!isOfItem(failure))
            throw;
        report.problems.append({entry.name, failure.message()});
        return false;
    }
}

void ItemsImport::readEntries()
{
    m_file = std::make_unique<ItemsFile>(m_path);
    if (const std::optional<Failure> problem = m_file->problem()) {
        report.skipped = m_file->count() - 1; // it counts as one itself
        report.problems.append({QFileInfo(m_path).fileName(), problem->message()});
        return;
    }
    progress.total = 2 * m_file->count(); // they are read once more to be stored
    QList<int> all(m_file->count());
    std::iota(all.begin(), all.end(), 0);
    ItemsFile::Reader<Entry> reader(*m_file, all, [](const Json &item) {
        Entry entry;
        valueFromJson("name", item[QStringLiteral("name")], entry.name);
        entry.name = entry.name.trimmed();
        valueFromJson("codes", item[QStringLiteral("codes")], entry.codes);
        if (const Json &notes = item[QStringLiteral("itemNotes")]; !notes.isNull())
            readOrKeep("itemNotes", notes, entry.notes);
        if (const auto *unit = item[QStringLiteral("unit")][QStringLiteral("name")].as<QString>())
            entry.unit = readName(*unit);
        entry.isDeleted = !item[QStringLiteral("deletedAt")].isNull();
        return entry;
    });
    int number = 0;
    for (auto some = reader.next(); !some.empty(); some = reader.next())
        for (const ItemsFile::Read<Entry> &item : some) {
            progress.step();
            Entry entry = item.result;
            entry.number = number++;
            if (entry.name.isEmpty())
                entry.name = QString::number(number);
            if (attempt(entry, [&] { rethrow(item.failure); }))
                entries.append(entry);
        }
}

/// Puts an item in the place of the stored one with its id, whose prices keep their rows. The result are the pictures that it had and has no more.
static QStringList replaceItem(DatabaseService &db, Item item, const QStringList &told, const PriceRights &rights)
{
    const std::optional<Item> stored = readById<Item>(db, item.id);
    if (!stored)
        throw notFound<Item>(item.name);
    if (!told.isEmpty()) {
        item = withRow(*stored, item, told);
        keepForbiddenPrices(item, *stored, rights);
        updateRecord(db, checkedItem(item, *stored));
        return {};
    }
    for (ItemPrice &price : item.salePriceList)
        for (const ItemPrice &old : stored->salePriceList) {
            if (price.deletedAt.isValid() || old.deletedAt.isValid() || price.price.id != old.price.id)
                continue;
            if (item.defaultSalePrice.id == price.id)
                item.defaultSalePrice.id = old.id;
            price.id = old.id;
            break;
        }
    keepForbiddenPrices(item, *stored, rights);
    updateRecord(db, item);
    return stored->media;
}

/// What the tasks that store the entries have in common.
struct ItemsImport::Storing
{
    QList<const Entry *> wanted;
    std::unique_ptr<ItemsFile::Reader<FileItem>> file;
    std::deque<ItemsFile::Read<FileItem>> next; ///< for those of `wanted` from `place` on
    qsizetype place = 0;
    LongChange change;
    std::unique_ptr<ImportRelations> relations;
};

ItemsImport::ItemsImport(const QString &path, const QString &picturesFolder) : m_path(path), m_picturesFolder(picturesFolder) {}
ItemsImport::~ItemsImport() = default;

/// Stores items together. When one of them fails they are tried one by one.
void ItemsImport::storeItems(DatabaseService &db, const QList<ReadItem> &items)
{
    const bool canChangePrices = rights.editPrices && rights.addPrices; // a file gives an item other ones as a whole
    const auto store = [&](const QList<ReadItem> &some) {
        QStringList replaced, ids;
        for (const ReadItem &one : some)
            ids.append(one.item.id);
        db.inTransaction([&] {
            m_storing->change.keep<Item>(db, ids);
            for (const auto &[entry, item, isNew, told, pictures, hasCost] : some)
                if (isNew)
                    insertRecord(db, item);
                else
                    replaced += replaceItem(db, item, told, {rights.editCost && hasCost, canChangePrices, canChangePrices});
        });
        m_unusedPictures += replaced;
        for (const ReadItem &one : some)
            ++(one.entry->conflictId.isEmpty()              ? report.imported
               : one.entry->choice == ImportChoice::Replace ? report.replaced
                                                            : report.duplicated);
    };
    try {
        store(items);
        return;
    } catch (const Failure &failure) {
        if (!isOfItem(failure))
            throw;
    }
    for (const ReadItem &one : items) // whose failure it is shows when they are alone
        if (!attempt(*one.entry, [&] { store({one}); }))
            m_unusedPictures += one.pictures;
}

void ItemsImport::startStoring()
{
    m_storing = std::make_unique<Storing>();
    QList<int> numbers;
    for (const Entry &entry : std::as_const(entries)) {
        if (entry.becomes() == ImportChoice::Skip) {
            ++report.skipped;
            continue;
        }
        m_storing->wanted.append(&entry);
        numbers.append(entry.number);
    }
    progress.total = progress.done + int(numbers.size());
    m_storing->file = std::make_unique<ItemsFile::Reader<FileItem>>(
        *m_file, numbers, [isOfTable = m_file->isTable()](const Json &map) { return readFileItem(map, isOfTable); });
}

bool ItemsImport::readNext()
{
    if (!m_storing)
        startStoring();
    auto &next = m_storing->next;
    if (!next.empty())
        return true;
    for (auto &found : m_storing->file->next()) {
        if (progress.isCancelled)
            throw GivenUp();
        if (!found.failure) // a full disk ends the import
            unpackPictures(found.result, m_picturesFolder, m_newPictures);
        next.push_back(std::move(found));
    }
    return !next.empty();
}

void ItemsImport::storeNext(DatabaseService &db)
{
    static constexpr size_t together = 10;
    Storing &storing = *m_storing;
    if (!storing.relations) {
        storing.change.begin(db);
        storing.relations = std::make_unique<ImportRelations>(db, storing.change, rights, m_picturesFolder, m_newPictures);
    }
    storing.change.demandUnderWay(db);
    const QDeadlineTimer end(shortTask);
    while (!storing.next.empty() && !end.hasExpired()) {
        QList<ReadItem> items;
        for (size_t i = 0; i < together && !storing.next.empty(); ++i) {
            progress.step();
            const auto &[read, failure] = storing.next.front();
            if (std::optional<ReadItem> item = completed(db, *storing.wanted[storing.place++], read, failure))
                items.append(std::move(*item));
            storing.next.pop_front();
        }
        storeItems(db, items);
    }
}

/// An item of the file with what it names in the shop; none when it can't come in.
std::optional<ItemsImport::ReadItem> ItemsImport::completed(DatabaseService &db, const Entry &entry, FileItem read,
                                                            const std::exception_ptr &failure)
{
    Item &item = read.item;
    const QStringList pictures = item.media;
    const bool isFound = attempt(entry, [&] {
        rethrow(failure);
        const bool replaces = entry.becomes() == ImportChoice::Replace;
        if (!(replaces ? rights.editItems : rights.addItems))
            throw Failure(QStringLiteral("no permission"));
        const bool isOfTable = m_file->isTable(); // an export has both on purpose
        if (entry.isUnclear && (replaces || (isOfTable && entry.conflictId.isEmpty())))
            throw Failure(QStringLiteral("unclear which item is meant"));
        if (!replaces && !rights.addPrices)
            keepDefaultPrice(read);
        m_storing->relations->complete(read);
        if (!entry.conflictId.isEmpty() && entry.choice == ImportChoice::Duplicate) { // no two items have a code or a note in common
            item.codes.removeIf(
                [&](const QString &code) { return db.selectWithArguments("SELECT 1 FROM Codes WHERE code = ?", code).next(); });
            item.itemNotes.removeIf(
                [&](const QString &note) { return db.selectWithArguments("SELECT 1 FROM ItemNotes WHERE note = ?", note).next(); });
        }
    });
    if (!isFound) {
        m_unusedPictures += pictures;
        return {};
    }
    item.id = entry.becomes() == ImportChoice::Replace ? entry.conflictId : entry.deletedId;
    const bool isNew = item.id.isEmpty();
    if (isNew)
        item.id = generateObjectId();
    return ReadItem{&entry, std::move(item), isNew, read.told, pictures, read.hasCost};
}

void ItemsImport::finish(DatabaseService &db)
{
    if (m_storing->relations)
        m_storing->change.finish(db);
    report.skipped += int(report.problems.size());
}

void ItemsImport::undo(DatabaseService &db)
{
    if (m_storing)
        m_storing->change.undo(db);
}

QCoro::Task<> storeItems(std::shared_ptr<ItemsImport> import, DatabaseWorker &worker)
{
    std::exception_ptr failure;
    try {
        while (true) {
            if (!co_await runOn(*QThreadPool::globalInstance(), [import] { return import->readNext(); }))
                break;
            co_await worker.runOnDatabaseWorker([import](DatabaseService &db) { import->storeNext(db); }, DatabaseWorker::Once);
        }
        co_await worker.runOnDatabaseWorker([import](DatabaseService &db) { import->finish(db); });
    } catch (...) {
        failure = std::current_exception();
    }
    if (!failure)
        co_return;
    co_await worker.runOnDatabaseWorker([import](DatabaseService &db) { import->undo(db); });
    std::rethrow_exception(failure);
}

void ItemsImport::deleteUnusedPictures(bool stored)
{
    for (const QString &picture : stored ? m_unusedPictures : m_newPictures)
        deletePicture(picture, m_picturesFolder);
}
