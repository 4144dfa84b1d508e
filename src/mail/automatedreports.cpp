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
static QString dueKey(const QString &shop) { return QStringLiteral("unsent reports ") + shop; }
static const QString refused = QStringLiteral("refused");

void AutomatedReports::follow()
{
    const Session::State state = m_session.state();
    if (state == Session::SignedIn && m_shop.isEmpty()) {
        m_shop = m_session.shopId();
        const auto stored = m_session.prefs().value(handledKey(m_shop)).as<QString>();
        m_handled = handledUpTo(stored ? QDateTime::fromString(*stored, Qt::ISODateWithMs) : QDateTime(), QDateTime::currentDateTime());
        rememberHandled();
        launch(check());
    } else if (state != Session::SignedIn && state != Session::SignedOut) {
        rememberHandled();
        m_shop.clear();
        m_waits.clear();
        emit waitingChanged();
        m_timer.stop();
    }
}

/// For the next start. Before it, only a report that is due or saved changes what that needs to know.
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

static QString mailOf(const AutomatedReport &report, const QString &address) { return report.id + u' ' + address; }

/// Kept for the next start, each with its time in a second line. Older versions had none.
AutomatedReports::Due AutomatedReports::due(const QString &shop) const
{
    Due due;
    for (const QString &stored : m_session.prefs().value(dueKey(shop)).toVariant().toStringList())
        due.insert(stored.section(u'\n', 0, 0), stored.section(u'\n', 1));
    return due;
}

void AutomatedReports::setDue(const QString &shop, const Due &due)
{
    Json::Array stored;
    for (auto mail = due.begin(); mail != due.end(); ++mail)
        stored.emplace_back(mail.key() + u'\n' + mail.value());
    m_session.prefs().set(dueKey(shop), stored);
    rememberHandled();
    emit waitingChanged();
}

QVariantMap AutomatedReports::waiting() const
{
    QVariantMap reasons;
    const Due due = this->due(m_shop);
    for (auto mail = due.begin(); mail != due.end(); ++mail) {
        const QVariantMap address{{QStringLiteral("address"), mail.key().section(u' ', 1)}};
        const QString reason =
            mail.value() == refused ? Translator::filled(qtTrId("address is refused"), address) : m_waits[mail.key()].reason;
        if (!reason.isEmpty())
            reasons.insert(mail.key().section(u' ', 0, 0), reason);
    }
    return reasons;
}

bool AutomatedReports::hasTurn(const QString &mail) const
{
    return due(m_shop).value(mail, refused) != refused && m_waits[mail].pause.hasExpired();
}

void AutomatedReports::wait(const QStringList &mails, const QString &reason)
{
    for (const QString &mail : mails) {
        Wait &wait = m_waits[mail];
        wait.reason = reason;
        wait.pause.setRemainingTime(wait.next);
        wait.next = std::min<std::chrono::minutes>(wait.next * 2, std::chrono::hours(4));
    }
    emit waitingChanged();
}

void AutomatedReports::reportSaved()
{
    rememberHandled();
    launch(check()); // which forgets addresses that are no longer there
}

void AutomatedReports::tryAgain()
{
    if (m_shop.isEmpty())
        return;
    m_waits.clear();
    Due due = this->due(m_shop);
    std::replace(due.begin(), due.end(), refused, toDateTimeText(QDateTime::currentDateTime()));
    setDue(m_shop, due);
    launch(check());
}

/// Sends what has just become due, and what still is.
QCoro::Task<> AutomatedReports::sendDue(QList<AutomatedReport> reports, QString shop, std::function<bool(const AutomatedReport &)> isDueNow)
{
    const Due before = this->due(shop);
    Due due = m_isSendingDue ? before : Due();    // what is being sent may be newer than these reports
    for (const AutomatedReport &report : reports) // those that were deleted or switched off meanwhile are due no more
        for (const QString &address : mailAddressesOf(report)) {
            const QString mail = mailOf(report, address);
            if (isDueNow(report)) {
                due[mail] = toDateTimeText(QDateTime::currentDateTime());
                m_waits.remove(mail);
            } else if (before.contains(mail))
                due[mail] = before[mail];
        }
    if (due != before)
        setDue(shop, due);
    const QStringList mails = due.keys();
    if (m_isSendingDue || std::none_of(mails.begin(), mails.end(), [this](const QString &mail) { return hasTurn(mail); }))
        co_return; // what has no turn now has it in a minute
    m_isSendingDue = true;
    const Outcome<bool> reached = co_await whileAlive(this, outcomeOf(Mailer::of(m_session).isServerReachable()));
    for (const AutomatedReport &report : reports) {
        QStringList addresses = shop == m_shop ? mailAddressesOf(report) : QStringList();
        addresses.removeIf([&](const QString &address) { return !hasTurn(mailOf(report, address)); });
        if (addresses.isEmpty())
            continue;
        if (reached.value || !reached.error.isEmpty()) {
            co_await whileAlive(this, send(report, shop, addresses, false));
            continue;
        }
        if (!waiting().contains(report.id))
            Messages::instance()->showErrorToast(told("report waits for the mail server", report));
        for (const QString &address : addresses)
            m_waits[mailOf(report, address)].reason = qtTrId("waits for the mail server"); // and is looked for each minute
        emit waitingChanged();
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
                       Failure::fixed(Translator::filled(QStringLiteral(" {names}"), {{QStringLiteral("names"), hidden}}))});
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
    Messages::instance()->showInfoFlash(qtTrId("Sending test reports..."));
    const QString shop = m_shop;
    const QList<AutomatedReport> reports = co_await whileAlive(this, read());
    if (shop != m_shop)
        co_return;
    QList<ReportKind> hidden;
    Sent all;
    for (const AutomatedReport &report : reports) {
        if (report.isActive && !hiddenAmong(report.reports).isEmpty()) {
            hidden += report.reports;
            continue;
        }
        const Sent sent = co_await whileAlive(this, send(report, shop, mailAddressesOf(report), true));
        all.mails += sent.mails;
        all.isWhole = all.isWhole && sent.isWhole;
    }
    demandRights(hidden); // says what was left out, and why
    if (all.isWhole && all.mails > 0)
        Messages::instance()->showSuccessToast(qtTrId("Test reports sent!"));
    else if (all.isWhole)
        Messages::instance()->showErrorToast(qtTrId("no active automated reports"));
}

