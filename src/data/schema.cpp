#include "data/schema.h"
#include "data/databaseservice.h"
#include <QSet>
#include <array>

struct TableSchema
{
    const char *name;
    const char *columns; ///< columns and table constraints, in brackets
};

// All tables, in the order in which they are made.
//
// A file format: databases of every version are opened with these tables. A new table, or a new column that has a default
// or may be empty, is added here and nowhere else; every other change needs a migration as well. Each column has its line.
// Foreign keys are declared but never enforced.
static constexpr auto tableSchemas = std::to_array<TableSchema>({
    {"Settings", R"(
    id TEXT NOT NULL PRIMARY KEY,
    posName TEXT NOT NULL,
    defaultFont TEXT NOT NULL,
    currencyName TEXT,
    currencyCode TEXT,
    currencySymbol TEXT,
    mainPage TEXT NOT NULL DEFAULT 'posPage',
    defaultLanguageId TEXT NOT NULL REFERENCES Languages(id) ON DELETE CASCADE,
    defaultPrice TEXT REFERENCES Prices(id) ON DELETE CASCADE,
    defaultInventory TEXT REFERENCES Inventories(id) ON DELETE CASCADE,
    defaultPrintStation TEXT REFERENCES PrintStations(id) ON DELETE CASCADE,
    defaultPrinter TEXT,
    defaultFundAccount TEXT REFERENCES FundAccounts(id) ON DELETE CASCADE,
    defaultPricingOption TEXT NOT NULL DEFAULT 'averageCost',
    defaultPaymentMethod TEXT REFERENCES PaymentMethods(id) ON DELETE CASCADE,
    defaultSmartScale TEXT REFERENCES SmartScales(id) ON DELETE CASCADE,
    enableKitchenConfirm INTEGER (1) NOT NULL DEFAULT 1,
    showBillNumber INTEGER (1) NOT NULL DEFAULT 1,
    showOrderNumber INTEGER (1) NOT NULL DEFAULT 1,
    printBillDirectly INTEGER (1) NOT NULL DEFAULT 1,
    showSuccessMessage INTEGER (1) NOT NULL DEFAULT 1,
    enableDrawerButton INTEGER (1) NOT NULL DEFAULT 1,
    showItemsQuantities INTEGER (1) NOT NULL DEFAULT 1,
    askForNegativeQuantitySales INTEGER (1) NOT NULL DEFAULT 1,
    cashDrawerCommand TEXT,
    appScale REAL NOT NULL DEFAULT 1.0,
    notificationSounds REAL NOT NULL DEFAULT 1.0,
    infoSounds REAL NOT NULL DEFAULT 1.0,
    successSounds REAL NOT NULL DEFAULT 1.0,
    warningSounds REAL NOT NULL DEFAULT 1.0,
    errorSounds REAL NOT NULL DEFAULT 1.0,
    dangerousSounds REAL NOT NULL DEFAULT 1.0,
    createdAt DATETIME NOT NULL DEFAULT(STRFTIME('%Y-%m-%dT%H:%M:%f', 'now', 'localtime')),
    numberItemsInReports INTEGER (1) NOT NULL DEFAULT 1,
    debtAllowed INTEGER (1) NOT NULL DEFAULT 1
)"},
    {"Languages", R"(
    id TEXT NOT NULL PRIMARY KEY,
    name TEXT NOT NULL,
    nativeName TEXT,
    languageCode TEXT NOT NULL,
    countryCode TEXT,
    deletedAt DATETIME,
    UNIQUE(languageCode, countryCode, name)
)"},
    {"Users", R"(
    id TEXT NOT NULL PRIMARY KEY,
    firstName TEXT NOT NULL,
    lastName TEXT,
    username TEXT UNIQUE NOT NULL,
    password TEXT,
    profileImageUri TEXT,
    isActive INTEGER (1) NOT NULL DEFAULT 1,
    role TEXT NOT NULL REFERENCES Roles(id) ON DELETE CASCADE,
    language TEXT REFERENCES Languages(id) ON DELETE CASCADE,
    level INTEGER NOT NULL DEFAULT 1,
    deletedAt DATETIME
)"},
    {"Permissions", R"(
    id TEXT NOT NULL PRIMARY KEY,
    "key" TEXT NOT NULL,
    "value" INTEGER NOT NULL DEFAULT 0,
    roleId TEXT NOT NULL REFERENCES Roles(id) ON DELETE CASCADE,
    deletedAt DATETIME,
    UNIQUE (key, roleId) ON CONFLICT REPLACE
)"},
    {"Roles", R"(
    id TEXT NOT NULL PRIMARY KEY,
    name TEXT NOT NULL,
    deletedAt DATETIME
)"},
    {"Expenses", R"(
    id TEXT NOT NULL PRIMARY KEY,
    title TEXT NOT NULL,
    voucher TEXT REFERENCES Documents (id) ON DELETE CASCADE,
    categoryId TEXT REFERENCES ExpensesCategory(id),
    createdAt DATETIME NOT NULL,
    "by" TEXT REFERENCES Users(id) ON DELETE CASCADE,
    description TEXT,
    deletedAt DATETIME
)"},
    {"ExpensesCategory", R"(
    id TEXT NOT NULL PRIMARY KEY,
    title TEXT NOT NULL,
    parent TEXT REFERENCES ExpensesCategory(id),
    deletedAt DATETIME
)"},
    {"ExpenseTags", R"(
    expenseId TEXT NOT NULL REFERENCES Expenses(id) ON DELETE CASCADE,
    tagId TEXT NOT NULL REFERENCES Tags(id) ON DELETE CASCADE,
    UNIQUE(expenseId, tagId) ON CONFLICT REPLACE
)"},
    {"Taxes", R"(
    id TEXT NOT NULL PRIMARY KEY,
    title TEXT NOT NULL,
    "value" REAL NOT NULL,
    valueType TEXT CHECK(valueType IN ('Value', 'Percentage')) NOT NULL,
    description TEXT,
    type TEXT CHECK(type IN ('PerItem', 'Dividable')) NOT NULL,
    deletedAt DATETIME
)"},
    {"Costs", R"(
    id TEXT NOT NULL PRIMARY KEY,
    title TEXT NOT NULL,
    "value" REAL NOT NULL,
    description TEXT,
    type TEXT CHECK(type IN ('PerItem', 'Dividable')),
    deletedAt DATETIME
)"},
    {"Prices", R"(
    id TEXT NOT NULL PRIMARY KEY,
    name TEXT NOT NULL,
    deletedAt DATETIME
)"},
    {"Units", R"(
    id TEXT NOT NULL PRIMARY KEY,
    name TEXT NOT NULL,
    deletedAt DATETIME
)"},
    {"ItemPrices", R"(
    id TEXT NOT NULL PRIMARY KEY,
    priceId TEXT NOT NULL REFERENCES Prices(id) ON DELETE CASCADE,
    "value" REAL NOT NULL,
    minPrice REAL,
    discount TEXT,
    editable INTEGER (1) NOT NULL DEFAULT 0,
    itemId TEXT NOT NULL REFERENCES Items(id) ON DELETE CASCADE,
    deletedAt DATETIME
)"},
    {"ItemGroup", R"(
    id TEXT NOT NULL PRIMARY KEY,
    title TEXT NOT NULL,
    color INTEGER,
    image TEXT,
    parent TEXT REFERENCES ItemGroup(id),
    deletedAt DATETIME
)"},
    {"Items", R"(
    id TEXT NOT NULL PRIMARY KEY,
    name TEXT NOT NULL,
    costPrice REAL NOT NULL DEFAULT 0,
    defaultSalePrice TEXT NOT NULL REFERENCES ItemPrices(id) ON DELETE CASCADE,
    description TEXT,
    unit TEXT REFERENCES Units(id),
    groupId TEXT REFERENCES ItemGroup(id),
    isActive INTEGER (1) NOT NULL DEFAULT 1,
    isService INTEGER (1) NOT NULL DEFAULT 0,
    isSalable INTEGER (1) NOT NULL DEFAULT 1,
    isPriceFixed INTEGER (1) NOT NULL DEFAULT 0,
    canChangeName INTEGER (1) NOT NULL DEFAULT 0,
    canChangeCost INTEGER (1) NOT NULL DEFAULT 0,
    editOnSelection INTEGER (1) NOT NULL DEFAULT 0,
    isPriceIncludeTaxes INTEGER (1) NOT NULL DEFAULT 0,
    isQuantityDividable INTEGER (1) NOT NULL DEFAULT 1,
    color INTEGER,
    ageRestriction NUMERIC,
    minimumStock REAL DEFAULT 0,
    deletedAt DATETIME
)"},
    {"Codes", R"(
    code TEXT NOT NULL UNIQUE,
    itemId TEXT NOT NULL REFERENCES Items(id) ON DELETE CASCADE,
    UNIQUE(code, itemId) ON CONFLICT REPLACE
)"},
    {"ItemsTaxes", R"(
    itemId TEXT NOT NULL REFERENCES Items(id) ON DELETE CASCADE,
    taxId TEXT NOT NULL REFERENCES Taxes(id) ON DELETE CASCADE
)"},
    {"Media", R"(
    id TEXT NOT NULL PRIMARY KEY,
    uri TEXT NOT NULL,
    itemId TEXT NOT NULL REFERENCES Items(id) ON DELETE CASCADE,
    UNIQUE(uri, itemId) ON CONFLICT REPLACE
)"},
    {"Tags", R"(
    id TEXT PRIMARY KEY,
    tag TEXT NOT NULL UNIQUE
)"},
    {"KitchenNotes", R"(
    id TEXT PRIMARY KEY,
    "value" TEXT NOT NULL UNIQUE,
    deletedAt DATETIME
)"},
    {"KitchenOrders", R"(
    documentId TEXT NOT NULL PRIMARY KEY,
    lines TEXT NOT NULL
)"},
    {"KitchenTickets", R"(
    id TEXT NOT NULL PRIMARY KEY,
    documentId TEXT NOT NULL,
    sale TEXT NOT NULL,
    takenBy TEXT NOT NULL DEFAULT '[]'
)"},
    {"BillItemKitchenNotes", R"(
    billItemId TEXT NOT NULL REFERENCES DocumentItems(id) ON DELETE CASCADE,
    kitchenNoteId TEXT NOT NULL REFERENCES KitchenNotes(id) ON DELETE CASCADE,
    UNIQUE(billItemId, kitchenNoteId) ON CONFLICT REPLACE
)"},
    {"ItemTags", R"(
    itemId TEXT NOT NULL REFERENCES Items(id) ON DELETE CASCADE,
    tagId TEXT NOT NULL REFERENCES Tags(id) ON DELETE CASCADE,
    UNIQUE(itemId, tagId) ON CONFLICT REPLACE
)"},
    {"ItemNotes", R"(
    note TEXT NOT NULL UNIQUE,
    itemId TEXT NOT NULL REFERENCES Items(id) ON DELETE CASCADE,
    UNIQUE(note,itemId) ON CONFLICT REPLACE
)"},
    {"Inventories", R"(
    id TEXT NOT NULL PRIMARY KEY,
    name TEXT,
    deletedAt DATETIME
)"},
    {"DocumentItems", R"(
    id TEXT NOT NULL PRIMARY KEY,
    itemId TEXT NOT NULL REFERENCES Items(id) ON DELETE CASCADE,
    name TEXT NOT NULL,
    costPrice REAL NOT NULL,
    effectivePrice TEXT REFERENCES ItemPrices(id) ON DELETE CASCADE,
    discount TEXT,
    quantity REAL NOT NULL,
    countedAt DATETIME,
    rounding REAL NOT NULL DEFAULT 0,
    inventory TEXT REFERENCES Inventories(id) ON DELETE CASCADE,
    documentId TEXT NOT NULL REFERENCES Documents(id) ON DELETE CASCADE,
    deletedAt DATETIME
)"},
    {"DocumentItemsCosts", R"(
    itemId TEXT NOT NULL REFERENCES DocumentItems(id) ON DELETE CASCADE,
    costId TEXT NOT NULL REFERENCES Expenses(id) ON DELETE CASCADE,
    UNIQUE(itemId, costId) ON CONFLICT REPLACE
)"},
    {"Documents", R"(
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
    original TEXT,
    inventoryDate DATETIME,
    inventory TEXT REFERENCES Inventories(id) ON DELETE CASCADE,
    toFundAccount TEXT REFERENCES FundAccounts(id) ON DELETE CASCADE,
    deletedAt DATETIME,
    UNIQUE(number, type) ON CONFLICT REPLACE
)"},
    {"DocumentsCosts", R"(
    documentId TEXT NOT NULL REFERENCES Documents(id) ON DELETE CASCADE,
    costId TEXT NOT NULL REFERENCES Expenses(id) ON DELETE CASCADE,
    UNIQUE(documentId, costId) ON CONFLICT REPLACE
)"},
    {"Clients", R"(
    id TEXT NOT NULL PRIMARY KEY,
    name TEXT NOT NULL,
    number TEXT,
    isActive INTEGER (1) NOT NULL DEFAULT 1,
    profileImage TEXT,
    addressId TEXT REFERENCES Addresses (id),
    isCustomer INTEGER (1) NOT NULL DEFAULT 1,
    isSupplier INTEGER (1) NOT NULL DEFAULT 1,
    categoryId TEXT REFERENCES ClientsCategory(id),
    deletedAt DATETIME
)"},
    {"ClientsCategory", R"(
    id TEXT NOT NULL PRIMARY KEY,
    title TEXT NOT NULL,
    parent TEXT REFERENCES ClientsCategory(id),
    deletedAt DATETIME
)"},
    {"ClientTags", R"(
    clientId TEXT NOT NULL REFERENCES Clients(id) ON DELETE CASCADE,
    tagId TEXT NOT NULL REFERENCES Tags(id) ON DELETE CASCADE,
    UNIQUE(clientId, tagId) ON CONFLICT REPLACE
)"},
    {"Contacts", R"(
    id TEXT NOT NULL PRIMARY KEY,
    clientId TEXT NOT NULL REFERENCES Clients(id) ON DELETE CASCADE,
    type TEXT NOT NULL CHECK ( type IN ( 'PHONE', 'EMAIL' ) ),
    "value" TEXT NOT NULL,
    deletedAt DATETIME
)"},
    {"Countries", R"(
    id TEXT NOT NULL PRIMARY KEY,
    name TEXT NOT NULL,
    language TEXT NOT NULL REFERENCES Languages(id) ON DELETE CASCADE,
    flag TEXT,
    phoneCode TEXT,
    deletedAt DATETIME,
    UNIQUE(name, language) ON CONFLICT REPLACE
)"},
    {"Addresses", R"(
    id TEXT NOT NULL PRIMARY KEY,
    line1 TEXT NOT NULL,
    line2 TEXT,
    city TEXT,
    state TEXT,
    countryId TEXT REFERENCES Countries (id) ON DELETE CASCADE,
    postalCode TEXT,
    deletedAt DATETIME
)"},
    {"Payments", R"(
    id TEXT NOT NULL PRIMARY KEY,
    "value" REAL NOT NULL,
    method TEXT NOT NULL REFERENCES PaymentMethods (id) ON DELETE CASCADE,
    fundAccount TEXT REFERENCES FundAccounts(id) ON DELETE CASCADE,
    voucherId TEXT NOT NULL REFERENCES Documents (id) ON DELETE CASCADE,
    deletedAt DATETIME
)"},
    {"PaymentMethods", R"(
    id TEXT NOT NULL PRIMARY KEY,
    title TEXT UNIQUE,
    shortcut TEXT,
    position INTEGER,
    icon INTEGER,
    enabled INTEGER (1) NOT NULL DEFAULT 1,
    openDrawer INTEGER (1) NOT NULL DEFAULT (0),
    printReceipt INTEGER (1) NOT NULL DEFAULT (1),
    clientRequired INTEGER (1) NOT NULL DEFAULT (0),
    showInMainWindow INTEGER (1) NOT NULL DEFAULT (0),
    deletedAt DATETIME
)"},
    {"SupportedFundAccounts", R"(
    methodId TEXT NOT NULL REFERENCES PaymentMethods (id) ON DELETE CASCADE,
    fundAccountId TEXT NOT NULL REFERENCES FundAccounts (id) ON DELETE CASCADE,
    UNIQUE(methodId, fundAccountId)
)"},
    {"PaymentsDetails", R"(
    id TEXT NOT NULL PRIMARY KEY,
    "value" REAL NOT NULL,
    paymentId TEXT NOT NULL REFERENCES Payments (id) ON DELETE CASCADE,
    referenceId TEXT NOT NULL
)"},
    {"Logs", R"(
    id TEXT NOT NULL PRIMARY KEY,
    tableName TEXT NOT NULL,
    rowId TEXT NOT NULL,
    createdAt DATETIME NOT NULL DEFAULT(STRFTIME('%Y-%m-%dT%H:%M:%f', 'now', 'localtime')),
    createdBy TEXT REFERENCES Users (id) ON DELETE CASCADE,
    action TEXT NOT NULL,
    content TEXT NOT NULL
)"},
    {"Company", R"(
    id TEXT NOT NULL PRIMARY KEY,
    Name TEXT NOT NULL,
    logoUri TEXT,
    tel TEXT,
    email TEXT,
    website TEXT,
    address TEXT REFERENCES Addresses (id) ON DELETE CASCADE,
    deletedAt DATETIME
)"},
    {"FundAccounts", R"(
    id TEXT NOT NULL PRIMARY KEY,
    title TEXT NOT NULL,
    deletedAt DATETIME
)"},
    {"ItemPrinters", R"(
    id TEXT NOT NULL PRIMARY KEY,
    itemId TEXT NOT NULL REFERENCES Items(id) ON DELETE CASCADE,
    printerId TEXT NOT NULL REFERENCES PrintStations(id) ON DELETE CASCADE,
    UNIQUE(itemId, printerId) ON CONFLICT REPLACE
)"},
    {"PrintStations", R"(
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
    deletedAt DATETIME
)"},
    {"PrintTemplates", R"(
    id TEXT NOT NULL,
    printStationId TEXT NOT NULL REFERENCES PrintStations(id) ON DELETE CASCADE,
    template TEXT NOT NULL,
    UNIQUE(printStationId, template) ON CONFLICT REPLACE
)"},
    {"Shifts", R"(
    id TEXT NOT NULL PRIMARY KEY,
    number TEXT,
    notes TEXT,
    hash TEXT NOT NULL,
    endDate DATETIME NOT NULL,
    deletedAt DATETIME,
    UNIQUE(number)
)"},
    {"Shortages", R"(
    id TEXT NOT NULL PRIMARY KEY,
    title TEXT NOT NULL,
    description TEXT,
    updatedBy TEXT NOT NULL,
    updatedAt DATETIME NOT NULL DEFAULT(STRFTIME('%Y-%m-%dT%H:%M:%f', 'now', 'localtime')),
    deletedAt DATETIME
)"},
    {"LabelScales", R"(
    id TEXT NOT NULL PRIMARY KEY,
    name TEXT NOT NULL,
    description TEXT,
    url TEXT,
    barcodeLength INTEGER NOT NULL,
    prefix TEXT NOT NULL,
    pattern TEXT NOT NULL,
    removeZerosFromCode INTEGER (1) NOT NULL DEFAULT 1,
    isActive INTEGER (1) NOT NULL DEFAULT 1,
    deletedAt DATETIME
)"},
    {"SmartScales", R"(
    id TEXT NOT NULL PRIMARY KEY,
    type TEXT NOT NULL CHECK (type IN ('server', 'bluetooth', 'serial')),
    name TEXT NOT NULL,
    url TEXT,
    scaleId INTEGER,
    address TEXT,
    notifyUUID TEXT,
    port TEXT,
    baudRate INTEGER,
    deletedAt DATETIME,
    CHECK ( (type = 'server' AND url IS NOT NULL AND scaleId IS NOT NULL) OR (type = 'bluetooth' AND address IS NOT NULL AND notifyUUID IS NOT NULL) OR (type = 'serial' AND port IS NOT NULL AND baudRate IS NOT NULL) )
)"},
    {"Notifications", R"(
    id TEXT NOT NULL PRIMARY KEY,
    title TEXT NOT NULL,
    body TEXT,
    read DATETIME,
    seen DATETIME,
    actions TEXT,
    createdAt DATETIME,
    deletedAt DATETIME
)"},
    {"Alerts", R"(
    id TEXT PRIMARY KEY,
    title TEXT NOT NULL,
    description TEXT,
    type TEXT NOT NULL,
    category TEXT NOT NULL,
    referenceIds TEXT,
    referenceType TEXT,
    triggerValue REAL,
    triggerDate TEXT,
    isEvaluated INTEGER DEFAULT 0,
    isActive INTEGER DEFAULT 1,
    createdAt TEXT NOT NULL,
    deletedAt TEXT
)"},
    {"AutomatedReports", R"(
    id TEXT PRIMARY KEY,
    type TEXT NOT NULL,
    title TEXT NOT NULL,
    description TEXT,
    reports TEXT NOT NULL,
    scheduleTime REAL,
    isActive INTEGER DEFAULT 1,
    messageTitle TEXT,
    messageContent TEXT,
    deletedAt TEXT
)"},
    {"AutomatedReportRecipients", R"(
    type TEXT NOT NULL,
    "value" TEXT NOT NULL,
    automatedReportId TEXT NOT NULL REFERENCES AutomatedReports(id) ON DELETE CASCADE,
    UNIQUE(type, value, automatedReportId)
)"},
});

