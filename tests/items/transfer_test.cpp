/*
 * Runs catalogue exports and imports between throwaway shops and compares what arrives, what is
 * counted and what is refused. Each test builds one or more shops with a folder and a database of
 * their own, stores items directly or writes a table or JSON file, and sends that through the
 * import. Most tests take the shop's own helper, which runs the steps in their fixed order; those
 * about crashes, full disks and undoing drive the import themselves to stop between transactions.
 * Results are judged by the four counters of the report, its list of problems, and the records
 * read back from the database.
 */
#include "base/files.h"
#include "base/translator.h"
#include "items/itemsexport.h"
#include "items/itemsfile.h"
#include "items/itemsimport.h"
#include "items/itemsrepository.h"
#include "ledger/stock.h"
#include "testing/dying.h"
#include "testing/printing.h"
#include <QDir>
#include <QRegularExpression>
#include <QTemporaryDir>
#include <gtest/gtest.h>
#include <random>

// Compared only byte by byte, so it needn't be a real image. The escape ends at the P, which is no
// hex digit.
static constexpr char picture[] = "\x89PNG not really";

/// Stores what was read, task by task.
static void storeAll(DatabaseService &db, ItemsImport &import)
{
    // Each round commits on its own, and finish gets one more transaction after the last. An
    // exception therefore leaves the earlier rounds in the database, and whoever wants them gone
    // has to call undo, as the test with the full disk does.
    while (import.readNext())
        db.inTransaction([&] { import.storeNext(db); });
    db.inTransaction([&] { import.finish(db); });
}

/// A shop in a folder of its own.
struct Shop
{
    // Pictures has to be made here because QFile creates no folders: without it, writing
    // "Pictures/a.png" would fail.
    Shop()
    {
        QDir(folder.path()).mkpath("Pictures");
        db = std::make_unique<DatabaseService>(folder.filePath("pos.db"), folder.path());
        // Leaves "Retail" as the one price list of a new shop. Tests that count price lists
        // afterwards, and expect 1 or 2, build on this.
        db->execute("DELETE FROM Prices");
        retail = insertRecord(*db, Price{{}, "Retail"});
    }
    QString pictures() const { return folder.filePath("Pictures"); }
    // Replaces a file of the same name. The QFile is closed when it goes out of scope, so the
    // content is on its way out of the buffer before the caller gets the path and reads it.
    QString write(const QString &name, const QByteArray &content) const
    {
        const QString path = folder.filePath(name);
        QFile file(path);
        EXPECT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(content);
        return path;
    }
    // Only builds the item; the caller stores it with insertRecord. The one price of 10 is both
    // the default and the whole price list, and a test that looks for "10.0" in an export relies
    // on that value.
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
    // The whole way of an import in one call, with the same choice for all entries. Rights are set
    // before anything is read, conflicts are looked up before the choices are made, and pictures
    // are cleared up only after the last transaction.
    ImportReport import(const QString &path, ImportChoice choice = ImportChoice::Skip, const ImportRights &rights = {})
    {
        ItemsImport import(path, pictures());
        import.rights = rights;
        import.readEntries();
        import.findConflicts(*db);
        // The entries exist only once readEntries has run, so this can't move further up.
        for (ItemsImport::Entry &entry : import.entries)
            entry.choice = choice;
        storeAll(*db, import);
        import.deleteUnusedPictures(true);
        return import.report;
    }
    // Writes to the same path each time, so a second export replaces the first. A test that needs
    // an older state has to read the file before it exports again.
    QString exported(bool hasCosts = true)
    {
        Progress progress;
        const QString path = folder.filePath("export.json");
        exportItems(*db, path, progress, hasCosts);
        return path;
    }
    // Sorted by rowid, so that tests can address items by the order in which they were added: a
    // replaced item keeps its index, a new one comes last.
    QList<Item> items() { return readRecords<Item>(*db, "ORDER BY rowid"); }

    // Declared before the database on purpose: members are destroyed in reverse order, so the
    // database is closed before its folder is deleted.
    QTemporaryDir folder;
    std::unique_ptr<DatabaseService> db;
    Price retail;
};

// The order of the four numbers in all comparisons below: {2, 0, 0, 4} means two imported, none
// duplicated or replaced, and four skipped.
static QList<int> counts(const ImportReport &report) { return {report.imported, report.duplicated, report.replaced, report.skipped}; }

/// What an item says, without what differs between two shops: ids and the names of picture files.
static QString content(const Item &item)
{
    // Works on the compact text, without blanks after colons, and also strikes the ids of nested
    // records such as group, unit and prices. The media part ends at the first closing bracket, so
    // a path with a bracket in it would leave a rest behind.
    static const QRegularExpression different("\"id\":\"[0-9a-f]{24}\",|\"media\":\\[[^]]*\\]");
    return QString::fromUtf8(toJson(item).toText()).remove(different);
}