/// What became of a mail, in words where it wasn't taken.
struct Refusal
{
    QString error;
    MailAnswer::Kind kind = MailAnswer::Accepted;

    bool isFinal() const { return kind == MailAnswer::Accepted || kind == MailAnswer::MailRefused; }
    bool isForAll() const { return !isFinal() && kind != MailAnswer::Unconfirmed; } ///< mails to this server
};
static QCoro::Task<Refusal> refusalOf(QFuture<void> sending)
{
    try {
        co_await sending;
    } catch (const MailFailure &failure) {
        co_return {failure.message(), failure.kind};
    } catch (const std::exception &failure) {
        co_return {messageOf(failure), MailAnswer::Unconfirmed};
    }
    co_return {};
}

/// Ends once another shop may be open: these people must not get its figures.
QCoro::Task<AutomatedReports::Sent> AutomatedReports::send(AutomatedReport report, QString shop, QStringList addresses, bool isTest)
{
    Sent sent;
    if (addresses.isEmpty())
        co_return sent;

    Mail mail{.subject = report.messageTitle,
              .text = report.messageContent.isEmpty() ? qtTrId("automated_report_email_body") : report.messageContent,
              .isRightToLeft = QGuiApplication::layoutDirection() == Qt::RightToLeft};
    mail.files = co_await whileAlive(this, makeFiles(report, shop));
    if (mail.files.isEmpty() && shop == m_shop) {
        Due due = this->due(shop);
        for (const QString &address : addresses)
            due.remove(mailOf(report, address));
        setDue(shop, due);
        Messages::instance()->showErrorToast(told("No PDFs generated for report", report));
        co_return {0, false};
    }
    sent.isWhole = mail.files.size() == report.reports.size();
    for (const QString &address : addresses) {
        const QString key = mailOf(report, address), since = due(shop).value(key);
        if (!isTest && shop == m_shop && !hasTurn(key)) // a test has taken it meanwhile
            continue;
        const bool hasFailed = m_waits.contains(key);
        mail.to = address;
        if (!isTest) // at each try the same
            mail.id = QUuid::createUuidV5({}, key + since).toByteArray(QUuid::Id128);
        Refusal refusal{qtTrId("shop closed before sending"), MailAnswer::Unreachable};
        if (shop == m_shop)
            refusal = co_await whileAlive(this, refusalOf(Mailer::of(m_session).send(mail)));
        Due due = this->due(shop);
        const bool staysDue = !refusal.isFinal() && due.value(key, refused) != refused;
        if (refusal.isFinal() && due.value(key) == since) { // else it has become due again
            due[key] = refused;
            if (refusal.error.isEmpty())
                due.remove(key);
            setDue(shop, due);
        } else if (staysDue && shop == m_shop)
            wait(refusal.isForAll() ? due.keys() : QStringList(key),
                 refusal.kind == MailAnswer::LoginRefused ? qtTrId("login is refused") : qtTrId("waits for the mail server"));
        const QVariantMap more{{QStringLiteral("address"), address}, {QStringLiteral("error"), refusal.error}};
        if (refusal.error.isEmpty()) {
            ++sent.mails;
            Messages::instance()->showSuccessToast(told("Reports sent successfully to", report, more));
            continue;
        }
        sent.isWhole = false;
        if (isTest || !staysDue || !hasFailed)
            Messages::instance()->showErrorToast(told(staysDue ? "report is sent later" : "Failed to send reports to", report, more));
        if (refusal.isForAll())
            break;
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
        Messages::instance()->showErrorToast(told("reports left out", report, {{QStringLiteral("reports"), leftOut}}),
                                             problems.join(u'\n'));
    co_return files;
}

QCoro::Task<> AutomatedReports::settle()
{
    constexpr std::chrono::seconds patience(30);
    if (isSending())
        co_await qCoro(this, &AutomatedReports::settled, patience);
}
