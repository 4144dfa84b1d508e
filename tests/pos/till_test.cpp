#include "data/writerecords.h"
#include "documents/bills/linefromitem.h"
#include "documents/lists/documentactions.h"
#include "ledger/balances.h"
#include "pos/till.h"
#include "printing/printing.h"
#include "records/documentfigures.h"
#include "testing/childprocess.h"
#include "testing/openshop.h"
#include "upkeep/posprofiles.h"
#include <QRandomGenerator>
#include <QThread>
#include <QTimer>

/// The till without its page, with tea for 10, of which there is always enough. Dialogs get their answers by name; one without is closed.
struct ShopWithTill : OpenShop
{
    explicit ShopWithTill(const QString &folder = {}) : OpenShop(folder)
    {
        QObject::connect(&forms, &Forms::requested, &forms, [this](int id, const QUrl &file) {
            const QString name = file.fileName().section(u'.', 0, 0);
            asked.append(name);
            if (const QVariant answer = answers.take(name); answer.isValid())
                forms.answer(id, m_engine.toScriptValue(answer));
        });
        QObject::connect(&messages, &Messages::questionAsked, &messages, [this] { asked.append("question"); });
        EXPECT_TRUE(comes([&] { return !till->methods().toList().isEmpty(); }));
    }
    PaymentMethod method(const char *title)
    {
        return run([title](DatabaseService &db) { return readRecords<PaymentMethod>(db, "WHERE title = ?", QString(title)).first(); });
    }
    void execute(const QByteArray &sql)
    {
        session.worker().runOnDatabaseWorker([sql](DatabaseService &db) { db.executeBatch(sql); }).waitForFinished();
    }
    static QVariantMap split(const QVariantList &payments, bool givesChange = false)
    {
        return {{"payments", payments}, {"change", givesChange}};
    }
    void scanTea(int times = 1)
    {
        while (times-- > 0)
            scan(tea);
    }

    std::unique_ptr<Till> till = std::make_unique<Till>();
    const Item tea = add("Tea", 10, [](Item &item) { item.isService = true; });
    QVariantMap answers;
    QStringList asked;

private:
    QJSEngine m_engine;
};

struct TillTest : testing::Test, ShopWithTill
{
    void comeAgain()
    {
        till.reset();
        session.signOut();
        EXPECT_TRUE(comes([&] { return session.state() == Session::SignedOut; }));
        session.signIn("admin", "secret");
        EXPECT_TRUE(comes([&] { return session.state() == Session::SignedIn; }));
        documents = &DocumentsList::of(session);
        till = std::make_unique<Till>();
        EXPECT_TRUE(comes([&] { return !till->methods().toList().isEmpty(); }));
    }
};

TEST_F(TillTest, BooksOnceAndHasTheNextBillAtOnceHoweverOftenButtonsArePressed)
{
    const QString cash = method("Cash").id, key = bill()->key();
    scanTea();
    scanTea();
    for (int i = 0; i < 3; ++i) // the scanned items are not even there yet
        till->pay(cash);
    till->submitUnpaid();
    till->confirm();
    ASSERT_TRUE(comes([&] { return bill()->busy() || bill()->key() != key; })); // or booked already
    scanTea();                                                                  // for the next customer
    ASSERT_TRUE(comes([&] { return bill()->key() != key && bill()->lineCount() == 1; }));
    EXPECT_EQ(documents->till()->count(), 1);
    EXPECT_EQ(bill()->total(), 10);
    EXPECT_EQ(rows("Documents"), 2);
    EXPECT_EQ(rows("Payments WHERE value = 20"), 1);
    EXPECT_EQ(rows("PaymentsDetails WHERE value = 20"), 1);
    EXPECT_EQ(rows("Documents WHERE type = 'Sale' AND submittedAt IS NOT NULL"), 1);
    EXPECT_TRUE(asked.isEmpty()) << asked.join(u' ').toStdString();
}

