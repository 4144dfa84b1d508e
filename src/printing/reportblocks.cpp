#include "printing/reportblocks.h"

using namespace paper;

Block documentTitleRow(const QString &title, std::optional<int> number, std::optional<int> order)
{
    return row({title, gap(8), number ? text(QStringLiteral("(%1)").arg(*number), {.size = 15}) : Block(), stretch(),
                order ? box(text(QString::number(*order), {.size = 15}), {.border = 1, .horizontalPadding = 6}) : Block()});
}

Block billHead(const Document &bill, const Settings &settings)
{
    return column({documentTitleRow(qtTrId(rulesOf(bill.type).labelKey), settings.showBillNumber ? bill.number : std::nullopt,
                                    settings.showOrderNumber ? bill.orderNumber : std::nullopt),
                   gap(8), bill.client ? row({qtTrId("client : "), gap(4), bill.client->name}) : Block()});
}

Figures salesFigures(const QList<Document> &documents)
{
    Figures figures;
    for (const Document &document : documents)
        if (const DocumentRules &rules = rulesOf(document.type); rules.isSaleOrReturn())
            figures.add(figuresOf(document), -rules.stockSign);
    return figures;
}

Block profitRow(const QList<Document> &documents)
{
    const Figures sales = salesFigures(documents);
    const bool isLowered = sales.discount() > 0;
    const auto figure = [](const QString &label, const Block &value) { return column({label, value}, {.align = Align::Centre}); };
    const Block figures =
        row({figure(qtTrId("totalCost"), amountText(sales.cost)), gap(5),
             figure(qtTrId("total"), column({isLowered ? text(amountText(sales.gross), {.size = 8, .line = TextStyle::Through}) : Block(),
                                             amountText(sales.total)})),
             gap(5), figure(qtTrId("profit"), amountText(sales.profit())), gap(5),
             figure(qtTrId("margin"), formatNumberTrimmed(sales.margin(), 3) + u'%')},
            Arrange::Around);
    return isLowered ? column({gap(8), figures, gap(8)}) : figures;
}

double paidExpenses(const QList<Expense> &expenses, const QList<Document> &documents)
{
    double paid = 0;
    for (const Expense &expense : expenses) {
        const auto voucher =
            std::find_if(documents.begin(), documents.end(), [&](const Document &document) { return document.id == expense.voucher; });
        if (voucher != documents.end())
            paid += figuresOf(*voucher).total;
    }
    return toAmount(paid);
}

Block netProfits(const QList<Document> &documents, const QList<Expense> &expenses)
{
    static const QColor gain(0x4CAF50), loss(0xF44336);
    const Figures sales = salesFigures(documents);
    const double spent = paidExpenses(expenses, documents);
    const auto line = [](const QString &label, const QString &sign, const QColor &colour, double amount) {
        return row({Block(label).shared(3), text(sign, {.align = Align::Centre, .colour = colour}).shared(),
                    text(amountText(amount), {.align = Align::Centre}).shared(2)});
    };
    const Block under = divider({.height = 8, .dash = 3});
    return box(column({line(qtTrId("Total items sales"), QStringLiteral("+"), gain, sales.subtotal),
                       line(qtTrId("Total items Cost"), QStringLiteral("-"), loss, sales.cost), under,
                       line(qtTrId("Total profits"), QStringLiteral("="), {}, sales.profit()), under,
                       line(qtTrId("Total expenses"), QStringLiteral("-"), loss, spent), under,
                       line(qtTrId("netProfits"), QStringLiteral("="), {}, toAmount(sales.profit() - spent))}),
               {.horizontalPadding = 5});
}
