/*
 * Saves, pays, deletes and restores documents through the repository of a LedgerShop and compares
 * what it answers with what is then read from the database. Calls answer with futures, so a test
 * waits for the result, or for the end of the work, before it looks at the rows. For a document
 * that was stored before, save() and pay() also take the state from which editing began, and the
 * difference between the two is what counts as changed. Some tests write SQL past the repository
 * to make old rows, missing records or a failing step. The last one kills a selling process again
 * and again and looks at what it left.
 */
#include "ledger/balances.h"
#include "ledger/ledgershop.h"
#include "records/documentfigures.h"
#include <QTemporaryDir>
#include <QTest>
#include <csignal>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

/// Rows of every table, by which a test sees what was left behind.
static QMap<QString, int> rowCounts(LedgerShop &shop)
{
    return shop.run([](DatabaseService &db) {
        QMap<QString, int> counts;
        // The names come from the schema, so a table that is added later is counted without a
        // change here. Triggers are left out by the type, which lets a test add one between two
        // counts.
        Statement table = db.selectWithArguments("SELECT name FROM sqlite_schema WHERE type = 'table'");
        while (table.next()) {
            Statement row = db.selectWithArguments("SELECT count(*) FROM " + table.text(0).toUtf8());
            row.next();
            counts.insert(table.text(0), int(row.integer(0)));
        }
        return counts;
    });
}

// Fails when the work ends without an exception, and when the message lacks the given part. The
// work has to wait for its future, since an error from another thread is thrown again there and
// would go unseen otherwise.
static void expectFailure(const char *part, const std::function<void()> &work)
{
    try {
        work();
        ADD_FAILURE() << "not refused: " << part;
    } catch (const std::exception &error) {
        EXPECT_TRUE(QByteArray(error.what()).contains(part)) << error.what();
    }
}

TEST(Documents, EveryTypeComesBackAsItWasSavedAndLeavesNothingWhenErased)
{
    LedgerShop shop;
    const Client client = shop.run([](DatabaseService &db) { return insertRecord(db, Client{{}, "Ali"}); });
    shop.run([](DatabaseService &db) { return insertRecord(db, KitchenNote{{}, "no sugar"}); });
    // Counted after the client and the note exist. The documents below use this client and a note
    // of the same text, so neither may add a row that stays behind.
    const QMap<QString, int> before = rowCounts(shop);
    // Goes through the types by their value and ends with GoodsTransfer, so a type placed after it
    // would not be tried.
    for (size_t i = 0; i <= size_t(DocumentType::GoodsTransfer); ++i) {
        SCOPED_TRACE(EnumTexts<DocumentType>::texts[i]);
        Document document = shop.newBill(DocumentType(i)); // with everything that any type has
        document.title = "title";
        document.notes = "ملاحظة";
        document.externalNumber = "A-7";
        document.client = client;
        document.discount = Discount{AmountType::Percentage, 5};
        document.lines[0].discount = Discount{AmountType::Value, 1};
        document.lines[0].kitchenNotes = {{{}, "no sugar"}};
        document.payments = {shop.payment(3), shop.payment(4)};
        document.inventory = shop.cellar;
        document.toFundAccount = shop.safe;

        const Document stored = shop.documents.save(document).result();
        // The answer of save() has to equal a fresh load in every field that is compared, not just
        // in those set above.
        EXPECT_EQ(shop.documents.load({stored.id}).result(), QList{stored});
        EXPECT_EQ(fromJson<Document>(Json::parse(toJson(stored).toText())), stored);
        // Each type counts for itself, so each begins at 1 here.
        EXPECT_EQ(stored.number, 1);
        // The bill was filled with two lines and two payments whatever its type. Saving drops what
        // the rules of the type don't provide for.
        EXPECT_EQ(stored.lines.size(), rulesOf(document.type).hasLines() ? 2 : 0);
        EXPECT_EQ(stored.payments.size(), rulesOf(document.type).isVoucher() ? 2 : 0);

        shop.documents.erase(stored.id).waitForFinished();
        EXPECT_EQ(rowCounts(shop), before);
    }
}

