#include "ledger/salesfigures.h"
#include "data/columns.h"
#include "ledger/balances.h"
#include "ledger/ledgersql.h"
#include "records/money.h"

/// Sales add, their returns take away.
static int salesSign(const DocumentRules &rules) { return rules.isSaleOrReturn() ? -rules.clientSign : 0; }

/// The sales of a period from ?1 to ?2, by the index of types and dates.
static const QByteArray &salesOfPeriod()
{
    static const QByteArray sql =
        " WHERE d.type IN " + typesSql(salesSign) + " AND d.date >= ifnull(?1, '') AND d.date <= ifnull(?2, '~') AND " + countsSql;
    return sql;
}

SalesSummary readSalesSummary(DatabaseService &db, const QDateTime &from, const QDateTime &to)
{
    static const QByteArray sql = "SELECT hour, count(*), sum(sign * " + amountSql(afterDiscountSql("subtotal", "discount")) +
                                  "), sum(sign * cost) FROM ("
                                  "SELECT substr(d.submittedAt, 1, 13) AS hour, " +
                                  signSql(salesSign) + " AS sign, d.discount, " + amountSql("total(" + lineNetSql() + ")") +
                                  " AS subtotal,"
                                  " total(" +
                                  amountSql("l.costPrice * l.quantity") +
                                  ") AS cost FROM Documents d LEFT JOIN DocumentItems l ON l.documentId = d.id " + priceOfLineSql +
                                  salesOfPeriod() + " GROUP BY d.id) GROUP BY hour ORDER BY hour";
    SalesSummary summary;
    double cost = 0;
    for (Statement row = db.selectWithArguments(sql, from, to); row.next();) {
        summary.points.append({parseDateTimeText(row.text(0) + QStringLiteral(":00:00")), toAmount(row.real(2))});
        summary.documentsCount += int(row.integer(1));
        summary.netTotal += row.real(2);
        cost += row.real(3);
    }
    summary.netTotal = toAmount(summary.netTotal);
    summary.profit = toAmount(summary.netTotal - cost);
    summary.margin = markupOf(summary.netTotal, toAmount(cost));
    return summary;
}

QList<TopProductEntry> readTopProducts(DatabaseService &db, const QDateTime &from, const QDateTime &to, int count)
{
    static const QByteArray sql =
        "WITH discounted AS MATERIALIZED (SELECT id, " + afterDiscountSql("subtotal", "discount") +
        " / subtotal AS part FROM ("
        "SELECT d.id, d.discount, total(" +
        lineNetSql() + ") AS subtotal FROM Documents d JOIN DocumentItems l ON l.documentId = d.id " + priceOfLineSql + salesOfPeriod() +
        " AND d.discount IS NOT NULL GROUP BY d.id) WHERE subtotal <> 0), top AS MATERIALIZED ("
        "SELECT l.itemId, l.name, total(" +
        signSql(salesSign) + " * l.quantity) AS quantity, total(" + signSql(salesSign) + " * " + lineNetSql() +
        " * ifnull(discounted.part, 1)) AS net"
        " FROM Documents d JOIN DocumentItems l ON l.documentId = d.id " +
        priceOfLineSql + " LEFT JOIN discounted ON discounted.id = d.id" + salesOfPeriod() +
        " GROUP BY l.itemId ORDER BY net DESC LIMIT ?3)"
        " SELECT itemId, ifnull(Items.name, top.name), quantity, net FROM top LEFT JOIN Items ON Items.id = itemId ORDER BY net DESC";
    QList<TopProductEntry> products;
    for (Statement row = db.selectWithArguments(sql, from, to, count); row.next();)
        products.append({row.text(0), row.text(1), row.real(2), toAmount(row.real(3))});
    return products;
}

double readTotalExpenses(DatabaseService &db, const QDateTime &from, const QDateTime &to)
{
    Statement row = db.selectWithArguments(
        "SELECT total(Payments.value) FROM Expenses JOIN Documents d ON d.id = Expenses.voucher JOIN Payments ON Payments.voucherId = d.id"
        " WHERE Expenses.deletedAt IS NULL AND d.deletedAt IS NULL AND Expenses.createdAt >= ifnull(?, '') AND Expenses.createdAt <= ifnull(?, '~')",
        from, to);
    row.next();
    return toAmount(row.real(0));
}

UserFigures readUserFigures(DatabaseService &db, const QString &userId, const QDateTime &from, const QDateTime &to)
{
    static const QByteArray sql =
        "SELECT count(*), total(sign * (" + amountSql(afterDiscountSql("subtotal", "discount")) +
        " - cost)) FROM ("
        "SELECT CASE WHEN d.submittedAt IS NULL THEN 0 ELSE " +
        signSql(salesSign) + " END AS sign, d.discount, " + amountSql("total(" + lineNetSql() + ")") +
        " AS subtotal,"
        " total(" +
        amountSql("l.costPrice * l.quantity") + ") AS cost FROM Documents d LEFT JOIN DocumentItems l ON l.documentId = d.id " +
        priceOfLineSql +
        " WHERE d.\"by\" = ? AND d.deletedAt IS NULL AND d.date >= ifnull(?, '') AND d.date <= ifnull(?, '~') GROUP BY d.id)";
    Statement documents = db.selectWithArguments(sql, userId, from, to);
    documents.next();
    Statement expenses = db.selectWithArguments(
        "SELECT total(Payments.value) FROM Expenses JOIN Documents d ON d.id = Expenses.voucher JOIN Payments ON Payments.voucherId = d.id"
        " WHERE Expenses.\"by\" = ? AND Expenses.deletedAt IS NULL AND d.type = ? AND d.deletedAt IS NULL"
        " AND Expenses.createdAt >= ifnull(?, '') AND Expenses.createdAt <= ifnull(?, '~')",
        userId, DocumentType::PaymentOut, from, to);
    expenses.next();
    return {int(documents.integer(0)), toAmount(documents.real(1)), toAmount(expenses.real(0))};
}

QList<CashBalanceEntry> readCashBalances(DatabaseService &db)
{
    const QHash<QString, double> balances = readFundBalances(db);
    QList<CashBalanceEntry> accounts;
    for (Statement row = db.selectWithArguments("SELECT id, title FROM FundAccounts ORDER BY rowid"); row.next();)
        accounts.append({row.text(1), balances.value(row.text(0))});
    return accounts;
}

static QDateTime readTime(Statement row) { return row.next() && !row.isNull(0) ? parseDateTimeText(row.text(0)) : QDateTime(); }

PeriodBounds readPeriodBounds(DatabaseService &db, const DashboardPeriod &period, const QDateTime &now)
{
    switch (period.kind) {
    case DashboardPeriod::CustomRange: return {period.from, period.to};
    case DashboardPeriod::CurrentShift: return {readTime(db.selectWithArguments("SELECT max(endDate) FROM Shifts")), now};
    case DashboardPeriod::ClosedShift: break;
    }
    const QDateTime end = period.shift.endDate;
    const QDateTime before = readTime(db.selectWithArguments("SELECT max(endDate) FROM Shifts WHERE endDate < ?", end));
    return {before.isValid() ? before : readTime(db.selectWithArguments("SELECT createdAt FROM Settings")), end};
}
