/*
 * Checks that records which belong together are deleted together, and what the user is asked and
 * told about it. A child process creates and deletes without end and is killed at varying moments,
 * and the parent then counts in the database whether a half was left behind. That works because
 * each thing is created in one step with a fixed number of parts. The other tests delete a client
 * and a supplier in a running shop and look at the questions, the open bills and the balances that
 * follow.
 */
#include "base/translator.h"
#include "documents/lists/documentactions.h"
#include "ledger/balances.h"
#include "lists/recordfilter.h"
#include "records/documentfigures.h"
#include "testing/childprocess.h"
#include "testing/openshop.h"
#include "upkeep/posprofiles.h"

/// What goes together from one page or another, each made in one step.
struct ShopThatDeletes : OpenShop
{
    using OpenShop::OpenShop;

    Document voucher(DocumentType type)
    {
        Document voucher = newDocument(type, Author(*session.user()));
        voucher.submittedAt = QDateTime::currentDateTime();
        voucher.payments = {{{}, 10, cash, drawer}};
        return voucher;
    }
    Document saleTo(const Maybe<Client> &client)
    {
        Document sale = newSale(tea);
        sale.client = client;
        return sale;
    }
    Expense addExpense()
    {
        // The voucher is made in the capture, before the work is handed to run(). Payment and
        // expense are then stored in the same piece of work, so there is no moment with only one
        // of them.
        return run([=, paid = voucher(DocumentType::PaymentOut)](DatabaseService &db) {
            return insertRecord(db, Expense{{}, "Rent", saveDocument(db, paid).id, {}, {}, {}, QDateTime::currentDateTime(), User()});
        });
    }
    /// Who owes one sale and has paid another.
    Client addClient()
    {
        // The first sale stores the new client and stays unpaid, and the second is a copy for the
        // same client, paid with 10. So each client comes with two sales and one payment, the
        // numbers that are checked after each kill.
        return run([=, bill = saleTo(Client{{}, "Ali"}), by = Author(*session.user())](DatabaseService &db) {
            const Document debt = payBill(db, bill, {}, by).bill;
            payBill(db, copyOf(debt, debt.date), {{{}, 10, cash, drawer}}, by);
            return *debt.client;
        });
    }
    PaidBill sellForCash()
    {
        // One sale and one payment, both without a client, so their counts have to stay equal.
        return run([=, bill = saleTo({}), by = Author(*session.user())](DatabaseService &db) {
            return payBill(db, bill, {{{}, 10, cash, drawer}}, by);
        });
    }
    QStringList addUnits()
    {
        return run([](DatabaseService &db) {
            // Made and deleted as a pair, so boxes and bags have to be equally many at each
            // moment.
            return QStringList{insertRecord(db, Unit{{}, "box"}).id, insertRecord(db, Unit{{}, "bag"}).id};
        });
    }
    RecordList &list(const char *name) { return *session.lists().list(name); }

    const Item tea = add("Tea", 10, [](Item &item) { item.isService = true; });
    const PaymentMethod cash = run([](DatabaseService &db) { return readRecords<PaymentMethod>(db, "WHERE title = 'Cash'").first(); });
    const FundAccount drawer = run([](DatabaseService &db) { return readRecords<FundAccount>(db).first(); });
    DocumentActions actions;
};

// Disabled, so an ordinary run passes it over. The test below starts it by its name in a process
// of its own, and it ends only by being killed or by a failure.
TEST(Child, DISABLED_DeletesWithoutEnd)
{
    ShopThatDeletes shop(childFolder());
    const auto goes = [&](const QByteArray &from) { return comes([&] { return shop.rows(from) == 0; }); };
    for (int round = 0;; ++round) {
        const Expense rent = shop.addExpense();
        const Client ali = shop.addClient();
        const PaidBill sale = shop.sellForCash();
        const QStringList units = shop.addUnits();
        // Told when the round has made its records and before it deletes the first of them.
        tell(QString::number(round));
        shop.list("expenses").remove({rent.id});
        ASSERT_TRUE(goes("Expenses WHERE id = '" + rent.id.toLatin1() + '\''));
        shop.list("clients").remove({ali.id});
        // Clients are only marked as deleted and keep their row, while expenses and units lose
        // theirs.
        ASSERT_TRUE(goes("Clients WHERE deletedAt IS NULL AND id = '" + ali.id.toLatin1() + '\''));
        shop.list("units").remove(units);
        ASSERT_TRUE(goes("Units WHERE id = '" + units[1].toLatin1() + '\''));
        const QByteArray bill = "Documents WHERE id = '" + sale.bill.id.toLatin1() + '\'';
        shop.actions.remove(sale.bill.id);
        ASSERT_TRUE(goes(bill + " AND deletedAt IS NULL"));
        // The second stage: the bill was only marked until now, and this takes its row out of the
        // database.
        shop.actions.erase(sale.bill.id);
        ASSERT_TRUE(goes(bill));
    }
}

