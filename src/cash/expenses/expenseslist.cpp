/*
 * Lists expenses with the amounts and problems of their vouchers, turns filters and searches into
 * SQL conditions, and settles what happens to vouchers when expenses go. `ExpensesList` creates
 * `ExpenseRows`, which gets its figures from the repository and renews them with the expenses and
 * the documents. Each change to an expense also renews the categories on offer. Removal is a chain
 * of coroutine steps: find the vouchers, ask the user, then delete.
 */
#include "cash/expenses/expenseslist.h"
#include "documents/lists/documentactions.h"
#include "lists/rowfigures.h"
#include "session/session.h"

// Adds two things from the voucher to each row: the amount, through the base class, and a problem
// text, through a second `RowFigures` with a role of its own.
class ExpenseRows : public WithFigures<PagedRowsOf<Expense>>
{
    // Kept well above `Qt::UserRole` to stay clear of the roles of the base class.
    static constexpr int problemRole = Qt::UserRole + 900;

public:
    ExpenseRows(PagedList<Expense> &list, const ExpensesRepository &expenses, const RecordList &documents)
        : WithFigures(list), m_problems(list, {}, [this, &expenses](const QStringList &ids) { return expenses.voucherProblems(ids, this); })
    {
        showFigures("amount", new RowFigures(list, QStringLiteral("canShowExpensesValue"),
                                             [this, &expenses](const QStringList &ids) { return expenses.amounts(ids, this); }));
        // Both figures depend on the voucher and on which voucher an expense names, so each has to
        // follow both lists.
        for (RowFigures *read : {figures(), &m_problems}) {
            read->follow(documents);
            read->follow(list);
        }
        // Any row may have changed, so all are announced: with 3 rows, 0 to 2. An empty list is
        // skipped, since its last index would be -1.
        connect(&m_problems, &RowFigures::changed, this, [this] {
            if (const int count = rowCount())
                emit dataChanged(index(0), index(count - 1), {problemRole});
        });
    }

    QHash<int, QByteArray> roleNames() const override
    {
        QHash<int, QByteArray> names = WithFigures::roleNames();
        names.insert(problemRole, "voucherProblem");
        return names;
    }
    QVariant data(const QModelIndex &index, int role) const override
    {
        if (role != problemRole)
            return WithFigures::data(index, role);
        // Only expenses with a problem are reported by the repository. An invalid value converts
        // to 0, which is `None`, so that enumerator has to stay first.
        switch (VoucherProblem(m_problems.of(rows()[index.row()].id).toInt())) {
        case VoucherProblem::None: return QString();
        case VoucherProblem::Unconfirmed: return qtTrId("voucher not confirmed");
        case VoucherProblem::Deleted: return qtTrId("voucher deleted");
        }
        Q_UNREACHABLE();
    }

protected:
    // Without a voucher there is no amount at all, which is not the same as an amount of 0.
    QVariant figureAt(int row) const override { return rows()[row].voucher.isEmpty() ? QVariant() : WithFigures::figureAt(row); }

private:
    // Mutable because `data` is const and has to ask it.
    mutable RowFigures m_problems; ///< each a `VoucherProblem`
};

ExpensesList::ExpensesList(const RecordKind &kind, Session &session)
    : PagedList(session.repository<ExpensesRepository>(), kind), m_session(session), m_expenses(session.repository<ExpensesRepository>())
{
    // An expense can be the first or the last of its category, so any of these changes may alter
    // which categories are in use.
    for (const auto change : {&RecordList::added, &RecordList::edited, &RecordList::removed})
        connect(this, change, this, &ExpensesList::renewCategories);
}

PagedRowsOf<Expense> *ExpensesList::makeRows() { return new ExpenseRows(*this, m_expenses, DocumentsList::of(m_session)); }