TEST(Transfer, BringsTheWholeCatalogueToAnotherShop)
{
    Shop from, to;
    ItemGroup food{{}, "food", 0xFF112233}, fruit{{}, "fruit"};
    fruit.parent = insertRecord(*from.db, food);
    Item apple = from.item("تفاح", {"00123", "7"});
    apple.group = insertRecord(*from.db, fruit);
    apple.unit = insertRecord(*from.db, Unit{{}, "Kg"});
    apple.tags = {"red"};
    apple.itemNotes = {"washed"};
    apple.taxes = {insertRecord(*from.db, Tax{{}, "VAT", 14})};
    PrintStation kitchen;
    kitchen.name = "Kitchen";
    kitchen.supportedTemplates = {PrintTemplate::KitchenTicket};
    apple.supportedPrintStations = {insertRecord(*from.db, kitchen)};
    // One of each kind: a picture in the shop's own folder, a web address, a file outside the shop
    // and a picture that doesn't exist. The first two are expected on the other side.
    apple.media = {from.write("Pictures/a.png", picture), "https://x/y.png", "/etc/hostname", from.folder.filePath("Pictures/gone.png")};
    ItemPrice bulk;
    bulk.price = insertRecord(*from.db, Price{{}, "Bulk"});
    bulk.value = 8;
    bulk.discount = Discount{AmountType::Percentage, 5};
    // A deleted price of the same list as bulk. Both have to arrive, so a price can't be told by
    // its list alone.
    ItemPrice old = bulk;
    old.value = 7;
    old.deletedAt = QDateTime(QDate(2024, 1, 2), QTime(3, 4));
    apple.salePriceList = {old, apple.defaultSalePrice, bulk};
    apple.defaultSalePrice = bulk;
    // The default price and its entry in the list have to share an id to be the same price. It
    // stands last in the list, so an import that simply took the first entry as default would be
    // noticed.
    apple.salePriceList[2].id = apple.defaultSalePrice.id = generateObjectId();
    insertRecord(*from.db, apple);
    Item gone = from.item("Gone");
    gone.deletedAt = QDateTime(QDate(2024, 1, 2), QTime(3, 4));
    insertRecord(*from.db, gone);

    const QString file = from.exported();
    const QByteArray text = readFile(file);
    // Without ids in the file, the other shop can only go by codes and names. The tests of
    // recognition below rest on this.
    EXPECT_FALSE(text.contains("\"id\""));
    EXPECT_TRUE(text.startsWith("[\n  {\n    \"deletedAt\""));
    // The deleted item counts as imported too, hence 2.
    EXPECT_EQ(counts(to.import(file)), (QList{2, 0, 0, 0}));

    const QList<Item> before = from.items(), after = to.items();
    ASSERT_EQ(after.size(), 2);
    for (int i = 0; i < 2; ++i)
        EXPECT_EQ(content(after[i]), content(before[i]));
    ASSERT_EQ(after[0].media.size(), 2) << "only what is the shop's own is taken along";
    EXPECT_TRUE(after[0].media[0].startsWith(to.pictures()));
    EXPECT_EQ(readFile(after[0].media[0]), QByteArray(picture));
    EXPECT_EQ(after[0].media[1], "https://x/y.png");
    EXPECT_EQ(readRecords<ItemGroup>(*to.db).size(), 2);
    // Set up for the replacement below: the groups are gone here, while the items of the file
    // still name them.
    to.db->execute("UPDATE ItemGroup SET deletedAt = '2024-01-01T00:00:00.000'");

    // Once more: what the shop has is recognised by its codes.
    EXPECT_EQ(counts(to.import(file)), (QList{1, 0, 0, 1}));
    // "Gone" counts as imported again, although it takes its old row: it is deleted on both sides,
    // so there is nothing to ask about. Only the apple follows the choice, skipped before and
    // replaced now.
    EXPECT_EQ(counts(to.import(file, ImportChoice::Replace)), (QList{1, 0, 1, 0}));
    EXPECT_EQ(to.items().size(), 2) << "a deleted one is known by its name";
    EXPECT_EQ(to.items()[0].id, after[0].id);
    EXPECT_FALSE(to.items()[0].group->deletedAt.isValid()) << "a deleted group comes back with its items";
    EXPECT_EQ(to.items()[0].defaultSalePrice.id, after[0].defaultSalePrice.id);
    EXPECT_EQ(QDir(to.pictures()).entryList(QDir::Files).size(), 1) << "the replaced picture is gone";
    // The copy of the apple comes in without codes, since they already belong to the first one. It
    // is the third row, index 2.
    EXPECT_EQ(counts(to.import(file, ImportChoice::Duplicate)), (QList{1, 1, 0, 0}));
    EXPECT_TRUE(to.items()[2].codes.isEmpty());
    // After four imports of the same file, tax and print station are still there once: they were
    // found by what they say, not added anew.
    EXPECT_EQ(readRecords<Tax>(*to.db).size(), 1);
    EXPECT_EQ(readRecords<PrintStation>(*to.db, "WHERE name IS 'Kitchen'").size(), 1);
}

TEST(Transfer, ReadsTablesOfOtherPrograms)
{
    // The table mixes line ends, quoted cells with separators, quotes and line breaks in them, and
    // rows that can't be used. Its last row has no line end at all.
    Shop shop;
    const ImportReport report = shop.import(shop.write(
        "items.csv",
        "\xEF\xBB\xBFProductGroup,Name,MeasurementUnit,Description,Price,Cost,Barcode,IsEnabled,IsService,IsPriceChangeAllowed,Other\r\n"
        "مشروبات,\"شاي, \"\"أخضر\"\"\",Kg,\"two\r\nlines\",\"12,5\",,00123|  456 ||null,1,0,1,z\r\n"
        "مشروبات,Juice,,,3,2,456,1,0,0,z\r\n"
        "short,row\n"
        ",Unclear,,,\"1,250\",1,,1,0,0,z\n"
        ",,,,1,1,,1,0,0,z\n"
        "\n"
        ",,,,,,,,,,\r\n"
        ",Delivery,,,5,0,,0,1,0,z"));
    // Tea and Delivery come in. Refused are Juice, whose code 456 the tea already has, the row
    // with two cells, the price "1,250" and the row without a name. The empty line and the row of
    // bare separators are no items and count nowhere.
    EXPECT_EQ(counts(report), (QList{2, 0, 0, 4}));
    ASSERT_EQ(report.problems.size(), 4);
    const auto isUnclear = [](const ImportReport::Problem &problem) { return problem.item == "Unclear"; };
    EXPECT_EQ(std::count_if(report.problems.begin(), report.problems.end(), isUnclear), 1);

    const QList<Item> items = shop.items();
    ASSERT_EQ(items.size(), 2);
    EXPECT_EQ(items[0].name, "شاي, \"أخضر\"");
    // A cell may hold several codes, divided by a bar. Blanks around them are cut, and empty parts
    // and the word null are dropped: "00123|  456 ||null" leaves two. Leading zeros stay, so codes
    // are text and not numbers.
    EXPECT_EQ(items[0].codes, (QStringList{"00123", "456"}));
    EXPECT_EQ(items[0].group->title, "مشروبات");
    EXPECT_EQ(items[0].unit->name, "Kg");
    // One digit after the comma can only be a decimal, so "12,5" is 12.5. Three digits might as
    // well be thousands, which is why "1,250" was refused above.
    EXPECT_EQ(items[0].defaultSalePrice.value, 12.5);
    EXPECT_EQ(items[0].defaultSalePrice.price, shop.retail);
    EXPECT_EQ(items[0].costPrice, 0);
    EXPECT_TRUE(items[0].isActive && items[0].editOnSelection && items[0].isSalable && !items[0].isService);
    // Delivery has 0 under IsEnabled and 1 under IsService: an item that is switched off is still
    // imported.
    EXPECT_TRUE(items[1].isService && !items[1].isActive);
}

TEST(Transfer, KeepsWhatATableDoesNotTell)
{
    Shop shop;
    Item tea = shop.item("Tea", {"1", "2"});
    ItemPrice bulk = tea.defaultSalePrice;
    bulk.price = insertRecord(*shop.db, Price{{}, "Bulk"});
    tea.salePriceList[0].minPrice = 9;
    tea.salePriceList.append(bulk);
    tea.itemNotes = {"hot"};
    tea.minimumStock = 5;
    tea.costPrice = 7;
    tea.isActive = false;
    tea.group = insertRecord(*shop.db, ItemGroup{{}, "Drinks"});
    tea.unit = insertRecord(*shop.db, Unit{{}, "Box"});
    tea.media = {shop.write("Pictures/tea.png", picture)};
    insertRecord(*shop.db, tea);
    // Read back rather than taken from tea, so that it has the ids and defaults that storing gave
    // it, and the texts can be compared in full at the end.
    Item expected = shop.items()[0];

    // Found by code 2 in spite of its new name. The empty cells for group, unit and cost, and the
    // columns that aren't there at all, have to leave the item as it was.
    const ImportReport report = shop.import(shop.write("items.csv", "Name,ProductGroup,MeasurementUnit,Description,Price,Cost,Barcode\n"
                                                                    "Green tea,,,new,\"8,5\",,2|3\n"),
                                            ImportChoice::Replace);
    EXPECT_EQ(counts(report), (QList{0, 0, 1, 0}));
    expected.name = "Green tea";
    expected.description = "new";
    // Codes are added up: 1 and 2 were there, the table brings 2 and 3, and the item ends with 1,
    // 2 and 3.
    expected.codes.append("3");
    // Only the retail price follows the table, in the list and as default. The bulk price stays at
    // 10, and so does the lowest price of 9 that was set on the retail entry.
    expected.salePriceList[0].value = expected.defaultSalePrice.value = 8.5;
    EXPECT_EQ(toJson(shop.items()[0]).toText(), toJson(expected).toText());
    // A table says nothing about pictures, and that mustn't make the item's picture an unused one.
    EXPECT_EQ(QDir(shop.pictures()).entryList(QDir::Files).size(), 1);
}