TEST(Documents, NumbersGoOnByTypeAndOrderNumbersBeginAnewAfterAShift)
{
    LedgerShop shop;
    const auto save = [&](DocumentType type) {
        const Document stored = shop.documents.save(shop.newBill(type)).result();
        // Zero stands for a number that was not given, as with the order number of a Loss below.
        return std::pair(stored.number.value_or(0), stored.orderNumber.value_or(0));
    };
    using enum DocumentType;
    EXPECT_EQ(save(Sale), std::pair(1, 1));
    EXPECT_EQ(save(Sale), std::pair(2, 2));
    EXPECT_EQ(save(SaleReturn), std::pair(1, 1));
    EXPECT_EQ(save(Loss), std::pair(1, 0));
    // All documents so far are moved to the day before the shift ends. The next sale then goes on
    // with number 3, but its order number starts at 1 again.
    shop.execute(
        "UPDATE Documents SET date = '2020-01-01T00:00:00.000'; INSERT INTO Shifts (id, hash, endDate) VALUES ('s', '', '2020-01-02T00:00:00.000')");
    EXPECT_EQ(save(Sale), std::pair(3, 1));

    // This sale takes number 4 and order number 2. Both stay used after its deletion, so the next
    // one gets 5 and 3.
    const Document last = shop.documents.save(shop.newBill()).result();
    shop.documents.remove({last.id}).waitForFinished();
    EXPECT_EQ(save(Sale), std::pair(5, 3)) << "the number of a deleted bill is not given again";
}

TEST(Documents, ANumberThatIsTakenNeverDeletesTheOlderDocument)
{
    LedgerShop shop;
    Document first = shop.documents.save(shop.newBill()).result();
    Document clash = shop.newBill();
    clash.number = first.number;
    // The insert goes past the documents repository. It has to fail rather than replace on
    // conflict, because a replacing insert in SQLite deletes the row that is in its way, and the
    // older bill would be lost.
    EXPECT_THROW(shop.run([&](DatabaseService &db) { return insertRecord(db, clash); }), DatabaseError);
    EXPECT_EQ(shop.documents.load({first.id}).result().size(), 1);
    // A number that was once given is fixed, even if the new one is free.
    first.number = 9;
    expectFailure("document number changed", [&] { shop.documents.save(first).result(); });
}

TEST(Documents, TwoSavesOfOneNewDocumentMakeOne)
{
    LedgerShop shop;
    Document bill = shop.newBill();
    // Not waited for, as when a button is pressed twice. Both saves carry the key that newBill()
    // gave, and by it the second finds the document of the first.
    const auto one = shop.documents.save(bill);
    bill.lines.append(shop.line(shop.coffee, 3));
    const Document stored = shop.documents.save(bill).result();
    EXPECT_EQ(stored.id, one.result().id);
    // The later save counts: its three lines replace the two of the first and are not added to
    // them.
    EXPECT_EQ(stored.lines.size(), 3);
    EXPECT_EQ(shop.documents.load({stored.id}).result(), QList{stored});
    EXPECT_EQ(shop.count("Documents"), 1);
    EXPECT_EQ(shop.count("DocumentItems"), 3);
}

TEST(Documents, AnOpenDocumentDoesNotUndoWhatHappenedToItMeanwhile)
{
    LedgerShop shop;
    const Document opened = shop.documents.save(shop.newBill()).result();

    // Another window changes one line and adds one.
    Document theirs = opened;
    theirs.lines[0].quantity = 5;
    theirs.lines.append(shop.line(shop.coffee, 7));
    shop.documents.save(theirs, opened).waitForFinished();
    // Starts from the same old state as the other window and knows nothing of its changes. A line
    // or field that is equal in ours and opened was not touched here, so the stored value has to
    // stay.
    Document ours = opened;
    ours.lines[1].quantity = 8;
    ours.date = opened.date.addDays(-1);
    const Document both = shop.documents.save(ours, opened).result();
    ASSERT_EQ(both.lines.size(), 3);
    EXPECT_EQ(both.lines[0].quantity, 5);
    EXPECT_EQ(both.lines[1].quantity, 8);
    EXPECT_EQ(both.date, ours.date);
    EXPECT_EQ(shop.documents.load({both.id}).result(), QList{both});

    // A list deletes it: what is typed here is refused until it is restored, and not lost.
    shop.documents.remove({both.id}).waitForFinished();
    Document later = both;
    later.notes = "later";
    expectFailure("document deleted meanwhile", [&] { shop.documents.save(later, both).result(); });
    // The refused save must not bring the document back by the way.
    EXPECT_TRUE(shop.documents.load({both.id}).result().first().deletedAt.isValid());
    shop.documents.restore(both.id).waitForFinished();
    // The same document and the same starting state go through now, so what was typed need not be
    // typed again.
    const Document saved = shop.documents.save(later, both).result();
    EXPECT_EQ(saved.notes, "later");

    // A list confirms it.
    const Document confirmed = shop.documents.confirm(both.id, shop.seller).result();
    EXPECT_TRUE(confirmed.submittedAt.isValid());
    // Taken from the state before the confirmation, as a window would still show it.
    Document stale = saved;
    stale.notes = "too late";
    expectFailure("document confirmed meanwhile", [&] { shop.documents.save(stale, saved).result(); });
    EXPECT_EQ(shop.documents.save(saved, saved).result(), confirmed) << "nothing was changed, nothing is refused";

    shop.documents.erase(both.id).waitForFinished();
    // An erased document is not made anew from a window that is still open, which the count of
    // zero confirms.
    expectFailure("document not found", [&] { shop.documents.save(stale, saved).result(); });
    EXPECT_EQ(shop.count("Documents"), 0);
}

