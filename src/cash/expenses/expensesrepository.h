#pragma once
#include "data/repository.h"
#include "records/cash.h"

/// Why an expense counts nowhere.
enum class VoucherProblem { None, Unconfirmed, Deleted };

/// A category that has expenses, with those above it: "Car / Fuel".
struct UsedCategory
{
    QString id, path;
};

/// What was spent, and what for.
class ExpensesRepository : public Repository<Expense>
{
public:
    using Repository::Repository;
    // These refuse a voucher that pays something else: its money would be spent twice.
    Expense insert(DatabaseService &db, const Expense &expense) const override;
    Expense update(DatabaseService &db, const Expense &expense) const override;

    /// By expense, what its voucher comes to. Those without one are missing. Given up when the `page` has gone.
    QFuture<QHash<QString, double>> amounts(const QStringList &ids, const QObject *page) const;
    /// The same of what is wrong with the vouchers, as a `VoucherProblem`.
    QFuture<QHash<QString, double>> voucherProblems(const QStringList &ids, const QObject *page) const;
    /// In the order of their first expenses.
    QFuture<QList<UsedCategory>> usedCategories(const QObject *page) const;

    /// Vouchers that would pay nothing without some expenses.
    QFuture<QStringList> ownVouchers(const QStringList &ids) const;
    /// Those of some vouchers that pay neither a bill nor an expense.
    QFuture<QStringList> unusedVouchers(const QStringList &ids) const;
};
