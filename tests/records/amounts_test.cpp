/*
 * Checks the arithmetic of bills: rounding to thousandths, discounts on price, line and bill, the
 * way back from a typed sum, and the sign that each type of document has for the client. The
 * helpers build lines and bills in memory, and the record functions do the reckoning. Amounts are
 * mostly compared as the text or the thousandths that a reader sees, because the doubles behind
 * them are rarely exact.
 */
#include "records/documentfigures.h"
#include "testing/printing.h"
#include <gtest/gtest.h>

static Maybe<Discount> percent(double value) { return Discount{AmountType::Percentage, value, {}}; }
static Maybe<Discount> value(double value) { return Discount{AmountType::Value, value, {}}; }

// The discount of the line comes before that of the price here, the other way round than in
// samples::line().
static Line line(double price, double quantity, const Maybe<Discount> &discount = {}, const Maybe<Discount> &priceDiscount = {},
                 double cost = 0)
{
    ItemPrice itemPrice;
    itemPrice.value = price;
    itemPrice.discount = priceDiscount;
    Line line;
    line.price = itemPrice;
    line.quantity = quantity;
    line.discount = discount;
    line.costPrice = cost;
    return line;
}

static Document bill(const QList<Line> &lines, const Maybe<Discount> &discount = {}, DocumentType type = DocumentType::Sale)
{
    Document document;
    document.type = type;
    document.lines = lines;
    document.discount = discount;
    return document;
}

TEST(Amounts, ComeToWhatACustomerReckons)
{
    struct Case
    {
        const char *what;
        Document bill;
        const char *subtotal, *total;
    };
    for (const auto &[what, document, subtotal, total] :
         {Case{"ten and twenty dinars with their tenths", bill({line(10.1, 1), line(20.2, 1)}), "30.3", "30.3"},
          {"three times a tenth", bill({line(0.1, 1), line(0.1, 1), line(0.1, 1)}, value(0.3)), "0.3", "0"},
          {"three tenths off", bill({line(1.1, 1), line(2.2, 1)}, value(0.3)), "3.3", "3"},
          {"a third of a kilo", bill({line(10, 1 / 3.0), line(10, 1 / 3.0), line(10, 1 / 3.0)}), "9.999", "9.999"},
          {"0.333 kg at 1.5, a half that no double holds", bill({line(1.5, 0.333)}), "0.5", "0.5"},
          {"five thousandths", bill({line(0.005, 1), line(0.005, 1)}), "0.01", "0.01"},
          {"half a thousandth, twice", bill({line(0.0005, 1), line(0.0005, 1)}), "0.002", "0.002"},
          {"a thousand of what costs less than a coin", bill({line(0.0005, 1000)}), "0.5", "0.5"},
          {"discounts on price, line and bill", bill({line(10, 3, percent(10), value(1)), line(10, 1)}, percent(50)), "34.3", "17.15"},
          {"a line's discount is for the whole line", bill({line(10, 3, value(5))}), "25", "25"},
          {"10 percent off 0.005", bill({line(0.005, 1)}, percent(10)), "0.005", "0.005"},
          {"no lines, but a discount", bill({}, value(5)), "0", "-5"}}) {
        const Figures figures = figuresOf(document);
        EXPECT_EQ(amountText(figures.subtotal), subtotal) << what;
        EXPECT_EQ(amountText(figures.total), total) << what;
    }
}

/// What a reader of the paper gets who adds up its figures.
static qint64 thousandths(double shown) { return std::llround(amountText(shown).toDouble() * 1000); }

TEST(Amounts, AddUpAsTheyAreShown)
{
    // Each discount is tried on the lines together with each on the bill, 8 × 8 pairs. They
    // include none, a full one, and amounts finer than a thousandth.
    const QList<Maybe<Discount>> discounts{{},           percent(10), percent(33.33), percent(100),
                                           percent(0.5), value(0.3),  value(0.0015),  value(7)};
    for (const Maybe<Discount> &lineDiscount : discounts) {
        for (const Maybe<Discount> &billDiscount : discounts) {
            QList<Line> lines;
            // Eight prices with five quantities give 40 lines, many with sums that don't end at a
            // thousandth, so errors of rounding would have a chance to add up.
            for (const double price : {0.005, 0.1, 0.333, 1.115, 2.675, 10.1, 20.2, 99.99})
                for (const double quantity : {1.0, 3.0, 0.333, 1 / 3.0, 0.0625})
                    lines.append(line(price, quantity, lineDiscount, percent(2.5), price / 3));
            const Document document = bill(lines, billDiscount);
            const Figures whole = figuresOf(document);
            qint64 gross = 0, subtotal = 0, total = 0, cost = 0;
            // Figures of a line by itself know nothing of the bill's discount, so they add up to
            // the subtotal.
            for (const Line &line : lines)
                subtotal += thousandths(figuresOf(line).total);
            // Here each line carries its share of the bill's discount. The rounded shares must add
            // up to the whole without a thousandth missing or left over.
            for (const Figures &one : figuresOfLines(document)) {
                gross += thousandths(one.gross);
                total += thousandths(one.total);
                cost += thousandths(one.cost);
            }
            const std::string what = (valueToJson(lineDiscount).toText() + " / " + valueToJson(billDiscount).toText()).toStdString();
            EXPECT_EQ(gross, thousandths(whole.gross)) << what;
            EXPECT_EQ(subtotal, thousandths(whole.subtotal)) << what;
            // When every line is free, a discount of 7 on the bill still gives a total of -7,
            // which the lines' sums can't show.
            if (whole.subtotal != 0) { // else no line can carry the bill's discount
                EXPECT_EQ(total, thousandths(whole.total)) << what;
            }
            EXPECT_EQ(cost, thousandths(whole.cost)) << what;
            // The figures must also agree down the page: subtotal less discount is the total, and
            // total less cost the profit, in shown thousandths.
            EXPECT_EQ(thousandths(whole.subtotal) - thousandths(whole.billDiscount()), thousandths(whole.total)) << what;
            EXPECT_EQ(thousandths(whole.total) - thousandths(whole.cost), thousandths(whole.profit())) << what;
        }
    }
}

