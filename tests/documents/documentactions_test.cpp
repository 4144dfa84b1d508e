#include "base/dateformat.h"
#include "documents/bills/lineeditor.h"
#include "documents/lists/documentactions.h"
#include "ledger/balances.h"
#include "ledger/figures.h"
#include "ledger/stock.h"
#include "records/documentfigures.h"
#include "session/navigation.h"
#include "testing/openshop.h"
#include <QSemaphore>

struct DocumentActionsTest : testing::Test, OpenShop
{
    Document save(const Document &document)
    {
        return run([=](DatabaseService &db) { return saveDocument(db, document); });
    }
    /// In cash, as at the till.
    PaidBill pay(const Document &sale)
    {
        return run([sale, by = Author(*session.user())](DatabaseService &db) {
            const Payment payment{{},
                                  figuresOf(sale).total,
                                  readRecords<PaymentMethod>(db, "WHERE title = 'Cash'").first(),
                                  readRecords<FundAccount>(db).first()};
            return payBill(db, sale, {payment}, by);
        });
    }

    DocumentActions actions;
};

TEST_F(DocumentActionsTest, BookNoMoneyWithoutAnAccount)
{
    const PaymentMethod giftCard =
        run([](DatabaseService &db) { return readRecords<PaymentMethod>(db, "WHERE title = 'Gift Card'").first(); });
    ASSERT_TRUE(giftCard.supportedFundAccounts.isEmpty());
    OpenDocument *voucher = documents->opened()->openNew(DocumentType::PaymentIn, QDateTime::currentDateTime());
    voucher->addPayment(mapOf(giftCard), {}, 25);
    actions.saveOpen(voucher);
    actions.confirmOpen(voucher);
    ASSERT_TRUE(comes([&] { return messages.rowCount() == 2; }));
    EXPECT_EQ(rows("Documents"), 0);

    voucher->setPaymentAccount(0, mapOf(run([](DatabaseService &db) { return readRecords<FundAccount>(db).first(); })));
    actions.confirmOpen(voucher);
    ASSERT_TRUE(comes([&] { return documents->opened()->count() == 0; }));
    EXPECT_EQ(rows("Documents WHERE submittedAt IS NOT NULL"), 1);
}

TEST_F(DocumentActionsTest, StoreWhatWasPressedBefore)
{
    const Item tea = add("Tea", 10);
    count(tea, 5);
    Document sale = newSale(tea);
    sale.client = run([](DatabaseService &db) { return insertRecord(db, Client{{}, "Ali"}); });
    OpenDocument *open = documents->opened()->open(save(sale));
    QSemaphore isFree;
    const auto press = [&](void (DocumentActions::*action)(OpenDocument *)) {
        holdDatabase(isFree);
        open->increase(open->lineAt(0)); // has to read whether there is another one
        (actions.*action)(open);
        isFree.release();
    };
    press(&DocumentActions::saveOpen);
    EXPECT_TRUE(comes([&] { return rows("DocumentItems WHERE quantity = 2") == 1; }));
    ASSERT_TRUE(comes([&] { return open->editable(); }));
    press(&DocumentActions::confirmOpen);
    ASSERT_TRUE(comes([&] { return rows("Documents WHERE type = 'Sale' AND submittedAt IS NOT NULL") == 1; }));
    EXPECT_EQ(rows("DocumentItems WHERE quantity = 3"), 1);
}

TEST_F(DocumentActionsTest, EditABillWhereItIsOpen)
{
    const Item tea = add("Tea", 10, [](Item &item) { item.isService = true; });
    scan(tea);
    ASSERT_EQ(quantities(), QList<double>{1});
    const Document known = bill()->document();
    bill()->replace(save(known)); // as after "confirm" for the kitchen
    const QString id = bill()->key();
    scan(tea);
    ASSERT_EQ(quantities(), QList<double>{2});
    documents->till()->openNew(DocumentType::Sale);
    ASSERT_TRUE(session.navigation()->open("documents"));

    actions.edit(id);
    ASSERT_TRUE(comes([&] { return bill()->key() == id; }));
    EXPECT_EQ(session.navigation()->section(), "posPage");
    EXPECT_EQ(documents->opened()->count(), 0) << "two versions of one bill";

    documents->till()->openNew(DocumentType::Sale);
    ASSERT_TRUE(session.navigation()->open("documents"));
    actions.confirm(id); // in the list: its money is still to be taken
    ASSERT_TRUE(comes([&] { return bill()->key() == id; }));
    EXPECT_EQ(session.navigation()->section(), "posPage");
    EXPECT_EQ(rows("Documents WHERE submittedAt IS NOT NULL"), 0);
}

TEST_F(DocumentActionsTest, ConfirmNothingThatNobodyOwes)
{
    const Item tea = add("Tea", 10);
    const QVariantMap ali = toJson(run([](DatabaseService &db) { return insertRecord(db, Client{{}, "Ali"}); })).toVariant().toMap();
    int confirmed = 0;
    answerTo = [](const QVariantMap &question) { return question.value("answers").toList().size() == 3 ? 1 : 0; }; // on a client's account
    for (const DocumentType type : {DocumentType::Sale, DocumentType::SaleReturn, DocumentType::PurchaseReturn}) {
        edit = {}; // whoever is asked for the client gives up
        const Document draft = save(newSale(tea, type));
        const int asked = dialogs;
        actions.confirm(draft.id);
        ASSERT_TRUE(comes([&] { return dialogs == asked + 1; }));
        EXPECT_EQ(rows("Documents WHERE submittedAt IS NOT NULL"), confirmed);
        edit = [ali](const Line &) { return ali; };
        actions.confirm(draft.id);
        ASSERT_TRUE(comes([&] { return rows("Documents WHERE submittedAt IS NOT NULL AND client IS NOT NULL") == confirmed + 1; }));
        ++confirmed;
    }
    OpenDocument *empty = documents->opened()->openNew(DocumentType::Sale, QDateTime::currentDateTime());
    actions.confirmOpen(empty);
    ASSERT_TRUE(comes([&] { return messages.rowCount() == 1; }));
    EXPECT_EQ(rows("Documents"), confirmed);
}

