ALTER TABLE Items ADD COLUMN canChangeCost INTEGER NOT NULL DEFAULT 0;
ALTER TABLE Settings ADD COLUMN defaultSmartScale TEXT REFERENCES SmartScales(id) ON DELETE CASCADE;
ALTER TABLE Settings ADD COLUMN appScale REAL NOT NULL DEFAULT 1.0;

ALTER TABLE PrintStations RENAME COLUMN fontSize TO fontFactor;
PRAGMA writable_schema = ON;
UPDATE sqlite_schema SET sql = replace(sql, 'fontFactor INTEGER', 'fontFactor REAL') WHERE name = 'PrintStations';
PRAGMA writable_schema = RESET;
UPDATE PrintStations SET fontFactor = 1.5 WHERE id = 'kitchen';
UPDATE PrintStations SET fontFactor = 0.75 WHERE id = 'office';
PRAGMA user_version = 3;
