-- A shop's database from before there were version numbers. Each later file turns the one before it into the next version.
CREATE TABLE Settings (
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
    debtAllowed INTEGER (1) NOT NULL DEFAULT 1,
    version TEXT NOT NULL
);
INSERT INTO Settings (id, posName, defaultFont, currencyCode, defaultLanguageId, printBillDirectly, createdAt, version)
VALUES ('settings', 'دكان علي', 'assets/fonts/HacenTunisia.ttf', 'LYD', 'ar', 0, '2023-01-02T03:04:05.678', '0.3.1');

CREATE TABLE Languages (
    id TEXT NOT NULL PRIMARY KEY,
    name TEXT NOT NULL,
    nativeName TEXT,
    languageCode TEXT NOT NULL,
    countryCode TEXT,
    deletedAt DATETIME,
    UNIQUE(languageCode, countryCode, name)
);
INSERT INTO Languages (id, name, languageCode, countryCode)
VALUES ('english', 'English', 'en', 'US'), ('arabic', 'Arabic', 'ar', 'LY');

CREATE TABLE Permissions (
    id TEXT NOT NULL PRIMARY KEY,
    canShow INTEGER (1) NOT NULL DEFAULT 0,
    canEdit INTEGER (1) NOT NULL DEFAULT 0,
    canAdd INTEGER (1) NOT NULL DEFAULT 0,
    canDelete INTEGER (1) NOT NULL DEFAULT 0,
    deletedAt DATETIME
);
INSERT INTO Permissions VALUES ('all', 1, 1, 1, 1, NULL), ('none', 0, 0, 0, 0, NULL), ('look and add', 1, 0, 1, 0, NULL);

CREATE TABLE Roles (
    id TEXT NOT NULL PRIMARY KEY,
    name TEXT NOT NULL,
    users TEXT REFERENCES Permissions(id),
    items TEXT REFERENCES Permissions(id),
    documents TEXT REFERENCES Permissions(id),
    costs TEXT REFERENCES Permissions(id),
    clients TEXT REFERENCES Permissions(id),
    inventories TEXT REFERENCES Permissions(id),
    deletedAt DATETIME
);
INSERT INTO Roles VALUES
('admin', 'admin', 'all', 'all', 'all', 'all', 'all', 'all', NULL),
('cashier', 'cashier', 'none', 'look and add', 'all', 'none', NULL, 'none', NULL),
('waiter', 'waiter', 'none', 'none', 'none', 'none', 'none', 'none', '2023-02-03T10:00:00.000');

CREATE TABLE Users (
    id TEXT NOT NULL PRIMARY KEY,
    firstName TEXT NOT NULL,
    lastName TEXT,
    username TEXT UNIQUE NOT NULL,
    password TEXT,
    profileImageUri TEXT,
    isActive INTEGER (1) NOT NULL DEFAULT 1,
    role TEXT NOT NULL REFERENCES Roles(id) ON DELETE CASCADE,
    language TEXT REFERENCES Languages(id) ON DELETE CASCADE,
    deletedAt DATETIME
);
INSERT INTO Users (id, firstName, username, password, profileImageUri, role) VALUES
('1', 'علي', 'ali', 'digest', 'C:\ProgramData\Talvoro-POS\Shop\Pictures\ali.png', 'admin'),
('2', 'Huda', 'huda', 'digest', NULL, 'cashier');

CREATE TABLE Documents (
    id TEXT NOT NULL PRIMARY KEY,
    number INTEGER,
    orderNumber INTEGER,
    externalNumber TEXT,
    title TEXT,
    date DATETIME NOT NULL,
    submittedAt DATETIME,
    type TEXT NOT NULL CHECK( type IN ( 'Sale', 'SaleReturn', 'Purchase', 'PurchaseReturn', 'MoneyTransfer', 'Inventory', 'Loss', 'PaymentIn', 'PaymentOut' ) ),
    discount TEXT,
    client TEXT REFERENCES Clients(id) ON DELETE CASCADE,
    "by" TEXT REFERENCES Users(id) ON DELETE CASCADE,
    notes TEXT,
    inventoryDate DATETIME,
    inventory TEXT REFERENCES Inventories(id) ON DELETE CASCADE,
    toFundAccount TEXT REFERENCES FundAccounts(id) ON DELETE CASCADE,
    deletedAt DATETIME,
    UNIQUE(number, type) ON CONFLICT REPLACE
);
INSERT INTO Documents (id, number, orderNumber, date, submittedAt, type, discount, client, "by") VALUES
('bill', 7, 3, '2023-05-01T12:00:00.000', '2023-05-01T12:01:00.000', 'Sale', '{"type":"Percentage","value":10.0}', 'mona', '2'),
('draft', NULL, NULL, '2023-05-01T13:00:00.000', NULL, 'Sale', NULL, NULL, '2'),
('delivery', 7, NULL, '2023-05-02T08:00:00.000', '2023-05-02T08:00:00.000', 'Purchase', NULL, NULL, '1');

