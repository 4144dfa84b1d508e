/*
 * Sends catalogue records through rows and JSON, then checks what inserting, updating and removing
 * them does to prices, item groups and discounts. Tests that need a database open their own, and
 * Shop fills one with the price list and item that several of them start from. The record helpers
 * return what was stored, so the tests go on with the returned copy, which has the ids. Raw SQL is
 * used where a row has to hold something that updateRecord refuses or a record can't express.
 */
#include "data/recordsampler.h"
#include "records/scales.h"

TEST(Catalogue, ComesBackFromRowsAndJson)
{
    expectAllToComeBack<Unit, Price, Inventory, KitchenNote, Tax, Cost, ItemGroup, Item, PrintStation, LabelScale, SmartScale, Company,
                        Settings>();
}

/// A database with a price list and one item in it.
struct Shop
{
    // The price list goes in first, because the item's price refers to it by the id it gets there.
    // The same price stands in the list and as the default, both without an id of their own until
    // the item is inserted and read back into tea.
    Shop()
    {
        retail = insertRecord(db, Price{{}, "sale price"});
        ItemPrice price;
        price.price = retail;
        price.value = 10;
        tea.name = "شاي";
        tea.salePriceList = {price};
        tea.defaultSalePrice = price;
        tea = insertRecord(db, tea);
    }
    DatabaseService db{QString()};
    Price retail;
    Item tea;
};

TEST(Records, TakeTheNearestWholeNumberForOneThatIsTooLarge)
{
    // 1e11 and 99999999999 are the same kind of excess, once with an exponent and once as plain
    // digits; both end at INT_MAX. 18.0 shows that a whole number written with a fraction is taken
    // as it is.
    for (const auto &[typed, kept] :
         {std::pair("1e11", INT_MAX), std::pair("99999999999", INT_MAX), std::pair("-1e300", INT_MIN), std::pair("18.0", 18)}) {
        int value = 0;
        valueFromJson("ageRestriction", Json::parse(typed), value);
        EXPECT_EQ(value, kept) << typed;
    }
}

TEST(Items, KeepTheRowsOfTheirPricesForOldBills)
{
    Shop shop;
    const ItemPrice first = shop.tea.defaultSalePrice;
    EXPECT_TRUE(isObjectIdText(first.id));

    Item changed = shop.tea;
    // Only the entry in the list changes; the default still says 10 here. That it comes back as 12
    // shows that the default follows the entry with its id.
    changed.salePriceList.first().value = 12;
    changed = updateRecord(shop.db, changed);
    EXPECT_EQ(changed.defaultSalePrice.id, first.id);
    EXPECT_EQ(changed.defaultSalePrice.value, 12);

    ItemPrice other;
    other.price = shop.retail;
    other.value = 8;
    // The new price has no id and the old one is missing from the list. The old row has to survive
    // as deleted, in front of the new one, so two prices come back.
    changed.salePriceList = {other};
    changed.defaultSalePrice = other;
    changed = updateRecord(shop.db, changed);
    ASSERT_EQ(changed.salePriceList.size(), 2);
    EXPECT_EQ(changed.salePriceList[0].id, first.id);
    EXPECT_TRUE(changed.salePriceList[0].deletedAt.isValid());
    EXPECT_EQ(changed.defaultSalePrice, changed.salePriceList[1]);
    // Without an id the default can only be matched through its price list, which both rows share:
    // the deleted one with 12 and the live one with 8.
    changed.defaultSalePrice.id.clear();
    EXPECT_EQ(updateRecord(shop.db, changed).defaultSalePrice.value, 8) << "the deleted price of the same list is not taken";

    // This price list exists but none of the item's prices belongs to it, so there is nothing the
    // default could stand for.
    changed.defaultSalePrice.price = insertRecord(shop.db, Price{{}, "none of its lists"});
    changed.defaultSalePrice.id.clear();
    EXPECT_THROW(updateRecord(shop.db, changed), Failure);
}

TEST(Items, AreOnlyMarkedAsDeletedAndLetTheirPriceListGo)
{
    Shop shop;
    EXPECT_THROW(removeRecord(shop.db, shop.retail), Failure);
    // A returned record means that the row was only marked as deleted; an empty result, as for the
    // price list below, means that the row is gone.
    const std::optional<Item> left = removeRecord(shop.db, shop.tea);
    ASSERT_TRUE(left);
    EXPECT_TRUE(left->deletedAt.isValid());
    EXPECT_EQ(left->salePriceList, shop.tea.salePriceList);

    EXPECT_FALSE(removeRecord(shop.db, shop.retail));
    const std::optional<Item> item = readById<Item>(shop.db, shop.tea.id);
    ASSERT_TRUE(item) << "an item whose price list is gone can still be read";
    // The price keeps the id of its list, but the title can no longer be looked up and stays
    // empty.
    EXPECT_EQ(item->defaultSalePrice.price, (Price{{shop.retail.id}, {}}));
}

