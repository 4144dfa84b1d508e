/*
 * Checks how items and their groups are stored, searched and changed, each test against its own
 * shop with one price list. Reads and writes go through the two repositories or, by way of inShop,
 * straight to the database worker that both share. An edit is saved as three things: the changed
 * item, the item as it was loaded, and what the user is allowed to change. Several tests hand over
 * an outdated loaded version to imitate two editors working at once, so the order of their saves
 * matters.
 */
#include "items/itemgroupsrepository.h"
#include "items/itemsrepository.h"
#include "records/scales.h"
#include "testing/printing.h"
#include <gtest/gtest.h>

/// A shop with a price list, to fill with items.
class Items : public testing::Test
{
protected:
    // Runs work on the database worker and blocks until its result is there, which is why callers
    // may capture their locals by reference. The work has to return a value.
    template <class Work> auto inShop(Work work) { return worker.runOnDatabaseWorker(work).result(); }

    Items()
    {
        worker.openPosDatabase({}, {});
        retail = inShop([](DatabaseService &db) { return insertRecord(db, Price{{}, "sale price"}); });
    }

    // Builds an item without storing it. The default price is a copy of the first entry of the
    // price list, so a test that changes a price often has to change both.
    Item item(const QString &name, const QStringList &codes = {})
    {
        Item made;
        made.name = name;
        made.codes = codes;
        made.defaultSalePrice.price = retail;
        made.defaultSalePrice.value = 10;
        made.salePriceList = {made.defaultSalePrice};
        return made;
    }
    // Waits for the save; if it was refused, result() throws the Failure here.
    Item add(const Item &item) { return items.save(item).result(); }
    ItemGroup addGroup(const QString &title, const Maybe<ItemGroup> &parent = {})
    {
        ItemGroup group;
        group.title = title;
        group.parent = parent;
        return groups.save(group).result();
    }
    // Applies only the conditions that the query stands for. Sorting by rowid gives the order in
    // which items were added, and the expected lists rely on it.
    QStringList namesFor(const ItemQuery &query)
    {
        return inShop([query](DatabaseService &db) {
            QStringList names;
            for (Statement row = itemWhere(query).select(db, "SELECT name FROM Items", " ORDER BY rowid"); row.next();)
                names.append(row.text(0));
            return names;
        });
    }

    // Members are built in this order, and both repositories take the worker, so it has to come
    // first.
    DatabaseWorker worker;
    const ItemsRepository items{worker};
    const ItemGroupsRepository groups{worker};
    Price retail;
};

