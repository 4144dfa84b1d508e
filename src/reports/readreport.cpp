/*
 * Reads a report whole and gives back a function that prints it. `readReport` gets the body from
 * the reader named in the rules of the kind, then the head, and the closure joins them for each
 * frame. The head has the title, the period or shift, and the chosen filters, whose ids are looked
 * up as names.
 */
#include "data/columns.h"
#include "data/readrecords.h"
#include "ledger/salesfigures.h"
#include "reports/reportbodies.h"
#include "reports/reportkinds.h"

void demandPrintable(qsizetype documents)
{
    // The limit itself still passes: if pageLimit were 100, 1000 documents would go through and
    // 1001 would throw.
    constexpr qsizetype mostOnPage = 10;
    if (documents > mostOnPage * paper::pageLimit)
        throw paper::PageLimitExceeded(paper::pageLimit);
}

void sortByTime(QList<DocumentFigures> &documents, QDateTime DocumentFigures::*time)
{
    // The sort is stable, so documents that tie keep the order they have after this reversal, the
    // oldest first. At equal times false sorts before true, which puts a voucher behind its bill.
    std::reverse(documents.begin(), documents.end()); // they are read the latest first
    std::stable_sort(documents.begin(), documents.end(), [time](const DocumentFigures &a, const DocumentFigures &b) {
        return std::pair(a.*time, rulesOf(a.type).isVoucher()) < std::pair(b.*time, rulesOf(b.type).isVoucher());
    });
}

/// What was chosen, by the names that people know. `query` asks for those of the ids.
static ReportHead::Filter chosen(DatabaseService &db, const QString &label, const QStringList &ids, const QByteArray &query)
{
    // The ids travel as one JSON argument, so the query has the same text for any number of them.
    // An id without a row adds no name.
    QStringList names;
    if (!ids.isEmpty())
        for (Statement row = db.selectWithArguments(query + " IN (SELECT value FROM json_each(?))", ids); row.next();)
            names.append(row.text(0));
    return {label, names};
}

static ReportHead::Filter chosenDocuments(DatabaseService &db, const QStringList &ids)
{
    QStringList names;
    if (!ids.isEmpty())
        for (Statement row =
                 db.selectWithArguments("SELECT type, number, title FROM Documents WHERE id IN (SELECT value FROM json_each(?))", ids);
             row.next();) {
            // Only the fields read here are filled before `documentTitle` is called; a null number
            // keeps the default of Document.
            Document document;
            readColumn(row, 0, document.type);
            if (!row.isNull(1))
                readColumn(row, 1, document.number);
            document.title = row.text(2);
            names.append(documentTitle(document));
        }
    return {qtTrId("Bills : "), names};
}

static ReportHead::Filter chosenTypes(const QList<DocumentType> &types)
{
    QStringList names;
    for (const DocumentType type : types)
        names.append(qtTrId(rulesOf(type).pluralKey));
    return {labelled(qtTrId("document types")), names};
}

/// The shift and its period; while it is open, it has no number yet. Shifts of old versions ended at a fraction of a millisecond.
static void addShift(DatabaseService &db, ReportHead &head, const QDateTime &end)
{
    DashboardPeriod period;
    // The first 23 characters of an ISO time reach to the milliseconds, as in
    // 2000-01-01T10:20:30.123. Without a match `period` keeps its default and the head gets no
    // number.
    if (const QList<Shift> shifts = readRecords<Shift>(db, "WHERE substr(endDate, 1, 23) = ?", end); !shifts.isEmpty()) {
        period = {DashboardPeriod::ClosedShift, shifts.first()};
        head.shift = shifts.first().number;
        head.shiftNotes = shifts.first().notes;
    }
    const PeriodBounds bounds = readPeriodBounds(db, period, end);
    head.from = bounds.from;
    head.to = bounds.to;
}

static ReportHead readHead(DatabaseService &db, const ReportRequest &request)
{
    const DocumentFilter &filter = request.filter;
    ReportHead head{.title = reportTitle(request), .from = filter.from, .to = filter.to};
    if (filter.shiftEnd.isValid())
        addShift(db, head, filter.shiftEnd);
    head.filters = {chosen(db, qtTrId("Users : "), filter.users, "SELECT " + userNameSql() + " FROM Users WHERE id"),
                    chosen(db, qtTrId("Customers : "), filter.clients, "SELECT name FROM Clients WHERE id"),
                    chosen(db, qtTrId("Items : "), filter.items, "SELECT name FROM Items WHERE id"),
                    chosen(db, qtTrId("Groups : "), filter.itemGroups, "SELECT title FROM ItemGroup WHERE id"),
                    {qtTrId("Tags : "), filter.itemTags},
                    chosenTypes(filter.types),
                    chosenDocuments(db, filter.ids),
                    chosen(db, labelled(qtTrId("categories")), request.expenseCategories, "SELECT title FROM ExpensesCategory WHERE id")};
    // The dates of the head are tested, not those of the filter, because `addShift` may have set
    // them by now.
    if (!head.from.isValid() && !head.to.isValid() &&
        !(rulesOf(request.kind).choices & TellsToday)) // else it is taken for a report of today
        head.filters.prepend({labelled(qtTrId("period")), {qtTrId("all days")}});
    return head;
}

std::function<paper::Printout(const PaperFrame &)> readReport(DatabaseService &db, const ReportRequest &request, const Settings &settings)
{
    DocumentFilter filter = request.filter;
    filter.onlySubmitted = true;
    // The source is a temporary full of references, so a reader may use it during this call but
    // its body must not keep it.
    const ReportBody body = rulesOf(request.kind).read({db, request, settings, filter});
    return [head = readHead(db, request), body](const PaperFrame &frame) { return reportPrintout(head, frame, body(frame)); };
}
