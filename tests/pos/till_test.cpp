#include "app/allfeatures.h"
#include "cash/fundaccountsrepository.h"
#include "data/recordsql.h"
#include "documents/documentslist.h"
#include "pos/till.h"
#include "records/documentfigures.h"
#include "session/recordlists.h"
#include "testing/childprocess.h"
#include "testing/printing.h"
#include "testing/sampleshop.h"
#include "testing/waiting.h"
#include "ui/forms.h"
#include "ui/messages.h"
#include <QJSEngine>
#include <QTemporaryDir>

/// The till of a shop that sells tea for 10, without its page. Dialogs get their answers from a list; one for which there is none is
/// closed.
class ShopWithTill
{
public:
    explicit ShopWithTill(const QString &folder) : m_folders(ensureDataFolder(folder))
    {
        setUpFeatures();
        const bool isNew = PosProfiles(m_folders.data).currentPos().isEmpty();
        if (isNew)
            makeShop(m_folders, "Oasis");
        session = std::make_unique<Session>(m_folders);
        session->openShop();
        EXPECT_TRUE(comes([&] { return session->state() == Session::SignedOut; })) << session->error().toStdString();
        session->signIn("admin", "secret");
        EXPECT_TRUE(comes([&] { return session->state() == Session::SignedIn; }));
        tea = read([isNew](DatabaseService &db) { return isNew ? insertRecord(db, service("Tea", 10)) : readRecords<Item>(db, "WHERE name = 'Tea'").first(); });
        documents = static_cast<DocumentsList *>(session->lists().list("documents"));
        till = std::make_unique<Till>();
        EXPECT_TRUE(comes([&] { return !till->methods().toList().isEmpty(); }));

        QObject::connect(&forms, &Forms::requested, &forms, [this](int id, const QUrl &file) {
            const QString name = file.fileName().section(u'.', 0, 0);
            asked.append(name);
            const QVariant answer = answers.take(name);
            QMetaObject::invokeMethod(&forms, [=, this] { forms.answer(id, answer.isValid() ? m_engine.toScriptValue(answer) : QJSValue()); }, Qt::QueuedConnection);
        });
        QObject::connect(&messages, &Messages::questionAsked, &messages, [this](int id) {
            asked.append("question");
            QMetaObject::invokeMethod(&messages, [=, this] { messages.answer(id, saysYes ? 0 : 1); }, Qt::QueuedConnection);
        });
    }

    template <class Work> auto read(Work work) { return session->worker().runOnDatabaseWorker(work).result(); }
    int count(const QByteArray &from)
    {
        return read([from](DatabaseService &db) {
            Statement row = db.selectWithArguments("SELECT count(*) FROM " + from);
            row.next();
            return int(row.integer(0));
        });
    }
    PaymentMethod method(const char *title)
    {
        return read([title](DatabaseService &db) { return readRecords<PaymentMethod>(db, "WHERE title = ?", QString(title)).first(); });
    }
    OpenDocument *bill() { return documents->till()->current(); }
    void scan() { documents->till()->addItem(toJson(tea).toVariant().toMap()); }
    /// Until the bill takes changes again, or another one has come.
    bool waitForTill(const QString &key)
    {
        return comes([&] { return !documents->till()->find(key) || (bill()->key() == key && bill()->editable() && !asked.isEmpty()); });
    }

    Messages messages{nullptr};
    Forms forms{nullptr};
    std::unique_ptr<Session> session;
    DocumentsList *documents = nullptr;
    std::unique_ptr<Till> till;
    Item tea;
    QVariantMap answers; ///< by dialog
    bool saysYes = true;
    QStringList asked;

private:
    static Item service(const QString &name, double value)
    {
        ItemPrice price;
        price.value = value;
        Item item;
        item.name = name;
        item.isService = true; // of which there is always enough
        item.salePriceList = {price};
        item.defaultSalePrice = price;
        return item;
    }

    const ProgramFolders m_folders;
    QJSEngine m_engine;
};

struct TillTest : testing::Test
{
    const QTemporaryDir folder;
    ShopWithTill shop{folder.path()};
};

