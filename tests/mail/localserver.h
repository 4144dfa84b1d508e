/*
 * Runs a Python script as a mail server in a process of its own and reads what it reports, one
 * line of JSON at a time. The constructor returns once the server has told its port, from which
 * accountAt makes an account that setAccount stores.
 */
#pragma once
#include "base/outcome.h"
#include "mail/mailer.h"
#include "testing/waiting.h"
#include <QProcess>
#include <QTemporaryDir>
#include <gtest/gtest.h>

/// A mail server on this machine, with a certificate that these tests trust.
class LocalServer
{
public:
    explicit LocalServer(const QString &mode)
    {
        // Shared by the servers of one test run, so the slow making of a key happens once.
        static const QTemporaryDir folder;
        const QString certificate = folder.filePath("certificate.pem"), key = folder.filePath("key.pem");
        if (!QFile::exists(certificate))
            makeCertificate(certificate, key);
        // Set for each new server, because a test may have unset it.
        qputenv("SSL_CERT_FILE", QFile::encodeName(certificate));
        m_process.setProcessChannelMode(QProcess::ForwardedErrorChannel);
        m_process.start("/usr/bin/python3", {SERVER_SCRIPT, mode, certificate, key}); // Debian's own, which has the package
        // The port is the first line, so it has to be read before a test asks for mails.
        port = line().toDouble();
        EXPECT_GT(port, 0);
    }
    ~LocalServer()
    {
        m_process.closeWriteChannel();
        m_process.kill();
        m_process.waitForFinished();
    }

    /// The next thing that it says; none when it says nothing for as long as `patience` in ms.
    Json line(int patience = 60'000)
    {
        return QTest::qWaitFor([this] { return m_process.canReadLine(); }, patience) ? Json::parse(m_process.readLine()) : Json();
    }

    int port = 0;

private:
    static void makeCertificate(const QString &certificate, const QString &key)
    {
        QProcess openssl;
        openssl.start("openssl", {"req", "-x509", "-newkey", "rsa:2048", "-nodes", "-days", "2", "-subj", "/CN=localhost", "-addext",
                                  "subjectAltName=DNS:localhost", "-keyout", key, "-out", certificate});
        EXPECT_TRUE(openssl.waitForFinished(60'000) && openssl.exitCode() == 0) << openssl.readAllStandardError().toStdString();
    }

    QProcess m_process;
};

inline MailAccount accountAt(int port)
{
    return {.host = "localhost", .port = port, .user = "shop@example.com", .senderName = "متجر الواحة"};
}

// Waits for the answer and returns the error, which is empty on success.
inline QString setAccount(Mailer &mailer, const MailAccount &account, const QString &password)
{
    std::optional<QString> error;
    outcomeOf(mailer.setAccount(account, password)).then([&](const Outcome<void> &outcome) { error = outcome.error; });
    EXPECT_TRUE(comes([&] { return error.has_value(); }));
    return *error;
}
