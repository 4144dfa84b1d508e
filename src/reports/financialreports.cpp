/*
 * Builds two kinds of report: what each user's bills of a type came to, and how vouchers moved
 * money in and out of fund accounts. Both read the database first and return a function that lays
 * the result out. Vouchers become signed changes, one for each account they touch; accountsBlock
 * adds the changes that a filter function lets through to the balances from before the period. The
 * sections by voucher type, the blocks by user and the summary differ only in that filter function
 * and in their headings.
 */
#include "base/orderedgroups.h"
#include "ledger/balances.h"
#include "ledger/figures.h"
#include "ledger/shifts.h"
#include "records/money.h"
#include "reports/reportbodies.h"

using namespace paper;

static Block bold(const QString &words, double size = 0) { return text(words, {.size = size, .isBold = true, .isHeading = true}); }

// counted("Sales", 3) gives "Sales (3)".
static QString counted(const QString &name, int count) { return QStringLiteral("%1 (%2)").arg(name, QString::number(count)); }

// Bills

/// What somebody's bills of a type come to, or everybody's.
struct BillSum
{
    QString id, user;
    int bills = 0, discounted = 0;
    double gross = 0, net = 0; ///< before and after the discounts on whole bills
};
struct BillsOfType
{
    DocumentType type;
    // Only bills, gross and net are added up here; id, user and discounted keep their defaults,
    // and billsBlock reads discounted from the users alone.
    BillSum all;
    QList<BillSum> users;
};

static QList<BillsOfType> readBills(const ReportSource &source)
{
    const QHash<QString, QString> users = readUserNames(source.db);
    const QList<GroupFigures> figures = readFigures(source.db, source.filter, By::User);
    QList<BillsOfType> types;
    for (const DocumentType type : {DocumentType::Sale, DocumentType::SaleReturn, DocumentType::Purchase, DocumentType::PurchaseReturn}) {
        BillsOfType bills{type};
        for (const GroupFigures &group : figures) {
            if (group.type != type)
                continue;
            bills.users.append(
                {group.id, users.value(group.id), group.documents, group.discounted, group.figures.subtotal, group.figures.total});
            bills.all.bills += group.documents;
            // Gross and net go through the same steps in the same order, so without discounts they
            // end up exactly equal and the == in billsBlock finds no difference to show.
            bills.all.gross = toAmount(bills.all.gross + group.figures.subtotal);
            bills.all.net = toAmount(bills.all.net + group.figures.total);
        }
        // Judged by the number of bills, not by money: a type whose bills sum to zero still
        // appears.
        if (bills.all.bills > 0)
            types.append(bills);
    }
    return types;
}

static Block billsBlock(const BillsOfType &bills, const PaperFrame &frame)
{
    static const QColor darkGrey(97, 97, 97), ruleGrey(224, 224, 224), ground(236, 239, 241);
    // Sums of the types that change costs stay hidden unless the frame shows costs; names and
    // counts are printed all the same.
    const bool showsSums = frame.showsCosts || !rulesOf(bills.type).changesCosts();
    const auto line = [&](const Block &name, const BillSum &sum) {
        const Block gross =
            sum.gross == sum.net ? Block() : text(amountText(sum.gross), {.size = 8, .colour = darkGrey, .line = TextStyle::Through});
        return row({name, leader().shared(), showsSums ? row({gross, gap(gross ? 5 : 0), frame.money(sum.net)}) : Block()});
    };
    std::vector<Block> blocks{
        box(line(bold(counted(qtTrId(rulesOf(bills.type).pluralKey), bills.all.bills), frame.isRoll() ? 0 : 14), bills.all),
            {.padding = frame.isRoll() ? 0.0 : 8.0, .fill = frame.isRoll() ? QColor() : ground}),
        gap(4)};
    for (const BillSum &user : bills.users) {
        blocks.push_back(indented(line(counted(user.user, user.bills), user), 12));
        // The discount is printed as a deduction: gross 100 and net 90 give -10.
        if (user.discounted > 0 && showsSums)
            blocks.push_back(indented(row({text(counted(qtTrId("discount"), user.discounted), {.colour = darkGrey}), leader().shared(),
                                           frame.money(-toAmount(user.gross - user.net))}),
                                      30));
        blocks.push_back(gap(4));
    }
    return frame.isRoll() ? indented(column(std::move(blocks)), 5, 5)
                          : box(column(std::move(blocks)), {.padding = 10, .border = 1, .colour = ruleGrey, .radius = 5});
}

