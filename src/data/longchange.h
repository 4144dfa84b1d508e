#pragma once
#include "data/readrecords.h"

/// A change in many tasks, so that no sale waits for it, that is whole or not at all even so.
///
/// Before it touches records it keeps their rows as they were, in the same database. What doesn't reach `finish` is undone: by `undo`,
/// by the next long change or, after a power cut, when the shop is opened again. A backup made meanwhile holds all that this needs.
class LongChange
{
public:
    /// Takes the place of one that is still under way.
    void begin(DatabaseService &db);
    /// Stands first in each task: gives up when the change has been undone, or another shop is open.
    void demandUnderWay(DatabaseService &db) const;
    /// Before records are changed, or stored with these new ids.
    template <class Record> void keep(DatabaseService &db, const QStringList &ids)
    {
        QList<Place> places{{Record::table, "id"}};
        forEachList<Record>([&](const auto &field) { places.append(Place{field.table, field.owner}); });
        keepRows(db, places, ids);
    }
    void finish(DatabaseService &db);
    void undo(DatabaseService &db); ///< nothing when it isn't under way any more

private:
    bool isUnderWay(DatabaseService &db) const;
    /// The first place is the records' own table.
    static void keepRows(DatabaseService &db, const QList<Place> &places, const QStringList &ids);

    QString m_id;
};

/// Undoes the long change that the end of the program has cut short.
void undoLongChange(DatabaseService &db);
