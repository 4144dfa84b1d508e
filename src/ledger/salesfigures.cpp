#include "ledger/salesfigures.h"
#include "ledger/balances.h"
#include "records/money.h"

SalesSummary readSalesSummary(DatabaseService &db, const DocumentFilter &period)
{
    SalesSummary summary;
    Figures sales;
    for (const GroupFigures &hour : readSales(db, period, By::Hour)) {
        summary.points.append({parseDateTimeText(hour.id + QStringLiteral(":00:00")), hour.figures.total});
        summary.documentsCount += hour.documents;
        sales.add(hour.figures);
    }
    summary.netTotal = sales.total;
    summary.profit = sales.profit();
    summary.margin = sales.margin();
    return summary;
}

QList<TopProductEntry> readTopProducts(DatabaseService &db, const DocumentFilter &period)
{
    QList<GroupFigures> items = readSales(db, period, By::Item);
    const qsizetype shown = std::min<qsizetype>(10, items.size());
    std::partial_sort(items.begin(), items.begin() + shown, items.end(),
                      [](const GroupFigures &a, const GroupFigures &b) { return a.figures.total > b.figures.total; });
    items.resize(shown);
    const QHash<QString, QString> names = readItemNames(db, items);
    QList<TopProductEntry> products;
    for (const GroupFigures &item : std::as_const(items))
        products.append({item.id, names.value(item.id), item.figures.quantity, item.figures.total});
    return products;
}

static double sumOf(const QList<ExpenseSum> &expenses) { return sumOfAmounts(expenses, &ExpenseSum::value); }

double readTotalExpenses(DatabaseService &db, const DocumentFilter &period) { return sumOf(readExpenses(db, period)); }

UserFigures readUserFigures(DatabaseService &db, const QString &userId, const QDateTime &from, const QDateTime &to)
{
    DocumentFilter own;
    own.users = {userId};
    own.from = from;
    own.to = to;
    int documents = 0;
    for (const GroupFigures &type : readFigures(db, own, By::Type)) // drafts are work, too
        documents += type.documents;
    const QList<GroupFigures> sales = readSales(db, own);
    return {documents, sales.isEmpty() ? 0 : sales.first().figures.profit(), sumOf(readExpenses(db, own))};
}

QList<CashBalanceEntry> readCashBalances(DatabaseService &db)
{
    const QHash<QString, double> balances = readFundBalances(db);
    QList<CashBalanceEntry> accounts;
    for (Statement row = db.selectWithArguments("SELECT id, title FROM FundAccounts WHERE deletedAt IS NULL ORDER BY rowid"); row.next();)
        accounts.append({row.text(1), balances.value(row.text(0))});
    return accounts;
}

PeriodBounds readPeriodBounds(DatabaseService &db, const DashboardPeriod &period, const QDateTime &now)
{
    switch (period.kind) {
    case DashboardPeriod::CustomRange: return {period.from, period.to};
    case DashboardPeriod::ClosedShift: return readShiftBounds(db, period.shift.endDate);
    case DashboardPeriod::CurrentShift: break;
    }
    return readShiftBounds(db, readOpenShiftEnd(db, now));
}
