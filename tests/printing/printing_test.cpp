/*
 * Sends papers through a real print server and judges them by the bytes that reach its queues. The
 * fixture starts the queue, makes a shop in a temporary folder and opens a session on it. A test
 * then starts a job as a coroutine, lets hasPrinted() wait for its answer, and reads what has
 * arrived through jobs() and wordsOf(). Kitchen tests first link items to stations in the
 * database, since hasOrdered() finds its printers there. Jobs and messages pile up during a test,
 * so the expected counts are totals since SetUp().
 */
#include "data/writerecords.h"
#include "paper/barcode.h"
#include "platform/printers.h"
#include "printing/printing.h"
#include "printing/samples.h"
#include "session/session.h"
#include "testing/barcodescanner.h"
#include "testing/papertexts.h"
#include "testing/printing.h"
#include "testing/printqueue.h"
#include "testing/sampleshop.h"
#include "ui/forms.h"
#include "ui/messages.h"
#include <QPagedPaintDevice>
#include <QTemporaryFile>
#include <cups/raster.h>
#include <filesystem>

/// A shop with a real print queue.
class PrintingJobs : public PaperTest
{
protected:
    // A skip or a failed assertion in here keeps the test body from running, so the tests can use
    // m_queue and m_session without checking them for null.
    void SetUp() override
    {
        if (!PrintQueue::isPossible())
            GTEST_SKIP() << "only root can run a print server";
        m_queue = std::make_unique<PrintQueue>();
        const ProgramFolders folders = ensureDataFolder(m_folder.path());
        makeShop(folders, "Oasis");
        m_session = std::make_unique<Session>(folders);
        m_session->openShop();
        // The shop opens in the background, and the tests need its database, so nothing goes on
        // before the session has reached its sign-in state.
        ASSERT_TRUE(comes([this] { return m_session->state() == Session::SignedOut; }));
        m_station = samples::station(PageSize::Roll80);
        m_station.printer = Printer{"till", "till"};
    }

    // Waits for the answer of a job that may take several turns of the event loop. The optional
    // tells "no answer yet" from "answered false"; a job that never answers fails the expectation
    // and counts as false.
    bool hasPrinted(QCoro::Task<bool> job)
    {
        std::optional<bool> result;
        job.then([&](bool isDone) { result = isDone; });
        EXPECT_TRUE(comes([&] { return result.has_value(); }));
        return result.value_or(false);
    }
    /// What the printer got, one entry for each job, as soon as there are so many.
    QList<QByteArray> jobs(int count)
    {
        // The number has to match exactly, so a paper too many fails the test as well as one too
        // few. It counts the jobs of all queues since the start of the test.
        EXPECT_TRUE(comes([&] { return m_queue->jobs().size() == count; }));
        return m_queue->jobs();
    }
    Printing &printing() { return Printing::of(*m_session); }