TEST(Documents, AnOldRowReadsAsItWasWrittenAndKeepsWhatIsNotTouched)
{
    LedgerShop shop;
    Document bill = shop.newBill();
    // A client without an id is stored with the bill and gets a row of its own.
    bill.client = Client{{}, "typed on the bill"};
    bill = shop.documents.save(bill).result();
    EXPECT_EQ(shop.count("Clients"), 1);
    const QByteArray id = bill.id.toUtf8(), priceId = shop.tea.defaultSalePrice.id.toUtf8(), line = bill.lines[0].id.toUtf8();
    // An older program shared the price row of the catalogue, wrote microseconds, and deleted a client, a store and an item.
    shop.execute("UPDATE Documents SET date = '2020-01-02T03:04:05.123456', submittedAt = '2020-01-02T03:04:05.654321', client = 'gone';"
                 "UPDATE DocumentItems SET effectivePrice = '" +
                 priceId + "', inventory = 'gone' WHERE id = '" + line +
                 "';"
                 "DELETE FROM Items WHERE id = '" +
                 shop.coffee.id.toUtf8() + "'");
    // Reading has to cope with each gap: the client is absent, the store keeps its bare id, and
    // the line of the deleted item still has the name and price that were stored with it.
    const Document old = shop.documents.load({bill.id}).result().first();
    EXPECT_FALSE(old.client);
    EXPECT_EQ(old.lines[0].inventory.id, "gone");
    EXPECT_EQ(old.lines[1].name, "Coffee");
    EXPECT_FALSE(old.lines[1].item);
    EXPECT_EQ(figuresOf(old).total, 24.5);

    Document changed = old;
    changed.notes = "seen";
    // The price is copied, changed and put back. Its id is still that of the catalogue's row, so a
    // save that updated this row would change the price of the item for everyone.
    ItemPrice price = *changed.lines[0].price;
    price.value = 11;
    changed.lines[0].price = price;
    changed = shop.documents.save(changed, old).result();
    EXPECT_EQ(shop.documents.load({bill.id}).result(), QList{changed});
    // QDateTime holds milliseconds, so dates written back from memory would end in .123 and .654.
    // They stay whole only if untouched columns are not written. The same goes for the client,
    // which reads as absent but keeps its id in the row.
    EXPECT_EQ(shop.count("Documents WHERE id = '" + id +
                         "' AND date = '2020-01-02T03:04:05.123456' AND submittedAt = '2020-01-02T03:04:05.654321' AND client = 'gone'"),
              1);
    EXPECT_EQ(shop.count("ItemPrices WHERE id = '" + priceId + "' AND value = 10"), 1) << "the catalogue's price changed with the bill";
    // Erasing the bill takes its own price rows along, but not the one that belongs to the
    // catalogue.
    shop.documents.erase(bill.id).waitForFinished();
    EXPECT_EQ(shop.count("ItemPrices WHERE id = '" + priceId + "'"), 1);
}

TEST(Documents, ADraftTakesTheCostsOfTheDayOnWhichItIsConfirmed)
{
    LedgerShop shop;
    const Document draft = shop.documents.save(shop.newBill()).result();
    shop.execute("UPDATE Items SET costPrice = 7 WHERE name = 'شاي'");
    // While the bill is a draft, its line shows the present cost of the item and not the one from
    // the day it was saved.
    EXPECT_EQ(shop.documents.load({draft.id}).result().first().lines[0].costPrice, 7);
    shop.documents.confirm(draft.id, shop.seller).waitForFinished();
    // Changes the cost and the name after the confirmation. The line has to stay at 7 and at its
    // old name, since a confirmed bill no longer follows the catalogue.
    shop.execute("UPDATE Items SET costPrice = 8, name = 'other' WHERE name = 'شاي'");
    const Line line = shop.documents.load({draft.id}).result().first().lines[0];
    EXPECT_EQ(line.costPrice, 7);
    EXPECT_EQ(line.name, "شاي");
}