TEST_F(TillTest, BooksOnceAndHasTheNextBillAtOnceHoweverOftenButtonsArePressed)
{
    const QString cash = shop.method("Cash").id, key = shop.bill()->key();
    shop.scan();
    shop.scan();
    for (int i = 0; i < 3; ++i) // the scanned items are not even there yet
        shop.till->pay(cash);
    shop.till->submitUnpaid();
    shop.till->confirm();
    ASSERT_TRUE(comes([&] { return shop.bill()->busy(); }));
    shop.scan(); // for the next customer
    ASSERT_TRUE(comes([&] { return shop.bill()->key() != key && shop.bill()->lineCount() == 1; }));
    EXPECT_EQ(shop.documents->till()->count(), 1);
    EXPECT_EQ(shop.bill()->total(), 10);
    EXPECT_EQ(shop.count("Documents"), 2);
    EXPECT_EQ(shop.count("Payments WHERE value = 20"), 1);
    EXPECT_EQ(shop.count("PaymentsDetails WHERE value = 20"), 1);
    EXPECT_EQ(shop.count("Documents WHERE type = 'Sale' AND submittedAt IS NOT NULL"), 1);
    EXPECT_TRUE(shop.asked.isEmpty()) << shop.asked.join(u' ').toStdString();
}

TEST_F(TillTest, AsksForWhatIsMissingAndBooksNothingWithoutIt)
{
    const QVariant client = toJson(shop.read([](DatabaseService &db) { return insertRecord(db, Client{{}, "Ali"}); })).toVariant();
    const QVariant safe = toJson(shop.read([](DatabaseService &db) { return readRecords<FundAccount>(db, "WHERE title = 'Main Safe'").first(); })).toVariant();
    const auto payment = [&](const char *method, double value) {
        return QVariantMap{{"value", value}, {"method", toJson(shop.method(method)).toVariant()}, {"fundAccount", safe}};
    };
    struct Case
    {
        const char *name;
        DocumentType bill;
        const char *method; ///< none: several
        QVariantMap answers;
        bool saysYes;
        QStringList asked;
        double paid; ///< -1: nothing is booked
    };
    using enum DocumentType;
    for (const Case &test : {
             Case{"an account that is not the method's", Sale, "Gift Card", {{"FundAccountChoice", safe}}, true, {"FundAccountChoice", "question"}, 10},
             Case{"not sure about it", Sale, "Gift Card", {{"FundAccountChoice", safe}}, false, {"FundAccountChoice", "question"}, -1},
             Case{"no account", Sale, "Gift Card", {}, true, {"FundAccountChoice"}, -1},
             Case{"a client", Sale, "Check", {{"BillClientDialog", client}}, true, {"BillClientDialog"}, 10},
             Case{"no client", Sale, "Check", {}, true, {"BillClientDialog"}, -1},
             Case{"all by two methods", Sale, nullptr, {{"SplitBill", QVariantList{payment("Cash", 2.5), payment("Credit Card", 7.5)}}}, true, {"SplitBill"}, 10},
             Case{"a method that needs a client among them", Sale, nullptr, {{"SplitBill", QVariantList{payment("Check", 10)}}}, true, {"SplitBill", "BillClientDialog"}, -1},
             Case{"a part, and nobody who owes the rest", Sale, nullptr, {{"SplitBill", QVariantList{payment("Cash", 4)}}}, true, {"SplitBill", "BillClientDialog"}, -1},
             Case{"a part", Sale, nullptr, {{"SplitBill", QVariantList{payment("Cash", 4)}}, {"BillClientDialog", client}}, true, {"SplitBill", "BillClientDialog"}, 4},
             Case{"nothing of it", Sale, nullptr, {{"SplitBill", QVariantList()}, {"BillClientDialog", client}}, true, {"SplitBill", "BillClientDialog"}, 0},
             Case{"more back than there is", SaleReturn, "Credit Card", {}, false, {"question"}, -1},
             Case{"it all the same", SaleReturn, "Credit Card", {}, true, {"question"}, 10},
         }) {
        SCOPED_TRACE(test.name);
        shop.read([](DatabaseService &db) { db.executeBatch("DELETE FROM Documents; DELETE FROM Payments; DELETE FROM PaymentsDetails"); });
        shop.asked.clear();
        shop.answers = test.answers;
        shop.saysYes = test.saysYes;
        OpenDocument *bill = shop.documents->till()->openNew(test.bill);
        const QString key = bill->key();
        shop.scan();
        ASSERT_TRUE(comes([&] { return bill->total() == 10; }));
        shop.till->pay(test.method ? shop.method(test.method).id : QString());
        ASSERT_TRUE(shop.waitForTill(key));
        EXPECT_EQ(shop.asked, test.asked);
        EXPECT_EQ(shop.documents->till()->find(key) != nullptr, test.paid < 0);
        EXPECT_EQ(shop.count("Documents"), test.paid < 0 ? 0 : test.paid == 0 ? 1 : 2);
        EXPECT_EQ(shop.read([](DatabaseService &db) { return sumOfAmounts(readRecords<PaymentDetail>(db), &PaymentDetail::value); }), std::max(0.0, test.paid));
        shop.documents->till()->close(key);
    }
}