TEST(Transfer, ReadsWhatSpreadsheetsWrite)
{
    // The same table with each of the three separators. No cell contains a comma of its own, so
    // replacing all of them changes the separators and nothing else.
    for (const char separator : {',', ';', '\t'}) {
        SCOPED_TRACE(separator);
        Shop shop;
        insertRecord(*shop.db, ItemGroup{{}, "drinks "}); // as an older import has left it
        const ImportReport report = shop.import(
            shop.write("items.csv", QByteArray("\xEF\xBB\xBFName,ProductGroup,MeasurementUnit,Description,Price,Barcode,IsEnabled\r\n"
                                               " شاي , Drinks,Box ,,2,6281000000017,\r\n"
                                               "أرز,Drinks ,Box,,3,,0\r\n"
                                               ",,,,,,\r\n"
                                               "سكر, ,,,4,6.28E+12,\r\n")
                                        .replace(',', separator)));
        // The row of separators counts nowhere. The last row is refused because its code was
        // rounded by the spreadsheet: 6.28E+12 no longer tells which number it was.
        EXPECT_EQ(counts(report), (QList{2, 0, 0, 1}));
        EXPECT_TRUE(report.problems.value(0).reason.contains("6.28E+12"));
        // "drinks " in the shop, " Drinks" and "Drinks " in the table are one group: blanks at the
        // ends and letter case don't count.
        EXPECT_EQ(readRecords<ItemGroup>(*shop.db).size(), 1);
        const QList<Item> items = shop.items();
        ASSERT_EQ(items.size(), 2);
        // The first row has an empty cell under IsEnabled and comes in active; only the written 0
        // of the second switches an item off.
        EXPECT_TRUE(items[0].isActive) << "the till doesn't find what nobody has switched off";
        EXPECT_FALSE(items[1].isActive);
        EXPECT_EQ(items[0].unit, items[1].unit);
        EXPECT_EQ(items[0].name, "شاي");
    }
}

TEST(Transfer, TakesNoCommaOfATextOrAnAmountForTheSeparator)
{
    Shop shop;
    // Semicolons separate here, though the quoted first heading and several cells have commas in
    // them. Taking the comma would cut "Oil, 1 l" and 12,5 in two.
    const ImportReport report =
        shop.import(shop.write("items.csv", "\"Shelf, row\";Name;ProductGroup;MeasurementUnit;Description;Price;Barcode\r\n"
                                            "A, 1;Oil, 1 l;;;\"hot; sweet\r\nand red\";12,5;1\r\n"
                                            ";Unclear;;;;1,250;2\r\n"
                                            ";Rounded;;;;4;6,28E+12\r\n"));
    EXPECT_EQ(counts(report), (QList{1, 0, 0, 2}));
    QStringList reasons;
    for (const ImportReport::Problem &problem : report.problems)
        reasons.append(problem.reason);
    EXPECT_EQ(reasons.filter("1,250").size(), 1) << "little more than 1, or a thousand?";
    EXPECT_EQ(reasons.filter("6,28E+12").size(), 1);
    // An empty list yields a default item here, so a failed import shows up as failed comparisons
    // rather than a crash.
    const Item oil = shop.items().value(0);
    EXPECT_EQ(oil.name, "Oil, 1 l");
    EXPECT_EQ(oil.description, "hot; sweet\r\nand red");
    EXPECT_EQ(oil.defaultSalePrice.value, 12.5);
}

TEST(Transfer, SaysOnceWhatATableMustLookLike)
{
    Shop shop;
    // The first pair is spelled out so that the list gets its type from it; the others follow with
    // bare braces.
    for (const auto &[head, reason] : {std::pair("Name,ProductGroup,MeasurementUnit,Description,SalePrice", " (Price)"),
                                       {"Name;ProductGroup;MeasurementUnit;Description;SalePrice", " (Price)"},
                                       {"", "Name"}}) {
        const ImportReport report = shop.import(shop.write("items.csv", QByteArray(head) + "\nTea,,,,1\nSalt,,,,1\nRice,,,,1\n"));
        // With a blank first line the Tea row is taken for the headings, which leaves two rows
        // instead of three. In each case all rows are skipped, but the missing column is reported
        // once and not row by row.
        EXPECT_EQ(counts(report), (QList{0, 0, 0, *head ? 3 : 2})) << head;
        ASSERT_EQ(report.problems.size(), 1) << head;
        EXPECT_TRUE(report.problems[0].reason.contains(reason)) << report.problems[0].reason.toStdString();
    }
}

