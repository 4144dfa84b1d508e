/*
 * Registers the lists of fund accounts, payment methods, shifts, expenses and expense categories,
 * each under a fixed name with its rights, texts and QML pages. Plain tables go through
 * `addTable`; those with figures or queries of their own bring a list class. At the end the
 * category list is wired to itself and to the expenses, so that both load again when a category
 * changes.
 */
#include "cash/cashfeature.h"
#include "cash/accounts/fundaccountslist.h"
#include "cash/expenses/expenseslist.h"
#include "cash/shifts/shiftslist.h"
#include "session/recordlists.h"

// The list "documents" is looked up and dereferenced while the fund accounts are added, so it has
// to be there before this is called.
void addCashFeature(RecordLists &lists)
{
    // The list of accounts keeps this reference in the function that reads its balances, so the
    // repository has to outlive the list.
    const auto &accounts = lists.session().repository<FundAccountsRepository>();
    // The fields are designated initialisers, which C++ accepts only in the order in which the
    // struct declares them: a new one has to go to its place, not to the end. `QT_TRID_NOOP` only
    // marks an id for the translation tools; the text itself has to be looked up when it is shown.
    lists.add("fundAccounts", new FundAccountsList(accounts,
                                                   {.titleField = "title",
                                                    .addRight = "canAddFundAccounts",
                                                    .editRight = "canEditFundAccounts",
                                                    .deleteRight = "canDeleteFundAccounts",
                                                    .showRight = "canShowFundAccounts",
                                                    .emptyText = QT_TRID_NOOP("no fundAccounts found"),
                                                    .viewTypes = {"list", "grid"},
                                                    .form = pageUrl("Cash/FundAccountForm"),
                                                    .row = pageUrl("Cash/FundAccountRow"),
                                                    .cell = pageUrl("Cash/FundAccountCell")},
                                                   *lists.list("documents")));
    // No list class of its own is needed here, as a payment method has no figures and no special
    // query. Leaving out `showRight` is deliberate, as noted below, while adding, editing and
    // deleting still have their rights.
    lists.addTable<PaymentMethod>("paymentMethods", {.titleField = "title",
                                                     .activeField = "enabled",
                                                     .inactiveText = QT_TRID_NOOP("disabled"),
                                                     .onlyActivePicked = true,
                                                     .addRight = "canAddPaymentMethods",
                                                     .editRight = "canEditPaymentMethods",
                                                     .deleteRight = "canDeletePaymentMethods",
                                                     // no `showRight`: the till shows them to everybody
                                                     .emptyText = QT_TRID_NOOP("no payment methods found"),
                                                     .viewTypes = {"list", "grid"},
                                                     .viewType = "grid",
                                                     .form = pageUrl("Cash/PaymentMethodForm"),
                                                     .row = pageUrl("Cash/PaymentMethodRow"),
                                                     .cell = pageUrl("Cash/PaymentMethodCell")});
    // A shift has no name, so the time of its end serves as title, and `calledText` puts that time
    // into a sentence. There is no `addRight` here, unlike with the accounts, and the form is the
    // one for the notes.
    lists.add("shifts", new ShiftsList({.titleField = "endDate",
                                        .translated = false,
                                        .titleIsTime = true,
                                        .calledText = QT_TRID_NOOP("the shift of {title}"),
                                        .searchFields = {"notes"},
                                        .searchesBothWays = true,
                                        .beginsAtEnd = true,
                                        .editRight = "canEditShifts",
                                        .deleteRight = "canDeleteShifts",
                                        .showRight = "canShowShifts",
                                        .emptyText = QT_TRID_NOOP("no shifts found"),
                                        .form = pageUrl("Cash/ShiftNotesForm"),
                                        .filterForm = pageUrl("Cash/ShiftsFilters"),
                                        .row = pageUrl("Cash/ShiftRow")},
                                       lists.session()));
    // The pointer is kept for the connections at the end of the function.
    auto *expenses = lists.add("expenses", new ExpensesList({.titleField = "title",
                                                             .translated = false,
                                                             .addRight = "canAddExpenses",
                                                             .editRight = "canEditExpenses",
                                                             .deleteRight = "canDeleteExpenses",
                                                             .showRight = "canShowExpenses",
                                                             .emptyText = QT_TRID_NOOP("no expenses found"),
                                                             .form = pageUrl("Cash/ExpenseForm"),
                                                             .row = pageUrl("Cash/ExpenseRow")},
                                                            lists.session()));
    // Whoever may see expenses may also add and edit categories; only deleting asks for the
    // stronger right. The loop below makes four connections, two signals for each of two lists.
    // `added` is not among them, because nothing can lie in a new category yet. The cast gives
    // both pointers one type, without which the braced list would not compile. `load` is
    // overridden in `ExpensesList`, so the expenses also renew the categories they offer.
    RecordList *categories = lists.addTable<ExpenseCategory>("expenseCategories", {.titleField = "title",
                                                                                   .translated = false,
                                                                                   .addRight = "canShowExpenses",
                                                                                   .editRight = "canShowExpenses",
                                                                                   .deleteRight = "canDeleteExpenses",
                                                                                   .showRight = "canShowExpenses",
                                                                                   .emptyText = QT_TRID_NOOP("no categories found"),
                                                                                   .form = pageUrl("Ui/CategoryForm"),
                                                                                   .row = pageUrl("Ui/PathRow")});

    // Expenses and the categories in one carry it with them.
    for (const auto change : {&RecordList::edited, &RecordList::removed})
        for (RecordList *carrier : {static_cast<RecordList *>(expenses), categories})
            QObject::connect(categories, change, carrier, &RecordList::load);
}