    /// What a printer got, as the words on its pages with their places.
    struct Words
    {
        // In points, as the PDF gives them, and only from the first page.
        QSizeF page;
        qsizetype pages = 0;
        QStringList texts;
        // The outer bounds of the words on all pages. They start at impossible values, so that the
        // first word replaces them; without a word, top stays at 1e9 and a check for a small top
        // margin fails.
        double left = 1e9, right = 0, top = 1e9;
    };
    // Lets pdftotext list each word with its box and picks the figures out of that text. A text of
    // two words becomes two entries, so tests look for single words or join them first.
    Words wordsOf(const QByteArray &pdf)
    {
        // Opening the file for writing empties it, so the same name serves for one job after the
        // other.
        QFile file(m_folder.filePath("sent.pdf"));
        EXPECT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(pdf);
        file.close();
        QProcess reader;
        reader.start("pdftotext", {"-bbox", file.fileName(), "-"});
        EXPECT_TRUE(reader.waitForFinished(-1));
        const QString found = QString::fromUtf8(reader.readAllStandardOutput());
        Words words;
        static const QRegularExpression page(R"re(<page width="([\d.]+)" height="([\d.]+)")re"),
            word(R"re(<word xMin="([-\d.]+)" yMin="([-\d.]+)" xMax="([-\d.]+)" yMax="[-\d.]+">(.*)</word>)re");
        const QRegularExpressionMatch size = page.match(found);
        words.page = {size.captured(1).toDouble(), size.captured(2).toDouble()};
        words.pages = found.count("<page ");
        for (const QRegularExpressionMatch &match : word.globalMatch(found)) {
            words.left = std::min(words.left, match.captured(1).toDouble());
            words.top = std::min(words.top, match.captured(2).toDouble());
            words.right = std::max(words.right, match.captured(3).toDouble());
            words.texts.append(match.captured(4));
        }
        return words;
    }
    // Stores a station for a printer and returns the stored record, whose id prepare() needs to
    // link items to it. The queue needn't exist: tests name missing ones to make a kitchen fail.
    PrintStation kitchen(const QString &name, const QString &printer)
    {
        PrintStation station = samples::station(PageSize::Roll80);
        station.name = name;
        station.printer = Printer{printer, printer};
        return m_session->worker().runOnDatabaseWorker([station](DatabaseService &db) { return insertRecord(db, station); }).result();
    }
    // Lets a station make the item of a line. Each call adds a link and removes none. It waits for
    // the database, so that an order sent right afterwards already finds the station.
    void prepare(const Line &line, const PrintStation &station)
    {
        // Only the two ids go along, as copies, because the statement runs on the database worker.
        const auto add = [item = line.itemId, station = station.id](DatabaseService &db) {
            db.execute("INSERT INTO ItemPrinters (id, itemId, printerId) VALUES (?, ?, ?)", generateObjectId(), item, station);
        };
        m_session->worker().runOnDatabaseWorker(add).waitForFinished();
    }
    /// Tells the kitchens what an order is now.
    bool hasOrdered(const Document &sale)
    {
        // The order is passed as it stands now, not as a change; what is new for the kitchens is
        // worked out from what they were told before. Layla's name is what tests look for on the
        // tickets.
        const Waiter layla{true, Author(User{{}, "Layla"}), {}};
        m_session->worker().runOnDatabaseWorker([=](DatabaseService &db) { return layla.order(db, sale); }).waitForFinished();
        // This answers for all waiting tickets, so an older order that is still stuck makes it
        // false too.
        return hasPrinted(printing().printKitchenTickets());
    }

    // Members are destroyed from last to first: the session goes while its messages, the print
    // queue and the folder with its data still exist.
    QTemporaryDir m_folder;
    std::unique_ptr<PrintQueue> m_queue;
    Messages m_messages{nullptr};
    Forms m_forms{nullptr};
    std::unique_ptr<Session> m_session;
    PrintStation m_station;
};

TEST_F(PrintingJobs, CutThePaperAfterEachCopy)
{
    // Two copies have to arrive as two jobs, each with its own cutting bytes behind the PDF. One
    // job for both would be cut only once.
    m_station.copies = 2;
    EXPECT_TRUE(hasPrinted(printing().printDocument(samples::document(DocumentType::Sale), m_station)));
    const QList<QByteArray> sent = jobs(2);
    for (const QByteArray &copy : sent)
        EXPECT_TRUE(copy.startsWith("%PDF") && copy.endsWith("\x1b\x64\x02\n\n\n\n\n\x1d\x56\x30"));
    QFile file(m_folder.filePath("sent.pdf"));
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    file.write(sent[0]);
    file.close();
    // The total of the sample sale: 2 × 3.5 = 7, 12 × 1.25 less 20% = 12 and 1.5 × 18 less 2 = 25
    // make 44, and the bill's discount of 1 leaves 43. It also shows that the PDF stays readable
    // with the cutting bytes behind it.
    EXPECT_TRUE(textsOfPdf(file.fileName()).join(QString()).contains("43"));
}

