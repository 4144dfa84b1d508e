#include "printing/reportblocks.h"

using namespace paper;

Block documentTitleRow(const QString &title, std::optional<int> number, std::optional<int> order)
{
    const Block orderBox = order
                               ? box(row({text(qtTrId("order number"), {.size = 9}), gap(4), text(QString::number(*order), {.size = 15})}),
                                     {.border = 1, .horizontalPadding = 6})
                               : Block();
    const Block name = row({title, gap(8), number ? text(QStringLiteral("(%1)").arg(*number), {.size = 15}) : Block()});
    return orderBox ? ends(name, orderBox) : name;
}

Block correctedAmount(double before, double after, const TextStyle &style, double struckSize)
{
    const Block amount = text(amountText(after), style);
    return std::abs(before) <= std::abs(after)
               ? amount
               : column({text(amountText(before), {.size = struckSize, .align = style.align, .line = TextStyle::Through}), amount});
}

QString percentText(double percent) { return formatNumberTrimmed(percent, 2) + u'%'; }

Block balanceRows(const BalanceChange &balance)
{
    const auto line = [](const QString &label, double amount) { return row({labelled(label), gap(5), amountText(amount)}); };
    return column({line(qtTrId("Previous Balance"), balance.before), line(qtTrId("Current Balance"), balance.after)});
}

Block profitRow(const Figures &sales, double before, const PaperFrame &frame, const TextStyle &style)
{
    const std::vector<Column<Figures>> columns{
        {.title = qtTrId("totalCost"), .cell = [](const Figures &sum) { return amountText(sum.cost); }, .isShown = frame.showsCosts},
        {.title = qtTrId("total"), .cell = [=](const Figures &sum) { return correctedAmount(before, sum.total); }},
        {.title = qtTrId("profit"), .cell = [](const Figures &sum) { return amountText(sum.profit()); }},
        {.title = qtTrId("margin"), .cell = [](const Figures &sum) { return percentText(sum.margin()); }}};
    return column({table<Figures>(QList{sales}, columns, {.padding = 2, .grid = Qt::transparent, .headerFill = QColor()})}, style);
}

/// A step on the way from the sales to what is left of them.
struct ProfitStep
{
    QString label;
    const char *sign;
    double amount;
    bool isLast = false;
};

Block netProfits(const Figures &sales, double expenses, const PaperFrame &frame)
{
    static const QColor gain(0x2E7D32), loss(0xC62828);
    const double discount = sales.billDiscount();
    QList<ProfitStep> steps{{qtTrId("Total items sales"), "+", sales.subtotal}};
    if (frame.showsCosts)
        steps.append({qtTrId("Total items Cost"), "-", sales.cost});
    if (discount != 0)
        steps.append({qtTrId("discount"), "-", discount});
    steps.append({qtTrId("Total profits"), "=", sales.profit()});
    if (frame.showsExpenses)
        steps += {{qtTrId("Total expenses"), "-", expenses}, {qtTrId("netProfits"), "=", toAmount(sales.profit() - expenses), true}};

    const auto sign = [](const ProfitStep &step) {
        return text(QString::fromLatin1(step.sign), {.colour = *step.sign == '+' ? gain : *step.sign == '-' ? loss : QColor()});
    };
    const auto amount = [](const ProfitStep &step) {
        return text(amountText(step.amount), {.isBold = step.isLast, .colour = step.isLast && step.amount < 0 ? loss : QColor()});
    };
    return table<ProfitStep>(
        steps,
        {{.cell = [](const ProfitStep &step) { return text(step.label, {.isBold = step.isLast}); }, .share = 3, .align = Align::Start},
         {.cell = sign, .align = Align::Centre},
         {.cell = amount, .share = 2}},
        {.padding = 4, .grid = QColor(), .headerFill = QColor()});
}
