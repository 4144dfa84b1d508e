/*
 * Makes the bodies of the traded quantities reports and of the stock report. Each public reader
 * first takes what it needs from the database, then returns a closure that holds this data by
 * value and lays it out for whichever frame it is given, a roll or a sheet. Traded figures are
 * gathered by item and then summed into item groups, with one quantity for each document type in
 * `movements`. The stock report filters its items first, and the flags of the frame decide which
 * cost and price figures are shown. With no data, both give an empty block.
 */
#include "base/orderedgroups.h"
#include "base/translator.h"
#include "ledger/figures.h"
#include "ledger/stock.h"
#include "printing/reportblocks.h"
#include "records/money.h"
#include "reports/reportbodies.h"
#include <QGuiApplication>

using namespace paper;

static const QColor ruleGrey(224, 224, 224);

// What was traded

struct Movement
{
    DocumentType type;
    const char *title;
};
// The index in this table is what ties a number to its document type: `Traded::quantities`, the
// legend and the detailed columns all follow this order.
static constexpr std::array movements{
    Movement{DocumentType::Sale, QT_TRID_NOOP("sales")}, Movement{DocumentType::SaleReturn, QT_TRID_NOOP("salesReturn")},
    Movement{DocumentType::Purchase, QT_TRID_NOOP("purchase")}, Movement{DocumentType::PurchaseReturn, QT_TRID_NOOP("purchaseReturn")}};

// The mark comes from the same stockSign that `net()` multiplies by; a sign of zero would print a
// minus.
static QString signOf(size_t movement)
{
    return rulesOf(movements[movement].type).stockSign > 0 ? QStringLiteral("+") : QStringLiteral("-");
}

/// How much of something went each way.
struct Traded
{
    // One slot for each row of `movements`, zero until it is filled. Directions are not stored
    // here: they are applied when the slots are summed or printed.
    std::array<double, movements.size()> quantities{};

    void add(const Traded &other)
    {
        for (size_t i = 0; i < movements.size(); ++i)
            quantities[i] += other.quantities[i];
    }
    /// What it has changed in the stock.
    double net() const
    {
        // With signs of -1, +1, +1 and -1, as in the sample text of `told`, quantities of 5, 2, 0
        // and 0 give -5 + 2 + 0 - 0 = -3.
        double sum = 0;
        for (size_t i = 0; i < movements.size(); ++i)
            sum += rulesOf(movements[i].type).stockSign * quantities[i];
        return sum;
    }
    /// "[-5], [+2], [+0], [-0]" in the order of the legend, or all in one.
    QString told(bool inDetail) const
    {
        if (!inDetail)
            return formatTrimmedDecimal(net());
        QStringList parts;
        for (size_t i = 0; i < movements.size(); ++i)
            parts.append(Translator::isolated(QStringLiteral("[%1%2]").arg(signOf(i), formatTrimmedDecimal(quantities[i]))));
        // U+200F is the right-to-left mark, an invisible character with a strong direction. Put
        // first, it makes a line without letters take its order from the right.
        const QString mark = QGuiApplication::isRightToLeft() ? QString(QChar(0x200F)) : QString(); // figures alone run from the left
        return mark + parts.join(QStringLiteral(", "));
    }
};

struct TradedItem
{
    QString id, name;
    Traded traded;
};
struct TradedGroup
{
    QString id, title;
    QList<TradedItem> items;
    Traded traded;
};