TEST_F(Items, AreFoundByWhatTheFilterSays)
{
    const ItemGroup drinks = addGroup("مشروبات"), tea = addGroup("شاي", drinks);
    Item green = item("شاي أخضر", {"0012", "55"});
    green.group = tea;
    green.tags = {"ساخن"};
    green.itemNotes = {"بلا سكر"};
    green.description = "100% leaves";
    add(green);
    Item delivery = item("Delivery");
    delivery.isService = true;
    delivery.isSalable = false;
    add(delivery);
    Item old = item("Old tea");
    old.isActive = false;
    add(old);
    const Item gone = add(item("Gone 55"));
    // Deleting only marks the item; its row remains and can still be found by a filter that asks
    // for deleted ones.
    items.setDeleted({gone.id}, true).waitForFinished();

    ItemFilter everywhere;
    everywhere.searchInNotes = everywhere.searchInTags = everywhere.searchInDescription = true;
    // NotSpecified switches a condition off, while a default filter leaves out inactive and
    // deleted items.
    ItemFilter all{ActivityStatus::NotSpecified, DeletedStatus::NotSpecified};
    ItemFilter nowhere;
    nowhere.searchInNames = nowhere.searchInCodes = false;
    ItemFilter goods;
    goods.hideServices = true;

    // The queries are filled by position: filter, text, groups, without a group, price lists, only
    // what is for sale. Codes match as a whole and names in part, so "55" finds the code of one
    // item and the name of another. If no field may be searched, the text is ignored instead of
    // finding nothing. A group stands for itself alone; callers have to list its sub-groups.
    const struct
    {
        const char *what;
        ItemQuery query;
        QStringList names;
    } cases[] = {
        {"active ones at first", {}, {"شاي أخضر", "Delivery"}},
        {"all", {all}, {"شاي أخضر", "Delivery", "Old tea", "Gone 55"}},
        {"inactive", {{ActivityStatus::Inactive}}, {"Old tea"}},
        {"deleted", {{ActivityStatus::Active, DeletedStatus::Deleted}}, {"Gone 55"}},
        {"no services", {goods}, {"شاي أخضر"}},
        {"what is for sale", {{}, {}, {}, false, {}, true}, {"شاي أخضر"}},
        {"a name as people spell it", {{}, "اخضر"}, {"شاي أخضر"}},
        {"a whole code", {{}, "0012"}, {"شاي أخضر"}},
        {"no part of a code", {{}, "001"}, {}},
        {"names and codes", {all, "55"}, {"شاي أخضر", "Gone 55"}},
        {"no tag unless asked", {{}, "ساخن"}, {}},
        {"a tag", {everywhere, "ساخن"}, {"شاي أخضر"}},
        {"a note", {everywhere, "سكر"}, {"شاي أخضر"}},
        {"signs as they are", {everywhere, "0% l"}, {"شاي أخضر"}},
        {"a quote", {everywhere, "'"}, {}},
        {"nowhere to search", {nowhere, "xyz"}, {"شاي أخضر", "Delivery"}},
        {"a group without its sub-groups", {{}, {}, {drinks.id}}, {}},
        {"groups", {{}, {}, {drinks.id, tea.id}}, {"شاي أخضر"}},
        {"no group", {{}, {}, {}, true}, {"Delivery"}},
        {"a price list", {{}, {}, {}, false, {retail.id}}, {"شاي أخضر", "Delivery"}},
        {"another price list", {{}, {}, {}, false, {tea.id}}, {}},
    };
    for (const auto &[what, query, names] : cases)
        EXPECT_EQ(namesFor(query), names) << what;
}

TEST_F(Items, ComeByPagesWithAFixedNumberOfStatements)
{
    // Codes, tags and a group give every item something to read besides its own row, where a query
    // for each item would creep in.
    Item one = item("one", {"1", "2"});
    one.tags = {"a", "b"};
    one.group = addGroup("g");
    for (int i = 0; i < 30; ++i) {
        one.name = QString::number(i);
        // A code may belong to one item only, so each round needs new ones.
        one.codes = {"x" + one.name, "y" + one.name};
        add(one);
    }
    const auto statementsFor = [&](int limit) {
        return inShop([limit](DatabaseService &db) {
            int count = 0;
            // SQLite calls this for each statement that starts, and the last argument comes back
            // as the pointer to count.
            sqlite3_trace_v2(
                db.connection(), SQLITE_TRACE_STMT, [](unsigned, void *count, void *, void *) { return ++*static_cast<int *>(count), 0; },
                &count);
            EXPECT_EQ(readRecords<Item>(db, "ORDER BY rowid LIMIT ?", limit).size(), limit);
            // Tracing has to end before count goes out of scope, as the connection lives on and
            // would write to it.
            sqlite3_trace_v2(db.connection(), 0, nullptr, nullptr);
            return count;
        });
    };
    // Reading 25 items must take as many statements as reading 2. One more query for each item
    // would make the numbers differ.
    EXPECT_EQ(statementsFor(2), statementsFor(25));
}

