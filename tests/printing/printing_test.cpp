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
    m_station.id = "bar";
    Document sale = samples::document(DocumentType::Sale);
    Item drink;
    drink.supportedPrintStations = {m_station};
    sale.lines[0].item = drink;
    EXPECT_TRUE(hasPrinted(printing().printKitchenTickets(sale, sale)));
    EXPECT_TRUE(hasPrinted(printing().printKitchenTickets(sale)));
    EXPECT_EQ(jobs(1).size(), 1); // nothing had changed, then one ticket; a station that names no kitchen tickets isn't cut
}