// Turns the figures around: entries for one item under several document types become one
// TradedItem, and the items are then put into groups whose totals grow along the way.
static QList<TradedGroup> readTraded(const ReportSource &source)
{
    const QHash<QString, QString> titles = readNames(source.db, "SELECT id, title FROM ItemGroup"),
                                  groupOfItem = readNames(source.db, "SELECT id, groupId FROM Items WHERE groupId IS NOT NULL");
    const QList<GroupFigures> figures = readFigures(source.db, source.filter, By::Item);
    const QHash<QString, QString> names = readItemNames(source.db, figures);
    // Nothing here assigns `id` of an item or a group, yet both are read below, so this relies on
    // OrderedGroups storing the key in a new entry.
    OrderedGroups<TradedItem> items;
    // The quantity is assigned, not added, which relies on at most one entry for a pair of item
    // and type. Entries of 5 for Sale and 2 for SaleReturn fill {5, 2, 0, 0}. An item found only
    // under types outside `movements` gets no row at all.
    for (const GroupFigures &item : figures)
        for (size_t i = 0; i < movements.size(); ++i)
            if (movements[i].type == item.type)
                items[item.id].traded.quantities[i] = item.figures.quantity;
    OrderedGroups<TradedGroup> groups;
    for (TradedItem item : items.all()) {
        item.name = names.value(item.id);
        // An item without a group is missing from `groupOfItem`, so its key is an empty string and
        // all such items meet in one group.
        TradedGroup &group = groups[groupOfItem.value(item.id)];
        // The fallback title also serves a group id that has no row in ItemGroup.
        group.title = titles.value(group.id, qtTrId("Unclassified"));
        group.items.append(item);
        group.traded.add(item.traded);
    }
    return groups.all();
}

/// What the numbers in brackets are.
static QString legend(bool inDetail)
{
    // Has the same two shapes as `Traded::told` and the same order, so the third bracket of a row
    // is explained by the third title here.
    if (!inDetail)
        return qtTrId("quantity");
    QStringList parts;
    for (size_t i = 0; i < movements.size(); ++i)
        parts.append(QStringLiteral("[%1] %2").arg(signOf(i), qtTrId(movements[i].title)));
    return parts.join(QStringLiteral(", "));
}

// Holds what was read and nothing about the paper, so one copy can be laid out for several frames.
struct TradedPaper
{
    QList<TradedGroup> groups;
    bool inDetail = false;

    Block legendRow(double size) const
    {
        return row({qtTrId("theItem"), leader().shared(), legend(inDetail)}, Arrange::Start, {.size = size, .colour = dividerGrey});
    }
    Block allItems(double size) const
    {
        // Adding up the group totals is enough, since each item stands in just one group.
        Traded all;
        for (const TradedGroup &group : groups)
            all.add(group.traded);
        return row({text(qtTrId("All Items"), {.size = size}), leader(3).shared(), all.told(inDetail)});
    }
    Block groupRow(const TradedGroup &group) const
    {
        return row({text(QStringLiteral("- ") + group.title, {.isBold = true, .isHeading = true}), leader().shared(),
                    group.traded.told(inDetail)});
    }

    Block onRoll(const PaperFrame &frame) const
    {
        // Groups and items are flattened into one list, so that any run of rows can make a slice.
        // The total is the first row, which is why the first group, met when the list holds one
        // row, gets no gap above it.
        std::vector<Block> rows{column({allItems(12), gap(4)})};
        // Runs on through the groups and does not start again in each.
        int number = 0;
        for (const TradedGroup &group : groups) {
            rows.push_back(column({gap(rows.size() > 1 ? 10 : 0), indented(groupRow(group), 8), gap(4)}));
            for (const TradedItem &item : group.items) {
                const Block position = frame.settings.numberItemsInReports ? row({QString::number(++number), gap(4)}) : Block();
                rows.push_back(column({indented(row({position, item.name, leader().shared(), item.traded.told(inDetail)}), 16), gap(4)}));
            }
        }
        // Every slice begins with the legend, then come its rows: 3 rows from 20 make 4 entries,
        // the legend at index 0 and rows 20 to 22 at indexes 1 to 3. The rows are captured by
        // value, so the slices do not depend on locals of this method.
        const auto slice = [rows, heads = legendRow(7)](int from, int count) {
            return column(count + 1, [=](int index) { return index == 0 ? heads : rows[from + index - 1]; });
        };
        return indented(rollSlices(frame, int(rows.size()), slice, {.isEven = true}), 5, 5);
    }

