#pragma once
#include "platform/printers.h"
#include <QtPlugin>
#include <map>
#include <mutex>
#include <stdexcept>

/// What the plug-in for printers offers. It is loaded when it is first needed: no start of the program waits for it.
class PrintersPlugin
{
public:
    virtual ~PrintersPlugin() = default;
    virtual QList<SystemPrinter> printers() = 0;
    /// The layouts of the device are sheets that its media allow, without margins.
    using PaintSheets = std::function<bool(QPagedPaintDevice &device, const PrinterMedia &media)>;
    virtual void printPages(const QString &queue, const QString &job, const PaintSheets &paint, const QByteArray &commands) = 0;
    virtual void printRaw(const QString &queue, const QString &job, const QByteArray &bytes) = 0;
    virtual void printRawNow(const QString &queue, const QString &job, const QByteArray &bytes, const QDeadlineTimer &until) = 0;
    virtual int waitingJobs(const QString &queue) = 0;

protected:
    /// Where commands can't be in the job of their pages. No other paper's come between the two jobs, and nobody hears of a failure of the
    /// second: he would print the pages again.
    void printTwoJobs(const QString &queue, const QString &job, const QByteArray &commands, const std::function<void()> &printPages)
    {
        std::unique_lock access(m_access);
        std::mutex &turn = m_turns[queue];
        access.unlock();
        const std::scoped_lock inTurn(turn);
        printPages();
        try {
            printRaw(queue, job, commands);
        } catch (const std::runtime_error &error) {
            qWarning("Behind the pages of %s: %s", qUtf8Printable(job), error.what());
        }
    }

private:
    std::mutex m_access;
    std::map<QString, std::mutex> m_turns; ///< at each queue
};
Q_DECLARE_INTERFACE(PrintersPlugin, "talvoro.PrintersPlugin")