RowsQuery ExpensesList::query(const QVariantMap &where, const QString &searchText) const
{
    static const QString category = QStringLiteral("category");
    QVariantMap others = where;
    // A category that is given but null asks for expenses without one. `take` removes the key from
    // the copy, so the base class does not build a condition from the null; with a real category
    // the untouched `where` is used instead.
    const bool withoutCategory = where.contains(category) && others.take(category).isNull();
    // The search text is held back from the base class, as the conditions for it are added below.
    // `rowid` settles the order of expenses with the same time, which pages need to be stable.
    RowsQuery query{PagedList::query(withoutCategory ? others : where, {}).where, {"createdAt", "rowid"}, true};
    if (withoutCategory) // also when it is gone
        query.where.add("NOT EXISTS (SELECT 1 FROM ExpensesCategory WHERE id = categoryId)");
    // One match is enough. The last condition turns the test round: typing "car fuel" finds an
    // expense tagged "fuel", though no tag contains the whole text.
    if (!searchText.isEmpty())
        query.where.addAny({"containsText(title, ?)",
                            "id IN (SELECT expenseId FROM ExpenseTags JOIN Tags ON Tags.id = tagId WHERE containsText(tag, ?))",
                            "id IN (SELECT expenseId FROM ExpenseTags JOIN Tags ON Tags.id = tagId WHERE containsText(?, tag))"},
                           searchText);
    return query;
}

void ExpensesList::load()
{
    PagedList::load();
    // Loading also follows a change to the categories themselves, where a path may be new though
    // no expense was touched.
    renewCategories();
}

QCoro::Task<> ExpensesList::readCategories()
{
    const QList<UsedCategory> used = co_await whileLatest(this, &m_readings, m_expenses.usedCategories(this));
    QVariantList categories;
    for (const UsedCategory &category : used)
        categories.append(QVariantMap{{"id", category.id}, {"title", category.path}});
    // `exchange` stores the new list and returns the old one for the comparison, so views hear of
    // it only when something differs.
    if (std::exchange(m_categories, categories) != categories)
        emit categoriesChanged();
}

QVariantMap ExpensesList::record(const QString &id) const
{
    QVariantMap expense = PagedList::record(id);
    // An empty id stands for a record not saved yet. The time takes the JSON form that the other
    // values of a record have.
    if (id.isEmpty())
        expense.insert("createdAt", valueToJson(QDateTime::currentDateTime()).toVariant());
    return expense;
}

QCoro::Task<QVariantMap> ExpensesList::saveChanges(QVariantMap values, QVariantMap)
{
    // The user is noted in the next line, so saving without one must stop here. Whatever `by` the
    // form sent is replaced.
    demand(m_session.user().has_value());
    values.insert("by", m_session.userMap());
    co_return co_await PagedList::saveChanges(values, {}); // what was loaded may name a user who is gone
}

QCoro::Task<> ExpensesList::doRemove(QStringList ids)
{
    // This has to be asked while the expenses still exist, as the query finds the vouchers through
    // them.
    const QStringList own = co_await whileAlive(this, m_expenses.ownVouchers(ids));
    const Messages::Question question{.text = qtTrId("Would you like to delete the voucher associated with the expense?"),
                                      .icon = QStringLiteral("files")};
    const QStringList vouchers = co_await whileAlive(this, DocumentActions::askToDelete(own, question));
    // The removal of the expenses is handed over here, so this call is needed even when there are
    // no vouchers to delete.
    co_await whileAlive(this, DocumentsList::of(m_session).markDeleted(vouchers, removal(ids)));
    showRemoved(ids);
}

QCoro::Task<> ExpensesList::doAskForUnused(QStringList vouchers)
{
    // Narrowed down first, so that the question is only about vouchers that pay nothing.
    const QStringList unused = co_await whileAlive(this, m_expenses.unusedVouchers(vouchers));
    const Messages::Question question{.text = qtTrId("delete the payment without an expense?"),
                                      .icon = QStringLiteral("files"),
                                      .detail = qtTrId("its money would stay paid out")};
    const QStringList going = co_await whileAlive(this, DocumentActions::askToDelete(unused, question));
    // Nothing of the list is used after this step, so it needs no `whileAlive`.
    co_await DocumentsList::of(m_session).markDeleted(going);
}