TEST(Transfer, TurnsNoItemIntoAnother)
{
    // Items are written as name/unit/code/price with a blank between them and a bar between
    // several codes: "Tea/Box/1|3/6" is tea by the box with codes 1 and 3 for 6. An empty part
    // means that there is none.
    struct Case
    {
        const char *stored, *rows, *after, *returned; ///< each as name/unit/code/price, when replaced, and when deleted and brought back
    };
    // In the first case three rows claim code 1. Only Tea also has the stored name, and the first
    // such row wins: the price goes from 5 to 6, the other two rows become problems, and 0
    // imported, 1 replaced and 2 problems make up the 3 rows. Where two stored items fit equally
    // well, as "Oil" without a unit does with a box and a can, nothing is touched while they are
    // there; when both are deleted, the first comes back.
    const Case cases[]{
        {"Tea//1/5", "Coffee//1/9 Tea//1/6 Tea//1/7", "Tea//1/6", "Tea//1/6"}, // one code three times
        {"Tea//1/5", "Coffee//1/9 Milk//1/6", "Tea//1/5", ""},                 // and nobody knows whose it is
        {"Tea//1/5", "Coffee//1/9", "Coffee//1/9", "Coffee//1/9"},             // another name for it
        {"Tea/Kg/1/5", "Tea//1/6 Salt//1/9", "Tea/Kg/1/6", "Tea/Kg/1/6"},      // the unit was added here
        {"Oil/Box//9 Oil/Can//2", "Oil/Can//3 Oil/box//8 Oil/Jar//5", "Oil/Box//8 Oil/Can//3 Oil/Jar//5",
         "Oil/Box//8 Oil/Can//3 Oil/Jar//5"},
        {"Oil/Box//9", "Oil///8", "Oil/Box//8", "Oil/Box//8"},
        {"Oil/Box//9 Oil/Can//2", "Oil///8", "Oil/Box//9 Oil/Can//2", "Oil/Box//8"},
        {"Egg///1 Egg///2", "Egg///3 Egg///4", "Egg///1 Egg///2", "Egg///3 Egg///4"},
        {"Oil/Box//9", "Oil/Jar//8", "Oil/Jar//8", "Oil/Jar//8"},                                  // as the shop calls the unit otherwise
        {"Oil/Box//9 Oil/Can//2", "Oil/Box//8 Oil/Jar//5", "Oil/Box//8 Oil/Can//2", "Oil/Box//8"}, // a can, or one more?
        {"Oil/Box//9", "Oil/Can//3 Oil/Jar//5", "Oil/Box//9", ""},
        {"Tea/Box/1/5 Rice/Bag//2", "Tea/Box/3/6 Rice/Bag/4/7", "Tea/Box/1|3/6 Rice/Bag/4/7", "Tea/Box/1|3/6 Rice/Bag/4/7"}, // corrected
        {"Cup/Box/1/9", "Cup/Box/1/8 Cup/Box/2/5", "Cup/Box/1/8 Cup/Box/2/5", "Cup/Box/1/8 Cup/Box/2/5"}, // one more article
        {"Tea//1/5", "Fig/Bag//3 Fig/Bag//4 Fig/Box//5", "Tea//1/5 Fig/Bag//3 Fig/Box//5",
         "Fig/Bag//3 Fig/Box//5"}, // which is it next time?
        {"Fig/Bag//3", "Fig/Bag//4 Fig/Bag//5", "Fig/Bag//3", "Fig/Bag//4"},
        {"Tea/Box/1/5 Rice/Box/2/6", "Tea/Box/2/7 Rice/Box/1/8", "Tea/Box/1/5 Rice/Box/2/6", ""}, // slipped by a row
        {"Milk/Box/1/5 Oil/Box//6", "Milk/Box/3/7 Oil/Box/1/8", "Milk/Box/1|3/7 Oil/Box//6", "Milk/Box/1|3/7"},
        {"Cola/Can//1 Salt/Box//2", "Cola/Box//9", "Cola/Can//1 Salt/Box//2 Cola/Box//9", "Cola/Box//9"}, // the shop knows both units
        {"Cup/Box/1/9", "Cup/Can/2/5", "Cup/Box/1/9 Cup/Can/2/5", "Cup/Can/2/5"},
        {"Cup/Box/1/9", "Cup/Box/2/8 Cup/Box/3/5", "Cup/Box/1/9 Cup/Box/2/8 Cup/Box/3/5", "Cup/Box/2/8 Cup/Box/3/5"},
        {"Cup/Box/1/9 Cup/Box/2/8", "Cup/Box/3/5", "Cup/Box/1/9 Cup/Box/2/8 Cup/Box/3/5", "Cup/Box/3/5"},
    };
    // Each case runs twice, since deleted items are matched less strictly: taking up a deleted one
    // harms nothing that is being sold.
    for (const auto &[stored, rows, after, returned] : cases)
        for (const bool isDeleted : {false, true}) {
            SCOPED_TRACE(testing::Message() << rows << (isDeleted ? " deleted" : ""));
            Shop shop;
            // Turns the short form into a table: "Tea//1/5" becomes "Tea,,1,5,,", the last two
            // cells being group and description. Blanks and slashes are dividers here, so names in
            // the cases can't contain them.
            const auto bring = [&](const QByteArray &items, ImportChoice choice) {
                QByteArray table = "Name,MeasurementUnit,Barcode,Price,ProductGroup,Description\n";
                for (const QByteArray &item : items.split(' '))
                    table += QByteArray(item).replace('/', ',') + ",,\n";
                return shop.import(shop.write("items.csv", table), choice);
            };
            // Stored one table at a time and as duplicates, so that namesakes such as the two eggs
            // become two items and aren't matched with each other.
            for (const QByteArray &item : QByteArray(stored).split(' '))
                bring(item, ImportChoice::Duplicate);
            if (isDeleted)
                shop.db->execute("UPDATE Items SET deletedAt = '2024-01-01T00:00:00.000'");
            const ImportReport report = bring(rows, ImportChoice::Replace);
            // Only items that aren't deleted are listed, in the order they were stored. In the
            // second run, stored items that didn't come back are therefore missing, and an empty
            // expectation means that none did.
            QStringList found;
            for (const Item &item : shop.items())
                if (!item.deletedAt.isValid())
                    found.append(QStringList{item.name, item.unit ? item.unit->name : QString(), item.codes.join(u'|'),
                                             QString::number(item.defaultSalePrice.value)}
                                     .join(u'/'));
            EXPECT_EQ(found.join(u' ').toStdString(), isDeleted ? returned : after);
            // A row ends up imported, replaced or as a problem of its own; none may vanish
            // silently. The blanks between the items plus one give the number of rows.
            EXPECT_EQ(report.imported + report.replaced + report.problems.size(), QByteArray(rows).count(' ') + 1) << "each is told of";
        }
}

TEST(Transfer, KnowsUnitsByTheNamesThatAreShown)
{
    const QString locale = Translator::instance().locale();
    Translator::instance().setLocale("ar_LY");
    // The translator is shared by the whole process. The guard restores its locale even when an
    // ASSERT leaves the test early; otherwise later tests would run in the wrong language.
    const auto restore = qScopeGuard([&] { Translator::instance().setLocale(locale); });
    Shop shop;
    const auto bring = [&](const QByteArray &unit, int price) {
        const QByteArray row = "Bread," + unit + ",," + QByteArray::number(price) + ",,\n";
        shop.import(shop.write("items.csv", "Name,MeasurementUnit,Barcode,Price,ProductGroup,Description\n" + row), ImportChoice::Replace);
    };
    bring("piece", 5);
    // The Arabic name and the capitalised one both have to find the unit stored as "piece". A miss
    // would make a second item, or give the unit another name.
    for (const char *unit : {"قطعة", "Piece"}) {
        bring(unit, 6);
        ASSERT_EQ(shop.items().size(), 1) << unit;
        EXPECT_EQ(shop.items()[0].defaultSalePrice.value, 6);
        EXPECT_EQ(shop.items()[0].unit->name, "piece");
    }
}