TEST_F(DocumentActionsTest, LetACopyBeOwedWhoseOriginalWasWronglyPaid)
{
    const Item tea = add("Tea", 10, [](Item &item) { item.isService = true; });
    const QString ali = run([](DatabaseService &db) { return insertRecord(db, Client{{}, "Ali"}); }).id;
    edit = [this, ali](const Line &) {
        return toJson(*run([ali](DatabaseService &db) { return readById<Client>(db, ali); })).toVariant().toMap();
    };
    answerTo = [](const QVariantMap &question) { return question.value("iconName") == "cash-register" ? 1 : 0; }; // on a client's account
    const Document sale = pay(newSale(tea)).bill;
    actions.copy(sale.id);
    ASSERT_TRUE(comes([&] { return documents->opened()->count() == 1; }));
    actions.confirmOpen(documents->opened()->current());
    ASSERT_TRUE(comes([&] { return documents->opened()->count() == 0; }));
    EXPECT_EQ(run([ali](DatabaseService &db) { return readClientBalances(db, {ali}); }).value(ali), -10);
    EXPECT_EQ(rows("Documents WHERE type = 'PaymentIn' AND deletedAt IS NULL"), 0);
}

TEST_F(DocumentActionsTest, TakeTheMoneyOfACopyAtTheTill)
{
    const Item tea = add("Tea", 10, [](Item &item) { item.isService = true; });
    const Document sale = pay(newSale(tea)).bill;
    actions.copy(sale.id);
    ASSERT_TRUE(comes([&] { return documents->opened()->count() == 1; }));
    OpenDocument *copy = documents->opened()->current();
    copy->increase(copy->lineAt(0));
    ASSERT_EQ(quantities(copy), QList<double>{2});
    const QString key = copy->key();
    actions.confirmOpen(copy);
    ASSERT_TRUE(comes([&] { return bill()->key() == key; }));
    EXPECT_EQ(documents->opened()->count(), 0);
    EXPECT_EQ(session.navigation()->section(), "posPage");
    EXPECT_EQ(quantities(), QList<double>{2});
    EXPECT_EQ(rows("Documents"), 2) << "the kitchen hears only of what is new at the till";

    // A stored draft comes with what was changed in it.
    Document draft = save(newSale(tea));
    actions.edit(draft.id);
    ASSERT_TRUE(comes([&] { return documents->opened()->count() == 1; }));
    OpenDocument *open = documents->opened()->current();
    open->increase(open->lineAt(0));
    ASSERT_EQ(quantities(open), QList<double>{2});
    actions.confirmOpen(open);
    ASSERT_TRUE(comes([&] { return bill()->key() == draft.id; }));
    EXPECT_EQ(quantities(), QList<double>{2});
    EXPECT_FALSE(bill()->changed());
}

TEST_F(DocumentActionsTest, AskNothingAboutACopyThatHasBeenClosed)
{
    Document loss = newSale(add("Tea", 10), DocumentType::Loss);
    loss.submittedAt = QDateTime::currentDateTime();
    actions.copy(save(loss).id);
    ASSERT_TRUE(comes([&] { return documents->opened()->count() == 1; }));
    QSemaphore isRead; // a long list, before the original
    session.worker().readOnDatabaseWorker([&](DatabaseService &) { isRead.acquire(); });
    actions.confirmOpen(documents->opened()->current());
    QTest::qWait(50);
    documents->opened()->close(documents->opened()->current()->key());
    QTest::qWait(50);
    isRead.release();
    QTest::qWait(50);
    EXPECT_TRUE(questions.isEmpty());
}

TEST_F(DocumentActionsTest, ReplaceTheOriginalAndNothingElse)
{
    Document loss = newSale(add("Tea", 10), DocumentType::Loss);
    loss.externalNumber = "R-7";
    loss.submittedAt = loss.date = loss.inventoryDate = QDateTime(QDate(2026, 5, 4), QTime(8, 0));
    loss = save(loss);
    const auto copy = [&](const QString &id) {
        const int open = documents->opened()->count();
        actions.copy(id);
        EXPECT_TRUE(comes([&] { return documents->opened()->count() == open + 1; }));
        return documents->opened()->current();
    };
    QPointer first = copy(loss.id), second = copy(loss.id); // pressed twice
    const QString corrected = first->key();
    actions.confirmOpen(first);
    ASSERT_TRUE(comes([&] { return !first; }));
    EXPECT_EQ(questions.first().value("entered").toInt(), 2) << "Enter deletes the original or counts both";
    EXPECT_EQ(rows("Documents WHERE deletedAt IS NULL"), 1);
    EXPECT_EQ(
        rows("Documents WHERE deletedAt IS NULL AND date > '2026-06' AND inventoryDate LIKE '2026-05-04%' AND externalNumber = 'R-7'"), 1)
        << "it is of today, and its goods have gone when they did";
    EXPECT_TRUE(comes([&] { return second->copyNote().isEmpty(); })) << "it stands beside nothing";
    first = copy(corrected); // and once more
    actions.confirmOpen(first);
    ASSERT_TRUE(comes([&] { return !first; }));
    EXPECT_EQ(rows("Documents WHERE deletedAt IS NULL"), 1);
    questions.clear();
    actions.confirmOpen(second);
    ASSERT_TRUE(comes([&] { return !second; }));
    EXPECT_EQ(rows("Documents WHERE deletedAt IS NULL"), 2) << "another document was deleted";
    ASSERT_FALSE(questions.isEmpty());
    EXPECT_FALSE(questions.first().value("detail").toString().isEmpty()) << "nobody is told that both copies count";
    questions.clear();
    actions.restore(loss.id);
    ASSERT_TRUE(comes([&] { return rows("Documents WHERE deletedAt IS NULL") == 3; }));
    ASSERT_EQ(questions.size(), 1) << "nobody is told that its copies count";
    EXPECT_EQ(questions.first().value("entered").toInt(), 1) << "Enter counts both";
}

/// A document of each kind, copied and confirmed in its place.
struct CopiedDocument : DocumentActionsTest
{
    /// As if it had been confirmed then.
    Document book(DocumentType type, const QDateTime &then)
    {
        Document document = newSale(tea, type);
        document.client = ali;
        if (rulesOf(type).isVoucher()) {
            document.lines.clear();
            document.payments = {run([](DatabaseService &db) {
                return Payment{
                    {}, 10, readRecords<PaymentMethod>(db, "WHERE title = 'Cash'").first(), readRecords<FundAccount>(db).first()};
            })};
        }
        document.submittedAt = QDateTime::currentDateTime();
        document = save(document);
        run([&](DatabaseService &db) {
            db.execute("UPDATE Documents SET date = ?1, submittedAt = ?1, inventoryDate = ?1 WHERE id = ?2", then, document.id);
            return 0;
        });
        return document;
    }
    OpenDocument *copy(const Document &original)
    {
        actions.copy(original.id);
        EXPECT_TRUE(comes([&] { return documents->opened()->count() == 1; }));
        OpenDocument *copy = documents->opened()->current();
        EXPECT_TRUE(comes([&] { return copy->copyNote().isEmpty() == original.deletedAt.isValid(); }));
        questions.clear();
        return copy;
    }
    void confirm(OpenDocument *open)
    {
        actions.confirmOpen(open);
        ASSERT_TRUE(comes([&] { return documents->opened()->count() == 0; }));
    }
    void remove(Document &document)
    {
        document.deletedAt = QDateTime::currentDateTime();
        run([&](DatabaseService &db) {
            markDeleted(db, {document.id});
            return 0;
        });
    }
    void endShift(const QDateTime &end)
    {
        run([&](DatabaseService &db) { return insertRecord(db, Shift{{}, ++shifts, "x", end}); });
    }