TEST_F(PrintingJobs, LieWholeAndUprightOnThePaperOfTheirPrinter)
{
    // Each case offers the sheets of one printer, as a size in points with the unprintable edges
    // at its left and right, and tells which sheet the paper must choose. A roll of 80 mm is 80 /
    // 25.4 × 72 = 227 points wide.
    const struct
    {
        const char *name;
        PageSize page;
        QList<PrintQueue::Sheet> sheets;
        int taken; ///< which of them; -1: any size will do, so none is longer than its text
        int pages = 1;
    } cases[] = {{"a roll of 80 mm", PageSize::Roll80, {{{227, 842}, 11, 11}}, -1},
                 {"a roll that says what is printed of it", PageSize::Roll80, {{{204, 842}}}, -1},
                 {"a roll of fixed sheets", PageSize::Roll80, {{{227, 1200}, 11, 11}, {{227, 842}, 11, 11}}, 1},
                 {"a roll of 58 mm", PageSize::Roll80, {{{136, 842}}, {{204, 842}}}, 0},
                 {"a roll of short sheets", PageSize::Roll80, {{{204, 300}}}, 0, 2},
                 {"a receipt on an office printer", PageSize::Roll80, {{{595, 842}, 17, 17}, {{216, 360}}}, 0},
                 {"a sheet", PageSize::A4Portrait, {{{595, 842}, 25, 25}}, 0},
                 {"a sheet of another country", PageSize::A4Portrait, {{{612, 792}, 25, 25}}, 0}};
    int count = 0;
    Document sale = samples::document(DocumentType::Sale);
    // A wide number would be the first to lose digits on narrow paper. With a quantity of 1 it is
    // both the price and the sum of its line, hence two finds; the subtotal of 12382.75 and the
    // total of 12381.75 don't match it.
    sale.lines[0] = samples::line("tea", 1, 12345.75);
    for (const auto &[name, page, sheets, taken, pages] : cases) {
        // Every case gets a queue of its own, so no setting of an earlier printer can linger.
        const QString queue = QStringLiteral("driven%1").arg(count);
        m_queue->addDrivenPrinter(queue, sheets, taken < 0);
        m_station.pageSize = page;
        m_station.printer = Printer{queue, queue};
        // Without margins of the station, only the printer's own edges keep the text away from the
        // rim.
        m_station.left = m_station.top = m_station.right = m_station.bottom = 0;
        EXPECT_TRUE(hasPrinted(printing().printDocument(sale, m_station)));
        const QByteArray sent = jobs(++count).last();
        const Words words = wordsOf(sent);
        EXPECT_EQ(words.texts.count("12345.75"), 2) << name << ": " << words.texts.join(' ').toStdString();
        // A printer that takes any size has no chosen sheet, so -1 becomes 0 and its first sheet
        // gives the width to compare with.
        const PrintQueue::Sheet &sheet = sheets[std::max(taken, 0)];
        EXPECT_GE(words.left, sheet.left - 0.5) << name;
        EXPECT_LE(words.right, words.page.width() - sheet.right + 0.5) << name;
        EXPECT_LT(words.top, 60) << name << ": there is paper above it";
        EXPECT_NEAR(words.page.width(), sheet.size.width(), 1) << name;
        // The page must be shorter than the sheet exactly when the printer takes any length; on
        // fixed sheets it keeps the sheet's height. One point is left for rounding.
        EXPECT_EQ(words.page.height() < sheet.size.height() - 1, taken < 0) << name;
        EXPECT_EQ(words.pages, pages) << name;
    }
}

/// The dots of a page that a driver has made for its printer, black on white.
static QImage dotsIn(const QByteArray &job)
{
    // The raster library reads from a file descriptor, so the job goes through a file, which must
    // be wound back to its start after writing. Only the first page is read. Whatever fails gives
    // a null image.
    QTemporaryFile file;
    if (!file.open() || file.write(job) != job.size() || !file.seek(0))
        return {};
    const std::unique_ptr<cups_raster_t, void (*)(cups_raster_t *)> pages(cupsRasterOpen(file.handle(), CUPS_RASTER_READ), cupsRasterClose);
    cups_page_header2_t page;
    if (!pages || !cupsRasterReadHeader2(pages.get(), &page))
        return {};
    // The rows are read straight into the image, which needs a raster of one bit per dot whose
    // rows are no longer than those of the image. A set bit is ink, so colour 1 is black.
    QImage dots(int(page.cupsWidth), int(page.cupsHeight), QImage::Format_Mono);
    dots.setColorTable({qRgb(255, 255, 255), qRgb(0, 0, 0)});
    for (int y = 0; y < dots.height(); ++y)
        cupsRasterReadPixels(pages.get(), dots.scanLine(y), page.cupsBytesPerLine);
    return dots;
}

