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
    int discounted = 0; ///< documents with a discount on the whole bill
    Figures figures;
};

/// What the lines of documents come to, with their share of the bills' discounts, in a group for each type of document. Nothing is
/// negative but what a bill gave away: whoever adds types up takes the sign from their rules. Of a filter's items, groups and tags
/// only the lines count that are theirs. Records come in the order of their latest documents, newest first, types and times in their own.
QList<GroupFigures> readFigures(DatabaseService &db, const DocumentFilter &filter, By by = By::Nothing);

/// The groups of all types added up, sales less what was brought back: what a shop has earned.
QList<GroupFigures> readSales(DatabaseService &db, DocumentFilter filter, By by = By::Nothing);

/// By id. An item that is no more is called what its latest bill called it.
QHash<QString, QString> readItemNames(DatabaseService &db, const QList<GroupFigures> &items);

/// A document with what it comes to, for who has a row for each.
struct DocumentFigures
{
    QString id, user, client; ///< ids
    DocumentType type = DocumentType::Sale;
    std::optional<int> number;
    QDateTime date, submittedAt;
    Figures figures;
};
/// The latest confirmed first.
QList<DocumentFigures> readDocumentFigures(DatabaseService &db, const DocumentFilter &filter);

/// What a line of a document comes to, without its share of the bill's discount.
struct LineFigures
{
    QString name;
    Figures figures;
};
/// By the ids of their documents, for papers that show every line.
QHash<QString, QList<LineFigures>> readLineFigures(DatabaseService &db, const DocumentFilter &filter);

/// What vouchers moved, added up for all that have the same type, people, accounts and method. Those with the latest one come first.
struct MoneySum
{
    DocumentType type = DocumentType::PaymentIn;
    QString user, client, account, toAccount, method; ///< ids; empty where there is none
    double value = 0;
};
QList<MoneySum> readMoney(DatabaseService &db, const DocumentFilter &filter);

/// What somebody has spent money on.
struct SpentMoney
{
    QString title, user, category; ///< the latter two are ids
    QString description;
    QDateTime createdAt;
    bool counts = false; ///< its voucher is confirmed: it has cost something
    double value = 0;
};
/// The expenses of a period, by their own date, or those that were paid in a shift, newest first. Of the other fields `users` counts,
/// and of what was paid `clients` and `ids`.
QList<SpentMoney> readSpentMoney(DatabaseService &db, const DocumentFilter &filter, const QStringList &categories = {});

/// Those that count, added up by who wrote them down.
struct ExpenseSum
{
    QString user; ///< id
    double value = 0;
};
QList<ExpenseSum> readExpenses(DatabaseService &db, const DocumentFilter &filter);
