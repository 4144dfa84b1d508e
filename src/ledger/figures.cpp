#include "ledger/figures.h"
#include "base/orderedgroups.h"
#include "data/columns.h"
#include "ledger/documentpage.h"
#include "ledger/ledgersql.h"
#include "ledger/shifts.h"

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

/// Reckons document by document.
static constexpr char wholeDocumentsSql[] = R"(
    WITH chosen AS MATERIALIZED (SELECT id, rowid AS place, type, client, "by", date, submittedAt, discount FROM Documents {documents}),
    whole AS (
        SELECT {group} AS grp, d.type AS type, d.submittedAt AS submittedAt, d.place AS place, d.discount AS discount,
            total(l.quantity) AS quantity, {sumOfGross} AS gross,
            CASE WHEN d.type IN {vouchers} THEN (SELECT total(value) FROM Payments WHERE voucherId = d.id) ELSE {sumOfNet} END AS net,
            {sumOfCost} AS cost, {sumOfListed} AS listed
        FROM chosen d LEFT JOIN DocumentItems l ON l.documentId = d.id {priceOfLine} GROUP BY d.id)
    SELECT grp, type, count(*), total(discount IS NOT NULL AND net > {afterDiscount}), total(quantity),
        total(CASE WHEN type IN {vouchers} THEN net ELSE gross END), total(net), total({afterDiscount}), total(cost),
        total(CASE WHEN type IN {vouchers} THEN net ELSE listed END), max(submittedAt) AS latest, -place AS nth
    FROM whole GROUP BY grp, type ORDER BY {order})";

/// Reckons line by line, each with its share of the bill's discount: the shares add up to it, as those of discountShares() do.
static constexpr char singleLinesSql[] = R"(
    WITH chosen AS MATERIALIZED (SELECT id, rowid AS place, type, client, "by", date, submittedAt, discount FROM Documents {documents}),
    lines AS (
        SELECT {group} AS grp, d.id AS doc, d.type AS type, d.submittedAt AS submittedAt, d.discount AS discount, l.itemId AS item,
            l.quantity AS quantity, {gross} AS gross, {net} AS net, {cost} AS cost, {listed} AS listed, l.rowid AS place
        FROM chosen d JOIN DocumentItems l ON l.documentId = d.id {priceOfLine}),
    shared AS (
        SELECT *, sum(net) OVER (PARTITION BY doc) AS subtotal, sum(net) OVER (PARTITION BY doc ORDER BY place) AS reached
        FROM lines WHERE discount IS NOT NULL),
    cut AS (SELECT *, {taken} AS taken FROM shared),
    whole AS (
        SELECT grp, doc, type, submittedAt, place, item, quantity, gross, net, net AS total, cost, listed FROM lines WHERE discount IS NULL
        UNION ALL
        SELECT grp, doc, type, submittedAt, place, item, quantity, gross, net,
            net - CASE WHEN subtotal = 0 THEN 0 ELSE {takenSoFar} - {takenBefore} END, cost, listed
        FROM cut)
    SELECT grp, type, count(DISTINCT doc), count(DISTINCT CASE WHEN total < net THEN doc END), total(quantity), total(gross), total(net),
        total(total), total(cost), total(listed), max(submittedAt) AS latest, place AS nth
    FROM whole {lines} GROUP BY grp, type ORDER BY {order})";

/// What one line comes to, in a query of `d`, `l` and `p`.
static QByteArray withLineFigures(const QByteArray &sql)
{
    return filledSql(sql, {{"gross", lineGrossSql()},
                           {"net", lineNetSql()},
                           {"cost", amountSql("l.costPrice * l.quantity")},
                           {"listed", amountSql("p.value * l.quantity")},
                           {"priceOfLine", priceOfLineSql}});
}

