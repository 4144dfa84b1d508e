#include "items/itemsimport.h"
#include "items/itemsfile.h"
#include "base/files.h"
#include "items/itemsrepository.h"
#include <QFileInfo>

void ItemsImport::readEntries()
{
    ItemsFile file(m_path);
    progress.total = 2 * file.count(); // they are read once more to be stored
    for (int number = 0; number < file.count(); ++number) {
        progress.step();
        Entry entry{number, QString::number(number + 1)};
        try {
            const Json item = file.item(number);
            valueFromJson("name", item[QStringLiteral("name")], entry.name);
            valueFromJson("codes", item[QStringLiteral("codes")], entry.codes);
            entries.append(entry);
        } catch (const Failure &failure) {
            report.problems.append({entry.name, failure.message()});
        }
    }
}

void ItemsImport::findConflicts(DatabaseService &db)
{
    QStringList codes;
    for (const Entry &entry : std::as_const(entries))
        codes += entry.codes;
    QHash<QString, QString> owners;
    for (Statement row = db.selectWithArguments("SELECT code, itemId FROM Codes WHERE code IN (SELECT value FROM json_each(?))", codes); row.next();)
        owners.insert(row.text(0), row.text(1));
    for (Entry &entry : entries)
        for (const QString &code : std::as_const(entry.codes))
            if (entry.conflictId.isEmpty())
                entry.conflictId = owners.value(code);
}

/// Finds by their names what items of other shops refer to, and makes what this one lacks.
class Relations
{
public:
    explicit Relations(DatabaseService &db) : m_db(db) {}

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
        Record &known = knownRecords<Record>()[name.toUpper()];
        if (known.id.isEmpty())
            known = insertRecord(m_db, made<Record>(map));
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
        m_taxes->append(insertRecord(m_db, tax));
        return m_taxes->last();
    }

private:
    template <class Record> using ByName = std::optional<QHash<QString, Record>>;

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
            return group;
        } else {
            Record record;
            valueFromJson("name", map[QStringLiteral("name")], record.name);
            return record;
        }
    }

    DatabaseService &m_db;
    std::tuple<ByName<ItemGroup>, ByName<Unit>, ByName<Price>, ByName<PrintStation>> m_known;
    std::optional<QList<Tax>> m_taxes;
    std::optional<Price> m_ownPriceList;
};

/// The prices of an item, and which of them it is sold for at first: the one that says the same as the file's default.
static void readPrices(const Json &map, Relations &relations, Item &item)
{
    const Json &defaultPrice = map[QStringLiteral("defaultSalePrice")];
    const auto *prices = map[QStringLiteral("salePriceList")].as<Json::Array>();
    if (!prices)
        refuseJson("salePriceList", map[QStringLiteral("salePriceList")]);
    qsizetype first = -1;
    for (const Json &price : *prices) {
        const Json &list = price[QStringLiteral("price")];
        Json own = price;
        own.set(QStringLiteral("id"), generateObjectId());
        own.set(QStringLiteral("price"), toJson(list.isNull() ? relations.ownPriceList() : relations.find<Price>(list)));
        item.salePriceList.append(fromJson<ItemPrice>(own));
        if (price == defaultPrice)
            first = item.salePriceList.size() - 1;
    }
    if (first < 0) // it may be said in other words, or lie in the list by name alone
        for (qsizetype i = item.salePriceList.size(); i-- > 0;)
            if (!item.salePriceList[i].deletedAt.isValid() && item.salePriceList[i].price.name == defaultPrice[QStringLiteral("price")][QStringLiteral("name")].toVariant().toString())
                first = i;
    if (first < 0)
        throw Failure(QStringLiteral("Can't find defaultSalePrice in item.salePriceList"));
    item.defaultSalePrice = item.salePriceList[first];
}

/// Puts the pictures that lie in the map into the shop's folder, and names them in `item`.
static void unpackPictures(const Json &map, const QString &folder, Item &item, QStringList &written)
{
    const auto *media = map[QStringLiteral("media")].as<Json::Array>();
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
        const QString path = QStringLiteral("%1/%2.%3").arg(folder, generateObjectId(), extension);
        makeFolder(folder); // a shop of an older version may lack it
        written.append(path);
        replaceFile(path, QByteArray::fromBase64(data->toLatin1()));
        item.media.append(path);
    }
}