TEST_F(TillTest, AsksForWhatIsMissingAndBooksNothingWithoutIt)
{
    const QVariant client = toJson(run([](DatabaseService &db) { return insertRecord(db, Client{{}, "Ali"}); })).toVariant();
    const QVariant safe =
        toJson(run([](DatabaseService &db) { return readRecords<FundAccount>(db, "WHERE title = 'Main Safe'").first(); })).toVariant();
    const auto payment = [&](const char *method, double value) {
        return QVariantMap{{"value", value}, {"method", toJson(this->method(method)).toVariant()}, {"fundAccount", safe}};
    };
    QVariantMap elsewhere = payment("Gift Card", 6);
    elsewhere.remove("fundAccount");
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
             Case{"any account, where the method has none",
                  Sale,
                  "Gift Card",
                  {{"FundAccountChoice", safe}},
                  true,
                  {"FundAccountChoice"},
                  10},
             Case{"no account", Sale, "Gift Card", {}, true, {"FundAccountChoice"}, -1},
             Case{"the same among several",
                  Sale,
                  nullptr,
                  {{"SplitBill", split({payment("Cash", 4), elsewhere})}, {"FundAccountChoice", safe}},
                  true,
                  {"SplitBill", "FundAccountChoice"},
                  10},
             Case{"a client", Sale, "Check", {{"BillClientDialog", client}}, true, {"BillClientDialog"}, 10},
             Case{"no client", Sale, "Check", {}, true, {"BillClientDialog"}, -1},
             Case{"all by two methods",
                  Sale,
                  nullptr,
                  {{"SplitBill", split({payment("Cash", 2.5), payment("Credit Card", 7.5)})}},
                  true,
                  {"SplitBill"},
                  10},
             Case{"a method that needs a client among them",
                  Sale,
                  nullptr,
                  {{"SplitBill", split({payment("Check", 10)})}},
                  true,
                  {"SplitBill", "BillClientDialog"},
                  -1},
             Case{"a part, and nobody who owes the rest",
                  Sale,
                  nullptr,
                  {{"SplitBill", split({payment("Cash", 4)})}},
                  true,
                  {"SplitBill", "BillClientDialog"},
                  -1},
             Case{"a part",
                  Sale,
                  nullptr,
                  {{"SplitBill", split({payment("Cash", 4)})}, {"BillClientDialog", client}},
                  true,
                  {"SplitBill", "BillClientDialog"},
                  4},
             Case{"more, of which the rest goes back",
                  Sale,
                  nullptr,
                  {{"SplitBill", split({payment("Credit Card", 4), payment("Cash", 20)}, true)}},
                  true,
                  {"SplitBill"},
                  10},
             Case{"change that isn't in the drawer",
                  Sale,
                  nullptr,
                  {{"SplitBill", split({payment("Credit Card", 50), payment("Cash", 0)}, true)}},
                  false,
                  {"SplitBill", "question"},
                  -1},
             Case{"more, for the next time",
                  Sale,
                  nullptr,
                  {{"SplitBill", split({payment("Cash", 20)})}, {"BillClientDialog", client}},
                  true,
                  {"SplitBill", "BillClientDialog"},
                  20},
             Case{"nothing of it",
                  Sale,
                  nullptr,
                  {{"SplitBill", split({})}, {"BillClientDialog", client}},
                  true,
                  {"SplitBill", "BillClientDialog"},
                  0},
             Case{"more back than there is", SaleReturn, "Credit Card", {}, false, {"question"}, -1},
             Case{"it all the same", SaleReturn, "Credit Card", {}, true, {"question"}, 10},
             Case{"a client, and then more back than there is",
                  SaleReturn,
                  "Check",
                  {{"BillClientDialog", client}},
                  false,
                  {"BillClientDialog", "question"},
                  -1},
         }) {
        SCOPED_TRACE(test.name);
        execute("DELETE FROM Documents; DELETE FROM Payments; DELETE FROM PaymentsDetails");
        asked.clear();
        answers = test.answers;
        answer = test.saysYes ? 0 : 1;
        OpenDocument *bill = documents->till()->openNew(test.bill);
        const QString key = bill->key();
        scanTea();
        ASSERT_TRUE(comes([&] { return bill->total() == 10; }));
        till->pay(test.method ? method(test.method).id : QString());
        ASSERT_TRUE(comes([&] { return !documents->till()->find(key) || (asked.size() == test.asked.size() && bill->editable()); }));
        EXPECT_EQ(asked, test.asked);
        EXPECT_EQ(documents->till()->find(key) != nullptr, test.paid < 0);
        if (test.paid < 0)
            EXPECT_EQ(bool(bill->document().client), test.answers.contains("BillClientDialog")) << "whoever was found stays";
        EXPECT_EQ(rows("Documents"), test.paid < 0 ? 0 : test.paid == 0 ? 1 : 2);
        EXPECT_EQ(run([](DatabaseService &db) { return sumOfAmounts(readRecords<PaymentDetail>(db), &PaymentDetail::value); }),
                  std::max(0.0, test.paid));
        EXPECT_EQ(rows("Payments WHERE fundAccount IS NULL"), 0);
        documents->till()->close(key);
    }
}

TEST_F(TillTest, PutsMoneyWhereItsMethodHasItAndTheRestOnTheClient)
{
    const auto account = [&](const char *title) {
        return run([title](DatabaseService &db) { return readRecords<FundAccount>(db, "WHERE title = ?", QString(title)).first(); });
    };
    const FundAccount safe = account("Main Safe"), bank = account("Bank Account");
    const Client ali = run([](DatabaseService &db) { return insertRecord(db, Client{{}, "Ali"}); });
    const auto pay = [&](const QString &methodId) {
        const QString key = bill()->key();
        scanTea();
        till->pay(methodId);
        EXPECT_TRUE(comes([&] { return !documents->till()->holds(key); }));
    };
    pay(method("Credit Card").id);
    answers = {{"SplitBill", split({mapOf(Payment{{}, 4, method("Cash"), safe})})}, {"BillClientDialog", mapOf(ali)}};
    pay({});
    EXPECT_EQ(run([](DatabaseService &db) { return readFundBalances(db); }), (QHash<QString, double>{{bank.id, 10}, {safe.id, 4}}));
    EXPECT_EQ(run([&](DatabaseService &db) { return readClientBalances(db, {ali.id}); }), (QHash<QString, double>{{ali.id, -6}}));
    const auto lastNews = [&] {
        return messages.data(messages.index(messages.rowCount() - 1), messages.roleNames().key("message")).toString();
    };
    EXPECT_TRUE(lastNews().contains("Ali") && lastNews().contains("6")) << "nobody is told who owes it: " << lastNews().toStdString();

    answers = {{"SplitBill", split({mapOf(Payment{{}, 16, method("Cash"), safe})})}, {"BillClientDialog", mapOf(ali)}}; // and his debt
    pay({});
    EXPECT_EQ(run([&](DatabaseService &db) { return readClientBalances(db, {ali.id}).value(ali.id); }), 0);
    EXPECT_TRUE(comes([&] { return lastNews().contains("credited"); })) << "he seems to get money back: " << lastNews().toStdString();

    answers = {
        {"SplitBill", split({mapOf(Payment{{}, 50, method("Credit Card"), bank}), mapOf(Payment{{}, 0, method("Cash"), safe})}, true)}};
    pay({});
    EXPECT_EQ(run([](DatabaseService &db) { return readFundBalances(db); }), (QHash<QString, double>{{bank.id, 60}, {safe.id, -20}}))
        << "change comes out of the drawer";
}

TEST_F(TillTest, TellsPrinterDrawerAndKitchenOfASale)
{
    PrintStation station;
    station.printer = Printer{"gone", "gone"}; // whatever should reach it says that it didn't
    station.supportedTemplates = {PrintTemplate::Invoice, PrintTemplate::Voucher, PrintTemplate::KitchenTicket};
    Settings settings = session.settings();
    settings.defaultPrintStation = run([station](DatabaseService &db) { return insertRecord(db, station); }).id;
    settings.defaultPrinter = station.printer;
    settings.cashDrawerCommand = "27,112";
    session.setSettings(settings);
    scanTea();
    till->pay(method("Cash").id);
    const auto said = [&](const char *key) {
        const QString text = qtTrId(key).section(u'{', 0, 0);
        int count = 0;
        for (int row = 0; row < messages.rowCount(); ++row)
            count += messages.data(messages.index(row), messages.roleNames().key("message")).toString().startsWith(text);
        return count;
    };
    EXPECT_TRUE(comes([&] { return said("The order didn't reach the kitchen: {error}") == 1; }));
    EXPECT_TRUE(comes([&] { return said("Failed to open cash drawer: {error}") == 1; }));
    const auto saidOfPapers = [&] { return said("printer has stopped: {printer}") + said("Printing failed: {error}"); };
    EXPECT_TRUE(comes([&] { return saidOfPapers() > 0; })); // without a print service they wait for it
    QTest::qWait(50);
    EXPECT_EQ(saidOfPapers(), 1) << "once for voucher and bill";
    EXPECT_EQ(said("saved successfully: {amount}"), 1);
    EXPECT_TRUE(asked.isEmpty()) << asked.join(u' ').toStdString();
}

