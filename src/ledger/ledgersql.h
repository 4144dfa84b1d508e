#pragma once
#include "data/databaseservice.h"
#include "records/documenttype.h"
#include <QByteArray>
#include <QStringList>
#include <initializer_list>

// Pieces of the queries that add up documents. In them `d` is a document, `l` a line of it and `p` the price of that line. They
// reckon as records/documentfigures.h does: a figure must equal the documents that it stands for. Who changes what they come to raises
// `carriedSumsVersion`.

/// Documents that count: confirmed and not deleted.
inline constexpr char countsSql[] = "d.submittedAt IS NOT NULL AND d.deletedAt IS NULL";

/// A query with its pieces in their places: `filledSql("SELECT {net} FROM …", {{"net", lineNetSql()}})`.
QByteArray filledSql(QByteArray sql, std::initializer_list<std::pair<const char *, QByteArray>> pieces);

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
    for (const DocumentRules &rules : documentRules)
        if (const int sign = std::invoke(rule, rules))
            sql += " WHEN '" + enumText(rules.type).toLatin1() + "' THEN " + QByteArray::number(sign);
    return sql + " ELSE 0 END";
}
