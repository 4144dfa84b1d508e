#include "records/scalelabel.h"
#include <gtest/gtest.h>

TEST(ScaleLabels, KeepTheirPatternThroughItsParts)
{
    using enum LabelPart;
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
        EXPECT_EQ(labelPattern(readLabelPattern(pattern), prefix).remove(u'-'), QString(pattern).remove(u'-'));
    }
    EXPECT_EQ(labelPattern({4, 2, 3}, "999"), "999-cccc-.qqq-x") << "it has the digits that the decimals need";
    EXPECT_EQ(readLabelPattern("xxcccccqq.qqqx"), (LabelLayout{5, 5, 3})) << "one without separators";
    EXPECT_EQ(labelLength("999-cccc-qq.qqq-x"), 13);
}
