/*
 * Checks that stock and the moments of documents hold up when the clock cannot be relied on.
 * BusyShop does random things to a real database and keeps its own history of what was confirmed,
 * from which stock() reckons the expected quantities without asking the database. The other tests
 * check that a moment somebody chose for a document survives confirming, and an update of the
 * database.
 */
#include "ledger/ledgershop.h"
#include "ledger/shifts.h"
#include "ledger/stock.h"
#include <QTemporaryDir>
#include <gtest/gtest.h>
#include <random>

using enum DocumentType;

/// People make, copy, confirm, delete and restore documents in any order, on a machine whose clock is put forward and back.
struct BusyShop : LedgerShop
{
    // The same seed gives the same run of choices, so the seed and round in a failure message are
    // enough to repeat it.
    explicit BusyShop(unsigned seed) : random(seed) {}

    // From 0 to end - 1. The end must be above 0, so callers first make sure that a list they pick
    // from has entries.
    int upTo(int end) { return int(random() % unsigned(end)); }

    void passTime()
    {
        // One time in three the clock stands still, so that several documents share a moment.
        // Otherwise it moves on by less than two hours.
        clock = clock.addMSecs(upTo(3) ? upTo(7'200'000) : 0);
        // Now and then it jumps an hour, a day or 365 days, forward or back, so later documents
        // can bear earlier moments.
        if (upTo(8) == 0)
            clock = clock.addSecs(3600 * std::array{-1, 1, -24, 24, -8760, 8760}[size_t(upTo(6))]);
        if (upTo(80) == 0)
            clock = QDateTime(QDate(2015, 1, 1), {}); // without current
    }
    Document made()
    {
        const QList<DocumentType> types = documentTypesWhere(&DocumentRules::hasLines);
        Document document = newBill(types[upTo(int(types.size()))]);
        // Puts this shop's clock, in hexadecimal seconds, in place of the first eight characters
        // of the key. The number has eight digits for all years from 1979 to 2105.
        document.key = QString::number(clock.toSecsSinceEpoch(), 16) + document.key.mid(8);
        document.inventory = cellar;
        for (Line &line : document.lines) {
            // Whole quantities keep the sums exact, so the test can compare them with EXPECT_EQ.
            line.quantity = 1 + upTo(9);
            // The cellar is where a transfer goes, so its lines stay on the shelf. Otherwise goods
            // could move from a store to itself.
            if (document.type != GoodsTransfer && upTo(3) == 0)
                line.inventory = cellar;
        }
        if (upTo(3) == 0)
            document.lines.removeFirst();
        return document;
    }
    // One of the last four, or fewer. It is a reference so that doAnything can note a deletion in
    // the history itself.
    Document &recent() { return history[history.size() - 1 - upTo(std::min(4, int(history.size())))]; }
    void confirm(DatabaseService &db, Document document)
    {
        document.submittedAt = clock;
        // A document without an id was never stored, so there is no earlier state to hand over.
        const std::optional<Document> loaded =
            document.id.isEmpty() ? std::nullopt : std::optional(readDocuments(db, {document.id}).first());
        history.append(saveDocument(db, document, loaded));
    }
    void doAnything(DatabaseService &db)
    {
        // A choice that finds its list empty falls through to a later branch: 5 with nothing open
        // deletes or restores if there is a history, and otherwise ends a shift or carries stock
        // forward.
        const int choice = upTo(12);
        if (choice < 3)
            confirm(db, made());
        else if (choice < 5)
            open.append(upTo(2) ? made() : saveDocument(db, made()));
        else if (choice < 7 && !open.isEmpty())
            confirm(db, open.takeAt(upTo(int(open.size()))));
        else if (choice == 7 && !history.isEmpty())
            open.append(copyOf(recent(), clock));
        else if (choice < 11 && !history.isEmpty()) {
            Document &one = recent();
            one.deletedAt.isValid() ? void(restoreDocument(db, one.id)) : markDeleted(db, {one.id});
            // Repeats in the history what the database was just told. stock() asks only whether
            // the date is valid, not which it is.
            one.deletedAt = one.deletedAt.isValid() ? QDateTime() : clock;
        } else if (upTo(5) == 0) {
            // Ending a shift and carrying stock forward leave the history alone, so neither may
            // change the expected stock.
            Shift shift;
            shift.endDate = readOpenShiftEnd(db, clock);
            insertRecord(db, shift);
        } else {
            carryStockForward(db, {tea.id, coffee.id}, 10);
        }
    }
    /// What lies there, reckoned in the order in which everything was confirmed.
    double stock(const Item &item, const struct Inventory &inventory) const
    {
        double stock = 0;
        // Follows the order of the list and not submittedAt, which may run backwards. A count
        // replaces what came before: after a count of 5, a sale of 2 leaves 3, whatever was sold
        // earlier.
        for (const Document &document : history) {
            const DocumentRules &rules = rulesOf(document.type);
            double change = 0;
            bool isCounted = false;
            for (const Line &line : document.lines) {
                if (line.itemId != item.id)
                    continue;
                isCounted |= rules.setsStock && line.inventory.id == inventory.id;
                change += line.quantity * (line.inventory.id == inventory.id ? rules.stockSign : 0);
                // The lines of a transfer name the store that goods leave; the document names the
                // one that receives them.
                change += line.quantity * (document.type == GoodsTransfer && document.inventory.id == inventory.id ? 1 : 0);
            }
            if (!document.deletedAt.isValid())
                stock = (isCounted ? 0 : stock) + change;
        }
        return stock;
    }