TEST_F(PrintingJobs, HaveBarcodesInTheDotsOfTheirPrinter)
{
    ItemLabelSettings settings;
    settings.barcodeTypeIndex = int(paper::Barcode::Code128);
    const LabelContent tea{"Green tea", "ABC-1234567890-XYZ", {}};
    // Printing takes a function that makes the label, not a finished one. It holds copies, so it
    // doesn't depend on how long the locals live.
    const auto label = [=] { return itemLabel(tea, settings, samples::frame(PageSize::Roll80)); };
    int count = 0;
    // Two resolutions with two edges make four labels. The bars must fall on whole dots of each
    // printer to be readable, also where the edge narrows the label.
    for (const int dotsPerInch : {203, 300})
        for (const double edge : {0.0, 3.5}) {
            const QString queue = QStringLiteral("labels%1").arg(count);
            m_queue->addDrivenPrinter(queue, {{{113, 71}, edge, edge}}, false, dotsPerInch);
            EXPECT_TRUE(hasPrinted(printing().print(label, Printer{queue, queue})));
            ++count;
            QString read;
            // The count is checked first, so last() is never called on an empty list and never
            // reads the label of the round before. What was read last is kept for the failure
            // message.
            EXPECT_TRUE(comes([&] {
                return m_queue->jobs().size() == count && (read = scanned(dotsIn(m_queue->jobs().last()))) == tea.code;
            })) << dotsPerInch
                << " dots from " << edge << " on: " << read.toStdString();
        }
}

TEST_F(PrintingJobs, AreSeveralForPagesOfSeveralSizes)
{
    // On a roll each page is as long as its text, so the break leaves a page with one line and a
    // longer one with two. As their sizes differ, they have to arrive as two jobs.
    const auto slices = [] {
        return paper::Printout{
            .title = "Slices", .paper = paper::Paper::roll(), .body = paper::column({"one", paper::pageBreak(), "two", "three"})};
    };
    EXPECT_TRUE(hasPrinted(printing().print(slices, *m_station.printer)));
    const QList<QByteArray> sent = jobs(2);
    const Words first = wordsOf(sent[0]), second = wordsOf(sent[1]);
    EXPECT_EQ(first.texts, QStringList{"one"});
    EXPECT_EQ(second.texts, (QStringList{"two", "three"}));
    EXPECT_LT(first.page.height(), second.page.height());
}

/// Each thread keeps to the print server that it has met first.
static int waitingAt(const QString &queue)
{
    return BackgroundThread().run([&] { return waitingJobs(queue); }).result();
}

TEST_F(PrintingJobs, OfAPrinterThatIsOffKeepNoOtherFromPrinting)
{
    m_queue->addDeadPrinter("labels");
    const Printer dead{"labels", "Label printer"};
    const auto label = [] { return paper::Printout{.title = "Label", .paper = paper::Paper::roll(), .body = "label"}; };
    // Only ten of the 600 labels are handed to the server, and 600 - 10 = 590 wait in the program.
    // The task is kept but not awaited, since this printer never finishes.
    const QCoro::Task<bool> labels = printing().print(label, dead, 600);
    ASSERT_TRUE(comes([this] { return printing().waitingPapers().contains("(590)"); })) << "the print server takes 500, for all printers";
    EXPECT_TRUE(hasPrinted(printing().printDocument(samples::document(DocumentType::Sale), m_station)));
    EXPECT_TRUE(hasPrinted(printing().openCashDrawer(*m_station.printer, "27,112,0,148,49")));
    // The drawer's code is a list of five numbers, and each becomes one byte of a raw job without
    // any PDF.
    EXPECT_EQ(jobs(2).last().size(), 5);
    // Still ten: the papers for the other printer haven't pushed more labels to the server.
    EXPECT_EQ(waitingAt("labels"), 10);
    ASSERT_TRUE(comes([this] { return m_messages.rowCount() > 0; }));
    const int text = m_messages.roleNames().key("message");
    // The message has to use the name that people see, not the name of the queue.
    EXPECT_TRUE(m_messages.data(m_messages.index(0), text).toString().contains("Label printer")) << "nobody knows which one has stopped";
}

