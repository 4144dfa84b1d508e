/*
 * Checks the wording and the arithmetic of report blocks by laying them out on a roll and reading
 * the text back as one line. The locale is English during a test and Arabic again afterwards.
 */
#include "base/translator.h"
#include "printing/reportblocks.h"
#include "printing/samples.h"
#include "testing/papertexts.h"

class ReportBlocks : public PaperTest
{
protected:
    void SetUp() override { Translator::instance().setLocale("en"); }
    void TearDown() override { Translator::instance().setLocale("ar"); }

    static QString read(const paper::Block &block)
    {
        return textsOf({.paper = paper::Paper::roll(), .body = block}).join(u' ').simplified();
    }
    PaperFrame frame = samples::frame(PageSize::Roll80, "en");
};

TEST_F(ReportBlocks, TellWhatIsLeftOfTheSales)
{
    // 100 - 95 = 5 is the discount, 95 - 60 = 35 the profit, and 35 - 20 = 15 what the expenses
    // leave.
    EXPECT_EQ(read(netProfits({1, 110, 100, 95, 60}, 20, frame)),
              "Total item sales + 100 Total item cost - 60 Discount - 5 Total profits = 35 Total expenses - 20 Net profits = 15");
    frame.showsCosts = false;
    EXPECT_FALSE(read(netProfits({1, 110, 100, 95, 60}, 20, frame)).contains("60"));
}

TEST_F(ReportBlocks, ShowTheDiscountOfSalesOnlyWhereThereIsOne)
{
    // 90 - 50 = 40, which is 80% of the cost. Without any cost the markup is infinite.
    EXPECT_EQ(read(profitRow({1, 100, 100, 90, 50}, 100, frame)), "Total cost Total Profit Markup 100 50 40 80% 90");
    EXPECT_EQ(read(profitRow({1, 100, 100, 100, 0}, 100, frame)), "Total cost Total Profit Markup 0 100 100 INF%");
}
