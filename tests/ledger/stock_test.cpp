#include "ledger/shopwithdocuments.h"
#include "ledger/stock.h"
#include "testing/printing.h"
#include <gtest/gtest.h>
#include <random>

using enum DocumentType;

struct Stock : testing::Test, ShopWithDocuments
{
    double of(const Item &item, const struct Inventory &inventory, const QDateTime &before = {})
    {
        const double some = readStock(db, inventory.id, {item.id}, before).value(item.id);
        EXPECT_EQ(some, readWholeStock(db, inventory.id, before).value(item.id));
        return some;
    }
    double of(const Item &item) { return of(item, store); }
    Document transfer(const Item &item, double quantity, const struct Inventory &to)
    {
        Document document;
        document.type = GoodsTransfer;
        document.lines = {line(item, quantity)};
        document.inventory = to;
        return add(document);
    }
    Item tea = item("tea"), milk = item("milk");
};

TEST_F(Stock, FollowsFromCountsAndWhatMovedSince)
{
    EXPECT_EQ(of(tea), 0);
    add(Purchase, {line(tea, 10), line(milk, 4)});
    add(Sale, {line(tea, 1), line(tea, 2)});
    EXPECT_EQ(of(tea), 7);
    const Document count = add(Inventory, {line(tea, 20)});
    EXPECT_EQ(of(tea), 20);
    add(Sale, {line(tea, 5)});
    add(SaleReturn, {line(tea, 1)});
    add(Loss, {line(tea, 2)});
    add(PurchaseReturn, {line(tea, 3)});
    EXPECT_EQ(of(tea), 11);
    EXPECT_EQ(of(milk), 4) << "counted by nobody";
    EXPECT_EQ(of(tea, store, count.inventoryDate), 7) << "the moment itself doesn't count yet";
    EXPECT_EQ(of(tea, cellar), 0);

    add(Sale, {line(tea, 100)}, start); // written down later than the count, but of a time before it
    EXPECT_EQ(of(tea), 11);
    add(Inventory, {line(tea, 0)});
    EXPECT_EQ(of(tea), 0) << "a counted zero is a count";
}

TEST_F(Stock, IgnoresDraftsAndWhatWasDeleted)
{
    add(Inventory, {line(tea, 10)});
    Document deleted = add(Inventory, {line(tea, 500)});
    db.execute("UPDATE Documents SET deletedAt = date WHERE id IS ?", deleted.id);
    isDraft = true;
    add(Inventory, {line(tea, 700)});
    add(Sale, {line(tea, 1)});
    EXPECT_EQ(of(tea), 10);
}

TEST_F(Stock, TakesTheLaterOfTwoCountsOfOneMoment)
{
    const QDateTime noon(QDate(2026, 3, 5), QTime(12, 0));
    for (const double counted : {30, 40}) {
        Document count;
        count.type = Inventory;
        count.lines = {line(tea, counted)};
        count.date = noon;
        count.submittedAt = noon.addSecs(qint64(counted));
        add(count);
    }
    add(Sale, {line(tea, 1)}, noon);
    EXPECT_EQ(of(tea), 39);
    EXPECT_EQ(readStockHistory(db, store.id, tea.id).movements.last().balance, 39);
}

TEST_F(Stock, MovesBetweenInventories)
{
    add(Purchase, {line(tea, 10)});
    transfer(tea, 4, cellar);
    transfer(tea, 3, store); // from the store to itself
    EXPECT_EQ(of(tea, store), 6);
    EXPECT_EQ(of(tea, cellar), 4);
    EXPECT_EQ(readStockHistory(db, store.id, tea.id).movements.size(), 2);
}

