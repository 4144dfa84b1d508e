/*
 * Holds accounts, payment methods, expenses, their categories and shifts as plain values, each
 * with a constexpr description of how it is stored. The members carry the data, and `fields` ties
 * each of them to a name and to flags or a link table. A method lists the accounts it supports, an
 * expense names its voucher and its category, and `usedBy` lists the columns that point back at an
 * account or a method.
 */
#pragma once
#include "records/people.h"
#include <QCoreApplication>
#include <QStringList>

// Where money lies, how it comes in and what it is spent on.

struct FundAccount : BaseRecord
{
    // copyOf() takes an account with an empty title for one that is gone and leaves it out of the
    // copied document, so an existing account needs a title.
    QString title;
    bool operator==(const FundAccount &) const = default;

    static constexpr const char *table = "FundAccounts";
    static constexpr const char *editText = "edit FundAccount";
    static constexpr const char *notFoundText = "FundAccount not found";
    // Only the place in Documents has a condition: a transfer whose row has a deletedAt no longer
    // counts as using the account. The column names have to match the `fields` of the records that
    // point here, such as "fundAccount" of Payment.
    static constexpr std::array usedBy{Place{"Payments", "fundAccount"}, Place{"Documents", "toFundAccount", "deletedAt IS NULL"},
                                       Place{"SupportedFundAccounts", "fundAccountId"}, Place{"Settings", "defaultFundAccount"}};
    static constexpr const char *inUseText = "following_fund_accounts_are_in_use";
    static constexpr auto fields = storedFields(field("title", &FundAccount::title, Required));
};

/// A way to pay, with what it does at the till.
struct PaymentMethod : BaseRecord
{
    QString title;
    QString shortcut;
    std::optional<int> position;
    std::optional<int> icon; ///< see `PaymentIcon`
    bool enabled = true, openDrawer = false, printReceipt = true, clientRequired = false, showInMainWindow = false;
    QList<FundAccount> supportedFundAccounts;
    bool operator==(const PaymentMethod &) const = default;

    static constexpr const char *table = "PaymentMethods";
    static constexpr const char *editText = "error !!! payment method with id";
    static constexpr const char *notFoundText = "not found";
    static constexpr const char *takenText = "payment method already exists";
    static constexpr std::array usedBy{Place{"Payments", "method"}, Place{"Settings", "defaultPaymentMethod"}};
    static constexpr const char *inUseText = "following_payment_methods_are_in_use";
    // The supported accounts have no column here: each is a row of SupportedFundAccounts with the
    // method's id and the account's. FundAccount::usedBy names that table too, so an account is in
    // use while a method supports it.
    static constexpr auto fields = storedFields(
        field("title", &PaymentMethod::title, Required), field("shortcut", &PaymentMethod::shortcut),
        field("position", &PaymentMethod::position), field("icon", &PaymentMethod::icon), field("enabled", &PaymentMethod::enabled),
        field("openDrawer", &PaymentMethod::openDrawer), field("printReceipt", &PaymentMethod::printReceipt),
        field("clientRequired", &PaymentMethod::clientRequired), field("showInMainWindow", &PaymentMethod::showInMainWindow),
        rows("supportedFundAccounts", &PaymentMethod::supportedFundAccounts, "SupportedFundAccounts", "methodId", "fundAccountId",
             Required));
};

struct ExpenseCategory : BaseRecord
{
    QString title;
    // ExpenseCategory is still incomplete at this point. Maybe can hold it all the same, where a
    // std::optional of the type itself would not compile.
    Maybe<ExpenseCategory> parent;
    bool operator==(const ExpenseCategory &) const = default;

    static constexpr const char *table = "ExpensesCategory";
    static constexpr const char *editText = "edit ExpensesCategory";
    static constexpr const char *notFoundText = "ExpensesCategory not found";
    static constexpr const char *titleTakenText = "A Category with this title already exists";
    static constexpr auto fields =
        storedFields(field("title", &ExpenseCategory::title, Required), reference("parent", &ExpenseCategory::parent));
};

struct Expense : BaseRecord
{
    QString title;
    QString voucher; ///< id of the document that paid it
    Maybe<ExpenseCategory> category;
    QStringList tags;
    QString description;
    QDateTime createdAt;
    User by;
    bool operator==(const Expense &) const = default;

    static constexpr const char *table = "Expenses";
    static constexpr const char *notFoundText = "expense not found";
    // The voucher is a plain field, so an expense carries just the id of that document, while
    // category and by are references to records.
    static constexpr auto fields = storedFields(field("title", &Expense::title, Required), field("voucher", &Expense::voucher),
                                                reference("category", &Expense::category, Optional, "categoryId"),
                                                rows("tags", &Expense::tags, "ExpenseTags", "expenseId", "tagId", SharedTags),
                                                field("description", &Expense::description),
                                                field("createdAt", &Expense::createdAt, Required), reference("by", &Expense::by));
};

/// A closed stretch of trading: what was submitted after the shift before it, up to its own end.
struct Shift : BaseRecord
{
    std::optional<int> number;
    QString hash; ///< fingerprint of its documents
    QDateTime endDate;
    QString notes;
    bool operator==(const Shift &) const = default;

    static constexpr const char *table = "Shifts";
    static constexpr const char *editText = "edit shift";
    static constexpr const char *notFoundText = "shift not found";
    // The number and the end are WriteOnce, the notes are not. documentsOfShift() tells shifts
    // apart by their end alone, so another endDate would select other documents.
    static constexpr auto fields = storedFields(field("number", &Shift::number, WriteOnce), field("hash", &Shift::hash, Required),
                                                field("endDate", &Shift::endDate, Required | WriteOnce), field("notes", &Shift::notes));
};