TEST_F(TillTest, LosesNoBillThatIsBeingPaidAndStoresNoEmptyOne)
{
    till->confirm(); // nothing was ordered
    bool isUnsaved = false;
    QObject::connect(&forms, &Forms::requested, &forms, [&] { isUnsaved = !documents->losses().isEmpty(); });
    scanTea();
    till->pay();
    ASSERT_TRUE(comes([&] { return asked.contains("SplitBill") && bill()->editable(); }));
    EXPECT_TRUE(isUnsaved) << "the program would have ended without a word";
    EXPECT_EQ(bill()->total(), 10);
    EXPECT_EQ(rows("Documents"), 0);
}

TEST_F(TillTest, SellsNothingForLessThanNothing)
{
    const QString key = bill()->key();
    scanTea();
    ASSERT_TRUE(comes([&] { return bill()->total() == 10; }));
    bill()->setDiscount({{"type", "Value"}, {"value", 50}}); // meant as a percentage
    till->pay(method("Cash").id);
    ASSERT_TRUE(comes([&] { return messages.rowCount() == 1; }));
    till->submitUnpaid();
    ASSERT_TRUE(comes([&] { return messages.rowCount() == 2; }));
    EXPECT_TRUE(asked.isEmpty());
    EXPECT_EQ(bill()->key(), key);
    EXPECT_EQ(rows("Documents"), 0);
}

TEST_F(TillTest, GivesEachButtonAKeyOfItsOwn)
{
    execute(
        "UPDATE PaymentMethods SET showInMainWindow = 1, shortcut = CASE title WHEN 'Credit Card' THEN 'F12' WHEN 'Check' THEN 'F9' WHEN 'Gift Card' THEN 'F9' ELSE '' END");
    session.lists().list("paymentMethods")->load();
    const auto keys = [&] {
        QStringList keys;
        for (const QVariant &method : till->methods().toList())
            if (const QString key = method.toMap().value("shortcut").toString(); !key.isEmpty())
                keys.append(key);
        return keys;
    };
    ASSERT_TRUE(comes([&] { return !keys().isEmpty(); }));
    EXPECT_EQ(till->defaultMethod().toMap().value("shortcut"), "F12");
    EXPECT_EQ(keys(), QStringList{"F9"});
}

TEST_F(TillTest, OffersOnlyMethodsThatAreInUse)
{
    QStringList offered;
    QObject::connect(&forms, &Forms::requested, &forms, [&](int, const QUrl &, const QVariant &properties) {
        for (const QVariant &payment : properties.toMap().value("offered").toList())
            offered.append(payment.toMap().value("method").toMap().value("title").toString());
    });
    execute("UPDATE PaymentMethods SET enabled = title IN ('Check', 'Gift Card')");
    session.lists().list("paymentMethods")->load();
    ASSERT_TRUE(comes([&] { return till->methods().toList().isEmpty(); }));
    EXPECT_TRUE(till->defaultMethod().isNull());
    scanTea();
    till->pay();
    ASSERT_TRUE(comes([&] { return !offered.isEmpty(); }));
    EXPECT_EQ(offered, (QStringList{"Check", "Gift Card"}));
}

TEST_F(TillTest, TakesMoneyIntoTheDrawerWhereverThatIsListed)
{
    PaymentMethod cash = method("Cash");
    Settings settings = session.settings();
    cash.supportedFundAccounts = run([](DatabaseService &db) { return readRecords<FundAccount>(db); });
    run([cash](DatabaseService &db) { return updateRecord(db, cash); });
    settings.defaultFundAccount = cash.supportedFundAccounts.last().id;
    session.setSettings(settings);
    QStringList accounts;
    QObject::connect(&forms, &Forms::requested, &forms, [&](int, const QUrl &, const QVariant &properties) {
        for (const QVariant &payment : properties.toMap().value("offered").toList())
            accounts.append(payment.toMap().value("fundAccount").toMap().value("id").toString());
    });
    session.lists().list("paymentMethods")->load();
    scanTea();
    till->pay();
    ASSERT_TRUE(comes([&] { return !accounts.isEmpty(); }));
    EXPECT_TRUE(accounts.contains(settings.defaultFundAccount));
    EXPECT_EQ(accounts.last(), "") << "a gift card's money is in the drawer only where somebody says so";
}

TEST_F(TillTest, SellsNothingOnCreditWhereTheShopDoesNot)
{
    Settings settings = session.settings();
    settings.debtAllowed = false;
    session.setSettings(settings);
    const QVariant client = toJson(run([](DatabaseService &db) { return insertRecord(db, Client{{}, "Ali"}); })).toVariant();
    scanTea();
    settle();
    bill()->setClient(client);
    answers = {{"SplitBill", split({})}};
    till->pay(); // nothing of it
    ASSERT_TRUE(comes([&] { return messages.rowCount() == 1; }));
    till->submitUnpaid();
    ASSERT_TRUE(comes([&] { return messages.rowCount() == 2; }));
    Document sale = newSale(tea);
    sale.client = bill()->document().client;
    sale.submittedAt = QDateTime::currentDateTime();
    bool isRefused = false;
    documents->saveDocument(sale).then([](const Document &) {}, [&](const std::exception &) { isRefused = true; });
    ASSERT_TRUE(comes([&] { return isRefused; }));
    EXPECT_EQ(rows("Documents"), 0);
    till->pay(method("Cash").id);
    ASSERT_TRUE(comes([&] { return rows("Documents") == 2; }));
}

