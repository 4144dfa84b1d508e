#include "data/databaseworker.h"
#include "data/writerecords.h"
#include "items/itemsrepository.h"
#include "paper/barcode.h"
#include "testing/barcodescanner.h"
#include "testing/papertexts.h"
#include "testing/printing.h"
#include <QPainter>
#include <QRegularExpression>
#include <gtest/gtest.h>
#include <numeric>

using namespace paper;

using Pages = PaperTest;
using Papers = PaperTest;
using Barcodes = PaperTest;
using Pictures = PaperTest;

static Paper inDirection(Paper paper, Qt::LayoutDirection direction)
{
    paper.direction = direction;
    return paper;
}

static QList<Page> pagesOf(const Printout &printout)
{
    QList<Page> pages;
    forEachPage(printout, [&](const Page &page) { pages.append(page); });
    return pages;
}

static Block numbers(int count, const TableLook &look = {})
{
    QList<int> rows(count);
    std::iota(rows.begin(), rows.end(), 1);
    return table<int>(rows, {{.title = "Head", .cell = [](int n) { return QStringLiteral("row%1.").arg(n); }}}, look);
}

TEST_F(Pages, CarryEachRowOnceBelowTheRepeatedTitlesAndCountThemselves)
{
    const Printout printout{.title = "Numbers",
                            .paper = Paper::a4(),
                            .body = column({"first", numbers(300), "last"}),
                            .header = [](int page) { return page == 1 ? Block("Company") : gap(20); },
                            .footer = [](int page, int pages) { return QStringLiteral("Page %1 of %2").arg(page).arg(pages); }};
    const QStringList pages = textsOf(printout);
    ASSERT_GT(pages.size(), 8); // more than are kept while they are counted
    for (int i = 0; i < pages.size(); ++i) {
        EXPECT_EQ(pages[i].count("Head"), 1) << i;
        EXPECT_TRUE(pages[i].contains(QStringLiteral("Page %1 of %2").arg(i + 1).arg(pages.size()))) << i;
        EXPECT_EQ(pages[i].contains("Company"), i == 0);
    }
    const QString all = pages.join(QString());
    for (int n = 1; n <= 300; ++n)
        EXPECT_EQ(all.count(QStringLiteral("row%1.").arg(n)), 1) << n;
    EXPECT_TRUE(pages.first().contains("first"));
    EXPECT_TRUE(pages.last().contains("last"));
}

TEST_F(Pages, OfARollAreAsHighAsWhatStandsOnThem)
{
    const QList<Page> pages = pagesOf({.paper = Paper::roll(), .body = column({numbers(5), pageBreak(), numbers(50)})});
    ASSERT_EQ(pages.size(), 2);
    EXPECT_NEAR(pages[0].size().width(), 212.598, 0.001);
    EXPECT_GT(pages[1].size().height(), 5 * pages[0].size().height());
}

TEST_F(Pages, TakeWhatIsHigherThanOneOfThem)
{
    QStringList words;
    for (int i = 0; i < 3000; ++i)
        words.append(QStringLiteral("w%1,").arg(i));
    const Block row =
        table<QString>(QStringList{"short", words.join(u' ')}, {{.title = "Head", .cell = [](const QString &text) { return text; }},
                                                                {.cell = [](const QString &) { return "beside"; }}});
    const QString all = textsOf({.paper = Paper::a5(), .body = column({row, "end"})}, {}).join(QString());
    for (const QString &word : words)
        ASSERT_EQ(all.count(word), 1) << word.toStdString();
    EXPECT_EQ(all.count("beside"), 2);
    EXPECT_TRUE(all.contains("end"));
}

TEST_F(Pages, NeverEndWithAHeading)
{
    std::vector<Block> blocks;
    const Block heading = text("Heading", {.isHeading = true});
    for (int i = 0; i < 60; ++i) {
        const Block room = gap(i); // another height each time
        blocks.insert(blocks.end(), {heading, room, "text", column({heading, room}), column({column({heading, gap(4)}), heading, "text"})});
    }
    for (const QString &page : textsOf({.paper = Paper::a5(), .body = column(blocks)}))
        EXPECT_FALSE(page.trimmed().endsWith("Heading"));
}

TEST_F(Pages, AreNotAddedForADistance)
{
    for (int rows = 20; rows < 40; ++rows) {
        const Block body = column({column({numbers(rows), gap(60)}), column({gap(60)})});
        EXPECT_TRUE(textsOf({.paper = Paper::a5(), .body = body}).last().contains(QStringLiteral("row%1.").arg(rows)));
    }
}

