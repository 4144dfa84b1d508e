#include "printing/paperframe.h"
#include "base/dateformat.h"
#include "base/translator.h"
#include "records/money.h"

using namespace paper;

QString labelled(const QString &text) { return text + u':'; }
QString ownName(const QString &name) { return name.isEmpty() ? name : qtTrId(name.toUtf8().constData()); }
Block makerLine(double size) { return text(qtTrId("Powered by Talvoro Ltd"), {.size = size, .align = Align::Centre}); }

QString PaperFrame::shopName() const { return company && !company->name.isEmpty() ? company->name : settings.posName; }
QString PaperFrame::time(const QDateTime &time) const { return formatDateTime(time, locale); }

QString PaperFrame::money(double amount) const
{
    const QString sign = Currency{{}, settings.currencyName, settings.currencySymbol, settings.currencyCode}.sign();
    return sign.isEmpty() ? amountText(amount) : Translator::isolated(amountText(amount)) + u' ' + sign; // else "-5" ends with its minus
}

Paper PaperFrame::paper() const
{
    Paper paper = isRoll() ? Paper::roll() : Paper::a4();
    paper.margins = {station.left, station.top, station.right, station.bottom};
    paper.fontFactor = station.fontFactor;
    paper.fontFamily = fontFamily(station.fontFamily);
    return paper;
}

Block PaperFrame::companyBlock() const
{
    const Company shop = company.value_or(Company());
    const Address address = shop.address ? *shop.address : Address();
    const Align align = isRoll() ? Align::Centre : Align::End;
    const Block lines = column({gap(4), text(shopName(), {.size = 14}), gap(4), address.line1,
                                text(address.line2, {.isBold = false, .colour = dividerGrey}), shop.tel, shop.email, shop.website},
                               {.align = align});
    if (isRoll())
        return column({image(shop.logoUri, 120, 80), lines}, {.align = align});
    return column({row({image(shop.logoUri, 100, 70), lines.shared()}), gap(10)});
}

Block PaperFrame::stationHeader(double bandHeight) const
{
    return station.header.isEmpty() ? Block() : column({station.header, divider({.height = bandHeight})});
}

Block PaperFrame::sheetFooter(int page, int pages) const
{
    const QString number = QStringLiteral("%1 %2 %3 %4").arg(qtTrId("Page")).arg(page).arg(qtTrId("of")).arg(pages);
    const auto told = [](const QString &label, const QString &value) { return QStringLiteral("%1 %2").arg(labelled(label), value); };
    return column({divider({.height = 8}), station.footer, station.footer.isEmpty() ? Block() : divider({.height = 8}),
                   row({told(qtTrId("printedBy"), userName), number, told(qtTrId("printDate"), time(now))}, Arrange::Between, {.size = 9}),
                   gap(10), makerLine(9)});
}

Block PaperFrame::rollFooter() const
{
    return column({gap(4), row({labelled(qtTrId("printedBy")), stretch(), labelled(qtTrId("printDate"))}),
                   row({userName, stretch(), time(now)}), station.footer, divider({.height = 4, .thickness = 0.5}), makerLine(8)});
}

static Block titleBlock(const ReportHead &head, const PaperFrame &frame)
{
    std::vector<Block> blocks{text(head.title, {.align = Align::Centre}), gap(8)};
    if (head.shift)
        blocks.push_back(text(QStringLiteral("%1 %2").arg(labelled(qtTrId("shift"))).arg(*head.shift), {.align = Align::Centre}));
    if (head.from.isValid() || head.to.isValid()) {
        const auto bound = [&](const QDateTime &time) { return time.isValid() ? frame.time(time) : QStringLiteral("NA"); };
        blocks.push_back(row({bound(head.from), stretch(), "-", stretch(), bound(head.to)}));
    }
    for (const auto &[label, chosen] : head.filters)
        if (!chosen.isEmpty())
            blocks.push_back(row(
                {label, gap(4), chosen.size() == 1 ? chosen.first() : QStringLiteral("%1 %2").arg(chosen.size()).arg(qtTrId("selected"))}));
    blocks.push_back(divider({.height = 4}));
    blocks.push_back(frame.stationHeader(frame.isRoll() ? 4 : 8));
    return column(std::move(blocks), {.size = frame.isRoll() ? 0.0 : 15.0});
}

Printout reportPrintout(const ReportHead &head, const PaperFrame &frame, const Block &body)
{
    const Block notes = head.shiftNotes.isEmpty() ? Block() : column({gap(8), qtTrId("notes"), head.shiftNotes}, {.size = 8});
    const Block content = body ? body : column({gap(20), text(qtTrId("No data available."), {.align = Align::Centre}), gap(20)});
    const Block company = frame.companyBlock();

    Printout report{.title = head.title, .paper = frame.paper(), .body = column({content, frame.isRoll() ? Block() : stretch(), notes})};
    report.header = [=](int page) {
        return page > 1 ? gap(frame.isRoll() ? 10 : 20)
                        : column({company, divider({.height = 8}), titleBlock(head, frame), gap(frame.isRoll() ? 0 : 6)});
    };
    report.footer = [=](int page, int pages) {
        if (!frame.isRoll())
            return frame.sheetFooter(page, pages);
        PaperFrame ofPage = frame;
        if (page < pages)
            ofPage.station.footer.clear();
        const QString number = QStringLiteral("%1 %2 %3 %4").arg(qtTrId("Page")).arg(page).arg(qtTrId("of")).arg(pages);
        return column({divider({.height = 8}), text(number, {.align = Align::Centre}), ofPage.rollFooter()});
    };
    return report;
}

TableLook reportTable(const PaperFrame &frame)
{
    return frame.isRoll() ? TableLook{.padding = 3, .grid = dividerGrey, .headerFill = QColor()} : TableLook();
}

TableLook wideTable(const PaperFrame &frame)
{
    return frame.isRoll() ? TableLook{.padding = 2, .grid = QColor(), .headerFill = QColor(), .nameAboveUpTo = anyWidth} : TableLook();
}

Block rollSlices(const PaperFrame &frame, int rows, std::function<Block(int from, int count)> slice, const RollCut &cut)
{
    if (!frame.isRoll() || rows <= cut.most)
        return slice(0, rows);
    const int pages = (rows + cut.most - 1) / cut.most;
    const int onPage = cut.isEven ? (rows + pages - 1) / pages : cut.most;
    return column(2 * pages - 1, [=](int index) {
        const int from = index / 2 * onPage;
        return index % 2 ? pageBreak() : slice(from, std::min(onPage, rows - from));
    });
}
