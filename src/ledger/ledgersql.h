#pragma once
#include "data/databaseservice.h"
#include "records/documenttype.h"
#include <QByteArray>
#include <QStringList>

// Pieces of the queries that add up documents. In them `d` is a document, `l` a line of it and `p` the price of that line. They
// reckon as records/documentfigures.h does: a figure must equal the documents that it stands for.

/// Documents that count: confirmed and not deleted.
inline constexpr char countsSql[] = "d.submittedAt IS NOT NULL AND d.deletedAt IS NULL";

// The one rule of what belongs to a shift: all that was confirmed after the end before, up to its own.
#define SHIFT_START_SQL "(SELECT max(endDate) FROM Shifts WHERE endDate < ?)" ///< none: it reaches back to the first document
/// The shift's end stands at both places.
inline constexpr char inShiftSql[] = "Documents.submittedAt <= ? AND Documents.submittedAt > ifnull(" SHIFT_START_SQL ", '0')";
/// The end before that of a shift; invalid for the first one.
QDateTime readShiftStart(DatabaseService &db, const QDateTime &end);

// Clocks are put back, every autumn by an hour. Until they have caught up, what happens now has to stand behind what is stored.

/// The end that the open shift would get now. All that was confirmed since the last one lies before it.
QDateTime readOpenShiftEnd(DatabaseService &db, const QDateTime &now);
/// The moment in which something is confirmed now: never in a shift that is closed.
QDateTime readConfirmationTime(DatabaseService &db, const QDateTime &now);

inline constexpr char priceOfLineSql[] = "LEFT JOIN ItemPrices p ON p.id = l.effectivePrice";

/// Rounded as toAmount() does it.
QByteArray amountSql(const QByteArray &money);
/// `money` less the discount that stands in a column.
QByteArray afterDiscountSql(const QByteArray &money, const QByteArray &discount);

const QByteArray &lineGrossSql();
const QByteArray &lineNetSql();

/// The types that a condition holds for, in brackets: "d.type IN " + typesSql(&DocumentRules::isBill).
template <class Condition> QByteArray typesSql(Condition condition)
{
    QStringList names;
    for (const DocumentType type : documentTypesWhere(condition))
        names.append(u'\'' + enumText(type) + u'\'');
    return '(' + names.join(u',').toLatin1() + ')';
}

/// What the table of types says about the type of `d`, as a number.
template <class Rule> QByteArray signSql(Rule rule)
{
    QByteArray sql = "CASE d.type";
    for (size_t i = 0; i < documentRules.size(); ++i)
        if (const int sign = std::invoke(rule, documentRules[i]))
            sql += " WHEN '" + enumText(DocumentType(i)).toLatin1() + "' THEN " + QByteArray::number(sign);
    return sql + " ELSE 0 END";
}
