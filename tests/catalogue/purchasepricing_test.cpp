#include "catalogue/prices/purchasepricing.h"
#include "catalogue/shopwithitems.h"
#include "ledger/documentsrepository.h"
#include "testing/openshop.h"
#include <QSignalSpy>
#include <QThread>

struct PurchasePricingTest : ShopWithItems
{
    PurchasePricingTest()
    {
        tea = item("Tea", {"1"});
        tea.costPrice = 10;
        tea = session->repository<ItemsRepository>().save(tea).result();
    }
    /// Books lines of tea, each a quantity for a price.
    Document book(DocumentType type, const QList<std::pair<double, double>> &amounts, const Inventory &inventory)
    {
        QThread::msleep(2); // each has a moment of its own
        Document document = newDocument(type, {}, QDateTime::currentDateTime());
        for (const auto &[quantity, price] : amounts) {
            Line line;
            line.itemId = tea.id;
            line.name = tea.name;
            line.costPrice = tea.costPrice;
            line.price = ItemPrice{{}, price};
            line.quantity = quantity;
            line.inventory = inventory;
            document.lines.append(line);
        }
        document.submittedAt = document.date;
        document.inventoryDate = stockDate;
        return session->worker().runOnDatabaseWorker([=](DatabaseService &db) { return saveDocument(db, document); }).result();
    }
    Document book(DocumentType type, const QList<std::pair<double, double>> &amounts) { return book(type, amounts, inventory); }
    QList<PricingProposal> proposed(const QList<Document> &documents)
    {
        QStringList ids;
        for (const Document &document : documents)
            ids.append(document.id);
        return session->worker()
            .runOnDatabaseWorker([=](DatabaseService &db) { return readPricingProposals(db, ids, PricingOption::AverageCost); })
            .result();
    }
    PricingProposal proposed(const Document &document) { return proposed(QList{document}).value(0); }
    void remove(const Document &document)
    {
        session->worker().runOnDatabaseWorker([&](DatabaseService &db) { markDeleted(db, {document.id}); }).waitForFinished();
    }
    void decide(double cost)
    {
        session->repository<ItemsRepository>().changePricing({{tea.id, cost, {}}}, {}).waitForFinished();
        tea.costPrice = cost;
    }

    Item tea;
    const Inventory inventory =
        session->worker().runOnDatabaseWorker([](DatabaseService &db) { return readRecords<Inventory>(db).first(); }).result();
    QDateTime stockDate; ///< of what is booked; none chooses itself
};

TEST_F(PurchasePricingTest, TheAverageIsTakenOverWhatLayThereBefore)
{
    book(DocumentType::Purchase, {{30, 10}});
    const Document bought = book(DocumentType::Purchase, {{4, 12}, {6, 12}});
    const PricingProposal proposal = proposed(bought);
    EXPECT_EQ(proposal.averageCost, 10.5) << "30 pieces at 10 and 10 at 12, over both lines";
    EXPECT_EQ(proposal.previousCost, 10);
    EXPECT_EQ(proposal.newCost, 12);
    EXPECT_EQ(proposal.costPrice, 10.5);

    EXPECT_EQ(proposed(book(DocumentType::PurchaseReturn, {{20, 11}})).averageCost, 9) << "180 left for 20 pieces";
    EXPECT_EQ(proposed(book(DocumentType::PurchaseReturn, {{10, 20}})).averageCost, 10) << "as much went back as was paid for all";
    const PricingProposal all = proposed(book(DocumentType::PurchaseReturn, {{10, 0}}));
    EXPECT_EQ(all.averageCost, 10) << "nothing is left";
    EXPECT_EQ(all.newCost, 10) << "nothing was bought";
}

