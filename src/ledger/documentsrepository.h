#pragma once
#include "data/heavyrecords.h"
#include "data/repository.h"
#include "ledger/documentpage.h"
#include "records/document.h"

/// What paying a bill has stored.
struct PaidBill
{
    Document bill;
    std::optional<Document> voucher; ///< none when nothing was left to pay
};

// What follows runs on the database worker, inside a task and so in its transaction.

/// Documents with all that belongs to them, in the order of the ids. Those that are gone are left out.
QList<Document> readDocuments(DatabaseService &db, const QStringList &ids);

/// Stores a new document with the next number of its type, or what was changed in one since it was `loaded`. The second of
/// two saves of a new document changes what the first has stored.
Document saveDocument(DatabaseService &db, const Document &document, const std::optional<Document> &loaded = {});

/// Throws when a document can't be confirmed: the discounts of a bill may not take more than it comes to.
void demandConfirmable(const Document &document);

/// Stores and confirms a bill together with the voucher of its payments. One that has been paid meanwhile isn't paid again.
PaidBill payBill(DatabaseService &db, Document bill, const QList<Payment> &payments, const Author &by,
                 const std::optional<Document> &loaded = {});

/// The documents as lists show them. Deleting one only marks it.
class DocumentSummaries : public Repository<DocumentSummary>
{
public:
    using Repository::Repository;
    using Repository::remove;
    QList<DocumentSummary> readSome(DatabaseService &db, const QStringList &ids) const override;
    std::optional<DocumentSummary> remove(DatabaseService &db, const DocumentSummary &document) const override;
};

/// The notes for the kitchen. One that is typed again is the one that is known.
class KitchenNotesRepository : public Repository<KitchenNote>
{
public:
    using Repository::Repository;
    KitchenNote insert(DatabaseService &db, const KitchenNote &note) const override;
};

/// The ledger of the shop. Each change is made whole or not at all; what is only read keeps no sale waiting, and is given up when
/// the `page` that wants it has gone.
class DocumentsRepository
{
public:
    explicit DocumentsRepository(DatabaseWorker &worker) : m_worker(worker) {}

    QFuture<QList<Document>> load(const QStringList &ids, const QObject *page = nullptr) const;
    /// All that a report is about, the latest confirmed first.
    QFuture<QList<Document>> report(const DocumentFilter &filter, const QObject *page = nullptr) const;
    QFuture<QList<DocumentSummary>> page(const DocumentFilter &filter, int limit, int offset = 0, const QObject *page = nullptr) const;

    QFuture<Document> save(const Document &document, const std::optional<Document> &loaded = {}) const;
    QFuture<PaidBill> pay(const Document &bill, const QList<Payment> &payments, const Author &by,
                          const std::optional<Document> &loaded = {}) const;
    /// Confirms a draft as it is stored.
    QFuture<Document> confirm(const QString &id, const Author &by) const;
    /// Marks documents as deleted, or takes that back.
    QFuture<void> setDeleted(const QStringList &ids, bool deleted) const;
    /// Deletes a document for good, with its lines and payments. The voucher that has paid a bill stays.
    QFuture<void> erase(const QString &id) const;

    DatabaseWorker &worker() const { return m_worker; }

private:
    DatabaseWorker &m_worker;
};
