/*
 * Tells the profit by item, by bill, by bill with its lines, or net of expenses. The readers fetch
 * their data at once and return a function that only lays it out. The first three bring everything
 * down to ProfitRow: bills and lines are signed so that returns take away from sales, and the rows
 * feed both the tables and the summary. In the detailed report each bill has its own table, and
 * the sum of all hangs on the last bill.
 */
#include "ledger/figures.h"
#include "printing/reportblocks.h"
#include "records/money.h"
#include "reports/reportbodies.h"

using namespace paper;

/// A row of a profit report: an item, a bill or a line of it. What was brought back is negative.
struct ProfitRow
{
    QString name;
    Figures figures;
    // Gross for items and lines, the subtotal for whole bills.
    double before = 0; ///< the total without the discount that the report tells
};

// The client's sign is turned round: a type with clientSign -1 keeps its figures and one with +1
// has them negated, so sales and returns can simply be added.
static Figures signedFigures(const Figures &figures, DocumentType type) { return Figures().add(figures, -rulesOf(type).clientSign); }

/// How the rows of a report name and number themselves.
struct ProfitLook
{
    QString title; ///< above the names
    bool showsQuantity = true;
    // Stands in for the margin of a row whose cost is zero; the report by item sets it to 0.
    double marginWithoutCost = std::numeric_limits<double>::infinity();
    int firstNumber = 0; ///< of the rows; 0: they have none
};

static std::vector<Column<ProfitRow>> profitColumns(const PaperFrame &frame, const ProfitLook &look)
{
    const auto quantity = [](const ProfitRow &row) { return formatNumberTrimmed(row.figures.quantity, 3); };
    const auto margin = [=](const ProfitRow &row) {
        return percentText(row.figures.cost == 0 ? look.marginWithoutCost : row.figures.margin());
    };
    return {
        {.title = look.title, .cell = &ProfitRow::name, .share = 2.5, .align = Align::Start},
        {.title = qtTrId("qty"), .cell = quantity, .isShown = look.showsQuantity},
        {.title = qtTrId("cost"), .cell = [](const ProfitRow &row) { return amountText(row.figures.cost); }, .isShown = frame.showsCosts},
        {.title = qtTrId("total"), .cell = [](const ProfitRow &row) { return correctedAmount(row.before, row.figures.total); }},
        {.title = qtTrId("profit"), .cell = [](const ProfitRow &row) { return amountText(row.figures.profit()); }},
        {.title = qtTrId("margin"), .cell = margin}};
}

/// What all rows come to, to be found at once.
static Block summary(const QList<ProfitRow> &rows, const PaperFrame &frame)
{
    ProfitRow sum;
    for (const ProfitRow &row : rows) {
        sum.figures.add(row.figures);
        sum.before = toAmount(sum.before + row.before);
    }
    const Block rule = divider({.height = 3, .colour = Qt::black});
    return column({gap(15), rule, rule, gap(5), text(qtTrId("Summary"), {.isBold = true}), gap(5),
                   profitRow(sum.figures, sum.before, frame, {.size = frame.isRoll() ? 9.0 : 14.0, .isBold = true})});
}

static Block profitTable(const QList<ProfitRow> &rows, const PaperFrame &frame, const ProfitLook &look, const Block &foot = {},
                         const RollCut &cut = {})
{
    TableLook table = wideTable(frame);
    table.firstNumber = look.firstNumber;
    table.foot = foot;
    // Without rows the foot is dropped too, so an empty report prints no summary.
    return rows.isEmpty() ? Block() : reportRows(frame, rows, profitColumns(frame, look), table, cut);
}

static int firstNumber(const PaperFrame &frame) { return frame.settings.numberItemsInReports ? 1 : 0; }

ReportBody readItemsProfit(const ReportSource &source)
{
    const QList<GroupFigures> items = readSales(source.db, source.filter, By::Item);
    const QHash<QString, QString> names = readItemNames(source.db, items);
    QList<ProfitRow> rows;
    for (const GroupFigures &item : items)
        rows.append({names.value(item.id, qtTrId("unknown")), item.figures, item.figures.gross});
    return [rows](const PaperFrame &frame) {
        const ProfitLook look{.title = qtTrId("item"), .marginWithoutCost = 0, .firstNumber = frame.isRoll() ? 0 : firstNumber(frame)};
        return profitTable(rows, frame, look, summary(rows, frame), {.most = 25, .isEven = true});
    };
}

/// The sales and returns that a report is about.
static DocumentFilter salesOf(const ReportSource &source)
{
    // Works on a copy, in which whatever types the report's filter held are replaced.
    DocumentFilter filter = source.filter;
    filter.types = documentTypesWhere(&DocumentRules::isSaleOrReturn);
    return filter;
}

static ProfitRow rowOf(const DocumentFigures &bill)
{
    const Figures figures = signedFigures(bill.figures, bill.type);
    // The subtotal is taken from the signed figures, so that it is signed in the same way as the
    // total it is compared with.
    return {documentLabel(bill.type, bill.number), figures, figures.subtotal};
}

ReportBody readInvoicesProfit(const ReportSource &source)
{
    QList<ProfitRow> rows;
    for (const DocumentFigures &bill : readDocumentFigures(source.db, salesOf(source)))
        rows.append(rowOf(bill));
    return [rows](const PaperFrame &frame) {
        const ProfitLook look{.title = qtTrId("BillNumber"), .showsQuantity = false};
        return profitTable(rows, frame, look, summary(rows, frame), {.isEven = true});
    };
}

