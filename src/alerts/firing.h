#pragma once
#include "data/databaseservice.h"
#include "records/reminders.h"

// Which alerts have come true, and what becomes of them. These run on a thread of the database, inside a task.

/// An alert that has come true, with what to say of it where it has no words of its own.
struct TrueAlert
{
    Alert alert;
    QString text = {};
};

/// Those whose time has come, in the order of their times.
QList<TrueAlert> findDueAlerts(DatabaseService &db, const QDateTime &now);
/// When the next one is due after that; an invalid time for none.
QDateTime findNextAlertTime(DatabaseService &db, const QDateTime &now);

/// Those that watch a client or an item of some documents, whose balance or stock is down to their value.
QList<TrueAlert> findReachedAlerts(DatabaseService &db, const QStringList &documentIds);

/// Stores a notification for each and that it has fired. What was changed or has fired since it was found is left out.
QList<Notification> fireAlerts(DatabaseService &db, const QList<TrueAlert> &found, const QDateTime &now);