/// A shop and the spreadsheet that it came from live on, each for itself.
TEST(Transfer, KnowsItsItemsWheneverTheirSheetComesAgain)
{
    // The test's own record of a sheet row: itemId is the item that the row was last known to
    // belong to and is empty until it has been stored. The importer sees only name, unit, code and
    // price.
    struct Row
    {
        QString name, unit, itemId, code;
        int price = 0;
        bool isCorrected = false;
    };
    // A fixed seed makes each run take the same course, so a failure can be repeated.
    std::mt19937 random(1);
    const auto roll = [&](qsizetype sides) { return qsizetype(random() % sides); };
    // One counter for units, codes and prices, so no number comes twice. This lets the test tell
    // by its price which item a row went to.
    int fresh = 0;
    for (int round = 0; round < 12; ++round) {
        Shop shop;
        QList<Row> sheet;
        QSet<QString> known;
        for (int visit = 0; visit < 12; ++visit) {
            for (qsizetype changes = 1 + roll(3); changes-- > 0;) {
                const QString unit = QStringLiteral("unit %1").arg(++fresh);
                // A row that hasn't been stored yet has no id, and the updates below then hit
                // nothing. The check for an empty sheet is needed because roll can't divide by 0.
                const QString some = sheet.isEmpty() ? QString() : sheet[roll(sheet.size())].itemId;
                // Of five sides, two add a row to the sheet, one renames a unit in the shop, one
                // deletes a single item and one deletes them all. With only four names to draw
                // from, namesakes are common, but each row has a unit of its own.
                const qsizetype change = roll(5);
                if (change < 2)
                    sheet.append({QStringLiteral("item %1").arg(roll(4)), unit, {}});
                else if (change == 2)
                    shop.db->execute("UPDATE Units SET name = ? || ' ' WHERE id = (SELECT unit FROM Items WHERE id = ?)", unit, some);
                else if (change == 3)
                    shop.db->execute("UPDATE Items SET deletedAt = '2024-01-01T00:00:00.000' WHERE id = ?", some);
                else
                    shop.db->execute("UPDATE Items SET deletedAt = '2024-01-01T00:00:00.000'");
            }
            QByteArray table = "Name,MeasurementUnit,Barcode,Price,ProductGroup,Description\n";
            for (Row &row : sheet) {
                const std::optional<Item> stored = readById<Item>(*shop.db, row.itemId);
                // A code is entered or changed in the sheet only while the shop still has the
                // row's unit by the same name, and then for about one row in four. With code and
                // unit changed at once, nothing would be left to tell namesakes apart.
                row.isCorrected = stored && stored->unit->name == row.unit && roll(4) == 0;
                if (row.isCorrected)
                    row.code = QString::number(++fresh);
                // A new price for each row and visit: an item that has it afterwards can only have
                // got it from this row.
                row.price = ++fresh;
                table += QStringLiteral("%1,%2,%3,%4,,\n").arg(row.name, row.unit, row.code).arg(row.price).toUtf8();
            }
            SCOPED_TRACE(testing::Message() << round << '.' << visit << '\n' << table.constData());
            const ImportReport report = shop.import(shop.write("items.csv", table), ImportChoice::Replace);
            EXPECT_EQ(report.imported + report.replaced + report.problems.size(), sheet.size());

            // Leads from the price back to the item. Items that weren't touched keep an older
            // price, which no row of this visit has.
            QHash<int, QString> idsByPrice;
            for (const Item &item : shop.items())
                if (!item.deletedAt.isValid())
                    idsByPrice.insert(int(item.defaultSalePrice.value), item.id);
            // More items on sale than rows in the sheet would mean that a row was added although
            // its item was there.
            ASSERT_LE(idsByPrice.size(), sheet.size()) << "one is there twice";
            for (Row &row : sheet) {
                const QString id = idsByPrice.value(row.price, row.itemId); // a refused one stays as it is
                // A corrected row, or one whose name stands in the sheet once, leaves no doubt
                // about its item and must keep it. Among namesakes a row may get a new item
                // instead.
                const bool isOnly = row.isCorrected || std::count_if(sheet.begin(), sheet.end(),
                                                                     [&](const Row &other) { return other.name == row.name; }) == 1;
                // A row may stay with its item or get one that no row has had before. Taking over
                // an item of another row would mix up their stock and bills.
                ASSERT_TRUE(id == row.itemId || !known.contains(id)) << row.price << " has become another";
                ASSERT_TRUE(id == row.itemId || row.itemId.isEmpty() || !isOnly) << row.price << " has left its stock behind";
                row.itemId = id;
                known.insert(id);
            }
        }
    }
}

TEST(Transfer, KnowsItemsWithoutCodesByTheirNames)
{
    Shop shop;
    // Three items in the order deleted Tea, Bread, Tea. The export contains all of them, including
    // the deleted one.
    for (const char *name : {"Tea", "Bread", "Tea"})
        insertRecord(*shop.db, shop.item(name));
    shop.db->execute("UPDATE Items SET deletedAt = '2024-01-01T00:00:00.000' WHERE rowid = 1"); // beside one that is there
    const QString file = shop.exported();
    EXPECT_EQ(counts(shop.import(file)), (QList{1, 0, 0, 2}));
    // The deleted Tea of the file meets the deleted one here and counts as imported; Bread and the
    // other Tea are replaced.
    EXPECT_EQ(counts(shop.import(file, ImportChoice::Replace)), (QList{1, 0, 2, 0}));
    EXPECT_EQ(shop.items().size(), 3);
    // The deleted Tea in the file must not be matched with its namesake that is still on sale, or
    // that one would be deleted as well.
    EXPECT_FALSE(shop.items()[2].deletedAt.isValid());

    // A blank in front and a no-break space behind: both have to be ignored in the comparison, and
    // the replacement stores the name without them.
    shop.db->execute("UPDATE Items SET name = ' ' || name || ?", QString(QChar::Nbsp)); // as an older import has left them
    const QString table = shop.write("items.csv", "Name,ProductGroup,MeasurementUnit,Description,Price\nBread ,,,,1\n");
    EXPECT_EQ(counts(shop.import(table, ImportChoice::Replace)), (QList{0, 0, 1, 0}));
    EXPECT_EQ(shop.items()[1].name, "Bread");
}

TEST(Transfer, BringsBackTheStockOfTheNamesakeThatWasDeletedLast)
{
    // Once from a table that is the same throughout, and once from the export made on the last
    // day, before that day's bread was deleted.
    for (const bool isExport : {false, true}) {
        Shop shop;
        QString file = shop.write("items.csv", "Name,ProductGroup,MeasurementUnit,Description,Price\nBread,,,,1\n");
        const Inventory shelf = insertRecord(*shop.db, Inventory{{}, "Shelf"});
        for (const int day : {1, 2, 3}) { // entered, counted and deleted, and the same anew
            const Item bread = insertRecord(*shop.db, shop.item("Bread"));
            Line line;
            line.itemId = bread.id;
            line.name = bread.name;
            // The quantities 10, 20 and 30 tell the three loaves apart afterwards.
            line.quantity = 10 * day;
            line.inventory = shelf;
            Document count;
            count.type = DocumentType::Inventory;
            count.lines = {line};
            count.date = count.inventoryDate = count.submittedAt = QDateTime(QDate(2024, 1, day), QTime(8, 0));
            insertRecord(*shop.db, count);
            if (isExport)
                file = shop.exported();
            // Deletes only the bread of this round, an hour after its count. The earlier ones keep
            // their dates, so the third is the one deleted last.
            shop.db->execute("UPDATE Items SET deletedAt = ? WHERE deletedAt IS NULL", count.date.addSecs(3600));
        }
        shop.import(file);
        const QList<Item> back = readRecords<Item>(*shop.db, "WHERE deletedAt IS NULL");
        ASSERT_EQ(back.size(), 1);
        // 30 belongs to the bread of day 3. With 10 or 20 an older namesake would have come back,
        // and a new item would have no stock at all.
        EXPECT_EQ(readStock(*shop.db, shelf.id, {back[0].id}).value(back[0].id), 30) << (isExport ? "export" : "table");
    }
}

