/*
 * Tests what the printed papers say, by reading their words instead of comparing pictures. Most
 * tests build a printout from the samples, change a line, a setting or a permission, and look for
 * words that must or mustn't appear. read() flattens all pages into one line of text, while
 * textsOf() is used directly where pages or line breaks matter. Two tests use a ShopWithDocuments,
 * because they need balances and stocks that follow from stored documents.
 */
#include "base/translator.h"
#include "ledger/shopwithdocuments.h"
#include "paper/barcode.h"
#include "printing/samples.h"
#include "testing/papertexts.h"
#include "testing/printing.h"

class DocumentPapers : public PaperTest
{
protected:
    // The translator is one instance for the whole process. TearDown() sets Arabic again, so that
    // English doesn't leak into later tests.
    void SetUp() override { Translator::instance().setLocale("en"); }
    void TearDown() override { Translator::instance().setLocale("ar"); }

    static PaperFrame frame(PageSize size) { return samples::frame(size, "en"); }
    /// All words in reading order, without the brackets, which the reader turns beside Arabic names.
    static QString read(const paper::Printout &printout) { return textsOf(printout).join(u' ').remove(u'(').remove(u')').simplified(); }
    static QString read(const Document &document, const PaperFrame &frame)
    {
        return read(documentPrintout(document, samples::facts(), frame));
    }
};

TEST_F(DocumentPapers, SayWhatADocumentHolds)
{
    // Each case holds the type, the paper, the words that must appear and those that mustn't. The
    // balances come from samples::facts() and not from the document, so 143 and 100 stand beside a
    // payment of 40 too. For the sale they fit: 143 less 43 is 100. "Total 4" is the start of a
    // number and rules out 40, 43 and 44 at once. In the inventory count, "7 2" is the stock
    // followed by the counted quantity.
    const std::tuple<DocumentType, PageSize, QStringList, QStringList> cases[] = {
        // 1.25 less 20 % and 27 less 2, then 1 off the bill
        {DocumentType::Sale,
         PageSize::Roll80,
         {"Sale bill 15", "7", "Client:", "Total item quantity: 15.5", "1.25", "27", "44", "43", "Previous balance: 143",
          "Current balance: 100", "Notes", "20", "Printed by:"},
         {"Payment in"}},
        {DocumentType::Sale,
         PageSize::A4Portrait,
         {"Sale bill 15", "Client:", "44", "43", "Previous balance: 143", "Current balance: 100", "Notes", "Page 1 of 1"},
         {}},
        {DocumentType::Purchase, PageSize::Roll80, {"Previous balance: 143"}, {}},
        {DocumentType::PaymentIn,
         PageSize::A4Portrait,
         {"Payment in 15", "Previous balance: 143", "Current balance: 100", "Total 40"},
         {"Fund account"}},
        {DocumentType::PaymentOut, PageSize::Roll80, {"Payment out 15", "Previous balance: 143"}, {"Fund account"}},
        {DocumentType::MoneyTransfer, PageSize::Roll80, {"Receiving fund account:", "Fund account", "Total 40"}, {"balance", "Client"}},
        {DocumentType::GoodsTransfer, PageSize::Roll80, {"Goods transfer 15", "To:"}, {"Total 4", "From"}},
        {DocumentType::Inventory, PageSize::A4Portrait, {"Inventory count 15", "From", "7 2"}, {"Total 4"}},
        {DocumentType::Loss, PageSize::A4Portrait, {"Loss 15"}, {"From", "To:"}}};
    for (const auto &[type, size, said, unsaid] : cases) {
        const QString text = read(samples::document(type), frame(size));
        for (const QString &words : said)
            EXPECT_TRUE(text.contains(words)) << words.toStdString() << " is missing in " << text.toStdString();
        for (const QString &words : unsaid)
            EXPECT_FALSE(text.contains(words)) << words.toStdString() << " stands in " << text.toStdString();
    }
}