static Item readItem(Json map, Relations &relations)
{
    Item prices;
    readPrices(map, relations, prices);
    const auto take = [&](const char *key) {
        const Json value = map[QString::fromLatin1(key)];
        map.set(QString::fromLatin1(key), Json());
        return value;
    };
    const auto each = [](const Json &list, const auto &use) {
        if (const auto *array = list.as<Json::Array>())
            for (const Json &element : *array)
                use(element);
    };
    const Json group = take("group"), unit = take("unit"), stations = take("supportedPrintStations"), taxes = take("taxes");
    take("id");
    take("media");
    map.set(QStringLiteral("salePriceList"), valueToJson(prices.salePriceList));
    map.set(QStringLiteral("defaultSalePrice"), toJson(prices.defaultSalePrice));
    Item item = fromJson<Item>(map);
    if (!group.isNull())
        item.group = relations.find<ItemGroup>(group, "title");
    if (!unit.isNull())
        item.unit = relations.find<Unit>(unit);
    each(stations, [&](const Json &station) { item.supportedPrintStations.append(relations.find<PrintStation>(station)); });
    each(taxes, [&](const Json &tax) { item.taxes.append(relations.findTax(tax)); });
    return checkedItem(item);
}

/// Puts an item in the place of a stored one, whose prices keep their rows. The result is what that one was.
static Item replaceItem(DatabaseService &db, const QString &id, Item item)
{
    const std::optional<Item> stored = readById<Item>(db, id);
    if (!stored)
        throw notFound<Item>(id);
    item.id = id;
    for (ItemPrice &price : item.salePriceList)
        for (const ItemPrice &old : stored->salePriceList) {
            if (price.deletedAt.isValid() || old.deletedAt.isValid() || price.price.id != old.price.id)
                continue;
            if (item.defaultSalePrice.id == price.id)
                item.defaultSalePrice.id = old.id;
            price.id = old.id;
            break;
        }
    updateRecord(db, item);
    return *stored;
}

/// Whether the next items would meet the same error.
static bool concernsAll(const std::exception &error)
{
    const auto ofDatabase = dynamic_cast<const DatabaseError *>(&error);
    return ofDatabase && ofDatabase->code() != SQLITE_CONSTRAINT;
}

void ItemsImport::storeEntry(DatabaseService &db, const Entry &entry, Relations &relations, ItemsFile &file)
{
    const bool conflicts = !entry.conflictId.isEmpty();
    const auto attempt = [&](const auto &work) {
        try {
            work();
            return true;
        } catch (const Failure &failure) {
            if (concernsAll(failure))
                throw;
            report.problems.append({entry.name, failure.message()});
            return false;
        }
    };

    Json map;
    Item item;
    const auto read = [&] {
        map = file.item(entry.number);
        item = readItem(map, relations);
        if (conflicts && entry.choice == ImportChoice::Duplicate) { // no two items have a code or a note in common
            item.codes.removeIf([&](const QString &code) { return db.selectWithArguments("SELECT 1 FROM Codes WHERE code = ?", code).next(); });
            item.itemNotes.removeIf([&](const QString &note) { return db.selectWithArguments("SELECT 1 FROM ItemNotes WHERE note = ?", note).next(); });
        }
    };
    if (!attempt(read))
        return;
    const qsizetype picturesBefore = m_newPictures.size();
    unpackPictures(map, m_picturesFolder, item, m_newPictures); // a full disk ends the import
    const auto write = [&] {
        db.inTransaction([&] {
            if (conflicts && entry.choice == ImportChoice::Replace)
                m_replacedPictures += replaceItem(db, entry.conflictId, item).media;
            else
                insertRecord(db, item);
        });
    };
    if (attempt(write))
        ++(!conflicts ? report.imported : entry.choice == ImportChoice::Replace ? report.replaced : report.duplicated);
    else
        m_replacedPictures += m_newPictures.sliced(picturesBefore);
}

void ItemsImport::store(DatabaseService &db)
{
    ItemsFile file(m_path);
    Relations relations(db);
    for (const Entry &entry : std::as_const(entries)) {
        progress.step();
        if (!entry.conflictId.isEmpty() && entry.choice == ImportChoice::Skip)
            ++report.skipped;
        else
            storeEntry(db, entry, relations, file);
    }
    report.skipped += int(report.problems.size());
}

void ItemsImport::deleteUnusedPictures(bool stored)
{
    for (const QString &picture : stored ? m_replacedPictures : m_newPictures)
        deletePicture(picture, m_picturesFolder);
}