TEST_F(PrintingJobs, WaitForTheirPrinterInTheirOrder)
{
    std::vector<QCoro::Task<bool>> papers;
    QStringList sent, arrived;
    const auto print = [&](int count) {
        for (int i = 0; i < count; ++i) {
            // Each paper carries its own number as its only word, from 0 upwards, so the arrived
            // words show the order directly.
            sent.append(QString::number(sent.size()));
            const auto paper = [text = sent.last()] { return paper::Printout{.title = text, .paper = paper::Paper::roll(), .body = text}; };
            papers.push_back(printing().print(paper, *m_station.printer));
        }
    };
    m_queue->switchOff();
    print(25);
    // Of 25 papers ten lie at the server and 15 wait in the program.
    ASSERT_TRUE(comes([this] { return waitingAt("till") == 10 && printing().waitingPapers().contains("(15)"); }));
    m_queue->switchOn();
    for (const QByteArray &paper : jobs(25))
        arrived += wordsOf(paper).texts;
    EXPECT_EQ(arrived, sent);
    // An empty text means that nothing waits.
    EXPECT_EQ(printing().waitingPapers(), QString());

    m_queue->switchOff();
    print(12);
    ASSERT_TRUE(comes([this] { return printing().waitingPapers().contains("(2)"); }));
    // The ten papers at the server are lost with the queue; the two that waited in the program
    // must outlast its absence. So 25 + 2 = 27 jobs arrive in all, and the last is the last one
    // sent.
    m_queue->removePrinter("till");
    // Leaves the printer missing for a while, so that the waiting papers really live through that
    // time.
    QTest::qWait(1500);
    m_queue->addPrinter("till");
    m_queue->switchOn();
    EXPECT_EQ(wordsOf(jobs(27).last()).texts, QStringList{sent.last()}) << "somebody has set the printer up anew";
}

TEST_F(PrintingJobs, WaitForAPrintServiceThatStartsAgain)
{
    const QString socket = qEnvironmentVariable("CUPS_SERVER");
    // The server is reached through a socket file here. While it has another name nobody can
    // connect, as if the service were down, though it goes on running.
    ASSERT_TRUE(QFile::rename(socket, socket + u'~'));
    QCoro::Task<bool> receipt = printing().printDocument(samples::document(DocumentType::Sale), m_station);
    // The message shows that at least one try has failed before the service comes back.
    ASSERT_TRUE(comes([this] { return m_messages.rowCount() > 0; }));
    EXPECT_TRUE(printing().waitingPapers().contains("(1)"));
    ASSERT_TRUE(QFile::rename(socket + u'~', socket));
    EXPECT_TRUE(hasPrinted(std::move(receipt)));
    EXPECT_EQ(jobs(1).size(), 1);
    // Still the one message: later tries and the success at the end add none.
    EXPECT_EQ(m_messages.rowCount(), 1);
}