TEST(Transfer, RefusesAFileBeforeAnythingIsStored)
{
    Shop shop;
    // Broken text encodings, JSON that isn't one complete list, an empty file and endings that
    // aren't accepted. The last two hold a proper empty list, so it is the name that is refused,
    // capital letters included. The lengths are given where the bytes contain zeros, since a
    // QByteArray would otherwise end at the first one.
    const struct
    {
        const char *name;
        QByteArray content;
    } cases[] = {
        {"arabic.csv", "Name\r\n\xD4\xC7\xED"},
        {"utf16.json", QByteArray("\xFF\xFE[\0]\0", 6)},
        {"utf16.csv", QByteArray("N\0a\0m\0e\0", 8)},
        {"map.json", "{\"name\": 1}"},
        {"cut.json", "[{\"name\": \"Tea\", \"codes\": []}, {\"na"},
        {"two.json", "[][]"},
        {"empty.json", ""},
        {"items.JSON", "[]"},
        {"items.xml", "[]"},
    };
    // Constructing the ItemsFile alone has to throw; no database is involved yet, so nothing can
    // have been stored.
    for (const auto &[name, content] : cases)
        EXPECT_THROW(ItemsFile(shop.write(name, content)), Failure) << name;
    EXPECT_THROW(ItemsFile(shop.folder.filePath("missing.json")), Failure);
    // A byte order mark and blanks before the list are fine, and a list without items is no
    // failure.
    EXPECT_EQ(ItemsFile(shop.write("good.json", "\xEF\xBB\xBF []")).count(), 0);
}

TEST(Transfer, LeavesWhatIsSoldHereAndWasDeletedThere)
{
    Shop shop;
    insertRecord(*shop.db, shop.item("Tea", {"1"}));
    shop.db->execute("UPDATE Items SET deletedAt = '2024-01-01T00:00:00.000'");
    const QString file = shop.exported();
    // Now the item is deleted in the file but on sale here, with a cost that the file doesn't
    // have, so a replacement would show in either.
    shop.db->execute("UPDATE Items SET deletedAt = NULL, costPrice = 7");
    const QString before = content(shop.items()[0]);
    // Skipped even though replacing was chosen: the deletion in another shop doesn't reach an item
    // that is in use.
    EXPECT_EQ(counts(shop.import(file, ImportChoice::Replace)), (QList{0, 0, 0, 1}));
    EXPECT_EQ(content(shop.items()[0]), before);
}

TEST(Transfer, BringsDeletedItemsBackWithoutAQuestion)
{
    Shop shop;
    Item tea = shop.item("Tea", {"1", "2"}), mint = shop.item("Mint");
    mint.itemNotes = {"fresh"};
    tea = insertRecord(*shop.db, tea);
    mint = insertRecord(*shop.db, mint);
    const QString file = shop.exported();
    const QString before = content(shop.items()[0]) + content(shop.items()[1]);
    shop.db->execute("UPDATE Items SET deletedAt = '2024-01-01T00:00:00.000'");

    // The choice is Skip, which holds for items on sale. Deleted ones come back regardless and
    // count as imported, Tea found by its codes and Mint by its name.
    EXPECT_EQ(counts(shop.import(file)), (QList{2, 0, 0, 0}));
    const QList<Item> items = shop.items();
    ASSERT_EQ(items.size(), 2);
    EXPECT_EQ(items[0].id, tea.id) << "its old bills are still about it";
    EXPECT_EQ(content(items[0]) + content(items[1]), before);
}

TEST(Transfer, RebuildsAShopThatWasCleared)
{
    Shop shop;
    ItemGroup drinks{{}, "drinks", 0xFF112233};
    drinks.image = shop.write("Pictures/drinks.png", picture);
    Item tea = shop.item("Tea", {"1"});
    tea.group = insertRecord(*shop.db, drinks);
    insertRecord(*shop.db, tea);
    const QString file = shop.exported();
    // Rows that point to others go first: codes and prices before items, items before their group.
    // The picture file stays in the folder, and the import can use it again.
    shop.db->executeBatch("DELETE FROM Codes; DELETE FROM ItemPrices; DELETE FROM Items; DELETE FROM ItemGroup;");

    EXPECT_EQ(counts(shop.import(file)), (QList{1, 0, 0, 0}));
    EXPECT_EQ(shop.items()[0].group->color, drinks.color);
    EXPECT_EQ(readFile(shop.items()[0].group->image), QByteArray(picture));

    // The same file in another shop: the group comes along, but its image path points into the
    // first shop's folder and is dropped.
    Shop other;
    other.import(file);
    EXPECT_EQ(other.items()[0].group->image, QString()) << "a path may lead to anybody's files";
}

TEST(Transfer, ABadItemKeepsNoOtherOut)
{
    Shop shop;
    // The least an item needs to be accepted besides its name and codes. The price list is in
    // small letters, while the shop has "Retail".
    const QByteArray good =
        R"("salePriceList": [{"value": 1, "price": {"name": "retail"}}], "defaultSalePrice": {"value": 1, "price": {"name": "retail"}})";
    // The first name contains a quote and closing brackets, so counting brackets without regard to
    // strings would split the list in the wrong place.
    const ImportReport report = shop.import(shop.write(
        "items.json",
        "\xEF\xBB\xBF[{\"name\": \"A [\\\"]}\", \"codes\": [\"1\"], " + good + "}, {\"name\": \"same code\", \"codes\": [\"2\", \"1\"], " +
            good +
            "},"
            "{\"name\": \"no price\", \"codes\": []}, 7, {\"name\": broken}, {\"codes\": []}, {\"name\": \"B\", \"codes\": [\"2\"], " +
            good + "}]"));
    // In come the first item and B. Refused are the one with the taken code 1, the one without a
    // price, the bare number, the broken object and the one without a name. B gets code 2 although
    // a refused item before it had asked for it: a refusal leaves nothing behind.
    EXPECT_EQ(counts(report), (QList{2, 0, 0, 5}));
    QStringList names;
    for (const Item &item : shop.items())
        names.append(item.name);
    EXPECT_EQ(names, (QStringList{"A [\"]}", "B"}));
    EXPECT_EQ(readRecords<Price>(*shop.db).size(), 1) << "names are the same in any letter case";
}

TEST(Transfer, KnowsTheFirstPriceListByItsNamesInAllVersions)
{
    struct Case
    {
        const char *own;
        QStringList ofItem;
        int lists;
    };
    // "Sale price" and "retail price" both name the first price list, so the first case ends with
    // one. In the third case the item has both, "sale price" fits exactly, and the other becomes a
    // list of its own, which makes two. "Wholesale" is no such name, so nothing is merged there.
    for (const Case &one : {Case{"sale price", {"Retail price"}, 1},
                            {"retail price", {"sale price", "Bulk"}, 2},
                            {"sale price", {"retail price", "sale price"}, 2},
                            {"Wholesale", {"sale price"}, 2},
                            {"sale price", {QString(), "sale price"}, 2}}) {
        SCOPED_TRACE(one.own);
        Shop shop;
        shop.db->execute("UPDATE Prices SET name = ?", QString(one.own));
        QStringList prices;
        // The prices are numbered from 1 and the first one also serves as default. A null string
        // in the case becomes a JSON null, not a name in quotes.
        for (const QString &list : one.ofItem)
            prices.append(QStringLiteral(R"({"value": %1, "price": {"name": %2}})")
                              .arg(prices.size() + 1)
                              .arg(list.isNull() ? QString("null") : u'"' + list + u'"'));
        const QString item = QStringLiteral(R"([{"name": "Tea", "codes": [], "salePriceList": [%1], "defaultSalePrice": %2}])")
                                 .arg(prices.join(u','), prices[0]);
        EXPECT_EQ(counts(shop.import(shop.write("items.json", item.toUtf8()))), (QList{1, 0, 0, 0}));
        EXPECT_EQ(readRecords<Price>(*shop.db).size(), one.lists);
        EXPECT_EQ(shop.items()[0].salePriceList.size(), one.ofItem.size());
    }
}