TEST_F(DocumentPapers, LeaveOutWhatTheShopDoesntWantOrNobodyKnows)
{
    PaperFrame plain = frame(PageSize::Roll80);
    plain.settings.showBillNumber = plain.settings.showOrderNumber = plain.settings.numberItemsInReports = false;
    plain.company.reset();
    Document sale = samples::document(DocumentType::Sale);
    // The facts passed below still hold balances, but without a client none may be printed.
    sale.client = {};
    sale.notes.clear();
    sale.paymentDetails.clear();
    const QString text = read(documentPrintout(sale, samples::facts(), plain));
    for (const char *words : {"Sale bill 15", "#", "Client", "balance", "Notes", "+218"})
        EXPECT_FALSE(text.contains(words)) << words << " stands in " << text.toStdString();
}

TEST_F(DocumentPapers, TellCostsAndBalancesToThoseWhoMayKnow)
{
    // The new variable already hides the method of the same name here, so this-> is needed to call
    // it.
    PaperFrame frame = this->frame(PageSize::Roll80);
    // On a purchase the prices are costs, so prices, sums and balances go and only quantities
    // stay. On a sale they are what the client pays, so 43 remains.
    frame.showsCosts = false;
    const QString purchase = read(samples::document(DocumentType::Purchase), frame);
    EXPECT_TRUE(purchase.contains("Total item quantity: 15.5")) << purchase.toStdString();
    for (const char *words : {"1.25", "44", "43", "balance", "Sum"})
        EXPECT_FALSE(purchase.contains(words)) << words << " stands in " << purchase.toStdString();
    EXPECT_TRUE(read(samples::document(DocumentType::Sale), frame).contains("43"));

    frame.showsBalances = false;
    EXPECT_FALSE(read(samples::document(DocumentType::Sale), frame).contains("balance"));

    for (const PageSize size : {PageSize::Roll80, PageSize::A4Portrait}) {
        PaperFrame counting = this->frame(size);
        const Document count = samples::document(DocumentType::Inventory);
        // Proves first that the stock of 7 is found when it is allowed, or its absence below would
        // mean nothing. The word boundaries keep a 7 inside a longer number from matching.
        EXPECT_TRUE(read(count, counting).contains(QRegularExpression("\\b7\\b")));
        counting.showsStock = false;
        const QString blind = read(count, counting);
        EXPECT_FALSE(blind.contains(QRegularExpression("\\b7\\b"))) << "whoever counts could copy it: " << blind.toStdString();
    }
}

TEST_F(DocumentPapers, OfDraftsTellTheBalanceThatWillBe)
{
    ShopWithDocuments shop;
    const Client mona = shop.client("Mona");
    const Item tea = shop.item("tea");
    Document sale;
    sale.client = mona;
    sale.lines = {shop.line(tea, 1, 10)};
    shop.add(sale);
    // Must come after the first sale is stored. That sale of 10 brings the balance to -10, and the
    // draft of another 10 tells -20 as the balance to come, though it isn't part of the books yet.
    shop.isDraft = true;
    EXPECT_EQ(readDocumentFacts(shop.db, shop.add(sale)).balance, (BalanceChange{-10, -20}));
}

TEST_F(DocumentPapers, TellWhatLayInEachPlaceThatWasCounted)
{
    ShopWithDocuments shop;
    const Item tea = shop.item("tea");
    // Both lines hold the same item and differ only in their place, so a stock summed over all
    // places would show up as a wrong number.
    const auto count = [&](double inStore, double inCellar) {
        QList<Line> lines{shop.line(tea, inStore), shop.line(tea, inCellar)};
        lines[1].inventory = shop.cellar;
        return shop.add(DocumentType::Inventory, lines);
    };
    // The first count sets the stocks that the second one finds. The paper then names the place,
    // what lay there and what was counted: "store 20 18".
    count(20, 50);
    const Document second = count(18, 47);
    const QString text = read(documentPrintout(second, readDocumentFacts(shop.db, second), frame(PageSize::A4Portrait)));
    EXPECT_TRUE(text.contains("store 20 18") && text.contains("cellar 50 47")) << text.toStdString();
}

