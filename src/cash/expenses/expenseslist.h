#pragma once
#include "cash/expenses/expensesrepository.h"
#include "lists/pagedlist.h"
#include "ui/messages.h"

class Session;

/// The expenses, the latest first. Beside the fields of an expense, views have the `amount` of its voucher, for those who may see it.
class ExpensesList : public PagedList<Expense>
{
    Q_OBJECT
    Q_PROPERTY(QVariantList categories READ categories NOTIFY categoriesChanged)
public:
    ExpensesList(const RecordKind &kind, Session &session);

    /// A search also finds the tags that lie in what was typed.
    RowsQuery query(const QVariantMap &where, const QString &searchText) const override;
    void load() override;
    /// A new one is of now.
    QVariantMap record(const QString &id) const override;
    /// Notes who has saved it.
    QCoro::Task<QVariantMap> saveChanges(QVariantMap values, QVariantMap loaded) override;
    /// Asks what becomes of their vouchers.
    void remove(const QStringList &ids) override { perform(doRemove(ids)); }

    /// Asks what becomes of those of some vouchers that pay nothing, after a form that was closed without them.
    Q_INVOKABLE void askForUnused(const QStringList &vouchers) { perform(doAskForUnused(vouchers)); }

    /// Those that have expenses: objects with `id` and `title`.
    QVariantList categories() const { return m_categories; }
    /// Reads them again.
    void renewCategories() { launch(readCategories()); }

signals:
    void categoriesChanged();

protected:
    PagedRowsOf<Expense> *makeRows() override;

private:
    QCoro::Task<> readCategories();
    QCoro::Task<> doRemove(QStringList ids);
    QCoro::Task<> doAskForUnused(QStringList vouchers);

    Session &m_session;
    const ExpensesRepository &m_expenses;
    QVariantList m_categories;
    int m_readings = 0; ///< of the categories
};