static QByteArray groupedSql(const char *sql, By by)
{
    const bool isOfRecords = by == By::Document || by == By::Client || by == By::User || by == By::Item;
    return withLineFigures(filledSql(sql, {{"group", groupColumn(by)},
                                           {"order", isOfRecords ? "latest DESC, nth" : "grp, type"},
                                           {"vouchers", typesSql(&DocumentRules::isVoucher)},
                                           {"sumOfGross", amountSql("total({gross})")},
                                           {"sumOfNet", amountSql("total({net})")},
                                           {"sumOfCost", amountSql("total({cost})")},
                                           {"sumOfListed", amountSql("total({listed})")},
                                           {"afterDiscount", amountSql(afterDiscountSql("net", "discount"))},
                                           {"taken", amountSql("subtotal - " + amountSql(afterDiscountSql("subtotal", "discount")))},
                                           {"takenSoFar", amountSql("taken * reached / subtotal")},
                                           {"takenBefore", amountSql("taken * (reached - net) / subtotal")}}));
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

static void roundAmounts(Figures &figures)
{
    for (double *amount : {&figures.gross, &figures.subtotal, &figures.total, &figures.cost, &figures.listed})
        *amount = toAmount(*amount);
}

QList<GroupFigures> readFigures(DatabaseService &db, const DocumentFilter &filter, By by)
{
    const bool isWhole = by != By::Item && filter.items.isEmpty() && filter.itemGroups.isEmpty() && filter.itemTags.isEmpty();
    Statement row = selectWhere(db, groupedSql(isWhole ? wholeDocumentsSql : singleLinesSql, by),
                                {{"documents", documentWhere(filter)}, {"lines", linesWhere(filter)}});
    QList<GroupFigures> groups;
    while (row.next()) {
        GroupFigures group;
        Figures &sum = group.figures;
        readRow(row, group.id, group.type, group.documents, group.discounted, sum.quantity, sum.gross, sum.subtotal, sum.total, sum.cost,
                sum.listed);
        roundAmounts(sum);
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
        DocumentFigures document;
        readRow(row, document.id, document.user, document.client, document.type, document.number, document.date, document.submittedAt);
        document.figures = figures.value(document.id);
        documents.append(document);
    }
    return documents;
}

QHash<QString, QList<LineFigures>> readLineFigures(DatabaseService &db, const DocumentFilter &filter)
{
    QHash<QString, QList<LineFigures>> lines;
    static const QByteArray sql = withLineFigures(R"(
        WITH chosen AS MATERIALIZED (SELECT id FROM Documents {documents})
        SELECT l.documentId, l.name, l.quantity, {gross}, {net}, {cost}, {listed}
        FROM chosen d JOIN DocumentItems l ON l.documentId = d.id {priceOfLine} ORDER BY l.rowid)");
    Statement row = selectWhere(db, sql, {{"documents", documentWhere(filter)}});
    while (row.next()) {
        QString document;
        LineFigures line;
        Figures &sum = line.figures;
        readRow(row, document, line.name, sum.quantity, sum.gross, sum.subtotal, sum.cost, sum.listed);
        sum.total = sum.subtotal;
        roundAmounts(sum);
        lines[document].append(line);
    }
    return lines;
}

QList<MoneySum> readMoney(DatabaseService &db, const DocumentFilter &filter)
{
    QList<MoneySum> sums;
    Statement row = selectWhere(db, R"(
        WITH chosen AS MATERIALIZED (SELECT id, type, client, "by", submittedAt, toFundAccount FROM Documents {documents})
        SELECT d.type, d."by", d.client, payment.fundAccount, d.toFundAccount, payment.method, total(payment.value)
        FROM chosen d JOIN Payments payment ON payment.voucherId = d.id GROUP BY 1, 2, 3, 4, 5, 6 ORDER BY max(d.submittedAt) DESC)",
                                {{"documents", documentWhere(filter)}});
    while (row.next()) {
        MoneySum sum;
        readRow(row, sum.type, sum.user, sum.client, sum.account, sum.toAccount, sum.method, sum.value);
        sum.value = toAmount(sum.value);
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

    static const QByteArray sql = filledSql(R"(
        SELECT e.title, e."by", e.categoryId, e.description, e.createdAt, d.id IS NOT NULL,
            (SELECT total(value) FROM Payments WHERE voucherId = d.id)
        FROM Expenses e LEFT JOIN Documents d ON d.id = e.voucher AND d.type = 'PaymentOut' AND {counts}
        {expenses} ORDER BY e.createdAt DESC, e.rowid DESC)",
                                            {{"counts", countsSql}});
    QList<SpentMoney> expenses;
    for (Statement row = selectWhere(db, sql, {{"expenses", where}}); row.next();) {
        SpentMoney expense;
        readRow(row, expense.title, expense.user, expense.category, expense.description, expense.createdAt, expense.counts, expense.value);
        expense.value = toAmount(expense.value);
        expenses.append(expense);
    }
    return expenses;
}

QList<ExpenseSum> readExpenses(DatabaseService &db, const DocumentFilter &filter)
{
    QMap<QString, ExpenseSum> sums;
    for (const SpentMoney &expense : readSpentMoney(db, filter))
        if (expense.counts)
            sums[expense.user] = {expense.user, toAmount(sums[expense.user].value + expense.value)};
    return sums.values();
}