    QDateTime clock{QDate(2020, 10, 1), QTime(8, 0)};
    QList<Document> history, open;
    std::mt19937 random;
};

TEST(Moments, LetGoodsMoveBehindTheCountThatTheyFollowWhateverTheClockSays)
{
    for (unsigned seed = 0; seed < 10; ++seed) {
        BusyShop shop(seed);
        for (int round = 0; round < 200; ++round) {
            shop.passTime();
            shop.run([&](DatabaseService &db) {
                shop.doAnything(db);
                for (const Item &item : {shop.tea, shop.coffee})
                    for (const struct Inventory &inventory : {shop.shelf, shop.cellar})
                        EXPECT_EQ(readStock(db, inventory.id, {item.id}).value(item.id), shop.stock(item, inventory));
            });
            // Asked outside the task, where an ASSERT can end the test at the first bad round
            // instead of merely leaving the lambda.
            ASSERT_FALSE(testing::Test::HasFailure()) << "seed " << seed << ", round " << round;
        }
    }
}

TEST(Moments, AreKeptWhereSomebodyHasChosenThem)
{
    LedgerShop shop;
    Document count = shop.newBill(Inventory), forgotten = shop.newBill();
    const QDateTime now = QDateTime::currentDateTime(), yesterday = now.addDays(-1);
    // With submittedAt set, the count is stored as confirmed. The bill has none yet and is stored
    // as a draft.
    count.submittedAt = now;
    shop.documents.save(count).waitForFinished();
    forgotten.inventoryDate = yesterday;
    const Document draft = shop.documents.save(forgotten).result();
    EXPECT_EQ(shop.documents.confirm(draft.id, shop.seller).result().inventoryDate, yesterday);
}

TEST(Moments, OfDraftsFromEarlierVersionsAreForgottenUnlessTheyWereChosen)
{
    const QTemporaryDir folder;
    const QString path = folder.filePath("pos.db");
    // The shop is a temporary, gone at the end of this statement, before the file is opened again
    // below.
    LedgerShop(path).execute("INSERT INTO Documents (id, type, date, submittedAt, inventoryDate) VALUES"
                             " ('made', 'Sale', '2026-01-01', NULL, '2026-01-01T12:00:07.123'),"
                             " ('chosen', 'Sale', '2026-01-01', NULL, '2026-01-01T12:00:00.000'),"
                             " ('confirmed', 'Sale', '2026-01-01', '2026-01-02', '2026-01-01T12:00:07.123')");
    const auto dated = [&] {
        DatabaseService db(path);
        QStringList ids;
        for (Statement row = db.selectWithArguments("SELECT id FROM Documents WHERE inventoryDate IS NOT NULL ORDER BY id"); row.next();)
            ids.append(row.text(0));
        return ids;
    };
    EXPECT_EQ(dated(), (QStringList{"chosen", "confirmed", "made"})) << "today's drafts have only chosen ones";
    // Marks the file as older, so the next opening in dated() updates it. The draft at
    // 12:00:07.123 then loses its moment, while the one on the full minute and the confirmed bill
    // keep theirs.
    DatabaseService(path).execute("PRAGMA user_version = 5");
    EXPECT_EQ(dated(), (QStringList{"chosen", "confirmed"}));
}
