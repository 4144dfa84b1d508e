#pragma once
#include "base/failure.h"
#include "data/heavyrecords.h"
#include "data/repository.h"
#include "ledger/documentpage.h"
#include "records/document.h"

/// What paying a bill has stored.
struct PaidBill
{
    Document bill;
    std::optional<Document> voucher = {}; ///< none when nothing was left to pay
    QStringList broughtBack = {};         ///< see `saveDocument`
};

/// A bill comes to something else than its user has seen: it was changed elsewhere.
struct ChangedElsewhere : Failure
{
    explicit ChangedElsewhere(const Document &bill);
    Document stored;
};

// What follows runs on the database worker, inside a task and so in its transaction.

/// Documents with all that belongs to them, in the order of the ids. Those that are gone are left out, and so are the payments of a
/// bill whose vouchers were deleted.
QList<Document> readDocuments(DatabaseService &db, const QStringList &ids);

/// Stores a new document with the next number of its type, or what was changed in one since it was `loaded`. The second of
/// two saves of a new document changes what the first has stored.
///
/// The client, the accounts and the payment methods that it names come back when they were deleted meanwhile, whoever saves it: it says
/// nothing without them. `broughtBack` gets their names.
Document saveDocument(DatabaseService &db, const Document &document, const std::optional<Document> &loaded = {},
                      QStringList *broughtBack = nullptr);

/// Throws when a document can't be confirmed: a bill has lines, and discounts that take no more than these come to; a count belongs
/// to a moment that has been.
void demandConfirmable(const Document &document);

/// Stores and confirms a bill together with the voucher of its payments. One that has been paid meanwhile isn't paid again, and one that
/// was `ChangedElsewhere` isn't paid before somebody has seen it.
PaidBill payBill(DatabaseService &db, Document bill, const QList<Payment> &payments, const Author &by,
                 const std::optional<Document> &loaded = {});

/// Marks documents as deleted. What goes in one step comes back or is erased together, and nothing else does.
void markDeleted(DatabaseService &db, const QStringList &ids);

/// A deleted document and the payment or the bill that went in the same step. Both have its time.
QStringList readDeletedWith(DatabaseService &db, const QString &id);

/// Marks documents as deleted in whose place another one stands, which pays their expenses and their client's bills from then on, or is paid
/// by what has paid them. Its goods keep the costs that they had there. One of the same date takes the place in the shift, too.
void replaceDocuments(DatabaseService &db, const QStringList &ids, const QString &successor);
/// What counts of the copies of a deleted document, and of their copies: it may have been corrected several times.
QList<Document> readCopies(DatabaseService &db, const Document &original);
/// The bills that count and were paid by some vouchers.
QList<Document> readBillsPaidBy(DatabaseService &db, const QStringList &ids);
/// The titles of the expenses that some documents pay.
QStringList readPaidExpenses(DatabaseService &db, const QStringList &documentIds);

struct RestoredDocuments
{
    QStringList ids;              ///< see `readDeletedWith`
    QStringList broughtBack = {}; ///< see `saveDocument`
};
RestoredDocuments restoreDocument(DatabaseService &db, const QString &id);

/// The vouchers that have paid one of some bills, and the bills that one of some vouchers has paid.
QStringList readTied(DatabaseService &db, const QStringList &ids);
/// What says nothing without some documents: payments of nothing else, and bills that these have paid and that no client owes.
QStringList readLeftovers(DatabaseService &db, const QStringList &ids);

/// The items, the clients and the accounts whose figures documents count in, and the expenses that they pay.
QStringList readTouched(DatabaseService &db, const QStringList &documentIds);

/// The documents as lists show them.
class DocumentSummaries : public Repository<DocumentSummary>
{
public:
    using Repository::Repository;
    QList<DocumentSummary> readSome(DatabaseService &db, const QStringList &ids) const override;
};

/// The notes that are offered for the kitchen. One that is typed again is the one that is known.
class KitchenNotesRepository : public Repository<KitchenNote>
{
public:
    using Repository::Repository;
    QList<KitchenNote> readAll(DatabaseService &db) const override;
    KitchenNote insert(DatabaseService &db, const KitchenNote &note) const override;
    std::optional<KitchenNote> remove(DatabaseService &db, const KitchenNote &note) const override;
};