TEST_F(TillTest, OnlyTakesTheMoneyOfADraftThatItsUserMayNotEdit)
{
    const Document draft = run([sale = newSale(tea)](DatabaseService &db) { return saveDocument(db, sale); });
    till.reset();
    signInCashier({PermissionKey::canShowDocuments, PermissionKey::canConfirmDocuments, PermissionKey::canEditSalePrices});
    till = std::make_unique<Till>();
    DocumentActions actions;
    const auto open = [&] {
        actions.confirm(draft.id);
        return comes([&] { return bill()->key() == draft.key; });
    };
    ASSERT_TRUE(open());
    bill()->increase(bill()->lineAt(0));
    bill()->setDiscount({{"type", "Value"}, {"value", 9}});
    EXPECT_EQ(quantities(), QList<double>{1});
    EXPECT_EQ(bill()->total(), 10);
    scanTea(2); // for the next customer
    EXPECT_EQ(quantities(), QList<double>{2});
    EXPECT_NE(bill()->key(), draft.key);
    ASSERT_TRUE(open());
    ASSERT_TRUE(comes([&] { return !till->methods().toList().isEmpty(); }));
    till->pay(method("Cash").id);
    ASSERT_TRUE(comes([&] { return rows("Documents WHERE submittedAt IS NOT NULL") == 2; }));
    EXPECT_EQ(rows("Payments WHERE value = 10"), 1);
}

TEST(Till, OnlyTakesTheMoneyOfWhatTheOfficeHasHandedOver)
{
    const QTemporaryDir folder;
    QString repair, order, hasty;
    {
        ShopWithTill shop(folder.path());
        Document draft = shop.newSale(shop.tea);
        draft.lines[0].quantity = 3;
        repair = shop.run([draft](DatabaseService &db) { return saveDocument(db, draft); }).id;
        shop.scanTea();
        shop.till->confirm(); // a table that waits
        ASSERT_TRUE(comes([&] { return shop.bill()->stored() && !shop.bill()->busy(); }));
        order = shop.bill()->key();
        DocumentActions().confirm(repair);
        ASSERT_TRUE(comes([&] { return shop.bill()->key() == repair; }));
        shop.documents->handToTill(shop.newSale(shop.tea)); // before it was ever stored
        shop.till->confirm();
        ASSERT_TRUE(comes([&] { return shop.bill()->stored() && !shop.bill()->busy(); }));
        hasty = shop.bill()->key();
    }
    ShopWithTill shop(folder.path());
    OpenDocument *bill = nullptr;
    const auto open = [&](const QString &key) { return comes([&] { return (bill = shop.documents->till()->find(key)) != nullptr; }); };
    ASSERT_TRUE(open(repair));
    EXPECT_TRUE(bill->editable()) << "its owner";

    shop.till.reset();
    shop.signInCashier({PermissionKey::canDeletePermanently});
    shop.till = std::make_unique<Till>();
    ASSERT_TRUE(open(order));
    bill->increase(bill->lineAt(0));
    EXPECT_EQ(shop.quantities(bill), QList<double>{2}) << "a waiter can't take an order at his own table";

    ASSERT_TRUE(open(hasty));
    EXPECT_FALSE(bill->editable());
    ASSERT_TRUE(open(repair));
    const Document known = bill->document();
    shop.documents->till()->open(known);
    bill->decrease(bill->lineAt(0));
    bill->removeLine(bill->lineAt(0));
    bill->setDiscount({{"type", "Value"}, {"value", 20}});
    bill->setTitle("mine");
    bill->setClient(OpenShop::mapOf(shop.run([](DatabaseService &db) { return insertRecord(db, Client{{}, "Ali"}); })));
    EXPECT_EQ(shop.quantities(bill), QList<double>{3});
    EXPECT_EQ(bill->document(), known);
    Document changed = known;
    changed.lines[0].quantity = 1;
    for (const bool confirms : {false, true})
        EXPECT_FALSE(shop.documents->canStore(changed, known, confirms)) << confirms;

    ASSERT_TRUE(comes([&] { return !shop.till->methods().toList().isEmpty(); }));
    const QString cash = shop.method("Cash").id;
    shop.execute("CREATE TRIGGER full BEFORE INSERT ON PaymentsDetails BEGIN SELECT RAISE(ABORT, 'full'); END");
    shop.till->pay(cash);
    ASSERT_TRUE(comes([&] { return shop.messages.rowCount() == 1; }));
    ASSERT_EQ(shop.bill(), bill);
    EXPECT_FALSE(bill->editable()) << "it has come back without its lock";
    shop.execute("DROP TRIGGER full");
    shop.documents->till()->turnToCurrent();

    shop.till->confirm(); // the kitchen may have to begin
    ASSERT_TRUE(comes([&] { return bill->document().by.firstName == "cashier" && !bill->busy(); }));
    EXPECT_FALSE(bill->editable());
    shop.answer = 1;
    shop.documents->till()->askToClose(repair);
    ASSERT_TRUE(comes([&] { return shop.questions.size() == 1; }));
    EXPECT_EQ(shop.questions[0].value("content"), QUrl()) << "it could be deleted for good";
    ASSERT_TRUE(comes([&] {
        shop.till->pay(cash); // does nothing until it is known that the bill stays
        return shop.rows("Documents WHERE submittedAt IS NOT NULL") == 2;
    }));
    EXPECT_EQ(shop.rows("Payments WHERE value = 30"), 1);
}

TEST_F(TillTest, KeepsASaleThatIsCorrectedOnItsDayInItsShiftWithItsMoney)
{
    const QDateTime day(QDate(2026, 5, 4), QTime(8, 0));
    for (const bool isDeletedBefore : {false, true}) {
        scanTea();
        const QString sale = bill()->key();
        till->pay(method("Cash").id);
        ASSERT_TRUE(comes([&] { return rows("Documents") == 2; }));
        const QStringList paid = run([&](DatabaseService &db) {
            db.execute("UPDATE Documents SET date = ?1, submittedAt = ?1", day);
            return readTied(db, {sale}) + QStringList{sale};
        });
        DocumentActions actions;
        actions.copy(sale);
        ASSERT_TRUE(comes([&] { return documents->opened()->count() == 1 && !documents->opened()->current()->copyNote().isEmpty(); }));
        OpenDocument *copy = documents->opened()->current();
        copy->increase(copy->lineAt(0));
        copy->setDate(day);
        actions.confirmOpen(copy);
        ASSERT_TRUE(comes([&] { return documents->opened()->count() == 0 && bill()->lineCount() == 1; }));
        if (isDeletedBefore) {
            documents->remove(paid);
            ASSERT_TRUE(comes([&] { return rows("Documents WHERE deletedAt IS NULL") == 0; }));
        }
        till->pay(method("Cash").id);
        ASSERT_TRUE(comes([&] { return rows("Documents") == 4; }));
        EXPECT_EQ(rows("Documents WHERE deletedAt IS NULL AND submittedAt LIKE '2026-05-04%'"), 2) << "its money is in another shift";
        execute("DELETE FROM Documents");
    }
}

