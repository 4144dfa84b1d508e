#include "cash/expensesrepository.h"
#include "records/money.h"

QFuture<QHash<QString, double>> ExpensesRepository::amounts(const QStringList &ids, const QObject *page) const
{
    return worker().readOnDatabaseWorker(
        [ids](DatabaseService &db) {
            QHash<QString, double> amounts;
            for (Statement row =
                     db.selectWithArguments("SELECT e.id, total(p.value) FROM Expenses e JOIN Payments p ON p.voucherId = e.voucher"
                                            " WHERE e.id IN (SELECT value FROM json_each(?)) GROUP BY e.id",
                                            ids);
                 row.next();)
                amounts.insert(row.text(0), toAmount(row.real(1)));
            return amounts;
        },
        page);
}

static QString pathOf(const ExpenseCategory &category)
{
    return category.parent ? pathOf(*category.parent) + QStringLiteral(" / ") + category.title : category.title;
}

QFuture<QList<UsedCategory>> ExpensesRepository::usedCategories(const QObject *page) const
{
    return worker().readOnDatabaseWorker(
        [](DatabaseService &db) {
            QList<UsedCategory> categories;
            for (const ExpenseCategory &category : readRecords<ExpenseCategory>(
                     db, "JOIN (SELECT categoryId, min(rowid) AS first FROM Expenses GROUP BY 1) ON categoryId = id ORDER BY first"))
                categories.append({category.id, pathOf(category)});
            return categories;
        },
        page);
}

QFuture<QString> ExpensesRepository::ownVoucher(const QString &id) const
{
    return worker().runOnDatabaseWorker([id](DatabaseService &db) {
        Statement row =
            db.selectWithArguments("SELECT voucher FROM Expenses e JOIN Documents d ON d.id = voucher WHERE e.id = ? AND d.deletedAt IS"
                                   " NULL AND NOT EXISTS (SELECT 1 FROM Expenses WHERE voucher = e.voucher AND id <> e.id)",
                                   id);
        return row.next() ? row.text(0) : QString();
    });
}
