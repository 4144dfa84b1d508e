#include "ledger/shifts.h"

#define SHIFT_START_SQL "(SELECT max(endDate) FROM Shifts WHERE endDate < ?)" ///< none: it reaches back to the first document
const char inShiftSql[] = "Documents.submittedAt <= ? AND Documents.submittedAt > ifnull(" SHIFT_START_SQL ", '0')";

static QString readText(Statement row) { return row.next() ? row.text(0) : QString(); }
static QDateTime readTime(Statement row)
{
    const QString text = readText(std::move(row));
    return text.isEmpty() ? QDateTime() : parseDateTimeText(text);
}

QDateTime readShiftStart(DatabaseService &db, const QDateTime &end)
{
    return readTime(db.selectWithArguments("SELECT " SHIFT_START_SQL, end));
}

PeriodBounds readShiftBounds(DatabaseService &db, const QDateTime &end)
{
    QDateTime start = readShiftStart(db, end);
    if (!start.isValid())
        start = readTime(db.selectWithArguments("SELECT createdAt FROM Settings"));
    return {start < end ? start : QDateTime(), end};
}

static QString readLastEnd(DatabaseService &db) { return readText(db.selectWithArguments("SELECT max(endDate) FROM Shifts")); }
/// Without what is deleted: it may have been dated ahead.
static QString readLastConfirmation(DatabaseService &db)
{
    return readText(db.selectWithArguments("SELECT max(submittedAt) FROM Documents WHERE deletedAt IS NULL"));
}

/// No clock is right that stands before the day on which the shop was set up.
static bool isBeforeShop(DatabaseService &db, const QString &time)
{
    return db.selectWithArguments("SELECT 1 FROM Settings WHERE createdAt > ?", time).next();
}

QDateTime readOpenShiftEnd(DatabaseService &db, const QDateTime &now)
{
    const QString text = toDateTimeText(now), end = readLastEnd(db), last = readLastConfirmation(db);
    return text > end && text >= last ? now : momentBehind(std::max(end, last));
}

QDateTime readConfirmationTime(DatabaseService &db, const QDateTime &now)
{
    const QString text = toDateTimeText(now), end = readLastEnd(db), last = readLastConfirmation(db);
    return text > end && (text >= last || !isBeforeShop(db, text)) ? now : momentBehind(std::max(end, last));
}

bool isInClosedShift(DatabaseService &db, const QStringList &documentIds)
{
    return db
        .selectWithArguments("SELECT 1 FROM Documents WHERE id IN (SELECT value FROM json_each(?)) AND submittedAt <= ? LIMIT 1",
                             documentIds, readLastEnd(db))
        .next();
}

void returnToPresent(DatabaseService &db, const QDateTime &now)
{
    QString last = readLastEnd(db);
    if (last > toDateTimeText(now) || isBeforeShop(db, toDateTimeText(now)))
        return;
    // What was confirmed together, as a bill with its payment, stays together, and all of it in its order.
    QList<std::pair<QString, QString>> moments;
    for (Statement row = db.selectWithArguments("SELECT submittedAt, max(date) FROM Documents WHERE submittedAt > ?1 AND date <= ?1"
                                                " GROUP BY submittedAt ORDER BY submittedAt",
                                                now);
         row.next();)
        moments.append({row.text(0), row.text(1)});
    for (const auto &[ahead, date] : std::as_const(moments)) {
        last = date > last ? date : toDateTimeText(momentBehind(last));
        db.execute("UPDATE Documents SET submittedAt = ? WHERE submittedAt IS ? AND date <= ?", last, ahead, now);
    }
}