TEST_F(PrintingJobs, ComeOnceWhenTheLineToThePrintServiceBreaks)
{
    FrailLine line;
    Document sale = samples::document(DocumentType::Sale);
    prepare(sale.lines[0], kitchen("Bar", "till"));
    int papers = 0;
    // A receipt is sent in two documents, and the line breaks at either, with both values of
    // isHeard. Each time exactly one whole paper must arrive, ending in its cut.
    for (const auto &[document, isHeard] : {std::pair(1, false), {1, true}, {2, false}, {2, true}}) { // pages, then their cut
        SCOPED_TRACE(QStringLiteral("%1 %2").arg(document).arg(isHeard).toStdString());
        line.breakAt(document, isHeard);
        EXPECT_TRUE(hasPrinted(printing().printDocument(sale, m_station)));
        EXPECT_TRUE(jobs(++papers).last().endsWith("\x1dV0"));
        if (document == 1) {
            // A new id makes this a new order. With the old one the kitchen would already know it
            // in the next round and get no ticket.
            sale.id = generateObjectId();
            line.breakAt(document, isHeard);
            // Unlike a receipt, a ticket isn't sent again within the same call. It stays among the
            // waiting orders, and the next call for kitchen tickets prints it.
            EXPECT_FALSE(hasOrdered(sale));
            EXPECT_NE(printing().waitingOrders(), QString());
            EXPECT_TRUE(hasPrinted(printing().printKitchenTickets()));
            EXPECT_TRUE(wordsOf(jobs(++papers).last()).texts.contains("Layla"));
        }
    }
    line.breakAt(1, false);
    // Opening the drawer isn't tried again either. The four receipts and two tickets so far make
    // six jobs, so the receipt below must be the seventh; a drawer code that came late would make
    // it eight.
    EXPECT_FALSE(hasPrinted(printing().openCashDrawer(*m_station.printer, "27,112,0,148,49")));
    EXPECT_TRUE(hasPrinted(printing().printDocument(sale, m_station)));
    EXPECT_TRUE(jobs(++papers).last().startsWith("%PDF"));
}

TEST_F(PrintingJobs, WaitAsOrdersWhileTheirKitchenIsOff)
{
    m_queue->addDeadPrinter("bar");
    const auto paint = [](QPagedPaintDevice &device, const PrinterPaper &) { return QPainter(&device).end(); };
    // Twenty empty pages go to the queue directly, past Printing, so more lie there than the ten
    // it puts up with. Each runs on a thread of its own, and waiting for it keeps the captured
    // paint alive.
    for (int order = 0; order < 20; ++order)
        BackgroundThread().run([&] { printPages("bar", "order", {595, 842}, paint); }).waitForFinished();
    Document sale = samples::document(DocumentType::Sale);
    sale.id = generateObjectId();
    prepare(sale.lines[0], kitchen("Bar", "bar"));
    prepare(sale.lines[1], kitchen("Oven", "till"));
    // The ticket for the bar isn't added to the full queue: the call answers false instead of
    // waiting for the printer, and the oven still gets its own.
    EXPECT_FALSE(hasOrdered(sale));
    EXPECT_EQ(jobs(1).size(), 1);
    EXPECT_TRUE(printing().waitingOrders().startsWith("Bar"));
}

TEST_F(PrintingJobs, SayWhenTheyFail)
{
    // Three ways to fail, each with one message of its own: a queue that doesn't exist, a drawer
    // code with something other than a number, and a document that no station prints by itself.
    m_station.printer = Printer{"renamed", "renamed"};
    EXPECT_FALSE(hasPrinted(printing().printDocument(samples::document(DocumentType::Sale), m_station)));
    EXPECT_EQ(m_messages.rowCount(), 1);
    EXPECT_FALSE(hasPrinted(printing().openCashDrawer(Printer{"till", "till"}, "27,x")));
    EXPECT_EQ(m_messages.rowCount(), 2);
    EXPECT_FALSE(hasPrinted(printing().printDirectly({samples::document(DocumentType::Inventory)})));
    EXPECT_EQ(m_messages.rowCount(), 3);
}