TEST_F(Items, AreFoundByTheirCodeWhateverGroupIsOpen)
{
    Item tea = item("Tea", {"42"});
    tea.group = addGroup("drinks");
    tea = add(tea);
    add(item("Shelf 42"));
    add(item("Shelf"));
    const auto find = [&](const QString &text, const ItemQuery &query = {}) {
        const std::optional<Item> found = inShop([&](DatabaseService &db) { return findItemByText(db, text, query); });
        return found ? found->name : QString();
    };
    ItemQuery noGroup;
    noGroup.withoutGroup = true;
    // A whole code comes before a part of a name, and it is found in spite of the filters: Tea has
    // a group although only items without one are wanted.
    EXPECT_EQ(find("42"), "Tea") << "and not the name that holds it";
    EXPECT_EQ(find("42", noGroup), "Tea");
    Item old = item("Old tea", {"77"});
    old.isSalable = false;
    add(old);
    ItemQuery forSale;
    forSale.onlySalable = true;
    // The item is returned even though it isn't for sale, so that the caller can give the reason.
    EXPECT_EQ(find("77", forSale), "Old tea") << "nobody could say why it isn't sold";
    EXPECT_EQ(find("٤٢"), "Tea") << "as some keyboards write it";
    // Brackets are only for the eye: a code stored with them is found without them, and the pallet
    // below the other way round. Letters match in either case.
    add(item("Crate", {"(01)06281100000019(10)A7"}));
    EXPECT_EQ(find("010628110000001910A7"), "Crate") << "what a scanner reads of it";
    EXPECT_EQ(find("(01)06281100000019(10)A7"), "Crate");
    EXPECT_EQ(find("010628110000001910a7"), "Crate") << "while Caps Lock is on";
    add(item("Pallet", {"0106281100000026"}));
    EXPECT_EQ(find("(01)06281100000026"), "Pallet");
    // A 12-digit code and the same code with a leading 0 are one number. It is found whichever of
    // the two is stored and whichever is scanned.
    add(item("Corn flakes", {"725272730706"}));
    add(item("Soda", {"0036000291452"}));
    EXPECT_EQ(find("0725272730706"), "Corn flakes") << "as some scanners send American codes";
    EXPECT_EQ(find("036000291452"), "Soda") << "and others";
    // Now both forms exist on different items. The exact one must win, and the other form is tried
    // only when there is none.
    add(item("Soda of another shop", {"036000291452"}));
    EXPECT_EQ(find("036000291452"), "Soda of another shop");
    EXPECT_EQ(find("0036000291452"), "Soda");
    ItemQuery typed;
    typed.searchText = "٤٢";
    // With names switched off only the code can match, so this shows that the list's filter also
    // reads Arabic digits.
    typed.searchInNames = false;
    EXPECT_EQ(namesFor(typed), QStringList{"Tea"});
    // Part of a name is enough if it fits one item alone. "Shelf" fits two but is the whole name
    // of one, which wins; "helf" fits both in part, and no guess is made.
    EXPECT_EQ(find("elf 4"), "Shelf 42") << "the only one";
    EXPECT_EQ(find("Shelf"), "Shelf");
    EXPECT_EQ(find("helf"), QString()) << "one of several";
    EXPECT_EQ(find(""), QString());
    items.setDeleted({tea.id}, true).waitForFinished();
    // A deleted item gives its code up to the search, so the name that contains 42 is found now.
    EXPECT_EQ(find("42"), "Shelf 42");
}

TEST_F(Items, AreFoundByTheLabelOfAScale)
{
    add(item("Tomato", {"42"}));
    // This item's own code also fits the scale with the prefix 777 below.
    add(item("Box", {"7770004201250"}));
    const auto scale = [](const QString &prefix, const QString &pattern) {
        LabelScale made;
        made.name = prefix;
        made.prefix = prefix;
        made.pattern = pattern;
        made.barcodeLength = 13;
        return made;
    };
    inShop([&](DatabaseService &db) {
        // In a pattern c stands for a digit of the item's code, q for the quantity, p for the
        // price and x for a digit that is skipped; dots and dashes take no digit. 9900042012505
        // reads as 99, 00042, 01.250 and 5, so it is item 42 with 1.25. With the prefix 88 the
        // same digits 01250 are a price of 125.0.
        insertRecord(db, scale("99", "xxcccccqq.qqqx"));
        insertRecord(db, scale("88", "xx-ccccc-pppp.p-x"));
        LabelScale off = scale("66", "xxcccccqq.qqqx");
        off.isActive = false;
        insertRecord(db, off);
        return insertRecord(db, scale("777", "xxxccccqq.qqqx"));
    });
    const struct
    {
        const char *code, *name;
        std::optional<double> quantity, price;
    } cases[] = {
        {"9900042012505", "Tomato", 1.25, {}}, {"8800042012505", "Tomato", {}, 125.0}, {"٩٩٠٠٠٤٢٠١٢٥٠٥", "Tomato", 1.25, {}},
        {"990004201250", "", {}, {}},          {"9900043012505", "", {}, {}},          {"9900000012505", "", {}, {}},
        {"6600042012505", "", {}, {}},         {"7770004201250", "Box", {}, {}},       {"42", "Tomato", {}, {}},
    };
    for (const auto &[code, name, quantity, price] : cases) {
        const std::optional<WeighedItem> found =
            items.worker()
                .runOnDatabaseWorker([code = QString(code)](DatabaseService &db) { return findScannedItem(db, code, {}); })
                .result();
        EXPECT_EQ(found ? found->name : QString(), name) << code;
        EXPECT_EQ(found ? found->quantity : std::nullopt, quantity) << code;
        EXPECT_EQ(found ? found->totalPrice : std::nullopt, price) << code;
    }
}

