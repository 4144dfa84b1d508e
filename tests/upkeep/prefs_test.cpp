/*
 * Checks a store of keys and values in a JSON file with a backup copy, and the preferences of
 * users that are built on it. The first tests cover the file: what is read back, when the copy is
 * written and used, and what survives a killed process. The others cover the state of one user,
 * which is kept as a single JSON text under a key that starts with the user's prefix. Where that
 * text is missing or unusable, the state is put together from older keys with one value each.
 */
#include "base/files.h"
#include "records/appsection.h"
#include "records/recordjson.h"
#include "testing/childprocess.h"
#include "testing/printing.h"
#include "testing/waiting.h"
#include "upkeep/userprefs.h"
#include <QSignalSpy>
#include <QTemporaryDir>
#include <gtest/gtest.h>

struct PrefsTest : testing::Test
{
    QTemporaryDir folder;
    // These are the names Prefs itself uses. The tests write, remove and read both files behind
    // its back.
    QString store = folder.filePath("shared_preferences.json");
    QString backup = folder.filePath("shared_preferences.bak");
};

TEST_F(PrefsTest, KeepsEveryKindOfValue)
{
    const Json values[] = {"نص", true, 7, 2.0, Json::Array{"a", "b"}};
    {
        // The futures of these changes are not waited for, so leaving the block has to bring them
        // to the disk before the second Prefs reads the file.
        Prefs prefs(folder.path());
        int key = 0;
        for (const Json &value : values)
            prefs.set(QString::number(key++), value);
        prefs.set("gone", 1);
        prefs.remove("gone");
    }
    Prefs prefs(folder.path());
    int key = 0;
    for (const Json &value : values)
        EXPECT_EQ(prefs.value(QString::number(key++)), value);
    EXPECT_FALSE(prefs.containsKey("gone"));
}

TEST_F(PrefsTest, ALostOrDamagedFileComesBackFromItsCopy)
{
    struct Case
    {
        // A null store or backup means that there is no such file. A null found means that nothing
        // could be recovered.
        const char *store, *backup, *found;
    };
    // A readable store wins over its copy. A missing, blank or cut one, or one whose top level is
    // no object, is replaced by the copy. When both are unusable, the value is absent and no store
    // file is left.
    for (const Case &c : {Case{R"({"a":1})", R"({"a":2})", R"({"a":1})"},
                          {nullptr, R"({"a":2})", R"({"a":2})"},
                          {"  \n", R"({"a":2})", R"({"a":2})"},
                          {R"({"a":)", R"({"a":2})", R"({"a":2})"},
                          {"[]", R"({"a":2})", R"({"a":2})"},
                          {R"({"a":)", "{", nullptr},
                          {nullptr, nullptr, nullptr}}) {
        SCOPED_TRACE(testing::Message() << (c.store ? c.store : "none") << ", copy " << (c.backup ? c.backup : "none"));
        for (const auto &[path, text] : {std::pair(store, c.store), {backup, c.backup}}) {
            // Removed even when there is no text to write, as the file of the previous case would
            // otherwise count.
            QFile::remove(path);
            if (text)
                replaceFile(path, text);
        }
        // This Prefs is gone at the end of the statement, so the checks below see what it left on
        // the disk.
        EXPECT_EQ(Prefs(folder.path()).value("a"), c.found ? Json::parse(c.found)["a"] : Json());
        EXPECT_EQ(QFile::exists(store), c.found != nullptr);
        if (c.found)
            EXPECT_EQ(readFile(store), c.found);
    }
}

TEST_F(PrefsTest, TheCopyFollowsTwoSecondsAfterTheLastChange)
{
    Prefs prefs(folder.path());
    prefs.set("a", 1);
    QThread::msleep(1200); // without events, so that no timer can end before the next change, however busy the machine is
    prefs.set("a", 2);
    // The deadline counts from the second change. A timer still running from the first would end
    // about 0.8 seconds after it and be caught; a restarted one ends after 1.9 seconds at the
    // earliest.
    const QDeadlineTimer tooEarly(1800); // Qt's timers may end a twentieth early
    EXPECT_TRUE(comes([&] { return QFile::exists(backup); }));
    EXPECT_TRUE(tooEarly.hasExpired());
    EXPECT_EQ(readFile(backup), R"({"a":2})");
}

