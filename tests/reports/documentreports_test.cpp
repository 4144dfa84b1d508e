/*
 * Prints reports about documents and compares the texts on their pages. The fixture joins a shop
 * with documents to a paper test: sell and the shop's own helpers store documents, pages reads a
 * report and lays it out for a paper size, and follow checks the order of the texts on a page.
 * Documents must be stored before pages is called, and the order in which they are added shows in
 * the results.
 */
#include "base/translator.h"
#include "ledger/documentsrepository.h"
#include "ledger/shopwithdocuments.h"
#include "reports/readreport.h"
#include "testing/papertexts.h"
#include "testing/printing.h"

using enum DocumentType;

struct DocumentReports : PaperTest, ShopWithDocuments
{
    Item tea = item("Green tea", 2);
    // The second client has the same name but for the spaces, so a report that grouped by name
    // would put the two together.
    const Client ali = client("Ali"), namesake = client(" Ali ");

    void SetUp() override
    {
        PaperTest::SetUp();
        Translator::instance().setLocale("en");
    }
    // The translator is shared by the whole process, so the locale must not stay English for the
    // tests that run later.
    void TearDown() override { Translator::instance().setLocale("ar"); }

    // Stores a bill with the given number of equal lines of one tea each, so its total is lines
    // times price.
    Document sell(const Maybe<Client> &client, double price, int lines = 1, DocumentType type = Sale)
    {
        Document bill;
        bill.type = type;
        bill.client = client;
        bill.lines.resize(lines, line(tea, 1, price));
        return add(bill);
    }
    QStringList pages(const ReportRequest &request, PageSize size = PageSize::A4Portrait, bool showsCosts = true)
    {
        PaperFrame frame;
        frame.station.pageSize = size;
        frame.showsCosts = showsCosts;
        return textsOf(readReport(db, request, {})(frame));
    }
};

/// Whether the texts stand in a page one after the other.
static bool follow(const QString &page, const QStringList &texts)
{
    // Each search starts one character behind the start of the last hit, so texts may overlap:
    // "100" followed by "0" is already found in a single "100". The index is compared before it is
    // raised, so -1 still ends the search.
    qsizetype at = 0;
    for (const QString &text : texts)
        if (at = page.indexOf(text, at); at++ < 0)
            return false;
    return true;
}

TEST_F(DocumentReports, StandTogetherByWhatIsAsked)
{
    // Ten at 10 with 10 off make the 90 expected below, and the two payments of the transfer make
    // its 25.
    Document discounted;
    discounted.client = ali;
    discounted.lines = {line(tea, 10, 10)};
    discounted.discount = amountOff(10);
    add(discounted);
    sell(namesake, 7, 1, SaleReturn);
    pay(MoneyTransfer, {payment(20, drawer), payment(5, safe)});
    sell(ali, 3, 1, Purchase);

    struct Case
    {
        ReportKind kind;
        QStringList texts;
    };
    using enum ReportKind;
    // By client, Ali has the 90 and the purchase of 3, and the namesake comes apart from him with
    // 7. By type, the groups stand in an order of their own and not in the order of adding.
    for (const Case &expected :
         {Case{DocumentsReport, {"Sale bill (", "Ali", "90", "Sale return (", "Money transfer (", "-", "25", "Purchase bill ("}},
          Case{DocumentsReportByClient, {"Ali", "90", "3", "Without client", "25", "Ali", "7"}},
          Case{DocumentsReportByType, {"Purchase bills", "3", "Money transfers", "25", "Sale returns", "7", "Sale bills", "90"}},
          Case{DocumentsReportByUser, {"User: Ali", "90", "7", "25", "3"}}}) {
        const QStringList found = pages({.kind = expected.kind});
        ASSERT_EQ(found.size(), 1);
        EXPECT_TRUE(follow(found[0], expected.texts)) << enumText(expected.kind).toStdString() << found[0].toStdString();
    }
    EXPECT_FALSE(pages({.kind = DocumentsReportByType}, PageSize::A4Portrait, false)[0].contains("3.00")) << "what goods have cost";
}

TEST_F(DocumentReports, AreCutOnARoll)
{
    // More bills than one page of the roll takes, all of one client, and then a single one without
    // a client.
    for (int i = 0; i < 60; ++i)
        sell(ali, 1);
    sell({}, 1);
    const QStringList found = pages({.kind = ReportKind::DocumentsReportByClient}, PageSize::Roll80);
    ASSERT_EQ(found.size(), 3) << "50 and 10 of one client, and a page of its own for the other";
    EXPECT_TRUE(found[0].contains("Ali"));
    EXPECT_TRUE(found[2].contains("Without client"));
}

TEST_F(DocumentReports, PrintWhatStandsInThem)
{
    sell(ali, 100);
    const Document paid = pay(PaymentIn, {payment(60, drawer)}, ali);
    sell(ali, 1, 51);
    Line inCellar = line(tea, 8);
    inCellar.inventory = cellar;
    add(DocumentType::Inventory, {line(tea, 30), inCellar});
    const ReportRequest inFull{.kind = ReportKind::DocumentsReport, .showsLines = true};
    const QStringList sheets = pages(inFull), roll = pages(inFull, PageSize::Roll80);
    // The client's balance goes from 0 to -100 with the bill, to -40 with the payment of 60, and
    // to -91 with the 51 lines at 1 each.
    EXPECT_TRUE(follow(sheets[0], {"Green tea", "100", "Previous", "0", "Current", "-100", "Payment in", "cash", "60", "-100", "-40"}))
        << sheets[0].toStdString();
    EXPECT_TRUE(follow(sheets.join(u' '), {"-40", "-91"})) << sheets.join(u' ').toStdString();
    // The two sales took 1 + 51 teas out of the store, so it stood at -52 before 30 were counted.
    // Nothing had moved in the cellar.
    EXPECT_TRUE(follow(sheets.last(), {"Inventory", "Green tea", "store", "-52", "30", "cellar", "0", "8"}))
        << "what was there before: " << sheets.last().toStdString();
    EXPECT_EQ(roll.size(), 5) << "one page for each, and two for the long one";
}

TEST_F(DocumentReports, TellAPaymentBehindItsBill)
{
    Document bill;
    bill.type = Sale;
    bill.client = ali;
    bill.lines = {line(tea, 1, 100)};
    // One call stores the bill and its payment, and both reports must still put the bill first.
    payBill(db, bill, {payment(100, drawer)}, owner);
    for (const ReportKind kind : {ReportKind::AccountStatement, ReportKind::DocumentsReport}) {
        const QString page = pages({.kind = kind})[0];
        EXPECT_TRUE(follow(page, {"Sale bill (", "Payment in ("})) << page.toStdString();
    }
}
