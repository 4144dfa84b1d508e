#include "items/importconflicts.h"
#include <QSet>

QString readName(const QString &name) { return name.trimmed().toUpper(); }

/// An item without codes is known by its name and its unit. With `anyUnit` by its name alone, as units get other names; where several
/// are called so, it is then unclear which one is meant.
static void findSameNames(DatabaseService &db, QList<ImportEntry> &entries, bool anyUnit)
{
    const auto isOpen = [](const ImportEntry &entry) {
        return entry.codes.isEmpty() && entry.conflictId.isEmpty() && entry.deletedId.isEmpty();
    };
    QStringList names;
    QSet<QString> known;
    QHash<QString, int> inFile, inShop;
    for (const ImportEntry &entry : std::as_const(entries)) {
        known << entry.conflictId << entry.deletedId;
        inFile[entry.name] += !entry.isDeleted;
        if (isOpen(entry))
            names.append(entry.name);
    }
    struct Owner
    {
        QString id, unit;
    };
    QHash<QString, QList<Owner>> owners, deletedOwners;
    for (Statement row = db.selectWithArguments("SELECT Items.name, Items.id, Items.deletedAt IS NULL, Units.name FROM Items"
                                                " LEFT JOIN Units ON Units.id = unit"
                                                " WHERE Items.name IN (SELECT value FROM json_each(?)) ORDER BY Items.rowid",
                                                names);
         row.next();) {
        const bool isThere = row.integer(2) != 0;
        inShop[row.text(0)] += isThere;
        if (const QString id = row.text(1); !known.contains(id))
            (isThere ? owners : deletedOwners)[row.text(0)].append({id, readName(row.text(3))});
    }
    for (ImportEntry &entry : entries) {
        if (!isOpen(entry))
            continue;
        const auto isSame = [&](const Owner &owner) { return anyUnit || owner.unit == entry.unit; };
        const bool isOnly = inFile[entry.name] <= 1 && inShop[entry.name] <= 1;
        const QList<Owner> &there = owners[entry.name];
        if (const auto found = std::find_if(there.begin(), there.end(), isSame); !entry.isDeleted && found != there.end()) {
            entry.conflictId = found->id;
            entry.isUnclear = anyUnit ? !isOnly : std::count_if(found, there.end(), isSame) > 1;
            continue;
        }
        if (anyUnit && !isOnly)
            continue;
        QList<Owner> &deleted = deletedOwners[entry.name];
        if (const auto found = std::find_if(deleted.begin(), deleted.end(), isSame); found != deleted.end()) {
            entry.deletedId = found->id;
            deleted.erase(found);
        }
    }
}

/// One item of the shop answers one entry: of several with its codes the first that is called like it.
static void separateRivals(DatabaseService &db, QList<ImportEntry> &entries)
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
        const auto first = std::find_if(of->begin(), of->end(), [&](const ImportEntry *entry) {
            return !entry->codes.isEmpty() && entry->name == item.text(0) &&
                   (entry->unit.isEmpty() || entry->unit == readName(item.text(1)));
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
    findSameNames(db, entries, false);
    findSameNames(db, entries, true);
    separateRivals(db, entries);
}
