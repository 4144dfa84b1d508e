#include "data/migrations.h"
#include "data/carriedsums.h"
#include "data/databaseservice.h"
#include "data/longchange.h"
#include "data/oldtotals.h"
#include "data/schema.h"
#include "records/documenttype.h"
#include <QFileInfo>
#include <QtDebug>

// What older versions of the program have written is brought up to date here, one function for each version. They are
// history: their tables and lists stay as they were that day, whatever schema.cpp and the records say now. A change looks
// first whether it is already there, since databases come with every mixture. Tables, and columns that have a default or
// may be empty, need no migration: every opening adds those that are missing.

static bool hasTable(DatabaseService &db, const QString &table)
{
    return db.selectWithArguments("SELECT 1 FROM sqlite_schema WHERE type = 'table' AND name = ? COLLATE NOCASE", table).next();
}

static bool hasColumn(DatabaseService &db, const QString &table, const QString &column)
{
    return db.selectWithArguments("SELECT 1 FROM pragma_table_info(?) WHERE name = ? COLLATE NOCASE", table, column).next();
}

/// Makes a table anew from rows that have its columns in order. The dependent rows of other tables stay, because foreign
/// keys are not enforced. By default an empty value takes the column's default where the column must have one.
static void rebuildTable(DatabaseService &db, const QByteArray &table, const QByteArray &columns, const QByteArray &rows,
                         const QByteArray &onConflict = "REPLACE")
{
    db.execute("CREATE TABLE Rebuilt (" + columns + ")");
    db.execute("INSERT OR " + onConflict + " INTO Rebuilt " + rows);
    db.execute("DROP TABLE " + table);
    db.execute("ALTER TABLE Rebuilt RENAME TO " + table);
}

static QStringList toList(const char *rights) { return QString::fromLatin1(rights).simplified().split(u' '); }

/// Gives roles the rights for which they have no row yet. Roles have their names from the language of the first run: choose them by a
/// right that they have.
static void addRights(DatabaseService &db, const char *rights, bool granted, const QByteArray &roles = "deletedAt IS NULL")
{
    db.execute(R"(
        INSERT INTO Permissions (id, "key", "value", roleId)
        SELECT lower(hex(randomblob(12))), added.value, ?, Roles.id FROM Roles JOIN json_each(?) AS added
        WHERE NOT EXISTS (SELECT 1 FROM Permissions WHERE roleId = Roles.id AND "key" = added.value) AND )" +
                   roles,
               granted, toList(rights));
}

/// The settings named their language by its code, and carried the program's version.
static void linkSettingsToLanguage(DatabaseService &db)
{
    if (hasColumn(db, "Settings", "version"))
        rebuildTable(db, "Settings", R"(
            id TEXT NOT NULL PRIMARY KEY,
            posName TEXT NOT NULL,
            defaultFont TEXT NOT NULL,
            currencyName TEXT,
            currencyCode TEXT,
            currencySymbol TEXT,
            defaultLanguageId TEXT NOT NULL REFERENCES Languages(id) ON DELETE CASCADE,
            defaultPrice TEXT REFERENCES Prices(id) ON DELETE CASCADE,
            defaultInventory TEXT REFERENCES Inventories(id) ON DELETE CASCADE,
            defaultPrintStation TEXT REFERENCES PrintStations(id) ON DELETE CASCADE,
            defaultPrinter TEXT,
            defaultFundAccount TEXT REFERENCES FundAccounts(id) ON DELETE CASCADE,
            defaultPaymentMethod TEXT REFERENCES PaymentMethods(id) ON DELETE CASCADE,
            enableKitchenConfirm INTEGER (1) NOT NULL DEFAULT 1,
            printBillDirectly INTEGER (1) NOT NULL DEFAULT 1,
            showSuccessMessage INTEGER (1) NOT NULL DEFAULT 1,
            enableDrawerButton INTEGER (1) NOT NULL DEFAULT 1,
            showItemsQuantities INTEGER (1) NOT NULL DEFAULT 1,
            askForNegativeQuantitySales INTEGER (1) NOT NULL DEFAULT 1,
            cashDrawerCommand TEXT,
            createdAt DATETIME NOT NULL DEFAULT(STRFTIME('%Y-%m-%dT%H:%M:%f', 'now', 'localtime')),
            debtAllowed INTEGER (1) NOT NULL DEFAULT 1)",
                     R"(
            SELECT id, posName, defaultFont, currencyName, currencyCode, currencySymbol, defaultLanguageId, defaultPrice,
                   defaultInventory, defaultPrintStation, defaultPrinter, defaultFundAccount, defaultPaymentMethod,
                   enableKitchenConfirm, printBillDirectly, showSuccessMessage, enableDrawerButton, showItemsQuantities,
                   askForNegativeQuantitySales, cashDrawerCommand, createdAt, debtAllowed FROM Settings)");
    db.execute(R"(
        UPDATE Settings SET defaultLanguageId =
            coalesce((SELECT id FROM Languages WHERE languageCode = defaultLanguageId LIMIT 1), defaultLanguageId))");
}