TEST_F(Items, TellWhoHasACode)
{
    // Codes are trimmed, and doubles and empty ones dropped, before they are stored.
    const Item tea = add(item("Tea", {" 42 ", "42", ""}));
    EXPECT_EQ(tea.codes, QStringList("42"));
    EXPECT_EQ(items.takenCode({"41", "42"}, {}).result().owner, "Tea");
    EXPECT_EQ(items.takenCode({"42"}, tea.id).result().code, QString()) << "one's own code may be typed again";
    // The search treats (42) and 42 alike, but as codes of items they may exist side by side. Only
    // the exact 42 is reported as taken by Tea.
    const Item rice = add(item("Rice", {"(42)"}));
    EXPECT_EQ(items.takenCode({"(42)"}, rice.id).result().code, QString()) << "shops have such codes, and must be able to save the item";
    EXPECT_EQ(items.takenCode({"42"}, rice.id).result().owner, "Tea");

    Item coffee = add(item("Coffee", {"7"}));
    coffee.codes = {"42", "8"};
    coffee.name = "Strong coffee";
    // The conflict is reported with the owner's name. It must also undo the rest of the save, so
    // the old name and the old code 7 are still there.
    try {
        items.save(coffee).result();
        ADD_FAILURE() << "two items have a code";
    } catch (const Failure &failure) {
        EXPECT_TRUE(QString(failure.what()).contains("Tea")) << failure.what();
    }
    EXPECT_EQ(namesFor({{}, "7"}), QStringList("Coffee")) << "nothing of it was saved";

    const QString code = items.newCode().result();
    EXPECT_EQ(code.size(), 13);
    // With a leading 0 the code would equal a 12-digit one in the search.
    EXPECT_NE(code.front(), '0');
    EXPECT_EQ(checkDigit("629104150021"), '3');
    // The last digit is computed from the first twelve. For 629104150021 the weights 1 and 3 in
    // turn give 18 + 3 * 13 = 57, and 3 is missing to 60.
    EXPECT_EQ(code.back(), checkDigit(code.first(12)));
}

TEST_F(Items, KeepThePricesThatSomebodyMayNotChange)
{
    const Price bulk = inShop([](DatabaseService &db) { return insertRecord(db, Price{{}, "bulk"}); });
    const Item stored = add(item("Tea"));
    Item changed = stored;
    changed.name = "Green tea";
    changed.costPrice = 1;
    changed.salePriceList.first().value = 1;
    ItemPrice added;
    added.price = bulk;
    changed.salePriceList.append(added);
    changed.defaultSalePrice = added;

    // Without any permission the new name is saved, while cost and prices are put back to the
    // stored ones instead of the whole save failing.
    Item saved = items.save(changed, stored, {false, false, false}).result();
    EXPECT_EQ(saved.name, "Green tea");
    EXPECT_EQ(saved.costPrice, stored.costPrice);
    EXPECT_EQ(saved.salePriceList, stored.salePriceList);
    // The third permission admits the added price and nothing more: the existing price and the
    // default stay as stored.
    saved = items.save(changed, stored, {false, false, true}).result();
    ASSERT_EQ(saved.salePriceList.size(), 2);
    EXPECT_EQ(saved.salePriceList[0], stored.salePriceList[0]);
    EXPECT_EQ(saved.defaultSalePrice, stored.defaultSalePrice);

    ItemPrice price = stored.defaultSalePrice;
    price.value = 12;
    saved = items.changePricing({{stored.id, 9, {price}}}, {}).result().first();
    // Only the list price was handed over, yet the default has to follow, since both stand for the
    // same price.
    EXPECT_EQ(saved.defaultSalePrice.value, 12);
    EXPECT_EQ(saved.costPrice, 9);
    // The second id doesn't exist, so the change already made to the first item must be undone as
    // well: its cost stays 9 and doesn't become 5.
    EXPECT_THROW(items.changePricing({{stored.id, 5, {}}, {"gone", 5, {}}}, {}).result(), Failure);
    EXPECT_EQ(items.byId(stored.id).result()->costPrice, 9) << "all or none";
}