    Block onSheet(const PaperFrame &frame) const
    {
        TableLook look = reportTable(frame);
        look.headerSize = 14;
        // Each group's table is handed this same first number, so counting starts afresh in every
        // group, unlike on a roll.
        look.firstNumber = frame.settings.numberItemsInReports ? 1 : 0;
        std::vector<Column<TradedItem>> columns{
            {.title = qtTrId("theItem"), .cell = &TradedItem::name, .share = inDetail ? 2.5 : 1, .align = Align::Start}};
        if (!inDetail)
            columns.push_back(
                {.title = qtTrId("quantity"), .cell = [](const TradedItem &item) { return item.traded.told(false); }, .share = 0});
        // `inDetail` in the condition skips the loop for the net report, which already has its one
        // quantity column. The cells outlive the loop, so `i` is captured by value.
        for (size_t i = 0; inDetail && i < movements.size(); ++i)
            columns.push_back({.title = qtTrId(movements[i].title), .cell = [i](const TradedItem &item) {
                                   return signOf(i) + formatTrimmedDecimal(item.traded.quantities[i]);
                               }});
        std::vector<Block> blocks{legendRow(0), gap(5), allItems(15), gap(inDetail ? 15 : 10)};
        for (const TradedGroup &group : groups)
            blocks.insert(blocks.end(), {groupRow(group), gap(5), indented(table<TradedItem>(group.items, columns, look), 20), gap(15)});
        return column(std::move(blocks));
    }
};

ReportBody readTradedQuantities(const ReportSource &source)
{
    // Both kinds read the same data and differ only in how it is told.
    const TradedPaper paper{readTraded(source), source.request.kind == ReportKind::DetailedTradedQuantitiesReport};
    // The closure must not keep `source`, whose members are partly references that need not live
    // until the pages are laid out.
    return [paper](const PaperFrame &frame) {
        return paper.groups.isEmpty() ? Block() : frame.isRoll() ? paper.onRoll(frame) : paper.onSheet(frame);
    };
}

// What is there

/// At what it has cost, or at the shop's own price for those who may not know that.
static Block stockEntry(const StockedItem &item, const PaperFrame &frame)
{
    const bool costs = frame.showsCosts;
    const auto figure = [](const char *name, double value) {
        return QStringLiteral("%1 (%2)").arg(qtTrId(name), Translator::isolated(formatTrimmedDecimal(value)));
    };
    // Costs win where the frame shows both: 3 pieces at a cost of 4 begin as "qty (3) * cost price
    // (4)", followed by the total cost. Where it shows neither, the quantity stands alone.
    QString sum = figure("qty", item.quantity);
    if (costs || frame.showsPrices)
        sum += QStringLiteral(" * %1 = %2")
                   .arg(costs ? figure("cost price", item.costPrice) : figure("DefaultSellingPrice", item.salePrice),
                        frame.money(costs ? item.totalCost() : item.totalSale()));
    return column({text(item.name, {.isBold = true}), text(sum, {.size = 7, .align = Align::End}), gap(4)});
}

static Block stockOnRoll(const QList<StockedItem> &items, const PaperFrame &frame)
{
    const Block rule = divider({.height = 4, .thickness = 0.5, .colour = ruleGrey});
    // Rules stand only between entries, so 3 items make 5 blocks: entries at the even indexes 0, 2
    // and 4, which halve to items 0, 1 and 2, and rules at 1 and 3.
    const auto slice = [=](int from, int count) {
        return column(2 * count - 1, [=](int index) { return index % 2 ? rule : stockEntry(items[from + index / 2], frame); });
    };
    const double total = sumOfAmounts(items, frame.showsCosts ? &StockedItem::totalCost : &StockedItem::totalSale);
    const auto bold = [](const QString &words) { return text(words, {.isBold = true}); };
    const Block sum = row({bold(qtTrId(frame.showsCosts ? "totalCost" : "totalSale")), stretch(), bold(frame.money(total))});
    return indented(column({rollSlices(frame, int(items.size()), slice, {.most = 15}),
                            frame.showsCosts || frame.showsPrices ? column({divider({.colour = ruleGrey}), sum}) : Block()}),
                    8, 8);
}

