/*
 * Fills a new database with the rows a shop begins with, and later turns that database into the
 * shop's file. `initializeDataWorker` opens and seeds it and derives the first settings from the
 * seeded rows; `completeFirstRunSetup` then adds the user and the final settings and moves
 * everything to disk. `nameDefaultRoles` belongs between seeding and any change to the roles,
 * since it finds them by their position. Several defaults look up rows that were seeded just
 * before them, so the order of seeding matters.
 */
#include "upkeep/firstrun.h"
#include "data/settingsrepository.h"
#include "data/usersrepository.h"
#include "records/cash.h"
#include "records/namedrecords.h"
#include "records/paymenticons.h"
#include <QCoreApplication>

namespace {

// One row of any kind is enough to leave the table alone. That makes a repeat harmless, but it
// also means that a partly filled table isn't completed.
template <class Record> void seed(DatabaseService &db, const QList<Record> &rows)
{
    if (db.selectWithArguments(QByteArray("SELECT 1 FROM ") + Record::table).next())
        return;
    for (const Record &row : rows)
        insertRecord(db, row);
}

// Fits records that can be built from an empty first member and a name. The names are read as
// UTF-8, which "km²" needs.
template <class Record> QList<Record> named(std::initializer_list<const char *> names)
{
    QList<Record> records;
    for (const char *name : names)
        records.append(Record{{}, QString::fromUtf8(name)});
    return records;
}

QList<PaymentMethod> defaultPaymentMethods(DatabaseService &db)
{
    // Finds an account by the exact title that `seedDefaultRows` gives it, so a title changed
    // there has to be changed here too. Of several with the same title the oldest row counts.
    const auto account = [&](const char *title) {
        const QList<FundAccount> found =
            readRecords<FundAccount>(db, "WHERE title IS ? ORDER BY rowid LIMIT 1", QString::fromLatin1(title));
        if (found.isEmpty())
            throw Failure(QStringLiteral("FundAccount not found"));
        return found.first();
    };
    const FundAccount drawer = account("Cash Drawer"), safe = account("Main Safe"), bank = account("Bank Account");

    struct Default
    {
        const char *title;
        std::optional<int> icon;
        bool openDrawer, clientRequired, showInMainWindow;
        QList<FundAccount> accounts;
    };
    QList<PaymentMethod> methods;
    for (const Default &method : {
             Default{"Cash", MoneyIcon, true, false, true, {drawer, safe}},
             Default{"Credit Card", CardIcon, false, false, true, {bank}},
             Default{"Debit Card", CardIcon, false, false, false, {bank}},
             Default{"Check", ReceiptIcon, false, true, false, {bank}},
             Default{"Bank Transfer", BankIcon, false, true, false, {bank}},
             Default{"Gift Card", GiftCardIcon, false, false, false, {}},
         }) {
        PaymentMethod row;
        row.title = QString::fromLatin1(method.title);
        row.shortcut = QStringLiteral("");
        // Counted before the row is appended, so "Cash" gets 1 and "Gift Card" gets 6.
        row.position = int(methods.size()) + 1;
        row.icon = method.icon;
        row.openDrawer = method.openDrawer;
        row.clientRequired = method.clientRequired;
        row.showInMainWindow = method.showInMainWindow;
        row.supportedFundAccounts = method.accounts;
        methods.append(row);
    }
    return methods;
}

QList<Language> defaultLanguages()
{
    // Stores translation keys, not names: "arabic" becomes "languages.arabic" and
    // "nativeLanguages.arabic". A language given without a country keeps that member empty, and
    // `defaultCountries` relies on the difference.
    const auto language = [](const char *name, LanguageCode code, std::optional<CountryCode> country = {}) {
        return Language{{},
                        QStringLiteral("languages.%1").arg(QLatin1String(name)),
                        QStringLiteral("nativeLanguages.%1").arg(QLatin1String(name)),
                        code,
                        country};
    };
    return {
        language("arabic", LanguageCode::Ar),
        language("english", LanguageCode::En),
        language("french", LanguageCode::Fr),
        language("hausa", LanguageCode::Zu), // stored databases pair the two
        language("arabic-libya", LanguageCode::Ar, CountryCode::Ly),
        language("arabic-saudi-arabia", LanguageCode::Ar, CountryCode::Sa),
        language("english-united-states-of-america", LanguageCode::En, CountryCode::Us),
        language("english-united-kingdom", LanguageCode::En, CountryCode::Uk),
    };
}

QList<Country> defaultCountries(DatabaseService &db)
{
    const QList<Language> languages = readRecords<Language>(db, "ORDER BY rowid");
    const auto country = [&](const char *name, const char *flag, LanguageCode language, CountryCode code) {
        // Both codes have to match. Libya therefore takes "arabic-libya" and not the plain
        // "arabic", which comes earlier in the table but has no country.
        const auto spoken = std::find_if(languages.begin(), languages.end(), [&](const Language &candidate) {
            return candidate.languageCode == language && candidate.countryCode == code;
        });
        if (spoken == languages.end())
            throw Failure(QStringLiteral("language not found"));
        return Country{{}, QStringLiteral("countries.%1").arg(QLatin1String(name)), *spoken, QString::fromLatin1(flag), {}};
    };
    // Without any language the first lookup below would throw, so there are no countries either.
    if (languages.isEmpty())
        return {};
    return {
        country("libya", "LY", LanguageCode::Ar, CountryCode::Ly),
        country("saudi-arabia", "SA", LanguageCode::Ar, CountryCode::Sa),
        country("united-kingdom", "GB", LanguageCode::En, CountryCode::Uk),
        country("united-states-of-america", "US", LanguageCode::En, CountryCode::Us),
    };
}

QList<Role> defaultRoles()
{
    // `nameDefaultRoles` pairs this list with the stored roles by index, so a changed order would
    // give roles each other's names. The texts are translated at the time of the call, which is
    // why a second call can yield other names.
    return {{{}, qtTrId("Admin"), Permissions::allBut()}, {{}, qtTrId("manager"), managerPermissionSet()}, {{}, qtTrId("sales"), {}}};
}

/// Settings in which each default is the first row of its kind.
Settings firstSettings(DatabaseService &db)
{
    // The oldest row of the table, or an empty id when it has none. After seeding, these are "Cash
    // Drawer", "main", "arabic", "Cash" and "sale price", so the order of the seeded lists also
    // decides the defaults.
    const auto first = [&](const char *table) {
        Statement row = db.selectWithArguments(QByteArray("SELECT id FROM ") + table + " ORDER BY rowid LIMIT 1");
        return row.next() ? row.text(0) : QString();
    };
    Settings settings;
    settings.defaultFundAccount = first(FundAccount::table);
    settings.defaultInventory = first(Inventory::table);
    settings.defaultLanguageId = first(Language::table);
    settings.defaultPaymentMethod = first(PaymentMethod::table);
    settings.defaultPrice = first(Price::table);
    settings.cashDrawerCommand = QStringLiteral("27,112,0,148,49"); // what most drawers open by
    settings.version = QCoreApplication::applicationVersion();
    return settings;
}

} // namespace

