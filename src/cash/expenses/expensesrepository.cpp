/*
 * Stores expenses and answers questions about their vouchers and categories. Before an insert or
 * update the voucher is checked on the same database, and a refusal is thrown before anything is
 * written. The other methods run their queries on the database worker and return futures; lists of
 * ids travel as one JSON argument that `json_each` unfolds.
 */
#include "cash/expenses/expensesrepository.h"
#include "ledger/documentpage.h"
#include "ledger/ledgersql.h"
#include "ledger/names.h"
#include "records/money.h"

/// Those of some vouchers that can pay an expense.
static QStringList readUnused(DatabaseService &db, const QStringList &vouchers)
{
    DocumentFilter free;
    free.ids = vouchers;
    free.types = {DocumentType::PaymentOut};
    free.onlyUnlinked = true;
    // No vouchers give no result without a query, so nothing depends on how the filter takes an
    // empty list of ids.
    return vouchers.isEmpty() ? QStringList() : readDocumentIds(db, free);
}

// Throws `Failure` unless the expense has no voucher, already has this one, or names an unlinked
// outgoing payment.
static void demandFreeVoucher(DatabaseService &db, const Expense &expense)
{
    // An expense that keeps its voucher must pass: the voucher is linked by that very expense and
    // would no longer count as free. A new expense has no row yet, so its voucher goes through the
    // full check.
    const bool isOwn = db.selectWithArguments("SELECT 1 FROM Expenses WHERE id = ? AND voucher = ?", expense.id, expense.voucher).next();
    if (isOwn || expense.voucher.isEmpty()) // whatever has become of it: the rest can be edited
        return;
    if (readUnused(db, {expense.voucher}).isEmpty())
        throw Failure(QStringLiteral("voucher pays something else"));
}

Expense ExpensesRepository::insert(DatabaseService &db, const Expense &expense) const
{
    demandFreeVoucher(db, expense);
    return Repository::insert(db, expense);
}

Expense ExpensesRepository::update(DatabaseService &db, const Expense &expense) const
{
    demandFreeVoucher(db, expense);
    return Repository::update(db, expense);
}

QFuture<QHash<QString, double>> ExpensesRepository::amounts(const QStringList &ids, const QObject *page) const
{
    return worker().readOnDatabaseWorker(
        [ids](DatabaseService &db) {
            // Payments of one voucher are added up: 10 and 15.5 give 25.5. The inner join drops
            // expenses whose voucher has no payments, so they are missing from the result instead
            // of being 0.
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

QFuture<QHash<QString, double>> ExpensesRepository::voucherProblems(const QStringList &ids, const QObject *page) const
{
    return worker().readOnDatabaseWorker(
        [ids](DatabaseService &db) {
            // The last condition leaves out vouchers that count, so an expense without an entry
            // has no problem. The second column is 1 when the document exists and is not deleted,
            // which leaves only a missing confirmation as the reason. The enum is stored as a
            // double because `RowFigures` takes figures in that form.
            QHash<QString, double> problems;
            for (Statement row = db.selectWithArguments(
                     "SELECT e.id, d.id IS NOT NULL AND d.deletedAt IS NULL FROM Expenses e LEFT JOIN Documents d ON d.id = e.voucher"
                     " WHERE e.voucher <> '' AND e.id IN (SELECT value FROM json_each(?)) AND NOT (" +
                         QByteArray(countsSql) + ')',
                     ids);
                 row.next();)
                problems.insert(row.text(0), double(row.integer(1) ? VoucherProblem::Unconfirmed : VoucherProblem::Deleted));
            return problems;
        },
        page);
}

QFuture<QList<UsedCategory>> ExpensesRepository::usedCategories(const QObject *page) const
{
    return worker().readOnDatabaseWorker(
        [](DatabaseService &db) {
            // Paths are read once and looked up per category. An expense without a category, or
            // with one that is gone, finds no path and adds nothing.
            const QHash<QString, QString> paths = readCategoryPaths(db);
            QList<UsedCategory> categories;
            // `GROUP BY 1` means the first column. If the expenses in rows 1, 2 and 3 have
            // categories B, A and B, the result is B, then A.
            for (Statement row = db.selectWithArguments("SELECT categoryId FROM Expenses GROUP BY 1 ORDER BY min(rowid)"); row.next();)
                if (const auto path = paths.constFind(row.text(0)); path != paths.constEnd())
                    categories.append({path.key(), *path});
            return categories;
        },
        page);
}

QFuture<QStringList> ExpensesRepository::ownVouchers(const QStringList &ids) const
{
    // A voucher that also pays an expense outside `ids` is left out. If it pays expenses 1 and 2,
    // asking for 1 gives nothing, while asking for both gives it once, thanks to `DISTINCT`. `?1`
    // lets both places share one bound argument.
    return worker().runOnDatabaseWorker([ids](DatabaseService &db) {
        QStringList own;
        for (Statement row = db.selectWithArguments(
                 "SELECT DISTINCT d.id FROM Expenses e JOIN Documents d ON d.id = voucher WHERE e.id IN (SELECT value FROM json_each(?1))"
                 " AND d.deletedAt IS NULL AND NOT EXISTS (SELECT 1 FROM Expenses WHERE voucher = d.id AND id NOT IN (SELECT value FROM"
                 " json_each(?1)))",
                 ids);
             row.next();)
            own.append(row.text(0));
        return own;
    });
}

QFuture<QStringList> ExpensesRepository::unusedVouchers(const QStringList &ids) const
{
    // Uses the same test as saving does, so both agree on which vouchers are free.
    return worker().runOnDatabaseWorker([ids](DatabaseService &db) { return readUnused(db, ids); });
}
