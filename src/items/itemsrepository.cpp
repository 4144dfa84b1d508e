#include "items/itemsrepository.h"
#include "base/numbers.h"
#include "records/scalelabel.h"
#include <QRandomGenerator>

// Saving

static QStringList tidied(const QStringList &texts)
{
    QStringList tidy;
    for (const QString &text : texts)
        if (const QString trimmed = text.trimmed(); !trimmed.isEmpty() && !tidy.contains(trimmed))
            tidy.append(trimmed);
    return tidy;
}

Item checkedItem(Item item, const Item &stored)
{
    if (item.name.trimmed().isEmpty())
        throw Failure(QStringLiteral("item has no name"));
    for (const ItemPrice &price : std::as_const(item.salePriceList))
        if (!price.deletedAt.isValid() && toAmount(priceAfterDiscount(price.value, price.discount)) < 0 && // no bill would take it
            !stored.salePriceList.contains(price))
            throw Failure(QStringLiteral("It is not possible to enter a discount that makes the price value negative"));
    item.codes = tidied(item.codes);
    item.tags = tidied(item.tags);
    item.itemNotes = tidied(item.itemNotes);
    return item;
}

/// Keeps the prices of a stored item that somebody may not change.
void keepForbiddenPrices(Item &item, const Item &stored, const PriceRights &rights)
{
    if (!rights.editCost)
        item.costPrice = stored.costPrice;
    if (rights.editPrices && rights.addPrices)
        return;
    const PagePlaces places(stored.salePriceList);
    const auto isNew = [&](const ItemPrice &price) { return !places.byId.contains(price.id); };
    if (!rights.addPrices)
        item.salePriceList.removeIf(isNew);
    if (!rights.editPrices) {
        QList<ItemPrice> prices = stored.salePriceList;
        std::copy_if(item.salePriceList.begin(), item.salePriceList.end(), std::back_inserter(prices), isNew);
        item.salePriceList = prices;
        item.defaultSalePrice = stored.defaultSalePrice;
    }
}

/// Two editors may each delete a price that the other one has made the default. As an item is never without, the one that is the
/// default in `changed` then comes back.
static void keepDefaultPrice(Item &item, const Item &changed)
{
    const auto find = [&](const QString &id) {
        return std::find_if(item.salePriceList.begin(), item.salePriceList.end(), [&](const ItemPrice &price) { return price.id == id; });
    };
    const auto end = item.salePriceList.end();
    if (const auto chosen = find(item.defaultSalePrice.id);
        item.defaultSalePrice.id.isEmpty() || (chosen != end && !chosen->deletedAt.isValid()))
        return;
    if (const auto back = find(changed.defaultSalePrice.id); back != end) {
        back->deletedAt = {};
        item.defaultSalePrice = *back;
    }
}

Item saveItem(DatabaseService &db, const Item &item, const std::optional<Item> &loaded, const PriceRights &rights)
{
    const std::optional<Item> stored = item.id.isEmpty() ? std::nullopt : readById<Item>(db, item.id);
    if (item.id.isEmpty())
        return readBack(db, insertRecord(db, checkedItem(item))).value();
    if (!stored)
        throw notFound<Item>(item.name);
    Item saved = loaded ? withChanges(*stored, *loaded, item) : item;
    saved.deletedAt = {};
    keepDefaultPrice(saved, item);
    keepForbiddenPrices(saved, *stored, rights);
    return updateRecord(db, checkedItem(saved, *stored));
}

static void changePrices(DatabaseService &db, const ItemPricing &change, const PriceRights &rights)
{
    const std::optional<Item> stored = readById<Item>(db, change.itemId);
    if (!stored)
        throw notFound<Item>();
    Item item = *stored;
    item.costPrice = change.costPrice;
    const PagePlaces places(item.salePriceList);
    for (const ItemPrice &price : change.prices) {
        const qsizetype place = places.byId.value(price.id, -1);
        if (place < 0 || price.deletedAt.isValid())
            continue;
        item.salePriceList[place].value = price.value;
        item.salePriceList[place].discount = price.discount;
    }
    keepForbiddenPrices(item, *stored, rights);
    updateRecord(db, item);
}

