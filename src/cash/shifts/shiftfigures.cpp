/*
 * Works out the figures of a shift, for all users together and for each one. `readShiftFigures`
 * goes through bills, money and expenses in turn and adds each group twice, to the first entry and
 * to that of its user. `addMoney` splits money by payment method and account, rounding through
 * `toAmount` at each step.
 */
#include "cash/shifts/shiftfigures.h"
#include "ledger/documentpage.h"
#include "ledger/figures.h"
#include "ledger/names.h"

void NamedAmounts::add(const QString &name, double value)
{
    if (name.isEmpty())
        return;
    // Equal names share one entry: "Till" with 10 and then 5 is 15. New names go to the end, so
    // the order is that of first appearance.
    const auto known = std::find_if(begin(), end(), [&](const auto &amount) { return amount.first == name; });
    if (known == end())
        append({name, value});
    else
        known->second = toAmount(known->second + value);
}

static void add(MoneyMoved &money, const MoneySum &sum, const QString &method)
{
    money.total = toAmount(money.total + sum.value);
    money.methods.add(method, sum.value);
}

static void addMoney(ShiftFigures &figures, const MoneySum &sum, const QString &account, const QString &toAccount, const QString &method)
{
    // `shown` is for the list of this kind of movement, `change` for the account and the balance.
    // Paying out 20 shows 20 but changes both by -20.
    const auto move = [&](MoneyMoved &money, const QString &where, double shown, double change) {
        // A transfer may have a side without a named account, which must not move the balance. A
        // payment without one still does, though `NamedAmounts` lists nothing for it.
        if (where.isEmpty() && sum.type == DocumentType::MoneyTransfer)
            return;
        money.accounts.add(where, shown);
        figures.accounts.add(where, change);
        figures.balance = toAmount(figures.balance + change);
    };
    switch (sum.type) {
    case DocumentType::PaymentIn:
        add(figures.paidIn, sum, method);
        move(figures.paidIn, account, sum.value, sum.value);
        break;
    case DocumentType::PaymentOut:
        add(figures.paidOut, sum, method);
        move(figures.paidOut, account, sum.value, -sum.value);
        break;
    // Any other type is treated as a transfer. Moving 50 from one named account to another adds
    // -50 and 50, so the balance stays as it was.
    default:
        add(figures.transferred, sum, method);
        move(figures.transferred, account, -sum.value, -sum.value);
        move(figures.transferred, toAccount, sum.value, sum.value);
    }
}

// Counts documents of the shift that were deleted only after it had ended.
int countDeletedSince(DatabaseService &db, const QDateTime &end)
{
    DocumentFilter deleted = documentsOfShift(end);
    deleted.deletedStatus = DeletedStatus::Deleted;
    Where where = documentWhere(deleted);
    where.add("Documents.deletedAt > ?", end);
    Statement row = where.select(db, "SELECT count(*) FROM Documents");
    row.next();
    return int(row.integer(0));
}

QList<ShiftFigures> readShiftFigures(DatabaseService &db, const QDateTime &end)
{
    // The first entry, with an empty `userId`, stands for all users together.
    QList<ShiftFigures> users(1);
    for (Statement row = db.selectWithArguments("SELECT id, " + userNameSql() + " FROM Users ORDER BY rowid"); row.next();)
        users.append({row.text(0), row.text(1)});
    const auto forBoth = [&](const QString &userId, const auto &add) { // the user and all together
        add(users.first());
        // The search starts behind the first entry, or an empty user id would match it and count
        // twice. What belongs to an unknown user is counted in the total only, so the users may
        // add up to less.
        const auto user = std::find_if(users.begin() + 1, users.end(), [&](const ShiftFigures &one) { return one.userId == userId; });
        if (user != users.end())
            add(*user);
    };

    const DocumentFilter shift = documentsOfShift(end);
    for (const GroupFigures &group : readFigures(db, shift, By::User))
        forBoth(group.id, [&](ShiftFigures &figures) {
            ShiftFigures::Bills &bills = figures.bills[size_t(group.type)];
            figures.documents += group.documents;
            bills.total = toAmount(bills.total + group.figures.total);
            // The discount is the listed price less what was charged: 100 listed and 90 charged
            // add 10.
            bills.discount = toAmount(bills.discount + group.figures.listed - group.figures.total);
        });
    // An id that is not found gives an empty name, which `addMoney` and `NamedAmounts` handle.
    const QHash<QString, QString> accounts = readFundAccountNames(db), methods = readPaymentMethodNames(db);
    for (const MoneySum &sum : readMoney(db, shift))
        forBoth(sum.user, [&](ShiftFigures &figures) {
            addMoney(figures, sum, accounts.value(sum.account), accounts.value(sum.toAccount), methods.value(sum.method));
        });
    // Remembers who had expenses, so that a user without documents is not dropped below.
    QSet<QString> spenders;
    for (const ExpenseSum &sum : readExpenses(db, shift)) {
        spenders.insert(sum.user);
        forBoth(sum.user, [&](ShiftFigures &figures) { figures.expenses = toAmount(figures.expenses + sum.value); });
    }
    // The entry for all stays even when the shift is empty, so the result always has a first
    // element.
    users.removeIf([&](const ShiftFigures &one) { return !one.userId.isEmpty() && one.documents == 0 && !spenders.contains(one.userId); });
    return users;
}
