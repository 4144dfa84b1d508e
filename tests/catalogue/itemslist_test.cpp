#include "catalogue/groups/itemgroupslist.h"
#include "catalogue/items/itemslist.h"
#include "catalogue/shopwithitems.h"
#include "ledger/documentsrepository.h"
#include "lists/recordeditor.h"
#include "lists/recordfilter.h"
#include <QDir>
#include <QJSEngine>
#include <QSignalSpy>

struct ItemsListTest : ShopWithItems
{
    /// Saves a form and waits for its end.
    bool saves(RecordEditor &editor)
    {
        QSignalSpy saved(&editor, &RecordEditor::saved), failed(&editor, &RecordEditor::failed);
        editor.save();
        EXPECT_TRUE(comes([&] { return saved.size() + failed.size() > 0; }));
        return saved.size() == 1;
    }
    static void set(RecordEditor &editor, const QString &key, const QJSValue &value) { editor.set(key, value); }
    void open(RecordEditor &editor, const QString &id = {})
    {
        editor.setList(items);
        editor.setRecordId(id);
        EXPECT_TRUE(comes([&] { return editor.isReady(); }));
    }
    RecordList *items = session->lists().list("items");
    RecordList *groups = session->lists().list("itemGroups");
};

TEST_F(ItemsListTest, TheNextItemBeginsWhereTheLastOneEnded)
{
    const ItemGroup drinks = session->worker()
                                 .runOnDatabaseWorker([](DatabaseService &db) {
                                     return insertRecord(db, ItemGroup{{}, "drinks"});
                                 })
                                 .result();
    items->setProperty("groupForNew", drinks.id);
    RecordEditor editor;
    open(editor);
    EXPECT_EQ(editor.values()["group"].toMap()["title"], "drinks");
    EXPECT_EQ(editor.values()["salePriceList"].toList().size(), 1);
    set(editor, "name", "Tea");
    set(editor, "isService", true);
    ASSERT_TRUE(saves(editor));
    EXPECT_EQ(names(), QStringList("Tea"));
    EXPECT_TRUE(items->record({})["isService"].toBool());
    EXPECT_EQ(items->record({})["name"].toString(), QString());
}

TEST_F(ItemsListTest, NoGroupStaysOpenThatWasDeletedWithTheOneAboveIt)
{
    const auto add = [this](const QString &title, const Maybe<ItemGroup> &parent = {}) {
        return session->worker()
            .runOnDatabaseWorker([=](DatabaseService &db) {
                return insertRecord(db, ItemGroup{{}, title, {}, {}, parent});
            })
            .result();
    };
    const ItemGroup drinks = add("drinks"), tea = add("tea", drinks);
    groups->load();
    ASSERT_TRUE(comes([&] { return groups->count() == 2; }));
    ItemGroupsList &open = ItemGroupsList::of(*session);
    open.setOpenId(tea.id);
    groups->remove({tea.id, drinks.id});
    ASSERT_TRUE(comes([&] { return open.openId() != tea.id; }));
    EXPECT_EQ(open.openId(), QString());
}

TEST_F(ItemsListTest, TheNextItemBeginsInTheOpenGroupAndForgetsAStationThatIsGone)
{
    const auto [drinks, food, station] = session->worker()
                                             .runOnDatabaseWorker([](DatabaseService &db) {
                                                 PrintStation kitchen;
                                                 kitchen.name = "Kitchen";
                                                 kitchen.supportedTemplates = {PrintTemplate::KitchenTicket};
                                                 return std::tuple(insertRecord(db, ItemGroup{{}, "drinks"}),
                                                                   insertRecord(db, ItemGroup{{}, "food"}), insertRecord(db, kitchen));
                                             })
                                             .result();
    items->setProperty("groupForNew", drinks.id);
    RecordEditor editor;
    open(editor);
    QJSEngine engine;
    set(editor, "name", "Soup");
    set(editor, "group", engine.toScriptValue(toJson(food).toVariant()));
    set(editor, "supportedPrintStations", engine.toScriptValue(QVariantList{toJson(station).toVariant()}));
    ASSERT_TRUE(saves(editor));
    EXPECT_EQ(items->record({})["group"].toMap()["title"], "drinks");
    EXPECT_EQ(items->record({})["supportedPrintStations"].toList().size(), 1);

    RecordList *stations = session->lists().list("printStations");
    stations->load();
    ASSERT_TRUE(comes([&] { return stations->loaded(); }));
    stations->remove({station.id});
    EXPECT_TRUE(comes([&] { return items->record({})["supportedPrintStations"].toList().isEmpty(); }));
}

TEST_F(ItemsListTest, TwoEditorsOfOneItemKeepWhatTheOtherHasSaved)
{
    const Item tea = item("Tea", {"1"});
    RecordEditor one, other;
    open(one, tea.id);
    open(other, tea.id);
    set(one, "name", "Green tea");
    set(other, "costPrice", 3);
    ASSERT_TRUE(saves(one));
    ASSERT_TRUE(saves(other));
    const Item stored = *session->repository<ItemsRepository>().byId(tea.id).result();
    EXPECT_EQ(stored.name, "Green tea");
    EXPECT_EQ(stored.costPrice, 3);
}

