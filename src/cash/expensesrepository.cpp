/*
 * Answers what views need to know about expenses beyond their fields: amounts, categories in use,
 * and the voucher an expense has to itself. Each method runs its query on the database worker and
 * returns a future.
 */
#include "cash/expensesrepository.h"
#include "ledger/names.h"
#include "records/money.h"

QFuture<QHash<QString, double>> ExpensesRepository::amounts(const QStringList &ids, const QObject *page) const
{
    return worker().readOnDatabaseWorker(
        [ids](DatabaseService &db) {
            // An expense whose voucher has no payments does not survive the join, so it gets no
            // entry. Several payments of one voucher are added up.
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

QFuture<QList<UsedCategory>> ExpensesRepository::usedCategories(const QObject *page) const
{
    return worker().readOnDatabaseWorker(
        [](DatabaseService &db) {
            const QHash<QString, QString> paths = readCategoryPaths(db);
            QList<UsedCategory> categories;
            // Each category comes once, placed by its earliest expense. Ids without a known path
            // are skipped, which covers expenses without a category.
            for (Statement row = db.selectWithArguments("SELECT categoryId FROM Expenses GROUP BY 1 ORDER BY min(rowid)"); row.next();)
                if (const auto path = paths.constFind(row.text(0)); path != paths.constEnd())
                    categories.append({path.key(), *path});
            return categories;
        },
        page);
}

QFuture<QString> ExpensesRepository::ownVoucher(const QString &id) const
{
    return worker().runOnDatabaseWorker([id](DatabaseService &db) {
        // Inside the subquery a bare `voucher` is that of the other expense. If expenses 1 and 2
        // share a voucher, neither gets it.
        Statement row =
            db.selectWithArguments("SELECT voucher FROM Expenses e JOIN Documents d ON d.id = voucher WHERE e.id = ? AND d.deletedAt IS"
                                   " NULL AND NOT EXISTS (SELECT 1 FROM Expenses WHERE voucher = e.voucher AND id <> e.id)",
                                   id);
        return row.next() ? row.text(0) : QString();
    });
}
