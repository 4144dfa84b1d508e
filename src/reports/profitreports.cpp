#include "ledger/figures.h"
#include "printing/reportblocks.h"
#include "reports/reportbodies.h"

using namespace paper;

/// A row of a profit report: an item, a bill, or a line of it. What was brought back is negative.
struct ProfitRow
{
    QString name;
    Figures figures;
    double before = 0; ///< the total without the discount that is told
    double margin = 0;
};

static Figures negated(const Figures &figures) { return Figures().add(figures, -1); }

/// What was sold, or taken back.
static ProfitRow soldRow(const QString &name, const Figures &figures, bool isReturn, double before)
{
    return isReturn ? ProfitRow{name, negated(figures), -before, -figures.margin()} : ProfitRow{name, figures, before, figures.margin()};
}

static std::vector<Column<ProfitRow>> profitColumns(const PaperFrame &frame, const QString &nameTitle, bool showsQuantity)
{
    const double share = frame.isRoll() ? 0 : 1;
    const auto amount = [](double value) { return amountText(value); };
    return {{.title = nameTitle, .cell = &ProfitRow::name, .share = frame.isRoll() ? 1 : 2.5, .align = Align::Start},
            {.title = qtTrId("qty"),
             .cell = [=](const ProfitRow &row) { return formatNumberTrimmed(row.figures.quantity, 0); },
             .share = share,
             .isShown = showsQuantity},
            {.title = qtTrId("cost"),
             .cell = [=](const ProfitRow &row) { return amount(row.figures.cost); },
             .share = share,
             .isShown = frame.showsCosts},
            {.title = qtTrId("total"),
             .cell = [](const ProfitRow &row) { return correctedAmount(row.before, row.figures.total); },
             .share = share},
            {.title = qtTrId("profit"), .cell = [=](const ProfitRow &row) { return amount(row.figures.profit()); }, .share = share},
            {.title = qtTrId("margin"), .cell = [](const ProfitRow &row) { return percentText(row.margin); }, .share = share}};
}
/// The sales that a report is about.
static DocumentFilter salesOf(const ReportSource &source)
{
    DocumentFilter filter = source.filter;
    filter.types = documentTypesWhere(&DocumentRules::isSaleOrReturn);
    return filter;
}

static bool isReturn(const DocumentFigures &bill) { return rulesOf(bill.type).stockSign > 0; }

static QString documentLabel(const DocumentFigures &document)
{
    const QString type = qtTrId(rulesOf(document.type).labelKey);
    return document.number ? QStringLiteral("%1 %2").arg(type).arg(*document.number) : type;
}

/// What all rows come to, below their table.
static Block withSummary(const Block &rowsTable, const QList<ProfitRow> &rows, const PaperFrame &frame)
{
    Figures sum;
    for (const ProfitRow &row : rows)
        sum.add(row.figures);
    return rows.isEmpty() ? Block() : column({rowsTable, gap(15), profitRow(sum, frame)});
}

ReportBody readItemsProfit(const ReportSource &source)
{
    const QList<GroupFigures> items = readSales(source.db, source.filter, By::Item);
    const QHash<QString, QString> names = readItemNames(source.db, items);
    QList<ProfitRow> rows;
    for (const GroupFigures &item : items) {
        const Figures &sold = item.figures;
        rows.append({names.value(item.id, qtTrId("unknown")), sold, sold.gross, sold.cost > 0 ? sold.margin() : 0});
    }
    return [rows](const PaperFrame &frame) {
        TableLook look = reportTable(frame);
        look.firstNumber = !frame.isRoll() && frame.settings.numberItemsInReports;
        return withSummary(reportRows(frame, rows, profitColumns(frame, qtTrId("product"), true), look, {.most = 25, .isEven = true}), rows,
                           frame);
    };
}

ReportBody readInvoicesProfit(const ReportSource &source)
{
    QList<ProfitRow> rows;
    for (const DocumentFigures &bill : readDocumentFigures(source.db, salesOf(source)))
        rows.append(soldRow(documentLabel(bill), bill.figures, isReturn(bill), bill.figures.subtotal));
    return [rows](const PaperFrame &frame) {
        return withSummary(reportRows(frame, rows, profitColumns(frame, qtTrId("BillNumber"), false), reportTable(frame), {.isEven = true}),
                           rows, frame);
    };
}