TEST_F(TillTest, DeletesTheSaleThatACopyReplacesOnceThatIsPaid)
{
    const auto living = [&] { return rows("Documents WHERE deletedAt IS NULL"); };
    DocumentActions actions;
    const auto lastSale = [](DatabaseService &db) {
        Statement sale = db.selectWithArguments("SELECT id FROM Documents WHERE type = 'Sale' ORDER BY number DESC");
        return sale.next() ? sale.text(0) : QString();
    };
    const auto drawer = [&] { return run([](DatabaseService &db) { return readFundBalances(db).values(); }); };
    const auto copySale = [&] { // and bring it to the till
        actions.copy(run(lastSale));
        ASSERT_TRUE(comes([&] { return documents->opened()->count() == 1; }));
        OpenDocument *copy = documents->opened()->current();
        copy->increase(copy->lineAt(0));
        actions.confirmOpen(copy);
        ASSERT_TRUE(comes([&] { return documents->opened()->count() == 0 && bill()->lineCount() == 1; }));
    };
    scanTea();
    till->pay(method("Cash").id);
    ASSERT_TRUE(comes([&] { return living() == 2; }));
    run([](DatabaseService &db) {
        db.execute("UPDATE Documents SET date = ?", QDateTime(QDate(2026, 5, 4), QTime(8, 0)));
        db.execute("UPDATE Items SET costPrice = 9");
        return 0;
    });
    copySale();
    EXPECT_EQ(living(), 2) << "its customer may not pay after all";
    questions.clear();
    answerTo = [](const QVariantMap &question) { return question.value("harmless").toInt(); };
    till->pay(method("Cash").id);
    ASSERT_TRUE(comes([&] { return questions.size() == 1 && !bill()->busy(); }));
    EXPECT_EQ(rows("Documents"), 2) << "whoever closes the question about the original pays nothing";
    answerTo = {};
    till->pay(method("Cash").id); // in the place of the original, with its payment
    ASSERT_TRUE(comes([&] { return rows("Documents") == 4 && living() == 2; }));
    EXPECT_EQ(questions.size(), 2);
    EXPECT_EQ(drawer(), QList<double>{20});
    EXPECT_EQ(rows("Documents WHERE deletedAt IS NULL AND date LIKE '2026-05-04%'"), 0) << "its shift and its day say different things";
    EXPECT_EQ(rows("DocumentItems WHERE costPrice = 9"), 0) << "what was sold has cost what it did then";

    run([&](DatabaseService &db) {
        markDeleted(db, {lastSale(db)}); // without its payment
        return 0;
    });
    copySale();
    till->pay(method("Cash").id);
    ASSERT_TRUE(comes([&] { return rows("Documents") == 6 && living() == 2; }));
    EXPECT_EQ(drawer(), QList<double>{30});

    copySale(); // which was on credit, and nobody has paid
    const Client ali = run([](DatabaseService &db) { return insertRecord(db, Client{{}, "Ali"}); });
    bill()->setClient(mapOf(ali));
    till->submitUnpaid();
    ASSERT_TRUE(comes([&] { return rows("Documents") == 7 && living() == 1; }));
    EXPECT_EQ(run([&](DatabaseService &db) { return readClientBalances(db, {ali.id}).value(ali.id); }), -40);
}

TEST_F(TillTest, ABillThatCouldNotBeStoredStaysAndIsPaidLater)
{
    const QString cash = method("Cash").id, key = bill()->key();
    execute("CREATE TRIGGER full BEFORE INSERT ON PaymentsDetails BEGIN SELECT RAISE(ABORT, 'full'); END");
    scanTea();
    till->pay(cash);
    ASSERT_TRUE(comes([&] { return messages.rowCount() == 1; }));
    EXPECT_EQ(rows("Documents"), 0);
    ASSERT_EQ(bill()->key(), key);
    EXPECT_TRUE(bill()->editable());
    EXPECT_TRUE(documents->till()->waiting()) << "the next customer's goods would join it";
    documents->till()->turnToCurrent();
    execute("DROP TRIGGER full");
    till->pay(cash);
    ASSERT_TRUE(comes([&] { return bill()->key() != key; }));
    EXPECT_EQ(rows("Documents"), 2);
}

TEST_F(TillTest, PaysNothingThatWasChangedElsewhereBeforeSomebodyHasSeenIt)
{
    const QString cash = method("Cash").id, key = bill()->key();
    scanTea();
    till->confirm();
    ASSERT_TRUE(comes([&] { return bill()->stored() && !bill()->busy(); }));
    run([key](DatabaseService &db) {
        const Document order = readDocuments(db, {key}).first();
        Document changed = order;
        changed.lines.first().quantity = 3;
        return saveDocument(db, changed, order);
    });
    till->pay(cash);
    ASSERT_TRUE(comes([&] { return bill()->key() == key && bill()->total() == 30; })) << "the goods are gone for a third of their money";
    EXPECT_EQ(rows("Payments"), 0);
    documents->till()->turnToCurrent();
    till->pay(cash);
    EXPECT_TRUE(comes([&] { return rows("Payments WHERE value = 30") == 1; }));
}

TEST_F(TillTest, HasAnOrderWhosePaymentHasFailedTomorrow)
{
    const QString key = bill()->key();
    scanTea();
    till->confirm();
    ASSERT_TRUE(comes([&] { return bill()->stored() && !bill()->busy(); }));
    execute("CREATE TRIGGER full BEFORE INSERT ON PaymentsDetails BEGIN SELECT RAISE(ABORT, 'full'); END");
    till->pay(method("Cash").id);
    ASSERT_TRUE(comes([&] { return messages.rowCount() == 1 && bill()->key() == key; }));
    comeAgain();
    EXPECT_TRUE(comes([&] { return documents->till()->find(key); }));
}