TEST(Documents, ACostThatWasTypedStaysWhenItsDraftIsPaid)
{
    LedgerShop shop;
    shop.tea.canChangeCost = shop.coffee.canChangeCost = true;
    Document draft = shop.newBill();
    // Only the first line gets a cost by hand. When the catalogue goes to 7 and the draft is paid,
    // that line keeps 4 and the other one takes 7.
    draft.lines[0].costPrice = 4;
    draft = shop.documents.save(draft).result();
    shop.execute("UPDATE Items SET costPrice = 7");
    shop.documents.pay(draft, {shop.payment(24.5)}, shop.seller, draft).waitForFinished();
    const QList<Line> sold = shop.documents.load({draft.id}).result().first().lines;
    EXPECT_EQ(sold[0].costPrice, 4);
    EXPECT_EQ(sold[1].costPrice, 7) << "nobody has typed this one";
}

TEST(Documents, NothingIsTransferredToWhereItIs)
{
    LedgerShop shop;
    Document goods = shop.newBill(DocumentType::GoodsTransfer);
    // The lines of newBill() are taken from the shelf, so this makes source and target the same.
    goods.inventory = shop.shelf;
    expectFailure("SAME_INV_TRANSFER", [&] { shop.documents.save(goods).result(); });
    Document money = newDocument(DocumentType::MoneyTransfer, shop.seller);
    money.payments = {shop.payment(5)};
    money.toFundAccount = shop.safe;
    // A transfer from the drawer to the safe is in order. The change that follows shows that the
    // check also holds for a document that is already stored.
    const Document stored = shop.documents.save(money).result();
    money = stored;
    money.toFundAccount = shop.drawer;
    expectFailure("same account", [&] { shop.documents.save(money, stored).result(); });
    EXPECT_EQ(shop.count("Documents"), 1);
}

TEST(Documents, NoBillIsConfirmedThatComesToLessThanNothing)
{
    LedgerShop shop;
    Document bill = shop.newBill();
    // The lines come to 24.5, so a discount of 30 leaves -5.5.
    bill.discount = Discount{AmountType::Value, 30};
    const Document draft = shop.documents.save(bill).result(); // there may be more to come
    ASSERT_LT(figuresOf(draft).total, 0);
    expectFailure("discount", [&] { shop.documents.confirm(draft.id, shop.seller).result(); });
    expectFailure("discount", [&] { shop.documents.pay(draft, {}, shop.seller, draft).result(); });
    // With the old key this would be the stored draft again. A new one tries the path on which a
    // bill is stored and paid in one go.
    bill.key = generateObjectId();
    expectFailure("discount", [&] { shop.documents.pay(bill, {}, shop.seller).result(); });
    EXPECT_EQ(shop.count("Documents WHERE submittedAt IS NOT NULL"), 0);
}

TEST(Paying, StoresTheBillItsVoucherAndTheSharesTogetherAndOnce)
{
    LedgerShop shop;
    struct Case
    {
        DocumentType bill, voucher;
    };
    for (const auto &[type, voucherType] :
         {Case{DocumentType::Sale, DocumentType::PaymentIn}, {DocumentType::SaleReturn, DocumentType::PaymentOut}}) {
        Document bill = shop.newBill(type);
        bill.client = Client{{}, "new"};
        // The payment of 0 is left out of the voucher, which therefore has two payments. They
        // cover the bill exactly: 20 + 4.5 = 24.5.
        const auto pressedTwice = shop.documents.pay(bill, {shop.payment(20), shop.payment(4.5), shop.payment(0)}, shop.seller);
        // Sent before the first answer was read. It finds the bill already paid, so it makes no
        // second voucher and answers with the same bill.
        const PaidBill again = shop.documents.pay(bill, {shop.payment(24.5)}, shop.seller).result();
        const PaidBill paid = pressedTwice.result();
        ASSERT_TRUE(paid.voucher);
        EXPECT_EQ(paid.voucher->type, voucherType);
        EXPECT_EQ(paid.voucher->payments.size(), 2);
        EXPECT_EQ(paid.voucher->client, paid.bill.client);
        EXPECT_EQ(unpaidOf(paid.bill), 0);
        EXPECT_TRUE(paid.bill.submittedAt.isValid());
        EXPECT_EQ(shop.documents.load({paid.bill.id, paid.voucher->id}).result(), QList({paid.bill, *paid.voucher}));
        EXPECT_FALSE(again.voucher);
        EXPECT_EQ(again.bill, paid.bill);
    }
    // Two bills and two vouchers. The clients are two as well, because a new client is not matched
    // with an older one by name, but the second press does not add another.
    EXPECT_EQ(shop.count("Documents"), 4);
    EXPECT_EQ(shop.count("Clients"), 2);

    // The last step fails: no money without its bill, and no number is lost.
    const QMap<QString, int> before = rowCounts(shop);
    // Makes the shares fail, by which time other rows of the same payment may already be written.
    // Equal counts show that all of it was taken back.
    shop.execute("CREATE TRIGGER full BEFORE INSERT ON PaymentsDetails BEGIN SELECT RAISE(ABORT, 'full'); END");
    expectFailure("full", [&] { shop.documents.pay(shop.newBill(), {shop.payment(24.5)}, shop.seller).result(); });
    EXPECT_EQ(rowCounts(shop), before);
    shop.execute("DROP TRIGGER full");
    // The first sale had number 1, so the failed one has not used up number 2.
    EXPECT_EQ(shop.documents.pay(shop.newBill(), {shop.payment(24.5)}, shop.seller).result().bill.number, 2);
}