static constexpr char permissionColumns[] = R"(
    id TEXT NOT NULL PRIMARY KEY,
    "key" TEXT NOT NULL,
    "value" INTEGER NOT NULL DEFAULT 0,
    roleId TEXT NOT NULL REFERENCES Roles(id) ON DELETE CASCADE,
    deletedAt DATETIME,
    UNIQUE (key, roleId) ON CONFLICT REPLACE)";

/// Some documents share their number with an earlier one of their type, and only one may have it from now on.
static void renumberRepeatedDocuments(DatabaseService &db)
{
    struct Repeated
    {
        QString id, type;
        qint64 number;
        QString date;
    };
    std::vector<Repeated> documents;
    for (Statement row = db.selectWithArguments(R"(
            SELECT id, type, number, date FROM
                (SELECT *, row_number() OVER (PARTITION BY type, number ORDER BY date, rowid) AS place FROM Documents WHERE number IS NOT NULL)
            WHERE place > 1 ORDER BY date, id)");
         row.next();)
        documents.push_back({row.text(0), row.text(1), row.integer(2), row.text(3)});
    if (documents.empty())
        return;

    std::vector notice{Failure::key(QStringLiteral("repeated numbers were changed"))};
    for (const auto &[id, type, number, date] : documents) {
        Statement highest = db.selectWithArguments("SELECT max(number) FROM Documents WHERE type = ?", type);
        highest.next();
        const qint64 next = highest.integer(0) + 1;
        db.execute("UPDATE Documents SET number = ? WHERE id = ?", next, id);
        notice.push_back(Failure::fixed(QStringLiteral("\n\u2068")));
        notice.push_back(Failure::key(documentTypeLabelKey(enumFromStoredText<DocumentType>(type))));
        notice.push_back(
            Failure::fixed(QStringLiteral("\u2069: \u2066%1 \u2192 %2\u2069 (\u2066%3\u2069)").arg(number).arg(next).arg(date.left(10))));
    }
    db.notices.push_back(notice);
}

static void toVersion1(DatabaseService &db)
{
    linkSettingsToLanguage(db);

    // A role had one row for each of six groups of rights, with four columns; now every right is a row.
    if (hasColumn(db, "Permissions", "canShow")) {
        rebuildTable(db, "Permissions", permissionColumns, R"(
            WITH Links(roleId, groupName, permissionId) AS (
                SELECT id, 'Users', users FROM Roles UNION ALL SELECT id, 'Items', items FROM Roles UNION ALL
                SELECT id, 'Documents', documents FROM Roles UNION ALL SELECT id, 'Costs', costs FROM Roles UNION ALL
                SELECT id, 'Clients', clients FROM Roles UNION ALL SELECT id, 'Inventories', inventories FROM Roles),
            Groups AS (SELECT * FROM Links LEFT JOIN Permissions ON Permissions.id = permissionId)
            SELECT lower(hex(randomblob(12))), 'canShow' || groupName, canShow, roleId, deletedAt FROM Groups UNION ALL
            SELECT lower(hex(randomblob(12))), 'canEdit' || groupName, canEdit, roleId, deletedAt FROM Groups UNION ALL
            SELECT lower(hex(randomblob(12))), 'canAdd' || groupName, canAdd, roleId, deletedAt FROM Groups UNION ALL
            SELECT lower(hex(randomblob(12))), 'canDelete' || groupName, canDelete, roleId, deletedAt FROM Groups)");
        rebuildTable(db, "Roles", "id TEXT NOT NULL PRIMARY KEY, name TEXT NOT NULL, deletedAt DATETIME",
                     "SELECT id, name, deletedAt FROM Roles");
    }

    // Allows the type GoodsTransfer. A repeated number would stop this, since the table's own rule deletes the older document.
    renumberRepeatedDocuments(db);
    rebuildTable(db, "Documents", R"(
        id TEXT NOT NULL PRIMARY KEY,
        number INTEGER,
        orderNumber INTEGER,
        externalNumber TEXT,
        title TEXT,
        date DATETIME NOT NULL,
        submittedAt DATETIME,
        type TEXT NOT NULL CHECK( type IN ( 'Sale', 'SaleReturn', 'Purchase', 'PurchaseReturn', 'MoneyTransfer', 'Inventory', 'Loss', 'GoodsTransfer', 'PaymentIn', 'PaymentOut' ) ),
        discount TEXT,
        client TEXT REFERENCES Clients(id) ON DELETE CASCADE,
        "by" TEXT REFERENCES Users(id) ON DELETE CASCADE,
        notes TEXT,
        inventoryDate DATETIME,
        inventory TEXT REFERENCES Inventories(id) ON DELETE CASCADE,
        toFundAccount TEXT REFERENCES FundAccounts(id) ON DELETE CASCADE,
        deletedAt DATETIME,
        UNIQUE(number, type) ON CONFLICT REPLACE)",
                 R"(
        SELECT id, number, orderNumber, externalNumber, title, date, submittedAt, type, discount, client, "by", notes,
               inventoryDate, inventory, toFundAccount, deletedAt FROM Documents)",
                 "ABORT");
}