TEST_F(TillTest, ABillThatCouldNotBeStoredStaysAndIsPaidLater)
{
    const QString cash = shop.method("Cash").id, key = shop.bill()->key();
    shop.read([](DatabaseService &db) { db.executeBatch("CREATE TRIGGER full BEFORE INSERT ON PaymentsDetails BEGIN SELECT RAISE(ABORT, 'full'); END"); });
    shop.scan();
    shop.till->pay(cash);
    ASSERT_TRUE(comes([&] { return shop.messages.rowCount() == 1; }));
    EXPECT_EQ(shop.count("Documents"), 0);
    ASSERT_EQ(shop.bill()->key(), key);
    EXPECT_TRUE(shop.bill()->editable());
    shop.read([](DatabaseService &db) { db.executeBatch("DROP TRIGGER full"); });
    shop.till->pay(cash);
    ASSERT_TRUE(comes([&] { return shop.bill()->key() != key; }));
    EXPECT_EQ(shop.count("Documents"), 2);
}

TEST_F(TillTest, WhatIsBeingBookedIsBookedWhenTheUserLeaves)
{
    shop.scan();
    shop.till->pay(shop.method("Cash").id);
    ASSERT_TRUE(comes([&] { return shop.bill()->busy(); }));
    shop.till.reset();
    shop.session->signOut();
    ASSERT_TRUE(comes([&] { return shop.session->state() == Session::SignedOut; }));
    EXPECT_EQ(shop.count("Documents"), 2);
}

TEST(Child, DISABLED_SellsWithoutEnd)
{
    ShopWithTill shop(childFolder());
    const QString cash = shop.method("Cash").id;
    for (int sold = 0;; ++sold) {
        tell(QString::number(sold));
        const QString key = shop.bill()->key();
        shop.scan();
        shop.till->pay(cash);
        ASSERT_TRUE(comes([&] { return shop.bill()->key() != key; }));
    }
}

TEST(Till, HasBookedWhatItSaysWheneverItIsKilled)
{
    const QTemporaryDir folder;
    int sold = 0;
    for (int round = 0; round < 20; ++round) {
        SCOPED_TRACE(round);
        const int said = ChildProcess("Child.DISABLED_SellsWithoutEnd", folder.path()).killAfter(round * 7 % 50).toInt();
        const ProgramFolders folders = ensureDataFolder(folder.path());
        const auto db = DatabaseService::openReadOnly(posDatabasePath(folders.data, PosProfiles(folders.data).currentPos()));
        Statement row = db->selectWithArguments(R"(
            SELECT (SELECT count(*) FROM Documents WHERE type = 'Sale' AND submittedAt IS NOT NULL), (SELECT count(*) FROM Documents WHERE type = 'PaymentIn'),
                   (SELECT count(*) FROM DocumentItems), (SELECT count(*) FROM PaymentsDetails JOIN Payments ON Payments.id = paymentId), (SELECT max(number) FROM Documents))");
        row.next();
        const int stored = int(row.integer(0));
        EXPECT_GE(stored, sold + said);
        EXPECT_LE(stored, sold + said + 1);
        for (int column = 1; column < 5; ++column)
            EXPECT_EQ(row.integer(column), stored) << column;
        sold = stored;
    }
    EXPECT_GT(sold, 0);
}