TEST_F(Pages, NeverBeginWithTheEndOfATable)
{
    for (int rows = 20; rows < 60; ++rows) {
        const QString last = textsOf({.paper = Paper::a5(), .body = numbers(rows, {.foot = column({gap(15), "Sum of all"})})}).last();
        EXPECT_TRUE(last.contains(QStringLiteral("row%1.").arg(rows)) && last.contains("Sum of all")) << last.toStdString();
    }
}

TEST_F(Pages, StopAtTheirLimit)
{
    const Printout printout{.paper = Paper::a5(), .body = column(200'000, [](int i) { return QString::number(i); })};
    int pages = 0;
    EXPECT_THROW(forEachPage(
                     printout, [&](const Page &) { ++pages; }, previewPageLimit),
                 PageLimitExceeded);
    EXPECT_EQ(pages, 0);
}

TEST_F(Papers, ReadsInItsDirection)
{
    const Block body = column({row({"one", stretch(), "two"}),
                               table<int>(QList<int>{1}, {{.title = "three", .cell = [](int) { return "3"; }},
                                                          {.title = "four", .cell = [](int) { return "4"; }}}),
                               row({"price", gap(4), "(-25.5)", gap(4), "Cola (330 ml)"})});
    const auto inOrder = [&](Qt::LayoutDirection direction) {
        return textsOf({.paper = inDirection(Paper::roll(), direction), .body = body}).join(QString()).simplified();
    };
    EXPECT_EQ(inOrder(Qt::LeftToRight), "one two three four 3 4 price (-25.5) Cola (330 ml)");
    EXPECT_EQ(inOrder(Qt::RightToLeft), "two one four three 4 3 Cola (330 ml) (-25.5) price");
}

/// Where the words of a page stand, from its left.
static QMultiHash<QString, std::pair<double, double>> placesOf(const Printout &printout)
{
    static const QRegularExpression word("xMin=\"([0-9.]+)\".* xMax=\"([0-9.]+)\".*>(.*)</word>");
    QMultiHash<QString, std::pair<double, double>> places;
    const QString page = textsOf(printout, {"-bbox"}).first();
    for (auto match = word.globalMatch(page); match.hasNext();) {
        const QRegularExpressionMatch found = match.next();
        places.insert(found.captured(3), {found.captured(1).toDouble(), found.captured(2).toDouble()});
    }
    return places;
}

TEST_F(Papers, KeepFiguresWhole)
{
    const QList<double> rows{7000360.298, -12345678.125};
    std::vector<Column<double>> columns{{.title = "Name", .cell = [](double) { return "Coffee"; }, .share = 2.5, .align = Align::Start}};
    for (int i = 0; i < 5; ++i)
        columns.push_back({.title = "Amount", .cell = [](double amount) { return QString::number(amount, 'f', 3); }});
    for (const auto &[paper, look] :
         {std::pair(Paper::a4(), TableLook()), {Paper::roll(), TableLook{.padding = 2, .nameAboveUpTo = anyWidth}}})
        for (const Qt::LayoutDirection direction : {Qt::LeftToRight, Qt::RightToLeft}) {
            const auto places = placesOf({.paper = inDirection(paper, direction), .body = table<double>(rows, columns, look)});
            for (const char *whole : {"7000360.298", "-12345678.125"})
                EXPECT_EQ(places.count(whole), 5) << whole << " on " << paper.size.width();
            EXPECT_EQ(places.count("Coffee"), 2);
        }
}

TEST_F(Papers, LeaveNamesTheirRoom)
{
    const auto lines = [](const TableLook &look, const Paper &paper, int figures, double amount) {
        std::vector<Column<double>> columns{{.cell = [](double) { return "Arabic coffee"; }, .share = 2.5, .align = Align::Start}};
        for (int i = 0; i < figures; ++i)
            columns.push_back({.cell = [](double amount) { return QString::number(amount, 'f', 3); }});
        return textsOf({.paper = paper, .body = table<double>(QList{amount}, columns, look)}).first().trimmed().split('\n');
    };
    TableLook receipt = receiptTable;
    receipt.nameAboveUpTo = narrowRoll;
    for (const int firstNumber : {0, 1}) {
        receipt.firstNumber = firstNumber;
        EXPECT_EQ(lines(receipt, Paper::roll(), 2, 12.5).size(), 1) << "short figures stand beside the name";
        EXPECT_TRUE(lines(receipt, Paper::roll(), 2, 7000360.298).first().contains("Arabic coffee"));
    }
    EXPECT_TRUE(lines({}, Paper::a4(), 6, 7000360.298).join(' ').contains("Arabic coffee"));
}

TEST_F(Papers, StandFiguresOnTheirDecimalPoints)
{
    const QStringList figures{"1234.5", "7.25", "88", "-3", "25%", "99.125"};
    const auto places =
        placesOf({.paper = Paper::a4(), .body = table<QString>(figures, {{.cell = [](const QString &text) { return text; }}})});
    const double digit = (places.value("88").second - places.value("88").first) / 2;
    for (const QString &figure : figures) {
        const double minus = figure.startsWith('-') ? places.value("-3").second - places.value("-3").first - digit : 0;
        const double point =
            places.value(figure).first + minus + digit * double(QString(figure).remove('-').section('.', 0, 0).remove('%').size());
        EXPECT_NEAR(point, places.value("88").second, 0.2) << figure.toStdString();
    }
}

TEST_F(Papers, KeepsArabicTextAsText)
{
    const QString words = QStringLiteral("فاتورة بيع شاي أخضر");
    EXPECT_TRUE(textsOf({.paper = inDirection(Paper::a4(), Qt::RightToLeft), .body = words}).first().contains(words));
}

static bool isWhite(const QImage &picture, const QRect &area)
{
    for (int y = area.top(); y <= area.bottom(); ++y)
        for (int x = area.left(); x <= area.right(); ++x)
            if (qGray(picture.pixel(x, y)) < 250)
                return false;
    return true;
}

TEST_F(Papers, NeverLosesTextAtItsEdges)
{
    const QString name(300, u'W');
    Paper paper = Paper::roll();
    paper.margins = {10, 10, 10, 10};
    const Block cells = table<QString>(
        QStringList{name},
        {{.cell = [](const QString &text) { return text; }, .share = 0}, {.cell = [](const QString &text) { return text; }}}, receiptTable);
    for (const Block &block : {Block(name), row({"Client", gap(4), name}), row({name, stretch(), name}), cells}) {
        for (const Page &page : pagesOf({.paper = paper, .body = column({block})})) {
            const QImage picture = page.picture(144);
            EXPECT_TRUE(isWhite(picture, {0, 0, 18, picture.height()}));
            EXPECT_TRUE(isWhite(picture, {picture.width() - 18, 0, 18, picture.height()}));
        }
        EXPECT_EQ(textsOf({.paper = paper, .body = column({block})}, {}).join(QString()).count(u'W') % 300, 0);
    }
}

TEST_F(Papers, OfAReceiptKnowsOnlyWholeBlackDots)
{
    const Block body = column({divider(), box(gap(9), {.border = 0.1, .colour = dividerGrey, .fill = headerGrey}), leader(),
                               numbers(3, {.padding = 3}), divider({.height = 7.3, .thickness = 0.1})});
    const QImage picture = pagesOf({.paper = Paper::roll(), .body = body}).first().picture(203);
    int black = 0, grey = 0;
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < 100; ++x) { // left of the letters, whose curves the printer makes into dots
            const int shade = qGray(picture.pixel(x, y));
            black += shade < 8;
            grey += shade >= 8 && shade < 248;
        }
    EXPECT_GT(black, 500);
    EXPECT_EQ(grey, 0);
}

TEST_F(Barcodes, SayWhatTheTillFinds)
{
    const std::pair<Barcode, const char *> cases[] = {
        {Barcode::Itf16, "1234567890123452"},
        {Barcode::Itf14, "15400141288763"},
        {Barcode::Ean13, "6291001234561"},
        {Barcode::Ean13, "725272730706"}, // as every American product has it
        {Barcode::Ean13, "٦٢٩١٠٠١٢٣٤٥٧٨"},
        {Barcode::Ean8, "96385074"},
        {Barcode::Ean5, "52495"},
        {Barcode::Ean2, "53"},
        {Barcode::Isbn, "9780306406157"},
        {Barcode::Code39, "ABC-12"},
        {Barcode::Code93, "abc-93"},
        {Barcode::UpcA, "036000291452"},
        {Barcode::UpcA, "0012345678905"},
        {Barcode::UpcE, "01234565"},
        {Barcode::Code128, "abc-128"},
        {Barcode::Code128, "ABC-1234567890-XYZ"},
        {Barcode::Gs128, "(01)06291001234561(10)A7"},
        {Barcode::QrCode, "قهوة 7"},
        {Barcode::Codabar, "A1234B"},
        {Barcode::Itf, "123456"},
    };
    DatabaseWorker worker;
    worker.openPosDatabase({}, {});
    worker
        .runOnDatabaseWorker([&](DatabaseService &db) {
            Item item;
            item.defaultSalePrice.price = insertRecord(db, Price{{}, "sale price"});
            item.salePriceList = {item.defaultSalePrice};
            for (const auto &[kind, code] : cases) {
                item.name = code;
                item.codes = {code};
                insertRecord(db, item);
            }
            return true;
        })
        .result();
    constexpr double millimetre = 72 / 25.4;
    for (const double dotsPerInch : {203, 300})
        for (const auto &[kind, code] : cases) {
            Paper label{.size = QSizeF(50, 25) * millimetre, .margins = QMarginsF(2, 0, 2, 0) * millimetre, .isThermal = true};
            label.dotsPerInch = dotsPerInch;
            const QList<Page> pages = pagesOf({.paper = label, .body = column({text("name", {.size = 8}), barcode(kind, code, 15)})});
            ASSERT_EQ(pages.size(), 1);
            const QString read = scanned(pages.first().picture(dotsPerInch));
            const auto found = worker.runOnDatabaseWorker([read](DatabaseService &db) { return findScannedItem(db, read, {}); }).result();
            EXPECT_TRUE(found && found->codes == QStringList(code))
                << barcodeNames()[int(kind)].toStdString() << " in " << dotsPerInch << " dots says \"" << read.toStdString() << '"';
        }
}

TEST_F(Barcodes, OfSquaresTouchNothing)
{
    const Paper label{.size = {100, 60}, .isThermal = true};
    for (const Barcode kind : {Barcode::QrCode, Barcode::Pdf417, Barcode::DataMatrix, Barcode::Aztec}) {
        const Block body = column({divider({.height = 3, .thickness = 3, .colour = Qt::black}), barcode(kind, "ab12", 15)});
        const QImage picture = pagesOf({.paper = label, .body = body}).first().picture(203);
        const auto isWhiteAt = [&](int y) { return isWhite(picture, {0, y, picture.width(), 1}); };
        int y = 0;
        while (isWhiteAt(y))
            ++y;
        while (!isWhiteAt(y))
            ++y;
        EXPECT_LT(y, 20) << barcodeNames()[int(kind)].toStdString();
    }
}

TEST_F(Barcodes, RefuseWhatTheyWouldSayOtherwise)
{
    const std::pair<Barcode, const char *> cases[] = {{Barcode::Ean13, "6291001234562"},
                                                      {Barcode::Ean13, "62910012345"},
                                                      {Barcode::Ean13, "62910O123456"},
                                                      {Barcode::Ean13, "629100123456"},
                                                      {Barcode::Ean8, "6291001234561"},
                                                      {Barcode::Ean8, "9638507"},
                                                      {Barcode::Ean5, "123"},
                                                      {Barcode::Isbn, "080442957X"},
                                                      {Barcode::Isbn, "6291001234561"},
                                                      {Barcode::Code39, "abc-12"},
                                                      {Barcode::Code39, "قهوة"},
                                                      {Barcode::UpcA, "03600029145"},
                                                      {Barcode::UpcE, "0123456"},
                                                      {Barcode::UpcE, "21234565"},
                                                      {Barcode::UpcE, "01234566"},
                                                      {Barcode::Code128, "café"},
                                                      {Barcode::Gs128, "AB12"},
                                                      {Barcode::Codabar, "a1234b"},
                                                      {Barcode::Itf16, "123456789012345"},
                                                      {Barcode::Itf14, "1540014128876"},
                                                      {Barcode::Itf, "12345"},
                                                      {Barcode::Itf, "12a"},
                                                      {Barcode::Rm4scc, "sw1a1aa"},
                                                      {Barcode::Postnet, "abc"},
                                                      {Barcode::QrCode, ""}};
    for (const auto &[kind, code] : cases)
        EXPECT_FALSE(barcode(kind, code, 10)) << barcodeNames()[int(kind)].toStdString() << ' ' << code;
    const std::pair<Barcode, const char *> unread[] = {{Barcode::Telepen, "ab12"},    {Barcode::Pdf417, "ab12"},
                                                       {Barcode::DataMatrix, "ab12"}, {Barcode::Aztec, "ab12"},
                                                       {Barcode::Rm4scc, "SW1A1AA"},  {Barcode::Postnet, "12345"}};
    for (const auto &[kind, code] : unread) // by the reader of the test before
        EXPECT_TRUE(barcode(kind, code, 10)) << barcodeNames()[int(kind)].toStdString() << ' ' << code;
}

TEST_F(Pictures, ThatCantBeReadTakeNoRoom)
{
    QTemporaryDir folder;
    QFile file(folder.filePath("logo.png"));
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    file.write("no picture");
    file.close();
    EXPECT_FALSE(image(file.fileName(), 70, 100));
    EXPECT_FALSE(image("/gone.png", 70, 100));
    QImage logo(2000, 500, QImage::Format_ARGB32);
    logo.fill(Qt::transparent);
    ASSERT_TRUE(logo.save(file.fileName(), "PNG"));
    EXPECT_NEAR(pagesOf({.paper = Paper::roll(), .body = image(file.fileName(), 70, 100)}).first().size().height(), 17.5, 1);
}
