#include "ledger/ledgersql.h"

QDateTime readShiftStart(DatabaseService &db, const QDateTime &end)
{
    Statement row = db.selectWithArguments("SELECT " SHIFT_START_SQL, end);
    return row.next() && !row.isNull(0) ? parseDateTimeText(row.text(0)) : QDateTime();
}

/// Not by QDateTime: in the hour that comes twice it takes the same text for either of them.
static QDateTime behind(const QString &text)
{
    const QDateTime time = parseDateTimeText(text);
    const QDateTime next = QDateTime(time.date(), time.time(), Qt::UTC).addMSecs(1);
    return QDateTime(next.date(), next.time());
}

static QString readText(Statement row) { return row.next() ? row.text(0) : QString(); }
static QString readLastEnd(DatabaseService &db) { return readText(db.selectWithArguments("SELECT max(endDate) FROM Shifts")); }
static QString readLastConfirmation(DatabaseService &db)
{
    return readText(db.selectWithArguments("SELECT max(submittedAt) FROM Documents"));
}

QDateTime readOpenShiftEnd(DatabaseService &db, const QDateTime &now)
{
    const QString text = toDateTimeText(now), end = readLastEnd(db), last = readLastConfirmation(db);
    return text > end && text >= last ? now : behind(std::max(end, last));
}

QDateTime readConfirmationTime(DatabaseService &db, const QDateTime &now)
{
    const QString end = readLastEnd(db);
    return toDateTimeText(now) > end ? now : behind(std::max(end, readLastConfirmation(db)));
}

QByteArray amountSql(const QByteArray &money)
{
    return "round((" + money + ") * 1000.000000000001) / 1000"; // the engine's round(x, 3) is ten times slower, and rounds 1.0005 down
}

QByteArray afterDiscountSql(const QByteArray &money, const QByteArray &discount)
{
    return "CASE WHEN " + discount + " IS NULL THEN " + money + " ELSE computePriceAfterDiscount(" + money + ", " + discount + ") END";
}

const QByteArray &lineGrossSql()
{
    static const QByteArray sql = amountSql('(' + afterDiscountSql("p.value", "p.discount") + ") * l.quantity");
    return sql;
}

const QByteArray &lineNetSql()
{
    static const QByteArray sql = "CASE WHEN l.discount IS NULL THEN " + lineGrossSql() + " ELSE " +
                                  amountSql("computePriceAfterDiscount(" + lineGrossSql() + ", l.discount)") + " END";
    return sql;
}