TEST_F(PurchasePricingTest, TheAverageKnowsOfThePurchaseThatWasConfirmedWhileThisOneWasOpen)
{
    book(DocumentType::Purchase, {{30, 10}});
    const PricingProposal first = proposed(book(DocumentType::Purchase, {{10, 12}}));
    session->repository<ItemsRepository>().changePricing({{tea.id, first.averageCost, first.salePriceList}}, {}).waitForFinished();
    const PricingProposal second = proposed(book(DocumentType::Purchase, {{40, 12.5}}));
    EXPECT_EQ(second.previousCost, 10.5);
    EXPECT_EQ(second.averageCost, 11.5) << "40 pieces at 10.5 and 40 at 12.5";
}

TEST_F(PurchasePricingTest, AnItemHasOneCostInAllInventories)
{
    const Inventory cellar = session->worker()
                                 .runOnDatabaseWorker([](DatabaseService &db) {
                                     return insertRecord(db, Inventory{{}, "Cellar"});
                                 })
                                 .result();
    stockDate = QDateTime::currentDateTime();
    book(DocumentType::Purchase, {{30, 10}}, cellar);
    EXPECT_EQ(proposed(book(DocumentType::Purchase, {{10, 12}})).averageCost, 10.5) << "goods of one moment come as they were confirmed";
}

TEST_F(PurchasePricingTest, GoodsSoldBeforeTheyWereEnteredDontBendTheAverage)
{
    book(DocumentType::Sale, {{9, 15}});
    EXPECT_EQ(proposed(book(DocumentType::Purchase, {{10, 12}})).averageCost, 12);
}

TEST_F(PurchasePricingTest, WhatIsAnsweredIsStoredWholeOrNotAtAll)
{
    const PricingProposal proposal = proposed(book(DocumentType::Purchase, {{10, 12}}));
    QVariantMap answer = toJson(proposal).toVariant().toMap(), gone = answer;
    answer["costPrice"] = 11;
    gone["itemId"] = generateObjectId();
    const auto cost = [&] { return session->repository<ItemsRepository>().byId(tea.id).result()->costPrice; };

    PurchasePricing pricing;
    QSignalSpy saved(&pricing, &PurchasePricing::saved), failed(&pricing, &PurchasePricing::failed);
    pricing.save({answer, gone});
    ASSERT_TRUE(comes([&] { return failed.size() == 1; }));
    EXPECT_EQ(cost(), 10);
    pricing.save({answer});
    ASSERT_TRUE(comes([&] { return saved.size() == 1; }));
    EXPECT_EQ(cost(), 11);
}

TEST_F(PurchasePricingTest, WhatHasGoneIsTakenOutOfTheCostAgain)
{
    book(DocumentType::Purchase, {{30, 10}});
    const Document second = book(DocumentType::Purchase, {{10, 12}});
    decide(10.5);
    remove(second);
    EXPECT_EQ(proposed(second).averageCost, 10);
    EXPECT_EQ(proposed(second).newCost, 10) << "that of the purchase that is left";

    decide(8); // by hand
    const Document wrong = book(DocumentType::Purchase, {{10, 120}});
    decide(36);
    book(DocumentType::Sale, {{5, 20}});
    book(DocumentType::Inventory, {{26, 0}});
    remove(wrong);
    EXPECT_EQ(proposed(wrong).averageCost, 8) << "whatever was sold and counted since";
    EXPECT_EQ(proposed(wrong).previousCost, 36);
}

TEST_F(PurchasePricingTest, TheOnlyPurchaseLeavesTheCostBeforeIt)
{
    const Document wrong = book(DocumentType::Purchase, {{10, 100}});
    decide(100);
    book(DocumentType::Sale, {{3, 20}});
    remove(wrong);
    EXPECT_EQ(proposed(wrong).averageCost, 10);
    EXPECT_EQ(proposed(wrong).newCost, 10);

    decide(0);
    const Document first = book(DocumentType::Purchase, {{10, 8}});
    decide(8);
    book(DocumentType::PurchaseReturn, {{2, 8}});
    remove(first);
    EXPECT_EQ(proposed(first).averageCost, 8) << "a return is no purchase that is left";
}

