/*
 * Checks that patterns of scale labels can be built from a layout and read back, and that barcodes
 * are split by them into item code, quantity and price. The pattern tests need no scale; the
 * others set up a LabelScale with prefix, pattern and length and read a code with it.
 */
#include "records/scalelabel.h"
#include <gtest/gtest.h>

TEST(ScaleLabels, KeepTheirPatternThroughItsParts)
{
    using enum LabelPart;
    // A layout has the digits of the code, then digits and decimals of the quantity and of the
    // price: qq.qqq is 5 and 3. Parts without digits are left out of the pattern but keep a place
    // in the order.
    const struct
    {
        QString pattern, prefix;
        LabelLayout layout;
    } cases[] = {
        {"999-cccc-qq.qqq-x", "999", {4, 5, 3, 0, 0, {Prefix, Code, Quantity, Price}}},
        {"cccc-21-ppp.pp-qqq-x", "21", {4, 3, 0, 5, 2, {Code, Prefix, Price, Quantity}}},
        {"-cccc-qq.qqq-x", "", {4, 5, 3, 0, 0, {Prefix, Code, Quantity, Price}}},
        {"999-cccc-.qqq-x", "999", {4, 3, 3, 0, 0, {Prefix, Code, Quantity, Price}}},
        {"999-x", "999", {0, 0, 0, 0, 0, {Prefix, Code, Quantity, Price}}},
    };
    for (const auto &[pattern, prefix, layout] : cases) {
        EXPECT_EQ(labelPattern(layout, prefix), pattern);
        // Separators are ignored here, as reading a pattern doesn't keep where they stood.
        EXPECT_EQ(labelPattern(readLabelPattern(pattern), prefix).remove(u'-'), QString(pattern).remove(u'-'));
    }
    EXPECT_EQ(labelPattern({4, 2, 3}, "999"), "999-cccc-.qqq-x") << "it has the digits that the decimals need";
    EXPECT_EQ(readLabelPattern("xxcccccqq.qqqx"), (LabelLayout{5, 5, 3})) << "one without separators";
    // Dashes and the point take no place in the barcode: 3 + 4 + 5 + 1 = 13.
    EXPECT_EQ(labelLength("999-cccc-qq.qqq-x"), 13);
}

TEST(ScaleLabels, HaveTheirPrefixWhereThePatternHasIt)
{
    const struct
    {
        QString prefix, pattern, code, itemCode;
    } cases[] = {
        {"21", "21-cccc-qq.qqq-x", "210042012500", "42"}, {"21", "cccc-21-qq.qqq-x", "004221012500", "42"},
        {"21", "cccc-qq.qqq-21-x", "004201250210", "42"}, {"21", "cccc-21-qq.qqq-x", "210042012500", ""},
        {"21", "xxccccqq.qqqx", "210042012500", "42"}, // it may only say where it stands
        {"", "-cccc-qq.qqq-x", "0042012500", "42"},
    };
    // 210042012500 splits into 21, 0042, 01250 and a last digit, which gives item 42 and 1.25.
    // With the prefix expected after the code, 42 stands in its place and no label is read; an
    // empty item code stands for that.
    for (const auto &[prefix, pattern, code, itemCode] : cases) {
        LabelScale scale;
        scale.prefix = prefix;
        scale.pattern = pattern;
        scale.barcodeLength = int(code.size());
        const std::optional<ScaleLabel> label = readScaleLabel(scale, code);
        EXPECT_EQ(label ? label->itemCode : QString(), itemCode) << pattern.toStdString();
        EXPECT_EQ(label ? label->quantity.value_or(0) : 1.25, 1.25) << pattern.toStdString();
    }
}

TEST(ScaleLabels, OfPiecesHaveAPriceAndNoWeight)
{
    LabelScale scale;
    scale.prefix = "21";
    scale.pattern = "21-cccc-qq.qqq-ppp.pp-x";
    scale.barcodeLength = 17;
    // The parts are 21, 0042, 00000, 01250 and 0. The price is 012.50, and a quantity of zero is
    // given as none.
    const std::optional<ScaleLabel> label = readScaleLabel(scale, "21004200000012500");
    ASSERT_TRUE(label);
    EXPECT_EQ(label->totalPrice, 12.5);
    EXPECT_FALSE(label->quantity) << "0 pieces cost nothing";
}