    const Item tea = add("Tea", 10, [](Item &item) { item.isService = true; });
    const Client ali = run([](DatabaseService &db) { return insertRecord(db, Client{{}, "Ali"}); });
    const QDateTime today = QDateTime::currentDateTime(), morning{today.date().addDays(-40), QTime(10, 0)};
    int shifts = 0;
};

TEST_F(CopiedDocument, SaysOnWhichDayItCounts)
{
    struct Case
    {
        const char *name;
        DocumentType type;
        bool isOfToday, isDeleted, isPicked, isNamed;
    };
    for (const Case &one : std::initializer_list<Case>{
             {"a bill", DocumentType::Sale, false, false, false, true},
             {"a payment", DocumentType::PaymentIn, false, false, false, true},
             {"a deleted bill", DocumentType::Sale, false, true, false, true},
             {"a bill of today", DocumentType::Sale, true, false, false, false},
             {"a bill whose day was picked", DocumentType::Sale, false, false, true, false},
             {"goods, which move when they did", DocumentType::Loss, false, false, false, false},
         }) {
        SCOPED_TRACE(one.name);
        Document original = book(one.type, one.isOfToday ? today : morning);
        if (one.isDeleted)
            remove(original);
        OpenDocument *corrected = copy(original);
        if (one.isPicked)
            corrected->setDate(morning.addSecs(7200));
        confirm(corrected);
        const QString said = questions.first().value("detail").toString();
        EXPECT_EQ(said.contains(formatDateTime(today, "en", "yMMMMd")), one.isNamed) << said.toStdString();
    }
}

TEST_F(CopiedDocument, StaysInItsShiftWhereItsDayWasPicked)
{
    const QDateTime noon = morning.addSecs(7200), evening = morning.addSecs(36000);
    endShift(noon);
    endShift(evening);
    const auto shiftOf = [&](const QString &id) {
        return run([&](DatabaseService &db) {
            for (const Shift &shift : readRecords<Shift>(db, "ORDER BY endDate"))
                if (readDocumentIds(db, documentsOfShift(shift.endDate)).contains(id))
                    return shift.number.value_or(0);
            return 0;
        });
    };
    const auto correct = [&](const Document &original, const std::function<void(OpenDocument *)> &change) {
        OpenDocument *corrected = copy(original);
        const QString id = corrected->key();
        change(corrected);
        confirm(corrected);
        return shiftOf(id);
    };
    const auto pick = [&](OpenDocument *copy) { copy->setDate(evening); };
    const auto isTold = [this] {
        return questions.first().value("detail").toString().contains(qtTrId("figures of a closed shift will change"));
    };
    constexpr int open = 0;

    EXPECT_EQ(correct(book(DocumentType::Sale, morning), pick), 1) << "the evening has its sale";
    EXPECT_TRUE(isTold());
    EXPECT_EQ(correct(book(DocumentType::PaymentIn, evening.addSecs(-1)), pick), 2);
    EXPECT_TRUE(isTold());
    EXPECT_EQ(correct(book(DocumentType::Sale, morning), [](OpenDocument *) {}), open);
    EXPECT_EQ(correct(book(DocumentType::Sale, morning), [&](OpenDocument *copy) { copy->setDate(evening.addDays(1)); }), open);

    Document deleted = book(DocumentType::Sale, morning);
    remove(deleted);
    EXPECT_EQ(correct(deleted, pick), open) << "it has left its shift, and nobody is told that another one comes there";
    deleted = book(DocumentType::Sale, morning);
    EXPECT_EQ(correct(deleted,
                      [&](OpenDocument *copy) {
                          pick(copy);
                          remove(deleted);
                      }),
              1);
    EXPECT_TRUE(isTold());

    const Document early = book(DocumentType::Sale, QDateTime::currentDateTime());
    endShift(QDateTime::currentDateTime());
    EXPECT_EQ(correct(early, [](OpenDocument *) {}), open) << "it is of the same day, but nobody has picked that";
    const QString id = book(DocumentType::Sale, morning).id;
    const Document kept = copyOf(run([id](DatabaseService &db) { return readDocuments(db, {id}).first(); }), evening);
    documents->opened()->open(kept); // saved on that evening
    confirm(documents->opened()->current());
    EXPECT_EQ(shiftOf(kept.key), open);
}

TEST_F(CopiedDocument, MovesItsGoodsWithTheOriginalWhoseDayWasPicked)
{
    const Item rice = add("Rice", 10);
    Document counted = newSale(rice, DocumentType::Inventory), sold = newSale(rice);
    for (Document *document : {&counted, &sold}) {
        document->lines.first().inventory.id = session.settings().defaultInventory;
        document->date = document->submittedAt = document->inventoryDate = document == &counted ? morning : morning.addSecs(3600);
        *document = save(*document);
    }
    OpenDocument *corrected = copy(counted);
    corrected->increase(corrected->lineAt(0));
    ASSERT_EQ(quantities(corrected), QList<double>{2});
    corrected->setDate(morning.addSecs(7200));
    confirm(corrected);
    EXPECT_EQ(run([&](DatabaseService &db) { return readTotalStock(db, {rice.id}).value(rice.id); }), 1)
        << "what was sold on that day is there again";
}

TEST_F(DocumentActionsTest, DeleteTheMoneyOfASaleWithIt)
{
    const Item tea = add("Tea", 10, [](Item &item) { item.isService = true; });
    const auto deleted = [&] { return rows("Documents WHERE deletedAt IS NOT NULL"); };
    const PaidBill first = pay(newSale(tea)), second = pay(newSale(tea));
    actions.remove(first.bill.id);
    ASSERT_TRUE(comes([&] { return deleted() == 2; }));
    EXPECT_EQ(questions.size(), 2);
    actions.restore(first.bill.id);
    ASSERT_TRUE(comes([&] { return deleted() == 0; }));

    // Its shift is closed, and the money stays.
    run([](DatabaseService &db) {
        Shift shift;
        shift.endDate = QDateTime::currentDateTime();
        return insertRecord(db, shift);
    });
    questions.clear();
    answerTo = [this](const QVariantMap &) { return questions.size() == 2 ? 1 : 0; };
    actions.remove(second.bill.id);
    ASSERT_TRUE(comes([&] { return deleted() == 1; }));
    EXPECT_FALSE(questions[0].value("detail").toString().isEmpty()) << "figures that were printed change without a word";
    questions.clear();
    answerTo = {};
    actions.erase(second.bill.id); // the last moment in which somebody knows what it has paid
    ASSERT_TRUE(comes([&] { return rows("Documents") == 2; }));
    EXPECT_EQ(questions.size(), 2);
    EXPECT_EQ(deleted(), 0);
}

