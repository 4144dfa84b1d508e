#include "ledger/figures.h"
#include "data/columns.h"
#include "ledger/documentpage.h"
#include "ledger/ledgersql.h"

static const char *groupColumn(By by)
{
    switch (by) {
    case By::Nothing: return "''";
    case By::Document: return "d.id";
    case By::Type: return "d.type";
    case By::Client: return "d.client";
    case By::User: return "d.\"by\"";
    case By::Item: return "l.itemId";
    case By::Day: return "substr(d.date, 1, 10)";
    case By::Hour: return "substr(d.submittedAt, 1, 13)";
    }
    Q_UNREACHABLE();
}

static const QByteArray listedSql = amountSql("p.value * l.quantity");

/// Reckons document by document.
static QByteArray wholeDocumentsSql(By by)
{
    static const QByteArray isVoucher = " WHEN d.type IN " + typesSql(&DocumentRules::isVoucher);
    return QByteArray(", whole AS (SELECT ") + groupColumn(by) +
           " AS grp, d.id AS doc, d.type AS type, d.discount AS discount, total(l.quantity) AS quantity, " +
           amountSql("total(" + lineGrossSql() + ")") + " AS gross, CASE" + isVoucher +
           " THEN (SELECT total(value) FROM Payments WHERE voucherId = d.id) ELSE " + amountSql("total(" + lineNetSql() + ")") +
           " END AS net, " + amountSql("total(" + amountSql("l.costPrice * l.quantity") + ")") + " AS cost, " +
           amountSql("total(" + listedSql + ")") + " AS listed FROM chosen d LEFT JOIN DocumentItems l ON l.documentId = d.id " +
           priceOfLineSql + " GROUP BY d.id) SELECT grp, type, count(*), total(quantity), total(CASE" +
           QByteArray(isVoucher).replace("d.type", "type") + " THEN net ELSE gross END), total(net), total(" +
           amountSql(afterDiscountSql("net", "discount")) + "), total(cost), total(CASE" + QByteArray(isVoucher).replace("d.type", "type") +
           " THEN net ELSE listed END) FROM whole GROUP BY grp, type";
}

/// Reckons line by line, each with its share of the bill's discount: the shares add up to it, as those of discountShares() do.
static QByteArray singleLinesSql(By by, const QByteArray &where)
{
    return QByteArray(", lines AS (SELECT ") + groupColumn(by) +
           " AS grp, d.id AS doc, d.type AS type, d.discount AS discount, l.itemId AS item, l.quantity AS quantity, " + lineGrossSql() +
           " AS gross, " + lineNetSql() + " AS net, " + amountSql("l.costPrice * l.quantity") + " AS cost, " + listedSql +
           " AS listed, l.rowid AS place FROM chosen d JOIN DocumentItems l ON l.documentId = d.id " + priceOfLineSql +
           ")"
           ", shared AS (SELECT *, sum(net) OVER (PARTITION BY doc) AS subtotal, sum(net) OVER (PARTITION BY doc ORDER BY place) AS reached"
           " FROM lines WHERE discount IS NOT NULL)"
           ", cut AS (SELECT *, " +
           amountSql("subtotal - " + amountSql(afterDiscountSql("subtotal", "discount"))) +
           " AS taken FROM shared)"
           ", whole AS (SELECT grp, doc, type, item, quantity, gross, net, net AS total, cost, listed FROM lines WHERE discount IS NULL UNION ALL"
           " SELECT grp, doc, type, item, quantity, gross, net, net - CASE WHEN subtotal = 0 THEN 0 ELSE " +
           amountSql("taken * reached / subtotal") + " - " + amountSql("taken * (reached - net) / subtotal") +
           " END, cost, listed FROM cut)"
           " SELECT grp, type, count(DISTINCT doc), total(quantity), total(gross), total(net), total(total), total(cost), total(listed) FROM whole" +
           where + " GROUP BY grp, type";
}