TEST(ItemGroups, EndAChainThatLeadsBackToItself)
{
    DatabaseService db{QString()};
    ItemGroup food{{}, "food"}, fruit{{}, "fruit"};
    food = insertRecord(db, food);
    fruit.parent = food;
    fruit = insertRecord(db, fruit);
    EXPECT_EQ(readById<ItemGroup>(db, fruit.id), fruit);

    // Two ways to close a circle: food under its own child fruit, and then food directly under
    // itself.
    ItemGroup loop = food;
    loop.parent = fruit;
    EXPECT_THROW(updateRecord(db, loop), Failure);
    loop.parent = food;
    EXPECT_THROW(updateRecord(db, loop), Failure);

    // An older program may have stored one.
    db.execute("UPDATE ItemGroup SET parent = ? WHERE id IS ?", fruit.id, food.id);
    // Reading goes from food to fruit and stops where food would come a second time, so fruit has
    // no parent here.
    const std::optional<ItemGroup> read = readById<ItemGroup>(db, food.id);
    ASSERT_TRUE(read);
    EXPECT_EQ(read->parent->id, fruit.id);
    EXPECT_FALSE(read->parent->parent);
}

TEST(Records, AnUnreadableRowOrColumnTakesNothingElseAlong)
{
    Shop shop;
    insertRecord(shop.db, Tax{{}, "VAT", 14});
    shop.db.executeBatch(
        "PRAGMA ignore_check_constraints = 1; INSERT INTO Taxes (id, title, value, valueType, type) VALUES ('x', 'x', 1, 'Half', 'PerItem');"
        "UPDATE ItemPrices SET discount = '{broken'");
    EXPECT_EQ(readRecords<Tax>(shop.db).size(), 1);
    EXPECT_EQ(readById<Item>(shop.db, shop.tea.id), shop.tea);
}

TEST(Discounts, TakeAnAmountOrAPartOff)
{
    const Currency dinar{{}, "Libyan dinar", "د.ل", "LYD"};
    const Discount fixed{AmountType::Value, 15, dinar}, part{AmountType::Percentage, 15};
    // 15 off 200 leaves 185, while 15 percent of 200 is 30 and leaves 170.
    EXPECT_EQ(priceAfterDiscount(200, fixed), 185);
    EXPECT_EQ(priceAfterDiscount(200, part), 170);
    EXPECT_EQ(priceAfterDiscount(200, {}), 200);

    // The stored text, which older databases share.
    EXPECT_EQ(toJson(part).toText(),
              R"({"type":"Percentage","value":15.0,"currency":{"id":null,"deletedAt":null,"name":null,"symbol":null,"code":null}})");

    DatabaseService db{QString()};
    // Runs the same calculation through the SQL function, which gets the discount as its stored
    // JSON text. Text that can't be parsed takes nothing off.
    const auto inSql = [&](const char *discount) {
        Statement row = db.selectWithArguments("SELECT computePriceAfterDiscount(200, ?)", QString::fromLatin1(discount));
        row.next();
        return row.real(0);
    };
    EXPECT_EQ(inSql(R"({"type":"Percentage","value":15})"), 170);
    EXPECT_EQ(inSql("{broken"), 200);
}

TEST(Sql, FindsUsualSpellings)
{
    DatabaseService db{QString()};
    for (const char *name : {"كرتونة", "كرتونه 2", "علبة"})
        insertRecord(db, Unit{{}, name});
    // The second condition must never add a row: if a NULL name matched, the counts of 2 and 1
    // below would be 3.
    const auto count = [&](const QString &typed) {
        Statement row =
            db.selectWithArguments("SELECT count(*) FROM Units WHERE containsText(name, ?) OR containsText(NULL, ?)", typed, typed);
        row.next();
        return row.integer(0);
    };
    // The final ة and ه count as the same letter, the Arabic digit ٢ finds a 2, and empty input
    // finds every name.
    EXPECT_EQ(count("كرتونه"), 2);
    EXPECT_EQ(count("٢"), 1);
    EXPECT_EQ(count({}), 3);
}
