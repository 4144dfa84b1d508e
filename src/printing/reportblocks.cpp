#include "printing/reportblocks.h"

using namespace paper;

Block documentTitleRow(const QString &title, std::optional<int> number, std::optional<int> order)
{
    const Block orderBox = order
                               ? box(row({text(qtTrId("order number"), {.size = 9}), gap(4), text(QString::number(*order), {.size = 15})}),
                                     {.border = 1, .horizontalPadding = 6})
                               : Block();
    return row({title, gap(8), number ? text(QStringLiteral("(%1)").arg(*number), {.size = 15}) : Block(), stretch(), orderBox});
}

Block correctedAmount(double before, double after, const TextStyle &style, double struckSize)
{
    const Block amount = text(amountText(after), style);
    return std::abs(before) <= std::abs(after)
               ? amount
               : column({text(amountText(before), {.size = struckSize, .align = style.align, .line = TextStyle::Through}), amount});
}

QString percentText(double percent, int digits) { return formatNumberTrimmed(percent, digits) + u'%'; }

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

Block netProfits(const Figures &sales, double expenses, const PaperFrame &frame)
{
    static const QColor gain(0x2E7D32), loss(0xC62828);
    const auto line = [](const QString &label, const QString &sign, const QColor &colour, double amount) {
        return row({Block(label).shared(3), text(sign, {.align = Align::Centre, .colour = colour}).shared(),
                    text(amountText(amount), {.align = Align::Centre}).shared(2)});
    };
    const Block under = divider({.height = 8, .dash = 3});
    const double discount = sales.billDiscount(), left = toAmount(sales.profit() - expenses);
    const Block net =
        column({under, line(qtTrId("Total expenses"), QStringLiteral("-"), loss, expenses), under,
                row({text(qtTrId("netProfits"), {.isBold = true}).shared(3), text(QStringLiteral("="), {.align = Align::Centre}).shared(),
                     text(amountText(left), {.isBold = true, .align = Align::Centre, .colour = left < 0 ? loss : QColor()}).shared(2)})});
    return box(column({line(qtTrId("Total items sales"), QStringLiteral("+"), gain, sales.subtotal),
                       frame.showsCosts ? line(qtTrId("Total items Cost"), QStringLiteral("-"), loss, sales.cost) : Block(),
                       discount != 0 ? line(qtTrId("discount"), QStringLiteral("-"), loss, discount) : Block(), under,
                       line(qtTrId("Total profits"), QStringLiteral("="), {}, sales.profit()), frame.showsExpenses ? net : Block()}),
               {.horizontalPadding = 5});
}