TEST(Amounts, AreTheSameFromEitherEnd)
{
    // A typed price after discount is what comes out; a typed sum of a line is what it comes to.
    struct Case
    {
        Maybe<Discount> discount;
        double net;
        std::optional<double> price;
    };
    // From 12 after 2 off comes 14, and 180 after 10% off is 180 / 0.9 = 200. With 100% off no
    // price leads to 5, so there is none to give.
    for (const auto &[discount, net, price] :
         {Case{{}, 12, 12.0}, {value(2), 12, 14.0}, {percent(10), 180, 200.0}, {percent(100), 5, {}}}) {
        EXPECT_EQ(priceForNet(net, discount), price);
        if (price) {
            EXPECT_EQ(toAmount(priceAfterDiscount(*price, discount)), net);
        }
    }
    EXPECT_EQ(quantityFromSum(10, 2.5, {}), 4);
    EXPECT_EQ(quantityFromSum(9, 5, percent(10)), 2);
    // The discount is for the whole line, not for each piece: (9 + 1) / 5 = 2.
    EXPECT_EQ(quantityFromSum(9, 5, value(1)), 2);
    // A price of nothing, or a full discount, reaches no sum with any quantity, so the answer is
    // empty instead of a division by zero.
    EXPECT_EQ(quantityFromSum(9, 0, {}), std::nullopt);
    EXPECT_EQ(quantityFromSum(9, 5, percent(100)), std::nullopt);
    // The quantity stays unrounded. With 3.333 the line would come to 9.999 instead of the 10 that
    // was typed.
    EXPECT_EQ(lineSum(line(3, *quantityFromSum(10, 3, {}))).net, 10);

    // The markup is measured against the cost: (10 - 8) / 8 = 25%, and 8 with 50% on top is 12. A
    // cost of zero gives infinity, not an error.
    EXPECT_EQ(markupOf(10, 8), 25);
    EXPECT_EQ(priceForMarkup(50, 8), 12);
    EXPECT_TRUE(std::isinf(markupOf(10, 0)));
}

TEST(Amounts, CountForTheClientByTheType)
{
    using enum DocumentType;
    Payment half;
    half.value = 30.3;
    // A bill of 100 less 10% counts as 90, and two payments of 30.3 as 60.6. Losses and transfers
    // between the shop's own accounts count nothing for the client.
    for (const auto &[type, signedValue] : std::initializer_list<std::pair<DocumentType, double>>{{Sale, -90},
                                                                                                  {SaleReturn, 90},
                                                                                                  {Purchase, 90},
                                                                                                  {PurchaseReturn, -90},
                                                                                                  {Loss, 0},
                                                                                                  {PaymentIn, 60.6},
                                                                                                  {PaymentOut, -60.6},
                                                                                                  {MoneyTransfer, 0}}) {
        Document document = bill({}, {}, type);
        // Vouchers get their amount from payments and the other types from lines, so each is
        // filled in its own way.
        if (rulesOf(type).isVoucher())
            document.payments = {half, half};
        else
            document = bill({line(100, 1)}, percent(10), type);
        EXPECT_EQ(signedTotal(document), signedValue) << enumText(type).toStdString();
    }

    Document paid = bill({line(10.1, 1), line(20.2, 1)});
    PaymentDetail share;
    share.value = 30.3;
    paid.paymentDetails = {share};
    // None of these amounts is exact as a double, so a plain subtraction could leave a tiny debt.
    // A bill that is paid in full must come to exactly 0.
    EXPECT_EQ(unpaidOf(paid), 0);
}

TEST(DocumentTypes, SayWhatCanBeMadeOfThem)
{
    using enum DocumentType;
    // The lists are compared with their order, so moving a type within the enumeration or the
    // rules can fail this without any rule having changed.
    EXPECT_EQ(documentTypesWhere(&DocumentRules::isBill), (QList{Sale, Purchase, SaleReturn, PurchaseReturn}));
    EXPECT_EQ(documentTypesWhere(&DocumentRules::isVoucher), (QList{MoneyTransfer, PaymentIn, PaymentOut}));
    EXPECT_EQ(documentTypesWhere(&DocumentRules::needsStock), (QList{Sale, PurchaseReturn}));
    EXPECT_EQ(documentTypesWhere(&DocumentRules::canBeMade).size(), 9);
    EXPECT_EQ(documentTypesWhere([](const DocumentRules &rules) { return rules.group == DocumentGroup::Inventory; }),
              (QList{Inventory, Loss, GoodsTransfer, GoodsReceipt, GoodsDelivery}));
}
