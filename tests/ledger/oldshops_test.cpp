/*
 * Checks what the update of an older database does to bills, balances, deleted documents and price
 * lists. Each test fills a current database, with times or references rewritten by SQL where
 * needed, and then calls updated(), which takes it back to version 5 and opens a copy of it.
 * Expectations are read from that copy. Much turns on rounding: old payments may match a total
 * rounded once, while new totals add up rounded lines.
 */
#include "data/carriedsums.h"
#include "ledger/balances.h"
#include "ledger/documentpage.h"
#include "ledger/documentsrepository.h"
#include "ledger/shopwithdocuments.h"
#include <QTemporaryDir>
#include <gtest/gtest.h>
#include <random>

using enum DocumentType;

/// A shop that an older program has filled.
struct OldShop : testing::Test, ShopWithDocuments
{
    /// The shop as it is after its update.
    DatabaseService &updated()
    {
        // Call this once, after everything is stored: the column can be dropped only once, and
        // later changes to db do not reach the copy. Opening the copy is what runs the update, so
        // tests go on with the database returned here.
        dropCarriedSums(db);
        db.executeBatch("ALTER TABLE DocumentItems DROP COLUMN rounding; PRAGMA user_version = 5");
        // This index is the one difference between the two kinds of old shop that the tests build.
        if (!wasOpenedSince)
            db.execute("DROP INDEX index_Payments_voucherId");
        db.copyToFile(folder.filePath("pos.db"));
        return *(now = std::make_unique<DatabaseService>(folder.filePath("pos.db")));
    }
    /// A bill that was paid when it was sold, and its voucher.
    std::pair<Document, Document> sell(Document bill, double paid)
    {
        // The voucher is stored first, because the bill's payment detail refers to the payment as
        // it was stored.
        const Document voucher = pay(rulesOf(bill.type).clientSign < 0 ? PaymentIn : PaymentOut, {payment(paid, drawer)}, bill.client);
        bill.paymentDetails = {{{}, paid, voucher.payments[0]}};
        return {add(bill), voucher};
    }

    bool wasOpenedSince = false;
    const QTemporaryDir folder;
    // Declared after the folder, so the database is closed before its folder is removed.
    std::unique_ptr<DatabaseService> now;
    const Item tea = item("tea", 2);
    const Client mona = client("Mona");
};

/// With all its decimals, and rounded once.
static double exactTotal(const Document &bill)
{
    double total = 0;
    for (const Line &line : bill.lines)
        total += priceAfterDiscount(unitPrice(line) * line.quantity, line.discount);
    return priceAfterDiscount(total, bill.discount);
}

TEST_F(OldShop, OwesNothingOnWhatWasPaidAndKeepsItsBillsWhenPricesChange)
{
    static constexpr double cataloguePrice = 7.775;
    std::mt19937 random(1);
    const auto upTo = [&](int end) { return int(random() % unsigned(end)); };
    // Three of the eight are no discount. The others include 100 percent, which brings a bill to
    // nothing, and half a thousandth off, which is finer than an amount can show.
    const QList<Maybe<Discount>> discounts{{}, {}, {}, percent(10), percent(33.33), percent(95), percent(100), amountOff(0.005)};
    QHash<QString, double> totals;
    for (int i = 0; i < 400; ++i) {
        Document bill;
        bill.type = documentTypesWhere(&DocumentRules::isBill)[upTo(4)];
        bill.client = mona;
        bill.discount = discounts[upTo(8)];
        // Quantities run from 0.001 to 3. Half of the lines take the catalogue price and the rest
        // something from 0.01 to 20.009.
        for (int lines = 1 + upTo(9); lines > 0; --lines)
            bill.lines.append(
                line(tea, (1 + upTo(3000)) / 1000.0, upTo(2) ? cataloguePrice : (10 + upTo(20000)) / 1000.0, discounts[upTo(8)]));
        // Pays the total with all its decimals, but expects the bill to show it rounded once.
        const double exact = exactTotal(bill);
        totals.insert(sell(bill, exact).first.id, toAmount(exact));
    }
    db.execute("UPDATE ItemPrices SET value = ? WHERE itemId = ?", cataloguePrice, tea.id);
    // Lines sold at 7.775 now share the item's own price record, so a change of that record could
    // reach old bills.
    db.execute("UPDATE DocumentItems SET effectivePrice = ? WHERE effectivePrice IN (SELECT id FROM ItemPrices WHERE value = ?)",
               tea.defaultSalePrice.id, cataloguePrice);

    DatabaseService &db = updated();
    // First the price stays as it was, then it becomes 100. Neither may alter a total, a payment
    // or a balance.
    for (const double price : {cataloguePrice, 100.0}) {
        SCOPED_TRACE(price);
        db.execute("UPDATE ItemPrices SET value = ? WHERE id = ?", price, tea.defaultSalePrice.id);
        EXPECT_EQ(readClientBalances(db, {mona.id}), (QHash<QString, double>{{mona.id, 0}}));
        for (const Document &bill : readDocuments(db, totals.keys())) {
            EXPECT_EQ(figuresOf(bill).total, totals[bill.id]);
            EXPECT_EQ(unpaidOf(bill), 0);
            // The rounding belongs to the old bill alone; a copy starts without it.
            for (const Line &line : copyOf(bill, start).lines)
                EXPECT_EQ(line.rounding, 0);
            for (const Line &line : bill.lines)
                EXPECT_LE(std::abs(lineSum(line).net - priceAfterDiscount(unitPrice(line) * line.quantity, line.discount)), 0.0015);
        }
        // The page of summaries has to agree with the documents read in full.
        DocumentFilter bills;
        bills.ids = totals.keys();
        for (const DocumentSummary &bill : readDocumentPage(db, bills, 1000)) {
            EXPECT_EQ(bill.total, totals[bill.id]);
            EXPECT_EQ(bill.paid, totals[bill.id]);
        }
    }
}