TEST_F(PrefsTest, SaysWhenAChangeCannotBeWritten)
{
    // The folder does not exist, so writing fails. The future reports that, while the new value
    // stays readable in memory.
    Prefs prefs(folder.filePath("missing"));
    EXPECT_THROW(prefs.set("a", 1).waitForFinished(), Failure);
    EXPECT_EQ(prefs.value("a"), Json(1));
}

TEST(Child, DISABLED_KeepsSavingPreferences)
{
    Prefs prefs(childFolder());
    // A large value makes each save take longer, so that a kill is more likely to fall into one.
    prefs.set("much", QString(300'000, 'x'));
    // Counting goes on from the stored number, so that the numbers keep rising over all rounds on
    // the same folder.
    for (int i = prefs.value("count").as<qint64>() ? int(*prefs.value("count").as<qint64>()) : 0;; ++i) {
        // The number is told after its save has finished, so a number the parent has heard must be
        // on the disk.
        prefs.set("count", i).waitForFinished();
        tell(QString::number(i));
    }
}

TEST_F(PrefsTest, AKilledProgramLosesNothingThatWasSaved)
{
    for (int round = 0; round < 10; ++round) {
        const int told = ChildProcess("Child.DISABLED_KeepsSavingPreferences", folder.path()).killAfter(round * 7).toInt();
        QFile::remove(backup); // the file itself must be whole
        const Prefs prefs(folder.path());
        ASSERT_TRUE(prefs.value("count").as<qint64>());
        // The file may be ahead of what was told: a child killed between saving 42 and telling it
        // leaves 42 in the file and 41 as its last word. A smaller number would be a lost save.
        EXPECT_GE(*prefs.value("count").as<qint64>(), told);
        EXPECT_EQ(prefs.value("much").as<QString>()->size(), 300'000);
    }
}

static const QString user = "0123456789abcdef01234567";

TEST_F(PrefsTest, AUserTakesOverWhatWasSharedOnce)
{
    Prefs prefs(folder.path());
    const QStringList taken{"app_theme_mode",
                            "quick_access_items",
                            "selectedFormat",
                            "lbl_copies",
                            "last_item_unit_id",
                            "itemsFiltersForPOSPage.hideServices",
                            "itemsUIPreferencesForPOSPage.viewType"};
    // These stay shared: settings of the whole program, the text used without a user, a name that
    // is not known and a key that belongs to another user.
    const QStringList left{"locale", "textDirection", "userPrefs", "max_number", "u.other.lbl_copies"};
    for (const QString &key : taken + left)
        prefs.set(key, "old");
    // A value the user already has must win over the shared one.
    prefs.set("u." + user + ".lbl_copies", "own");

    // Asking for the prefix is what copies the shared values, so this call has to come before the
    // checks.
    const QString prefix = prefs.userPrefix(user);
    EXPECT_EQ(prefix, "u." + user + ".");
    for (const QString &key : taken)
        EXPECT_EQ(prefs.value(prefix + key), key == "lbl_copies" ? "own" : "old") << key.toStdString();
    for (const QString &key : left)
        EXPECT_FALSE(prefs.containsKey(prefix + key)) << key.toStdString();
    // The value was copied, not moved, so the next user can still take it over.
    EXPECT_EQ(prefs.value("app_theme_mode"), "old");

    // A second takeover would bring "old" back for a key the user has removed.
    prefs.remove(prefix + "selectedFormat");
    prefs.userPrefix(user);
    EXPECT_FALSE(prefs.containsKey(prefix + "selectedFormat")) << "only once";
}

TEST(UserPrefsState, HasOneStoredForm)
{
    UserPrefsState state;
    // Just the places that are put into these maps appear in the text, one in each here.
    state.itemsFilters[itemsFiltersKey(ItemPlace::PointOfSale)] = {};
    state.itemsUIPreferences[itemsUIPreferencesKey(ItemPlace::DocumentEditor)] = defaultItemsUIPreferences(ItemPlace::DocumentEditor);
    // The text fixes the key names, their order and the way numbers are written, such as 40.0.
    // Texts already stored use these names, so renaming a key here would lose its value for
    // existing users.
    const QByteArray text =
        R"({"themeMode":"system","textDirection":null,"locale":null,"quickAccessItems":[],)"
        R"("itemFormDefaults":{"unitId":null,"printStationIds":[],"isActive":true,"isSalable":true,"editOnSelection":false,"canChangeName":false,)"
        R"("canChangeCost":false,"isPriceIncludeTaxes":true,"isQuantityDividable":true,"isPriceFixed":true,"isService":false},)"
        R"("itemLabelSettings":{"copies":1,"withCompany":true,"withName":true,"withPrice":true,"withBarcode":true,"withExpDate":true,)"
        R"("barcodeTypeIndex":null,"paperWidth":40.0,"paperHeight":25.0,"padLeft":2.0,"padTop":0.0,"padRight":2.0,"padBottom":0.0},"reportFormat":null,)"
        R"("itemsFilters":{"itemsFiltersForPOSPage":{"activityStatus":"active","deletedStatus":"undeleted","enableSmartSearch":false,"searchInNames":true,)"
        R"("searchInCodes":true,"searchInNotes":false,"searchInTags":false,"searchInDescription":false,"hideServices":false}},)"
        R"("itemsUIPreferences":{"itemsUIPreferencesForAddEditDocument":{"showIcons":true,"showImages":true,"showGroupIcons":true,"showGroupImages":true,)"
        R"("showCostPrice":true,"showSalePrice":true,"showTotalCost":false,"showTotalSale":false,"showQuantities":true,"showUnits":true,"viewType":"grid"}}})";
    EXPECT_EQ(toJson(state).toText(), text);
    EXPECT_EQ(fromJson<UserPrefsState>(Json::parse(text)), state);
    EXPECT_EQ(fromJson<UserPrefsState>(Json::parse("{}")), UserPrefsState());
}

TEST(UserPrefsState, OneUnreadableValueLeavesTheOthers)
{
    // A value that does not fit falls back to its default alone. "ar_LY_x" is cut to "ar_LY", 58
    // is accepted without a fraction, and a filter that is 3 instead of an object gets no entry at
    // all.
    const auto state =
        fromJson<UserPrefsState>(Json::parse(R"({"themeMode":"blue","textDirection":"rtl","locale":"ar_LY_x","quickAccessItems":5,
        "itemFormDefaults":{"unitId":7,"isService":true},"itemLabelSettings":{"copies":"many","barcodeTypeIndex":"x","paperWidth":58},
        "itemsFilters":{"itemsFiltersForPOSPage":3,"itemsFiltersForItemsPage":{"activityStatus":"?","hideServices":true}},
        "itemsUIPreferences":{"itemsUIPreferencesForPOSPage":{"viewType":"cube","showIcons":false}}})"));
    UserPrefsState expected;
    expected.textDirection = Qt::RightToLeft;
    expected.locale = "ar_LY";
    expected.itemFormDefaults.isService = true;
    expected.itemLabelSettings.paperWidth = 58;
    expected.itemsFilters["itemsFiltersForItemsPage"].hideServices = true;
    expected.itemsUIPreferences["itemsUIPreferencesForPOSPage"].showIcons = false;
    EXPECT_EQ(toJson(state).toText(), toJson(expected).toText());

    // The language is required and the country is not, so "ar_" loses its underscore and "_LY"
    // gives nothing.
    for (const auto &[text, locale] : {std::pair("ar", "ar"), {"ar_", "ar"}, {"_LY", ""}, {"", ""}})
        EXPECT_EQ(parseLocaleText(text), locale);
    // An unknown name is not dropped but becomes Items, so the list keeps its length and order.
    EXPECT_EQ(sectionsOfNames({"reports", "nothing", "countries"}), QList({AppSection::Reports, AppSection::Items, AppSection::Countries}));
}

TEST_F(PrefsTest, EachUserHasPreferencesOfTheirOwn)
{
    Prefs prefs(folder.path());
    UserPrefs own(prefs);
    QSignalSpy changed(&own, &UserPrefs::changed);
    const auto chooseFormat = [&](const QString &format) {
        own.updateUserPrefs([&](UserPrefsState &state) { state.reportFormat = format; });
    };

    own.loadUserPrefs(user);
    chooseFormat("A4");
    chooseFormat("A4");
    // Neither loading a user nor choosing the same format again counts as a change.
    EXPECT_EQ(changed.count(), 1);
    own.loadUserPrefs("another");
    EXPECT_EQ(own.state(), UserPrefsState());
    // After the reset no user is loaded, so "A5" goes to the shared key "userPrefs" and must not
    // reach the user who chose "A4".
    own.resetUserPrefs();
    chooseFormat("A5");
    EXPECT_TRUE(prefs.containsKey("userPrefs"));
    own.resetUserPrefs();
    own.loadUserPrefs(user);
    EXPECT_EQ(own.state().reportFormat, "A4");
}

TEST_F(PrefsTest, OlderKeysCountWhenTheTextIsMissingOrDamaged)
{
    Prefs prefs(folder.path());
    // A null value counts as absent, so withName keeps its default. The searchInTags of the items
    // page is not taken over either, and the expected state has no entry for that page.
    for (const auto &[key, value] : {std::pair<const char *, Json>("app_theme_mode", "dark"),
                                     {"quick_access_items", Json::Array{"reports"}},
                                     {"selectedFormat", "A5"},
                                     {"lbl_copies", 3},
                                     {"lbl_paper_w", 58.0},
                                     {"last_item_unit_id", "kg"},
                                     {"last_item_is_active", false},
                                     {"lbl_with_name", Json()},
                                     {"itemsFiltersForPOSPage.activityStatus", "inactive"},
                                     {"itemsFiltersForPOSPage.searchInTags", true},
                                     {"itemsFiltersForItemsPage.searchInTags", true},
                                     {"itemsUIPreferencesForPricesPage.viewType", "list"}})
        prefs.set(key, value);
    UserPrefsState expected;
    expected.themeMode = ThemeMode::Dark;
    expected.quickAccessItems = QStringList{"reports"};
    expected.reportFormat = "A5";
    expected.itemLabelSettings.copies = 3;
    expected.itemLabelSettings.paperWidth = 58;
    expected.itemFormDefaults.unitId = "kg";
    expected.itemFormDefaults.isActive = false;
    ItemFilter &filter = expected.itemsFilters["itemsFiltersForPOSPage"];
    filter.activityStatus = ActivityStatus::Inactive;
    filter.searchInTags = true;
    expected.itemsUIPreferences["itemsUIPreferencesForPricesPage"].viewType = ViewType::List;

    const QString key = "u." + user + ".userPrefs";
    UserPrefs own(prefs);
    // Four unusable texts: none, an empty one, cut JSON, and valid JSON that is no object. Loading
    // replaces each with a full text, so the older keys have to outlast a load for the next round
    // to find them.
    for (const Json &text : {Json(), Json(""), Json("{"), Json("5")}) {
        prefs.set(key, text);
        own.loadUserPrefs(user);
        EXPECT_EQ(toJson(own.state()).toText(), toJson(expected).toText()) << text.toText().toStdString();
        EXPECT_EQ(prefs.value(key), QString::fromUtf8(toJson(expected).toText())) << "from now on it is one text";
    }
}