/// Without these every bill that is opened scans all lines ever sold. Those that a query reads alone hold all that it needs.
static constexpr const char *indexedColumns[] = {
    "Addresses(countryId)",
    "ClientTags(tagId)",
    "Codes(itemId)",
    "Contacts(clientId)",
    "DocumentItems(documentId)",
    "DocumentItems(itemId, documentId, inventory, quantity)",
    "Documents(client, submittedAt)",
    "Documents(date)",
    "Documents(submittedAt)",
    "Documents(type, date, id)",
    "Documents(type, ifnull(inventoryDate, date))",
    "Documents(type, number)",
    "Expenses(voucher)",
    "ItemNotes(itemId)",
    "ItemPrices(itemId)",
    "Items(groupId)",
    "ItemsTaxes(itemId)",
    "Media(itemId)",
    "Payments(fundAccount, voucherId, value)",
    "Payments(voucherId)",
    "PaymentsDetails(paymentId)",
    "PaymentsDetails(referenceId)",
    "Permissions(roleId)",
};
static constexpr char indexPrefix[] = "index_";

/// Names in lower case, as the engine compares them.
static QSet<QByteArray> readNames(DatabaseService &db, const QByteArray &sql)
{
    QSet<QByteArray> names;
    for (Statement row = db.selectWithArguments(sql); row.next();)
        names.insert(row.text(0).toLower().toUtf8());
    return names;
}