TEST(Documents, ListsAndReportsSayWhatTheDocumentsSay)
{
    LedgerShop shop;
    Document bill = shop.newBill();
    bill.discount = Discount{AmountType::Percentage, 10};
    // Ten percent off 24.5 leaves 22.05, and the payment covers that exactly, so bill and voucher
    // show the same total below.
    const PaidBill paid = shop.documents.pay(bill, {shop.payment(22.05)}, shop.seller).result();
    shop.documents.save(shop.newBill(DocumentType::Purchase)).waitForFinished(); // a draft
    // The report reads whole documents and the page reads summaries, both by one filter. They have
    // to find the same documents, one for the first list of types and two for the second.
    for (const QList<DocumentType> &types : {QList{DocumentType::Sale}, {DocumentType::Sale, DocumentType::PaymentIn}}) {
        const DocumentFilter filter = confirmedDocuments(types);
        const QList<Document> report = shop.run([&](DatabaseService &db) { return readDocuments(db, readDocumentIds(db, filter)); });
        const QList<DocumentSummary> page = shop.run([&](DatabaseService &db) { return readDocumentPage(db, filter, 10); });
        ASSERT_EQ(report.size(), types.size());
        ASSERT_EQ(page.size(), types.size());
        for (const DocumentSummary &summary : page) {
            EXPECT_EQ(summary.total, 22.05);
            EXPECT_TRUE(report.contains(summary.id == paid.bill.id ? paid.bill : *paid.voucher));
        }
    }
}

TEST(KitchenNotes, AreKnownByTheirTextAndStayInTheirOrders)
{
    LedgerShop shop;
    const KitchenNotesRepository notes(shop.worker);
    const KitchenNote note = notes.save({{}, "no sugar"}).result();
    // The text decides, so a second save without an id answers with the first note and its id.
    EXPECT_EQ(notes.save({{}, "no sugar"}).result(), note);
    Document bill = shop.newBill();
    bill.lines[0].kitchenNotes = {{{}, "no sugar"}, {{}, "hot"}};
    bill = shop.documents.save(bill).result();
    EXPECT_EQ(bill.lines[0].kitchenNotes[0], note);

    const auto textsOf = [](const QList<KitchenNote> &notes) {
        QStringList texts;
        for (const KitchenNote &note : notes)
            texts.append(note.value);
        return texts;
    };
    // The note leaves the list that is offered, but the order that uses it still has to show its
    // text.
    notes.removeByIds({note.id}).waitForFinished();
    EXPECT_EQ(textsOf(notes.all().result()), QStringList{"hot"}) << "it is still offered";
    bill = shop.documents.load({bill.id}).result()[0];
    EXPECT_EQ(textsOf(bill.lines[0].kitchenNotes), (QStringList{"no sugar", "hot"}));
    Document draft = shop.newBill(); // typed before it was deleted
    draft.lines[0].kitchenNotes = {{{}, "no sugar"}};
    // A deleted note can still be used by its text, and that alone does not put it back into the
    // list.
    EXPECT_EQ(textsOf(shop.documents.save(draft).result().lines[0].kitchenNotes), QStringList{"no sugar"});
    EXPECT_EQ(textsOf(notes.all().result()), QStringList{"hot"});
    // Saving the note itself does bring it back, under its old id.
    EXPECT_EQ(notes.save({{}, "no sugar"}).result(), note);
    EXPECT_EQ(notes.all().result().size(), 2);
}

TEST(Paying, LaterAddsToWhatWasPaid)
{
    LedgerShop shop;
    // Of 24.5 only 20 is paid, so 4.5 stays open on a confirmed bill.
    const Document debt = shop.documents.pay(shop.newBill(), {shop.payment(20)}, shop.seller).result().bill;
    EXPECT_EQ(unpaidOf(debt), 4.5);
    const PaidBill rest = shop.documents.pay(debt, {shop.payment(4.5)}, shop.seller, debt).result();
    EXPECT_EQ(unpaidOf(rest.bill), 0);
    EXPECT_EQ(rest.bill.paymentDetails.size(), 2);

    // A voucher without one of its payments takes the share from the bill.
    Document voucher = *rest.voucher;
    // The voucher stays but loses its payment of 4.5. The share on the bill has to go with it, or
    // the bill would still count as paid.
    voucher.payments.clear();
    shop.documents.save(voucher, *rest.voucher).waitForFinished();
    EXPECT_EQ(unpaidOf(shop.documents.load({debt.id}).result().first()), 4.5);
}