/// Each way ends with what there would be without the mistake: 15 pieces for 6 and 20 for 5.5.
TEST_F(DocumentActionsTest, ForgetWhatAWrongPurchaseHasCost)
{
    double proposed = 0;
    QObject::connect(&forms, &Forms::requested, &forms, [&](int, const QUrl &, const QVariant &properties) {
        if (const QVariantList items = properties.toMap().value("items").toList(); !items.isEmpty())
            proposed = items.first().toMap().value("averageCost").toDouble();
    });
    const auto apply = [&](const Item &item) { // what is proposed
        ASSERT_TRUE(comes([&] { return proposed != 0; }));
        run([&](DatabaseService &db) {
            db.execute("UPDATE Items SET costPrice = ? WHERE id = ?", std::exchange(proposed, 0), item.id);
            return 0;
        });
    };
    const auto purchaseOf = [&](const Item &item, double price) {
        Document purchase = newSale(item, DocumentType::Purchase);
        purchase.client = run([](DatabaseService &db) { return readRecords<Client>(db).value(0); });
        ItemPrice cost;
        cost.value = price;
        purchase.lines.first().price = cost;
        purchase.lines.first().quantity = 20;
        purchase.lines.first().inventory.id = session.settings().defaultInventory;
        return purchase;
    };
    run([](DatabaseService &db) { return insertRecord(db, Client{{}, "Supplier"}); });
    enum Way { CopiedFirst, DeletedFirst, Replaced };
    for (const Way way : {CopiedFirst, DeletedFirst, Replaced}) {
        SCOPED_TRACE(way);
        const Item tea = add("Tea " + QString::number(way), 12, [](Item &item) { item.costPrice = 6; });
        count(tea, 15);
        answerTo = [way](const QVariantMap &question) { return question.value("answers").toList().size() == 3 && way != Replaced ? 1 : 0; };
        const auto confirm = [&](const Document &purchase) {
            actions.confirmOpen(documents->opened()->open(purchase));
            ASSERT_TRUE(comes([&] { return documents->opened()->count() == 0; }));
            apply(tea);
        };
        const auto remove = [&](const QString &id) {
            actions.remove(id);
            apply(tea);
        };
        const Document wrong = purchaseOf(tea, 55);
        confirm(wrong);
        if (way == DeletedFirst)
            remove(wrong.key);
        actions.copy(wrong.key);
        ASSERT_TRUE(comes([&] { return documents->opened()->count() == 1; }));
        OpenDocument *copy = documents->opened()->current();
        edit = [](Line line) {
            ItemPrice cost = *line.price;
            cost.value = 5.5;
            line.price = cost;
            return QVariant::fromValue(line);
        };
        copy->editLine(copy->lineAt(0));
        ASSERT_EQ(quantities(copy), QList<double>{20});
        edit = {};
        actions.confirmOpen(copy);
        ASSERT_TRUE(comes([&] { return documents->opened()->count() == 0; }));
        apply(tea);
        if (way == CopiedFirst)
            remove(wrong.key);
        EXPECT_EQ(run([&](DatabaseService &db) { return readById<Item>(db, tea.id)->costPrice; }), 5.714);
        EXPECT_EQ(run([&](DatabaseService &db) { return readStock(db, session.settings().defaultInventory, {tea.id}).value(tea.id); }), 35);
    }
}

TEST_F(DocumentActionsTest, LetWhoMayDeleteNothingTypeADeletedPurchaseAnew)
{
    const Item tea = add("Tea", 10);
    Document purchase = newSale(tea, DocumentType::Purchase);
    purchase.lines.first().inventory.id = session.settings().defaultInventory;
    purchase.submittedAt = purchase.date = QDateTime::currentDateTime();
    purchase = save(purchase);
    QTest::qWait(2);
    Document counted = newSale(tea, DocumentType::Inventory);
    counted.lines.first().inventory.id = session.settings().defaultInventory;
    counted.submittedAt = QDateTime::currentDateTime();
    save(counted);
    run([&](DatabaseService &db) {
        markDeleted(db, {purchase.id});
        return 0;
    });
    signInCashier({PermissionKey::canShowDocuments, PermissionKey::canAddDocuments, PermissionKey::canConfirmDocuments});
    actions.copy(purchase.id);
    ASSERT_TRUE(comes([&] { return documents->opened()->count() == 1; }));
    actions.confirmOpen(documents->opened()->current());
    ASSERT_TRUE(comes([&] { return documents->opened()->count() == 0; }));
    EXPECT_EQ(run([&](DatabaseService &db) { return readTotalStock(db, {tea.id}).value(tea.id); }), 1) << "the count knew of it already";
}

TEST_F(DocumentActionsTest, PayAnExpenseByTheCopyThatReplacesItsPayment)
{
    const auto [cash, drawer] = run([](DatabaseService &db) {
        return std::pair(readRecords<PaymentMethod>(db, "WHERE title = 'Cash'").first(), readRecords<FundAccount>(db).first());
    });
    const auto book = [&](DocumentType type, double value) {
        Document voucher = newDocument(type, Author(*session.user()), QDateTime::currentDateTime());
        voucher.payments = {Payment{{}, value, cash, drawer}};
        voucher.submittedAt = voucher.date;
        return save(voucher);
    };
    book(DocumentType::PaymentIn, 110);
    const Document rent = book(DocumentType::PaymentOut, 100);
    run([&](DatabaseService &db) {
        return insertRecord(db, Expense{{}, "Rent", rent.id, {}, {}, {}, QDateTime::currentDateTime(), *session.user()});
    });
    actions.copy(rent.id);
    ASSERT_TRUE(comes([&] { return documents->opened()->count() == 1; }));
    OpenDocument *copy = documents->opened()->current();
    copy->setPaymentValue(0, 110);
    actions.confirmOpen(copy);
    ASSERT_TRUE(comes([&] { return documents->opened()->count() == 0; }));
    EXPECT_TRUE(questions.first().value("detail").toString().contains("Rent"));
    EXPECT_EQ(questions.size(), 2) << "the money of the original is there again";
    EXPECT_EQ(rows("Documents WHERE deletedAt IS NOT NULL"), 1);
    EXPECT_EQ(rows("Expenses e JOIN Payments p ON p.voucherId = e.voucher WHERE value = 110"), 1) << "profit knows no rent";

    const QString wrong = run([](DatabaseService &db) {
        const Document payment = readRecords<Document>(db, "WHERE type = 'PaymentOut' AND deletedAt IS NULL").first();
        markDeleted(db, {payment.id});
        return payment.id;
    });
    signInCashier({PermissionKey::canShowDocuments, PermissionKey::canAddDocuments, PermissionKey::canConfirmDocuments});
    actions.copy(wrong);
    ASSERT_TRUE(comes([&] { return documents->opened()->count() == 1; }));
    documents->opened()->current()->setPaymentValue(0, 120);
    actions.confirmOpen(documents->opened()->current());
    ASSERT_TRUE(comes([&] { return documents->opened()->count() == 0; }));
    EXPECT_EQ(rows("Expenses e JOIN Payments p ON p.voucherId = e.voucher WHERE value = 120"), 1)
        << "who may delete nothing was asked in vain";
}