QList<GroupFigures> readFigures(DatabaseService &db, const DocumentFilter &filter, By by)
{
    const QByteArray chosen = "WITH chosen AS MATERIALIZED (SELECT id, type, client, \"by\", date, submittedAt, discount FROM Documents";
    Where where = documentWhere(filter);
    QByteArray sql = ")";
    if (by != By::Item && filter.items.isEmpty()) {
        sql += wholeDocumentsSql(by);
    } else if (filter.items.isEmpty()) {
        sql += singleLinesSql(by, {});
    } else {
        QByteArrayList ids; // they are hexadecimal, or refused
        for (const QString &id : filter.items)
            ids.append("'" + QByteArray::fromHex(id.toLatin1()).toHex() + "'");
        sql += singleLinesSql(by, " WHERE item IN (" + ids.join(',') + ")");
    }
    QList<GroupFigures> groups;
    for (Statement row = where.select(db, chosen, sql); row.next();) {
        GroupFigures group;
        group.id = row.text(0);
        readColumn(row, 1, group.type);
        group.documents = int(row.integer(2));
        group.figures = {row.real(3),           toAmount(row.real(4)), toAmount(row.real(5)),
                         toAmount(row.real(6)), toAmount(row.real(7)), toAmount(row.real(8))};
        groups.append(group);
    }
    return groups;
}

QList<GroupFigures> readSales(DatabaseService &db, DocumentFilter filter, By by)
{
    const QList<DocumentType> sales = documentTypesWhere(&DocumentRules::isSaleOrReturn);
    filter.types.removeIf([&](DocumentType type) { return !sales.contains(type); });
    if (filter.types.isEmpty())
        filter.types = sales;
    filter.onlySubmitted = true;
    QList<GroupFigures> groups;
    for (const GroupFigures &part : readFigures(db, filter, by)) { // the types of a group follow each other
        if (groups.isEmpty() || groups.last().id != part.id)
            groups.append({part.id});
        groups.last().documents += part.documents;
        groups.last().figures.add(part.figures, -rulesOf(part.type).clientSign);
    }
    return groups;
}

QList<MoneySum> readMoney(DatabaseService &db, const DocumentFilter &filter)
{
    QList<MoneySum> sums;
    Statement row = documentWhere(filter).select(
        db, "WITH chosen AS MATERIALIZED (SELECT id, type, client, \"by\", toFundAccount FROM Documents",
        ") SELECT d.type, d.\"by\", d.client, payment.fundAccount, d.toFundAccount, payment.method, total(payment.value)"
        " FROM chosen d JOIN Payments payment ON payment.voucherId = d.id GROUP BY 1, 2, 3, 4, 5, 6");
    while (row.next()) {
        MoneySum sum;
        readColumn(row, 0, sum.type);
        int column = 0;
        for (QString *id : {&sum.user, &sum.client, &sum.account, &sum.toAccount, &sum.method})
            *id = row.text(++column);
        sum.value = toAmount(row.real(6));
        sums.append(sum);
    }
    return sums;
}

QList<ExpenseSum> readExpenses(DatabaseService &db, const DocumentFilter &filter)
{
    Where where;
    where.add("e.deletedAt IS NULL");
    where.add("e.voucher IN (SELECT Documents.id FROM Documents WHERE Documents.type = ? AND Documents.submittedAt IS NOT NULL"
              " AND Documents.deletedAt IS NULL)",
              DocumentType::PaymentOut);
    if (filter.shiftEnd.isValid())
        where.add(QByteArray("EXISTS (SELECT 1 FROM Documents WHERE Documents.id = e.voucher AND ") + inShiftSql + ')', filter.shiftEnd,
                  filter.shiftEnd);
    if (filter.from.isValid())
        where.add("e.createdAt >= ?", filter.from);
    if (filter.to.isValid())
        where.add("e.createdAt <= ?", filter.to);
    if (!filter.users.isEmpty())
        where.add("e.\"by\" IN (SELECT value FROM json_each(?))", filter.users);

    QList<ExpenseSum> sums;
    for (Statement row = where.select(db,
                                      "SELECT \"by\", categoryId, count(*), total(paid) FROM (SELECT e.\"by\", e.categoryId,"
                                      " (SELECT total(value) FROM Payments WHERE voucherId = e.voucher) AS paid FROM Expenses e",
                                      ") GROUP BY 1, 2");
         row.next();)
        sums.append({row.text(0), row.text(1), int(row.integer(2)), toAmount(row.real(3))});
    return sums;
}
