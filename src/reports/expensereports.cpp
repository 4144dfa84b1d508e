/*
 * Reads the expenses a report asks for, sorts them into groups and lays them out as printable
 * blocks. The database is read while the report body is made; the function handed back keeps the
 * groups and picks the roll or sheet layout from its frame. An empty group category stands for one
 * group of everything: both layouts then name the category beside each expense and put the total
 * at the end, where named groups have a heading with their total above them.
 */
#include "base/orderedgroups.h"
#include "ledger/figures.h"
#include "reports/reportbodies.h"

using namespace paper;

static const QColor darkGrey(97, 97, 97), ruleGrey(224, 224, 224);

/// An expense, in words.
struct ExpenseRow
{
    QString title, description, category;
    QDateTime date;
    double value = 0;
};

/// Those of a category, or all of them.
struct ExpenseGroup
{
    QString category; ///< none where all stand together
    QList<ExpenseRow> expenses;
    double total() const { return sumOfAmounts(expenses, &ExpenseRow::value); }
};

static QList<ExpenseGroup> readGroups(const ReportSource &source)
{
    const QHash<QString, QString> categories = readCategoryPaths(source.db);
    const bool isByCategory = source.request.kind == ReportKind::ExpensesReportByCategory;
    OrderedGroups<ExpenseGroup> groups;
    for (const SpentMoney &expense : readSpentMoney(source.db, source.filter, source.request.expenseCategories)) {
        // An id with no known path counts as unclassified. The key is the path as text, so in the
        // report by category all such expenses meet in one group; otherwise each key is empty and
        // a single group takes them all.
        const QString category = categories.value(expense.category, qtTrId("Unclassified")), group = isByCategory ? category : QString();
        const QString description = source.request.showsDescriptions ? expense.description : QString();
        // The values follow the order of ExpenseRow's fields. The group's own category is not set
        // here: the layouts count on OrderedGroups to put the key there.
        groups[group].expenses.append({expense.title, description, category, expense.createdAt, expense.value});
    }
    return groups.all();
}

static Block totalLine(const QString &label, double total, const PaperFrame &frame)
{
    const auto bold = [](const QString &words) { return text(words, {.isBold = true, .isHeading = true}); };
    return frame.showsExpenses ? row({bold(label), leader().shared(), bold(frame.money(total))}) : bold(label);
}

static Block entry(const ExpenseRow &expense, bool showsCategory, const PaperFrame &frame)
{
    // Both places are filled in one pass, so a title that itself contains "%2" comes through
    // unchanged.
    const QString title = showsCategory ? QStringLiteral("%1 - %2").arg(expense.title, expense.category) : expense.title;
    return column(
        {text(title, {.maxLines = 4}), gap(2),
         row({text(frame.time(expense.date), {.size = 7}), stretch(), frame.showsExpenses ? frame.money(expense.value) : QString()}),
         text(expense.description, {.size = 7, .maxLines = 6}), gap(4)});
}

static Block onRoll(const QList<ExpenseGroup> &groups, const PaperFrame &frame)
{
    std::vector<Block> entries;
    for (const ExpenseGroup &group : groups) {
        const bool isAll = group.category.isEmpty();
        if (!isAll)
            entries.push_back(totalLine(group.category, group.total(), frame));
        for (const ExpenseRow &expense : group.expenses)
            entries.push_back(indented(entry(expense, isAll, frame), isAll ? 8 : 15, 8));
    }
    const Block rule = divider({.height = 4, .thickness = 0.5, .colour = ruleGrey});
    const auto slice = [=](int from, int count) {
        // Entries take the even places and rules the odd ones: 3 entries make 5 pieces, with
        // entries at 0, 2 and 4 and rules at 1 and 3, so no rule stands at either end of a slice.
        // The entries are captured by value, so the function does not depend on this call's
        // locals.
        return column(2 * count - 1, [=](int index) { return index % 2 ? rule : entries[from + index / 2]; });
    };
    // Needs at least one group, which readExpensesReport sees to.
    const ExpenseGroup &first = groups.first();
    return column(
        {rollSlices(frame, int(entries.size()), slice, {.most = 10}),
         first.category.isEmpty() && frame.showsExpenses ? column({rule, totalLine(qtTrId("total"), first.total(), frame)}) : Block()});
}

static Block sheetTable(const ExpenseGroup &group, const PaperFrame &frame)
{
    const bool isAll = group.category.isEmpty();
    const auto title = [](const ExpenseRow &expense) {
        const Block description = text(expense.description, {.size = 10, .colour = darkGrey, .maxLines = 6});
        // The gap and the second line come only with a description that yields a block.
        return description ? column({expense.title, gap(4), description}) : Block(expense.title);
    };
    const auto date = [=](const ExpenseRow &expense) { return text(frame.time(expense.date), {.size = 10, .colour = darkGrey}); };
    // The total stands in the table only for the single group, with its label under the titles; a
    // named group has it in the heading from onSheet.
    return table<ExpenseRow>(
        group.expenses,
        {{.title = qtTrId("title"),
          .cell = title,
          .share = isAll ? 2.5 : 3,
          .align = Align::Start,
          .total = isAll && frame.showsExpenses ? qtTrId("total") : QString()},
         {.title = qtTrId("date"), .cell = date, .share = 1.5, .align = Align::Centre},
         {.title = qtTrId("category"), .cell = &ExpenseRow::category, .share = 1.5, .align = Align::Centre, .isShown = isAll},
         {.title = qtTrId("total"),
          .cell = [=](const ExpenseRow &expense) { return frame.money(expense.value); },
          .share = isAll ? 1 : 1.5,
          .isShown = frame.showsExpenses,
          .total = isAll ? frame.money(group.total()) : QString()}},
        reportTable(frame));
}

static Block onSheet(const QList<ExpenseGroup> &groups, const PaperFrame &frame)
{
    std::vector<Block> blocks;
    for (const ExpenseGroup &group : groups) {
        if (group.category.isEmpty())
            return sheetTable(group, frame);
        blocks.insert(blocks.end(),
                      {totalLine(group.category, group.total(), frame), gap(5), indented(sheetTable(group, frame), 20), gap(15)});
    }
    return column(std::move(blocks));
}

ReportBody readExpensesReport(const ReportSource &source)
{
    return [groups = readGroups(source)](const PaperFrame &frame) {
        return groups.isEmpty() ? Block() : frame.isRoll() ? onRoll(groups, frame) : onSheet(groups, frame);
    };
}