/// A bill with all that its profit follows from.
struct SoldBill
{
    // readBillsWithLines fills this by position, leaving the lines empty at first.
    ProfitRow sum;
    QList<ProfitRow> lines;
    QString client, user;
    QDateTime date;
    bool isReturn = false;
    std::optional<BalanceChange> balance; ///< its client's
};

/// `end` stands behind all that the bill says.
static Block billBlock(const SoldBill &bill, const PaperFrame &frame, const Block &end)
{
    static const QColor darkGrey(97, 97, 97), soldGround(0xECEFF1), returnedGround(0xFFCDD2);
    const Block title = row({text(bill.sum.name, {.isBold = true}), stretch(), text(frame.time(bill.date), {.colour = darkGrey})});
    // All of this becomes the foot of the table of lines. The balance needs both a known change
    // and a frame that shows balances.
    const Block sums = column({gap(8), bill.balance && frame.showsBalances ? column({balanceRows(*bill.balance), gap(8)}) : Block(),
                               profitRow(bill.sum.figures, bill.sum.before, frame), gap(8),
                               text(labelled(qtTrId("by")) + u' ' + bill.user, {.colour = darkGrey}), end});
    const Block head = heading({box(title, {.padding = 6, .fill = bill.isReturn ? returnedGround : soldGround, .horizontalPadding = 8}),
                                bill.client.isEmpty() ? Block() : column({gap(4), row({labelled(qtTrId("client")), gap(4), bill.client})})});
    return column({head, gap(8), profitTable(bill.lines, frame, {.title = qtTrId("name"), .firstNumber = firstNumber(frame)}, sums)});
}

static QList<SoldBill> readBillsWithLines(const ReportSource &source)
{
    const QList<DocumentFigures> bills = readDocumentFigures(source.db, salesOf(source));
    // Called as soon as the number of bills is known, ahead of reading balances and lines.
    demandPrintable(bills.size());
    QStringList ids, clients;
    for (const DocumentFigures &bill : bills) {
        ids.append(bill.id);
        if (!bill.client.isEmpty())
            clients.append(bill.client);
    }
    // A client with several bills is asked about once; bills without a client added nothing to the
    // list.
    clients.removeDuplicates();
    const QHash<QString, QString> users = readUserNames(source.db), clientNames = readClientNames(source.db);
    const QHash<QString, BalanceChange> balances = readBalanceChanges(source.db, clients, ids);
    // Uses the same filter as the bills, so that the two sets match. It is not const because
    // take() below removes the lines of each bill from it.
    QHash<QString, QList<LineFigures>> lines = readLineFigures(source.db, salesOf(source));

    QList<SoldBill> sold;
    for (const DocumentFigures &bill : bills) {
        SoldBill one{rowOf(bill), {}, clientNames.value(bill.client), users.value(bill.user), bill.date, rulesOf(bill.type).stockSign > 0};
        for (const LineFigures &line : lines.take(bill.id)) {
            const Figures figures = signedFigures(line.figures, bill.type);
            one.lines.append({line.name, figures, figures.gross});
            // The quantity goes back to what was read while the amounts stay signed: 2 pieces
            // brought back for 10 stand as 2 with a total of -10.
            one.lines.last().figures.quantity = line.figures.quantity;
        }
        // Searched for rather than read with a default, so a bill without a balance change stays
        // apart from one whose change is zero.
        if (const auto balance = balances.constFind(bill.id); balance != balances.cend())
            one.balance = *balance;
        sold.append(one);
    }
    return sold;
}

ReportBody readInvoicesDetailsProfit(const ReportSource &source)
{
    const QList<SoldBill> bills = readBillsWithLines(source);
    // The summary adds up the bills, not their lines, so discounts on whole bills are in it.
    QList<ProfitRow> sums;
    for (const SoldBill &bill : bills)
        sums.append(bill.sum);
    return [bills, sums](const PaperFrame &frame) {
        // Each bill has a page of its own on a roll; on a sheet a line parts them.
        const Block between = frame.isRoll() ? pageBreak() : divider({.height = 32, .thickness = 1.5, .colour = QColor(224, 224, 224)});
        const Block ofAll = summary(sums, frame);
        // Bills take the even places and separators the odd ones: 3 bills make last 4 and 5
        // pieces, and the bill at 4 carries the summary. With no bills last is -2, which the check
        // below keeps away from column().
        const int last = 2 * int(bills.size()) - 2;
        return bills.isEmpty() ? Block() : column(last + 1, [=](int index) {
            return index % 2 ? between : billBlock(bills[index / 2], frame, index == last ? ofAll : Block());
        });
    };
}

ReportBody readNetProfit(const ReportSource &source)
{
    // Read without a grouping, so the first entry is taken as the sum of everything.
    const QList<GroupFigures> sales = readSales(source.db, source.filter);
    const QList<ExpenseSum> expenses = readExpenses(source.db, source.filter);
    // Either of the two is enough for a report; the missing side then counts as nothing.
    if (sales.isEmpty() && expenses.isEmpty())
        return [](const PaperFrame &) { return Block(); };
    const Figures sold = sales.isEmpty() ? Figures() : sales.first().figures;
    return [sold, spent = sumOfAmounts(expenses, &ExpenseSum::value)](const PaperFrame &frame) {
        return column({gap(10), netProfits(sold, spent, frame)});
    };
}