ReportBody readCommercialTransactions(const ReportSource &source)
{
    return [types = readBills(source)](const PaperFrame &frame) {
        std::vector<Block> blocks;
        for (const BillsOfType &bills : types) {
            // Added before each type but the first, so a roll neither starts nor ends with a page
            // break.
            if (!blocks.empty())
                blocks.push_back(frame.isRoll() ? pageBreak() : gap(15));
            blocks.push_back(billsBlock(bills, frame));
        }
        return blocks.empty() ? Block() : column(std::move(blocks));
    };
}

// Money

/// An amount that came into an account or left it.
struct MoneyChange
{
    DocumentType type;
    QString user, account, method; ///< ids
    double value = 0;
};

/// What vouchers did to each account. A transfer stands at both of its own.
static QList<MoneyChange> changesOf(const QList<MoneySum> &sums)
{
    QList<MoneyChange> changes;
    for (const MoneySum &sum : sums) {
        // The account gets the sign of the voucher's type, while the receiving account below gets
        // the value as it is. With a sign of -1, a transfer of 50 gives -50 at one and +50 at the
        // other, and the two cancel out over all accounts.
        changes.append({sum.type, sum.user, sum.account, sum.method, fundSign(rulesOf(sum.type)) * sum.value});
        if (!sum.toAccount.isEmpty())
            changes.append({sum.type, sum.user, sum.toAccount, sum.method, sum.value});
    }
    return changes;
}

/// What lay in the accounts before the period of a report, whose documents are chosen by the same time.
static QHash<QString, double> readOpeningBalances(const ReportSource &source)
{
    // A shift end takes precedence over the dates. The balances are those up to the start of that
    // shift; if no valid start is found, the accounts begin at zero.
    if (source.filter.shiftEnd.isValid()) {
        const QDateTime start = readShiftStart(source.db, source.filter.shiftEnd);
        return start.isValid() ? readFundBalances(source.db, {.to = start}) : QHash<QString, double>();
    }
    QHash<QString, double> balances;
    // One millisecond is taken off so that a voucher made exactly at the start counts in the
    // period and not here as well: a start of 00:00:00.000 means up to 23:59:59.999 of the day
    // before. Without a start nothing lies before, and the hash stays empty.
    if (source.filter.from.isValid())
        for (const MoneyChange &change : changesOf(readMoney(source.db, confirmedDocuments({}, {}, source.filter.from.addMSecs(-1)))))
            balances[change.account] = toAmount(balances.value(change.account) + change.value);
    return balances;
}

/// What stands on the paper of a financial report.
struct MoneyPaper
{
    // readFinancialReport fills the fields by position, down to methods, and vouchers afterwards,
    // so their order must be kept.
    QList<MoneyChange> changes;
    QHash<QString, double> before; ///< by account
    QHash<QString, QString> users, accounts, methods;
    QHash<DocumentType, int> vouchers;

    using Choice = std::function<bool(const MoneyChange &)>;
    Block section(DocumentType type, const PaperFrame &frame) const;
    Block summary(const PaperFrame &frame) const;
    /// The accounts that some changes are about, each with its balances.
    Block accountsBlock(const QString &title, const PaperFrame &frame, const Choice &isChosen) const;

private:
    /// "+ Cash", "- Cash (Money transfer)"
    QString labelOf(const MoneyChange &change) const;
    QStringList usersOf(const Choice &isChosen) const;
};

// Also the key by which accountsBlock adds changes together, so what came in and what went out by
// one method stay two lines, and transfers stand apart from payments. A change of zero gets a
// plus.
QString MoneyPaper::labelOf(const MoneyChange &change) const
{
    const QString sign = change.value < 0 ? QStringLiteral("-") : QStringLiteral("+");
    const QString label = sign + u' ' + ownName(methods.value(change.method));
    return rulesOf(change.type).party == DocumentParty::FundAccount ? QStringLiteral("%1 (%2)").arg(label, qtTrId("moneyTransfer")) : label;
}

QStringList MoneyPaper::usersOf(const Choice &isChosen) const
{
    // Keeps the order in which users first appear among the changes.
    QStringList ids;
    for (const MoneyChange &change : changes)
        if (isChosen(change) && !ids.contains(change.user))
            ids.append(change.user);
    return ids;
}

struct LabelledSum
{
    QString label;
    double value = 0;
};
struct AccountChanges
{
    QString id;
    OrderedGroups<LabelledSum> sums;
};

struct MoneyLine
{
    QString label;
    double amount;
    bool isBalance = false; ///< before or after the others
};

