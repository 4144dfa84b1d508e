#include "items/importconflicts.h"
#include <QSet>

QString readName(const QString &name) { return name.trimmed().toUpper(); }
QString readShownName(const QString &name) { return readName(qtTrId(name.toUtf8().constData())); }

/// One name for each that the shop's units are called by: the stored ones, and those that people see.
static QHash<QString, QString> readUnits(DatabaseService &db)
{
    QHash<QString, QString> units;
    for (Statement row = db.selectWithArguments("SELECT name FROM Units WHERE deletedAt IS NULL ORDER BY rowid"); row.next();) {
        const QString stored = readName(row.text(0)), shown = readShownName(row.text(0));
        const QString name = units.value(stored, units.value(shown, stored));
        units.insert(stored, name);
        units.insert(shown, name);
    }
    return units;
}

/// An item whose codes nobody has is known by its name and its unit. With `anyUnit` by its name alone, as units get other names: one that the
/// shop doesn't know may be its own, but a carton is no piece. Where several are called so, it is then unclear which one is meant. New codes
/// are corrected ones only where it is the one item that is called so here and there; else they are of one more article.
static void findSameNames(DatabaseService &db, QList<ImportEntry> &entries, const QHash<QString, QString> &units, bool anyUnit)
{
    const auto isOpen = [&](const ImportEntry &entry) {
        return !entry.isUnclear && entry.conflictId.isEmpty() && entry.deletedId.isEmpty() &&
               (entry.codes.isEmpty() || !(anyUnit || entry.isDeleted));
    };
    const auto fullName = [&](const QString &name, const QString &unit) { return std::pair(name, anyUnit ? QString() : unit); };
    using FullName = std::pair<QString, QString>;
    QStringList names;
    QSet<QString> known;
    QHash<FullName, int> inFile, inShop;
    for (const ImportEntry &entry : std::as_const(entries)) {
        if (!entry.isUnclear)
            known << entry.conflictId << entry.deletedId;
        inFile[fullName(entry.name, entry.unit)] += !entry.isDeleted;
        if (isOpen(entry))
            names.append(entry.name);
    }
    QHash<FullName, QStringList> owners, deletedOwners;
    QSet<QString> unitless;
    // Older imports have left blanks around names; 160 is the one that doesn't break.
    for (Statement row = db.selectWithArguments("SELECT trim(Items.name, char(9, 10, 13, 32, 160)) AS itemName, Items.id,"
                                                " Items.deletedAt IS NULL, Units.name FROM Items LEFT JOIN Units ON Units.id = unit"
                                                " WHERE itemName IN (SELECT value FROM json_each(?))"
                                                " ORDER BY Items.deletedAt DESC, Items.rowid",
                                                names);
         row.next();) {
        const QString unit = readName(row.text(3));
        const FullName name = fullName(row.text(0), units.value(unit, unit));
        const bool isThere = row.integer(2) != 0;
        inShop[name] += isThere;
        if (const QString id = row.text(1); !known.contains(id))
            (isThere ? owners : deletedOwners)[name].append(id);
        if (row.isNull(3))
            unitless.insert(row.text(1));
    }
    for (ImportEntry &entry : entries) {
        if (!isOpen(entry))
            continue;
        const FullName name = fullName(entry.name, entry.unit);
        const bool hasCodes = !entry.codes.isEmpty(), isOnly = inFile[name] <= 1 && inShop[name] <= 1;
        if (hasCodes && !isOnly)
            continue;
        const auto named = [&](QStringList ids) {
            if (anyUnit && units.contains(entry.unit))
                ids.removeIf([&](const QString &id) { return !unitless.contains(id); });
            return ids;
        };
        if (const QStringList there = named(owners.value(name)); !entry.isDeleted && !there.isEmpty()) {
            entry.conflictId = there.first();
            entry.isUnclear = anyUnit ? !isOnly : there.size() > 1;
            continue;
        }
        const QStringList deleted = named(deletedOwners.value(name));
        if (deleted.isEmpty() || (hasCodes && deleted.size() > 1))
            continue;
        if (anyUnit && !isOnly) {
            entry.isUnclear = true;
            continue;
        }
        entry.deletedId = entry.isDeleted ? deleted.last() : deleted.first(); // an export has the older ones as well
        deletedOwners[name].removeOne(entry.deletedId);
    }
}