TEST_F(TillTest, LeavesWhenTheLastPaymentIsStoredOrHasComeBack)
{
    const QString cash = method("Cash").id;
    for (const bool fails : {false, true}) {
        if (fails)
            execute("CREATE TRIGGER full BEFORE INSERT ON PaymentsDetails BEGIN SELECT RAISE(ABORT, 'full'); END");
        scanTea();
        ASSERT_TRUE(comes([&] { return bill()->total() == 10; }));
        QSemaphore isFree;
        holdDatabase(isFree);
        till->pay(cash);
        EXPECT_TRUE(comes([&] { return bill()->total() == 0; }));
        documents->leave({});
        documents->leave({}); // nothing seems to happen
        QTest::qWait(50);
        EXPECT_TRUE(questions.isEmpty()) << "nobody knows yet what would be lost";
        isFree.release();
        QTest::qWait(200);
        EXPECT_EQ(questions.size(), fails) << "the customer has paid";
    }
    documents->till()->openNew(DocumentType::Sale);
    documents->till()->expectItem(1, documents);
    EXPECT_EQ(documents->till()->unsaved().size(), 2) << "one whose goods are being looked up";
}

TEST_F(TillTest, WhatIsBeingBookedIsBookedWhenTheUserLeaves)
{
    const QString key = bill()->key();
    scanTea();
    till->pay(method("Cash").id);
    ASSERT_TRUE(comes([&] { return bill()->busy() || bill()->key() != key; }));
    till.reset();
    session.signOut();
    ASSERT_TRUE(comes([&] { return session.state() == Session::SignedOut; }));
    EXPECT_EQ(rows("Documents"), 2);
}

TEST_F(TillTest, WhatIsPickedAfterThePaymentIsTheNextCustomers)
{
    const QString cash = method("Cash").id, key = bill()->key();
    OpenDocument *parked = documents->till()->openNew(DocumentType::Sale);
    scanTea();
    ASSERT_TRUE(comes([&] { return parked->total() == 10; }));
    documents->till()->setCurrentIndex(0);
    scanTea();
    documents->till()->expectItem(1, documents); // is looked up while the customer pays
    QSemaphore isFree;
    holdDatabase(isFree);
    till->pay(cash);
    scanTea();
    documents->till()->addItem(mapOf(tea), 1);
    documents->till()->expectNoMore(1);
    isFree.release();
    ASSERT_TRUE(comes([&] { return !documents->till()->find(key); }));
    EXPECT_TRUE(comes([&] { return bill()->lineCount() == 1; }));
    EXPECT_EQ(bill()->total(), 10);
    EXPECT_EQ(parked->total(), 10) << "the next customer's tea is on somebody else's bill";
    EXPECT_EQ(rows("Payments WHERE value = 20"), 1);
}

TEST_F(TillTest, TheSecondOfTwoQuickPressesPaysNobodyElsesBill)
{
    const QString cash = method("Cash").id, key = bill()->key();
    OpenDocument *waiting = documents->till()->openNew(DocumentType::Sale);
    scanTea();
    ASSERT_TRUE(comes([&] { return waiting->total() == 10; }));
    documents->till()->setCurrentIndex(0);
    scanTea();
    till->pay(cash);
    ASSERT_TRUE(comes([&] { return !documents->till()->find(key); }));
    ASSERT_EQ(bill(), waiting);
    till->pay(cash);
    till->submitUnpaid();
    till->confirm();
    settle();
    EXPECT_TRUE(waiting->editable());
    documents->till()->turnToCurrent();
    till->pay(cash);
    ASSERT_TRUE(comes([&] { return bill() != waiting; }));
    EXPECT_EQ(rows("Documents"), 4);
}

TEST_F(TillTest, APaymentWaitsForItsOwnBillWhileTheLastOneIsStored)
{
    const QString cash = method("Cash").id;
    QSemaphore isFree;
    holdDatabase(isFree);
    for (int customer = 1; customer <= 3; ++customer) {
        scanTea(customer);
        till->pay(cash);
        till->pay(cash); // a double click
    }
    scanTea();
    isFree.release();
    ASSERT_TRUE(comes([&] { return rows("Documents") == 6 && bill()->total() == 10; }));
    EXPECT_EQ(documents->till()->count(), 1);
    for (const char *sum : {"10", "20", "30"})
        EXPECT_EQ(rows(QByteArray("Payments WHERE value = ") + sum), 1);
}

TEST_F(TillTest, WhoeverComesBackToABillThatIsBeingPaidPaysNobodyElses)
{
    const QString cash = method("Cash").id;
    QSemaphore isFree;
    holdDatabase(isFree);
    for (int customer = 1; customer <= 3; ++customer) {
        scanTea(customer);
        if (customer < 3)
            till->pay(cash);
    }
    till->openSale(); // the third one has forgotten something
    for (int tab = 0; tab < 2; ++tab) {
        documents->till()->setCurrentIndex(tab);
        till->pay(cash);
    }
    isFree.release();
    ASSERT_TRUE(comes([&] { return rows("Documents WHERE type = 'PaymentIn'") == 2 && documents->till()->count() == 2; }));
    settle();
    EXPECT_EQ(rows("Payments WHERE value = 30"), 0);
}

