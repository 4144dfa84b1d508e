#include "ledger/documentpage.h"
#include "data/columns.h"
#include "ledger/ledgersql.h"
#include "ledger/names.h"
#include "ledger/shifts.h"
#include "records/money.h"
#include <QRegularExpression>

static constexpr char isListed[] = " IN (SELECT value FROM json_each(?))";

static bool isPaymentOfClient(const DocumentRules &rules) { return rules.isVoucher() && rules.hasClient(); }

Where documentWhere(const DocumentFilter &filter)
{
    Where where;
    const auto addList = [&](const QStringList &values, const QByteArray &before, const QByteArray &after = {}) {
        if (!values.isEmpty())
            where.add(before + isListed + after, values);
    };
    if (filter.deletedStatus != DeletedStatus::NotSpecified)
        where.add(filter.deletedStatus == DeletedStatus::Deleted ? "Documents.deletedAt IS NOT NULL" : "Documents.deletedAt IS NULL");
    if (filter.onlySubmitted)
        where.add("Documents.submittedAt IS NOT NULL");
    if (filter.from.isValid())
        where.add("Documents.date >= ?", filter.from);
    if (filter.to.isValid())
        where.add("Documents.date <= ?", filter.to);
    if (filter.shiftEnd.isValid())
        where.add(inShiftSql, filter.shiftEnd, filter.shiftEnd);

    QList<DocumentType> types = filter.types;
    if (filter.onlyUnlinked) {
        const QList<DocumentType> payments = documentTypesWhere(isPaymentOfClient);
        if (types.isEmpty() || std::any_of(types.cbegin(), types.cend(), [&](DocumentType type) { return !payments.contains(type); }))
            types = payments;
        where.add("Documents.id IN (SELECT voucher FROM Expenses WHERE id = ?) OR (Documents.client IS NULL"
                  " AND NOT EXISTS (SELECT 1 FROM Payments JOIN PaymentsDetails ON PaymentsDetails.paymentId = Payments.id"
                  " WHERE Payments.voucherId = Documents.id)"
                  " AND NOT EXISTS (SELECT 1 FROM Expenses WHERE voucher = Documents.id AND Expenses.deletedAt IS NULL))",
                  filter.unlessOfExpense);
    }
    // Those of one type are found in the order of their dates. Several types are faster picked from all documents in that order
    // than read whole and sorted, which the sign stops the engine from doing.
    QStringList typeNames;
    for (const DocumentType type : std::as_const(types))
        typeNames.append(enumText(type));
    if (types.size() == 1)
        where.add("Documents.type = ?", types.first());
    else
        addList(typeNames, "+Documents.type");

    addList(filter.ids, "Documents.id");
    addList(filter.clients, "Documents.client");
    addList(filter.users, "Documents.\"by\"");
    addList(filter.items, "Documents.id IN (SELECT documentId FROM DocumentItems WHERE itemId", ")");
    addList(filter.itemGroups, "Documents.id IN (SELECT documentId FROM DocumentItems JOIN Items ON Items.id = itemId WHERE groupId", ")");
    addList(
        filter.itemTags,
        "Documents.id IN (SELECT documentId FROM DocumentItems JOIN ItemTags ON ItemTags.itemId = DocumentItems.itemId JOIN Tags ON Tags.id = tagId WHERE tag",
        ")");
    if (!filter.methods.isEmpty()) {
        // A payment that was made by mistake has paid nothing that counts.
        const bool areAlive = filter.deletedStatus == DeletedStatus::Undeleted;
        where.add(
            QByteArray("Documents.id IN (SELECT voucherId FROM Payments WHERE method") + isListed +
                ") OR Documents.id IN (SELECT referenceId FROM PaymentsDetails JOIN Payments ON Payments.id = paymentId WHERE method" +
                isListed + (areAlive ? " AND voucherId NOT IN (SELECT id FROM Documents WHERE deletedAt IS NOT NULL))" : ")"),
            filter.methods, filter.methods);
    }
    if (filter.number)
        where.add("Documents.number = ?", *filter.number);
    if (!filter.externalNumber.isEmpty())
        where.add("Documents.externalNumber = ?", filter.externalNumber);

    static const QRegularExpression blanks(QStringLiteral("\\s+"));
    for (const QString &word : filter.searchText.split(blanks, Qt::SkipEmptyParts))
        where.addAny({"containsText(Documents.number, ?)", "containsText(Documents.externalNumber, ?)", "containsText(Documents.title, ?)",
                      "Documents.client IN (SELECT id FROM Clients WHERE containsText(name, ?))"},
                     word);
    return where;
}