static void toVersion2(DatabaseService &db)
{
    db.execute("DROP TABLE IF EXISTS ItemsCosts");

    if (!hasColumn(db, "Items", "costPrice"))
        rebuildTable(db, "Items", R"(
            id TEXT NOT NULL PRIMARY KEY,
            name TEXT NOT NULL,
            costPrice REAL NOT NULL DEFAULT 0,
            defaultSalePrice TEXT NOT NULL REFERENCES ItemPrices(id) ON DELETE CASCADE,
            description TEXT,
            unit TEXT REFERENCES Units(id),
            groupId TEXT REFERENCES ItemGroup(id),
            isActive INTEGER NOT NULL DEFAULT 1,
            isService INTEGER NOT NULL DEFAULT 0,
            isSalable INTEGER NOT NULL DEFAULT 1,
            isPriceFixed INTEGER NOT NULL DEFAULT 0,
            canChangeName INTEGER NOT NULL DEFAULT 0,
            editOnSelection INTEGER NOT NULL DEFAULT 0,
            isPriceIncludeTaxes INTEGER NOT NULL DEFAULT 0,
            isQuantityDividable INTEGER NOT NULL DEFAULT 1,
            color INTEGER,
            ageRestriction NUMERIC,
            deletedAt DATETIME)",
                     R"(
            SELECT id, name, defaultPurchasePrice, defaultSalePrice, description, unit, groupId, isActive, isService, isSalable,
                   isPriceFixed, canChangeName, editOnSelection, isPriceIncludeTaxes, isQuantityDividable, color,
                   ageRestriction, deletedAt FROM Items)");

    // Lines keep the name and cost of their item from now on. Those whose item is gone were never shown, and go too.
    if (!hasColumn(db, "DocumentItems", "costPrice"))
        rebuildTable(db, "DocumentItems", R"(
            id TEXT NOT NULL PRIMARY KEY,
            itemId TEXT NOT NULL REFERENCES Items(id) ON DELETE CASCADE,
            name TEXT NOT NULL,
            costPrice REAL NOT NULL,
            effectivePrice TEXT REFERENCES ItemPrices(id) ON DELETE CASCADE,
            discount TEXT,
            quantity REAL NOT NULL,
            inventory TEXT REFERENCES Inventories(id) ON DELETE CASCADE,
            documentId TEXT NOT NULL REFERENCES Documents(id) ON DELETE CASCADE,
            deletedAt DATETIME)",
                     R"(
            SELECT line.id, itemId, Items.name, Items.costPrice, effectivePrice, discount, quantity, inventory, documentId,
                   line.deletedAt FROM DocumentItems AS line JOIN Items ON Items.id = itemId)");
}

