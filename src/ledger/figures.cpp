#include "ledger/figures.h"
#include "base/orderedgroups.h"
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

/// The end of both queries.
static const char *groupSql(By by)
{
    const bool isOfRecords = by == By::Document || by == By::Client || by == By::User || by == By::Item;
    return isOfRecords ? " GROUP BY grp, type ORDER BY latest DESC, nth" : " GROUP BY grp, type ORDER BY grp, type";
}

static const QByteArray listedSql = amountSql("p.value * l.quantity");

/// Reckons document by document.
static QByteArray wholeDocumentsSql(By by)
{
    static const QByteArray isVoucher = " WHEN d.type IN " + typesSql(&DocumentRules::isVoucher);
    static const QByteArray total = amountSql(afterDiscountSql("net", "discount"));
    return QByteArray(", whole AS (SELECT ") + groupColumn(by) +
           " AS grp, d.type AS type, d.submittedAt AS submittedAt, d.place AS place, d.discount AS discount, total(l.quantity) AS quantity, " +
           amountSql("total(" + lineGrossSql() + ")") + " AS gross, CASE" + isVoucher +
           " THEN (SELECT total(value) FROM Payments WHERE voucherId = d.id) ELSE " + amountSql("total(" + lineNetSql() + ")") +
           " END AS net, " + amountSql("total(" + amountSql("l.costPrice * l.quantity") + ")") + " AS cost, " +
           amountSql("total(" + listedSql + ")") + " AS listed FROM chosen d LEFT JOIN DocumentItems l ON l.documentId = d.id " +
           priceOfLineSql + " GROUP BY d.id) SELECT grp, type, count(*), total(discount IS NOT NULL AND net > " + total +
           "), total(quantity), total(CASE" + QByteArray(isVoucher).replace("d.type", "type") +
           " THEN net ELSE gross END), total(net), total(" + total + "), total(cost), total(CASE" +
           QByteArray(isVoucher).replace("d.type", "type") +
           " THEN net ELSE listed END), max(submittedAt) AS latest, -place AS nth FROM whole" + groupSql(by);
}

/// Reckons line by line, each with its share of the bill's discount: the shares add up to it, as those of discountShares() do.
static QByteArray singleLinesSql(By by)
{
    return QByteArray(", lines AS (SELECT ") + groupColumn(by) +
           " AS grp, d.id AS doc, d.type AS type, d.submittedAt AS submittedAt, d.discount AS discount, l.itemId AS item,"
           " l.quantity AS quantity, " +
           lineGrossSql() + " AS gross, " + lineNetSql() + " AS net, " + amountSql("l.costPrice * l.quantity") + " AS cost, " + listedSql +
           " AS listed, l.rowid AS place FROM chosen d JOIN DocumentItems l ON l.documentId = d.id " + priceOfLineSql +
           ")"
           ", shared AS (SELECT *, sum(net) OVER (PARTITION BY doc) AS subtotal, sum(net) OVER (PARTITION BY doc ORDER BY place) AS reached"
           " FROM lines WHERE discount IS NOT NULL)"
           ", cut AS (SELECT *, " +
           amountSql("subtotal - " + amountSql(afterDiscountSql("subtotal", "discount"))) +
           " AS taken FROM shared)"
           ", whole AS (SELECT grp, doc, type, submittedAt, place, item, quantity, gross, net, net AS total, cost, listed FROM lines"
           " WHERE discount IS NULL UNION ALL SELECT grp, doc, type, submittedAt, place, item, quantity, gross, net, net -"
           " CASE WHEN subtotal = 0 THEN 0 ELSE " +
           amountSql("taken * reached / subtotal") + " - " + amountSql("taken * (reached - net) / subtotal") +
           " END, cost, listed FROM cut)"
           " SELECT grp, type, count(DISTINCT doc), count(DISTINCT CASE WHEN total < net THEN doc END), total(quantity), total(gross),"
           " total(net), total(total), total(cost), total(listed), max(submittedAt) AS latest, place AS nth FROM whole";
}