QList<DocumentSummary> readDocumentPage(DatabaseService &db, const DocumentFilter &filter, int limit, int offset)
{
    if (filter.from.isValid() && filter.to.isValid() && filter.from >= filter.to)
        throw Failure(QStringLiteral("Invalid parameters, from and to date conflict each other."));

    // The page is cut first, so that only its rows are added up.
    static const QByteArray head =
        "SELECT d.id, d.type, d.number, d.title, d.date, d.submittedAt, d.deletedAt, " + userNameSql("u") +
        ", c.name, f.title, d.discount,"
        " CASE WHEN d.type IN " +
        typesSql(&DocumentRules::isVoucher) + " THEN (SELECT sum(value) FROM Payments WHERE voucherId = d.id) WHEN d.type IN " +
        typesSql([](const DocumentRules &rules) { return rules.rows == DocumentRows::StockLines; }) + " THEN (SELECT sum(" +
        amountSql("l.costPrice * l.quantity") + ") FROM DocumentItems l WHERE l.documentId = d.id)" + " ELSE (SELECT sum(" + lineNetSql() +
        ") FROM DocumentItems l " + priceOfLineSql +
        " WHERE l.documentId = d.id) END, (SELECT sum(detail.value) FROM PaymentsDetails detail JOIN Payments ON Payments.id = paymentId"
        " JOIN Documents voucher ON voucher.id = voucherId WHERE referenceId = d.id AND voucher.deletedAt IS NULL),"
        " d.client IS NULL AND (SELECT min(bill.deletedAt IS NOT NULL) FROM Payments JOIN PaymentsDetails ON paymentId = Payments.id"
        " JOIN Documents bill ON bill.id = referenceId WHERE voucherId = d.id)"
        " FROM (SELECT Documents.rowid AS place, Documents.* FROM Documents";
    const QByteArray tail =
        " ORDER BY Documents.date DESC, Documents.rowid DESC LIMIT " + QByteArray::number(limit) + " OFFSET " + QByteArray::number(offset) +
        ") AS d LEFT JOIN Users u ON u.id = d.\"by\" LEFT JOIN Clients c ON c.id = d.client LEFT JOIN FundAccounts f ON f.id = d.toFundAccount ORDER BY d.date DESC, d.place DESC";

    QList<DocumentSummary> documents;
    documents.reserve(limit);
    for (Statement row = documentWhere(filter).select(db, head, tail); row.next();) {
        DocumentSummary document;
        Maybe<Discount> discount;
        readRow(row, document.id, document.type, document.number, document.title, document.date, document.submittedAt, document.deletedAt,
                document.authorName, document.clientName, document.toFundAccount, discount, document.subtotal, document.paid,
                document.isStray);
        const Sum sum = sumAfterDiscount(document.subtotal, discount);
        document.subtotal = sum.gross;
        document.total = sum.net;
        document.paid = toAmount(document.paid);
        documents.append(document);
    }
    return documents;
}

QStringList readDocumentIds(DatabaseService &db, const DocumentFilter &filter)
{
    QStringList ids;
    for (Statement row = documentWhere(filter).select(db, "SELECT id FROM Documents", " ORDER BY submittedAt DESC, rowid DESC");
         row.next();)
        ids.append(row.text(0));
    return ids;
}