TEST_F(DocumentActionsTest, CorrectThePaymentOfAnExpenseInOneStep)
{
    const auto [cash, safe] = run([](DatabaseService &db) {
        return std::pair(readRecords<PaymentMethod>(db, "WHERE title = 'Cash'").first(),
                         readRecords<FundAccount>(db, "WHERE title = 'Main Safe'").first());
    });
    const auto book = [&](DocumentType type, double value) {
        Document voucher = newDocument(type, Author(*session.user()), QDateTime::currentDateTime());
        voucher.payments = {Payment{{}, value, cash, safe}};
        voucher.submittedAt = voucher.date;
        return save(voucher);
    };
    book(DocumentType::PaymentIn, 110);
    const Document rent = book(DocumentType::PaymentOut, 100);
    const Shift shift{{}, 1, "x", QDateTime::currentDateTime()};
    run([&](DatabaseService &db) {
        insertRecord(db, shift);
        return insertRecord(db, Expense{{}, "Rent", rent.id, {}, {}, {}, QDateTime::currentDateTime(), *session.user()});
    });
    OpenDocument *payment = documents->opened()->openNew(DocumentType::PaymentOut, QDateTime::currentDateTime());
    payment->correct(rent.id);
    ASSERT_TRUE(comes([&] { return payment->total() == 100; }));
    EXPECT_FALSE(payment->changed()) << "who leaves at once is asked what becomes of his changes";
    payment->setPaymentValue(0, 110);
    EXPECT_TRUE(payment->changed());
    answer = 1;
    actions.confirmOpen(payment);
    ASSERT_TRUE(comes([&] { return questions.size() == 1; }));
    EXPECT_EQ(questions.first().value("detail").toString(), qtTrId("figures of a closed shift will change"));
    QTest::qWait(20);
    EXPECT_EQ(rows("Documents"), 2);
    answer = 0;
    actions.confirmOpen(payment);
    ASSERT_TRUE(comes([&] { return documents->opened()->count() == 0; }));
    EXPECT_EQ(questions.size(), 3) << "the safe has the money of the wrong payment again, and nobody wants both";
    EXPECT_EQ(rows("Expenses e JOIN Payments p ON p.voucherId = e.voucher WHERE value = 110"), 1);
    EXPECT_EQ(run([](DatabaseService &db) { return readFundBalances(db); }).value(safe.id), 0);
    DocumentFilter closed;
    closed.shiftEnd = shift.endDate;
    const auto [spent, moved] =
        run([closed](DatabaseService &db) { return std::pair(readSpentMoney(db, closed), readDocumentFigures(db, closed)); });
    ASSERT_EQ(spent.size(), 1) << "its day has the expense, and its shift has not";
    EXPECT_EQ(spent.first().value, 110);
    EXPECT_EQ(moved.size(), 2);
}

TEST_F(DocumentActionsTest, PayAsTheShopDoesUntilSomebodyChooses)
{
    const auto method = [this](const char *title) {
        return mapOf(
            run([title](DatabaseService &db) { return readRecords<PaymentMethod>(db, "WHERE title = ?", QString(title)).first(); }));
    };
    const auto paid = [](const OpenDocument *voucher) {
        QStringList paid;
        for (const Payment &payment : voucher->document().payments)
            paid.append(QStringLiteral("%1 %2 %3").arg(payment.method.title, payment.fundAccount.title).arg(payment.value));
        return paid;
    };
    Settings settings = session.settings();
    settings.defaultFundAccount =
        run([](DatabaseService &db) { return readRecords<FundAccount>(db, "WHERE title = 'Main Safe'").first(); }).id;
    session.setSettings(settings);
    OpenDocument *voucher = documents->opened()->openNew(DocumentType::PaymentIn, QDateTime::currentDateTime());
    voucher->payAsUsual();
    ASSERT_TRUE(comes([&] { return paid(voucher) == QStringList("Cash Main Safe 0"); }));
    voucher->setPaymentValue(0, 50);
    EXPECT_EQ(messages.rowCount(), 0) << "nobody has chosen anything";
    voucher->payBy(method("Credit Card"));
    EXPECT_EQ(paid(voucher), QStringList("Credit Card Bank Account 50"));
    ASSERT_EQ(messages.rowCount(), 1) << "who pays a part by each has lost the cash";
    EXPECT_TRUE(messages.index(0).data(messages.roleNames().key("message")).toString().contains(qtTrId("Cash")));
    voucher->payBy(method("Cash"));
    EXPECT_EQ(paid(voucher), (QStringList{"Credit Card Bank Account 50", "Cash Main Safe 0"})) << "that one was chosen";

    OpenDocument *same = documents->opened()->openNew(DocumentType::PaymentIn, QDateTime::currentDateTime());
    same->payAsUsual();
    ASSERT_TRUE(comes([&] { return paid(same).size() == 1; }));
    same->payBy(method("Cash"));
    EXPECT_EQ(paid(same), QStringList("Cash Main Safe 0"));
    EXPECT_EQ(messages.rowCount(), 1) << "nothing has gone";

    OpenDocument *stored = documents->opened()->openNew(DocumentType::PaymentIn, QDateTime::currentDateTime());
    stored->payAsUsual();
    ASSERT_TRUE(comes([&] { return paid(stored).size() == 1; }));
    stored->setPaymentValue(0, 50);
    actions.saveOpen(stored);
    ASSERT_TRUE(comes([&] { return stored->stored() && !stored->busy(); }));
    stored->payBy(method("Credit Card"));
    EXPECT_EQ(paid(stored).size(), 2) << "what was saved has gone";

    run([](DatabaseService &db) {
        db.execute("UPDATE PaymentMethods SET enabled = 0 WHERE title = 'Cash'");
        return 0;
    });
    OpenDocument *unprepared = documents->opened()->openNew(DocumentType::PaymentIn, QDateTime::currentDateTime());
    unprepared->payAsUsual();
    QTest::qWait(50);
    EXPECT_EQ(paid(unprepared), QStringList()) << "that method is no longer in use";
}