TEST(Transfer, TakesNoNumberThatNobodyCouldType)
{
    Shop shop;
    Item tea = shop.item("Tea");
    tea.minimumStock = 5;
    tea.taxes = {insertRecord(*shop.db, Tax{{}, "VAT", 15})};
    tea.salePriceList[0].discount = tea.defaultSalePrice.discount = Discount{AmountType::Value, 2};
    insertRecord(*shop.db, tea);
    // A valid export serves as the pattern; each round spoils a single kind of number in it, so
    // that a refusal can have no other cause.
    const QByteArray good = readFile(shop.exported());
    // Negative, far too large, lower than the discount of 2, a negative tax, and 1e999, which is
    // beyond the range of a double. Each replacement hits all places with that text, so the price
    // changes in the list and as default alike.
    for (const auto &[number, wrong] : {std::pair("\"value\": 10.0", "\"value\": -7"),
                                        {"\"value\": 10.0", "\"value\": 1e308"},
                                        {"\"value\": 10.0", "\"value\": 1"},
                                        {"\"value\": 15.0", "\"value\": -15"},
                                        {"\"minimumStock\": 5.0", "\"minimumStock\": 1e999"}}) {
        ASSERT_TRUE(good.contains(number)) << good.toStdString();
        // Duplicate is chosen because under Skip the item would be passed over for being there
        // already, whatever its numbers.
        const ImportReport report = shop.import(shop.write("wrong.json", QByteArray(good).replace(number, wrong)), ImportChoice::Duplicate);
        EXPECT_EQ(counts(report), (QList{0, 0, 0, 1})) << wrong;
        ASSERT_EQ(report.problems.size(), 1) << wrong;
        EXPECT_EQ(report.problems[0].item, "Tea");
    }
    EXPECT_EQ(
        counts(shop.import(shop.write("items.csv", "Name,ProductGroup,MeasurementUnit,Description,Price\nTea,,,,-7\nMint,,,,1e308\n"))),
        (QList{0, 0, 0, 2}));
    // The table itself is fine, but the stored discount of 2 stays on the item and would exceed
    // the new price of 1. The check therefore has to look at the merged item, not just at the row.
    const QString cheap = shop.write("items.csv", "Name,ProductGroup,MeasurementUnit,Description,Price\nTea,,,,1\n");
    EXPECT_EQ(counts(shop.import(cheap, ImportChoice::Replace)), (QList{0, 0, 0, 1})) << "its discount is 2";
}

TEST(Transfer, StoresAllOrNothingWhenTheProgramDies)
{
    Shop shop;
    for (int i = 0; i < 60; ++i) // more than one task stores
        insertRecord(*shop.db, shop.item(QString::number(i), {QString::number(i)}));
    const QString file = shop.exported();
    const QString target = shop.folder.filePath("other.db");
    // Dies first at statement 40 and then 97 statements later each time, until a run gets through.
    // That samples the import at many places without trying them all.
    int statement = 40;
    while (diesAtStatement(statement, [&] {
        DatabaseService db(target, shop.folder.path());
        ItemsImport import(file, shop.pictures());
        import.readEntries();
        storeAll(db, import);
    })) {
        // Opened again after the death, as at the next start of the program, and by then a
        // half-finished import has to be gone.
        const DatabaseService db(target, shop.folder.path());
        Statement count = const_cast<DatabaseService &>(db).selectWithArguments("SELECT count(*) FROM Items");
        count.next();
        // Either none of the 60 items or all of them; any other remainder means that a part was
        // kept.
        EXPECT_EQ(count.integer(0) % 60, 0) << statement;
        statement += 97;
    }
    // At least one run must really have died: a single death already brings the counter from 40 to
    // 137.
    EXPECT_GT(statement, 100);
}

/// Every row of the shop in its place. Tags may stay without items.
static QStringList allRows(DatabaseService &db)
{
    QStringList rows;
    // Tables come in the order of their names, so that two calls give comparable lists. The rowid
    // is read along with the columns: a row that was deleted and written again elsewhere counts as
    // changed.
    for (Statement table = db.selectWithArguments("SELECT name FROM sqlite_schema WHERE type = 'table' AND name <> 'Tags' ORDER BY name");
         table.next();)
        for (Statement row = db.selectWithArguments("SELECT rowid, * FROM \"" + table.text(0).toUtf8() + '"'); row.next();) {
            rows.append(table.text(0));
            for (int column = 0; column < row.columnCount(); ++column)
                rows.last() += u'|' + row.text(column);
        }
    return rows;
}

TEST(Transfer, UndoesAnUnfinishedImportAndNothingElse)
{
    Shop from, to;
    const ItemGroup group = insertRecord(*from.db, ItemGroup{{}, "new group"});
    for (int i = 0; i < 200; ++i) {
        Item item = from.item(QStringLiteral("new %1").arg(i), {QString::number(i)});
        item.group = group;
        item.tags = {"new"};
        insertRecord(*from.db, item);
        // The other shop gets a counterpart only for even numbers. So 100 items will be replaced
        // and 100 added, and undo has to deal with both.
        if (i % 2)
            continue;
        // Shares one code with the new item and has a second code and a note of its own, which
        // undo has to restore as well.
        item = to.item(QStringLiteral("old %1").arg(i), {QString::number(i), QStringLiteral("own %1").arg(i)});
        item.itemNotes = {QStringLiteral("note %1").arg(i)};
        insertRecord(*to.db, item);
    }
    const QStringList before = allRows(*to.db);

    ItemsImport import(from.exported(), to.pictures());
    import.readEntries();
    import.findConflicts(*to.db);
    for (ItemsImport::Entry &entry : import.entries)
        entry.choice = ImportChoice::Replace;
    QStringList others;
    // Begins with 100 items and stops at 130, with part of the file still to come. Replacements
    // don't raise the number; additions and foreign items do.
    while (to.items().size() < 130) { // of 200, and what others add meanwhile
        ASSERT_TRUE(import.readNext());
        to.db->inTransaction([&] { import.storeNext(*to.db); });
        // Written between two tasks by somebody who has nothing to do with the import. Undo must
        // not take these away.
        others.append(insertRecord(*to.db, to.item("by somebody else", {QStringLiteral("other %1").arg(others.size())})).id);
    }

    to.db->inTransaction([&] { import.undo(*to.db); });
    // First they have to be there, then they are removed, so that the comparison with the earlier
    // rows shows nothing but what the import left.
    for (const QString &id : others) {
        ASSERT_TRUE(readById<Item>(*to.db, id));
        deleteRecord<Item>(*to.db, id);
    }
    EXPECT_EQ(allRows(*to.db), before);
    // There was still something to read, so the import was indeed cut short. After undo it refuses
    // to store any more.
    ASSERT_TRUE(import.readNext());
    EXPECT_THROW(to.db->inTransaction([&] { import.storeNext(*to.db); }), GivenUp) << "it has ended";
}

