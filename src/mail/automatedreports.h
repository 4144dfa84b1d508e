#pragma once
#include "mail/message.h"
#include "records/reminders.h"
#include "session/sessionpart.h"
#include <QCoroTask>
#include <QDeadlineTimer>
#include <QFuture>
#include <QObject>
#include <QPointer>
#include <QTimer>
#include <functional>
#include <qqmlintegration.h>

/// A report about everything, as a PDF on A4. Empty when there is nothing to report.
using MakeReport = std::function<QFuture<QByteArray>(ReportKind kind)>;

/// Whether a time of the day has come since `handled`, up to and including `now`. However long ago that was, it is one report.
bool isDue(const QTime &time, const QDateTime &handled, const QDateTime &now);
/// Up to when the reports are taken care of, by what was stored last or was known a minute ago.
QDateTime handledUpTo(const QDateTime &known, const QDateTime &now);
/// Of two times, by what a clock on the wall shows.
QDateTime laterOnTheWall(const QDateTime &one, const QDateTime &other);

/// Sends the shop's automated reports: every day at their times, when a shift ends, and all of them to try them out. It begins
/// with the first user who signs in, and goes on when nobody is signed in any more.
///
/// Each minute is taken care of once, also when the machine has slept or the clock was changed. What was due while the program
/// was closed is sent when it starts. A mail stays due until a server has said that it has it, or never will. After each failure it
/// waits twice as long, up to four hours. One that had arrived all the same comes again as the same message.
///
/// A report goes out with all its figures, and sending it asks no one. So whoever saves one, tries it out or chooses the server
/// that takes the mails needs the rights to what these tell.
class AutomatedReports : public QObject, public SessionPart<AutomatedReports>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(QVariantMap waiting READ waiting NOTIFY waitingChanged) ///< what is in the way of reports that are due, by their ids
public:
    /// By the feature that has the reports.
    void setMaker(const MakeReport &make) { m_make = make; }
    void setRightsCheck(std::function<bool(ReportKind kind)> isAllowed) { m_isAllowed = std::move(isAllowed); }

    /// Throws when some of the reports tell more than the user may see, and names them.
    void demandRights(const QList<ReportKind> &kinds) const;
    /// The same for a form: why reports of these kinds can't be saved, or nothing.
    Q_INVOKABLE QString refusal(const QStringList &names) const;
    bool areAllAllowed() const; ///< of all kinds
    /// What a report, by the names of its values, lacks without which it is never sent. These are the titles in its form.
    Q_INVOKABLE static QStringList missingIn(const QVariantMap &values);

    /// A report was added or edited.
    void reportSaved();
    /// What was refused is sent now: somebody has changed the server, or what it is told.
    void tryAgain();
    /// A shift was closed and is stored.
    void shiftEnded();
    /// Sends all that are active and that the user could save, to try them out, and says so when every mail was taken.
    Q_INVOKABLE void sendTest();

    /// Done when no report is on its way any more, or after a time that whoever closes the program can wait.
    QCoro::Task<> settle();
    bool isSending() const { return m_flows > 0; }

signals:
    void settled();
    void waitingChanged();

private:
    struct Sent
    {
        int mails = 0;
        bool isWhole = true;
    };
    /// Since when each mail is due, by report and address; `refused` for one that the server never takes.
    using Due = QMap<QString, QString>;
    /// What a due mail waits for, since it was tried.
    struct Wait
    {
        QString reason;                ///< in a few words
        std::chrono::minutes next{15}; ///< how long the next refusal makes it wait
        QDeadlineTimer pause{0};
    };
    /// Counts a flow that makes and sends reports, for as long as it runs.
    class Flow
    {
    public:
        explicit Flow(AutomatedReports *reports) : m_reports(reports) { ++reports->m_flows; }
        ~Flow()
        {
            if (m_reports && --m_reports->m_flows == 0)
                emit m_reports->settled();
        }
        Flow(const Flow &) = delete;

    private:
        const QPointer<AutomatedReports> m_reports;
    };

    friend SessionPart;
    explicit AutomatedReports(Session &session);
    void follow();
    QStringList hiddenAmong(const QList<ReportKind> &kinds) const;
    QFuture<QList<AutomatedReport>> read() const;
    QCoro::Task<> check();
    QCoro::Task<> doShiftEnded();
    QCoro::Task<> doSendTest();
    QCoro::Task<> sendDue(QList<AutomatedReport> reports, QString shop, std::function<bool(const AutomatedReport &)> isDueNow);
    QCoro::Task<Sent> send(AutomatedReport report, QString shop, QStringList addresses, bool isTest);
    void rememberHandled();
    Due due(const QString &shop) const;
    void setDue(const QString &shop, const Due &due);
    QVariantMap waiting() const;
    bool hasTurn(const QString &mail) const;
    void wait(const QStringList &mails, const QString &reason);
    QCoro::Task<QList<Mail::File>> makeFiles(AutomatedReport report, QString shop);

    Session &m_session;
    MakeReport m_make;
    std::function<bool(ReportKind)> m_isAllowed;
    QTimer m_timer;
    int m_flows = 0;
    QString m_shop;              ///< whose reports these are; empty until somebody has signed in
    QDateTime m_handled;         ///< up to when the times are taken care of
    QMap<QString, Wait> m_waits; ///< by report and address, too
    bool m_isSendingDue = false;
};
