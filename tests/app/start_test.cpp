/*
 * Starts real processes and ends them at awkward moments, to check that what they leave on the
 * disk is usable. One test kills a child while it makes a shop and then opens the folder itself;
 * others run the program, wait for words in its output and end it as the system would. Each
 * process gets a temporary folder, so runs don't meet unless a test wants them to. The last test
 * checks when a thread's own objects are destroyed.
 */
#include "app/firstrunholder.h"
#include "testing/childprocess.h"
#include "testing/printing.h"
#include "testing/sampleshop.h"
#include "testing/waiting.h"
#include "upkeep/posprofiles.h"
#include <QDir>
#include <QTemporaryDir>
#include <algorithm>
#include <array>
#include <thread>
#ifdef Q_OS_WIN
#include <windows.h>
#endif

// Disabled, so that an ordinary run skips it; the test below starts it by name in a child process.
// It takes the folder from its parent.
TEST(Child, DISABLED_MakesAShop)
{
    Session session(ensureDataFolder(childFolder()));
    session.openShop();
    FirstRunHolder wizard;
    wizard.initialize();
    ASSERT_TRUE(comes([&] { return wizard.isReady(); })) << wizard.error().toStdString();
    RecordEditor administrator;
    administrator.setList(wizard.users());
    administrator.setPreset(wizard.firstUser());
    // Said right before finish(), so that what follows is the making of the shop.
    tell("begins");
    wizard.finish(&administrator);
    // Keeps the process and its event loop going, so the work can proceed until the kill comes.
    QTest::qWait(60'000);
}

TEST(FirstRun, LeavesNoShopOrAWholeOneWhenItIsKilled)
{
    // Each round kills the child at a different point, to catch the making of the shop in
    // different stages.
    for (int round = 0; round < 12; ++round) {
        SCOPED_TRACE(round);
        const QTemporaryDir folder;
        ChildProcess("Child.DISABLED_MakesAShop", folder.path()).killAfter(round);

        const ProgramFolders folders = ensureDataFolder(folder.path());
        // Runs before the session opens, on whatever settings the killed child has left.
        PosProfiles(folders.data).repairSettings();
        Session session(folders);
        session.openShop();
        ASSERT_TRUE(comes([&] { return session.state() != Session::Starting; }));
        // No shop at all is a good outcome. Any other state must be a complete shop, in which the
        // first user can sign in.
        if (session.state() == Session::FirstRun)
            continue;
        ASSERT_EQ(session.state(), Session::SignedOut) << session.error().toStdString();
        session.signIn("admin", "");
        EXPECT_TRUE(comes([&] { return session.state() == Session::SignedIn; }));
    }
}

#ifdef Q_OS_WIN
/// What Windows tells each window when the user signs out, before it ends the programs.
static BOOL CALLBACK endSession(HWND window, LPARAM process)
{
    // EnumWindows goes through the top-level windows of all programs, so the owner has to be
    // compared with the wanted process before anything is sent.
    DWORD owner = 0;
    GetWindowThreadProcessId(window, &owner);
    // The end is announced only to a window that has agreed to it. SendMessageW returns when the
    // window has dealt with the message, so work done in its handler is finished by then.
    if (owner == DWORD(process) && SendMessageW(window, WM_QUERYENDSESSION, 0, 0))
        SendMessageW(window, WM_ENDSESSION, TRUE, 0);
    // FALSE would stop the enumeration at this window.
    return TRUE;
}
#endif

/// The program itself, in a folder of its own.
class Program
{
public:
    explicit Program(const QString &folder)
    {
        QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
        environment.insert("TALVORO_FOLDER", folder);
        // Makes Qt log its rendering, which is where shows() finds its words.
        environment.insert("QT_LOGGING_RULES", "qt.scenegraph.time.renderloop=true");
#ifdef Q_OS_WIN
        environment.insert("QT_QPA_PLATFORM", "windows"); // else it has no windows to which the system could talk
#endif
        m_process.setProcessEnvironment(environment);
        // Qt may log to the error channel, and says() reads just one stream.
        m_process.setProcessChannelMode(QProcess::MergedChannels);
        m_process.start(QStringLiteral(PROGRAM), QStringList());
    }
    bool shows() { return says("Frame rendered"); }
    bool says(const char *text)
    {
        // Output is collected, so a text that came earlier is found without waiting. The minute
        // applies to each wait for new output, not to the whole; silence for that long or the end
        // of the process gives false.
        while (!m_said.contains(text) && m_process.waitForReadyRead(60'000))
            m_said += m_process.readAll();
        return m_said.contains(text);
    }
    /// As the system ends it; the result is its exit code.
    int end()
    {
#ifdef Q_OS_WIN
        EnumWindows(endSession, LPARAM(m_process.processId()));
        // Windows ends the process by force after the messages, so 0 here says only that it is
        // gone, not how it exited.
        m_process.kill();
        return m_process.waitForFinished(60'000) ? 0 : -1;
#endif
        m_process.terminate();
        // -1 stands for a crash as well as for a program that is still running after a minute.
        return m_process.waitForFinished(60'000) && m_process.exitStatus() == QProcess::NormalExit ? m_process.exitCode() : -1;
    }

private:
    QProcess m_process;
    QByteArray m_said;
};

static int backupsIn(const QString &folder)
{
    return int(QDir(folder + "/talvoro_pos/Backups/Auto_Backups").entryList({"Backup-*"}, QDir::Dirs).size());
}

TEST(Program, BacksUpAShopWhenTheSystemEndsIt)
{
    for (const bool hasShop : {false, true}) {
        const QTemporaryDir folder;
        if (hasShop)
            makeShop(ensureDataFolder(folder.path()), "Oasis");
        Program program(folder.path());
        // Ending it before the first frame could hit a program that is still starting.
        ASSERT_TRUE(program.shows());
        EXPECT_EQ(program.end(), 0);
        // Without a shop there is nothing to back up, so no folder may appear.
        EXPECT_EQ(backupsIn(folder.path()), hasShop ? 1 : 0);
    }
}

TEST(Program, RunsOnceInAFolder)
{
    const QTemporaryDir folder;
    Program first(folder.path());
    // The first has to be up before the second starts, or it would not be certain which of them
    // finds the other.
    ASSERT_TRUE(first.shows());
    Program second(folder.path());
    EXPECT_TRUE(second.says("program already running"));
    EXPECT_TRUE(second.shows()) << "nobody is told";
    EXPECT_EQ(first.end(), 0);
}

TEST(Threads, EndWithTheirObjectsWhole)
{
    // Static, because it has to outlive the object whose destructor sets it, and because a local
    // class can't use an automatic variable of the function.
    static bool wasWhole = false;
    struct Object
    {
        std::array<int, 1'000'000> numbers; // so many that their memory goes back to the system when it is freed
        Object() { numbers.fill(7); }
        // Counts all the numbers again at destruction. Memory that was released or overwritten too
        // early would crash or give fewer sevens.
        ~Object() { wasWhole = std::ranges::count(numbers, 7) == std::ssize(numbers); }
    };
    std::thread([] { // not a QThread, whose end is told before its objects go
        static thread_local Object object;
        // A thread_local object in a function is built when control first reaches it. The write
        // uses it without changing the count, as every number is 7 already.
        object.numbers[0] = 7;
    }).join();
    // join() returns only after the thread's own objects are destroyed, so the result is set by
    // now.
    EXPECT_TRUE(wasWhole);
}