static void toVersion3(DatabaseService &db)
{
    // The size of print became a factor of the page's usual size.
    if (!hasColumn(db, "PrintStations", "fontFactor"))
        rebuildTable(db, "PrintStations", R"(
            id TEXT NOT NULL PRIMARY KEY,
            name TEXT NOT NULL,
            printer TEXT,
            fontFamily TEXT NOT NULL,
            pageSize TEXT NOT NULL,
            fontFactor REAL NOT NULL,
            direction TEXT NOT NULL,
            "left" REAL NOT NULL DEFAULT 0,
            "right" REAL NOT NULL DEFAULT 0,
            top REAL NOT NULL DEFAULT 0,
            bottom REAL NOT NULL DEFAULT 0,
            copies INTEGER NOT NULL DEFAULT 1,
            header TEXT,
            footer TEXT,
            deletedAt DATETIME)",
                     R"(
            SELECT id, name, printer, fontFamily, pageSize,
                   coalesce(fontSize / CASE pageSize WHEN 'role80' THEN 8.0 ELSE 12.0 END, 1), direction, "left", "right", top, bottom, copies, header, footer, deletedAt FROM PrintStations)");

    linkSettingsToLanguage(db);
}

static constexpr char rightsOfVersion4[] = R"(
    canShowGeneralSettings canShowQuickAccessSection canShowCompanyInfoSection canShowDBSettings canAddItems
    canShowItems canEditItems canDeleteItems canPrintBarcode canImportAndExport canShowQuantities canShowCostPrices
    canAddDocuments canShowDocuments canEditDocuments canDeleteDocuments canConfirmDocuments canDeletePermanently
    canAddFundAccounts canShowFundAccounts canEditFundAccounts canDeleteFundAccounts canShowFundBalance
    canShowFundHistory canShowReports canShowProfitsReports canShowQuantitiesReports canShowFinancialReports
    canShowDocumentsReports canShowExpensesReports canShowInventoryReports canAddShifts canShowShifts canEditShifts
    canDeleteShifts canShowShiftsDetails canAddClients canShowClients canEditClients canDeleteClients
    canShowClientsBalance canAddPricesList canShowPricesList canEditPricesList canDeletePricesList canAddUsers
    canShowUsers canEditUsers canDeleteUsers canAddRoles canShowRoles canEditRoles canDeleteRoles canAddExpenses
    canShowExpenses canEditExpenses canDeleteExpenses canShowExpensesValue canAddShortages canShowShortages
    canEditShortages canDeleteShortages canPreviewShortages canPrintShortages canAddLabelScales canShowLabelScales
    canEditLabelScales canDeleteLabelScales canAddSmartScales canShowSmartScales canEditSmartScales
    canDeleteSmartScales canAddPaymentMethods canShowPaymentMethods canEditPaymentMethods canDeletePaymentMethods
    canAddInventories canShowInventories canEditInventories canDeleteInventories canShowInventoryHistory
    canAddPrintStations canShowPrintStations canEditPrintStations canDeletePrintStations canAddUnits canShowUnits
    canEditUnits canDeleteUnits canAddCountries canShowCountries canEditCountries canDeleteCountries canAddCosts
    canShowCosts canEditCosts canDeleteCosts)";

static void toVersion4(DatabaseService &db)
{
    // The first version could leave roleId pointing to a table that no longer exists.
    rebuildTable(db, "Permissions", permissionColumns, R"(SELECT id, "key", "value", roleId, deletedAt FROM Permissions)");
    addRights(db, rightsOfVersion4, true);
}

static constexpr char rightsOfVersion5[] = R"(
    canAddAlerts canShowAlerts canEditAlerts canDeleteAlerts canShowNotifications canDeleteNotifications
    canEditItemCost canShowSalePrices canAddSalePrices canEditSalePrices canAddAutomatedReports
    canShowAutomatedReports canEditAutomatedReports canDeleteAutomatedReports canShowDashboard)";

static constexpr char refusedToManagers[] = R"(
    canShowPricesList canAddPricesList canEditPricesList canDeletePricesList canAddFundAccounts canEditFundAccounts
    canDeleteFundAccounts canShowRoles canAddRoles canEditRoles canDeleteRoles canShowPaymentMethods
    canAddPaymentMethods canEditPaymentMethods canDeletePaymentMethods canShowCountries canAddCountries
    canEditCountries canDeleteCountries)";

