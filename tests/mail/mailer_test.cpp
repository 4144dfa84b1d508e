#include "base/files.h"
#include "mail/localserver.h"
#include "platform/mailplugin.h"
#include "testing/openshop.h"
#include <QDirIterator>

/// Why a mail wasn't taken; nothing when it was.
static QString problem(QFuture<void> sending)
{
    EXPECT_TRUE(comes([&] { return sending.isFinished(); }));
    try {
        sending.waitForFinished();
        return {};
    } catch (const Failure &failure) {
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
    EXPECT_EQ(headers, QStringList({"Date", "From", "To", "Subject", "Message-ID", "MIME-Version", "Content-Type"}));
    EXPECT_EQ(mail["from"].toVariant().toStringList(), QStringList({"shop@example.com", "shop@example.com", "متجر الواحة"}));
    EXPECT_EQ(mail["to"].toVariant().toStringList(), QStringList("owner@example.com"));
    EXPECT_EQ(mail["subject"].toVariant().toString(), subject.simplified());
    EXPECT_LT(QDateTime::fromString(mail["date"].toVariant().toString(), Qt::ISODate).secsTo(QDateTime::currentDateTime()), 600);
    EXPECT_EQ(mail["text"].toVariant().toString().trimmed(), "1 < 2 & more\n.\nمع التحية");
    EXPECT_TRUE(mail["html"].toVariant().toString().contains("dir=\"rtl\""));
    EXPECT_TRUE(mail["html"].toVariant().toString().contains("<p>1 &lt; 2 &amp; more<br>.<br>مع التحية</p>"));
    const QVariantMap files = mail["files"].toVariant().toMap();
    EXPECT_EQ(files.value("first.pdf").toString().size(), 30'000 * 8);
    EXPECT_EQ(files.value(safeFileName(file)).toString(), "second") << QStringList(files.keys()).join(", ").toStdString();
    EXPECT_EQ(mail["defects"].toVariant().toList().size(), 0) << mail["defects"].toText().toStdString();

    for (const char *address : {"", "owner", "a@b.c\r\nRCPT TO:<thief@example.com>", "a@b.c,d@e.f", "a@b.c\n", "<a@b.c>"})
        EXPECT_EQ(problem(mailer.send({.to = address})), "invalid_email_format") << address;
}

TEST(Mailer, SaysWhyAMailWasNotTaken)
{
    OpenShop shop;
    Mailer &mailer = Mailer::of(shop.session);
    const Mail mail{.to = "owner@example.com"};
    const auto tried = [&](const MailAccount &account, const QString &password = "pässword") {
        return problem(mailer.send(mail, account, password));
    };
    {
        LocalServer server("good");
        MailAccount account = accountAt(server.port);
        EXPECT_EQ(tried(account, "wrong"), "mail login refused");
        account.host = "127.0.0.1"; // not what the certificate says
        EXPECT_EQ(tried(account), "mail server not trusted");
        qunsetenv("SSL_CERT_FILE");
        EXPECT_EQ(tried(accountAt(server.port)), "mail server not trusted");
    }
    {
        LocalServer server("plain");
        EXPECT_EQ(tried(accountAt(server.port)), "mail server without encryption");
        EXPECT_TRUE(server.line(500).isNull()); // it has heard no password
        EXPECT_EQ(tried(accountAt(1)), "mail server unreachable");
    }
    EXPECT_EQ(tried(accountAt(LocalServer("full").port)), "mail refused");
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
    EXPECT_EQ(problem(mailer.send({.to = "a@b.c"})), "mail server unreachable"); // it would have been told

    account.host = "127.0.0.1";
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

TEST(Mailer, DoesNotWaitForASilentServer)
{
    const LocalServer server("silent");
    const std::atomic_bool isGivenUp = false, isEnding = true;
    const auto answerOf = [&](int patience, const std::atomic_bool &end) {
        return mailPlugin().send({"localhost", server.port, "shop", "secret", patience}, "a@b.c", "a@b.c", "", end).kind;
    };
    EXPECT_EQ(answerOf(1, isGivenUp), MailAnswer::Silent);
    QElapsedTimer time;
    time.start();
    answerOf(60, isEnding);
    EXPECT_LT(time.elapsed(), 30'000);
}
