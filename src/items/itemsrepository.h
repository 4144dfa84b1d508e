#pragma once
#include "data/heavyrecords.h"
#include "data/repository.h"
#include "items/itemquery.h"
#include "records/catalogue.h"
#include "records/userprefsstate.h"

/// What somebody may change of an item that is stored. A new item's prices are free.
struct PriceRights
{
    bool editCost = true, editPrices = true, addPrices = true;
};

/// Takes back what was changed in the prices of a stored item without the right to do so.
void keepForbiddenPrices(Item &item, const Item &stored, const PriceRights &rights);

/// What one item costs from now on. Prices that it doesn't have, or no longer, are left out.
struct ItemPricing
{
    QString itemId;
    double costPrice = 0;
    QList<ItemPrice> prices;
};

// What follows runs on the database worker, inside a task and so in its transaction.

/// The item as it may be stored: with a name, without texts that are blank or there twice, and with prices from zero up but for those
/// that it has `stored` already.
Item checkedItem(Item item, const Item &stored = {});

/// Adds an item without an id, or changes what was changed in one since it was `loaded`. A deleted item that is saved is back.
Item saveItem(DatabaseService &db, const Item &item, const std::optional<Item> &loaded = {}, const PriceRights &rights = {});

/// The item with a code, whatever group a view has open.
std::optional<Item> findItemByCode(DatabaseService &db, const QString &code, const ItemFilter &filter = {});

/// What somebody means who submits a text in a view: the item with that code, else the only one that the view's search finds,
/// else the one of that name.
std::optional<Item> findItemByText(DatabaseService &db, const QString &text, const ItemQuery &query);

/// The same for a scanner, which also reads what a scale has printed: the item of the label with its quantity or price.
std::optional<WeighedItem> findScannedItem(DatabaseService &db, const QString &text, const ItemQuery &query);

/// An EAN-13 code that no item has.
QString makeItemCode(DatabaseService &db);

/// The price list that is the shop's default, or while it has none the first one.
std::optional<Price> readOwnPriceList(DatabaseService &db);

/// What the editor starts with for a new item: the choices of the last one, and a price in the shop's own price list.
Item makeNewItem(DatabaseService &db, const ItemFormDefaults &defaults, const QString &groupId);

/// The choices of an item that was saved, for the next new one.
ItemFormDefaults formDefaultsOf(const Item &item, const ItemFormDefaults &before);

/// The items. Views read them by pages: a large shop has more than anybody wants at once.
class ItemsRepository : public Repository<Item>
{
public:
    using Repository::Repository;
    using Repository::save;

    Item insert(DatabaseService &db, const Item &item) const override { return saveItem(db, item); }
    Item update(DatabaseService &db, const Item &item) const override { return saveItem(db, item); }

    QFuture<Item> save(const Item &item, const std::optional<Item> &loaded, const PriceRights &rights) const;
    /// Marks items as deleted, or takes that back.
    QFuture<void> setDeleted(const QStringList &ids, bool deleted) const;
    /// Changes costs and prices of several items, all or none.
    QFuture<QList<Item>> changePricing(const QList<ItemPricing> &changes, const PriceRights &rights) const;

    QFuture<double> costPrice(const QString &id) const; ///< for what is done for somebody who may not know it
    QFuture<QString> newCode() const;
    struct TakenCode
    {
        QString code; ///< null for none
        QString owner;
        bool isOwnerDeleted = false;
    };
    /// The first of some codes that another item has. One that an item has itself is free, even where another one spells it otherwise.
    QFuture<TakenCode> takenCode(const QStringList &codes, const QString &exceptItemId) const;

    /// Up to ten tags that hold what was typed.
    QFuture<QStringList> knownTags(const QString &typed) const;
};