/// A code may have slipped into the row of another item, which would get its stock.
static void doubtForeignCodes(DatabaseService &db, QList<ImportEntry> &entries, const QHash<QString, QString> &units)
{
    QStringList names;
    for (const ImportEntry &entry : std::as_const(entries))
        if (!entry.codes.isEmpty())
            names.append(entry.name);
    QHash<std::pair<QString, QString>, QStringList> namesakes;
    for (Statement row = db.selectWithArguments("SELECT name, Items.id, (SELECT Units.name FROM Units WHERE Units.id = unit) FROM Items"
                                                " WHERE name IN (SELECT value FROM json_each(?))",
                                                names);
         row.next();) {
        const QString unit = readName(row.text(2));
        namesakes[{row.text(0), units.value(unit, unit)}].append(row.text(1));
    }
    for (ImportEntry &entry : entries) {
        const QString id = entry.needsChoice() ? entry.conflictId : entry.deletedId;
        const QStringList same = namesakes.value({entry.name, entry.unit});
        if (entry.codes.isEmpty() || id.isEmpty() || same.isEmpty() || same.contains(id))
            continue;
        entry.isUnclear = true;
        entry.deletedId.clear();
    }
}

/// One item of the shop answers one entry: of several with its codes the first that is called like it.
static void separateRivals(DatabaseService &db, QList<ImportEntry> &entries, const QHash<QString, QString> &units)
{
    QHash<QString, QList<ImportEntry *>> rivals;
    for (ImportEntry &entry : entries)
        if (const QString id = entry.needsChoice() ? entry.conflictId : entry.deletedId; !id.isEmpty())
            rivals[id].append(&entry);
    for (auto of = rivals.cbegin(); of != rivals.cend(); ++of) {
        if (of->size() < 2)
            continue;
        Statement item = db.selectWithArguments(
            "SELECT Items.name, Units.name FROM Items LEFT JOIN Units ON Units.id = unit WHERE Items.id = ?", of.key());
        item.next();
        const QString unit = readName(item.text(1));
        const auto first = std::find_if(of->begin(), of->end(), [&](const ImportEntry *entry) {
            return !entry->codes.isEmpty() && entry->name == item.text(0).trimmed() &&
                   (entry->unit.isEmpty() || entry->unit == units.value(unit, unit));
        });
        for (auto other = of->begin(); other != of->end(); ++other)
            if (other != first) {
                (*other)->isUnclear = true;
                (*other)->deletedId.clear();
            }
    }
}

void findConflicts(DatabaseService &db, QList<ImportEntry> &entries)
{
    QStringList codes, notes;
    for (const ImportEntry &entry : std::as_const(entries)) {
        codes += entry.codes;
        notes += entry.notes;
    }
    // No two items have a code or a note in common, not even deleted ones.
    QHash<QString, QString> owners, deletedOwners, deletedOwnersOfNotes;
    for (
        Statement row = db.selectWithArguments(
            "SELECT code, itemId, deletedAt IS NULL FROM Codes JOIN Items ON Items.id = itemId WHERE code IN (SELECT value FROM json_each(?))",
            codes);
        row.next();)
        (row.integer(2) ? owners : deletedOwners).insert(row.text(0), row.text(1));
    for (
        Statement row = db.selectWithArguments(
            "SELECT note, itemId FROM ItemNotes JOIN Items ON Items.id = itemId WHERE deletedAt IS NOT NULL AND note IN (SELECT value FROM json_each(?))",
            notes);
        row.next();)
        deletedOwnersOfNotes.insert(row.text(0), row.text(1));

    const auto bringBack = [](ImportEntry &entry, const QString &id) {
        if (entry.conflictId.isEmpty() && entry.deletedId.isEmpty())
            entry.deletedId = id;
    };
    for (ImportEntry &entry : entries) {
        for (const QString &code : std::as_const(entry.codes))
            if (entry.conflictId.isEmpty())
                entry.conflictId = owners.value(code);
        for (const QString &code : std::as_const(entry.codes))
            bringBack(entry, deletedOwners.value(code));
        for (const QString &note : std::as_const(entry.notes))
            bringBack(entry, deletedOwnersOfNotes.value(note));
    }
    const QHash<QString, QString> units = readUnits(db);
    for (ImportEntry &entry : entries)
        entry.unit = units.value(entry.unit, entry.unit);
    doubtForeignCodes(db, entries, units);
    findSameNames(db, entries, units, false);
    findSameNames(db, entries, units, true);
    separateRivals(db, entries, units);

    QSet<std::pair<QString, QString>> rows; // without codes the next import couldn't tell a new one from its namesake
    for (ImportEntry &entry : entries)
        if (entry.codes.isEmpty()) {
            const std::pair name(entry.name, entry.unit);
            if (entry.conflictId.isEmpty() && entry.deletedId.isEmpty())
                entry.isUnclear |= rows.contains(name);
            rows.insert(name);
        }
}
