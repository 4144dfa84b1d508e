ALTER TABLE Settings DROP COLUMN version;
UPDATE Settings SET defaultLanguageId = 'arabic';

DROP TABLE Roles;
DROP TABLE Permissions;
CREATE TABLE Roles (id TEXT NOT NULL PRIMARY KEY, name TEXT NOT NULL, deletedAt DATETIME);
CREATE TABLE Permissions (
    id TEXT NOT NULL PRIMARY KEY,
    "key" TEXT NOT NULL,
    "value" INTEGER NOT NULL DEFAULT 0,
    roleId TEXT NOT NULL REFERENCES "Roles2"(id) ON DELETE CASCADE,
    deletedAt DATETIME,
    UNIQUE (key, roleId) ON CONFLICT REPLACE
);
INSERT INTO Roles VALUES ('admin', 'admin', NULL), ('cashier', 'cashier', NULL), ('waiter', 'waiter', '2023-02-03T10:00:00.000');
INSERT INTO Permissions (id, "key", "value", roleId) VALUES
('1', 'canShowItems', 1, 'cashier'), ('2', 'canEditItems', 0, 'cashier'), ('3', 'canAddItems', 1, 'cashier'),
('4', 'canShowClients', 0, 'cashier'), ('5', 'canShowUsers', 1, 'admin'), ('6', 'canShowUsers', 0, 'waiter');

PRAGMA writable_schema = ON;
UPDATE sqlite_schema SET sql = replace(sql, '''Loss''', '''Loss'', ''GoodsTransfer''') WHERE name = 'Documents';
PRAGMA writable_schema = RESET;
PRAGMA user_version = 1;