TEST_F(PrintingJobs, ComeFromAStationThatTakesNoneWhenSomebodyAsksForThem)
{
    kitchen("Kitchen", "till");
    // Without templates no station takes any kind of document by itself. The second argument says
    // that somebody has asked for the paper, and then a station is used all the same.
    m_session->worker().runOnDatabaseWorker([](DatabaseService &db) { db.execute("DELETE FROM PrintTemplates"); }).waitForFinished();
    const QList<Document> sale{samples::document(DocumentType::Sale)};
    EXPECT_FALSE(hasPrinted(printing().printDirectly(sale)));
    EXPECT_TRUE(hasPrinted(printing().printDirectly(sale, true)));
    EXPECT_EQ(jobs(1).size(), 1);
}

TEST_F(PrintingJobs, LeaveNoPapersOfAKilledProgramBehind)
{
    const QString folder = QStringLiteral("%1/%2-KILLED").arg(QDir::tempPath(), QCoreApplication::applicationName());
    ASSERT_TRUE(QDir().mkpath(folder));
    QFile paper(folder + "/sale.pdf");
    ASSERT_TRUE(paper.open(QIODevice::WriteOnly));
    paper.close();
    const std::filesystem::path path = folder.toStdString();
    // This comes after the file is made, because a new file renews the time of its folder. The
    // folder must look two days old to count as left behind.
    std::filesystem::last_write_time(path, std::filesystem::last_write_time(path) - std::chrono::hours(48));
    // The first call in this test creates the printing service, and that alone has to start the
    // tidying up.
    printing();
    EXPECT_TRUE(comes([&] { return !QFileInfo::exists(folder); }));
}

TEST_F(PrintingJobs, ReachTheKitchensOfTheirLines)
{
    Document sale = samples::document(DocumentType::Sale);
    sale.id = generateObjectId();
    sale.lines = sale.lines.first(1);
    EXPECT_TRUE(hasOrdered(sale)) << "paid goods that no kitchen makes";
    EXPECT_EQ(m_messages.rowCount(), 0);
    // The same lack of a kitchen is fine for a sale that just passes through, but is reported when
    // the caller says that somebody waits for the goods.
    EXPECT_FALSE(hasPrinted(printing().printKitchenTickets(true))) << "somebody waits for them";
    EXPECT_EQ(m_messages.rowCount(), 1);

    prepare(sale.lines[0], kitchen("Bar", "till"));
    EXPECT_TRUE(hasOrdered(sale));
    // The order is the same as before, so there is no difference to tell and no second ticket.
    EXPECT_TRUE(hasOrdered(sale));
    const QList<QByteArray> tickets = jobs(1); // then nothing had changed; a station that names no kitchen tickets isn't cut
    ASSERT_EQ(tickets.size(), 1);
    EXPECT_TRUE(wordsOf(tickets[0]).texts.contains("Layla")) << "the kitchen asks who has taken the order";
}

