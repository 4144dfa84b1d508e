#include "mail/automatedreports.h"
#include "base/datetimetext.h"
#include "base/flow.h"
#include "base/outcome.h"
#include "base/translator.h"
#include "data/readrecords.h"
#include "mail/mailer.h"
#include "ui/messages.h"
#include "upkeep/prefs.h"
#include <QCoroSignal>
#include <QGuiApplication>

/// As a clock on the wall shows it, by which people choose the times of their reports. In autumn it shows an hour twice.
static QDateTime onTheWall(const QDateTime &time) { return QDateTime(time.date(), time.time(), Qt::UTC); }

QDateTime laterOnTheWall(const QDateTime &one, const QDateTime &other) { return onTheWall(one) > onTheWall(other) ? one : other; }

bool isDue(const QTime &time, const QDateTime &handled, const QDateTime &now)
{
    if (!time.isValid())
        return false;
    QDateTime last(now.date(), time, Qt::UTC);
    if (last > onTheWall(now))
        last = last.addDays(-1);
    return last > onTheWall(handled);
}

static QDateTime beforeMinuteOf(const QDateTime &now) { return now.addMSecs(-1 - now.time().msecsSinceStartOfDay() % 60'000); }

QDateTime handledUpTo(const QDateTime &known, const QDateTime &now)
{
    // Nothing is known at the first start. A clock that was days ahead has been put right: nobody wants to wait for those days.
    return known.isValid() && known.date() <= now.date() ? known : beforeMinuteOf(now);
}

AutomatedReports::AutomatedReports(Session &session) : QObject(&session), m_session(session)
{
    m_timer.setSingleShot(true);
    connect(&m_timer, &QTimer::timeout, this, [this] { launch(check()); });
    connect(&session, &Session::stateChanged, this, &AutomatedReports::follow);
    connect(qApp, &QCoreApplication::aboutToQuit, this, &AutomatedReports::rememberHandled);
}

static QString handledKey(const QString &shop) { return QStringLiteral("automated reports ") + shop; }
static QString unsentKey(const QString &shop) { return QStringLiteral("unsent reports ") + shop; }
static QString leavingKey(const QString &shop) { return QStringLiteral("leaving reports ") + shop; }

void AutomatedReports::follow()
{
    const Session::State state = m_session.state();
    if (state == Session::SignedIn && m_shop.isEmpty()) {
        m_shop = m_session.shopId();
        const auto stored = m_session.prefs().value(handledKey(m_shop)).as<QString>();
        m_handled = handledUpTo(stored ? QDateTime::fromString(*stored, Qt::ISODateWithMs) : QDateTime(), QDateTime::currentDateTime());
        m_unsent = m_session.prefs().value(unsentKey(m_shop)).toVariant().toStringList();
        if (const QStringList cutOff = m_session.prefs().value(leavingKey(m_shop)).toVariant().toStringList();
            !cutOff.isEmpty() && !isSending()) {
            setUnsent(m_unsent + cutOff);
            m_session.prefs().remove(leavingKey(m_shop));
        }
        rememberHandled();
        launch(check());
    } else if (state != Session::SignedIn && state != Session::SignedOut) {
        rememberHandled();
        m_shop.clear();
        m_waiting.clear();
        emit waitingChanged();
        m_timer.stop();
    }
}

void AutomatedReports::rememberHandled()
{
    if (!m_shop.isEmpty())
        m_session.prefs().set(handledKey(m_shop), toDateTimeText(m_handled));
}

QFuture<QList<AutomatedReport>> AutomatedReports::read() const
{
    return m_session.worker().readOnDatabaseWorker([](DatabaseService &db) { return readRecords<AutomatedReport>(db); });
}

QCoro::Task<> AutomatedReports::check()
{
    const Flow flow(this);
    // Just after a minute begins. A timer doesn't notice that the machine sleeps or that the clock is changed, but so it is never
    // more than a minute late.
    const QDateTime now = QDateTime::currentDateTime();
    m_timer.start(60'200 - now.time().msecsSinceStartOfDay() % 60'000);
    const QString shop = m_shop;
    const QList<AutomatedReport> reports = co_await whileAlive(this, read()); // where that fails, the next minute makes up for it
    if (shop != m_shop)
        co_return;
    const QDateTime handled = handledUpTo(m_handled, now);
    m_handled = laterOnTheWall(handled, now);
    co_await whileAlive(this, sendDue(reports, shop, [=](const AutomatedReport &report) {
                            return report.type == AutomatedReportType::Scheduled && isDue(report.scheduleTime, handled, now);
                        }));
}

void AutomatedReports::shiftEnded() { perform(doShiftEnded(), "Error sending automated report"); }

QCoro::Task<> AutomatedReports::doShiftEnded()
{
    const Flow flow(this);
    const QString shop = m_shop;
    const QList<AutomatedReport> reports = co_await whileAlive(this, read());
    if (shop == m_shop)
        co_await whileAlive(
            this, sendDue(reports, shop, [](const AutomatedReport &report) { return report.type == AutomatedReportType::ShiftBased; }));
}

/// A text of this program with the report's title and more in its places.
static QString told(const char *key, const AutomatedReport &report, QVariantMap more = {})
{
    more.insert(QStringLiteral("title"), report.title);
    return Translator::filled(qtTrId(key), more);
}

static QStringList mailAddressesOf(const AutomatedReport &report)
{
    QStringList addresses;
    for (const AutomatedReportRecipient &recipient : report.recipients)
        if (report.isActive && recipient.type == QLatin1String("email"))
            addresses.append(recipient.value);
    return addresses;
}

/// A report on its way to one address, as it is stored while it is due.
static QString mailOf(const AutomatedReport &report, const QString &address) { return report.id + u' ' + address; }

void AutomatedReports::setUnsent(const QStringList &unsent)
{
    m_unsent = unsent;
    m_session.prefs().set(unsentKey(m_shop), Json(Json::Array(unsent.begin(), unsent.end())));
    rememberHandled();
}

void AutomatedReports::takeUnsent(const QString &mail)
{
    QStringList unsent = m_unsent;
    if (unsent.removeOne(mail))
        setUnsent(unsent);
}

/// A mail on its way is due no more, else it could go twice. Only when the power fails meanwhile it is due again at the next start.
void AutomatedReports::setLeaving(const QString &shop, const QString &mail, bool isLeaving)
{
    QStringList leaving = m_session.prefs().value(leavingKey(shop)).toVariant().toStringList();
    isLeaving ? leaving.append(mail) : void(leaving.removeOne(mail));
    m_session.prefs().set(leavingKey(shop), Json::fromVariant(leaving));
}

void AutomatedReports::setWaiting(const AutomatedReport &report, bool isWaiting)
{
    if (m_waiting.contains(report.id) == isWaiting)
        return;
    isWaiting ? m_waiting.append(report.id) : void(m_waiting.removeOne(report.id));
    emit waitingChanged();
    if (isWaiting)
        Messages::instance()->showErrorToast(told("report waits for the mail server", report));
}

/// Sends what has just become due, and what still is since the server couldn't be reached.
QCoro::Task<> AutomatedReports::sendDue(QList<AutomatedReport> reports, QString shop, std::function<bool(const AutomatedReport &)> isDueNow)
{
    QStringList unsent = m_isSendingDue ? m_unsent : QStringList(); // what is being sent may be newer than these reports
    for (const AutomatedReport &report : reports)                   // those that were deleted or switched off meanwhile are due no more
        for (const QString &address : mailAddressesOf(report))
            if (const QString mail = mailOf(report, address); !unsent.contains(mail) && (m_unsent.contains(mail) || isDueNow(report)))
                unsent.append(mail);
    if (unsent != m_unsent)
        setUnsent(unsent);
    if (m_unsent.isEmpty() || !m_pause.hasExpired() || m_isSendingDue) // what has no turn now has it in a minute
        co_return;
    m_isSendingDue = true;
    const Outcome<bool> reached = co_await whileAlive(this, outcomeOf(Mailer::of(m_session).isServerReachable()));
    const auto unsentOf = [this](const AutomatedReport &report) {
        QStringList addresses = mailAddressesOf(report);
        addresses.removeIf([&](const QString &address) { return !m_unsent.contains(mailOf(report, address)); });
        return addresses;
    };
    for (const AutomatedReport &report : reports) {
        const QStringList addresses = shop == m_shop ? unsentOf(report) : QStringList();
        if (!addresses.isEmpty() && (reached.value || !reached.error.isEmpty()))
            co_await whileAlive(this, send(report, shop, addresses));
        if (shop == m_shop)
            setWaiting(report, !unsentOf(report).isEmpty());
    }
    m_isSendingDue = false;
}

/// Names of those that the user may not see as a whole.
QStringList AutomatedReports::hiddenAmong(const QList<ReportKind> &kinds) const
{
    QStringList names;
    for (const ReportKind kind : kinds)
        if (!m_isAllowed || !m_isAllowed(kind))
            names.append(qtTrId(enumText(kind).toUtf8().constData()));
    names.removeDuplicates();
    return names;
}

void AutomatedReports::demandRights(const QList<ReportKind> &kinds) const
{
    if (const QStringList hidden = hiddenAmong(kinds); !hidden.isEmpty())
        throw Failure({Failure::key(QStringLiteral("no right to mailed reports")),
                       Failure::fixed(QStringLiteral(" \u2068%1\u2069").arg(hidden.join(QStringLiteral("\u2069, \u2068"))))});
}

bool AutomatedReports::areAllAllowed() const
{
    for (size_t kind = 0; kind < EnumTexts<ReportKind>::texts.size(); ++kind)
        if (!m_isAllowed || !m_isAllowed(ReportKind(kind)))
            return false;
    return true;
}

QString AutomatedReports::refusal(const QStringList &names) const
{
    QList<ReportKind> kinds;
    for (const QString &name : names)
        kinds.append(enumFromStoredText<ReportKind>(name));
    try {
        demandRights(kinds);
        return {};
    } catch (const Failure &failure) {
        return failure.message();
    }
}

QStringList AutomatedReports::missingIn(const QVariantMap &values)
{
    const QVariantList recipients = values.value(QStringLiteral("recipients")).toList();
    QStringList missing;
    if (values.value(QStringLiteral("reports")).toList().isEmpty())
        missing.append(qtTrId("select reports"));
    if (values.value(QStringLiteral("type")) != enumText(AutomatedReportType::ShiftBased) &&
        values.value(QStringLiteral("scheduleTime")).isNull())
        missing.append(qtTrId("schedule time"));
    if (std::none_of(recipients.begin(), recipients.end(),
                     [](const QVariant &recipient) { return recipient.toMap().value(QStringLiteral("type")) == QLatin1String("email"); }))
        missing.append(qtTrId("recipients"));
    return missing;
}

void AutomatedReports::sendTest() { perform(doSendTest()); }

QCoro::Task<> AutomatedReports::doSendTest()
{
    if (!m_session.hasPermission(PermissionKey::canAddAutomatedReports))
        throw Failure(QStringLiteral("no permission"));
    const Flow flow(this);
    Messages::instance()->showInfoFlash(qtTrId("Sending test reports..."), Messages::Action());
    QList<ReportKind> hidden;
    const Sent sent = co_await whileAlive(this, sendAll([&](const AutomatedReport &report) {
                                              const bool isHidden = report.isActive && !hiddenAmong(report.reports).isEmpty();
                                              if (isHidden)
                                                  hidden += report.reports;
                                              return !isHidden;
                                          }));
    demandRights(hidden); // says what was left out, and why
    if (sent.isWhole && sent.mails > 0)
        Messages::instance()->showSuccessToast(qtTrId("Test reports sent!"), Messages::Footer());
    else if (sent.isWhole)
        Messages::instance()->showErrorToast(qtTrId("no active automated reports"));
}

QCoro::Task<AutomatedReports::Sent> AutomatedReports::sendAll(std::function<bool(const AutomatedReport &)> isWanted)
{
    Sent all;
    const QString shop = m_shop;
    const QList<AutomatedReport> reports = co_await whileAlive(this, read());
    if (shop != m_shop)
        throw GivenUp();
    for (const AutomatedReport &report : reports)
        if (isWanted(report)) {
            const Sent sent = co_await whileAlive(this, send(report, shop, mailAddressesOf(report)));
            all.mails += sent.mails;
            all.isWhole = all.isWhole && sent.isWhole;
        }
    co_return all;
}

/// Why a mail wasn't sent, if it wasn't.
struct Refusal
{
    QString error;
    bool isForNow = false; ///< nothing has left the machine
};
static QCoro::Task<Refusal> refusalOf(QFuture<void> sending)
{
    try {
        co_await sending;
    } catch (const MailNotSent &failure) {
        co_return {failure.message(), true};
    } catch (const std::exception &failure) {
        co_return {messageOf(failure)};
    }
    co_return {};
}

/// Ends once another shop may be open: these people must not get its figures.
QCoro::Task<AutomatedReports::Sent> AutomatedReports::send(AutomatedReport report, QString shop, QStringList addresses)
{
    Sent sent;
    if (addresses.isEmpty())
        co_return sent;

    Mail mail{.subject = report.messageTitle,
              .text = report.messageContent.isEmpty() ? qtTrId("automated_report_email_body") : report.messageContent,
              .isRightToLeft = QGuiApplication::layoutDirection() == Qt::RightToLeft};
    mail.files = co_await whileAlive(this, makeFiles(report, shop));
    if (mail.files.isEmpty() && shop == m_shop) {
        for (const QString &address : addresses)
            takeUnsent(mailOf(report, address));
        Messages::instance()->showErrorToast(told("No PDFs generated for report", report));
        co_return {0, false};
    }
    sent.isWhole = mail.files.size() == report.reports.size();
    for (const QString &address : addresses) {
        mail.to = address;
        Refusal refusal{qtTrId("shop closed before sending")};
        const QString due = mailOf(report, address);
        const bool wasDue = shop == m_shop && m_unsent.contains(due);
        if (wasDue) {
            setLeaving(shop, due, true);
            takeUnsent(due);
        }
        if (shop == m_shop)
            refusal = co_await whileAlive(this, refusalOf(Mailer::of(m_session).send(mail)));
        if (refusal.isForNow && wasDue && shop == m_shop) {
            setUnsent(m_unsent + QStringList(due));
            m_pause.setRemainingTime(std::chrono::minutes(15)); // a line that breaks under large mails must not carry one each minute
        }
        if (wasDue)
            setLeaving(shop, due, false);
        const QVariantMap more{{QStringLiteral("address"), address}, {QStringLiteral("error"), refusal.error}};
        if (refusal.error.isEmpty()) {
            ++sent.mails;
            Messages::instance()->showSuccessToast(told("Reports sent successfully to", report, more), Messages::Footer());
        } else {
            sent.isWhole = false;
            Messages::instance()->showErrorToast(told("Failed to send reports to", report, more));
        }
    }
    co_return sent;
}

/// The reports as files. Those that are empty or can't be made are left out, and named.
QCoro::Task<QList<Mail::File>> AutomatedReports::makeFiles(AutomatedReport report, QString shop)
{
    QList<Mail::File> files;
    QStringList leftOut, problems;
    for (const ReportKind kind : report.reports) {
        Outcome<QByteArray> pdf;
        if (shop == m_shop)
            pdf = co_await whileAlive(this, outcomeOf(m_make(kind)));
        if (shop != m_shop)
            co_return {};
        const QString name = enumText(kind);
        if (!pdf.value.isEmpty())
            files.append({QStringLiteral("%1_%2.pdf").arg(name).arg(QDateTime::currentMSecsSinceEpoch()), pdf.value});
        else
            leftOut.append(qtTrId(name.toUtf8().constData()));
        if (!pdf.error.isEmpty())
            problems.append(leftOut.last() + QStringLiteral(": ") + pdf.error);
    }
    if (!leftOut.isEmpty() && !files.isEmpty())
        Messages::instance()->showErrorToast(
            told("reports left out", report, {{QStringLiteral("reports"), leftOut.join(QStringLiteral(", "))}}), problems.join(u'\n'));
    co_return files;
}

QCoro::Task<> AutomatedReports::settle()
{
    constexpr std::chrono::seconds patience(30);
    if (isSending())
        co_await qCoro(this, &AutomatedReports::settled, patience);
}