// Finding

static std::optional<Item> findOnly(DatabaseService &db, const Where &where)
{
    Statement row = where.select(db, "SELECT id FROM Items", " LIMIT 2");
    if (!row.next())
        return {};
    const QString id = row.text(0);
    return row.next() ? std::nullopt : readById<Item>(db, id);
}

/// What a scanner's keys write while Caps Lock is on, or meant to.
static QString withCapsLock(QString code)
{
    for (QChar &letter : code)
        letter = letter.isLower() ? letter.toUpper() : letter.toLower();
    return code;
}

std::optional<Item> findItemByCode(DatabaseService &db, const QString &code, const ItemFilter &filter)
{
    const Where where = itemWhere({filter});
    if (const std::optional<Item> item = findOnly(db, Where(where).add("Items.id IN (SELECT itemId FROM Codes WHERE code = ?)", code)))
        return item; // another one may have the same code in another spelling
    for (const QString &spelling : {code, withCapsLock(code)})
        if (const std::optional<Item> item =
                findOnly(db, Where(where).add(QByteArray("Items.id IN (SELECT itemId ") + sameCodes + ')', spelling)))
            return item;
    return {};
}

std::optional<Item> findItemByText(DatabaseService &db, const QString &text, const ItemQuery &query)
{
    if (text.isEmpty())
        return {};
    if (const std::optional<Item> item = findItemByCode(db, text, query))
        return item;
    ItemQuery search = query;
    search.searchText = text;
    if (const std::optional<Item> item = findOnly(db, itemWhere(search)))
        return item;
    Statement row = itemWhere(search).add("Items.name = ?", text).select(db, "SELECT id FROM Items", " ORDER BY rowid LIMIT 1");
    return row.next() ? readById<Item>(db, row.text(0)) : std::nullopt;
}

std::optional<WeighedItem> findScannedItem(DatabaseService &db, const QString &text, const ItemQuery &query)
{
    if (const std::optional<Item> item = findItemByCode(db, text, query))
        return WeighedItem{*item};
    for (const LabelScale &scale : readRecords<LabelScale>(db))
        if (const std::optional<ScaleLabel> label = readScaleLabel(scale, withWesternDigits(text)))
            if (const std::optional<Item> item = findItemByCode(db, label->itemCode, query))
                return WeighedItem{*item, label->quantity, label->totalPrice};
    const std::optional<Item> item = findItemByText(db, text, query);
    return item ? std::optional(WeighedItem{*item}) : std::nullopt;
}

// Codes

static bool isCodeTaken(DatabaseService &db, const QString &code)
{
    return db.selectWithArguments("SELECT 1 FROM Codes WHERE code = ?", code).next();
}