TEST(Transfer, AFullDiskIsNoFaultOfAnItem)
{
    Shop from, to;
    for (int i = 0; i < 200; ++i) {
        Item item = from.item(QString::number(i), {QString::number(i)});
        // 200 items of 3000 letters are 600,000 letters, more than the 100 extra pages allowed
        // below can hold at SQLite's default of 4096 bytes each (409,600). Each of the four limits
        // is therefore reached.
        item.description = QString(3000, u'x');
        insertRecord(*from.db, item);
    }
    const QString file = from.exported();
    const QStringList before = allRows(*to.db);
    // In a function of its own so that the statement is finished before the limits are set.
    const qint64 used = [&] {
        Statement pages = to.db->selectWithArguments("PRAGMA page_count");
        pages.next();
        return pages.integer(0);
    }();
    // Different limits make the disk fill up at different points: near the very start, or after
    // some tasks have been committed.
    for (const int room : {2, 20, 60, 100}) {
        to.db->executeBatch("PRAGMA max_page_count = " + QByteArray::number(used + room));
        ItemsImport import(file, to.pictures());
        import.readEntries();
        // Stays 0 if nothing is thrown, and then the comparison below fails.
        int problem = 0;
        try {
            storeAll(*to.db, import);
        } catch (const DatabaseError &error) {
            problem = error.code();
        }
        EXPECT_EQ(problem, SQLITE_FULL) << room;
        EXPECT_TRUE(import.report.problems.isEmpty());
        // Raised before undo, which may need room itself. The import's earlier transactions are
        // committed, so only undo can remove them, and the next limit needs the same starting
        // point.
        to.db->executeBatch("PRAGMA max_page_count = 1000000000");
        to.db->inTransaction([&] { import.undo(*to.db); });
        EXPECT_EQ(allRows(*to.db), before) << room;
    }
}

TEST(Transfer, NeitherTellsNorChangesPricesWithoutTheRight)
{
    Shop shop;
    Item tea = shop.item("Tea", {"1"});
    // An unusual number that can be searched for in the text, and one that a double holds exactly.
    tea.costPrice = 6.125;
    insertRecord(*shop.db, tea);
    const QString file = shop.exported(false);
    EXPECT_FALSE(readFile(file).contains("6.125"));
    // The file has no costs, and a replacement mustn't take that for a cost of 0.
    EXPECT_EQ(shop.import(file, ImportChoice::Replace).replaced, 1);
    EXPECT_EQ(shop.items().first().costPrice, 6.125) << "whoever may know it loses nothing either";

    // Lowers cost and price in the exported text itself; the table beside it says the same.
    const QString cheaper = shop.write("cheaper.json", readFile(shop.exported()).replace("6.125", "1").replace("10.0", "2.0"));
    const QString table = shop.write("cheaper.csv", "Name,ProductGroup,MeasurementUnit,Description,Price,Cost,Barcode\nTea,,,,2,1,1\n");
    for (const QString &path : {cheaper, table}) {
        // Takes away the first three rights and leaves the others at their defaults. The item
        // still counts as replaced: prices and costs are quietly left alone and don't make it a
        // problem.
        const ImportReport report = shop.import(path, ImportChoice::Replace, {{false, false, false}});
        EXPECT_EQ(report.replaced, 1) << path.toStdString() << report.problems.value(0).reason.toStdString();
        EXPECT_EQ(shop.items().first().costPrice, 6.125);
        EXPECT_EQ(shop.items().first().defaultSalePrice.value, 10);
    }
    // The cross-check: with full rights the same file does lower the price, so it was the missing
    // rights that kept it before.
    EXPECT_EQ(shop.import(cheaper, ImportChoice::Replace).replaced, 1);
    EXPECT_EQ(shop.items().first().defaultSalePrice.value, 2);
}

TEST(Transfer, AddsAndChangesOnlyWhatSomebodyMay)
{
    Shop from, to;
    Item tea = from.item("Tea", {"1"}), coffee = from.item("Coffee", {"2"});
    ItemPrice bulk;
    bulk.price = insertRecord(*from.db, Price{{}, "Bulk"});
    bulk.value = 8;
    // The bulk price comes first and the default second, so keeping simply the first price would
    // be noticed.
    coffee.salePriceList = {bulk, coffee.defaultSalePrice};
    for (const Item &item : {tea, coffee})
        insertRecord(*from.db, item);
    insertRecord(*to.db, to.item("Old tea", {"1"}));
    const QString file = from.exported();

    ImportRights rights;
    rights.addItems = rights.addPrices = false;
    // "Old tea" has code 1 and may be changed; Coffee would be new and is refused.
    EXPECT_EQ(counts(to.import(file, ImportChoice::Replace, rights)), (QList{0, 0, 1, 1}));
    rights.editItems = false;
    rights.addItems = true;
    const ImportReport report = to.import(file, ImportChoice::Replace, rights);
    // Now the other way round: Coffee may be added and Tea may not be changed. The right to add
    // prices is still missing, which costs Coffee its bulk price but doesn't keep it out.
    EXPECT_EQ(counts(report), (QList{1, 0, 0, 1}));
    EXPECT_EQ(report.problems.value(0).item, "Tea");
    const QList<ItemPrice> prices = to.items().last().salePriceList;
    ASSERT_EQ(prices.size(), 1);
    EXPECT_EQ(prices[0].value, 10) << "the price that it is sold for at first";
    EXPECT_EQ(readRecords<Price>(*to.db).size(), 1) << "no list is made for a price that doesn't come in";
}

TEST(Transfer, MakesOnlyWhatSomebodyMayAdd)
{
    Shop from;
    Item tea = from.item("Tea", {"1"});
    tea.unit = insertRecord(*from.db, Unit{{}, "Sack"});
    Item coffee = from.item("Coffee", {"2"});
    ItemPrice bulk;
    bulk.price = insertRecord(*from.db, Price{{}, "Bulk"});
    coffee.salePriceList.append(bulk);
    // Tea needs a new unit, Coffee a new price list, and Salt neither, so Salt gets in whatever
    // the rights are.
    for (const Item &item : {tea, coffee, from.item("Salt", {"3"})})
        insertRecord(*from.db, item);
    const QString file = from.exported();

    const struct
    {
        bool addUnits, addPriceLists;
        QStringList missing;
    } cases[] = {{false, true, {"Tea"}}, {true, false, {"Coffee"}}, {true, true, {}}};
    // A missing unit or price list that may not be made keeps the whole item out, unlike a price
    // that may not be added, which is just left off.
    for (const auto &[addUnits, addPriceLists, missing] : cases) {
        Shop to;
        ImportRights rights;
        rights.addUnits = addUnits;
        rights.addPriceLists = addPriceLists;
        const ImportReport report = to.import(file, ImportChoice::Skip, rights);
        QStringList problems;
        for (const ImportReport::Problem &problem : report.problems)
            problems.append(problem.item);
        EXPECT_EQ(problems, missing);
        EXPECT_EQ(to.items().size(), 3 - missing.size());
        // The flag stands for the number of records: 1 where making them was allowed, otherwise 0,
        // so a refused item leaves no unit or list behind either.
        EXPECT_EQ(readRecords<Unit>(*to.db, "WHERE name = 'Sack'").size(), addUnits);
        EXPECT_EQ(readRecords<Price>(*to.db, "WHERE name = 'Bulk'").size(), addPriceLists);
    }
}