TEST_F(Items, CostNothingAtLeast)
{
    Item tea = item("Tea");
    // A discount equal to the price is the limit: 10 - 10 = 0 is accepted, 10 - 10.5 is refused.
    tea.salePriceList[0].discount = Discount{AmountType::Value, 10};
    tea = add(tea);
    tea.salePriceList[0].discount = Discount{AmountType::Value, 10.5};
    EXPECT_THROW(add(tea), Failure);
    // The entry with the excessive discount is marked as deleted and no longer checked. The copy
    // has its id cleared to become a new price and takes over as the default.
    tea.salePriceList.append(tea.salePriceList[0]);
    tea.salePriceList[0].deletedAt = QDateTime::currentDateTime(); // nobody is asked for that price
    tea.salePriceList[1].id.clear();
    tea.salePriceList[1].discount = {};
    tea.defaultSalePrice = tea.salePriceList[1];
    EXPECT_EQ(add(tea).defaultSalePrice.value, 10);

    Item old = item("Coffee");
    old.salePriceList[0].discount = Discount{AmountType::Value, 12};
    // Written straight to the table, because a save through the repository would refuse a price of
    // 10 - 12 = -2.
    old = inShop([&](DatabaseService &db) { return insertRecord(db, old); });
    old = *items.byId(old.id).result();
    Item changed = old;
    changed.isActive = false;
    EXPECT_FALSE(items.save(changed, old, {}).result().isActive) << "its price is older than this rule";
    // The price is still negative at 11 - 12 = -1, but now it has been touched, so the exemption
    // for untouched prices ends.
    changed.salePriceList[0].value = 11;
    EXPECT_THROW(items.save(changed, old, {}).result(), Failure);
    changed.name = "Mocha";
    // Without permission the price of 11 is put back to the stored one before the check, so the
    // change of name goes through.
    EXPECT_EQ(items.save(changed, old, {false, false, false}).result().name, "Mocha") << "who may not change it has not";
}

TEST_F(Items, TakeTheCodesThatTwoEditorsAdd)
{
    const Item loaded = add(item("Tea", {"1", "2"}));
    Item one = loaded, other = loaded;
    one.codes = {"3", "1", "2"};
    other.codes = {"4", "2"};
    items.save(one, loaded, {}).waitForFinished();
    // Each save applies only what its editor did to the loaded codes. The store holds 3, 1, 2 by
    // now; the second editor removed 1 and added 4, which leaves 3, 2, 4. Writing the second list
    // as it is would lose the 3.
    EXPECT_EQ(items.save(other, loaded, {}).result().codes, (QStringList{"3", "2", "4"}));
}

TEST_F(Items, KeepAPriceWhateverTwoEditorsDelete)
{
    Item both = item("Tea");
    ItemPrice bulk;
    bulk.price = inShop([](DatabaseService &db) { return insertRecord(db, Price{{}, "bulk"}); });
    both.salePriceList.append(bulk);
    for (const bool changesDefault : {true, false}) {
        const Item loaded = add(both);
        Item one = loaded, other = loaded;
        // One editor deletes the first price and makes the other the default; the second editor
        // then deletes that other one. Taken together nothing would be left, so the price that the
        // second one kept has to come back as the default, with 12 if it was changed and 10 if
        // not.
        one.salePriceList.removeFirst();
        one.defaultSalePrice = one.salePriceList.first();
        items.save(one, loaded, {}).waitForFinished();
        other.salePriceList.removeLast();
        if (changesDefault) {
            other.salePriceList.first().value = 12;
            other.defaultSalePrice = other.salePriceList.first();
        }
        const Item saved = items.save(other, loaded, {}).result();
        EXPECT_FALSE(saved.defaultSalePrice.deletedAt.isValid()) << changesDefault;
        EXPECT_EQ(saved.defaultSalePrice.id, loaded.salePriceList.first().id) << changesDefault;
        EXPECT_EQ(saved.defaultSalePrice.value, changesDefault ? 12 : 10);
    }
}