TEST(Paying, GoesAndComesBackWithItsBill)
{
    LedgerShop shop;
    const auto sell = [&](const Maybe<Client> &client) {
        Document bill = shop.newBill();
        bill.client = client;
        return shop.documents.pay(bill, {shop.payment(20), shop.payment(4.5)}, shop.seller).result();
    };
    // Answers with the ids that would be left without their counterpart if this document alone
    // were deleted.
    const auto leftovers = [&](const Document &document) {
        return shop.run([id = document.id](DatabaseService &db) { return readLeftovers(db, {id}); });
    };
    const auto summary = [&](const Document &document) {
        return shop.run([id = document.id](DatabaseService &db) {
            DocumentFilter filter;
            filter.ids = {id};
            // Lets the filter find deleted documents too, since the summaries below are also read
            // after a deletion.
            filter.deletedStatus = DeletedStatus::NotSpecified;
            return readDocumentPage(db, filter, 1).first();
        });
    };
    const auto inDrawer = [&] { return shop.run([&](DatabaseService &db) { return readFundBalances(db).value(shop.drawer.id); }); };
    const PaidBill cash = sell({});
    EXPECT_EQ(leftovers(cash.bill), QStringList{cash.voucher->id});
    EXPECT_EQ(leftovers(*cash.voucher), QStringList{cash.bill.id}) << "nobody owes it";
    // Both go in one call, which is what ties them together: restoring either one brings back the
    // other, and 24.5 is in the drawer again.
    shop.documents.remove({cash.bill.id, cash.voucher->id}).waitForFinished();
    EXPECT_EQ(inDrawer(), 0);
    for (const Document &one : {cash.bill, *cash.voucher}) {
        EXPECT_EQ(shop.documents.restore(one.id).result().size(), 2);
        EXPECT_EQ(inDrawer(), 24.5);
        // Deletes both again, so that the second round also starts with nothing left.
        shop.documents.remove({cash.bill.id, cash.voucher->id}).waitForFinished();
    }
    shop.documents.restore(cash.bill.id).waitForFinished();

    // A payment that was wrong goes alone. What happens to its bill later doesn't bring it back.
    shop.documents.remove({cash.voucher->id}).waitForFinished();
    EXPECT_EQ(summary(cash.bill).paid, 0);
    EXPECT_EQ(unpaidOf(shop.documents.load({cash.bill.id}).result().first()), 24.5);
    // Puts some milliseconds between the deletion of the voucher and that of the bill. The two
    // have to be told apart as separate deletions, so restoring the bill leaves the voucher
    // deleted.
    QTest::qWait(2);
    shop.documents.remove({cash.bill.id}).waitForFinished();
    EXPECT_EQ(shop.documents.restore(cash.bill.id).result(), QStringList{cash.bill.id});
    EXPECT_EQ(inDrawer(), 0);
    shop.documents.restore(cash.voucher->id).waitForFinished();
    EXPECT_FALSE(summary(*cash.voucher).isStray);
    shop.documents.remove({cash.bill.id}).waitForFinished();
    EXPECT_TRUE(summary(*cash.voucher).isStray) << "nothing says that this money has no bill";

    // What went on its own later stays where it is, too.
    QTest::qWait(2);
    // The other way round: the bill went first and the voucher later, and again the bill comes
    // back alone.
    shop.documents.remove({cash.voucher->id}).waitForFinished();
    EXPECT_EQ(shop.documents.restore(cash.bill.id).result(), QStringList{cash.bill.id});
    shop.documents.erase(cash.bill.id).waitForFinished();
    EXPECT_TRUE(summary(*cash.voucher).deletedAt.isValid());

    // Of a client's bill the balance takes what is left.
    const PaidBill owed = sell(Client{{}, "Ali"});
    EXPECT_EQ(leftovers(owed.bill), QStringList{owed.voucher->id});
    // Deleting this voucher leaves a debt in the client's balance, so the bill is not left over as
    // it was without a client.
    EXPECT_EQ(leftovers(*owed.voucher), QStringList());

    // One payment for two bills stays until both go.
    const PaidBill other = shop.documents.pay(shop.newBill(), {}, shop.seller).result();
    // Gives one payment a share in a second bill. While that bill stands, the voucher still has a
    // purpose after the first is deleted.
    shop.execute("INSERT INTO PaymentsDetails (id, value, paymentId, referenceId) VALUES ('x', 1, '" +
                 owed.voucher->payments[0].id.toLatin1() + "', '" + other.bill.id.toLatin1() + "')");
    EXPECT_EQ(leftovers(owed.bill), QStringList());
    shop.documents.remove({other.bill.id}).waitForFinished();
    EXPECT_EQ(leftovers(owed.bill), QStringList{owed.voucher->id});
}