TEST_F(PurchasePricingTest, ACopyCostsWhatItsOriginalShouldHave)
{
    book(DocumentType::Purchase, {{30, 10}});
    stockDate = QDateTime::currentDateTime();
    const Document wrong = book(DocumentType::Purchase, {{10, 120}});
    decide(37.5);
    stockDate = {};
    book(DocumentType::Sale, {{35, 20}});
    stockDate = wrong.inventoryDate;
    const Document right = book(DocumentType::Purchase, {{10, 12}});
    remove(wrong);
    EXPECT_EQ(proposed({right, wrong}).value(0).averageCost, 10.5);
}

TEST_F(PurchasePricingTest, WhatCameAtOneMomentSharesItsCost)
{
    stockDate = QDateTime::currentDateTime().addDays(-1);
    book(DocumentType::Purchase, {{30, 10}});
    const Document wrong = book(DocumentType::Purchase, {{10, 120}}), right = book(DocumentType::Purchase, {{10, 12}});
    remove(wrong);
    EXPECT_EQ(proposed({right, wrong}).value(0).averageCost, 10.5);
}

TEST_F(PurchasePricingTest, ACorrectedFirstPurchaseBeginsWithNoCost)
{
    decide(0);
    book(DocumentType::Inventory, {{10, 0}});
    stockDate = QDateTime::currentDateTime().addMSecs(1); // behind the count
    const Document wrong = book(DocumentType::Purchase, {{10, 100}});
    decide(50);
    const Document right = book(DocumentType::Purchase, {{10, 10}});
    remove(wrong);
    EXPECT_EQ(proposed({right, wrong}).value(0).averageCost, 5);
}

TEST_F(PurchasePricingTest, ACopyOfADeletedPurchaseAsksOnlyAboutItsOwnGoods)
{
    book(DocumentType::Purchase, {{10, 10}});
    const Document wrong = book(DocumentType::Purchase, {{10, 20}});
    remove(wrong);
    tea = item("Oil", {"2"});
    const QList<PricingProposal> asked = proposed({book(DocumentType::Purchase, {{10, 8}}), wrong});
    ASSERT_EQ(asked.size(), 1);
    EXPECT_EQ(asked[0].itemId, tea.id);
}

TEST_F(PurchasePricingTest, AForgottenDeliveryHasItsOwnPrice)
{
    book(DocumentType::Purchase, {{20, 5}});
    stockDate = QDateTime::currentDateTime().addDays(-1);
    EXPECT_EQ(proposed(book(DocumentType::Purchase, {{10, 8}})).newCost, 8);
}

TEST_F(PurchasePricingTest, ACopyThatSaysTheSameAsksNothing)
{
    const Document wrong = book(DocumentType::Purchase, {{10, 12}}), right = book(DocumentType::Purchase, {{4, 12}, {6, 12}});
    EXPECT_EQ(proposed({right, wrong}).size(), 1);
    remove(wrong);
    EXPECT_EQ(proposed({right, wrong}).size(), 0);
}

TEST(PurchasePricing, TellsWhoMayNotChangeCostsTheOneThatStays)
{
    OpenShop shop;
    QVariantList items;
    QObject::connect(&shop.forms, &Forms::requested, &shop.forms,
                     [&](int, const QUrl &, const QVariant &properties) { items = properties.toMap().value("items").toList(); });
    Document purchase = shop.newSale(shop.add("Tea", 20), DocumentType::Purchase);
    purchase.submittedAt = QDateTime::currentDateTime();
    purchase = shop.run([=](DatabaseService &db) { return saveDocument(db, purchase); });
    const auto cost = [&] {
        items.clear();
        offerItemPricing({purchase.id});
        EXPECT_TRUE(comes([&] { return !items.isEmpty(); }));
        return items.value(0).toMap().value("costPrice");
    };
    EXPECT_EQ(cost(), 20);
    shop.signInCashier({PermissionKey::canEditSalePrices, PermissionKey::canShowCostPrices});
    EXPECT_EQ(cost(), 10);
}