TEST_F(DocumentPapers, BearTheNameOfTheShopWhereTheCompanyHasNone)
{
    PaperFrame frame = this->frame(PageSize::Roll80);
    frame.settings.posName = "Corner shop";
    EXPECT_FALSE(read(samples::document(DocumentType::Sale), frame).contains("Corner shop"));
    // A company that exists but has no name, unlike the missing company in the test of what is
    // left out.
    frame.company = Company();
    EXPECT_TRUE(read(samples::document(DocumentType::Sale), frame).startsWith("Corner shop"));
    EXPECT_TRUE(read(itemLabel(samples::label(), {}, frame)).startsWith("Corner shop"));
}

TEST_F(DocumentPapers, CutLongBillsOnARoll)
{
    Document bill = samples::document(DocumentType::Sale);
    // Page two begins with row 51, so a page of the roll takes 50 rows and 120 rows need three
    // pages. The head of the table is repeated on page two, while the total quantity stands on the
    // first page and not on the second.
    bill.lines = QList<Line>(120, samples::line("item", 1, 1));
    const QStringList pages = textsOf(documentPrintout(bill, {}, frame(PageSize::Roll80)));
    ASSERT_EQ(pages.size(), 3);
    EXPECT_TRUE(pages[0].contains("Total item quantity: 120"));
    EXPECT_TRUE(pages[1].simplified().startsWith("# Name Qty Price Sum 51 item"));
    EXPECT_FALSE(pages[1].contains("Total"));
    EXPECT_TRUE(pages[2].contains("119"));

    bill.lines = QList<Line>(1000, samples::line("item", 1, 1));
    // More than 20 pages for 1000 rows means fewer than 50 rows a page on average.
    EXPECT_GT(textsOf(documentPrintout(bill, {}, frame(PageSize::A4Portrait))).size(), 20);
}

TEST_F(DocumentPapers, NeverDivideANumber)
{
    Document bill = samples::document(DocumentType::Sale);
    // 12 * 23456.125 is 281473.5. A number broken over two lines would be read with a space
    // inside, and contains() would miss it.
    bill.lines = {samples::line("A name that takes more than a line of the paper", 12, 23456.125)};
    const QString text = read(bill, frame(PageSize::Roll80));
    EXPECT_TRUE(text.contains("23456.125"));
    EXPECT_TRUE(text.contains("281473.5"));

    bill.number = 27598;
    bill.orderNumber = 401;
    paper::Printout ticket = kitchenTicket(bill, frame(PageSize::Roll80));
    // The width may change after the ticket is built, because lines are broken only when the
    // printout is laid out for reading. 48 mm are about 136 points.
    ticket.paper.size.setWidth(48 * 72 / 25.4); // of a roll of 58 mm
    const QString called = read(ticket);
    EXPECT_TRUE(called.contains("27598") && called.contains("401")) << called.toStdString();
}

TEST_F(DocumentPapers, TellTheKitchenItsNotesAndNoPrices)
{
    Document sale = samples::document(DocumentType::Sale);
    sale.lines[0].kitchenNotes = {KitchenNote{{}, "no sugar"}, KitchenNote{{}, "very hot"}};
    // A negative quantity tells the kitchen to take something back, so the sign has to be printed.
    sale.lines[1].quantity = -3;
    const QString text = read(kitchenTicket(sale, frame(PageSize::Roll80)));
    for (const char *words : {"Kitchen ticket 15", "* no sugar", "* very hot", "-3"})
        EXPECT_TRUE(text.contains(words)) << words << " is missing in " << text.toStdString();
    EXPECT_FALSE(text.contains("1.25"));
}