/// The model is what each customer has brought: whatever happens, he is sold exactly that, once, for what it comes to.
///
/// CUSTOMERS=50000 SALES_SEED=7 lets it run for longer, and otherwise.
TEST_F(TillTest, SellsToEachCustomerWhatHeBringsHoweverFastAndWhateverFails)
{
    using Goods = QMap<QString, double>;
    using Customer = std::shared_ptr<Goods>;
    const auto goodsOf = [](const QList<Line> &lines) {
        Goods goods;
        for (const Line &line : lines)
            goods[line.name] += line.quantity;
        return goods;
    };
    QList<Item> items;
    for (int i = 0; i < 8; ++i)
        items.append(add(QString::number(i), 1 + i, [](Item &item) { item.isService = true; }));
    const QString cash = method("Cash").id;
    OpenDocuments &bills = *documents->till();
    const auto billOf = [&](const Customer &customer) {
        for (int tab = 0; tab < bills.count(); ++tab) {
            auto *bill = bills.data(bills.index(tab), OpenDocuments::DocumentRole).value<OpenDocument *>();
            if (goodsOf(bill->lines().rows()) == *customer)
                return bill;
        }
        return static_cast<OpenDocument *>(nullptr);
    };
    const auto tellBills = [&] {
        for (int tab = 0; tab < bills.count(); ++tab)
            qWarning() << goodsOf(bills.data(bills.index(tab), OpenDocuments::DocumentRole).value<OpenDocument *>()->lines().rows());
    };
    const auto turnTo = [&](const Customer &customer) {
        if (comes([&] { return billOf(customer) != nullptr; })) {
            bills.open(billOf(customer)->document());
            return true;
        }
        qWarning() << "He has brought" << *customer << "and there are only";
        tellBills();
        return false;
    };

    QRandomGenerator random(qEnvironmentVariableIntValue("SALES_SEED"));
    const auto happens = [&](int percent) { return random.bounded(100) < percent; };
    const auto anyItem = [&]() -> const Item & { return items[random.bounded(int(items.size()))]; };
    const auto passSomeTime = [&] {
        if (happens(50))
            QTest::qWait(random.bounded(8));
    };
    int scans = 0;
    const auto scan = [&](const Customer &customer, double quantity) {
        const Item &item = anyItem();
        (*customer)[item.name] += quantity;
        QVariantMap found = mapOf(item);
        found.insert("quantity", quantity);
        bills.expectItem(++scans, &bills);
        QTimer::singleShot(happens(10) ? 30 : random.bounded(4), &bills, [&bills, found, scan = scans] {
            bills.addItem(found, scan);
            bills.expectNoMore(scan);
        });
        passSomeTime();
    };
    const auto changeInOffice = [&](const Customer &customer) {
        const OpenDocument *bill = billOf(customer);
        if (!bill || !bill->stored() || bill->busy()) // nobody gets there before the till has his order
            return;
        const Document order = run([id = bill->key()](DatabaseService &db) { return readDocuments(db, {id}).first(); });
        Document changed = order;
        Line more = order.lines.first();
        more.id.clear();
        more.quantity = 10;
        changed.lines.append(more);
        documents->saveDocument(changed, order).then([=](const Document &) { (*customer)[more.name] += 10; });
    };
    bool fails = false;
    QList<Customer> aside, served;
    const auto payWhatCameBack = [&] {
        QList<OpenDocument *> open;
        for (int tab = 0; tab < bills.count(); ++tab)
            open.append(bills.data(bills.index(tab), OpenDocuments::DocumentRole).value<OpenDocument *>());
        for (OpenDocument *bill : open) {
            const Goods goods = goodsOf(bill->lines().rows());
            if (bill->editable() && std::any_of(served.begin(), served.end(), [&](const Customer &one) { return *one == goods; })) {
                bills.open(bill->document());
                till->pay(cash);
            }
        }
    };
    for (int number = 1; number <= std::max(150, qEnvironmentVariableIntValue("CUSTOMERS")); ++number) {
        if (happens(5)) {
            fails = !fails;
            execute(fails ? "CREATE TRIGGER full BEFORE INSERT ON PaymentsDetails BEGIN SELECT RAISE(ABORT, 'full'); END"
                          : "DROP TRIGGER full");
            if (!fails)
                payWhatCameBack();
        }
        if (happens(5))
            session.worker().runOnDatabaseWorker([](DatabaseService &) { QThread::msleep(20); });
        auto customer = std::make_shared<Goods>();
        if (!aside.isEmpty() && happens(20)) // in the office
            changeInOffice(aside[random.bounded(int(aside.size()))]);
        if (aside.size() > 2 || (!aside.isEmpty() && happens(10))) { // somebody comes back
            customer = aside.takeAt(random.bounded(int(aside.size())));
            ASSERT_TRUE(turnTo(customer)) << "the bill that was put aside has other goods";
        }
        scan(customer, customer->isEmpty() ? 1000 * number : 1); // nobody else's goods add up to his number
        for (int i = random.bounded(3); i > 0; --i)
            scan(customer, 1);
        if (happens(10)) {
            if (happens(50))
                till->confirm();
            till->openSale();
            aside.append(customer);
            continue;
        }
        const QString seen = bill()->key();
        till->pay(cash);
        served.append(customer);
        if (happens(10)) { // the next one has forgotten something, and this one is still there
            aside.append(std::make_shared<Goods>());
            scan(aside.last(), 1000 * number + 500);
            till->openSale();
            if (const OpenDocument *bill = bills.find(seen)) {
                bills.open(bill->document());
                till->pay(cash);
            }
        }
        for (int i = random.bounded(3); i > 0; --i) { // he is impatient, or holds the key down
            passSomeTime();
            till->pay(cash);
        }
        passSomeTime();
    }
    if (fails)
        execute("DROP TRIGGER full");
    const QByteArray sold = "type = 'Sale' AND submittedAt IS NOT NULL";
    const bool isAllSold = comes([&] {
        payWhatCameBack();
        return rows("Documents WHERE " + sold) >= served.size();
    });
    if (!isAllSold)
        tellBills();
    ASSERT_TRUE(isAllSold);
    const QList<Document> stored = run([sold](DatabaseService &db) { return readRecords<Document>(db, "WHERE " + sold); });
    ASSERT_EQ(stored.size(), served.size());
    for (const Document &sale : stored) {
        const Goods goods = goodsOf(sale.lines);
        const auto buyer = std::find_if(served.begin(), served.end(), [&](const Customer &customer) { return *customer == goods; });
        if (buyer == served.end())
            qWarning() << "Nobody has brought" << goods;
        ASSERT_NE(buyer, served.end());
        served.erase(buyer);
        EXPECT_EQ(unpaidOf(sale), 0);
    }
    for (const Customer &customer : std::as_const(aside))
        EXPECT_TRUE(comes([&] { return billOf(customer) != nullptr; }));
}