/// Which of the lines a filter is about.
static Where linesWhere(const DocumentFilter &filter)
{
    Where where;
    if (!filter.items.isEmpty())
        where.add("item IN (SELECT value FROM json_each(?))", filter.items);
    if (!filter.itemGroups.isEmpty())
        where.add("item IN (SELECT id FROM Items WHERE groupId IN (SELECT value FROM json_each(?)))", filter.itemGroups);
    if (!filter.itemTags.isEmpty())
        where.add("item IN (SELECT itemId FROM ItemTags JOIN Tags ON Tags.id = tagId WHERE tag IN (SELECT value FROM json_each(?)))",
                  filter.itemTags);
    return where;
}

QList<GroupFigures> readFigures(DatabaseService &db, const DocumentFilter &filter, By by)
{
    const QByteArray chosen =
        "WITH chosen AS MATERIALIZED (SELECT id, rowid AS place, type, client, \"by\", date, submittedAt, discount FROM Documents";
    const bool isWhole = by != By::Item && filter.items.isEmpty() && filter.itemGroups.isEmpty() && filter.itemTags.isEmpty();
    const Where where = documentWhere(filter);
    Statement row = isWhole ? where.select(db, chosen, ')' + wholeDocumentsSql(by))
                            : where.select(db, chosen, ')' + singleLinesSql(by), linesWhere(filter), groupSql(by));
    QList<GroupFigures> groups;
    while (row.next()) {
        GroupFigures group;
        group.id = row.text(0);
        readColumn(row, 1, group.type);
        group.documents = int(row.integer(2));
        group.discounted = int(row.integer(3));
        group.figures = {row.real(4),           toAmount(row.real(5)), toAmount(row.real(6)),
                         toAmount(row.real(7)), toAmount(row.real(8)), toAmount(row.real(9))};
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
    OrderedGroups<GroupFigures> groups;
    for (const GroupFigures &part : readFigures(db, filter, by)) {
        GroupFigures &group = groups[part.id];
        group.documents += part.documents;
        group.discounted += part.discounted;
        group.figures.add(part.figures, -rulesOf(part.type).clientSign);
    }
    return groups.all();
}

QHash<QString, QString> readItemNames(DatabaseService &db, const QList<GroupFigures> &items)
{
    QStringList ids;
    for (const GroupFigures &item : items)
        ids.append(item.id);
    QHash<QString, QString> names;
    Statement row = db.selectWithArguments("SELECT value, ifnull((SELECT name FROM Items WHERE id = value), (SELECT name FROM DocumentItems"
                                           " WHERE itemId = value ORDER BY rowid DESC LIMIT 1)) FROM json_each(?)",
                                           ids);
    while (row.next())
        names.insert(row.text(0), row.text(1));
    return names;
}

QList<DocumentFigures> readDocumentFigures(DatabaseService &db, const DocumentFilter &filter)
{
    QHash<QString, Figures> figures;
    for (const GroupFigures &group : readFigures(db, filter, By::Document))
        figures.insert(group.id, group.figures);
    QList<DocumentFigures> documents;
    for (Statement row = documentWhere(filter).select(db, "SELECT id, \"by\", client, type, number, date, submittedAt FROM Documents",
                                                      " ORDER BY submittedAt DESC, rowid DESC");
         row.next();) {
        DocumentFigures document{row.text(0), row.text(1), row.text(2)};
        readColumn(row, 3, document.type);
        if (!row.isNull(4))
            readColumn(row, 4, document.number);
        readColumn(row, 5, document.date);
        readColumn(row, 6, document.submittedAt);
        document.figures = figures.value(document.id);
        documents.append(document);
    }
    return documents;
}

QHash<QString, QList<LineFigures>> readLineFigures(DatabaseService &db, const DocumentFilter &filter)
{
    QHash<QString, QList<LineFigures>> lines;
    Statement row = documentWhere(filter).select(db, "WITH chosen AS MATERIALIZED (SELECT id FROM Documents",
                                                 ") SELECT l.documentId, l.name, l.quantity, " + lineGrossSql() + ", " + lineNetSql() +
                                                     ", " + amountSql("l.costPrice * l.quantity") + ", " + listedSql +
                                                     " FROM chosen d JOIN DocumentItems l ON l.documentId = d.id " + priceOfLineSql +
                                                     " ORDER BY l.rowid");
    while (row.next()) {
        const double net = toAmount(row.real(4));
        const Figures figures{row.real(2), toAmount(row.real(3)), net, net, toAmount(row.real(5)), toAmount(row.real(6))};
        lines[row.text(0)].append({row.text(1), figures});
    }
    return lines;
}

QList<MoneySum> readMoney(DatabaseService &db, const DocumentFilter &filter)
{
    QList<MoneySum> sums;
    Statement row = documentWhere(filter).select(
        db, "WITH chosen AS MATERIALIZED (SELECT id, type, client, \"by\", submittedAt, toFundAccount FROM Documents",
        ") SELECT d.type, d.\"by\", d.client, payment.fundAccount, d.toFundAccount, payment.method, total(payment.value)"
        " FROM chosen d JOIN Payments payment ON payment.voucherId = d.id GROUP BY 1, 2, 3, 4, 5, 6 ORDER BY max(d.submittedAt) DESC");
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

QList<SpentMoney> readSpentMoney(DatabaseService &db, const DocumentFilter &filter, const QStringList &categories)
{
    Where where;
    const auto addList = [&](const QStringList &values, const QByteArray &before, const QByteArray &after = {}) {
        if (!values.isEmpty())
            where.add(before + " IN (SELECT value FROM json_each(?)" + after + ')', values);
    };
    where.add("e.deletedAt IS NULL");
    if (filter.shiftEnd.isValid())
        where.add(QByteArray("e.voucher IN (SELECT Documents.id FROM Documents WHERE ") + inShiftSql + ')', filter.shiftEnd,
                  filter.shiftEnd);
    if (filter.from.isValid())
        where.add("e.createdAt >= ?", filter.from);
    if (filter.to.isValid())
        where.add("e.createdAt <= ?", filter.to);
    addList(filter.users, "e.\"by\"");
    addList(categories, "e.categoryId");
    addList(filter.ids, "e.voucher");
    addList(filter.clients, "e.voucher IN (SELECT id FROM Documents WHERE client", ")");

    static const QByteArray head = "SELECT e.title, e.\"by\", e.categoryId, e.description, e.createdAt, d.id IS NOT NULL,"
                                   " (SELECT total(value) FROM Payments WHERE voucherId = d.id) FROM Expenses e"
                                   " LEFT JOIN Documents d ON d.id = e.voucher AND d.type = 'PaymentOut' AND " +
                                   QByteArray(countsSql);
    QList<SpentMoney> expenses;
    for (Statement row = where.select(db, head, " ORDER BY e.createdAt DESC, e.rowid DESC"); row.next();) {
        SpentMoney expense{row.text(0), row.text(1), row.text(2), row.text(3)};
        readColumn(row, 4, expense.createdAt);
        expense.counts = row.integer(5) != 0;
        expense.value = toAmount(row.real(6));
        expenses.append(expense);
    }
    return expenses;
}

QList<ExpenseSum> readExpenses(DatabaseService &db, const DocumentFilter &filter)
{
    QMap<std::pair<QString, QString>, ExpenseSum> sums;
    for (const SpentMoney &expense : readSpentMoney(db, filter)) {
        if (!expense.counts)
            continue;
        ExpenseSum &sum = sums[{expense.user, expense.category}];
        sum = {expense.user, expense.category, sum.expenses + 1, toAmount(sum.value + expense.value)};
    }
    return sums.values();
}