/// Those who can bring back every other right.
#define USERS_IN_CHARGE_SQL                                                                                                                \
    "SELECT id FROM Users WHERE isActive AND deletedAt IS NULL AND (SELECT count(*) FROM Permissions WHERE roleId = role AND \"value\""    \
    " AND \"key\" IN ('canEditUsers', 'canEditRoles')) = 2"

static void toVersion5(DatabaseService &db)
{
    if (hasTable(db, "PrinterItems")) {
        db.execute("INSERT INTO ItemPrinters (id, itemId, printerId) SELECT id, itemId, printerId FROM PrinterItems");
        db.execute("DROP TABLE PrinterItems");
    }
    db.execute("UPDATE PrintStations SET pageSize = 'roll80' WHERE pageSize = 'role80'");

    addRights(db, rightsOfVersion5, false);
    const QByteArray managers = "name = 'manager' AND deletedAt IS NULL";
    db.execute("INSERT INTO Roles (id, name) SELECT lower(hex(randomblob(12))), 'manager' WHERE NOT EXISTS "
               "(SELECT 1 FROM Roles WHERE " +
               managers + ")");
    addRights(db, rightsOfVersion4, true, managers);
    addRights(db, rightsOfVersion5, true, managers);
    db.execute(R"(
        UPDATE Permissions SET "value" = 0
        WHERE "key" IN (SELECT value FROM json_each(?)) AND roleId IN (SELECT id FROM Roles WHERE )" +
                   managers + ")",
               toList(refusedToManagers));

    if (!hasColumn(db, "Users", "level")) {
        db.execute("ALTER TABLE Users ADD COLUMN level INTEGER NOT NULL DEFAULT 1");
        db.execute("UPDATE Users SET level = 100 WHERE id = ifnull((" USERS_IN_CHARGE_SQL " ORDER BY id LIMIT 1),"
                   " (SELECT id FROM Users ORDER BY id LIMIT 1))");
    }

    // Pictures were stored with their whole path; what follows the data folder is enough. Addresses stay.
    for (const auto &[table, column] : {std::pair<QByteArray, QByteArray>{"Media", "uri"},
                                        {"ItemGroup", "image"},
                                        {"Users", "profileImageUri"},
                                        {"Clients", "profileImage"},
                                        {"Company", "logoUri"}})
        db.execute("UPDATE " + table + " SET " + column + " = replace(substr(" + column + ", instr(" + column +
                   ", 'Talvoro-POS') + 12), '\\', '/') WHERE instr(" + column + ", 'Talvoro-POS') AND " + column + " NOT LIKE 'http%'");
}

/// A draft had the moment in which it was made as that of its goods. One that its user has chosen is a whole minute.
static void forgetUnchosenMoments(DatabaseService &db)
{
    db.execute("UPDATE Documents SET inventoryDate = NULL WHERE submittedAt IS NULL AND inventoryDate NOT GLOB '*:00.000'");
}

/// Price lists were deleted while goods had their prices in them. Whoever has such goods can name the lists again, which numbers tell apart.
static void bringBackPriceLists(DatabaseService &db)
{
    static constexpr char name[] = QT_TRID_NOOP("deleted price list");
    db.execute(R"(
        INSERT INTO Prices (id, name) SELECT priceId, CASE WHEN row_number() OVER place = 1 THEN ? ELSE ? || row_number() OVER place END
        FROM ItemPrices WHERE deletedAt IS NULL AND priceId <> '' AND priceId NOT IN (SELECT id FROM Prices)
            AND itemId IN (SELECT id FROM Items WHERE deletedAt IS NULL)
        GROUP BY priceId WINDOW place AS (ORDER BY min(ItemPrices.rowid)))",
               QString::fromLatin1(name), qtTrId(name) + u' ');
}

/// Lines named the catalogue's price, and what is sold for another one today would change the bills of the past.
static void giveLinesTheirPrices(DatabaseService &db)
{
    db.execute(R"(
        INSERT OR IGNORE INTO ItemPrices (id, priceId, "value", minPrice, discount, editable, itemId)
        SELECT line.id, priceId, "value", minPrice, price.discount, editable, line.id
        FROM DocumentItems AS line JOIN ItemPrices AS price ON price.id = effectivePrice WHERE price.itemId <> line.id)");
    db.execute("UPDATE DocumentItems SET effectivePrice = id WHERE EXISTS "
               "(SELECT 1 FROM ItemPrices AS own WHERE own.id = DocumentItems.id AND own.itemId = DocumentItems.id)");
}

