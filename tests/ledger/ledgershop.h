/*
 * Gives ledger tests a small shop behind a database worker, and the usual actions on documents as
 * tasks of that worker. LedgerShop opens the database, fills it and keeps the inserted records as
 * members, from which tests build bills, lines and payments. StoredDocuments hands back futures,
 * so a test chooses whether to wait, while run, count and execute wait by themselves.
 */
#pragma once
#include "data/heavyrecords.h"
#include "ledger/documentsrepository.h"
#include "testing/printing.h"

/// What tests do with documents, each as a task of its own.
struct StoredDocuments
{
    // The task copies its arguments, because it may run after this call has returned, when a
    // temporary such as the default for loaded is gone.
    auto save(const Document &document, const std::optional<Document> &loaded = {}) const
    {
        return worker.runOnDatabaseWorker([=](DatabaseService &db) { return saveDocument(db, document, loaded); });
    }
    auto pay(const Document &bill, const QList<Payment> &payments, const Author &by, const std::optional<Document> &loaded = {}) const
    {
        return worker.runOnDatabaseWorker([=](DatabaseService &db) { return payBill(db, bill, payments, by, loaded); });
    }
    auto confirm(const QString &id, const Author &by) const
    {
        // Reads the draft and saves it confirmed within one task, passing the draft as the loaded
        // state. The id has to exist, since first() may not be called on an empty list.
        return worker.runOnDatabaseWorker([=](DatabaseService &db) {
            const Document draft = readDocuments(db, {id}).first();
            Document confirmed = draft;
            confirmed.submittedAt = QDateTime::currentDateTime();
            confirmed.by = by;
            return saveDocument(db, confirmed, draft);
        });
    }
    auto load(const QStringList &ids) const
    {
        return worker.readOnDatabaseWorker([ids](DatabaseService &db) { return readDocuments(db, ids); });
    }
    auto remove(const QStringList &ids) const
    {
        return worker.runOnDatabaseWorker([=](DatabaseService &db) { markDeleted(db, ids); });
    }
    auto restore(const QString &id) const
    {
        return worker.runOnDatabaseWorker([=](DatabaseService &db) { return restoreDocument(db, id).ids; });
    }
    auto erase(const QString &id) const
    {
        // The ids are read once, before the first record goes, so the deletions cannot shorten the
        // list being walked.
        return worker.runOnDatabaseWorker([id](DatabaseService &db) {
            for (const QString &one : readDeletedWith(db, id))
                deleteRecord<Document>(db, one);
        });
    }

    // Only a reference: the worker has to outlive this object.
    DatabaseWorker &worker;
};

/// A shop with two items, two stores, two accounts and somebody who sells.
struct LedgerShop
{
    explicit LedgerShop(const QString &path = {})
    {
        worker.openPosDatabase(path, {});
        // The task writes to the members from the worker, so the constructor waits. Without that a
        // test could read records that are still empty.
        worker.runOnDatabaseWorker([this](DatabaseService &db) { fill(db); }).waitForFinished();
    }

    Document newBill(DocumentType type = DocumentType::Sale) const
    {
        Document bill = newDocument(type, seller);
        bill.lines = {line(tea, 2), line(coffee, 1)};
        return bill;
    }
    Line line(const Item &item, double quantity) const
    {
        Line line;
        line.itemId = item.id;
        line.name = item.name;
        line.costPrice = item.costPrice;
        line.price = item.defaultSalePrice;
        line.quantity = quantity;
        line.inventory = shelf;
        line.item = item;
        return line;
    }
    Payment payment(double value) const { return {{}, value, cash, drawer}; }

    // Because this waits, work may capture the caller's locals by reference. Work that returns
    // nothing has no result to fetch, hence the compile-time branch.
    template <class Work> auto run(Work work)
    {
        auto done = worker.runOnDatabaseWorker(work);
        done.waitForFinished();
        if constexpr (!std::is_same_v<decltype(done), QFuture<void>>)
            return done.result();
    }
    // The text goes straight behind FROM, so it may carry a WHERE clause as well as a table name.
    int count(const QByteArray &from)
    {
        return run([from](DatabaseService &db) {
            Statement row = db.selectWithArguments("SELECT count(*) FROM " + from);
            row.next();
            return int(row.integer(0));
        });
    }
    void execute(const QByteArray &sql)
    {
        worker.runOnDatabaseWorker([sql](DatabaseService &db) { db.executeBatch(sql); }).waitForFinished();
    }

    DatabaseWorker worker;
    const StoredDocuments documents{worker};
    Price retail;
    Item tea, coffee;
    Inventory shelf, cellar;
    FundAccount drawer, safe;
    PaymentMethod cash;
    Author seller;

private:
    void fill(DatabaseService &db)
    {
        // The price list comes first, because item() puts it into the prices that it builds. The
        // members take what insertRecord returns, as later records refer to them.
        retail = insertRecord(db, Price{{}, "retail"});
        tea = insertRecord(db, item("شاي", 10, 6));
        coffee = insertRecord(db, item("Coffee", 4.5, 3));
        shelf = insertRecord(db, Inventory{{}, "Shop"});
        cellar = insertRecord(db, Inventory{{}, "Cellar"});
        drawer = insertRecord(db, FundAccount{{}, "Drawer"});
        safe = insertRecord(db, FundAccount{{}, "Safe"});
        cash = insertRecord(db, PaymentMethod{{}, "Cash"});
        User mona{{}, "Mona", "Ali", "mona"};
        mona.role = insertRecord(db, Role{{}, "Sellers"});
        seller = Author(insertRecord(db, mona));
    }
    Item item(const char *name, double value, double cost) const
    {
        ItemPrice price;
        price.price = retail;
        price.value = value;
        Item item;
        item.name = name;
        item.costPrice = cost;
        item.salePriceList = {price};
        item.defaultSalePrice = price;
        return item;
    }
};
