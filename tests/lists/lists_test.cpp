#include "base/files.h"
#include "data/usersrepository.h"
#include "lists/recordeditor.h"
#include "lists/recordfilter.h"
#include "records/shop.h"
#include "testing/printing.h"
#include "testing/waiting.h"
#include <QAbstractItemModelTester>
#include <QDir>
#include <QFile>
#include <QImage>
#include <QTemporaryDir>
#include <gtest/gtest.h>

static User user(const QString &id, const QString &firstName, bool isActive)
{
    User user;
    user.id = id;
    user.firstName = firstName;
    user.username = id;
    user.isActive = isActive;
    return user;
}

/// "added" or "edited", or why not. `meanwhile` runs while the record is being saved.
static QString save(
    RecordEditor &editor, const std::function<void()> &meanwhile = [] {})
{
    QString result;
    const QObject here;
    QObject::connect(&editor, &RecordEditor::saved, &here, [&](const QVariantMap &, bool added) { result = added ? "added" : "edited"; });
    QObject::connect(&editor, &RecordEditor::failed, &here, [&](const QString &message) { result = message; });
    editor.save();
    meanwhile();
    EXPECT_TRUE(comes([&] { return !result.isEmpty(); }));
    return result;
}

struct ListsTest : testing::Test
{
    ListsTest() { worker.openPosDatabase({}, {}); }
    DatabaseWorker worker;
    const Repository<User> users{worker};
};

TEST_F(ListsTest, FilterShowsWhatIsFound)
{
    ListHolder<User> list(users, {.titleField = "username", .searchFields = {"username", "firstName"}});
    RecordFilter filter;
    QAbstractItemModelTester tester(&filter, QAbstractItemModelTester::FailureReportingMode::Fatal);
    filter.setList(&list);
    list.assign({user("a", "Salma", true), user("b", "علي", true), user("c", "SALEM", false), user("d", "Omar", true)});

    struct Case
    {
        const char *search;
        QVariantMap where;
        const char *found;
    };
    for (const auto &[search, where, found] :
         {Case{"", {}, "abcd"}, {"sal", {}, "ac"}, {"sal", {{"isActive", true}}, "a"}, {"ل", {}, "b"}, {"d", {}, "d"}, {"x", {}, ""}}) {
        SCOPED_TRACE(search);
        filter.setWhere(where);
        filter.setSearchText(QString::fromUtf8(search));
        QString ids;
        for (int row = 0; row < filter.count(); ++row)
            ids += filter.idAt(row);
        EXPECT_EQ(ids, found);
    }

    filter.setSearchText("sal");
    list.assign({user("a", "Salma", true), user("b", "Sally", true), user("c", "Karim", false)});
    EXPECT_EQ(filter.count(), 2);
    EXPECT_EQ(filter.rowOf("b"), 1);
    EXPECT_EQ(filter.rowOf("c"), -1);
}

TEST_F(ListsTest, WhatOneViewIsNarrowedToLeavesTheOthersAlone)
{
    ListHolder<User> list(users, {.titleField = "username", .where = {{"isActive", true}}});
    list.assign({user("a", {}, true), user("b", {}, false)});
    const auto shown = [](const RecordFilter &view) {
        QString ids;
        for (int row = 0; row < view.count(); ++row)
            ids += view.idAt(row);
        return ids;
    };
    RecordFilter page, picker;
    for (RecordFilter *view : {&page, &picker})
        view->setList(&list);
    page.setFilters({{"isActive", false}});
    list.setWhere(page.filters());
    EXPECT_EQ(shown(page), "b");
    EXPECT_EQ(shown(picker), "a");
    picker.setFilters({});
    EXPECT_EQ(shown(picker), "ab");
    picker.setWhere({{"isActive", true}});
    picker.setFilters({{"isActive", false}});
    EXPECT_EQ(shown(picker), "a") << "what its place says holds";
}

TEST_F(ListsTest, ChoosingARowSelectsItsRecord)
{
    ListHolder<User> list(users, {.titleField = "username"});
    list.assign({user("a", {}, true), user("b", {}, true), user("c", {}, true)});
    RecordFilter filter;
    filter.setList(&list);
    filter.setSelection(list.selection());
    filter.setSearchText("c");
    filter.choose(0);
    filter.setSearchText({});
    filter.choose(0);
    EXPECT_EQ(list.selection()->ids(), QStringList({"c", "a"}));
    EXPECT_TRUE(filter.data(filter.index(0, 0), filter.roleNames().key("selected")).toBool());

    filter.setProperty("several", false);
    filter.choose(1);
    EXPECT_EQ(list.selection()->ids(), QStringList("b"));
    filter.choose(1);
    EXPECT_EQ(list.selection()->count(), 0);
}

