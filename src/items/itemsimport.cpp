#include "items/itemsimport.h"
#include "base/files.h"
#include "data/longchange.h"
#include "data/shorttask.h"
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

/// Runs `work`, or reports why an item can't come in. An error that the next items would meet as well goes on.
template <class Work> bool ItemsImport::attempt(const Entry &entry, Work work)
{
    try {
        work();
        return true;
    } catch (const Failure &failure) {
        const auto ofDatabase = dynamic_cast<const DatabaseError *>(&failure);
        if (ofDatabase && ofDatabase->code() != SQLITE_CONSTRAINT)
            throw;
        report.problems.append({entry.name, failure.message()});
        return false;
    }
}

void ItemsImport::readEntries()
{
    m_file = std::make_unique<ItemsFile>(m_path);
    progress.total = 2 * m_file->count(); // they are read once more to be stored
    QList<int> all(m_file->count());
    std::iota(all.begin(), all.end(), 0);
    ItemsFile::Reader<Entry> reader(*m_file, all, [](const Json &item) {
        Entry entry;
        valueFromJson("name", item[QStringLiteral("name")], entry.name);
        valueFromJson("codes", item[QStringLiteral("codes")], entry.codes);
        if (const Json &notes = item[QStringLiteral("itemNotes")]; !notes.isNull())
            readOrKeep("itemNotes", notes, entry.notes);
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

void ItemsImport::findConflicts(DatabaseService &db)
{
    QStringList codes, notes;
    for (const Entry &entry : std::as_const(entries)) {
        codes += entry.codes;
        notes += entry.notes;
    }
    // No two items have a code or a note in common, not even deleted ones.
    QHash<QString, QString> owners, deletedOwners, deletedOwnersOfNotes;
    for (
        Statement row = db.selectWithArguments(
            "SELECT code, itemId, deletedAt IS NULL FROM Codes JOIN Items ON Items.id = itemId WHERE code IN (SELECT value FROM json_each(?))",
            codes);
        row.next();)
        (row.integer(2) ? owners : deletedOwners).insert(row.text(0), row.text(1));
    for (
        Statement row = db.selectWithArguments(
            "SELECT note, itemId FROM ItemNotes JOIN Items ON Items.id = itemId WHERE deletedAt IS NOT NULL AND note IN (SELECT value FROM json_each(?))",
            notes);
        row.next();)
        deletedOwnersOfNotes.insert(row.text(0), row.text(1));

    QSet<QString> returned;
    const auto bringBack = [&](Entry &entry, const QString &id) {
        if (id.isEmpty() || !entry.conflictId.isEmpty() || !entry.deletedId.isEmpty() || returned.contains(id))
            return;
        entry.deletedId = id;
        returned.insert(id);
    };
    for (Entry &entry : entries) {
        for (const QString &code : std::as_const(entry.codes))
            if (entry.conflictId.isEmpty())
                entry.conflictId = owners.value(code);
        for (const QString &code : std::as_const(entry.codes))
            bringBack(entry, deletedOwners.value(code));
        for (const QString &note : std::as_const(entry.notes))
            bringBack(entry, deletedOwnersOfNotes.value(note));
    }
    findSameNames(db);
}

/// An item without codes is known by its name. Of several with one name each stands for one of the shop's.
void ItemsImport::findSameNames(DatabaseService &db)
{
    QStringList names;
    QSet<QString> known;
    for (const Entry &entry : std::as_const(entries)) {
        known << entry.conflictId << entry.deletedId;
        if (entry.codes.isEmpty())
            names.append(entry.name);
    }
    QHash<QString, QStringList> owners, deletedOwners;
    for (Statement row = db.selectWithArguments(
             "SELECT name, id, deletedAt IS NULL FROM Items WHERE name IN (SELECT value FROM json_each(?)) ORDER BY rowid", names);
         row.next();)
        if (const QString id = row.text(1); !known.contains(id))
            (row.integer(2) ? owners : deletedOwners)[row.text(0)].append(id);
    const auto take = [](QHash<QString, QStringList> &from, const QString &name) {
        const auto found = from.find(name);
        return found == from.end() || found->isEmpty() ? QString() : found->takeFirst();
    };
    for (Entry &entry : entries) {
        if (!entry.codes.isEmpty() || !entry.conflictId.isEmpty() || !entry.deletedId.isEmpty())
            continue;
        if (!entry.isDeleted)
            entry.conflictId = take(owners, entry.name);
        if (entry.conflictId.isEmpty())
            entry.deletedId = take(deletedOwners, entry.name);
    }
}

/// Where a new picture goes. A shop of an older version may lack the folder.
static QString newPicture(const QString &folder, const QString &extension, QStringList &written)
{
    makeFolder(folder);
    written.append(QStringLiteral("%1/%2.%3").arg(folder, generateObjectId(), extension));
    return written.last();
}

/// Finds by their names what items of other shops refer to, and makes what this one lacks.
class Relations
{
public:
    Relations(DatabaseService &db, LongChange &change, const QString &picturesFolder, QStringList &newPictures)
        : m_db(db), m_change(change), m_picturesFolder(picturesFolder), m_newPictures(newPictures)
    {}

    Price ownPriceList()
    {
        if (!m_ownPriceList)
            m_ownPriceList = readOwnPriceList(m_db);
        if (!m_ownPriceList)
            throw Failure(QStringLiteral("no prices found"));
        return *m_ownPriceList;
    }
    template <class Record> Record find(const Json &map, const char *key = "name")
    {
        QString name;
        valueFromJson(key, map[QString::fromLatin1(key)], name);
        Record known = knownRecords<Record>().value(name.toUpper()); // no reference: a group above may be added meanwhile
        if (known.id.isEmpty())
            known = insert(made<Record>(map));
        if constexpr (std::is_same_v<Record, ItemGroup>)
            if (known.deletedAt.isValid()) { // it comes back with its items
                known.deletedAt = {};
                m_change.keep<ItemGroup>(m_db, {known.id});
                known = updateRecord(m_db, known);
            }
        knownRecords<Record>().insert(name.toUpper(), known);
        return known;
    }
    Tax findTax(const Json &map)
    {
        Tax tax = fromJson<Tax>(map);
        tax.id.clear();
        if (!m_taxes)
            m_taxes = readRecords<Tax>(m_db);
        const auto known = std::find_if(m_taxes->begin(), m_taxes->end(), [&](const Tax &other) { return equalButForRow(other, tax); });
        if (known != m_taxes->end())
            return *known;
        m_taxes->append(insert(tax));
        return m_taxes->last();
    }

private:
    template <class Record> using ByName = std::optional<QHash<QString, Record>>;

    template <class Record> Record insert(Record record)
    {
        record.id = generateObjectId();
        m_change.keep<Record>(m_db, {record.id});
        return insertRecord(m_db, record);
    }

    template <class Record> QHash<QString, Record> &knownRecords()
    {
        ByName<Record> &known = std::get<ByName<Record>>(m_known);
        if (!known) {
            known.emplace();
            for (const Record &record : readRecords<Record>(m_db, "ORDER BY rowid DESC")) // so that of two the first one counts
                known->insert(nameOf(record).toUpper(), record);
        }
        return *known;
    }
    template <class Record> static QString nameOf(const Record &record)
    {
        if constexpr (requires { record.title; })
            return record.title;
        else
            return record.name;
    }
    template <class Record> Record made(const Json &map)
    {
        if constexpr (std::is_same_v<Record, PrintStation>) {
            PrintStation station = fromJson<PrintStation>(map);
            station.id.clear();
            return station;
        } else if constexpr (std::is_same_v<Record, ItemGroup>) {
            ItemGroup group;
            valueFromJson("title", map[QStringLiteral("title")], group.title);
            if (const Json &color = map[QStringLiteral("color")]; !color.isNull())
                readOrKeep("color", color, group.color);
            if (const Json &parent = map[QStringLiteral("parent")]; !parent.isNull())
                group.parent = find<ItemGroup>(parent, "title");
            if (const auto *image = map[QStringLiteral("image")].as<QString>())
                group.image = copyOfOwn(*image);
            return group;
        } else {
            Record record;
            valueFromJson("name", map[QStringLiteral("name")], record.name);
            return record;
        }
    }

    /// The picture of a group that was in this shop before; files don't carry those.
    QString copyOfOwn(const QString &picture)
    {
        const QFileInfo file(picture);
        if (!isPictureName(picture) || !file.isFile() || file.canonicalPath() != QFileInfo(m_picturesFolder).canonicalFilePath())
            return {};
        const QString copy = newPicture(m_picturesFolder, file.suffix(), m_newPictures);
        copyFile(picture, copy);
        return copy;
    }

    DatabaseService &m_db;
    LongChange &m_change;
    const QString m_picturesFolder;
    QStringList &m_newPictures;
    std::tuple<ByName<ItemGroup>, ByName<Unit>, ByName<Price>, ByName<PrintStation>> m_known;
    std::optional<QList<Tax>> m_taxes;
    std::optional<Price> m_ownPriceList;
};

/// An item of a file, and beside it what still has to be found in the shop, or made there.
struct FileItem
{
    Item item;
    QStringList told;       ///< the keys of what a table says; empty when the file says all
    QList<Json> priceLists; ///< of its prices; null for the shop's own
    Json group, unit, stations, taxes, media;
    bool hasCost = true; ///< else whoever has exported it may not know it
};

/// The prices of an item, and which of them it is sold for at first: the one that says the same as the file's default.
static void readPrices(Json &map, QList<Json> &priceLists)
{
    const QString listKey = QStringLiteral("price"), nameKey = QStringLiteral("name"), pricesKey = QStringLiteral("salePriceList"),
                  defaultKey = QStringLiteral("defaultSalePrice");
    const Json defaultPrice = map[defaultKey];
    const auto *given = map[pricesKey].as<Json::Array>();
    if (!given)
        refuseJson("salePriceList", map[pricesKey]);
    Json::Array prices;
    std::optional<size_t> same, sameList;
    for (const Json &price : *given) {
        priceLists.append(price[listKey]);
        if (price == defaultPrice)
            same = prices.size();
        if (!sameList && price[QStringLiteral("deletedAt")].isNull() && price[listKey][nameKey] == defaultPrice[listKey][nameKey])
            sameList = prices.size();
        Json own = price;
        own.set(QStringLiteral("id"), generateObjectId());
        own.set(listKey, Json::Object{{nameKey, QString(QLatin1String(""))}});
        prices.push_back(own);
    }
    const std::optional<size_t> first = same ? same : sameList;
    if (!first)
        throw Failure(QStringLiteral("Can't find defaultSalePrice in item.salePriceList"));
    map.set(defaultKey, prices[*first]);
    map.set(pricesKey, prices);
}

/// Gives a new item what its table doesn't say, and tells what that said.
static QStringList completeRow(Json &map)
{
    QStringList told;
    for (const auto &[key, value] : *map.as<Json::Object>())
        told.append(key);
    const QString pricesKey = QStringLiteral("salePriceList"), valueKey = QStringLiteral("value");
    if (!told.contains(pricesKey))
        map.set(pricesKey, Json::Array{Json::Object{{valueKey, 0.0}}});
    const Json price = map[pricesKey].as<Json::Array>()->front();
    for (const Json &amount : {map[QStringLiteral("costPrice")], price[valueKey]})
        if (const auto *text = amount.as<QString>())
            throw Failure(
                {Failure::fixed(QStringLiteral("\u2068%1\u2069: ").arg(*text)), Failure::key(QStringLiteral("amount can't be read"))});
    map.set(QStringLiteral("defaultSalePrice"), price);
    map.set(QStringLiteral("isSalable"), true);
    map.set(QStringLiteral("isPriceFixed"), true);
    return told;
}

static FileItem readFileItem(Json map, bool isOfTable)
{
    const QStringList told = isOfTable ? completeRow(map) : QStringList();
    const auto take = [&](const char *key) {
        Json value = map[QString::fromLatin1(key)];
        map.set(QString::fromLatin1(key), Json());
        return value;
    };
    FileItem read{{}, told, {}, take("group"), take("unit"), take("supportedPrintStations"), take("taxes"), take("media")};
    read.hasCost = !map[QStringLiteral("costPrice")].isNull();
    take("id");
    readPrices(map, read.priceLists);
    read.item = checkedItem(fromJson<Item>(map));
    return read;
}

static void findRelations(FileItem &read, Relations &relations)
{
    const auto each = [](const Json &list, const auto &use) {
        if (const auto *array = list.as<Json::Array>())
            for (const Json &element : *array)
                use(element);
    };
    Item &item = read.item;
    for (qsizetype i = 0; i < item.salePriceList.size(); ++i) {
        ItemPrice &price = item.salePriceList[i];
        price.price = read.priceLists[i].isNull() ? relations.ownPriceList() : relations.find<Price>(read.priceLists[i]);
        if (price.id == item.defaultSalePrice.id)
            item.defaultSalePrice = price;
    }
    if (!read.group.isNull())
        item.group = relations.find<ItemGroup>(read.group, "title");
    if (!read.unit.isNull())
        item.unit = relations.find<Unit>(read.unit);
    each(read.stations, [&](const Json &station) { item.supportedPrintStations.append(relations.find<PrintStation>(station)); });
    each(read.taxes, [&](const Json &tax) { item.taxes.append(relations.findTax(tax)); });
}

/// Puts the pictures that lie in a file into the shop's folder, and names them in `item`.
static void unpackPictures(const Json &pictures, const QString &folder, Item &item, QStringList &written)
{
    const auto *media = pictures.as<Json::Array>();
    if (!media)
        return;
    for (const Json &picture : *media) {
        if (const auto *address = picture.as<QString>()) { // a path may lead to anybody's files
            if (address->startsWith(QLatin1String("http")))
                item.media.append(*address);
            continue;
        }
        const auto *data = picture[QStringLiteral("data")].as<QString>();
        if (!data)
            continue;
        const auto *name = picture[QStringLiteral("name")].as<QString>();
        const QString extension = name && isPictureName(*name) ? QFileInfo(*name).suffix() : QStringLiteral("jpg");
        const QString path = newPicture(folder, extension, written);
        replaceFile(path, QByteArray::fromBase64(data->toLatin1()));
        item.media.append(path);
    }
}

/// A stored item with what a table says of it. That knows one price and not always all codes; the others stay.
static Item withRow(const Item &stored, const Item &row, const QStringList &told)
{
    Item item = stored;
    forEachField<Item>([&](const auto &field) {
        if (told.contains(QLatin1String(field.key)))
            item.*field.member = row.*field.member;
    });
    item.deletedAt = {};
    item.codes = stored.codes;
    std::copy_if(row.codes.begin(), row.codes.end(), std::back_inserter(item.codes),
                 [&](const QString &code) { return !stored.codes.contains(code); });
    item.salePriceList = stored.salePriceList;
    if (!told.contains(QStringLiteral("salePriceList")))
        return item;
    const ItemPrice &price = row.defaultSalePrice;
    const auto same = std::find_if(item.salePriceList.begin(), item.salePriceList.end(),
                                   [&](const ItemPrice &other) { return !other.deletedAt.isValid() && other.price.id == price.price.id; });
    if (same != item.salePriceList.end())
        same->value = price.value;
    else
        item.salePriceList.append(price);
    return item;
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
        updateRecord(db, item);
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
    std::unique_ptr<Relations> relations;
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
    } catch (const Failure &) { // whose it is shows when they are alone
    }
    for (const ReadItem &one : items)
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
            unpackPictures(std::exchange(found.result.media, {}), m_picturesFolder, found.result.item, m_newPictures);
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
        storing.relations = std::make_unique<Relations>(db, storing.change, m_picturesFolder, m_newPictures);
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
        findRelations(read, *m_storing->relations);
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
            const QFuture<bool> reading = runOn(*QThreadPool::globalInstance(), [import] { return import->readNext(); });
            if (!co_await reading)
                break;
            const QFuture<void> storing = worker.runOnDatabaseWorker([import](DatabaseService &db) { import->storeNext(db); });
            co_await storing;
        }
        const QFuture<void> finishing = worker.runOnDatabaseWorker([import](DatabaseService &db) { import->finish(db); });
        co_await finishing;
    } catch (...) {
        failure = std::current_exception();
    }
    if (!failure)
        co_return;
    const QFuture<void> undoing = worker.runOnDatabaseWorker([import](DatabaseService &db) { import->undo(db); });
    co_await undoing;
    std::rethrow_exception(failure);
}

void ItemsImport::deleteUnusedPictures(bool stored)
{
    for (const QString &picture : stored ? m_unusedPictures : m_newPictures)
        deletePicture(picture, m_picturesFolder);
}
