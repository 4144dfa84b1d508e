#include "data/longchange.h"

/// As an identifier, whatever a database from elsewhere says.
static QByteArray named(QByteArray name) { return '"' + name.replace('"', "\"\"") + '"'; }
static QByteArray copyOf(const QByteArray &table) { return named("Before_" + table); }

static bool isAnyUnderWay(DatabaseService &db)
{
    return db.selectWithArguments("SELECT 1 FROM sqlite_schema WHERE name = 'LongChange'").next();
}

bool LongChange::isUnderWay(DatabaseService &db) const
{
    return isAnyUnderWay(db) && db.selectWithArguments("SELECT 1 FROM LongChange WHERE id = ?", m_id).next();
}

void LongChange::begin(DatabaseService &db)
{
    undoLongChange(db);
    m_id = generateObjectId();
    db.execute("CREATE TABLE LongChange (id TEXT)");
    db.execute("CREATE TABLE ChangedPlaces (kind TEXT, name TEXT, owner TEXT, PRIMARY KEY (kind, name))");
    db.execute("CREATE TABLE ChangedRecords (kind TEXT, id TEXT, PRIMARY KEY (kind, id)) WITHOUT ROWID");
    db.execute("INSERT INTO LongChange VALUES (?)", m_id);
}

void LongChange::demandUnderWay(DatabaseService &db) const
{
    if (!isUnderWay(db))
        throw GivenUp();
}

void LongChange::keepRows(DatabaseService &db, const QList<Place> &places, const QStringList &ids)
{
    const QString kind = QString::fromLatin1(places.first().table);
    for (const Place &place : places) {
        const QByteArray table = place.table, copy = copyOf(table), owner = quoted(place.column);
        db.execute("INSERT OR IGNORE INTO ChangedPlaces VALUES (?, ?, ?)", kind, QString::fromLatin1(place.table),
                   QString::fromLatin1(place.column));
        if (db.changedRows() > 0)
            db.execute("CREATE TABLE " + copy + " AS SELECT rowid AS place, * FROM " + table + " WHERE FALSE");
        db.execute("INSERT INTO " + copy + " SELECT rowid, * FROM " + table + " WHERE " + owner +
                       " IN (SELECT value FROM json_each(?)) AND NOT EXISTS (SELECT 1 FROM ChangedRecords WHERE kind = ? AND id = " +
                       table + '.' + owner + ')',
                   ids, kind);
    }
    db.execute("INSERT OR IGNORE INTO ChangedRecords SELECT ?, value FROM json_each(?)", kind, ids);
}

/// The tables of which rows are kept, with the columns that name whose they are.
static QList<std::array<QByteArray, 3>> readPlaces(DatabaseService &db)
{
    QList<std::array<QByteArray, 3>> places;
    for (Statement row = db.selectWithArguments("SELECT kind, name, owner FROM ChangedPlaces"); row.next();)
        places.append({row.text(0).toUtf8(), row.text(1).toUtf8(), row.text(2).toUtf8()});
    return places;
}

static void forget(DatabaseService &db)
{
    for (const auto &[kind, table, owner] : readPlaces(db))
        db.execute("DROP TABLE " + copyOf(table));
    for (const char *table : {"ChangedRecords", "ChangedPlaces", "LongChange"})
        db.execute(QByteArray("DROP TABLE ") + table);
}

void LongChange::finish(DatabaseService &db)
{
    demandUnderWay(db);
    forget(db);
}

void LongChange::undo(DatabaseService &db)
{
    if (isUnderWay(db))
        undoLongChange(db);
}

/// Rows come back to their places, which tell their order. What somebody else has taken meanwhile, a place or a code, stays his.
static void putBack(DatabaseService &db, const QByteArray &table)
{
    QByteArray columns;
    for (Statement column =
             db.selectWithArguments("SELECT name FROM pragma_table_info(?) WHERE cid > 0", QString::fromUtf8("Before_" + table));
         column.next();)
        columns += ", " + named(column.text(0).toUtf8());
    db.execute("INSERT OR IGNORE INTO " + named(table) + " (rowid" + columns + ") SELECT CASE WHEN place IN (SELECT rowid FROM " +
               named(table) + ") THEN NULL ELSE place END AS free" + columns + " FROM " + copyOf(table) + " ORDER BY free IS NULL, place");
}

void undoLongChange(DatabaseService &db)
{
    if (!isAnyUnderWay(db))
        return;
    db.inTransaction([&] {
        const auto places = readPlaces(db);
        for (const auto &[kind, table, owner] : places)
            db.execute("DELETE FROM " + named(table) + " WHERE " + named(owner) + " IN (SELECT id FROM ChangedRecords WHERE kind = ?)",
                       QString::fromUtf8(kind));
        for (const auto &[kind, table, owner] : places)
            putBack(db, table);
        forget(db);
    });
}