TEST(Deletions, TakeAllThatGoesTogetherOrNothingWheneverTheProgramDies)
{
    // All rounds share one folder, so the child also has to start from whatever the last kill left
    // behind.
    const QTemporaryDir folder;
    QString database; // there is none until the first round has made it
    for (int round = 0; round < 40; ++round) {
        SCOPED_TRACE(round);
        // Every fourth round takes any moment, and the others want one in which the write-ahead
        // log is being written. Round 0 has to be a free one, because the path of the database
        // isn't known yet.
        const auto isMoment = [&] { return round % 4 == 0 || isBeingWritten(database + "-wal"); };
        // The delays run 0, 7, 14 up to 56 and then go on with 3, so the 40 rounds have 40
        // different ones.
        ChildProcess("Child.DISABLED_DeletesWithoutEnd", folder.path()).killAfter(round * 7 % 60, isMoment);
        const ProgramFolders folders = ensureDataFolder(folder.path());
        database = posDatabasePath(folders.data, PosProfiles(folders.data).currentPos());
        const auto db = DatabaseService::openReadOnly(database);
        const auto count = [&](const QByteArray &from) {
            Statement row = db->selectWithArguments("SELECT count(*) FROM " + from);
            row.next();
            return row.integer(0);
        };
        const QByteArray living = "Documents WHERE deletedAt IS NULL AND type = ";
        // Holds if deleting an expense marks its payment in the same transaction as it removes the
        // expense.
        EXPECT_EQ(count(living + "'PaymentOut'"), count("Expenses"));
        EXPECT_EQ(count(living + "'Sale' AND client IS NOT NULL"), 2 * count("Clients WHERE deletedAt IS NULL"));
        EXPECT_EQ(count(living + "'PaymentIn' AND client IS NOT NULL"), count("Clients WHERE deletedAt IS NULL"));
        EXPECT_EQ(count("Units WHERE name = 'box'"), count("Units WHERE name = 'bag'"));
        // Counted twice: among the living, which shows a deletion that was cut in half, and among
        // all rows, which shows the same for an erasure.
        for (const char *from :
             {"Documents WHERE deletedAt IS NULL AND client IS NULL AND type = ", "Documents WHERE client IS NULL AND type = "})
            EXPECT_EQ(count(from + QByteArray("'Sale'")), count(from + QByteArray("'PaymentIn'")));
        // The next round would go on with the same damaged database and only repeat the failure.
        if (testing::Test::HasFailure())
            break;
    }
}

TEST(Deletions, OfAClientTellWhatIsOpenAtTheTillAndTakeNoDebtAway)
{
    ShopThatDeletes shop;
    const Client ali = shop.addClient();
    // With the two sales and the payment from addClient(), this draft is the fourth document
    // stored in Ali's name.
    const Document draft = shop.run([bill = shop.saleTo(ali)](DatabaseService &db) { return saveDocument(db, bill); });
    OpenDocuments &till = *shop.documents->till();
    till.open(draft);
    till.open(shop.saleTo(ali)); // nobody has stored it yet
    shop.list("clients").remove({ali.id});
    ASSERT_TRUE(comes([&] { return shop.rows("Clients WHERE deletedAt IS NULL") == 0; }));
    ASSERT_EQ(shop.questions.size(), 1);
    EXPECT_TRUE(shop.questions[0].value("detail").toString().contains(documentTitle(draft))) << "a bill goes under the cashier's hands";
    EXPECT_TRUE(shop.questions[0].value("detail").toString().contains(Translator::isolated("4"))) << "nobody knows how many go";
    // Whoever just presses Enter must get the harmless answer.
    EXPECT_EQ(shop.questions[0].value("entered"), shop.questions[0].value("harmless")) << "they go with the client by one key";
    EXPECT_TRUE(comes([&] { return !till.find(draft.id); }));
    EXPECT_EQ(shop.rows("Documents WHERE deletedAt IS NULL"), 0);

    RecordFilter clients;
    clients.setList(&shop.list("clients"));
    // The bill that was never stored is still open with the deleted client on it. Paying nothing
    // for it makes him owe money again, so he has to come back into the list, and a message has to
    // name him.
    launch(shop.documents->pay(shop.bill()->document(), {}));
    ASSERT_TRUE(comes([&] { return clients.count() == 1; })) << "he owes money, and is in no list";
    ASSERT_TRUE(comes([&] { return shop.messages.rowCount() == 1; }));
    EXPECT_TRUE(shop.messages.data(shop.messages.index(0), shop.messages.roleNames().key("message")).toString().contains("Ali"));
    // Only the 10 of this last bill. The older debt went with the deleted documents and doesn't
    // return with him.
    EXPECT_EQ(shop.run([&](DatabaseService &db) { return readClientBalances(db, {ali.id}).value(ali.id); }), -10);
}

TEST(Deletions, OfASupplierAskWhatHisGoodsHaveCostWithoutHim)
{
    ShopThatDeletes shop;
    // Ordinary goods, unlike the tea, which is a service. The question here is about what goods
    // have cost.
    const Item sugar = shop.add("Sugar", 10);
    Document purchase = shop.newSale(sugar, DocumentType::Purchase);
    purchase.client = Client{{}, "Typed twice"};
    purchase.submittedAt = QDateTime::currentDateTime();
    const Document bought = shop.run([=](DatabaseService &db) { return saveDocument(db, purchase); });
    // The purchase was saved with a client who had no id yet, so his id is taken from the stored
    // document.
    shop.list("clients").remove({bought.client->id});
    EXPECT_TRUE(comes([&] { return shop.dialogs == 1; })) << "a price that was wrong stays as the cost";
}