/// Documents that went in one step come back together by their time, but had theirs one after the other.
static void joinDeletions(DatabaseService &db)
{
    db.execute(R"(
        WITH gone AS (
            SELECT id, deletedAt, CASE WHEN julianday(deletedAt) - lag(julianday(deletedAt)) OVER (ORDER BY deletedAt) < 1 / 86400.0
                THEN NULL ELSE deletedAt END AS start
            FROM Documents WHERE deletedAt IS NOT NULL)
        UPDATE Documents SET deletedAt = step.start
        FROM (SELECT id, max(start) OVER (ORDER BY deletedAt) AS start FROM gone) AS step
        WHERE step.id = Documents.id AND step.start <> deletedAt)");
}

/// A ticket belonged to one station. Now it is for all that prepare its items, and knows which have it.
static void openKitchenTickets(DatabaseService &db)
{
    if (hasColumn(db, "KitchenTickets", "printStationId"))
        rebuildTable(db, "KitchenTickets", R"(
            id TEXT NOT NULL PRIMARY KEY,
            documentId TEXT NOT NULL,
            sale TEXT NOT NULL,
            takenBy TEXT NOT NULL DEFAULT '[]')",
                     R"(
            SELECT id, documentId, sale, (SELECT json_group_array(id) FROM PrintStations
                                          WHERE id <> printStationId AND printStationId IN (SELECT id FROM PrintStations))
            FROM KitchenTickets ORDER BY rowid)");
}

/// What was stored of an order was taken for what the kitchen knows, and wasn't told again.
static void rememberSentOrders(DatabaseService &db)
{
    db.execute(R"(
        INSERT INTO KitchenOrders (documentId, lines)
        SELECT documentId, json_group_array(json_object('itemId', itemId, 'name', name, 'quantity', quantity, 'billItemNotes', json(notes)))
        FROM (SELECT *, (SELECT json_group_array(json_object('value', value)) FROM BillItemKitchenNotes
                         JOIN KitchenNotes ON KitchenNotes.id = kitchenNoteId WHERE billItemId = DocumentItems.id) AS notes
              FROM DocumentItems)
        WHERE documentId IN (SELECT id FROM Documents WHERE type = 'Sale' AND submittedAt IS NULL AND deletedAt IS NULL)
              AND EXISTS (SELECT 1 FROM Settings WHERE enableKitchenConfirm)
        GROUP BY documentId)");
}

static void toVersion6(DatabaseService &db)
{
    forgetUnchosenMoments(db);
    bringBackPriceLists(db);
    giveLinesTheirPrices(db);
    if (!hasColumn(db, "DocumentItems", "rounding"))
        db.execute("ALTER TABLE DocumentItems ADD COLUMN rounding REAL NOT NULL DEFAULT 0");
    keepOldTotals(db);
    joinDeletions(db);
    openKitchenTickets(db);
    rememberSentOrders(db);
}

/// A bill that was paid at once was confirmed a moment after its payment, so that its client seemed to have paid before it. Where anything
/// else was confirmed between the two, or a shift ended, they stay apart.
static void joinBillsWithTheirPayments(DatabaseService &db)
{
    db.execute(R"(
        WITH moments AS (
            SELECT id, submittedAt AS time, 0 AS isEnd FROM Documents WHERE submittedAt IS NOT NULL
            UNION ALL SELECT '', endDate, 1 FROM Shifts),
        steps AS (SELECT id, time, lag(id) OVER earlier AS idBefore, lag(time) OVER earlier AS timeBefore FROM moments
                  WINDOW earlier AS (ORDER BY time, isEnd)),
        paid AS (SELECT voucherId, min(referenceId) AS billId FROM Payments JOIN PaymentsDetails ON paymentId = Payments.id
                 GROUP BY voucherId HAVING count(DISTINCT referenceId) = 1)
        UPDATE Documents SET submittedAt = time FROM steps JOIN paid ON voucherId = idBefore AND billId = steps.id
        WHERE Documents.id = voucherId AND time > timeBefore AND julianday(time) - julianday(timeBefore) < 10 / 86400.0)");
}

