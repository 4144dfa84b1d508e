#pragma once
#include "data/databaseservice.h"

/// A name as people read it, in capitals: older imports have left blanks around some.
QString readName(const QString &name);
/// The same of what is shown in place of a stored name.
QString readShownName(const QString &name);

enum class ImportChoice { Skip, Duplicate, Replace };

/// An item of a file that is imported, and what the shop has of it already.
struct ImportEntry
{
    int number = 0;
    QString name;
    QString unit; ///< as `readName` reads it
    QStringList codes;
    QStringList notes;
    bool isDeleted = false;                   ///< in the shop of the file
    QString deletedId;                        ///< of an item that the shop has deleted, and that comes back with what the file says
    QString conflictId;                       ///< of an item of the shop that has one of the codes, or else the name
    bool isUnclear = false;                   ///< others may mean that item, or it may be another one: it replaces none
    ImportChoice choice = ImportChoice::Skip; ///< what is to become of it then

    /// What another shop has deleted says nothing about an item that this one sells.
    bool needsChoice() const { return !conflictId.isEmpty() && !isDeleted; }
    /// A new item is a duplicate of none.
    ImportChoice becomes() const { return conflictId.isEmpty() ? ImportChoice::Duplicate : isDeleted ? ImportChoice::Skip : choice; }
};

/// Finds out which entries the shop has already. Only reads.
void findConflicts(DatabaseService &db, QList<ImportEntry> &entries);