TEST_F(DocumentActionsTest, PayABillByTheCopyThatReplacesItsPayment)
{
    Document tea = newSale(add("Tea", 10, [](Item &item) { item.isService = true; }));
    tea.client = run([](DatabaseService &db) { return insertRecord(db, Client{{}, "Ali"}); });
    const PaidBill sale = pay(tea);
    const auto putRight = [&](const QString &payment, double value) { // what is left to pay of the sale then
        actions.copy(payment);
        EXPECT_TRUE(comes([&] { return documents->opened()->count() == 1; }));
        const QString copy = documents->opened()->current()->key();
        documents->opened()->current()->setPaymentValue(0, value);
        actions.confirmOpen(documents->opened()->current());
        EXPECT_TRUE(comes([&] { return documents->opened()->count() == 0; }));
        EXPECT_EQ(rows("Documents WHERE deletedAt IS NULL"), 2);
        return std::pair(copy, run([&](DatabaseService &db) { return unpaidOf(readDocuments(db, {sale.bill.id}).first()); }));
    };
    const auto [second, unpaid] = putRight(sale.voucher->id, 4);
    EXPECT_EQ(unpaid, 6);
    EXPECT_EQ(questions.size(), 2) << "the bill was to go with the mistake in its payment";
    run([&](DatabaseService &db) {
        markDeleted(db, {second});
        return 0;
    });
    EXPECT_EQ(putRight(second, 10).second, 0) << "the mistake was deleted before";
    questions.clear();
    actions.copy(sale.bill.id);
    ASSERT_TRUE(comes([&] { return documents->opened()->count() == 1; }));
    actions.confirmOpen(documents->opened()->current());
    ASSERT_TRUE(comes([&] { return documents->opened()->count() == 0; }));
    EXPECT_TRUE(questions.first().value("detail").toString().contains("10")) << questions.first().value("detail").toString().toStdString();
}

TEST_F(DocumentActionsTest, CountWhatIsThereWhenItIsConfirmed)
{
    const Item tea = add("Tea", 10);
    count(tea, 8);
    actions.openNew("Inventory");
    ASSERT_TRUE(comes([&] { return documents->opened()->count() == 1; }));
    OpenDocument *counting = documents->opened()->current();
    documents->opened()->addItem(weighed(tea, 1));
    ASSERT_EQ(quantities(counting).size(), 1);
    const auto type = [&](OpenDocument *counting, double quantity) {
        edit = [quantity](Line line) {
            line.quantity = quantity;
            return QVariant::fromValue(line);
        };
        counting->editLine(counting->lineAt(0));
        EXPECT_EQ(quantities(counting), QList<double>{quantity});
    };
    type(counting, 8);
    QTest::qWait(5); // the sale is another moment
    sell({tea, tea});

    answer = 1; // "correct the quantities"
    actions.confirmOpen(counting);
    ASSERT_TRUE(comes([&] { return questions.size() == 1; }));
    EXPECT_TRUE(questions[0].value("detail").toString().contains("Tea")) << "what was sold meanwhile has no name";
    type(counting, 6);
    actions.saveOpen(counting);
    ASSERT_TRUE(comes([&] { return counting->stored() && !counting->busy(); }));
    const QString draft = counting->key();
    documents->opened()->close(draft); // as for the night
    answer = 0;
    actions.confirm(draft);
    ASSERT_TRUE(comes([&] { return rows("Documents WHERE type = 'Inventory' AND submittedAt IS NOT NULL") == 2; }));
    EXPECT_EQ(questions.size(), 2) << "what is corrected was asked about";
    const auto stock = [&] {
        return run([&](DatabaseService &db) { return readStock(db, session.settings().defaultInventory, {tea.id}).value(tea.id); });
    };
    EXPECT_EQ(stock(), 6);

    // A copy says what was there when its original was counted.
    actions.copy(run([](DatabaseService &db) {
        Statement first = db.selectWithArguments("SELECT id FROM Documents WHERE type = 'Inventory' ORDER BY date LIMIT 1");
        return first.next() ? first.text(0) : QString();
    }));
    ASSERT_TRUE(comes([&] { return documents->opened()->count() == 1; }));
    OpenDocument *copy = documents->opened()->current();
    sell({tea});
    answerTo = [this](const QVariantMap &question) { return question.value("answers").toList().size() == 3 ? 1 : answer; }; // both count
    answer = 1;
    actions.confirmOpen(copy);
    ASSERT_TRUE(comes([&] { return questions.size() == 4; }));
    EXPECT_TRUE(questions[3].value("detail").toString().contains("-3"));
    type(copy, 5);
    answer = 0;
    actions.confirmOpen(copy);
    ASSERT_TRUE(comes([&] { return documents->opened()->count() == 0; }));
    EXPECT_EQ(stock(), 5) << "what was sold before the copy was confirmed is sold once more";

    OpenDocument *early = documents->opened()->openNew(DocumentType::Inventory, QDateTime::currentDateTime());
    early->setInventoryDate(QDateTime::currentDateTime().addSecs(3600));
    const QDateTime moment = early->inventoryDate().toDateTime();
    EXPECT_LE(moment, QDateTime::currentDateTime()) << "counted before it is there";
    EXPECT_EQ(moment.toMSecsSinceEpoch() % 60000, 0) << "another one than its field shows";
}

