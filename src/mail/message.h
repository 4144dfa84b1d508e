#pragma once
#include "records/field.h"
#include <QByteArray>
#include <QDateTime>
#include <QList>
#include <QString>
#include <QUuid>

/// A mail to one address.
struct Mail
{
    struct File
    {
        QString name;
        QByteArray content; ///< a PDF
    };

    QString to;
    QString subject;
    QString text;
    QList<File> files = {};
    bool isRightToLeft = false;
    QByteArray id = QUuid::createUuid().toByteArray(QUuid::Id128); ///< by which readers know one that comes again
};

/// Where the mails of a shop are handed in, and whose they are. Its password lies elsewhere.
struct MailAccount
{
    QString host;
    int port = 587;
    QString user;
    QString address; ///< of the sender; empty where the user's name is one
    QString senderName = QStringLiteral("Talvoro POS System");
    bool operator==(const MailAccount &) const = default;

    QString sender() const { return address.isEmpty() ? user : address; }

    static constexpr bool keepsDefaults = true;
    static constexpr auto fields =
        fieldList(field("host", &MailAccount::host), field("port", &MailAccount::port), field("user", &MailAccount::user),
                  field("address", &MailAccount::address), field("senderName", &MailAccount::senderName));
};

/// The mail as it goes over the wire. Whatever a name, a subject or a text holds, it stays where it belongs.
QByteArray mailText(const Mail &mail, const MailAccount &from, const QDateTime &now);
