#pragma once
#include <QByteArray>
#include <QList>
#include <QString>
#include <QtPlugin>
#include <atomic>

/// Where and as whom mails are handed in.
struct MailServer
{
    QString host;
    int port = 587;
    QString user, password;
    // In seconds.
    int patience = 30;           ///< for all that comes before the mail, and for a server that stops taking it
    int answerPatience = 5 * 60; ///< behind its last byte: many servers look for viruses first
};

/// What became of a mail.
struct MailAnswer
{
    enum Kind {
        Accepted,
        Unreachable,  ///< no such server, or no network
        NotEncrypted, ///< the server offers no safe connection, so it was told nothing
        NotTrusted,   ///< it may be another server than it says
        LoginRefused,
        MailRefused, ///< for good
        Unconfirmed  ///< the server hasn't said that it has the mail, which may arrive all the same
    };
    Kind kind = Accepted;
    QString detail = {}; ///< in the words of the server or the system; never with the login
};

/// What the plug-in for mail offers. It is loaded when it is first needed: most shops start without sending anything. All of it
/// takes its time and belongs on a thread of its own.
class MailPlugin
{
public:
    virtual ~MailPlugin() = default;
    /// Hands in a whole mail, with its headers, for one address. Gives up soon after `isGivenUp` has become true.
    virtual MailAnswer send(const MailServer &server, const QString &from, const QString &to, const QByteArray &mail,
                            const std::atomic_bool &isGivenUp) = 0;
    /// Whether there is a way to the server. It is told no name, no password and no mail.
    virtual bool isReachable(const MailServer &server, const std::atomic_bool &isGivenUp) = 0;

    /// What this account of the machine keeps for the program, and no other account can read. Where the system has no store for
    /// that, it is a file in `folder`. An empty secret removes it. What fails throws std::runtime_error.
    virtual void keepSecret(const QString &folder, const QString &name, const QString &secret) = 0;
    virtual QString secret(const QString &folder, const QString &name) = 0; ///< empty where there is none
};
Q_DECLARE_INTERFACE(MailPlugin, "talvoro.MailPlugin")

/// Loads the plug-in at the first call. Throws std::runtime_error when it is missing.
MailPlugin &mailPlugin();
