#include "base/translator.h"
#include "printing/reportblocks.h"
#include "printing/samples.h"
#include "testing/papertexts.h"

class ReportBlocks : public PaperTest
{
protected:
    void SetUp() override { Translator::instance().setLocale("en"); }
    void TearDown() override { Translator::instance().setLocale("ar"); }

    static Document bill(DocumentType type, double price, double cost, double discount = 0)
    {
        Document bill = samples::document(type);
        bill.discount = discount > 0 ? Maybe<Discount>(Discount{AmountType::Value, discount}) : Maybe<Discount>();
        bill.lines = {samples::line("tea", 1, price)};
        bill.lines.first().costPrice = cost;
        return bill;
    }
    static QString read(const paper::Block &block)
    {
        return textsOf({.paper = paper::Paper::roll(), .body = block}).join(u' ').simplified();
    }
};

TEST_F(ReportBlocks, TellWhatIsLeftOfTheSales)
{
    Document rent = samples::document(DocumentType::PaymentOut);
    rent.id = "rent";
    rent.payments = {rent.payments.first()};
    rent.payments.first().value = 20;
    Expense paid, unknown;
    paid.voucher = rent.id;
    unknown.voucher = "gone";
    QList<Document> documents{bill(DocumentType::Sale, 100, 60, 5), rent};
    EXPECT_EQ(read(netProfits(documents, {paid, unknown})),
              "Total item sales + 100 Total item cost - 60 Total profits = 35 Total expenses - 20 Net profits = 15");

    documents.append(bill(DocumentType::SaleReturn, 100, 60, 5));
    EXPECT_EQ(salesFigures(documents), Figures());
}

TEST_F(ReportBlocks, ShowTheDiscountOfSalesOnlyWhereThereIsOne)
{
    const QString lowered = read(profitRow({bill(DocumentType::Sale, 100, 50, 10)})),
                  plain = read(profitRow({bill(DocumentType::Sale, 100, 50)}));
    EXPECT_TRUE(lowered.contains("100") && lowered.contains("90") && lowered.contains("80%")) << lowered.toStdString();
    EXPECT_EQ(plain.count("100"), 2) << "total and margin: " << plain.toStdString();
    EXPECT_TRUE(read(profitRow({bill(DocumentType::Sale, 100, 0)})).contains("INF%"));
}
