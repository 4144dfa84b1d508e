#pragma once
#include "data/databaseservice.h"
#include "records/documentfigures.h"
#include "records/documentfilter.h"

// What documents come to, added up by the database: the arithmetic of records/documentfigures.h in grouped queries. Reports, dashboard,
// shifts and pages of users ask here, so that one figure is the same everywhere. These run on a thread of the database, inside a task.
//
//     DocumentFilter month = confirmedDocuments({DocumentType::Sale, DocumentType::SaleReturn}, from, to);
//     for (const GroupFigures &item : readFigures(db, month, By::Item)) ...

/// What figures are divided by.
enum class By { Nothing, Document, Type, Client, User, Item, Day, Hour };

struct GroupFigures
{
    QString id; ///< of the document, client, user or item; the stored name of a type; "2027-01-31" or "2027-01-31T08"
    DocumentType type = DocumentType::Sale;
    int documents = 0;
    Figures figures;
};

/// What the lines of documents come to, with their share of the bills' discounts, in a group for each type of document. Nothing is
/// negative but what a bill gave away: whoever adds types up takes the sign from their rules. Of a filter's items and groups only
/// the lines count that are theirs.
QList<GroupFigures> readFigures(DatabaseService &db, const DocumentFilter &filter, By by = By::Nothing);

/// The groups of all types added up, sales less what was brought back: what a shop has earned. Sorted by nothing.
QList<GroupFigures> readSales(DatabaseService &db, DocumentFilter filter, By by = By::Nothing);

/// What vouchers moved, added up for all that have the same type, people, accounts and method.
struct MoneySum
{
    DocumentType type = DocumentType::PaymentIn;
    QString user, client, account, toAccount, method; ///< ids; empty where there is none
    double value = 0;
};
QList<MoneySum> readMoney(DatabaseService &db, const DocumentFilter &filter);

/// What was spent, by who wrote the expense down and by its category. An expense counts once its voucher is confirmed.
struct ExpenseSum
{
    QString user, category; ///< ids
    int expenses = 0;
    double value = 0;
};
/// Of the expenses of a period, by their own date, or of those that were paid in a shift. Only `users` counts beside.
QList<ExpenseSum> readExpenses(DatabaseService &db, const DocumentFilter &filter);
