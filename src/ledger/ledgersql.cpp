#include "ledger/ledgersql.h"

QByteArray filledSql(QByteArray sql, std::initializer_list<std::pair<const char *, QByteArray>> pieces)
{
    for (const auto &[place, piece] : pieces)
        sql.replace('{' + QByteArray(place) + '}', piece);
    return sql;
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
    static const QByteArray sql = amountSql('(' + afterDiscountSql("p.value", "p.discount") + ") * l.quantity + l.rounding");
    return sql;
}

const QByteArray &lineNetSql()
{
    static const QByteArray sql = "CASE WHEN l.discount IS NULL THEN " + lineGrossSql() + " ELSE " +
                                  amountSql("computePriceAfterDiscount(" + lineGrossSql() + ", l.discount)") + " END";
    return sql;
}
