DROP TABLE ItemsCosts;
UPDATE Items SET defaultPurchasePrice = 0 WHERE defaultPurchasePrice IS NULL;
ALTER TABLE Items RENAME COLUMN defaultPurchasePrice TO costPrice;
PRAGMA writable_schema = ON;
UPDATE sqlite_schema SET sql = replace(sql, 'costPrice REAL', 'costPrice REAL NOT NULL DEFAULT 0') WHERE name = 'Items';
PRAGMA writable_schema = RESET;

DROP TABLE DocumentItems;
CREATE TABLE DocumentItems (
    id TEXT NOT NULL PRIMARY KEY,
    itemId TEXT NOT NULL REFERENCES Items(id) ON DELETE CASCADE,
    name TEXT NOT NULL,
    costPrice REAL NOT NULL,
    effectivePrice TEXT REFERENCES ItemPrices(id) ON DELETE CASCADE,
    discount TEXT,
    quantity REAL NOT NULL,
    inventory TEXT REFERENCES Inventories(id) ON DELETE CASCADE,
    documentId TEXT NOT NULL REFERENCES Documents(id) ON DELETE CASCADE,
    deletedAt DATETIME
);
INSERT INTO DocumentItems (id, itemId, name, costPrice, effectivePrice, quantity, documentId) VALUES
('line 1', 'tea', 'شاي', 2.5, 'tea price', 1.5, 'bill'), ('line 2', 'delivery', 'Delivery', 0, 'delivery price', 1, 'bill');
PRAGMA user_version = 2;