TEST_F(DocumentActionsTest, CountForTheDayThatIsChosen)
{
    const QDateTime now = QDateTime::currentDateTime(), yesterday = now.addDays(-1), evening(yesterday.date(), QTime(23, 59));
    const Item tea = add("Tea", 10);
    sell({tea});
    for (const auto type : {DocumentType::Inventory, DocumentType::Loss, DocumentType::Purchase}) {
        OpenDocument *document = documents->opened()->openNew(type, now);
        const bool follows = !document->isBill(); // its goods may come later than the bill
        document->setDate(yesterday);
        EXPECT_EQ(document->inventoryDate().toDateTime(), follows ? evening : QDateTime());
        document->setDate(now);
        EXPECT_FALSE(document->inventoryDate().isValid()) << "half of a mistake stays";
        document->setInventoryDate(evening.addSecs(-3600));
        document->setDate(yesterday);
        EXPECT_EQ(document->inventoryDate().toDateTime(), evening.addSecs(-3600)) << "what somebody has chosen is lost";
        document->setInventoryDate({});
        documents->opened()->close(document->key());
    }
    OpenDocument *counting = documents->opened()->openNew(DocumentType::Inventory, now);
    documents->opened()->addItem(weighed(tea, 1));
    ASSERT_EQ(quantities(counting).size(), 1);
    edit = [](Line line) {
        line.quantity = 84;
        return QVariant::fromValue(line);
    };
    counting->editLine(counting->lineAt(0));
    EXPECT_EQ(quantities(counting), QList<double>{84});
    counting->setDate(yesterday);
    actions.confirmOpen(counting);
    ASSERT_TRUE(comes([&] { return documents->opened()->count() == 0; }));
    EXPECT_EQ(run([&](DatabaseService &db) { return readStock(db, session.settings().defaultInventory, {tea.id}).value(tea.id); }), 83);
}

TEST_F(DocumentActionsTest, SayWhatAClientOwesWhileAVoucherIsOpen)
{
    const Item tea = add("Tea", 10);
    const Client mona = run([](DatabaseService &db) {
        Client client;
        client.name = "Mona";
        return insertRecord(db, client);
    });
    OpenDocument *voucher = documents->opened()->openNew(DocumentType::PaymentIn, QDateTime::currentDateTime());
    voucher->setClient(mapOf(mona));
    const auto says = [&](double balance) { return comes([&] { return voucher->property("clientBalance") == QVariant(balance); }); };
    EXPECT_TRUE(says(0));
    Document sale = newSale(tea);
    sale.client = mona;
    sale.submittedAt = QDateTime::currentDateTime();
    documents->saveDocument(sale);
    EXPECT_TRUE(says(-10));
    Document paid = newDocument(DocumentType::PaymentIn, sale.by, sale.submittedAt);
    paid.client = mona;
    paid.submittedAt = sale.submittedAt;
    paid.payments = {run([](DatabaseService &db) {
        return Payment{{}, 10, readRecords<PaymentMethod>(db, "WHERE title = 'Cash'").first(), readRecords<FundAccount>(db).first()};
    })};
    documents->saveDocument(paid);
    EXPECT_TRUE(says(0));
}

TEST_F(DocumentActionsTest, TellWhatWasSoldBetweenTwoPartsOfACount)
{
    const Item tea = add("Tea", 10, [](Item &item) { item.editOnSelection = true; });
    count(tea, 8);
    OpenDocument *counting = documents->opened()->openNew(DocumentType::Inventory, QDateTime::currentDateTime());
    edit = [](Line line) {
        line.quantity = 4;
        return QVariant::fromValue(line);
    };
    documents->opened()->addItem(weighed(tea, 1));
    EXPECT_EQ(quantities(counting), QList<double>{4});
    QTest::qWait(5); // the sale is another moment
    sell({tea});
    documents->opened()->addItem(weighed(tea, 1));
    EXPECT_EQ(quantities(counting), QList<double>{8});
    answer = 1;
    actions.confirmOpen(counting);
    ASSERT_TRUE(comes([&] { return questions.size() == 1; }));
    EXPECT_TRUE(questions[0].value("detail").toString().contains("-1"));

    edit = [](const Line &line) { return QVariant::fromValue(line); };
    counting->editLine(counting->lineAt(0));
    EXPECT_EQ(quantities(counting), QList<double>{8});
    actions.confirmOpen(counting);
    ASSERT_TRUE(comes([&] { return questions.size() == 2; }));
    EXPECT_FALSE(questions[1].value("detail").toString().contains("-1")) << "what was counted again is asked about again";
}

TEST_F(DocumentActionsTest, AskNothingAboutWhatWasThereWhenTheClockWasPutBack)
{
    const Item tea = add("Tea", 10);
    count(tea, 8);
    run([](DatabaseService &db) {
        for (const char *column : {"date", "submittedAt", "inventoryDate"})
            db.execute(QByteArray("UPDATE Documents SET ") + column + " = strftime('%Y-%m-%dT%H:%M:%f', " + column + ", '+1 year')");
        return 0;
    });
    OpenDocument *counting = documents->opened()->openNew(DocumentType::Inventory, QDateTime::currentDateTime());
    edit = [](Line line) {
        line.quantity = 7;
        return QVariant::fromValue(line);
    };
    documents->opened()->addItem(weighed(tea, 1));
    ASSERT_EQ(quantities(counting).size(), 1);
    counting->editLine(counting->lineAt(0));
    EXPECT_EQ(quantities(counting), QList<double>{7});
    answer = 0;
    actions.confirmOpen(counting);
    ASSERT_TRUE(comes([&] { return documents->opened()->count() == 0; }));
    EXPECT_EQ(questions.size(), 1) << questions[0].value("detail").toString().toStdString();
    EXPECT_EQ(run([&](DatabaseService &db) { return readStock(db, session.settings().defaultInventory, {tea.id}).value(tea.id); }), 7);
}

TEST_F(DocumentActionsTest, CorrectACountThatAClockAheadHasDated)
{
    const Item tea = add("Tea", 10);
    count(tea, 8);
    const QString wrong = run([](DatabaseService &db) {
        for (const char *column : {"date", "submittedAt", "inventoryDate"})
            db.execute(QByteArray("UPDATE Documents SET ") + column + " = strftime('%Y-%m-%dT%H:%M:%f', " + column + ", '+1 year')");
        return readRecords<Document>(db).first().id;
    });
    sell({tea});
    actions.copy(wrong);
    ASSERT_TRUE(comes([&] { return documents->opened()->count() == 1; }));
    OpenDocument *copy = documents->opened()->current();
    copy->increase(copy->lineAt(0));
    answer = 0;
    actions.confirmOpen(copy);
    ASSERT_TRUE(comes([&] { return documents->opened()->count() == 0; }));
    EXPECT_EQ(run([&](DatabaseService &db) { return readStock(db, session.settings().defaultInventory, {tea.id}).value(tea.id); }), 8);
    EXPECT_EQ(rows("Documents WHERE deletedAt IS NULL AND date > strftime('%Y-%m-%dT%H:%M:%f', 'now', 'localtime')"), 0);
}