/// Also in a grid, by "select all" and by opening it. Who looks for where it was used selects it elsewhere, too.
TEST_F(ListsTest, WhatIsNotInUseIsOnlySelectedOnItsOwnPage)
{
    ListHolder<User> list(users,
                          {.titleField = "username", .activeField = "isActive", .inactiveText = "inactive", .onlyActivePicked = true});
    list.assign({user("a", {}, true), user("b", {}, false), user("c", {}, true)});
    Selection picked, sought;
    const QStringList inUse{"a", "c"}, everything{"a", "b", "c"};
    for (const auto &[selection, unusedToo, all] :
         {std::tuple(&picked, false, inUse), {&sought, true, everything}, {list.selection(), false, everything}}) {
        RecordFilter filter;
        filter.setUnusedToo(unusedToo);
        filter.setList(&list);
        filter.setSelection(selection);
        QStringList opened;
        QObject::connect(&filter, &RecordFilter::opened, [&](const QString &id) { opened.append(id); });
        filter.chooseAll();
        EXPECT_EQ(selection->ids(), all);
        filter.chooseAll();
        for (int row = 0; row < 3; ++row) {
            filter.choose(row);
            filter.open(row);
        }
        EXPECT_EQ(selection->ids(), all);
        EXPECT_EQ(opened, all);
    }
}

/// The form's picture is copied by the save and lives as long as a record names it.
TEST_F(ListsTest, PicturesComeAndGoWithTheSave)
{
    QTemporaryDir folder;
    const QString pictures = folder.filePath("Pictures"), picked = folder.filePath("photo.png");
    QImage(2, 2, QImage::Format_RGB32).save(picked);
    const auto kept = [&] { return QDir(pictures).entryList(QDir::Files); };
    const User stored = worker
                            .runOnDatabaseWorker([](DatabaseService &db) {
                                User user;
                                user.firstName = "Salma";
                                user.username = "salma";
                                user.role.name = "Sales";
                                return addUser(db, user, {});
                            })
                            .result();
    ListHolder<User> list(users);
    list.setPicturesFolder(pictures);
    list.assign({stored});

    RecordEditor editor;
    editor.setList(&list);
    editor.setRecordId(stored.id);
    EXPECT_FALSE(editor.isChanged());
    editor.setPicture("profileImageUri", QUrl::fromLocalFile(picked));
    EXPECT_TRUE(editor.isChanged());
    editor.set("firstName", QJSValue(QJSValue::NullValue));
    EXPECT_NE(save(editor), "edited");
    EXPECT_EQ(kept(), QStringList());
    EXPECT_EQ(editor.values()["profileImageUri"], picked) << "everything stays for another try";
    editor.set("firstName", "Salma");
    EXPECT_EQ(save(editor), "edited");
    ASSERT_EQ(kept().size(), 1);
    EXPECT_EQ(list.rows().first().profileImageUri, pictures + '/' + kept().first());

    RecordEditor next;
    next.setList(&list);
    next.setRecordId(stored.id);
    next.setPicture("profileImageUri", {});
    EXPECT_EQ(kept().size(), 1);
    EXPECT_EQ(save(next), "edited");
    EXPECT_EQ(kept(), QStringList());
    EXPECT_TRUE(QFile::exists(picked));
}

TEST_F(ListsTest, AFileThatIsNoPictureIsNotTaken)
{
    QTemporaryDir folder;
    const QString picture = folder.filePath("photo.png"), text = folder.filePath("logo.png");
    QImage(2, 2, QImage::Format_RGB32).save(picture);
    replaceFile(text, "no picture");
    RecordEditor editor;
    int refused = 0;
    QObject::connect(&editor, &RecordEditor::failed, [&] { ++refused; });
    editor.setPicture("logoUri", QUrl::fromLocalFile(picture));
    editor.setPicture("logoUri", QUrl::fromLocalFile(text));
    editor.setPictures("media", {text, picture});
    ASSERT_TRUE(comes([&] { return refused == 2; }));
    EXPECT_EQ(editor.value("logoUri"), picture);
    EXPECT_EQ(editor.value("media"), QVariantList{picture});
}

/// A shop has one company, which is added by the first save and changed by the next ones, in the same form.
TEST_F(ListsTest, TheOneRecordOfATableIsFoundWithoutItsId)
{
    const Repository<Company> companies{worker};
    SingleRecord<Company> list(companies);
    RecordEditor editor;
    editor.setList(&list);
    ASSERT_TRUE(comes([&] { return editor.isReady(); }));

    editor.set("address.city", "Tripoli");
    EXPECT_TRUE(editor.isChanged());
    editor.set("address.city", "");
    EXPECT_FALSE(editor.isChanged()) << "all is as it was";
    editor.set("name", "Oasis");
    editor.set("address.city", "Tripoli");
    EXPECT_EQ(save(editor, [&] { editor.set("tel", "0912345678"); }), "added");
    EXPECT_EQ(editor.values()["tel"], "0912345678") << "typed while the rest was being saved";
    EXPECT_TRUE(editor.isChanged());
    EXPECT_EQ(save(editor), "edited");
    EXPECT_FALSE(editor.isChanged());

    const QList<Company> stored = companies.all().result();
    ASSERT_EQ(stored.size(), 1);
    EXPECT_EQ(stored.first().tel, "0912345678");
    EXPECT_EQ(stored.first().address->city, "Tripoli");
    EXPECT_EQ(Repository<Address>(worker).all().result().size(), 1);
}
