#pragma once
#include "data/databaseservice.h"

// A shift has no start of its own. To it belongs all that was confirmed after the end of the one before, up to its own end, which says
// which one it is. The open shift ends now.

/// That rule, as a condition on the table Documents. The shift's end stands at both places.
extern const char inShiftSql[];

/// The end before that of a shift; invalid for the first one.
QDateTime readShiftStart(DatabaseService &db, const QDateTime &end);

struct PeriodBounds
{
    QDateTime from; ///< may be missing
    QDateTime to;
};
/// From when to when a shift runs, as people are told: the first one since the shop has its program, unless its clock was ahead then.
PeriodBounds readShiftBounds(DatabaseService &db, const QDateTime &end);

// Clocks are put back, every autumn by an hour, and begin years ago when their battery is empty. Until they have caught up, what happens
// now has to stand behind what is stored.

/// The end that the open shift would get now. All that was confirmed since the last one lies before it.
QDateTime readOpenShiftEnd(DatabaseService &db, const QDateTime &now);
/// The moment in which something is confirmed now: never in a shift that is closed, nor before the shop was there. What else lies ahead
/// may have been dated by a clock that was ahead, and isn't followed.
QDateTime readConfirmationTime(DatabaseService &db, const QDateTime &now);

/// Whether one of some documents was confirmed in a shift that is closed.
bool isInClosedShift(DatabaseService &db, const QStringList &documentIds);

/// Belongs behind the deletion of a shift. A clock that was a year ahead when it was closed has dated all ahead that was confirmed since;
/// this takes place in the present again. What was made under the wrong clock itself stays, for the user to delete.
void returnToPresent(DatabaseService &db, const QDateTime &now);
