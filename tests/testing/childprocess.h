#pragma once
#include <QCoreApplication>
#include <QDateTime>
#include <QDeadlineTimer>
#include <QFileInfo>
#include <QProcess>
#include <QThread>
#include <cstdio>
#include <functional>
#include <gtest/gtest.h>

/// A disabled test of the same program, run in a process of its own so that it can be killed. It finds its folder by
/// `childFolder()` and tells how far it is by `tell()`.
class ChildProcess
{
public:
    ChildProcess(const char *test, const QString &folder)
    {
        QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
        environment.insert("TALVORO_FOLDER", folder);
        m_process.setProcessEnvironment(environment);
        m_process.setProcessChannelMode(QProcess::ForwardedErrorChannel);
        m_process.start(QCoreApplication::applicationFilePath(),
                        {"--gtest_also_run_disabled_tests", QString("--gtest_filter=%1").arg(test)});
    }
    ~ChildProcess() { kill(); }

    void waitForWord()
    {
        while (!m_said.contains("\n> ") && m_process.waitForReadyRead(60'000))
            m_said += m_process.readAll();
        ASSERT_TRUE(m_said.contains("\n> ")) << m_said.toStdString();
    }

    /// Waits for a first word, that long after it and then for the moment, ends the process the hard way, and returns the
    /// last word. A test that needs to hit something half done names the moment: how long a thing takes, no two machines agree.
    QByteArray killAfter(
        int milliseconds, const std::function<bool()> &isMoment = [] { return true; })
    {
        waitForWord();
        QThread::msleep(milliseconds);
        for (const QDeadlineTimer end(60'000); !isMoment() && !end.hasExpired();)
            QThread::usleep(100);
        kill();
        m_said += m_process.readAll();
        const qsizetype end = m_said.lastIndexOf('\n'), start = m_said.lastIndexOf("\n> ", end - 1);
        return m_said.sliced(start + 3, end - start - 3);
    }

private:
    void kill()
    {
        m_process.kill();
        m_process.waitForFinished();
    }

    QProcess m_process;
    QByteArray m_said;
};

/// A moment to kill whoever writes the file.
inline bool isBeingWritten(const QString &path)
{
    const QFileInfo file(path);
    return file.exists() && file.lastModified().msecsTo(QDateTime::currentDateTime()) < 5;
}

inline QString childFolder() { return qEnvironmentVariable("TALVORO_FOLDER"); }
inline void tell(const QString &word)
{
    std::printf("\n> %s\n", qUtf8Printable(word));
    std::fflush(stdout);
}