TEST_F(OldShop, OwesNothingWhenAnAccountWasSettled)
{
    std::mt19937 random(1);
    const auto upTo = [&](int end) { return int(random() % unsigned(end)); };
    QHash<QString, double> balances;
    for (int i = 0; i < 50; ++i) {
        const Client client = this->client(QString("client %1").arg(i));
        balances.insert(client.id, 0);
        // What the client owes with all decimals. Paying 3.704 on 3.7035 leaves -0.0005 here, and
        // such remainders must not show up as a balance after the update.
        double owed = 0;
        for (int bills = 1 + upTo(20); bills > 0; --bills) {
            Document bill;
            bill.type = i % 2 ? Sale : Purchase;
            bill.client = client;
            for (int lines = 1 + upTo(5); lines > 0; --lines)
                bill.lines.append(line(tea, (1 + upTo(3000)) / 1000.0, (10 + upTo(20000)) / 1000.0));
            bill.discount = upTo(4) ? Maybe<Discount>() : percent(10);
            if (upTo(3) == 0) {
                const double paid = upTo(2) ? exactTotal(bill) : toAmount(exactTotal(bill));
                sell(bill, paid);
                owed += exactTotal(bill) - paid;
            } else {
                owed += exactTotal(bill);
                add(bill);
            }
            // The last bill is followed by a payment in any case, so each client ends up settled,
            // to the last decimal or to the rounded amount.
            if (upTo(5) == 0 || bills == 1) { // he pays what the program says, or what it reckons with
                const double paid = upTo(2) ? owed : toAmount(owed);
                pay(i % 2 ? PaymentIn : PaymentOut, {payment(paid, drawer)}, client);
                owed -= paid;
            }
        }
    }
    EXPECT_EQ(readClientBalances(updated(), balances.keys()), balances);
}

TEST_F(OldShop, KeepsTheDebtsOfItsNewBills)
{
    Document bill;
    bill.type = Sale;
    bill.client = mona;
    // Each line is 1.2345 and rounds to 1.235, which makes 3.705. Added up first, they are 3.7035
    // and round to 3.704.
    bill.lines = {line(tea, 0.5, 2.469), line(tea, 0.5, 2.469), line(tea, 0.5, 2.469)};
    ASSERT_EQ(figuresOf(bill).total, 3.705);
    ASSERT_EQ(toAmount(exactTotal(bill)), 3.704);
    wasOpenedSince = true;
    // The same bill three times: unpaid, paid by the new reckoning and paid by the old one. Only
    // the last may come to 3.704, since its payment shows how it was reckoned.
    const QString owed = add(bill).id, paid = sell(bill, 3.705).first.id, old = sell(bill, exactTotal(bill)).first.id;
    QList<double> totals;
    for (const Document &bill : readDocuments(updated(), {owed, paid, old}))
        totals.append(figuresOf(bill).total);
    EXPECT_EQ(totals, (QList<double>{3.705, 3.705, 3.704}));
}