void seedDefaultRows(DatabaseService &db)
{
    // Payment methods read the stored fund accounts, and countries read the stored languages, so
    // each has to follow what it refers to. The lists are built before `seed` looks at the table,
    // so these lookups also run on a repeat.
    db.inTransaction([&] {
        seed(db, named<Inventory>({"main"}));
        seed(db, named<FundAccount>({"Cash Drawer", "Main Safe", "Bank Account"}));
        seed(db, defaultPaymentMethods(db));
        seed(db, defaultLanguages());
        seed(db, defaultCountries(db));
        seed(db, named<Price>({"sale price"}));
        seed(db, defaultRoles());
        seed(db, named<Unit>({"Kg", "g", "gal", "L", "mL", "km", "m", "cm", "mm", "km²", "m²", "carton", "container", "cup", "piece",
                              "packet", "box", "bag"}));
    });
}

void nameDefaultRoles(DatabaseService &db)
{
    // Expects the seeded roles to be the first rows, in the order of `defaultRoles`. Only the name
    // is replaced; id and permissions stay as they are stored.
    const QList<Role> stored = readRecords<Role>(db, "ORDER BY rowid"), named = defaultRoles();
    for (int i = 0; i < named.size(); ++i) {
        Role role = stored.at(i);
        role.name = named[i].name;
        updateRecord(db, role);
    }
}

QFuture<Settings> initializeDataWorker(DatabaseWorker &worker, const QString &dataFolder)
{
    // The empty id stands for the database in memory. It has to be opened before the task below
    // can seed it.
    worker.openPosDatabase({}, dataFolder);
    return worker.runOnDatabaseWorker([](DatabaseService &db) {
        seedDefaultRows(db);
        return firstSettings(db);
    });
}

QFuture<void> completeFirstRunSetup(DatabaseWorker &worker, const User &firstUser, const QString &password, const Settings &settings,
                                    const QString &databasePath)
{
    // Captures copies, because the task runs on the worker when the caller's user, password and
    // settings may be gone.
    return worker.sendWorkerTask([=](DatabaseService *db) {
        if (!db)
            throw Failure(QStringLiteral("Not initialized yet"));
        // The id is assigned only after the transaction has succeeded, so a failed one leaves no
        // id of a user that was never stored. If only the move below fails, the id stays, and the
        // next try updates that user instead of adding a second one.
        db->signedInUserId = db->inTransaction([&] {
            // Whoever an earlier try has stored, and nobody else, may be changed here.
            User user = firstUser;
            user.id = db->signedInUserId;
            user.isActive = true; // else nobody could ever sign in
            if (user.id.isEmpty()) {
                user = addUser(*db, user, password);
            } else {
                // `updateRecord` writes the user as given here, so the level that is already
                // stored has to be carried over from the row first.
                user.level = readById<User>(*db, user.id).value().level;
                updateRecord(*db, user);
                // The password is stored by a call of its own, so that a retry can change it as
                // well.
                updateUserPassword(*db, user.id, password);
            }
            saveSettings(*db, settings);
            return user.id;
        });
        // Comes after the transaction, so the file receives the user and the settings together. If
        // the database already lies at that path, there is nothing left to move.
        if (db->path() != databasePath)
            db->moveToFile(databasePath);
    });
}