TEST_F(TillTest, TellsTheKitchenOfAnOrderThatTheOfficeDeletes)
{
    openKitchen(); // what is cancelled meanwhile waits no more
    for (const bool isLater : {false, true}) {
        scanTea();
        till->confirm();
        ASSERT_TRUE(comes([&] { return rows("KitchenTickets") == 1 && bill()->stored() && !bill()->busy(); }));
        const QString order = bill()->key();
        if (isLater)
            comeAgain(); // the till hasn't been opened yet
        documents->remove({order});
        EXPECT_TRUE(comes([&] { return rows("KitchenTickets") == 0; })) << isLater;
    }

    Document offer = newDocument(DocumentType::Sale, Author(*session.user()));
    offer.lines = {lineFromItem({tea}, rulesOf(DocumentType::Sale), {})};
    offer = run([offer](DatabaseService &db) { return saveDocument(db, offer); });
    documents->remove({offer.id});
    ASSERT_TRUE(comes([&] { return rows("Documents WHERE deletedAt IS NULL") == 0; }));
    QTest::qWait(50);
    EXPECT_EQ(rows("KitchenTickets"), 0) << "no kitchen knows what the office has written";
}

TEST_F(TillTest, TellsTheKitchenWhileALongListIsRead)
{
    openKitchen();
    QSemaphore isRead;
    const QFuture<bool> list = session.worker().readOnDatabaseWorker([&](DatabaseService &) { return isRead.tryAcquire(1, 10000); });
    scanTea();
    till->confirm();
    EXPECT_TRUE(comes([&] { return !Printing::of(session).waitingOrders().isEmpty(); })); // its printer is off
    isRead.release();
    EXPECT_TRUE(list.result()) << "the order has waited for the list";
}

TEST_F(TillTest, FindsWhatTheKitchenWasToldAgain)
{
    scanTea();
    till->confirm();
    ASSERT_TRUE(comes([&] { return bill()->stored() && !bill()->busy(); }));
    const QString key = bill()->key();
    documents->till()->openNew(DocumentType::Sale);
    comeAgain();
    documents->till();
    ASSERT_TRUE(comes([&] { return documents->till()->find(key); }));
    EXPECT_EQ(documents->till()->count(), 2);
    EXPECT_EQ(bill()->lineCount(), 0) << "the next customer comes first";
    scanTea();
    till->pay(method("Cash").id);
    scanTea();
    ASSERT_TRUE(comes([&] { return rows("Documents WHERE type = 'PaymentIn'") == 1 && bill()->lineCount() == 1; }));
    EXPECT_EQ(documents->till()->find(key)->total(), 10) << "the next customer's tea is on somebody else's bill";
    documents->till()->open(documents->till()->find(key)->document());
    till->pay(method("Cash").id);
    ASSERT_TRUE(comes([&] { return !documents->till()->find(key); }));

    comeAgain();
    documents->till();
    QTest::qWait(50);
    EXPECT_EQ(documents->till()->count(), 1);
}

TEST_F(TillTest, BooksTheCostThatWasTypedForAnOrder)
{
    edit = [](Line line) {
        line.costPrice = 7;
        return QVariant::fromValue(line);
    };
    scan(add("Ground coffee", 10, [](Item &item) { item.isService = item.canChangeCost = true; }));
    settle();
    bill()->editLine(bill()->lineAt(0));
    till->confirm();
    ASSERT_TRUE(comes([&] { return bill()->stored() && !bill()->busy(); }));
    till->pay(method("Cash").id);
    ASSERT_TRUE(comes([&] { return rows("Documents WHERE type = 'Sale' AND submittedAt IS NOT NULL") == 1; }));
    EXPECT_EQ(rows("DocumentItems WHERE costPrice = 7"), 1) << "the catalogue's cost has taken its place";
}

TEST(Child, DISABLED_SellsWithoutEnd)
{
    ShopWithTill shop(childFolder());
    shop.openKitchen();
    const QString cash = shop.method("Cash").id;
    for (int sold = 0;; ++sold) {
        tell(QString::number(sold));
        const QString key = shop.bill()->key();
        shop.scanTea();
        shop.till->pay(cash);
        ASSERT_TRUE(comes([&] { return !shop.documents->till()->holds(key); }));
    }
}

TEST(Till, HasBookedWhatItSaysWheneverItIsKilled)
{
    const QTemporaryDir folder;
    QString database; // there is none until the first round has made it
    int sold = 0;
    for (int round = 0; round < 100; ++round) {
        SCOPED_TRACE(round);
        const auto isMoment = [&] { return round % 2 == 0 || isBeingWritten(database + "-wal"); };
        const int said = ChildProcess("Child.DISABLED_SellsWithoutEnd", folder.path()).killAfter(round * 7 % 50, isMoment).toInt();
        const ProgramFolders folders = ensureDataFolder(folder.path());
        database = posDatabasePath(folders.data, PosProfiles(folders.data).currentPos());
        const auto db = DatabaseService::openReadOnly(database);
        Statement row = db->selectWithArguments(R"(
            SELECT (SELECT count(*) FROM Documents WHERE type = 'Sale' AND submittedAt IS NOT NULL), (SELECT count(*) FROM Documents WHERE type = 'PaymentIn'),
                   (SELECT count(*) FROM DocumentItems), (SELECT count(*) FROM PaymentsDetails JOIN Payments ON Payments.id = paymentId), (SELECT max(number) FROM Documents),
                   (SELECT count(*) FROM KitchenTickets))");
        row.next();
        const int stored = int(row.integer(0));
        EXPECT_GE(stored, sold + said);
        EXPECT_LE(stored, sold + said + 1);
        for (int column = 1; column < 6; ++column)
            EXPECT_EQ(row.integer(column), stored) << column;
        sold = stored;
    }
    EXPECT_GT(sold, 0);
}

TEST_F(TillTest, SaysOnceWhyNoReceiptIsPrinted)
{
    const auto told = [this] {
        int times = 0;
        for (int row = 0; row < messages.rowCount(); ++row)
            for (const int role : messages.roleNames().keys())
                times += messages.data(messages.index(row), role) == qtTrId("no receipt without a print station");
        return times;
    };
    for (const int sale : {1, 2}) {
        scanTea();
        till->pay(method("Cash").id);
        ASSERT_TRUE(comes([&] { return rows("Documents WHERE type = 'Sale' AND submittedAt IS NOT NULL") == sale; }));
        if (sale == 1)
            ASSERT_TRUE(comes([&] { return told() == 1; }));
    }
    QTest::qWait(200);
    EXPECT_EQ(told(), 1);
}
