/*
 * Checks the sums that reports draw from stored documents: sales shared out by item or group, the
 * documents of one shift, confirmed expenses and the money that vouchers moved. Each test stores
 * its documents with the inherited helpers, reads them back through a filter and compares the sums
 * exactly, so the figures have to arrive already rounded to thousandths.
 */
#include "ledger/figures.h"
#include "ledger/shopwithdocuments.h"
#include "testing/printing.h"
#include <gtest/gtest.h>

using enum DocumentType;

struct FiguresTest : testing::Test, ShopWithDocuments
{
    Item tea = item("tea", 2), milk = item("milk", 1);
    const QDateTime noon{QDate(2026, 3, 5), QTime(12, 0)};

    double total(const DocumentFilter &filter, const QString &group = {}, By by = By::Nothing)
    {
        // Adds up the groups whose id is the one asked for. A group that the filter has left out
        // therefore comes to 0.
        double sum = 0;
        for (const GroupFigures &found : readSales(db, filter, by))
            if (found.id == group)
                sum += found.figures.total;
        return sum;
    }
};

TEST_F(FiguresTest, ADiscountOnABillIsSharedByItsItems)
{
    // Tea for 20 and milk for 10 make 30, less 10. Milk is a third of the bill, so it bears 3.333
    // of the discount and comes to 6.667.
    Document sale;
    sale.lines = {line(tea, 1, 20), line(milk, 1, 10)};
    sale.discount = amountOff(10);
    add(sale);
    DocumentFilter onlyMilk;
    onlyMilk.items = {milk.id};
    EXPECT_EQ(total({}), 20);
    EXPECT_EQ(total({}, milk.id, By::Item), 6.667);
    EXPECT_EQ(total(onlyMilk), 6.667) << "the whole bill shares its discount, whatever is asked for";
    EXPECT_EQ(total(onlyMilk, tea.id, By::Item), 0);

    db.execute("UPDATE Items SET groupId = 'dairy' WHERE id = ?", milk.id);
    DocumentFilter onlyDairy;
    onlyDairy.itemGroups = {"dairy"};
    EXPECT_EQ(total(onlyDairy), 6.667) << "of a group, too";
}

TEST_F(FiguresTest, WhatWasConfirmedAtTheEndOfAShiftBelongsToIt)
{
    // Sales of 1, 10, 100 and 1000, a minute apart, so the digits of a sum show which sales are in
    // it.
    for (const int minute : {0, 1, 2, 3})
        add(Sale, {line(tea, 1, std::pow(10, minute))}, noon.addSecs(60 * minute));
    for (const int minute : {2, 1}) // stored in whichever order
        db.execute("INSERT INTO Shifts (id, number, hash, endDate) VALUES (?, ?, 'x', ?)", QString::number(minute), minute,
                   noon.addSecs(60 * minute));
    // A shift includes the moment of its end: the 10 sold at the first end joins the 1 before it,
    // and the 100 sold at the second end stands alone.
    EXPECT_EQ(total(documentsOfShift(noon.addSecs(60))), 11);
    EXPECT_EQ(total(documentsOfShift(noon.addSecs(120))), 100);
    EXPECT_EQ(total(documentsOfShift(noon.addSecs(3600))), 1000) << "the open one";
}

TEST_F(FiguresTest, AnExpenseCountsOnceItsVoucherIsConfirmed)
{
    const Document rent = pay(PaymentOut, {payment(7, drawer), payment(1, safe)});
    // Set between the two payments, so the 9 stays a draft and must not join the 7 + 1 of the
    // rent.
    isDraft = true;
    const Document promised = pay(PaymentOut, {payment(9, drawer)});
    for (const Document &voucher : {rent, promised})
        db.execute("INSERT INTO Expenses (id, title, voucher, createdAt) VALUES (?, 'rent', ?, ?)", voucher.id, voucher.id, noon);
    const auto spent = [&](const DocumentFilter &filter) { return sumOfAmounts(readExpenses(db, filter), &ExpenseSum::value); };
    EXPECT_EQ(spent({}), 8);
    EXPECT_EQ(spent(documentsOfShift(rent.submittedAt)), 8);
    EXPECT_EQ(spent(documentsOfShift(rent.submittedAt.addMSecs(-1))), 0);
    EXPECT_EQ(spent(confirmedDocuments({}, noon.addSecs(1))), 0);
}

TEST_F(FiguresTest, VouchersComeToWhatTheyPaid)
{
    pay(PaymentIn, {payment(100, drawer), payment(5, safe)});
    Document transfer;
    transfer.type = MoneyTransfer;
    transfer.payments = {payment(20, drawer)};
    transfer.toFundAccount = safe;
    add(transfer);
    const QList<GroupFigures> types = readFigures(db, {}, By::Type);
    ASSERT_EQ(types.size(), 2);
    EXPECT_EQ(types[0].type, MoneyTransfer);
    EXPECT_EQ(types[0].figures.total, 20);
    EXPECT_EQ(types[1].figures.total, 105);
    const QList<MoneySum> money = readMoney(db, {});
    // One row for the transfer from drawer to safe, and one for each account that took a part of
    // the 105.
    ASSERT_EQ(money.size(), 3);
    EXPECT_EQ(money[0].account, drawer.id);
    EXPECT_EQ(money[0].toAccount, safe.id);
    EXPECT_EQ(money[0].value, 20);
}