CREATE TABLE ItemsCosts (itemId TEXT, costId TEXT);
CREATE TABLE Items (
    id TEXT NOT NULL PRIMARY KEY,
    name TEXT NOT NULL,
    defaultPurchasePrice REAL,
    defaultSalePrice TEXT NOT NULL REFERENCES ItemPrices(id) ON DELETE CASCADE,
    description TEXT,
    unit TEXT REFERENCES Units(id),
    groupId TEXT REFERENCES ItemGroup(id),
    isActive INTEGER (1) NOT NULL DEFAULT 1,
    isService INTEGER (1) NOT NULL DEFAULT 0,
    isSalable INTEGER (1) NOT NULL DEFAULT 1,
    isPriceFixed INTEGER (1) NOT NULL DEFAULT 0,
    canChangeName INTEGER (1) NOT NULL DEFAULT 0,
    editOnSelection INTEGER (1) NOT NULL DEFAULT 0,
    isPriceIncludeTaxes INTEGER (1) NOT NULL DEFAULT 0,
    isQuantityDividable INTEGER (1) NOT NULL DEFAULT 1,
    color INTEGER,
    ageRestriction NUMERIC,
    deletedAt DATETIME
);
INSERT INTO Items (id, name, defaultPurchasePrice, defaultSalePrice, isQuantityDividable) VALUES
('tea', 'شاي', 2.5, 'tea price', 0), ('delivery', 'Delivery', NULL, 'delivery price', 1);

CREATE TABLE ItemPrices (
    id TEXT NOT NULL PRIMARY KEY,
    priceId TEXT NOT NULL REFERENCES Prices(id) ON DELETE CASCADE,
    "value" REAL NOT NULL,
    minPrice REAL,
    discount TEXT,
    editable INTEGER (1) NOT NULL DEFAULT 0,
    itemId TEXT NOT NULL REFERENCES Items(id) ON DELETE CASCADE,
    deletedAt DATETIME
);
INSERT INTO ItemPrices (id, priceId, "value", itemId) VALUES ('tea price', 'retail', 4, 'tea'), ('delivery price', 'retail', 5, 'delivery');

CREATE TABLE DocumentItems (
    id TEXT NOT NULL PRIMARY KEY,
    itemId TEXT NOT NULL REFERENCES Items(id) ON DELETE CASCADE,
    effectivePrice TEXT REFERENCES ItemPrices(id) ON DELETE CASCADE,
    discount TEXT,
    quantity REAL NOT NULL,
    inventory TEXT REFERENCES Inventories(id) ON DELETE CASCADE,
    documentId TEXT NOT NULL REFERENCES Documents(id) ON DELETE CASCADE,
    deletedAt DATETIME
);
INSERT INTO DocumentItems (id, itemId, effectivePrice, quantity, documentId) VALUES
('line 1', 'tea', 'tea price', 1.5, 'bill'), ('line 2', 'delivery', 'delivery price', 1, 'bill'),
('line of a lost item', 'coffee', NULL, 1, 'bill');

CREATE TABLE PrintStations (
    id TEXT NOT NULL PRIMARY KEY,
    name TEXT NOT NULL,
    printer TEXT,
    fontFamily TEXT NOT NULL,
    fontSize INTEGER NOT NULL,
    pageSize TEXT NOT NULL,
    direction TEXT NOT NULL,
    "left" REAL NOT NULL DEFAULT 0,
    "right" REAL NOT NULL DEFAULT 0,
    top REAL NOT NULL DEFAULT 0,
    bottom REAL NOT NULL DEFAULT 0,
    copies INTEGER NOT NULL DEFAULT 1,
    header TEXT,
    footer TEXT,
    deletedAt DATETIME
);
INSERT INTO PrintStations (id, name, fontFamily, fontSize, pageSize, direction, "left", copies, footer) VALUES
('kitchen', 'Kitchen', 'Almarai', 12, 'role80', 'rtl', 2, 2, NULL), ('office', 'Office', 'Almarai', 9, 'a4Portrait', 'ltr', 0, 1, 'شكرا');

CREATE TABLE PrinterItems (
    id TEXT NOT NULL PRIMARY KEY,
    itemId TEXT NOT NULL REFERENCES Items(id) ON DELETE CASCADE,
    printerId TEXT NOT NULL REFERENCES PrintStations(id) ON DELETE CASCADE,
    UNIQUE(itemId, printerId) ON CONFLICT REPLACE
);
INSERT INTO PrinterItems VALUES ('1', 'tea', 'kitchen');

CREATE TABLE Media (
    id TEXT NOT NULL PRIMARY KEY,
    uri TEXT NOT NULL,
    itemId TEXT NOT NULL REFERENCES Items(id) ON DELETE CASCADE,
    UNIQUE(uri, itemId) ON CONFLICT REPLACE
);
INSERT INTO Media VALUES
('1', 'C:\ProgramData\Talvoro-POS\media\a.png', 'tea'), ('2', 'D:\old\b.png', 'tea'), ('3', 'https://example.com/Talvoro-POS/c.png', 'tea');