TEST_F(ItemsListTest, PicturesBecomeTheShopsOwnOnceTheItemIsSaved)
{
    const Item tea = item("Tea", {"1"});
    item("Coffee", {"2"});
    QImage picture(8, 8, QImage::Format_RGB32);
    picture.fill(Qt::red);
    const QString picked = folder.filePath("picked.png");
    ASSERT_TRUE(picture.save(picked));
    const auto own = [&] { return QDir(session->picturesFolder()).entryList(QDir::Files).size(); };

    RecordEditor editor;
    open(editor, tea.id);
    QJSEngine engine;
    const auto list = [&](const QStringList &texts) { return engine.toScriptValue(texts); };
    editor.setPictures("media", {picked, picked});
    set(editor, "codes", list({"2"}));
    EXPECT_FALSE(saves(editor)) << "another item has the code";
    EXPECT_TRUE(comes([&] { return own() == 0; }));
    set(editor, "codes", list({"1"}));
    ASSERT_TRUE(saves(editor));
    EXPECT_EQ(own(), 2);
    EXPECT_TRUE(QFile::exists(picked));
    const QStringList media = editor.values()["media"].toStringList();
    ASSERT_EQ(media.size(), 2);
    editor.setPictures("media", {media[1]});
    ASSERT_TRUE(saves(editor));
    EXPECT_TRUE(comes([&] { return own() == 1; }));
    EXPECT_TRUE(QFile::exists(media[1]));
}

TEST_F(ItemsListTest, ViewsShowWhatTheirFilterSaysAndFollowTheirGroup)
{
    const ItemGroup drinks = session->worker()
                                 .runOnDatabaseWorker([](DatabaseService &db) {
                                     return insertRecord(db, ItemGroup{{}, "drinks"});
                                 })
                                 .result();
    Item tea = item("Tea", {"1"});
    tea.group = drinks;
    session->repository<ItemsRepository>().save(tea).waitForFinished();
    item("Delivery", {"2"});
    groups->load();
    ASSERT_TRUE(comes([&] { return groups->loaded(); }));

    RecordFilter view, shownGroups;
    shownGroups.setList(groups);
    shownGroups.setWhere({{"parentId", QString()}});
    EXPECT_EQ(shownGroups.count(), 1);
    view.setList(items);
    view.setWhere({{"groups", QStringList(drinks.id)}});
    ASSERT_TRUE(comes([&] { return view.count() == 1; }));
    view.setWhere({{"withoutGroup", true}});
    ASSERT_TRUE(comes([&] { return view.count() == 1 && view.idAt(0) != tea.id; }));

    QSignalSpy asked(&messages, &Messages::questionAsked);
    groups->planRemoval({drinks.id});
    ASSERT_TRUE(comes([&] { return asked.size() == 1; }));
    messages.answer(asked[0][0].toInt(), 0);
    EXPECT_TRUE(comes([&] { return view.count() == 2; })) << "its items are free now";
    EXPECT_TRUE(comes([&] { return shownGroups.count() == 0; }));
}

TEST_F(ItemsListTest, AViewTellsWhatIsLeftOfAnItem)
{
    const Item tea = item("Tea", {});
    RecordFilter view;
    view.setList(items);
    const auto value = [&](const char *role) { return view.index(0, 0).data(view.roleNames().key(role)); };
    ASSERT_TRUE(comes([&] { return value("stock") == 0.0; }));

    Document count = newDocument(DocumentType::Inventory, Author(*session->user()), QDateTime::currentDateTime().addDays(-1));
    count.submittedAt = count.date;
    Line line;
    line.itemId = tea.id;
    line.name = tea.name;
    line.quantity = 12;
    line.inventory.id = session->settings().defaultInventory;
    count.lines = {line};
    const Document stored = session->worker().runOnDatabaseWorker([=](DatabaseService &db) { return saveDocument(db, count); }).result();
    session->lists().list("documents")->refresh({stored.id});
    EXPECT_TRUE(comes([&] { return value("stock") == 12.0; }));

    view.setWhere({{"inventory", "another one"}});
    EXPECT_TRUE(comes([&] { return value("stock") == 0.0; }));
}

TEST_F(ItemsListTest, SeveralAreDeletedAndRestoredAtOnce)
{
    const QStringList ids{item("Tea", {}).id, item("Rice", {}).id, item("Salt", {}).id};
    items->selection()->replaceSelection(ids);
    QSignalSpy planned(items, &RecordList::removalPlanned);
    items->planRemoval(ids.first(2));
    ASSERT_TRUE(comes([&] { return planned.size() == 1; }));
    EXPECT_EQ(planned[0][1].toMap()["detail"], "Tea\nRice");

    items->remove(ids.first(2));
    ASSERT_TRUE(comes([&] { return items->selection()->count() == 1; }));
    EXPECT_EQ(items->selection()->ids(), QStringList(ids.last()));
    EXPECT_EQ(names(), QStringList("Salt"));
    static_cast<ItemsList *>(items)->restore(ids.first(2));
    EXPECT_TRUE(comes([&] { return names().size() == 3; }));
}