TEST_F(PrintingJobs, WaitForTheKitchensThatFail)
{
    Document sale = samples::document(DocumentType::Sale);
    sale.id = generateObjectId();
    sale.number = 12;
    sale.lines = sale.lines.first(2);
    sale.lines[0].name = "tea";
    sale.lines[1].name = "cake";
    // No queue has this name yet, so the bar fails while the oven prints.
    const PrintStation bar = kitchen("Bar", "broken");
    prepare(sale.lines[0], bar);
    prepare(sale.lines[1], kitchen("Oven", "till"));

    EXPECT_FALSE(hasOrdered(sale));
    EXPECT_TRUE(wordsOf(jobs(1)[0]).texts.contains("cake"));
    EXPECT_EQ(m_messages.rowCount(), 1);
    EXPECT_TRUE(printing().waitingOrders().contains("Bar") && !printing().waitingOrders().contains("Oven"))
        << printing().waitingOrders().toStdString();

    // The tea goes from 2 to 7, and neither number has reached the bar. Only the bar is concerned;
    // the cake is unchanged, so the oven gets nothing.
    sale.lines[0].quantity += 5;
    EXPECT_FALSE(hasOrdered(sale));
    EXPECT_EQ(m_queue->jobs().size(), 1) << "nobody has ordered more cake";

    Document other = sale;
    // A second order with 7 teas and no cake, which has to wait behind the first.
    other.id = generateObjectId();
    other.lines.removeLast();
    EXPECT_FALSE(hasOrdered(other));
    m_queue->addPrinter("broken");
    EXPECT_TRUE(hasOrdered(sale));
    // The first job was the cake. The missed 2 and the 5 added later come as one ticket for 7, and
    // the other order follows on its own.
    const QList<QByteArray> late = jobs(3).mid(1);
    const QString tea = wordsOf(late[0]).texts.join(' ');
    EXPECT_TRUE(tea.contains("7") && tea.contains("tea") && !tea.contains("cake")) << tea.toStdString();
    EXPECT_TRUE(wordsOf(late[1]).texts.contains("tea")) << "the order that was paid at once";
    EXPECT_EQ(printing().waitingOrders(), QString());

    m_queue->removePrinter("broken");
    // One tea more can't be printed and waits. Taking it back leaves the 7 that the bar knows, so
    // nothing waits any more and nothing is printed.
    other.lines[0].quantity += 1;
    EXPECT_FALSE(hasOrdered(other));
    other.lines[0].quantity -= 1;
    EXPECT_TRUE(hasOrdered(other)) << "a kitchen is told to stop what it has never begun";
    EXPECT_EQ(printing().waitingOrders(), QString());
    EXPECT_EQ(m_queue->jobs().size(), 3);

    other.lines[0].quantity += 1;
    EXPECT_FALSE(hasOrdered(other));
    // The waiting tea loses its station, so the order is listed by its number alone. As soon as
    // another station makes the same item, the ticket goes there.
    m_session->worker().runOnDatabaseWorker([bar](DatabaseService &db) { removeRecord(db, bar); }).waitForFinished();
    EXPECT_FALSE(hasPrinted(printing().printKitchenTickets())) << "nobody makes tea any more";
    EXPECT_TRUE(printing().waitingOrders().startsWith("(12)"));
    prepare(other.lines[0], kitchen("Garden", "till"));
    EXPECT_TRUE(hasPrinted(printing().printKitchenTickets()));
    EXPECT_TRUE(wordsOf(jobs(4).last()).texts.contains("tea"));
    EXPECT_EQ(printing().waitingOrders(), QString());
}

TEST_F(PrintingJobs, ReachTheirKitchenOnceWhileTheDiskIsFull)
{
    const auto execute = [this](const QByteArray &sql) {
        m_session->worker().runOnDatabaseWorker([sql](DatabaseService &db) { db.executeBatch(sql); }).waitForFinished();
    };
    Document sale = samples::document(DocumentType::Sale);
    sale.id = generateObjectId();
    sale.lines = sale.lines.first(1);
    sale.lines[0].quantity = 2;
    prepare(sale.lines[0], kitchen("Bar", "till"));
    // Every update of the tickets is refused while inserts still work: a ticket can be stored and
    // printed, but not marked as printed. Even so it must not count as waiting or come out twice.
    execute("CREATE TRIGGER full BEFORE UPDATE ON KitchenTickets BEGIN SELECT RAISE(ABORT, 'full'); END");
    EXPECT_TRUE(hasOrdered(sale));
    EXPECT_EQ(printing().waitingOrders(), QString());
    EXPECT_TRUE(hasPrinted(printing().printKitchenTickets()));

    // The kitchen has been told 2, though the table couldn't note it. The next ticket must
    // therefore say 5 - 2 = 3, not 5.
    sale.lines[0].quantity = 5;
    EXPECT_TRUE(hasOrdered(sale));
    execute("DROP TRIGGER full");
    EXPECT_TRUE(hasPrinted(printing().printKitchenTickets()));
    EXPECT_TRUE(wordsOf(jobs(2).last()).texts.contains("3"));
    EXPECT_EQ(m_messages.rowCount(), 0);
    // Once updates work again, the database itself must agree that nothing waits, not just the
    // running program.
    EXPECT_TRUE(m_session->worker().runOnDatabaseWorker([](DatabaseService &db) { return readWaitingOrders(db, {}).isEmpty(); }).result());
}
