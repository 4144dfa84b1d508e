#include "catalogue/prices/purchasepricing.h"
#include "catalogue/shopwithitems.h"
#include "ledger/documentsrepository.h"
#include <QSignalSpy>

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
        Document document = newDocument(type, {}, QDateTime::currentDateTime().addSecs(++minute * 60));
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
    PricingProposal proposed(const Document &document)
    {
        return session->worker()
            .runOnDatabaseWorker([=](DatabaseService &db) { return readPricingProposals(db, {document.id}, PricingOption::AverageCost); })
            .result()
            .value(0);
    }

    Item tea;
    const Inventory inventory =
        session->worker().runOnDatabaseWorker([](DatabaseService &db) { return readRecords<Inventory>(db).first(); }).result();
    int minute = 0;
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
    EXPECT_EQ(proposed(book(DocumentType::PurchaseReturn, {{10, 100}})).averageCost, 10) << "more went back than was paid for it";
    EXPECT_EQ(proposed(book(DocumentType::PurchaseReturn, {{10, 12}})).averageCost, 10) << "nothing is left";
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

TEST_F(PurchasePricingTest, WhatWasSoldAtTheCostOfAMistakeGetsTheRightOne)
{
    const auto apply = [&](const Document &purchase) {
        PurchasePricing pricing;
        QSignalSpy saved(&pricing, &PurchasePricing::saved);
        pricing.save({toJson(proposed(purchase)).toVariant()});
        ASSERT_TRUE(comes([&] { return saved.size() == 1; }));
        tea = *session->repository<ItemsRepository>().byId(tea.id).result();
    };
    const auto costOf = [&](const Document &document) {
        return session->worker()
            .runOnDatabaseWorker([id = document.id](DatabaseService &db) { return readById<Document>(db, id)->lines.first().costPrice; })
            .result();
    };
    const Document first = book(DocumentType::Purchase, {{10, 12}});
    apply(first);
    const Document before = book(DocumentType::Sale, {{5, 20}}), wrong = book(DocumentType::Purchase, {{5, 120}});
    apply(wrong);
    const Document sold = book(DocumentType::Sale, {{1, 20}}), next = book(DocumentType::Purchase, {{1, 12}});
    ASSERT_EQ(costOf(sold), 66);
    session->worker().runOnDatabaseWorker([&](DatabaseService &db) { markDeleted(db, {wrong.id}); }).waitForFinished();
    apply(wrong);
    EXPECT_EQ(costOf(sold), 12) << "a loss that nobody has made";
    EXPECT_EQ(costOf(before), 12);
    EXPECT_EQ(costOf(next), 12) << "from which costs are reckoned again";
}

TEST_F(PurchasePricingTest, APurchaseThatWentInTheMomentOfItsSuccessorHasBentTheCostBeforeThat)
{
    book(DocumentType::Purchase, {{10, 12}});
    tea.costPrice = 12;
    const Document wrong = book(DocumentType::Purchase, {{10, 120}});
    tea.costPrice = 66;
    const Document right = book(DocumentType::Purchase, {{10, 12}});
    session->worker()
        .runOnDatabaseWorker(
            [&](DatabaseService &db) { db.execute("UPDATE Documents SET deletedAt = ? WHERE id = ?", right.submittedAt, wrong.id); })
        .waitForFinished();
    EXPECT_EQ(proposed(right).averageCost, 12);
}
