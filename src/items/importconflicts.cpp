#include "items/importconflicts.h"
#include <QSet>

/// An item without codes is known by its name. Of several with one name each stands for one of the shop's.
static void findSameNames(DatabaseService &db, QList<ImportEntry> &entries)
{
    QStringList names;
    QSet<QString> known;
    for (const ImportEntry &entry : std::as_const(entries)) {
        known << entry.conflictId << entry.deletedId;
        if (entry.codes.isEmpty())
            names.append(entry.name);
    }
    QHash<QString, QStringList> owners, deletedOwners;
    for (Statement row = db.selectWithArguments(
             "SELECT name, id, deletedAt IS NULL FROM Items WHERE name IN (SELECT value FROM json_each(?)) ORDER BY rowid", names);
         row.next();)
        if (const QString id = row.text(1); !known.contains(id))
            (row.integer(2) ? owners : deletedOwners)[row.text(0)].append(id);
    const auto take = [](QHash<QString, QStringList> &from, const QString &name) {
        const auto found = from.find(name);
        return found == from.end() || found->isEmpty() ? QString() : found->takeFirst();
    };
    for (ImportEntry &entry : entries) {
        if (!entry.codes.isEmpty() || !entry.conflictId.isEmpty() || !entry.deletedId.isEmpty())
            continue;
        if (!entry.isDeleted)
            entry.conflictId = take(owners, entry.name);
        if (entry.conflictId.isEmpty())
            entry.deletedId = take(deletedOwners, entry.name);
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

    QSet<QString> returned;
    const auto bringBack = [&](ImportEntry &entry, const QString &id) {
        if (id.isEmpty() || !entry.conflictId.isEmpty() || !entry.deletedId.isEmpty() || returned.contains(id))
            return;
        entry.deletedId = id;
        returned.insert(id);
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
    findSameNames(db, entries);
}