TEST_F(DocumentActionsTest, AskBeforeAnAccountGivesMoreThanItHas)
{
    const auto [cash, drawer] = run([](DatabaseService &db) {
        return std::pair(readRecords<PaymentMethod>(db, "WHERE title = 'Cash'").first(), readRecords<FundAccount>(db).first());
    });
    OpenDocument *in = documents->opened()->openNew(DocumentType::PaymentIn, QDateTime::currentDateTime());
    in->addPayment(mapOf(cash), mapOf(drawer), 100);
    actions.confirmOpen(in);
    ASSERT_TRUE(comes([&] { return documents->opened()->count() == 0; }));

    OpenDocument *out = documents->opened()->openNew(DocumentType::PaymentOut, QDateTime::currentDateTime());
    out->addPayment(mapOf(cash), mapOf(drawer), 100.5);
    answer = 1;
    questions.clear();
    actions.confirmOpen(out);
    ASSERT_TRUE(comes([&] { return questions.size() == 1; }));
    EXPECT_TRUE(questions[0].value("text").toString().contains("100.5"));
    QTest::qWait(20);
    EXPECT_EQ(documents->opened()->count(), 1);
    answer = 0;
    out->setPaymentValue(0, 100);
    actions.confirmOpen(out);
    ASSERT_TRUE(comes([&] { return documents->opened()->count() == 0; }));
    EXPECT_EQ(questions.size(), 2) << "all that is there was asked about";
}

TEST_F(DocumentActionsTest, StoreNothingWithoutTheRightTo)
{
    const Item tea = add("Tea", 10);
    const Document draft = save(newSale(tea));
    const auto isRefused = [&](const Document &document, const std::optional<Document> &loaded = {}) {
        std::optional<bool> refused;
        documents->saveDocument(document, loaded)
            .then([&](const Document &) { refused = false; }, [&](const std::exception &) { refused = true; });
        EXPECT_TRUE(comes([&] { return refused.has_value(); }));
        return *refused;
    };
    signInCashier({PermissionKey::canAddDocuments});
    Document changed = draft, confirmed = newSale(tea);
    changed.title = "mine";
    confirmed.submittedAt = QDateTime::currentDateTime();
    EXPECT_FALSE(isRefused(newSale(tea)));
    EXPECT_TRUE(isRefused(confirmed));
    EXPECT_TRUE(isRefused(changed, draft));
    scan(tea); // selling takes no right
    ASSERT_EQ(quantities(), QList<double>{1});
    EXPECT_FALSE(isRefused(bill()->document()));
}

TEST_F(DocumentActionsTest, ConfirmWhatSomebodyElseHasDrafted)
{
    const Item tea = add("Tea", 10);
    const Document draft = save(newSale(tea, DocumentType::Purchase));
    signInCashier({PermissionKey::canShowDocuments, PermissionKey::canConfirmDocuments}); // but not to edit it
    Document changed = draft;
    changed.submittedAt = QDateTime::currentDateTime();
    EXPECT_TRUE(documents->canStore(changed, draft, true));
    changed.lines[0].quantity = 2;
    EXPECT_FALSE(documents->canStore(changed, draft, true));
    actions.confirm(draft.id);
    EXPECT_TRUE(comes([&] { return rows("Documents WHERE submittedAt IS NOT NULL") == 1; }));
    EXPECT_EQ(messages.rowCount(), 0);
}

TEST_F(DocumentActionsTest, GiveNobodyADiscountByACopy)
{
    const Item tea = add("Tea", 10);
    Document cheap = newSale(tea);
    ItemPrice price = tea.defaultSalePrice;
    price.value = 1;
    cheap.lines[0].price = price;
    cheap.lines[0].discount = Discount{AmountType::Value, 0.5};
    cheap.discount = Discount{AmountType::Percentage, 50};
    cheap = save(cheap);
    actions.copy(cheap.id);
    ASSERT_TRUE(comes([&] { return documents->opened()->count() == 1; }));
    EXPECT_EQ(documents->opened()->current()->total(), 0.25);

    signInCashier({PermissionKey::canShowDocuments, PermissionKey::canAddDocuments});
    actions.copy(cheap.id);
    ASSERT_TRUE(comes([&] { return documents->opened()->count() == 1; }));
    EXPECT_EQ(documents->opened()->current()->total(), 10);
}

TEST_F(DocumentActionsTest, GiveNobodyAnotherPriceListByACopy)
{
    ItemPrice wholesale;
    wholesale.price = run([](DatabaseService &db) { return insertRecord(db, Price{{}, "wholesale"}); });
    wholesale.value = 8;
    const Item tea = add("Tea", 10, [&](Item &item) { item.salePriceList.append(wholesale); });
    Document sale = newSale(tea);
    sale.lines[0].price = wholesale;
    sale = save(sale);
    signInCashier({PermissionKey::canShowDocuments, PermissionKey::canAddDocuments});
    actions.copy(sale.id);
    ASSERT_TRUE(comes([&] { return documents->opened()->count() == 1; }));
    EXPECT_EQ(documents->opened()->current()->total(), 10);
}

TEST_F(DocumentActionsTest, ChangeTheLineOfACopyThatIsMeant)
{
    const auto isService = [](Item &item) { item.isService = true; };
    const Item tea = add("Tea", 10, isService), coffee = add("Coffee", 20, isService), milk = add("Milk", 5, isService);
    Document sale = newSale(tea);
    sale.lines += newSale(coffee).lines + newSale(milk).lines;
    sale.submittedAt = QDateTime::currentDateTime();
    sale = save(sale);
    actions.copy(sale.id);
    ASSERT_TRUE(comes([&] { return documents->opened()->count() == 1; }));
    OpenDocument *copy = documents->opened()->current();
    EXPECT_TRUE(comes([&] { return !copy->copyNote().isEmpty(); })) << "nobody is told that both count";

    copy->increase(copy->lineAt(1));
    EXPECT_EQ(quantities(copy), (QList<double>{1, 2, 1}));
    edit = [](Line line) {
        line.quantity = 7;
        return QVariant::fromValue(line);
    };
    copy->editLine(copy->lineAt(2));
    EXPECT_EQ(quantities(copy), (QList<double>{1, 2, 7}));
    EXPECT_TRUE(questions.isEmpty());
    edit = [](const Line &) { return LineEditor::removal(); };
    copy->editLine(copy->lineAt(1));
    EXPECT_EQ(quantities(copy), (QList<double>{1, 7}));
    actions.saveOpen(copy);
    ASSERT_TRUE(comes([&] { return copy->stored() && !copy->busy(); }));
    copy->removeLine(copy->lineAt(0));
    EXPECT_EQ(quantities(copy), QList<double>{7});
    EXPECT_EQ(rows("DocumentItems WHERE documentId = '" + sale.id.toLatin1() + "'"), 3);
}