// A markup is relative to the cost, so without a positive cost there is none to work out and 0 is
// shown.
static QString markupText(double sale, double cost) { return percentText(cost > 0 ? markupOf(sale, cost) : 0); }

static Block stockOnSheet(const QList<StockedItem> &items, const PaperFrame &frame)
{
    const double cost = sumOfAmounts(items, &StockedItem::totalCost), sale = sumOfAmounts(items, &StockedItem::totalSale);
    double quantity = 0;
    for (const StockedItem &item : items)
        quantity += item.quantity;
    const bool costs = frame.showsCosts, prices = frame.showsPrices;
    // `std::invoke` lets one helper take both plain fields such as costPrice and methods such as
    // totalCost.
    const auto amount = [](auto value) { return [value](const StockedItem &item) { return amountText(std::invoke(value, item)); }; };
    // The total under "profit" is the markup of the two sums, not a sum or mean of the percentages
    // above it: sales of 30 and 150 at costs of 10 and 140 compare 180 with 150. That column needs
    // both flags, because a markup and one of the two prices give away the other.
    return table<StockedItem>(
        items,
        {{.title = qtTrId("theItem"), .cell = &StockedItem::name, .share = 2, .align = Align::Start, .total = qtTrId("total")},
         {.title = qtTrId("quantity"),
          .cell = [](const StockedItem &item) { return formatTrimmedDecimal(item.quantity); },
          .total = formatTrimmedDecimal(quantity)},
         {.title = qtTrId("cost price"), .cell = amount(&StockedItem::costPrice), .isShown = costs},
         {.title = qtTrId("DefaultSellingPrice"), .cell = amount(&StockedItem::salePrice), .isShown = prices},
         {.title = qtTrId("profit"),
          .cell = [](const StockedItem &item) { return markupText(item.salePrice, item.costPrice); },
          .isShown = costs && prices,
          .total = markupText(sale, cost)},
         {.title = qtTrId("totalCost"), .cell = amount(&StockedItem::totalCost), .isShown = costs, .total = amountText(cost)},
         {.title = qtTrId("totalSale"), .cell = amount(&StockedItem::totalSale), .isShown = prices, .total = amountText(sale)}},
        reportTable(frame));
}

ReportBody readInventoryReport(const ReportSource &source)
{
    const DocumentFilter &filter = source.filter;
    // The end of a shift goes before the end of the period. The beginning is not used, as stock is
    // told for one moment.
    const QDateTime end = filter.shiftEnd.isValid() ? filter.shiftEnd : filter.to;
    // The limit moves to the first millisecond after the end, so that 23:59:59.999 becomes
    // midnight and the last moment still lies before it. An invalid end is passed on as it is.
    QList<StockedItem> items = readStockedItems(source.db, source.settings.defaultInventory, end.isValid() ? end.addMSecs(1) : end);
    // Chosen items make chosen groups count for nothing, and with neither every item passes. Only
    // a quantity of exactly 0 is dropped, so negative stock stays in the report.
    items.removeIf([&](const StockedItem &item) {
        const bool isChosen = !filter.items.isEmpty()        ? filter.items.contains(item.itemId)
                              : !filter.itemGroups.isEmpty() ? filter.itemGroups.contains(item.group)
                                                             : true;
        return !isChosen || (item.quantity == 0 && !source.request.showsZeroStock);
    });
    const QString inventory = readNames(source.db, "SELECT id, name FROM Inventories").value(source.settings.defaultInventory);
    return [items, inventory](const PaperFrame &frame) {
        if (items.isEmpty())
            return Block();
        return column({row({labelled(qtTrId("inventory")), gap(5), text(ownName(inventory), {.isBold = true})}), gap(8),
                       frame.isRoll() ? stockOnRoll(items, frame) : stockOnSheet(items, frame)});
    };
}