TEST_F(OldShop, TellsWhatWasPaidAtOnceFromWhatWasPaidBefore)
{
    QStringList atOnce, before;
    // Payment, sale and end of shift. In the second case both fall in the shift that ends with the
    // sale, 2.23 seconds after the payment, and count as one. In the third only 0.23 seconds lie
    // between them, but the shift ended with the payment. In the last they share a shift but are
    // five minutes apart.
    for (const auto &[paid, sold, shiftEnd, bills] : {std::tuple("10:00:00.120", "10:00:00.350123", "09:00:00.000", &atOnce),
                                                      {"11:00:00.120", "11:00:02.350", "11:00:02.350", &atOnce},
                                                      {"12:00:00.120", "12:00:00.350", "12:00:00.120", &before},
                                                      {"13:00:00.120", "13:05:00.350", "13:30:00.000", &before}}) {
        Document bill;
        bill.type = Sale;
        bill.client = mona;
        bill.lines = {line(tea, 1, 5)};
        const auto [sale, voucher] = sell(bill, 5);
        // Storing gave both documents moments of their own, so these are overwritten afterwards.
        // Some have microseconds and some milliseconds.
        for (const auto &[id, time] : {std::pair(voucher.id, paid), {sale.id, sold}})
            db.execute("UPDATE Documents SET submittedAt = ? WHERE id = ?", "2026-05-01T" + QString(time), id);
        // ?1 stands twice, so the one bound text serves as both id and end.
        db.execute("INSERT INTO Shifts (id, hash, endDate) VALUES (?1, '', ?1)", "2026-05-01T" + QString(shiftEnd));
        bills->append(sale.id);
    }
    const QHash<QString, BalanceChange> changes = readBalanceChanges(updated(), {mona.id}, atOnce + before);
    for (const QString &id : atOnce)
        EXPECT_EQ(changes[id], (BalanceChange{0, 0}));
    for (const QString &id : before)
        EXPECT_EQ(changes[id], (BalanceChange{5, 0}));
}

TEST_F(OldShop, BringsBackTogetherWhatWentTogether)
{
    Document bill;
    bill.type = Sale;
    bill.lines = {line(tea, 1, 5)};
    // Writes the time directly, as the test needs exact distances between two deletions.
    const auto deleteAt = [&](const Document &document, const char *time) {
        db.execute("UPDATE Documents SET deletedAt = ? WHERE id = ?", "2024-05-01T" + QString(time), document.id);
    };
    const auto together = sell(bill, 5), apart = sell(bill, 5);
    // These two went 4.899999 seconds apart and count as separate deletions. The pair below went
    // 1.123 milliseconds apart and counts as one, and is brought back from the voucher's side.
    deleteAt(apart.second, "10:00:00.000001");
    deleteAt(apart.first, "10:00:04.900");
    deleteAt(together.first, "23:59:59.998");
    deleteAt(together.second, "23:59:59.999123");
    DatabaseService &db = updated();
    EXPECT_EQ(restoreDocument(db, apart.first.id).ids, QStringList{apart.first.id});
    EXPECT_EQ(restoreDocument(db, together.second.id).ids.size(), 2);
}

TEST_F(OldShop, SellsWhatHasItsPriceInADeletedList)
{
    // Tea still refers to the first price list and honey to 'wholesale', so both lists come back
    // under made-up names. Only the deleted milk refers to 'other', which therefore stays away.
    const Item gone = item("milk"), sold = item("honey");
    db.execute("UPDATE Items SET deletedAt = '2024-01-01' WHERE id = ?", gone.id);
    db.execute("UPDATE ItemPrices SET priceId = 'other' WHERE itemId = ?", gone.id);
    db.execute("UPDATE ItemPrices SET priceId = 'wholesale' WHERE itemId = ?", sold.id);
    db.execute("DELETE FROM Prices");
    DatabaseService &db = updated();
    EXPECT_EQ(readRecords<Price>(db), (QList<Price>{{{prices.id}, "deleted price list"}, {{"wholesale"}, "deleted price list 2"}}));
}