static void executeAll(DatabaseService &db, const QList<QByteArray> &statements)
{
    if (statements.isEmpty())
        return;
    db.inTransaction([&] {
        for (const QByteArray &sql : statements)
            db.execute(sql);
    });
}

void createMissingTables(DatabaseService &db)
{
    const QSet<QByteArray> present = readNames(db, "SELECT name FROM sqlite_schema WHERE type = 'table'");
    QList<QByteArray> statements;
    for (const TableSchema &table : tableSchemas)
        if (!present.contains(QByteArray(table.name).toLower()))
            statements += QByteArray("CREATE TABLE IF NOT EXISTS ") + table.name + " (" + table.columns + ")";
    executeAll(db, statements);
}

void addMissingColumns(DatabaseService &db)
{
    const QSet<QByteArray> present = readNames(db, R"(
        SELECT t.name || '.' || c.name FROM sqlite_schema AS t JOIN pragma_table_info(t.name) AS c WHERE t.type = 'table')");
    QList<QByteArray> statements;
    for (const TableSchema &table : tableSchemas)
        for (const QByteArray &line : QByteArray(table.columns).trimmed().split('\n')) {
            QByteArray column = line.trimmed();
            if (column.startsWith("UNIQUE") || column.startsWith("CHECK"))
                continue;
            if (column.endsWith(','))
                column.chop(1);
            const QByteArray name = column.left(column.indexOf(' ')).replace('"', "");
            if (!present.contains((table.name + ('.' + name)).toLower()))
                statements += QByteArray("ALTER TABLE ") + table.name + " ADD COLUMN " + column;
        }
    executeAll(db, statements);
}

void bringIndexesUpToDate(DatabaseService &db)
{
    QSet<QByteArray> present = readNames(db, "SELECT name FROM sqlite_schema WHERE type = 'index'");
    QList<QByteArray> statements;
    for (const QByteArray place : indexedColumns) {
        const QByteArray name = indexPrefix + QByteArray(place).replace('(', '_').replace(", ", "_").replace(')', "");
        if (!present.remove(name.toLower()))
            statements += "CREATE INDEX IF NOT EXISTS " + name + " ON " + place;
    }
    for (const QByteArray &name : std::as_const(present)) // each costs time at every save
        if (name.startsWith(indexPrefix))
            statements += "DROP INDEX " + name;
    executeAll(db, statements);
}
