#include "data/writerecords.h"
#include "printing/printing.h"
#include "printing/samples.h"
#include "session/session.h"
#include "testing/papertexts.h"
#include "testing/printing.h"
#include "testing/printqueue.h"
#include "testing/sampleshop.h"
#include "ui/forms.h"
#include "ui/messages.h"

/// A shop with a real print queue.
class PrintingJobs : public PaperTest
{
protected:
    void SetUp() override
    {
        if (!PrintQueue::isPossible())
            GTEST_SKIP() << "only root can run a print server";
        m_queue = std::make_unique<PrintQueue>();
        const ProgramFolders folders = ensureDataFolder(m_folder.path());
        makeShop(folders, "Oasis");
        m_session = std::make_unique<Session>(folders);
        m_session->openShop();
        ASSERT_TRUE(comes([this] { return m_session->state() == Session::SignedOut; }));
        m_station = samples::station(PageSize::Roll80);
        m_station.printer = Printer{"till", "till"};
    }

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
        const auto isWhole = [](const QByteArray &job) { return !job.startsWith("%PDF") || job.contains("%%EOF"); };
        EXPECT_TRUE(comes([&] {
            return m_queue->jobs().size() == count && !m_queue->jobs().last().isEmpty() &&
                   std::all_of(m_queue->jobs().begin(), m_queue->jobs().end(), isWhole);
        }));
        return m_queue->jobs();
    }
    Printing &printing() { return Printing::of(*m_session); }

    /// What a printer got, as the words on its pages with their places.
    struct Words
    {
        QSizeF page;
        QStringList texts;
        double left = 1e9, right = 0, top = 1e9;
    };
    Words wordsOf(const QByteArray &pdf)
    {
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
        for (const QRegularExpressionMatch &match : word.globalMatch(found)) {
            words.left = std::min(words.left, match.captured(1).toDouble());
            words.top = std::min(words.top, match.captured(2).toDouble());
            words.right = std::max(words.right, match.captured(3).toDouble());
            words.texts.append(match.captured(4));
        }
        return words;
    }
    PrintStation kitchen(const QString &name, const QString &printer)
    {
        PrintStation station = samples::station(PageSize::Roll80);
        station.name = name;
        station.printer = Printer{printer, printer};
        return m_session->worker().runOnDatabaseWorker([station](DatabaseService &db) { return insertRecord(db, station); }).result();
    }

    QTemporaryDir m_folder;
    std::unique_ptr<PrintQueue> m_queue;
    Messages m_messages{nullptr};
    Forms m_forms{nullptr};
    std::unique_ptr<Session> m_session;
    PrintStation m_station;
};

TEST_F(PrintingJobs, CutThePaperAfterEachCopy)
{
    m_station.copies = 2;
    EXPECT_TRUE(hasPrinted(printing().printDocument(samples::document(DocumentType::Sale), m_station)));
    const QList<QByteArray> sent = jobs(4);
    const QByteArray cut("\x1b\x64\x02\n\n\n\n\n\x1d\x56\x30");
    EXPECT_TRUE(sent[0].startsWith("%PDF"));
    EXPECT_EQ(sent[1], cut);
    EXPECT_TRUE(sent[2].startsWith("%PDF"));
    EXPECT_EQ(sent[3], cut);
    QFile file(m_folder.filePath("sent.pdf"));
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    file.write(sent[0]);
    file.close();
    EXPECT_TRUE(textsOfPdf(file.fileName()).join(QString()).contains("43"));
}

TEST_F(PrintingJobs, AreAsLargeAsTheirPagesAndLoseNothingAtTheEdges)
{
    constexpr double millimetre = 72 / 25.4;
    const struct
    {
        const char *name;
        PageSize page;
        QSize sheet;
        double edge; ///< that the printer doesn't reach, on both sides
        bool takesAnySize;
    } cases[] = {{"a roll of 80 mm", PageSize::Roll80, {227, 842}, 4 * millimetre, true},
                 {"a roll that says what is printed of it", PageSize::Roll80, {204, 842}, 0, true},
                 {"a roll of fixed sheets", PageSize::Roll80, {227, 842}, 4 * millimetre, false},
                 {"a sheet", PageSize::A4Portrait, {595, 842}, 25, false}};
    int count = 0;
    for (const auto &[name, page, sheet, edge, takesAnySize] : cases) {
        const QString queue = QStringLiteral("driven%1").arg(count);
        m_queue->addDrivenPrinter(queue, sheet, edge, takesAnySize);
        m_station.pageSize = page;
        m_station.printer = Printer{queue, queue};
        m_station.left = m_station.top = m_station.right = m_station.bottom = 0;
        EXPECT_TRUE(hasPrinted(printing().printDocument(samples::document(DocumentType::Sale), m_station)));
        const bool isCut = page == PageSize::Roll80;
        const Words words = wordsOf(jobs(count += isCut ? 2 : 1)[count - (isCut ? 2 : 1)]);
        EXPECT_TRUE(words.texts.join(' ').contains("43")) << name;
        EXPECT_GE(words.left, edge) << name;
        EXPECT_LE(words.right, words.page.width() - edge) << name;
        EXPECT_LT(words.top, 60) << name << ": there is paper above it";
        EXPECT_EQ(words.page.height() < 800, takesAnySize) << name;
    }
}

