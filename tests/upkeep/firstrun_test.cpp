/*
 * Follows a new shop from its seeded rows to a stored settings row. Seeding fills a database with
 * default records, the first-run setup moves them with the owner and the settings into a file, and
 * saveSettings and readSettings then keep one row consistent. The tests look at the tables
 * directly and also at what happens with repeated calls, failures and damaged values.
 */
#include "base/translator.h"
#include "data/settingsrepository.h"
#include "data/usersrepository.h"
#include "records/cash.h"
#include "records/namedrecords.h"
#include "testing/printing.h"
#include "upkeep/firstrun.h"
#include <QFile>
#include <QTemporaryDir>
#include <gtest/gtest.h>

static QByteArray countsOf(DatabaseService &db)
{
    QByteArray counts;
    // The order of this list is the order of the numbers in the expected strings; the last one
    // counts the units.
    for (const char *table : {"Inventories", "FundAccounts", "PaymentMethods", "SupportedFundAccounts", "Languages", "Countries", "Prices",
                              "Roles", "Permissions", "Units"}) {
        Statement row = db.selectWithArguments(QByteArray("SELECT COUNT(*) FROM ") + table);
        row.next();
        counts += QByteArray::number(row.integer(0)) + ' ';
    }
    return counts.trimmed();
}

TEST(FirstRun, SeedsWhatIsMissing)
{
    DatabaseService db{QString()};
    insertRecord(db, Unit{{}, "my own"});
    seedDefaultRows(db);
    // The last number is 1 because a table that already has a row is left alone; untouched, Units
    // would get 18. The second seeding must change nothing.
    EXPECT_EQ(countsOf(db), "1 3 6 6 8 4 1 3 336 1");
    seedDefaultRows(db);
    EXPECT_EQ(countsOf(db), "1 3 6 6 8 4 1 3 336 1");

    const PaymentMethod cash = readRecords<PaymentMethod>(db, "WHERE position = 1").first();
    EXPECT_EQ(cash.title, "Cash");
    EXPECT_EQ(cash.supportedFundAccounts.size(), 2);
    const Country kingdom = readRecords<Country>(db, "WHERE flag = 'GB'").first();
    EXPECT_EQ(kingdom.language.countryCode, CountryCode::Uk);
}

TEST(FirstRun, NamesItsRolesInTheLanguageChosenLater)
{
    DatabaseService db{QString()};
    Translator::instance().setLocale("ar");
    seedDefaultRows(db);
    // The translator is shared by the whole process, so this also leaves later tests with English.
    Translator::instance().setLocale("en");
    nameDefaultRoles(db);
    const QList<Role> roles = readRecords<Role>(db, "ORDER BY rowid");
    EXPECT_EQ(roles.first().name, "Admin");
    // allBut without arguments excludes nothing; renaming must not cost the role its permissions.
    EXPECT_EQ(roles.first().permissions, Permissions::allBut());
}

TEST(FirstRun, MovesTheShopToItsFileOrCanBeTriedAgain)
{
    const QTemporaryDir folder;
    const QString path = folder.filePath("pos.db");
    DatabaseWorker worker;
    Settings settings = initializeDataWorker(worker, folder.path()).result();
    settings.posName = "البقالة";

    User owner{{}, "Admin", {}, "admin"};
    owner.role = Repository<Role>(worker).all().result().first();
    // The target folder doesn't exist, so the setup fails. The worker must keep its seeded data
    // for the second attempt.
    EXPECT_THROW(completeFirstRunSetup(worker, owner, "old", settings, folder.filePath("missing/pos.db")).waitForFinished(), Failure);
    EXPECT_FALSE(QFile::exists(path));
    owner.username = "ali";
    owner.isActive = false;
    completeFirstRunSetup(worker, owner, "new", settings, path).waitForFinished();
    // The worker lets go of the file before the test opens it by itself.
    worker.closePosDatabase().waitForFinished();

    DatabaseService db(path, folder.path());
    EXPECT_EQ(countsOf(db), "1 3 6 6 8 4 1 3 336 18");
    // The owner can sign in although isActive was false, and only with the second attempt's name
    // and password.
    EXPECT_TRUE(std::holds_alternative<User>(checkSignIn(db, "ali", "new")));
    const QList<User> users = readRecords<User>(db);
    // A second user would be the "admin" of the failed attempt.
    ASSERT_EQ(users.size(), 1);
    EXPECT_EQ(users.first().level, 100);
    const std::optional<Settings> stored = readSettings(db);
    ASSERT_TRUE(stored);
    EXPECT_EQ(stored->posName, "البقالة");
    EXPECT_EQ(stored->defaultLanguageId, readRecords<Language>(db).first().id);
}

TEST(Settings, KeepWhatStandsBesideTheirRow)
{
    DatabaseService db{QString()};
    seedDefaultRows(db);
    EXPECT_FALSE(readSettings(db));
    Settings settings;
    settings.posName = "A";
    settings.defaultLanguageId = readRecords<Language>(db).first().id;
    settings.currentPOS = "POS-1";
    settings = saveSettings(db, settings);
    EXPECT_TRUE(settings.createdAt.isValid());

    Settings changed = settings;
    // Without an id the save must still find the existing row and update it instead of adding
    // another.
    changed.id.clear();
    changed.posName = "B";
    // No price has this id, so the reference is stored as empty.
    changed.defaultPrice = "damaged";
    const Settings saved = saveSettings(db, changed);
    EXPECT_EQ(saved.id, settings.id);
    EXPECT_EQ(saved.currentPOS, "POS-1");
    EXPECT_EQ(saved.defaultPrice, "");

    db.executeBatch("UPDATE Settings SET appScale = 17");
    EXPECT_EQ(readSettings(db)->appScale, 1.5) << "nobody could use the window to mend it";
    // Put back so that the row equals the saved settings again; otherwise the next save would have
    // something to write.
    db.executeBatch("UPDATE Settings SET appScale = 1.0");

    // SQLite counts all rows changed on this connection, so an equal count proves that no row was
    // written.
    const int before = sqlite3_total_changes(db.connection());
    EXPECT_EQ(saveSettings(db, saved), saved);
    EXPECT_EQ(sqlite3_total_changes(db.connection()), before) << "nothing changed, so nothing is written";

    PrintStation kitchen;
    kitchen.name = "Kitchen";
    kitchen = insertRecord(db, kitchen);
    changed.defaultPrintStation = kitchen.id;
    saveSettings(db, changed);
    EXPECT_THROW(removeRecord(db, kitchen), Failure) << "the settings name it";

    db.executeBatch("UPDATE Settings SET defaultLanguageId = 'damaged'");
    // An empty table gave no value above, whereas a row with a broken language has to throw.
    EXPECT_THROW(readSettings(db), Failure) << "an unreadable row must not look like a new installation";
}

TEST(Settings, ReadChoicesByNameOrPlace)
{
    struct Case
    {
        Json json;
        MainPage page;
    };
    // Names must match exactly and numbers must be in range; "Dashboard" and -1 both fall back to
    // PosPage.
    for (const auto &[json, page] : {Case{"dashboard", MainPage::Dashboard},
                                     {"Dashboard", MainPage::PosPage},
                                     {2, MainPage::Documents},
                                     {7, MainPage::Clients},
                                     {-1, MainPage::PosPage}}) {
        // Starts with something other than PosPage, so the fallback has to be written and can't be
        // a value left untouched.
        MainPage read = MainPage::Clients;
        valueFromJson("mainPage", json, read);
        EXPECT_EQ(read, page) << json.toText().toStdString();
    }
}