TEST_F(Stock, HasAHistoryThatEndsAtIt)
{
    add(Purchase, {line(tea, 10)});
    const Document sale = add(Sale, {line(tea, 1), line(tea, 2), line(milk, 9)});
    add(Inventory, {line(tea, 4)});
    add(Inventory, {line(tea, 0)});

    const StockHistory history = readStockHistory(db, store.id, tea.id, sale.date);
    EXPECT_EQ(history.initial, 10);
    QList<std::pair<double, double>> rows;
    for (const StockMovement &movement : history.movements)
        rows.append({movement.change, movement.balance});
    EXPECT_EQ(rows, (QList<std::pair<double, double>>{{-3, 7}, {4, 4}, {0, 0}}));
    EXPECT_EQ(history.movements.first().number, sale.number);
    EXPECT_EQ(readStockHistory(db, store.id, tea.id, {}, sale.date).movements.size(), 2);

    // Whatever happens in whichever order.
    std::mt19937 random(1);
    const auto upTo = [&](int end) { return int(random() % unsigned(end)); };
    for (int i = 0; i < 300; ++i) {
        Document document;
        document.type = documentTypesWhere(&DocumentRules::hasLines)[upTo(7)];
        document.lines = {line(tea, upTo(50) / 10.0), line(tea, upTo(50) / 10.0)};
        document.lines.first().inventory = upTo(4) ? store : cellar;
        if (document.type == GoodsTransfer)
            document.inventory = upTo(2) ? store : cellar;
        document.date = start.addDays(upTo(60));
        document.submittedAt = document.date.addSecs(upTo(1000));
        add(document);
        for (const struct Inventory &inventory : {store, cellar}) {
            const StockHistory newest = readStockHistory(db, inventory.id, tea.id, {}, {}, Qt::DescendingOrder, {}, 1);
            ASSERT_NEAR(newest.movements.isEmpty() ? 0 : newest.movements.first().balance, of(tea, inventory), 1e-6) << i;
        }
    }

    // Read page by page from either end, it is the same, and each balance is what was there then.
    const QList<StockMovement> whole = readStockHistory(db, store.id, tea.id, {}, {}, Qt::AscendingOrder, {}, 1000).movements;
    ASSERT_GT(whole.size(), 150);
    for (const Qt::SortOrder order : {Qt::AscendingOrder, Qt::DescendingOrder}) {
        QList<StockMovement> movements;
        std::optional<StockMovement> last;
        for (StockHistory page; !last || !page.movements.isEmpty();) {
            page = readStockHistory(db, store.id, tea.id, {}, {}, order, last, 7);
            movements += page.movements;
            last = movements.last();
        }
        if (order == Qt::DescendingOrder)
            std::reverse(movements.begin(), movements.end());
        ASSERT_EQ(movements.size(), whole.size());
        for (qsizetype i = 0; i < whole.size(); ++i) {
            ASSERT_EQ(movements[i].documentId, whole[i].documentId) << i;
            ASSERT_EQ(movements[i].balance, whole[i].balance) << i;
            ASSERT_NEAR(whole[i].balance,
                        rulesOf(whole[i].type).setsStock ? whole[i].change : (i ? whole[i - 1].balance : 0) + whole[i].change, 1e-5);
        }
    }
}

TEST_F(Stock, IsWorthWhatItCostAndWhatItSellsFor)
{
    const Item coffee = item("coffee", 3);
    const Item bread = item("bread", 0.333);
    db.execute("UPDATE ItemPrices SET value = 5, discount = '{\"type\":\"Percentage\",\"value\":10.0}' WHERE itemId IS ?", coffee.id);
    EXPECT_EQ(readStockValue(db, store.id).cost, 0);
    add(Purchase, {line(coffee, 4), line(bread, 3), line(tea, 2)});
    add(Sale, {line(coffee, 2)});
    const StockValue value = readStockValue(db, store.id);
    EXPECT_EQ(value.quantity, 7);
    EXPECT_EQ(value.cost, 6.999);
    EXPECT_EQ(value.sale, 9);
    EXPECT_EQ(readStockValue(db, cellar.id).quantity, 0);
}

TEST_F(Stock, IsLowAtItsMinimum)
{
    const Item sugar = item("sugar", 0, 5), rice = item("rice", 0, 5), salt = item("salt", 0, 2), gone = item("gone", 0, 9);
    Item advice = item("advice", 0, 9);
    db.execute("UPDATE Items SET isService = 1 WHERE id IS ?", advice.id);
    db.execute("UPDATE Items SET deletedAt = '2026-01-01' WHERE id IS ?", gone.id);
    add(Purchase, {line(sugar, 5), line(rice, 5.5)});
    QStringList low;
    for (const LowStockEntry &entry : readLowStock(db, store.id))
        low.append(QString("%1 %2/%3").arg(entry.name).arg(entry.quantity).arg(entry.minimum));
    EXPECT_EQ(low, (QStringList{"salt 0/2", "sugar 5/5"}));
}
