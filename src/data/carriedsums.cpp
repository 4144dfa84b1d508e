#include "data/carriedsums.h"
#include "data/databaseservice.h"
#include <QMap>
#include <QScopeGuard>
#include <QtDebug>
#include <algorithm>

// A sum holds the documents before `upTo`: of stock by their ids, of money by their confirmation. While it is being added up it has a
// `run` in place of a value, and a change that this may have missed takes it away like a finished one. Steps stay for ever, so that a
// change of what is old, or a question about it, finds a sum not far before.
static constexpr char ofEach[] = R"(
    owner TEXT NOT NULL,
    upTo TEXT NOT NULL,
    inventory TEXT NOT NULL,
    run TEXT,
    isStep INTEGER,
    "value" REAL,
    latest TEXT,
    counted TEXT,
    PRIMARY KEY (owner, upTo, inventory)
)";
static constexpr std::pair<const char *, const char *> tables[] = {
    {"CarriedStock", ofEach},   // of items
    {"CarriedClients", ofEach}, // in no inventory
    {"CarriedAccounts", R"(
    upTo TEXT NOT NULL,
    account TEXT NOT NULL,
    run TEXT,
    isStep INTEGER,
    "value" REAL,
    PRIMARY KEY (upTo, account)
)"},
};

/// What depends on the rows of a table, written for a row `$`.
struct Watched
{
    const char *table, *columns, *outdated;
};
static constexpr Watched watchedTables[] = {
    {"Documents", "id, type, date, inventoryDate, submittedAt, deletedAt, inventory, client, discount, toFundAccount",
     R"(
    DELETE FROM CarriedStock WHERE owner IN (SELECT itemId FROM DocumentItems WHERE documentId = $.id) AND upTo > $.id;
    DELETE FROM CarriedClients WHERE owner = $.client AND upTo > $.submittedAt;
    DELETE FROM CarriedAccounts WHERE upTo > $.submittedAt AND EXISTS (SELECT 1 FROM Payments WHERE voucherId = $.id);)"},
    {"DocumentItems", "id, itemId, documentId, inventory, quantity, rounding, effectivePrice, discount", R"(
    DELETE FROM CarriedStock WHERE owner = $.itemId AND upTo > $.documentId;
    DELETE FROM CarriedClients WHERE owner = (SELECT client FROM Documents WHERE id = $.documentId)
        AND upTo > (SELECT submittedAt FROM Documents WHERE id = $.documentId);)"},
    {"ItemPrices", "id, \"value\", discount, itemId", R"(
    DELETE FROM CarriedClients WHERE owner = (SELECT client FROM Documents WHERE id = (SELECT documentId FROM DocumentItems WHERE id = $.itemId))
        AND upTo > (SELECT submittedAt FROM Documents WHERE id = (SELECT documentId FROM DocumentItems WHERE id = $.itemId));)"},
    {"Payments", "id, \"value\", fundAccount, voucherId", R"(
    DELETE FROM CarriedClients WHERE owner = (SELECT client FROM Documents WHERE id = $.voucherId)
        AND upTo > (SELECT submittedAt FROM Documents WHERE id = $.voucherId);
    DELETE FROM CarriedAccounts WHERE upTo > (SELECT submittedAt FROM Documents WHERE id = $.voucherId);)"}};

/// The texts of all parts by their names, as the engine keeps them.
static QMap<QByteArray, QByteArray> makeParts()
{
    QMap<QByteArray, QByteArray> parts;
    for (const auto &[name, columns] : tables)
        parts[name] = QByteArray("CREATE TABLE ") + name + " ( -- version " + QByteArray::number(carriedSumsVersion) + columns + ")";
    const auto addTrigger = [&](const Watched &watched, const QByteArray &name, const QByteArray &event, const QByteArray &work) {
        const QByteArray whole = QByteArray("Carried_") + watched.table + '_' + name;
        parts[whole] = "CREATE TRIGGER " + whole + ' ' + event + " ON " + watched.table + work + "\nEND";
    };
    QByteArray everything;
    for (const auto &[name, columns] : tables)
        everything += QByteArray("\n    DELETE FROM ") + name + ';';
    for (const Watched &watched : watchedTables) {
        const auto outdatedBy = [&](const char *row) { return QByteArray(watched.outdated).replace('$', row); };
        addTrigger(watched, "insert", "AFTER INSERT", "\nBEGIN" + outdatedBy("new"));
        addTrigger(watched, "delete", "AFTER DELETE", "\nBEGIN" + outdatedBy("old"));
        addTrigger(watched, "update", QByteArray("AFTER UPDATE OF ") + watched.columns, "\nBEGIN" + outdatedBy("old") + outdatedBy("new"));
    }
    // The table deletes the document whose number another one takes, and the engine says nothing of that.
    for (const auto &[name, event] : {std::pair("replace", "BEFORE INSERT"), std::pair("renumber", "BEFORE UPDATE OF number, type")})
        addTrigger(watchedTables[0], name, event,
                   "\nWHEN EXISTS (SELECT 1 FROM Documents WHERE number = new.number AND type = new.type AND id <> new.id)\nBEGIN" +
                       everything);
    return parts;
}

static QMap<QByteArray, QByteArray> readParts(DatabaseService &db)
{
    QMap<QByteArray, QByteArray> parts;
    for (Statement row =
             db.selectWithArguments("SELECT name, sql FROM sqlite_schema WHERE type IN ('table', 'trigger') AND name GLOB 'Carried*'");
         row.next();)
        parts[row.text(0).toUtf8()] = row.text(1).toUtf8();
    return parts;
}

static const QMap<QByteArray, QByteArray> &ownParts()
{
    static const QMap<QByteArray, QByteArray> parts = makeParts();
    return parts;
}

static void makeCarriedSums(DatabaseService &db)
{
    for (const QByteArray &sql : ownParts()) // tables come first
        db.execute(sql);
}

void bringCarriedSumsUpToDate(DatabaseService &db)
{
    if (readParts(db) == ownParts())
        return;
    db.inTransaction([&] {
        dropCarriedSums(db);
        makeCarriedSums(db);
    });
}

void dropCarriedSums(DatabaseService &db)
{
    const QMap<QByteArray, QByteArray> parts = readParts(db);
    for (const char *kind : {"TRIGGER", "TABLE"})
        for (auto part = parts.begin(); part != parts.end(); ++part)
            if (part->startsWith(QByteArray("CREATE ") + kind))
                db.execute(QByteArray("DROP ") + kind + " \"" + part.key() + '"');
}

static bool isDamaged(DatabaseService &db, const char *table)
{
    try {
        return db.selectWithArguments("SELECT 1 FROM pragma_quick_check(?) WHERE quick_check <> 'ok'", QString::fromLatin1(table)).next();
    } catch (const DatabaseError &error) {
        if (error.code() != SQLITE_CORRUPT)
            throw;
        return true;
    }
}

bool replaceDamagedSums(DatabaseService &db)
{
    if (std::none_of(std::begin(tables), std::end(tables), [&](const auto &table) { return isDamaged(db, table.first); }))
        return false;
    qWarning("%s: the carried sums are damaged and made anew", qUtf8Printable(db.path()));
    const bool isReadOnly = db.isReadOnly();
    db.setReadOnly(false);
    const auto restore = qScopeGuard([&] { db.setReadOnly(isReadOnly); });
    db.inTransaction([&] {
        // The engine reads a table that it drops. So only its name goes, and its pages lie idle.
        db.execute("PRAGMA writable_schema = 1");
        db.execute("DELETE FROM sqlite_schema WHERE 'Carried' IN (substr(name, 1, 7), substr(tbl_name, 1, 7))");
        db.execute("PRAGMA writable_schema = RESET");
        makeCarriedSums(db);
    });
    return true;
}

bool isOfCarriedSums(const QByteArray &table) { return table.startsWith("Carried"); }