// Lists, for each account, what the chosen changes add up to by label, between a balance before
// and one after. With 100 before, 50 in and 20 out, the lines read 100, 50, -20 and 130. The first
// balance is that of the whole account, whatever the choice.
Block MoneyPaper::accountsBlock(const QString &title, const PaperFrame &frame, const Choice &isChosen) const
{
    OrderedGroups<AccountChanges> changed;
    for (const MoneyChange &change : changes)
        if (isChosen(change))
            changed[change.account].sums[labelOf(change)].value += change.value;

    const std::vector<Column<MoneyLine>> columns{
        {.cell =
             [](const MoneyLine &line) {
                 const Block label = text(line.label, {.isBold = line.isBalance});
                 return indented(row({label, leader(line.isBalance ? 3 : 1).shared()}), line.isBalance ? 15 : 25);
             }},
        {.cell = [frame](const MoneyLine &line) { return text(frame.money(toAmount(line.amount)), {.isBold = line.isBalance}); },
         .share = 0}};
    std::vector<Block> blocks{text(title, {.isBold = true, .align = frame.isRoll() ? Align::Centre : Align::Start, .isHeading = true}),
                              gap(4)};
    for (const AccountChanges &account : changed.all()) {
        // Runs on as plain sums; toAmount is applied only when a line is printed.
        double balance = before.value(account.id);
        QList<MoneyLine> lines;
        if (frame.showsFunds)
            lines.append({qtTrId("previousBalance"), balance, true});
        for (const LabelledSum &sum : account.sums.all()) {
            lines.append({sum.label, sum.value});
            balance += sum.value;
        }
        if (frame.showsFunds)
            lines.append({qtTrId("currentBalance"), balance, true});
        blocks.insert(blocks.end(), {indented(bold(ownName(accounts.value(account.id))), frame.isRoll() ? 0 : 10),
                                     table<MoneyLine>(lines, columns, {.padding = 0, .grid = Qt::transparent}), gap(8)});
    }
    return column(std::move(blocks));
}

Block MoneyPaper::section(DocumentType type, const PaperFrame &frame) const
{
    const auto isOfType = [type](const MoneyChange &change) { return change.type == type; };
    std::vector<Block> blocks{bold(counted(qtTrId(rulesOf(type).pluralKey), vouchers.value(type)), frame.isRoll() ? 0 : 14), gap(8),
                              accountsBlock(qtTrId("All Users"), frame, isOfType)};
    for (const QString &user : usersOf(isOfType))
        blocks.push_back(
            accountsBlock(users.value(user), frame, [=](const MoneyChange &change) { return isOfType(change) && change.user == user; }));
    return column(std::move(blocks));
}

Block MoneyPaper::summary(const PaperFrame &frame) const
{
    const auto isAny = [](const MoneyChange &) { return true; };
    std::vector<Block> blocks{divider({.height = 8}), bold(qtTrId("Summary"), frame.isRoll() ? 0 : 14), gap(8),
                              accountsBlock(qtTrId("All Users"), frame, isAny)};
    for (const QString &user : usersOf(isAny))
        blocks.push_back(accountsBlock(users.value(user), frame, [=](const MoneyChange &change) { return change.user == user; }));
    return column(std::move(blocks));
}

ReportBody readFinancialReport(const ReportSource &source)
{
    MoneyPaper paper{changesOf(readMoney(source.db, source.filter)), readOpeningBalances(source), readUserNames(source.db),
                     readFundAccountNames(source.db), readPaymentMethodNames(source.db)};
    // Counted from the documents, as the changes cannot tell: they are made from sums, and a
    // transfer has two.
    for (const GroupFigures &type : readFigures(source.db, source.filter, By::Type))
        paper.vouchers.insert(type.type, type.documents);
    return [paper, isSummary = source.request.kind == ReportKind::FinancialReportSummary](const PaperFrame &frame) {
        if (paper.changes.isEmpty())
            return Block();
        // The short report is a single block for all users together, with no title.
        if (isSummary)
            return paper.accountsBlock({}, frame, [](const MoneyChange &) { return true; });
        std::vector<Block> blocks;
        // Types without vouchers are skipped. A break can follow each section because the summary
        // still comes after the last one.
        for (const DocumentType type : {DocumentType::PaymentIn, DocumentType::PaymentOut, DocumentType::MoneyTransfer})
            if (paper.vouchers.value(type) > 0)
                blocks.insert(blocks.end(), {paper.section(type, frame), frame.isRoll() ? pageBreak() : gap(10)});
        blocks.push_back(paper.summary(frame));
        return column(std::move(blocks));
    };
}