TEST_F(PrintingJobs, AreSeveralForPagesOfSeveralSizes)
{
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

TEST_F(PrintingJobs, SayWhenTheyFail)
{
    m_station.printer = Printer{"renamed", "renamed"};
    EXPECT_FALSE(hasPrinted(printing().printDocument(samples::document(DocumentType::Sale), m_station)));
    EXPECT_EQ(m_messages.rowCount(), 1);
    EXPECT_FALSE(hasPrinted(printing().openCashDrawer(Printer{"till", "till"}, "27,x")));
    EXPECT_EQ(m_messages.rowCount(), 2);
    EXPECT_FALSE(hasPrinted(printing().printDirectly({samples::document(DocumentType::Inventory)})));
    EXPECT_EQ(m_messages.rowCount(), 3);
}

TEST_F(PrintingJobs, ReachTheKitchensOfTheirLines)
{
    m_station = kitchen("Bar", "till");
    m_station.supportedTemplates = {};
    Document sale = samples::document(DocumentType::Sale);
    sale.id = generateObjectId();
    Item drink;
    drink.supportedPrintStations = {m_station};
    sale.lines[0].item = drink;
    EXPECT_TRUE(hasPrinted(printing().printKitchenTickets(sale, sale)));
    EXPECT_TRUE(hasPrinted(printing().printKitchenTickets(sale)));
    EXPECT_EQ(jobs(1).size(), 1); // nothing had changed, then one ticket; a station that names no kitchen tickets isn't cut

    sale.lines[0].item = Item();
    EXPECT_TRUE(hasPrinted(printing().printKitchenTickets(sale))) << "paid goods that no kitchen makes";
    EXPECT_EQ(m_messages.rowCount(), 0);
    EXPECT_FALSE(hasPrinted(printing().sendToKitchens(sale, {}))) << "somebody waits for them";
    EXPECT_EQ(m_messages.rowCount(), 1);
}

TEST_F(PrintingJobs, WaitForTheKitchensThatFail)
{
    Document sale = samples::document(DocumentType::Sale);
    sale.id = generateObjectId();
    sale.number = 12;
    Item drink, food;
    drink.supportedPrintStations = {kitchen("Bar", "broken")};
    food.supportedPrintStations = {kitchen("Oven", "till")};
    sale.lines = sale.lines.first(2);
    sale.lines[0].item = drink;
    sale.lines[1].item = food;
    sale.lines[0].name = "tea";
    sale.lines[1].name = "cake";

    EXPECT_FALSE(hasPrinted(printing().printKitchenTickets(sale)));
    EXPECT_TRUE(wordsOf(jobs(1)[0]).texts.contains("cake"));
    EXPECT_EQ(m_messages.rowCount(), 1);
    EXPECT_TRUE(printing().waitingOrders().contains("Bar") && !printing().waitingOrders().contains("Oven"))
        << printing().waitingOrders().toStdString();

    Document more = sale;
    more.lines[0].quantity += 5;
    EXPECT_FALSE(hasPrinted(printing().printKitchenTickets(more, sale)));
    EXPECT_EQ(m_queue->jobs().size(), 1) << "nobody has ordered more cake";

    const Document other = [&] {
        Document other = sale;
        other.id = generateObjectId();
        other.lines.removeLast();
        return other;
    }();
    EXPECT_FALSE(hasPrinted(printing().printKitchenTickets(other)));
    m_queue->addPrinter("broken");
    EXPECT_TRUE(hasPrinted(printing().printKitchenTickets(more, more)));
    const QList<QByteArray> late = jobs(3).mid(1);
    const QString tea = wordsOf(late[0]).texts.join(' ');
    EXPECT_TRUE(tea.contains("7") && tea.contains("tea") && !tea.contains("cake")) << tea.toStdString();
    EXPECT_TRUE(wordsOf(late[1]).texts.contains("tea")) << "the order that was paid at once";
    EXPECT_EQ(printing().waitingOrders(), QString());

    m_queue->removePrinter("broken");
    EXPECT_FALSE(hasPrinted(printing().printKitchenTickets(other)));
    Document cancelled = other;
    cancelled.lines.clear();
    EXPECT_TRUE(hasPrinted(printing().printKitchenTickets(cancelled, other))) << "a kitchen is told to stop what it has never begun";
    EXPECT_EQ(printing().waitingOrders(), QString());
    EXPECT_EQ(m_queue->jobs().size(), 3);
}