TEST_F(Items, BeginWithTheChoicesOfTheLastOne)
{
    Item service = item("Delivery");
    service.isService = true;
    service.unit = inShop([](DatabaseService &db) { return insertRecord(db, Unit{{}, "km"}); });
    service = add(service);
    const ItemFormDefaults defaults = formDefaultsOf(service, {});
    // An item without a unit doesn't erase the remembered one; the earlier defaults passed along
    // supply it.
    EXPECT_EQ(formDefaultsOf(item("x"), defaults).unitId, service.unit->id);

    const ItemGroup group = addGroup("drinks");
    const Item next = inShop([&](DatabaseService &db) { return makeNewItem(db, defaults, group.id); });
    EXPECT_TRUE(next.isService);
    EXPECT_EQ(next.unit, service.unit);
    EXPECT_EQ(next.group, group);
    EXPECT_EQ(next.defaultSalePrice.price, retail);
    groups.remove(group).waitForFinished();
    // The group may be gone by the time the form opens. The new item then has none, rather than
    // pointing to a deleted group.
    EXPECT_FALSE(inShop([&](DatabaseService &db) { return makeNewItem(db, {}, group.id); }).group);
}

TEST_F(Items, MoveUpOrGoWithTheirGroup)
{
    const ItemGroup food = addGroup("food"), fruit = addGroup("fruit", food), apples = addGroup("apples", fruit);
    // Titles are compared without regard to case.
    EXPECT_THROW(addGroup("FRUIT"), Failure);
    Item pear = item("Pear"), apple = item("Apple");
    pear.group = fruit;
    apple.group = apples;
    pear = add(pear);
    apple = add(apple);
    // Food has no items of its own and counts as used because of the groups below it.
    EXPECT_EQ(groups.usedAmong({food.id, fruit.id, apples.id}).result().size(), 3);

    // What was directly in the removed group moves to its parent: the pear and the group of apples
    // both go to food.
    ASSERT_TRUE(groups.remove(fruit).result());
    EXPECT_EQ(items.byId(pear.id).result()->group->id, food.id);
    EXPECT_EQ(groups.byId(apples.id).result()->parent->id, food.id);

    // Only apples is named for removal, so its item is deleted with it, while the sub-group red
    // survives and moves up to food. The pear, which moved there before, is left alone.
    const ItemGroup red = addGroup("red", apples);
    EXPECT_TRUE(groups.removeWithItems({apples.id}).result().first().deletedAt.isValid());
    EXPECT_TRUE(items.byId(apple.id).result()->deletedAt.isValid());
    EXPECT_EQ(groups.byId(red.id).result()->parent->id, food.id);
    EXPECT_FALSE(items.byId(pear.id).result()->deletedAt.isValid());
}

TEST_F(Items, AreInAGroupAgainThatWasDeletedByMistake)
{
    const ItemGroup drinks = addGroup("drinks");
    const ItemGroup gone = *groups.remove(drinks).result();
    // A deleted group still holds its title, in any case of letters, and the error has to say that
    // it is deleted.
    try {
        addGroup("Drinks");
        ADD_FAILURE() << "the title is free";
    } catch (const Failure &failure) {
        EXPECT_TRUE(QString(failure.what()).contains("deleted")) << "else nobody finds the other one: " << failure.what();
    }
    // Saving a deleted group brings it back, even when nothing else about it was changed.
    EXPECT_FALSE(groups.saveChanges(gone, gone).result().deletedAt.isValid());
}
