/*
 * Turns the names by which an item from a file refers to price lists, a group, a unit, print
 * stations and taxes into records of this shop. `complete` walks through these references and
 * looks the named ones up in tables that are read from the database on first use; what is missing
 * gets inserted if the rights allow it. Taxes are compared by content instead. The tables last as
 * long as the object, so what one item adds is found by the next. Before a row is inserted or
 * revived, its id goes to `keep` of the change.
 */
#include "items/importrelations.h"
#include "base/files.h"
#include "data/readrecords.h"
#include "data/writerecords.h"
#include "items/itemsrepository.h"
#include <QFileInfo>

template <class Record> QHash<QString, Record> &ImportRelations::knownRecords()
{
    // The table is picked by its type, so a further kind of record needs its own entry in
    // `m_known`, or this doesn't compile.
    ByName<Record> &known = std::get<ByName<Record>>(m_known);
    if (!known) {
        known.emplace();
        // A later insert overwrites an earlier one: if rows 3 and 8 have the same name, 8 goes in
        // first and 3 then takes its place.
        for (const Record &record : readRecords<Record>(m_db, "ORDER BY rowid DESC")) { // so that of two the first one counts
            if constexpr (std::is_same_v<Record, Unit>)                                 // people write what they see
                known->insert(readShownName(record.name), record);
            known->insert(readName(nameOf(record)), record);
        }
    }
    return *known;
}

template <class Record> Record ImportRelations::insert(Record record)
{
    // The id is made before the row is written, because `keep` has to be told of it first.
    record.id = generateObjectId();
    m_change.keep<Record>(m_db, {record.id});
    return insertRecord(m_db, record);
}

/// The picture of a group that was in this shop before; files don't carry those.
QString ImportRelations::copyOfOwn(const QString &picture)
{
    // The canonical path resolves links and "..", so only a file directly in the pictures folder
    // passes, not one in a folder below it. Otherwise the group is left without a picture.
    const QFileInfo file(picture);
    if (!isPictureName(picture) || !file.isFile() || file.canonicalPath() != QFileInfo(m_picturesFolder).canonicalFilePath())
        return {};
    const QString copy = newPicture(m_picturesFolder, file.suffix(), m_newPictures);
    copyFile(picture, copy);
    return copy;
}

// Builds the record that `find` inserts when the shop has none of that name. It has no id yet;
// `insert` gives it one.
template <class Record> Record ImportRelations::made(const Json &map)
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
        // This calls `find` again, so the groups above are stored before the one that lies in
        // them. For "Beer" in "Drinks", "Drinks" is found or inserted first, and its record
        // becomes the parent of "Beer".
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

/// Groups are sorted by whoever enters items.
template <class Record> bool ImportRelations::isAddable() const
{
    return std::is_same_v<Record, Unit>           ? m_rights.addUnits
           : std::is_same_v<Record, Price>        ? m_rights.addPriceLists
           : std::is_same_v<Record, PrintStation> ? m_rights.addPrintStations
                                                  : true;
}

template <class Record> Record ImportRelations::find(const Json &map, const char *key)
{
    QString name;
    valueFromJson(key, map[QString::fromLatin1(key)], name);
    // An unknown name gives a default record, and its empty id is what marks it as missing.
    Record known = knownRecords<Record>().value(readName(name)); // no reference: a group above may be added meanwhile
    if (known.id.isEmpty()) {
        if (!isAddable<Record>())
            throw Failure({Failure::fixed(QStringLiteral("\u2068%1\u2069: ").arg(name)),
                           Failure::key(QStringLiteral("the shop lacks this, and you may not add it"))});
        known = insert(made<Record>(map));
    }
    if constexpr (std::is_same_v<Record, ItemGroup>)
        if (known.deletedAt.isValid()) { // it comes back with its items
            known.deletedAt = {};
            m_change.keep<ItemGroup>(m_db, {known.id});
            known = updateRecord(m_db, known);
        }
    // Done for known records too, so that a group that was just revived is no longer deleted in
    // the table and isn't updated again for the next item.
    knownRecords<Record>().insert(readName(name), known);
    return known;
}

Tax ImportRelations::findTax(const Json &map)
{
    // The id comes from another shop and means nothing here, so it is cleared and the rest
    // decides. A new tax joins the list, where the next item with an equal one finds it.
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

Price ImportRelations::ownPriceList()
{
    if (!m_ownPriceList)
        m_ownPriceList = readOwnPriceList(m_db);
    if (!m_ownPriceList)
        throw Failure(QStringLiteral("no prices found"));
    return *m_ownPriceList;
}

/// The list of one of an item's prices. The first one of a shop has another name in some versions, and is the same here unless the
/// item or this shop has both.
Price ImportRelations::priceList(const QList<Json> &lists, qsizetype at)
{
    if (lists[at].isNull())
        return ownPriceList();
    static const QStringList firstOnes{QStringLiteral("SALE PRICE"), QStringLiteral("RETAIL PRICE")};
    const auto nameOf = [](const Json &list) { return list[QStringLiteral("name")].toVariant().toString().toUpper(); };
    // Gives 0, 1 or -1, so `1 - which` below is the other name. If the file says "SALE PRICE" and
    // the shop has only "RETAIL PRICE", that list is used, unless the item has a price in a list
    // of that name too; then `find` looks for "SALE PRICE" and adds it.
    const qsizetype which = firstOnes.indexOf(nameOf(lists[at]));
    if (which >= 0 && !knownRecords<Price>().contains(firstOnes[which])) {
        const QString other = firstOnes[1 - which];
        const Price known = knownRecords<Price>().value(other);
        if (!known.id.isEmpty() && std::none_of(lists.begin(), lists.end(), [&](const Json &list) { return nameOf(list) == other; }))
            return known;
    }
    return find<Price>(lists[at]);
}

void ImportRelations::complete(FileItem &read)
{
    const auto each = [](const Json &list, const auto &use) {
        if (const auto *array = list.as<Json::Array>())
            for (const Json &element : *array)
                use(element);
    };
    Item &item = read.item;
    // `priceLists` runs parallel to `salePriceList`: the entry at the same index names the list of
    // that price.
    for (qsizetype i = 0; i < item.salePriceList.size(); ++i) {
        ItemPrice &price = item.salePriceList[i];
        price.price = priceList(read.priceLists, i);
        // The default price is a separate value, so it is set again once its price has got its
        // list.
        if (price.id == item.defaultSalePrice.id)
            item.defaultSalePrice = price;
    }
    if (!read.group.isNull())
        item.group = find<ItemGroup>(read.group, "title");
    if (!read.unit.isNull())
        item.unit = find<Unit>(read.unit);
    each(read.stations, [&](const Json &station) { item.supportedPrintStations.append(find<PrintStation>(station)); });
    each(read.taxes, [&](const Json &tax) { item.taxes.append(findTax(tax)); });
}