TEST(Documents, StandOnWhatWasDeletedMeanwhile)
{
    LedgerShop shop;
    // The count takes a table name with a condition behind it. Exactly one row must have the id,
    // so a second one would fail as well.
    const auto living = [&](const char *table, const QString &id) {
        return shop.count(table + QByteArray(" WHERE deletedAt IS NULL AND id = '") + id.toLatin1() + '\'') == 1;
    };
    const auto save = [&](const Document &document) {
        return shop.run([=](DatabaseService &db) {
            QStringList broughtBack;
            // The names of the records that had to be brought back are collected in the last
            // argument.
            saveDocument(db, document, {}, &broughtBack);
            return broughtBack;
        });
    };
    const Client ali = shop.run([](DatabaseService &db) { return insertRecord(db, Client{{}, "Ali"}); });
    Document debt = shop.newBill();
    debt.client = ali;
    debt.submittedAt = QDateTime::currentDateTime();
    Document transfer = newDocument(DocumentType::MoneyTransfer, shop.seller);
    transfer.payments = {shop.payment(5)};
    transfer.toFundAccount = shop.safe;
    const char
        *hiding = "UPDATE Clients SET deletedAt = '2026-01-01T00:00:00.000'; UPDATE FundAccounts SET deletedAt = '2026-01-01T00:00:00.000'",
        *erasing = "DELETE FROM Clients; DELETE FROM FundAccounts; DELETE FROM PaymentMethods";
    for (const char *deletion : {hiding, erasing}) {
        SCOPED_TRACE(deletion);
        shop.execute(deletion);
        // A new key makes this a new document in each round. With the old one, the second round
        // would save the bill that is already there.
        debt.key = generateObjectId();
        EXPECT_EQ(save(debt), QStringList("Ali"));
        EXPECT_TRUE(living("Clients", ali.id)) << "a debt that is in no list";
        transfer.key = generateObjectId();
        // Hiding leaves the payment methods alone, so "Cash" is brought back only after the rows
        // were erased. The document carries enough of each record to write it again under the same
        // id.
        EXPECT_EQ(save(transfer).contains("Cash"), deletion == erasing);
        EXPECT_TRUE(living("FundAccounts", shop.drawer.id) && living("FundAccounts", shop.safe.id)) << "money that is in no account";
        EXPECT_TRUE(living("PaymentMethods", shop.cash.id));
        // Now everything the transfer needs exists, so the same save has nothing to bring back.
        EXPECT_EQ(save(transfer), QStringList());
    }

    Document draft = shop.newBill();
    draft.client = ali;
    draft = shop.documents.save(draft).result();
    // Hidden after the draft was saved, so it is the confirmation that has to bring the client
    // back.
    shop.execute(hiding);
    shop.documents.confirm(draft.id, shop.seller).waitForFinished();
    EXPECT_TRUE(living("Clients", ali.id));

    shop.documents.remove({transfer.key, debt.key}).waitForFinished();
    // Hides the accounts and the client once more while both documents are deleted. Restoring a
    // document has to bring back what it stands on, too.
    shop.execute(hiding);
    for (const Document &document : {transfer, debt})
        shop.documents.restore(document.key).waitForFinished();
    EXPECT_TRUE(living("Clients", ali.id) && living("FundAccounts", shop.safe.id));

    // Nobody knows any more what an older program has erased.
    shop.documents.remove({transfer.key}).waitForFinished();
    shop.execute("DELETE FROM FundAccounts WHERE title = 'Safe'");
    // Here the row itself is gone and the stored transfer has just the id of the account, so
    // unlike save() with a full document, restore() can't rebuild it and refuses.
    expectFailure("fund account is gone", [&] { shop.documents.restore(transfer.key).result(); });
    const Document copy = copyOf(shop.documents.load({transfer.key}).result().first(), QDateTime::currentDateTime());
    // A copy does not take over the lost account, so another one has to be chosen for it.
    EXPECT_TRUE(copy.toFundAccount.id.isEmpty());

    // A method was made anew under its name.
    shop.execute("UPDATE PaymentMethods SET id = 'new'");
    transfer.key = generateObjectId();
    // "Safe" was erased above and is written again. "Cash" is missing from the list because the
    // method is found by its name, and the payment then takes the new id.
    EXPECT_EQ(save(transfer), QStringList("Safe"));
    EXPECT_EQ(shop.documents.load({transfer.key}).result().first().payments[0].method.id, "new");
}