static void toVersion7(DatabaseService &db)
{
    joinBillsWithTheirPayments(db);
    // The fifth version gave the highest level to the first user, also where that was a cashier.
    db.execute("UPDATE Users SET level = 100 WHERE id = (" USERS_IN_CHARGE_SQL " ORDER BY level DESC, id LIMIT 1) AND NOT EXISTS"
               " (" USERS_IN_CHARGE_SQL " AND level = 100)");
}

static void toVersion8(DatabaseService &db)
{
    // There he kept it. The levels of all others are their owner's choice.
    db.execute("UPDATE Users SET level = 1 WHERE level = 100 AND id = (SELECT min(id) FROM Users) AND id NOT IN (" USERS_IN_CHARGE_SQL
               ") AND EXISTS (" USERS_IN_CHARGE_SQL " AND level = 100)");
}

static constexpr void (*migrations[])(DatabaseService &) = {toVersion1, toVersion2, toVersion3, toVersion4,
                                                            toVersion5, toVersion6, toVersion7, toVersion8};
static constexpr int newestVersion = std::size(migrations);

static int readVersion(DatabaseService &db)
{
    Statement row = db.selectWithArguments("PRAGMA user_version");
    row.next();
    return int(row.integer(0));
}

static QByteArray writeVersion(int version) { return "PRAGMA user_version = " + QByteArray::number(version); }

QString copyBeforeUpdate(const QString &databasePath)
{
    const QFileInfo file(databasePath);
    return file.path() + u'/' + file.completeBaseName() + QStringLiteral("-before-update.") + file.suffix();
}

/// Brings the file to the newest version in one step: what is interrupted leaves the old one, and so the copy beside it is never of a
/// version between. Another program may be at the same file, and waits until this one is done.
static void update(DatabaseService &db)
{
    try {
        db.inTransaction([&] {
            const int version = readVersion(db);
            if (version < newestVersion && !db.path().isEmpty()) // by another connection, as one that writes can't be copied
                DatabaseService::openReadOnly(db.path())->copyToFile(copyBeforeUpdate(db.path()));
            createMissingTables(db);
            db.wasUpdated = version < newestVersion;
            if (db.wasUpdated)
                dropCarriedSums(db); // no table can be made anew while triggers speak of it
            for (int next = version + 1; next <= newestVersion; ++next) {
                qInfo("Applying migration v%d...", next);
                migrations[next - 1](db);
                db.execute(writeVersion(next));
            }
            addMissingColumns(db);
        });
    } catch (const Failure &reason) {
        std::vector pieces{Failure::key(QStringLiteral("Database update failed")), Failure::fixed(QStringLiteral("\n"))};
        pieces.insert(pieces.end(), reason.pieces().begin(), reason.pieces().end());
        throw Failure(pieces);
    }
}

/// Without its language a shop can't be opened.
static void replaceLostLanguage(DatabaseService &db)
{
    db.execute(R"(
        UPDATE Settings SET defaultLanguageId = (SELECT id FROM Languages ORDER BY rowid LIMIT 1)
        WHERE defaultLanguageId NOT IN (SELECT id FROM Languages) AND EXISTS (SELECT 1 FROM Languages))");
}

/// Older versions deleted what the settings name. Money from the till would be sent to the till.
static void forgetLostDefaults(DatabaseService &db)
{
    for (const auto &[column, table] : {std::pair<QByteArray, QByteArray>{"defaultFundAccount", "FundAccounts"},
                                        {"defaultPaymentMethod", "PaymentMethods"},
                                        {"defaultPrice", "Prices"}})
        db.execute("UPDATE Settings SET " + column + " = NULL WHERE " + column + " NOT IN (SELECT id FROM " + table + ')');
}

void bringSchemaUpToDate(DatabaseService &db)
{
    const int version = readVersion(db);
    if (version > newestVersion)
        throw Failure(QStringLiteral("database newer than program"));

    // Writes nothing, but fails where nothing can be written: that must show now, not at the first sale.
    db.executeBatch("BEGIN IMMEDIATE; " + writeVersion(version) + "; ROLLBACK");

    undoLongChange(db);
    if (db.selectWithArguments("SELECT 1 FROM sqlite_schema").next())
        update(db);
    else
        db.inTransaction([&] {
            createMissingTables(db);
            db.execute(writeVersion(newestVersion));
        });
    bringIndexesUpToDate(db);
    bringCarriedSumsUpToDate(db);
    replaceLostLanguage(db);
    forgetLostDefaults(db);
}
