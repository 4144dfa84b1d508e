#include "mail/mailer.h"
#include "base/flow.h"
#include "base/mailaddress.h"
#include "base/translator.h"
#include "mail/automatedreports.h"
#include "records/recordjson.h"
#include "ui/messages.h"
#include "upkeep/prefs.h"
#include <QGuiApplication>

Mailer::Mailer(Session &session) : QObject(&session), m_session(session)
{
    connect(&session, &Session::userChanged, this, &Mailer::rightsChanged);
    connect(&session, &Session::stateChanged, this, &Mailer::accountChanged); // another shop has another one
}

/// A mail that is still under way is given up.
Mailer::~Mailer() { m_isEnding = true; }

QString Mailer::accountKey() const { return QStringLiteral("mail account ") + m_session.shopId(); }

QString Mailer::secretName(const MailAccount &account) const
{
    return QStringLiteral("mail %1 %2 %3:%4").arg(m_session.shopId(), account.user, account.host, QString::number(account.port));
}

MailAccount Mailer::account() const
{
    const auto stored = m_session.prefs().value(accountKey()).as<QString>();
    return stored ? fromJson<MailAccount>(Json::parse(stored->toUtf8())) : MailAccount();
}

QVariantMap Mailer::accountMap() const { return toJson(account()).toVariant().toMap(); }

/// As a form has it; what was pasted often has blanks around it.
static MailAccount accountOf(const QVariantMap &values)
{
    auto account = fromJson<MailAccount>(Json::fromVariant(values));
    for (QString *text : {&account.host, &account.user, &account.address})
        *text = text->trimmed();
    return account;
}

bool Mailer::knowsPassword(const QVariantMap &account) const
{
    const MailAccount known = this->account();
    return !known.host.isEmpty() && secretName(accountOf(account)) == secretName(known);
}

QCoro::Task<> Mailer::setAccount(MailAccount account, QString newPassword)
{
    const QString before = secretName(this->account()), name = secretName(account), folder = m_session.folders().support;
    co_await whileAlive(this, m_thread.run([=] {
        if (!newPassword.isEmpty()) // first: where it can't be kept, the account stays as it was, with its own
            mailPlugin().keepSecret(folder, name, newPassword);
        if (before != name)
            mailPlugin().keepSecret(folder, before, {});
    }));
    const QFuture<void> saving = m_session.prefs().set(accountKey(), QString::fromUtf8(toJson(account).toText()));
    emit accountChanged();
    AutomatedReports::of(m_session).tryAgain();
    co_await saving;
}

/// In words that tell what to do. What the server has said stands behind them.
[[noreturn]] static void fail(const MailAnswer &answer)
{
    const char *key = nullptr;
    switch (answer.kind) {
    case MailAnswer::Accepted:
    case MailAnswer::MailRefused: key = QT_TRID_NOOP("mail refused"); break;
    case MailAnswer::Unreachable: key = QT_TRID_NOOP("mail server unreachable"); break;
    case MailAnswer::NotEncrypted: key = QT_TRID_NOOP("mail server without encryption"); break;
    case MailAnswer::NotTrusted: key = QT_TRID_NOOP("mail server not trusted"); break;
    case MailAnswer::LoginRefused: key = QT_TRID_NOOP("mail login refused"); break;
    case MailAnswer::Unconfirmed: key = QT_TRID_NOOP("mail not confirmed"); break;
    }
    std::vector<Failure::Piece> pieces{Failure::key(QString::fromLatin1(key))};
    if (!answer.detail.isEmpty())
        pieces.push_back(Failure::fixed(QStringLiteral("\n\u2068%1\u2069").arg(answer.detail)));
    throw MailFailure(pieces, answer.kind);
}

QFuture<void> Mailer::send(const Mail &mail, const MailAccount &account, const QString &newPassword)
{
    const QString folder = m_session.folders().support, name = secretName(account);
    return m_thread.run([=, this, now = QDateTime::currentDateTime()] {
        if (account.host.isEmpty())
            throw MailFailure({Failure::key(QStringLiteral("mail not set up"))}, MailAnswer::Unreachable);
        for (const QString &address : {mail.to, account.sender()})
            if (!isMailAddress(address))
                throw MailFailure({Failure::key(QStringLiteral("invalid_email_format")),
                                   Failure::fixed(QStringLiteral(": \u2068%1\u2069").arg(address.simplified()))},
                                  MailAnswer::MailRefused);
        const QString password = newPassword.isEmpty() ? mailPlugin().secret(folder, name) : newPassword;
        if (password.isEmpty())
            throw MailFailure({Failure::key(QStringLiteral("mail password missing"))}, MailAnswer::LoginRefused);
        const MailAnswer answer = mailPlugin().send({account.host, account.port, account.user, password}, account.sender(), mail.to,
                                                    mailText(mail, account, now), m_isEnding);
        if (answer.kind != MailAnswer::Accepted)
            fail(answer);
    });
}

QFuture<bool> Mailer::isServerReachable()
{
    constexpr int patience = 10; // seconds: without internet, whoever closes the program waits for this
    return m_thread.run([this, account = account()] {
        return account.host.isEmpty() || mailPlugin().isReachable({account.host, account.port, {}, {}, patience}, m_isEnding);
    });
}

/// Whoever chooses the server can read whatever the shop sends.
bool Mailer::isChangeable() const
{
    return m_session.hasPermission(PermissionKey::canShowDocuments) && AutomatedReports::of(m_session).areAllAllowed();
}

void Mailer::demandRight() const
{
    if (!m_session.hasPermission(PermissionKey::canEditAutomatedReports))
        throw Failure(QStringLiteral("no permission"));
    if (!isChangeable())
        throw Failure(QStringLiteral("no right to change the mail server"));
}

QCoro::Task<> Mailer::whileBusy(QCoro::Task<> flow)
{
    const auto setBusy = [this](bool isBusy) {
        m_isBusy = isBusy;
        emit busyChanged();
    };
    setBusy(true);
    std::exception_ptr failure;
    try {
        co_await whileAlive(this, std::move(flow));
    } catch (const GivenUp &) {
        throw;
    } catch (...) {
        failure = std::current_exception();
    }
    setBusy(false);
    if (failure)
        std::rethrow_exception(failure);
}

static QString passwordOf(const QVariantMap &values) { return values.value(QStringLiteral("password")).toString(); }

void Mailer::save(const QVariantMap &account) { perform(whileBusy(doSave(account))); }

QCoro::Task<> Mailer::doSave(QVariantMap account)
{
    demandRight();
    co_await whileAlive(this, setAccount(accountOf(account), passwordOf(account)));
    Messages::instance()->showSuccessToast(qtTrId("saved successfully"));
    emit saved();
}

void Mailer::sendTestMail(const QVariantMap &account) { perform(whileBusy(doSendTestMail(account))); }

QCoro::Task<> Mailer::doSendTestMail(QVariantMap account)
{
    demandRight();
    const MailAccount sender = accountOf(account);
    const Mail mail{.to = sender.sender(),
                    .subject = qtTrId("test mail"),
                    .text = qtTrId("test mail text"),
                    .isRightToLeft = QGuiApplication::layoutDirection() == Qt::RightToLeft};
    co_await whileAlive(this, send(mail, sender, passwordOf(account)));
    Messages::instance()->showSuccessToast(Translator::filled(qtTrId("test mail sent"), {{QStringLiteral("address"), mail.to}}));
}