QString makeItemCode(DatabaseService &db)
{
    for (;;) {
        const QString digits = QString::number(QRandomGenerator::global()->bounded(qint64(100'000'000'000), qint64(1'000'000'000'000)));
        const QString code = digits + checkDigit(digits);
        if (!isCodeTaken(db, code))
            return code;
    }
}

// New items

std::optional<Price> readOwnPriceList(DatabaseService &db)
{
    const QList<Price> found = readRecords<Price>(db, "ORDER BY id IS NOT (SELECT defaultPrice FROM Settings), rowid LIMIT 1");
    return found.isEmpty() ? std::nullopt : std::optional(found.first());
}

Item makeNewItem(DatabaseService &db, const ItemFormDefaults &defaults, const QString &groupId)
{
    Item item;
    if (const std::optional<Unit> unit = readById<Unit>(db, defaults.unitId))
        item.unit = *unit;
    if (const std::optional<ItemGroup> group = readById<ItemGroup>(db, groupId); group && !group->deletedAt.isValid())
        item.group = *group;
    item.supportedPrintStations = readByIds<PrintStation>(db, defaults.printStationIds);
    item.isActive = defaults.isActive;
    item.isSalable = defaults.isSalable;
    item.editOnSelection = defaults.editOnSelection;
    item.canChangeName = defaults.canChangeName;
    item.canChangeCost = defaults.canChangeCost;
    item.isPriceIncludeTaxes = defaults.isPriceIncludeTaxes;
    item.isQuantityDividable = defaults.isQuantityDividable;
    item.isPriceFixed = defaults.isPriceFixed;
    item.isService = defaults.isService;

    if (const std::optional<Price> priceList = readOwnPriceList(db)) {
        item.defaultSalePrice.price = *priceList;
        item.salePriceList = {item.defaultSalePrice};
    }
    return item;
}

ItemFormDefaults formDefaultsOf(const Item &item, const ItemFormDefaults &before)
{
    ItemFormDefaults defaults;
    defaults.unitId = item.unit ? item.unit->id : before.unitId;
    for (const PrintStation &station : item.supportedPrintStations)
        defaults.printStationIds.append(station.id);
    defaults.isActive = item.isActive;
    defaults.isSalable = item.isSalable;
    defaults.editOnSelection = item.editOnSelection;
    defaults.canChangeName = item.canChangeName;
    defaults.canChangeCost = item.canChangeCost;
    defaults.isPriceIncludeTaxes = item.isPriceIncludeTaxes;
    defaults.isQuantityDividable = item.isQuantityDividable;
    defaults.isPriceFixed = item.isPriceFixed;
    defaults.isService = item.isService;
    return defaults;
}

// Tasks

QFuture<Item> ItemsRepository::save(const Item &item, const std::optional<Item> &loaded, const PriceRights &rights) const
{
    return worker().runOnDatabaseWorker([=](DatabaseService &db) { return saveItem(db, item, loaded, rights); });
}

QFuture<void> ItemsRepository::setDeleted(const QStringList &ids, bool deleted) const
{
    return worker().runOnDatabaseWorker([ids, deleted](DatabaseService &db) {
        db.execute("UPDATE Items SET deletedAt = ? WHERE id IN (SELECT value FROM json_each(?)) AND (deletedAt IS NULL) = ?",
                   deleted ? QDateTime::currentDateTime() : QDateTime(), ids, deleted);
    });
}

QFuture<QList<Item>> ItemsRepository::changePricing(const QList<ItemPricing> &changes, const PriceRights &rights) const
{
    return worker().runOnDatabaseWorker([changes, rights](DatabaseService &db) {
        QStringList ids;
        for (const ItemPricing &change : changes) {
            changePrices(db, change, rights);
            ids.append(change.itemId);
        }
        return readByIds<Item>(db, ids);
    });
}

QFuture<double> ItemsRepository::costPrice(const QString &id) const
{
    return worker().answerOnDatabaseWorker([id](DatabaseService &db) {
        Statement row = db.selectWithArguments("SELECT costPrice FROM Items WHERE id = ?", id);
        return row.next() ? row.real(0) : 0;
    });
}

QFuture<QString> ItemsRepository::newCode() const { return worker().runOnDatabaseWorker(makeItemCode); }

QFuture<ItemsRepository::TakenCode> ItemsRepository::takenCode(const QStringList &codes, const QString &exceptItemId) const
{
    return worker().runOnDatabaseWorker([codes, exceptItemId](DatabaseService &db) {
        for (const QString &code : codes) {
            Statement row = db.selectWithArguments(QByteArray("SELECT name, deletedAt IS NOT NULL ") + sameCodes +
                                                       "JOIN Items ON Items.id = itemId WHERE itemId IS NOT ?"
                                                       " AND NOT EXISTS (SELECT 1 FROM Codes WHERE code = ? AND itemId IS ?)",
                                                   code, exceptItemId, code, exceptItemId);
            if (row.next())
                return TakenCode{code, row.text(0), row.integer(1) != 0};
        }
        return TakenCode();
    });
}

QFuture<QStringList> ItemsRepository::knownTags(const QString &typed) const
{
    return worker().readOnDatabaseWorker([typed](DatabaseService &db) {
        QStringList found;
        if (typed.isEmpty())
            return found;
        for (Statement row = db.selectWithArguments("SELECT tag FROM Tags WHERE containsText(tag, ?) LIMIT 10", typed); row.next();)
            found.append(row.text(0));
        return found;
    });
}
