/*
 * Tests the sending of single mails, from the account and its password to the text that a real
 * server process receives. Most tests go through the Mailer of an open shop and compare either the
 * parsed mail or the reason for a failure. The last one calls the plugin underneath directly,
 * because it measures how long a server is waited for.
 */
#include "base/files.h"
#include "base/mailaddress.h"
#include "mail/localserver.h"
#include "platform/mailplugin.h"
#include "testing/openshop.h"
#include <QDirIterator>

/// Why a mail wasn't taken; nothing when it was.
static QString problem(QFuture<void> sending)
{
    // The event loop has to run until the mail is done; blocking at once could keep it from ever
    // finishing. After that, waitForFinished only throws what went wrong.
    EXPECT_TRUE(comes([&] { return sending.isFinished(); }));
    try {
        sending.waitForFinished();
        return {};
    } catch (const Failure &failure) {
        // The first piece is the key of the message, so the comparisons don't depend on a
        // language.
        return failure.pieces().front().text;
    }
}

TEST(Mailer, HandsInWhatItWasGiven)
{
    OpenShop shop;
    LocalServer server("good");
    Mailer &mailer = Mailer::of(shop.session);
    EXPECT_EQ(problem(mailer.send({.to = "owner@example.com"})), "mail not set up");
    EXPECT_EQ(setAccount(mailer, accountAt(server.port), "pässword"), "");

    // Both names try to start a header of their own with a line break. They are also long and not
    // ASCII, so they have to be encoded and folded as well.
    const QString subject = QString("المبيعات اليومية لمتجر الواحة، ").repeated(4) + "\r\nBcc: thief@example.com";
    const QString file = QString("فاتورة بيع 5/../").repeated(6) + "\r\nX-Evil: 1\".pdf";
    EXPECT_EQ(problem(mailer.send({.to = "owner@example.com",
                                   .subject = subject,
                                   .text = "1 < 2 & more\n.\nمع التحية",
                                   .files = {{"first.pdf", QByteArray("%PDF\n.\r\n").repeated(30'000)}, {file, "second"}},
                                   .isRightToLeft = true})),
              "");
    const Json mail = server.line();
    const QStringList headers = mail["headers"].toVariant().toStringList();
    // The full list shows that neither Bcc nor X-Evil became a header.
    EXPECT_EQ(headers, QStringList({"Date", "From", "To", "Subject", "Message-ID", "MIME-Version", "Content-Type"}));
    EXPECT_EQ(mail["from"].toVariant().toStringList(), QStringList({"shop@example.com", "shop@example.com", "متجر الواحة"}));
    EXPECT_EQ(mail["to"].toVariant().toStringList(), QStringList("owner@example.com"));
    // The line break has turned into a space, and the rest of the attempt stays as plain words in
    // the subject.
    EXPECT_EQ(mail["subject"].toVariant().toString(), subject.simplified());
    EXPECT_LT(QDateTime::fromString(mail["date"].toVariant().toString(), Qt::ISODate).secsTo(QDateTime::currentDateTime()), 600);
    EXPECT_EQ(mail["text"].toVariant().toString().trimmed(), "1 < 2 & more\n.\nمع التحية");
    EXPECT_TRUE(mail["html"].toVariant().toString().contains("dir=\"rtl\""));
    EXPECT_TRUE(mail["html"].toVariant().toString().contains("<p>1 &lt; 2 &amp; more<br>.<br>مع التحية</p>"));
    const QVariantMap files = mail["files"].toVariant().toMap();
    // The repeated piece has 8 bytes, so a lost dot or a changed line ending would alter the size.
    EXPECT_EQ(files.value("first.pdf").toString().size(), 30'000 * 8);
    EXPECT_EQ(files.value(safeFileName(file)).toString(), "second") << QStringList(files.keys()).join(", ").toStdString();
    EXPECT_EQ(mail["defects"].toVariant().toList().size(), 0) << mail["defects"].toText().toStdString();

    // An address isn't cleaned as a subject is. It is refused, since a repaired one might reach
    // somebody else.
    EXPECT_EQ(problem(mailer.send({.to = "a@b.c\r\nRCPT TO:<thief@example.com>"})), "invalid_email_format");
}

TEST(MailAddresses, AreThoseThatAServerTakes)
{
    // Letters of other scripts are fine on both sides of the @.
    for (const char *address : {"info@shop.com.ly", "ali-b@my-shop.ly", "ali.b+bills_2@x.co", "o'neil@example.com", "بريد@متجر.ليبيا"})
        EXPECT_TRUE(isMailAddress(address)) << address;
    for (const char *address :
         {"", "owner", "owner@shop", "@shop.ly", "ali@@shop.ly", "ali b@shop.ly", "ali..b@shop.ly", "ali@shop..ly", "ali@shop.ly.",
          "ali@-shop.ly", "ali@shop,ly", "a@b.c,d@e.f", "a@b.c\n", "<a@b.c>", "\u200fali@shop.ly", "a@b.c\r\nRCPT TO:<thief@example.com>"})
        EXPECT_FALSE(isMailAddress(address)) << address;
}

TEST(Mailer, SaysWhyAMailWasNotTaken)
{
    OpenShop shop;
    Mailer &mailer = Mailer::of(shop.session);
    const Mail mail{.to = "owner@example.com"};
    // Tries an account without storing it, so the cases don't affect each other.
    const auto tried = [&](const MailAccount &account, const QString &password = "pässword") {
        return problem(mailer.send(mail, account, password));
    };
    {
        LocalServer server("good");
        MailAccount account = accountAt(server.port);
        EXPECT_EQ(tried(account, "wrong"), "mail login refused");
        account.host = "127.0.0.1"; // not what the certificate says
        EXPECT_EQ(tried(account), "mail server not trusted");
        // The same server is now unknown to this process. This has to come after the cases that
        // need trust; the next LocalServer sets the variable again.
        qunsetenv("SSL_CERT_FILE");
        EXPECT_EQ(tried(accountAt(server.port)), "mail server not trusted");
    }
    {
        LocalServer server("plain");
        EXPECT_EQ(tried(accountAt(server.port)), "mail server without encryption");
        EXPECT_TRUE(server.line(500).isNull()); // it has heard no password
        EXPECT_EQ(tried(accountAt(1)), "mail server unreachable");
    }
    const LocalServer server("good");
    // Codes from 500 are final and count as refused. A 451 is temporary, so that mail is only not
    // confirmed.
    for (const auto &[address, key, reason] :
         {std::tuple("nobody@example.com", "mail refused", "550 5.1.1 No such user. 5.1.1 Ask the owner."),
          {"full@example.com", "mail refused", "552 The mailbox is full"},
          {"later@example.com", "mail not confirmed", "451 Try again in an hour"}}) {
        QString told;
        outcomeOf(mailer.send({.to = address}, accountAt(server.port), "pässword")).then([&](const Outcome<void> &outcome) {
            told = outcome.error;
        });
        EXPECT_TRUE(comes([&] { return !told.isEmpty(); }));
        // The server's words stand between marks that isolate their direction, so they don't get
        // mixed up with a text from right to left.
        EXPECT_EQ(told, qtTrId(key) + "\n\u2068" + reason + "\u2069");
    }
}

TEST(Mailer, KeepsAPasswordToItselfThatTheServerRepeats)
{
    OpenShop shop;
    const LocalServer server("good");
    MailAccount account = accountAt(server.port);
    account.user = account.address = "talkative@example.com";
    QString told;
    outcomeOf(Mailer::of(shop.session).send({.to = "owner@example.com"}, account, "open sesame")).then([&](const Outcome<void> &outcome) {
        told = outcome.error;
    });
    EXPECT_TRUE(comes([&] { return !told.isEmpty(); }));
    // The rest of the server's answer is kept because it helps to find the cause; stars replace
    // the secret in three places.
    EXPECT_EQ(told, qtTrId("mail login refused") + "\n\u2068535 5.7.8 Wrong login: *** *** ***\u2069");
}

TEST(Mailer, KeepsThePasswordToTheServerThatItBelongsTo)
{
    OpenShop shop;
    Mailer &mailer = Mailer::of(shop.session);
    MailAccount account = accountAt(1);
    EXPECT_EQ(setAccount(mailer, account, "pässword"), "");
    EXPECT_EQ(mailer.account(), account);
    account.senderName = "Oasis";
    EXPECT_TRUE(mailer.knowsPassword(OpenShop::mapOf(account)));
    EXPECT_EQ(setAccount(mailer, account, ""), "");
    // A new sender name leaves the password in force: the attempt gets as far as the server and
    // doesn't end with "mail password missing".
    EXPECT_EQ(problem(mailer.send({.to = "a@b.c"})), "mail server unreachable"); // it would have been told

    account.host = "127.0.0.1";
    // With another host the stored password no longer counts, so it can't be sent to a server that
    // it wasn't meant for.
    EXPECT_FALSE(mailer.knowsPassword(OpenShop::mapOf(account)));
    EXPECT_EQ(problem(mailer.send({.to = "a@b.c"}, account, {})), "mail password missing");

    // What lies about on the disk gives it to nobody else.
    QDirIterator files(shop.m_folders.data + "/..", QDir::Files, QDirIterator::Subdirectories);
    while (files.hasNext()) {
        const QFileInfo file(files.next());
        if (readFile(file.filePath()).contains("pässword"))
            EXPECT_EQ(file.permissions() & (QFile::ReadGroup | QFile::ReadOther), 0) << file.filePath().toStdString();
    }
}

TEST(Mailer, WaitsForAServerAsLongAsThatHelps)
{
    const LocalServer good("good"), silent("silent"), slow("slow");
    struct Case
    {
        const char *what;
        int port;
        const char *to;
        int patience, answerPatience; ///< seconds
        MailAnswer::Kind kind;
        int least, most; ///< seconds that it takes
    };
    // The first patience covers the talk as a whole, so a slow server can't stretch it with each
    // answer. The second covers the wait after the mail is handed in: "virus" is accepted after 3
    // seconds or more despite a patience of 2, and "lost" is given up after about 1 despite one of
    // 30.
    for (const Case &c : std::initializer_list<Case>{
             {"says nothing", silent.port, "a@b.c", 1, 60, MailAnswer::Unconfirmed, 1, 8},
             {"needs more than that for all its answers together", slow.port, "a@b.c", 3, 60, MailAnswer::Unconfirmed, 3, 10},
             {"looks at the mail for longer, and never says farewell", good.port, "virus@b.c", 2, 60, MailAnswer::Accepted, 3, 20},
             {"doesn't come back", good.port, "lost@b.c", 30, 1, MailAnswer::Unconfirmed, 1, 20}}) {
        const std::atomic_bool isGivenUp = false;
        QElapsedTimer time;
        time.start();
        const MailServer server{"localhost", c.port, "shop@example.com", "pässword", c.patience, c.answerPatience};
        const QByteArray mail = mailText({.to = c.to}, accountAt(c.port), QDateTime::currentDateTime());
        EXPECT_EQ(mailPlugin().send(server, "shop@example.com", c.to, mail, isGivenUp).kind, c.kind) << c.what;
        // A tenth is allowed for timers that fire early, so a least of 3 seconds means 2.7.
        EXPECT_GE(time.elapsed(), c.least * 900) << c.what;
        EXPECT_LT(time.elapsed(), c.most * 1000) << c.what;
    }
    // The flag is set before the call, so the send has to give up long before its patience of 60
    // seconds, or closing the program would hang on a silent server.
    const std::atomic_bool isEnding = true;
    QElapsedTimer time;
    time.start();
    mailPlugin().send({"localhost", silent.port, "shop", "secret", 60}, "a@b.c", "a@b.c", "", isEnding);
    EXPECT_LT(time.elapsed(), 30'000);
}