TEST_F(DocumentPapers, OfReportsCountTheirPagesAndSayWhenThereIsNothing)
{
    // The three filters show the three ways of telling a choice: none leaves the filter out,
    // several are counted as "2 selected", and a single one is named.
    const ReportHead head{.title = "Sales",
                          .shift = 5,
                          .from = QDateTime(QDate(2026, 5, 1), {}),
                          .filters = {{"Users:", {}}, {"Clients:", {"Ali", "Omar"}}, {"Tags:", {"new"}}}};
    // The forced break gives two pages on either paper, however little they hold.
    const paper::Block body = paper::column({"one", paper::pageBreak(), "two"});
    const QStringList roll = textsOf(reportPrintout(head, frame(PageSize::Roll80), body));
    ASSERT_EQ(roll.size(), 2);
    for (const char *words : {"Sales", "Shift: 5", "NA", "Clients: 2 selected", "Tags: new", "Page 1 of 2"})
        EXPECT_TRUE(roll[0].simplified().contains(words)) << words;
    EXPECT_FALSE(roll[0].contains("Users:"));
    // On a roll the footer belongs to the end of the last page, so the first must not have it.
    const QString footer = frame(PageSize::Roll80).station.footer.left(7);
    EXPECT_FALSE(roll[0].contains(footer));
    EXPECT_TRUE(roll[1].contains(footer));
    EXPECT_EQ(textsOf(reportPrintout(head, frame(PageSize::A4Portrait), body)).size(), 2);

    for (const PageSize size : {PageSize::Roll80, PageSize::A4Portrait})
        EXPECT_TRUE(read(reportPrintout(head, frame(size), {})).contains("No data available."));
}

TEST_F(DocumentPapers, KeepALabelOnItsPage)
{
    // Even the smallest label has to show all 13 digits on a single page. The width is checked in
    // points: 40 mm are about 113.39.
    for (const auto &[width, height] : {std::pair{40, 25}, {58, 40}, {30, 12}, {20, 10}}) {
        ItemLabelSettings settings;
        settings.paperWidth = width;
        settings.paperHeight = height;
        const paper::Printout label = itemLabel(samples::label(), settings, frame(PageSize::Roll80));
        const QStringList pages = textsOf(label);
        ASSERT_EQ(pages.size(), 1) << width;
        EXPECT_TRUE(pages[0].contains("6291001234561")) << width;
        EXPECT_NEAR(label.paper.size.width(), width * 72 / 25.4, 0.01);
    }
    LabelContent wrong = samples::label();
    // The default settings ask for EAN-13, which takes digits only. The label then says what is
    // wrong in place of the bars.
    wrong.code = "ABC";
    EXPECT_TRUE(read(itemLabel(wrong, {}, frame(PageSize::Roll80))).contains("ABC is not a valid EAN-13 code"));
}

TEST_F(DocumentPapers, SayWhenALabelIsTooSmallForItsCode)
{
    // Code 128 takes 11 modules a letter and 35 more for start, check and stop: 24 letters need
    // 299 and still fit on 40 mm, 27 need 332 and don't. The QR code has the same 900 letters
    // twice, so there the height decides.
    for (const auto &[letters, kind, height, fits] : {std::tuple(24, paper::Barcode::Code128, 25, true),
                                                      {27, paper::Barcode::Code128, 25, false},
                                                      {900, paper::Barcode::QrCode, 25, true},
                                                      {900, paper::Barcode::QrCode, 10, false}}) {
        ItemLabelSettings settings;
        settings.paperWidth = 40;
        settings.paperHeight = height;
        settings.barcodeTypeIndex = int(kind);
        LabelContent content = samples::label();
        content.code = QString(letters, 'A');
        const QString text = read(itemLabel(content, settings, frame(PageSize::Roll80)));
        // The two must differ: the message appears exactly when the code doesn't fit.
        EXPECT_NE(text.contains("too long"), fits) << text.toStdString();
    }
}

TEST_F(DocumentPapers, HaveNamesAboveTheirFiguresOnlyOnANarrowRoll)
{
    for (const auto &[width, isAbove] : {std::pair(58, true), {80, false}}) {
        paper::Printout receipt = documentPrintout(samples::document(DocumentType::Sale), {}, frame(PageSize::Roll80));
        receipt.paper.size.setWidth(width * 72 / 25.4);
        // Pages are joined with line breaks and read() is avoided, since it would turn the breaks
        // into spaces. The pattern matches when no letter or digit follows the name on its line,
        // which means that the figures stand below it.
        const QString text = textsOf(receipt).join(u'\n');
        EXPECT_EQ(text.contains(QRegularExpression("330 ml\\W*\n")), isAbove) << text.toStdString();
    }
}