TEST(Copies, AreNewInEverything)
{
    LedgerShop shop;
    const Document paid = shop.documents.pay(shop.newBill(), {shop.payment(24.5)}, shop.seller).result().bill;
    const Document copy = shop.documents.save(copyOf(paid, QDateTime::currentDateTime())).result();
    EXPECT_EQ(copy.number, 2);
    // The copy is a draft with nothing paid on it, although its original is confirmed and paid in
    // full.
    EXPECT_FALSE(copy.submittedAt.isValid());
    EXPECT_EQ(unpaidOf(copy), 24.5);
    // Loading both shows that saving the copy took no line, price or share away from the original.
    EXPECT_EQ(shop.documents.load({paid.id, copy.id}).result(), QList({paid, copy}));
}

TEST(Documents, EachBillIsThereWholeOrNotAtAllWheneverTheProgramDies)
{
    const QTemporaryDir folder;
    const QString path = folder.filePath("pos.db");
    Document bill;
    Payment payment;
    {
        // The shop is closed before the first fork, because neither an SQLite connection nor a
        // running thread can be carried over into a child process.
        LedgerShop shop(path);
        bill = shop.newBill();
        payment = shop.payment(24.5);
    }
    int sold = 0;
    for (int round = 0; round < 40; ++round) {
        SCOPED_TRACE(round);
        int begun[2];
        ASSERT_EQ(pipe(begun), 0);
        const pid_t child = fork();
        if (child == 0)
            try {
                for (int id = 0; id < round * 1000; ++id)
                    generateObjectId(); // each child would go on from the same one
                bill.key = generateObjectId();
                // Sells without end until it is killed. Each sale needs a new key, as the same key
                // would mean the same bill.
                for (DatabaseService db(path);; bill.key = generateObjectId()) {
                    db.inTransaction([&] { payBill(db, bill, {payment}, bill.by); });
                    // Sends one byte, the end of the empty string, after the transaction is
                    // committed. It tells the parent that at least one sale of this round is
                    // stored.
                    if (write(begun[1], "", 1) != 1)
                        _exit(1);
                }
            } catch (const std::exception &error) {
                std::fprintf(stderr, "%s\n", error.what());
                // Leaves at once, without the cleanup and the test report that belong to the
                // parent, above all without removing the shared folder.
                _exit(1);
            }
        // With its own writing end closed, the parent reads an end of file if the child dies
        // before its first sale, and does not wait forever.
        close(begun[1]);
        char byte;
        EXPECT_EQ(read(begun[0], &byte, 1), 1);
        // Waits a little longer in each round, from 0 to 39 * 97 = 3783 microseconds, so that the
        // kill meets the child at different points of its work.
        usleep(round * 97 % 9000);
        // SIGKILL can't be caught, so the child has no chance to roll back or close the database.
        // waitpid() then makes sure that it is gone before the file is read.
        kill(child, SIGKILL);
        close(begun[0]);
        waitpid(child, nullptr, 0);

        const auto db = DatabaseService::openReadOnly(path);
        // Column 3 counts lines that have their own price row, and column 4 counts shares whose
        // payment and voucher exist. The joins drop a row whose counterpart is missing, so a bill
        // stored in part lowers one of these counts.
        Statement row = db->selectWithArguments(R"(
            SELECT count(*), max(number), max(orderNumber),
                   (SELECT count(*) FROM DocumentItems JOIN ItemPrices ON ItemPrices.id = effectivePrice AND ItemPrices.itemId = DocumentItems.id),
                   (SELECT count(*) FROM PaymentsDetails JOIN Payments ON Payments.id = paymentId JOIN Documents ON Documents.id = voucherId),
                   (SELECT max(number) FROM Documents WHERE type = 'PaymentIn')
            FROM Documents WHERE type = 'Sale')");
        row.next();
        // Sales from earlier rounds must still be there after another kill.
        EXPECT_GE(row.integer(0), sold);
        sold = int(row.integer(0));
        // Each sale has one voucher with one share, so the highest numbers and the shares equal
        // the count of sales. A number above the count would mean that one was used up by a sale
        // that is not stored.
        for (const int column : {1, 2, 4, 5})
            EXPECT_EQ(row.integer(column), sold) << column;
        // The bill has two lines, so 50 sales need 100 lines with their prices.
        EXPECT_EQ(row.integer(3), 2 * sold);
        if (testing::Test::HasFailure())
            break;
    }
    // Each of the 40 rounds reported at least one stored sale before its kill.
    EXPECT_GE(sold, 40);
}
