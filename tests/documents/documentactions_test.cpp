#include "documents/documentactions.h"
#include "records/documentfigures.h"
#include "session/navigation.h"
#include "testing/openshop.h"

struct DocumentActionsTest : testing::Test, OpenShop
{
    Document save(const Document &document)
    {
        return run([=](DatabaseService &db) { return saveDocument(db, document); });
    }
    Document newSale(const Item &item)
    {
        Document sale = newDocument(DocumentType::Sale, Author(*session.user()));
        Line line;
        line.itemId = item.id;
        line.name = item.name;
        line.price = item.defaultSalePrice;
        line.quantity = 1;
        sale.lines = {line};
        return sale;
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

    actions.confirm(id); // in the list
    ASSERT_TRUE(comes([&] { return !documents->till()->find(id); }));
    EXPECT_EQ(figuresOf(run([id](DatabaseService &db) { return readDocuments(db, {id}).first(); })).total, 20)
        << "what was scanned last is lost";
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

TEST_F(DocumentActionsTest, KeepThePriceListOfACopy)
{
    ItemPrice wholesale;
    wholesale.price = run([](DatabaseService &db) { return insertRecord(db, Price{{}, "wholesale"}); });
    wholesale.value = 8;
    const Item tea = add("Tea", 10, [&](Item &item) { item.salePriceList.append(wholesale); });
    Document sale = newSale(tea);
    wholesale.value = 7; // by hand
    sale.lines[0].price = wholesale;
    sale = save(sale);
    signInCashier({PermissionKey::canShowDocuments, PermissionKey::canAddDocuments});
    actions.copy(sale.id);
    ASSERT_TRUE(comes([&] { return documents->opened()->count() == 1; }));
    EXPECT_EQ(documents->opened()->current()->total(), 8);
}
