ALTER TABLE Settings ADD COLUMN notificationSounds REAL NOT NULL DEFAULT 1.0;
ALTER TABLE Settings ADD COLUMN infoSounds REAL NOT NULL DEFAULT 1.0;
ALTER TABLE Settings ADD COLUMN successSounds REAL NOT NULL DEFAULT 1.0;
ALTER TABLE Settings ADD COLUMN warningSounds REAL NOT NULL DEFAULT 1.0;
ALTER TABLE Settings ADD COLUMN errorSounds REAL NOT NULL DEFAULT 1.0;
ALTER TABLE Settings ADD COLUMN dangerousSounds REAL NOT NULL DEFAULT 1.0;

PRAGMA writable_schema = ON;
UPDATE sqlite_schema SET sql = replace(sql, '"Roles2"', 'Roles') WHERE name = 'Permissions';
PRAGMA writable_schema = RESET;
INSERT INTO Permissions (id, "key", "value", roleId) VALUES
('7', 'canShowReports', 1, 'cashier'), ('8', 'canShowReports', 1, 'admin');
PRAGMA user_version = 4;
