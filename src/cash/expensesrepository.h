#pragma once
#include "data/repository.h"
#include "records/cash.h"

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

    /// By expense, what its voucher comes to. Those without one are missing. Given up when the `page` has gone.
    QFuture<QHash<QString, double>> amounts(const QStringList &ids, const QObject *page) const;
    /// In the order of their first expenses.
    QFuture<QList<UsedCategory>> usedCategories(const QObject *page) const;
    /// The id of the voucher that pays this expense and no other; empty when there is none, or it is deleted.
    QFuture<QString> ownVoucher(const QString &id) const;
};
