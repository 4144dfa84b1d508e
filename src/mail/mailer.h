#pragma once
#include "base/background.h"
#include "mail/message.h"
#include "platform/mailplugin.h"
#include "session/sessionpart.h"
#include <QCoroTask>
#include <QObject>
#include <QVariantMap>
#include <atomic>
#include <qqmlintegration.h>

/// Why a server didn't take a mail, in words and by its kind.
class MailFailure : public Failure
{
public:
    MailFailure(const std::vector<Piece> &pieces, MailAnswer::Kind kind) : Failure(pieces), kind(kind) {}
    const MailAnswer::Kind kind;
};

/// Sends the mails of the open shop, one after the other and on a thread of its own. Nobody has to wait for it.
class Mailer : public QObject, public SessionPart<Mailer>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(QVariantMap account READ accountMap NOTIFY accountChanged) ///< by the names of `MailAccount`
    Q_PROPERTY(bool busy READ isBusy NOTIFY busyChanged)                  ///< with what a form has asked for
    Q_PROPERTY(bool changeable READ isChangeable NOTIFY rightsChanged)    ///< by this user, who may see all that is sent
public:
    ~Mailer() override;

    MailAccount account() const;
    QVariantMap accountMap() const;
    /// The password goes to the system's own store. Without a new one the known one stays, but only for the same user of the same
    /// server: nobody may have it sent to another one.
    QCoro::Task<> setAccount(MailAccount account, QString newPassword);

    /// Done when the server has taken the mail. It fails in words for whoever has sent it, with `MailFailure` unless this machine is at fault.
    QFuture<void> send(const Mail &mail) { return send(mail, account(), {}); }
    /// The same with an account that is only tried out. An empty password is the one that is known.
    QFuture<void> send(const Mail &mail, const MailAccount &account, const QString &newPassword);

    /// Whether it is worth sending anything now. Without a server there is something else to say.
    QFuture<bool> isServerReachable();

    /// Whether the known password would do for an account that a form has changed.
    Q_INVOKABLE bool knowsPassword(const QVariantMap &account) const;
    // For the form: `account` with its "password", which may be missing.
    Q_INVOKABLE void save(const QVariantMap &account);         ///< ends with `saved`, or says why not
    Q_INVOKABLE void sendTestMail(const QVariantMap &account); ///< to the sender, and says what became of it

signals:
    void accountChanged();
    void busyChanged();
    void rightsChanged();
    void saved();

private:
    friend SessionPart;
    explicit Mailer(Session &session);
    bool isBusy() const { return m_isBusy; }
    bool isChangeable() const;
    QCoro::Task<> whileBusy(QCoro::Task<> flow);
    QCoro::Task<> doSave(QVariantMap account);
    QCoro::Task<> doSendTestMail(QVariantMap account);
    void demandRight() const;
    QString accountKey() const;
    QString secretName(const MailAccount &account) const;

    Session &m_session;
    bool m_isBusy = false;
    std::atomic_bool m_isEnding = false;
    BackgroundThread m_thread; // the last member: its jobs end before what they use
};
