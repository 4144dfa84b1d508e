#include "platform/mailplugin.h"
#include "platform/secrets.h"
#include <QDeadlineTimer>
#include <QFile>
#include <QObject>
#include <QRegularExpression>
#include <curl/curl.h>
#include <memory>
#include <stdexcept>

// libcurl hands the mails in. A connection is encrypted before anything is said on it that others may not know, and the server
// has to prove its name.

/// A mail on its way. libcurl gives each answer of a server its time; people wait for all of them together, so the clock is here.
struct Handover
{
    const QByteArray &mail;
    const std::atomic_bool &isGivenUp;
    const MailServer &server;
    QDeadlineTimer deadline{std::chrono::seconds(server.patience)};
    qsizetype given = 0;      ///< to libcurl
    curl_off_t sent = 0;      ///< by it
    bool hasAnswered = false; ///< in whatever words
    QByteArray refusal;       ///< "550 No such user", of several lines one
    char problem[CURL_ERROR_SIZE] = "";

    bool isWhole() const { return given > 0 && given == mail.size(); }
};

static size_t giveMail(char *buffer, size_t size, size_t count, void *data)
{
    auto &handover = *static_cast<Handover *>(data);
    const qsizetype taken = std::min(qsizetype(size * count), handover.mail.size() - handover.given);
    memcpy(buffer, handover.mail.constData() + handover.given, size_t(taken));
    handover.given += taken;
    if (taken > 0)
        handover.deadline.setRemainingTime(
            std::chrono::seconds(handover.isWhole() ? handover.server.answerPatience : handover.server.patience));
    return size_t(taken);
}

static size_t noteAnswer(char *text, size_t size, size_t count, void *data)
{
    auto &handover = *static_cast<Handover *>(data);
    const QByteArray line = QByteArray(text, qsizetype(size * count)).trimmed();
    handover.hasAnswered = true;
    if (line.startsWith('4') || line.startsWith('5')) {
        const bool goesOn = handover.refusal.startsWith(line.first(3));
        handover.refusal = goesOn ? handover.refusal + ' ' + line.mid(4) : line.first(3) + ' ' + line.mid(4);
    } else if (!line.startsWith("221")) { // which is its farewell, whatever was before
        handover.refusal.clear();
        if (handover.isWhole())
            handover.deadline.setRemainingTime(std::chrono::seconds(5)); // the mail is taken; the rest is politeness
    }
    return size * count;
}

/// Called at least once a second.
static int watch(void *data, curl_off_t, curl_off_t, curl_off_t, curl_off_t sent)
{
    auto &handover = *static_cast<Handover *>(data);
    if (std::exchange(handover.sent, sent) != sent && !handover.isWhole())
        handover.deadline.setRemainingTime(std::chrono::seconds(handover.server.patience)); // a slow line, not a silent server
    return handover.isGivenUp || handover.deadline.hasExpired();
}

static MailAnswer::Kind kindOf(CURLcode code, const Handover &handover, bool isConnected)
{
    switch (code) {
    case CURLE_OK: return MailAnswer::Accepted;
    case CURLE_URL_MALFORMAT:
    case CURLE_COULDNT_RESOLVE_HOST:
    case CURLE_COULDNT_CONNECT: return MailAnswer::Unreachable;
    case CURLE_OPERATION_TIMEDOUT:
    case CURLE_ABORTED_BY_CALLBACK: return isConnected ? MailAnswer::Unconfirmed : MailAnswer::Unreachable;
    case CURLE_USE_SSL_FAILED: return MailAnswer::NotEncrypted;
    case CURLE_SSL_CONNECT_ERROR: // also where Windows finds a certificate that has run out
        return QByteArrayView(handover.problem).contains("SEC_E_CERT_") ? MailAnswer::NotTrusted : MailAnswer::NotEncrypted;
    case CURLE_PEER_FAILED_VERIFICATION:
    case CURLE_SSL_ISSUER_ERROR:
    case CURLE_SSL_CACERT_BADFILE: return MailAnswer::NotTrusted;
    case CURLE_LOGIN_DENIED: return MailAnswer::LoginRefused;
    default: break;
    }
    // A refusal of the sender or the address is a CURLE_SEND_ERROR. Before that a server speaks of itself: it may be busy.
    const bool isAboutMail = code == CURLE_SEND_ERROR || handover.given > 0;
    return isAboutMail && handover.refusal.startsWith('5') ? MailAnswer::MailRefused : MailAnswer::Unconfirmed;
}

/// Some servers repeat in their refusal what they were told: the login as it is, or in the Base64 in which it was said, often cut off.
static QString withoutLogin(QString answer, const MailServer &server)
{
    const QByteArray password = server.password.toUtf8();
    const QString hidden = QStringLiteral("***");
    const QByteArray plain = ('\0' + server.user.toUtf8() + '\0' + password).toBase64(), alone = password.toBase64();
    if (!password.isEmpty())
        answer.replace(server.password, hidden);
    static const QRegularExpression code(QStringLiteral("[A-Za-z0-9+/]{4,}=*"));
    for (QRegularExpressionMatchIterator codes = code.globalMatch(answer); codes.hasNext();) {
        const QString word = codes.next().captured();
        const QByteArray said = word.toLatin1();
        constexpr qsizetype least = 8; // shorter words may well be the same by chance
        if (said == alone || (said.size() >= least && (plain.contains(said) || alone.contains(said))) || said.contains(plain))
            answer.replace(word, hidden);
    }
    return answer;
}

static void prepare(CURL *curl, const MailServer &server, Handover &handover)
{
    curl_easy_setopt(curl, CURLOPT_PROTOCOLS_STR, "smtp,smtps");
    curl_easy_setopt(curl, CURLOPT_USE_SSL, long(CURLUSESSL_ALL));
    curl_easy_setopt(curl, CURLOPT_SSLVERSION, long(CURL_SSLVERSION_TLSv1_2));
    curl_easy_setopt(curl, CURLOPT_SSL_OPTIONS, long(CURLSSLOPT_NATIVE_CA | CURLSSLOPT_REVOKE_BEST_EFFORT));
    // Whose word is taken for a server's name, where that isn't left to the system. OpenSSL's own programs go by it, too.
    if (const QString trusted = qEnvironmentVariable("SSL_CERT_FILE"); QFile::exists(trusted)) // a program that has gone may have set it
        curl_easy_setopt(curl, CURLOPT_CAINFO, trusted.toUtf8().constData());

    // Behind the slash stands what this machine calls itself: its own name may be in Arabic, which servers refuse.
    const QByteArray port = QByteArray::number(server.port);
    const QByteArray scheme = server.port == 465 ? "smtps://" : "smtp://"; // there servers expect encryption from the first byte
    curl_easy_setopt(curl, CURLOPT_URL, (scheme + server.host.toUtf8() + ':' + port + "/%5B127.0.0.1%5D").constData());

    curl_easy_setopt(curl, CURLOPT_NOSIGNAL, 1L);     // this is not the only thread
    curl_easy_setopt(curl, CURLOPT_QUICK_EXIT, 1L);   // a name that is still being looked up keeps nobody
    curl_easy_setopt(curl, CURLOPT_FORBID_REUSE, 1L); // takes leave of the server while `watch` still looks after it
    curl_easy_setopt(curl, CURLOPT_SERVER_RESPONSE_TIMEOUT, long(server.patience + server.answerPatience)); // `watch` comes first

    curl_easy_setopt(curl, CURLOPT_ERRORBUFFER, handover.problem);
    curl_easy_setopt(curl, CURLOPT_HEADERFUNCTION, noteAnswer);
    curl_easy_setopt(curl, CURLOPT_HEADERDATA, &handover);
    curl_easy_setopt(curl, CURLOPT_NOPROGRESS, 0L);
    curl_easy_setopt(curl, CURLOPT_XFERINFOFUNCTION, watch);
    curl_easy_setopt(curl, CURLOPT_XFERINFODATA, &handover);
}

class CurlMailPlugin : public QObject, public MailPlugin
{
    Q_OBJECT
    Q_PLUGIN_METADATA(IID "talvoro.MailPlugin")
    Q_INTERFACES(MailPlugin)
public:
    MailAnswer send(const MailServer &server, const QString &from, const QString &to, const QByteArray &mail,
                    const std::atomic_bool &isGivenUp) override
    {
        const Curl curl = start();
        Handover handover{mail, isGivenUp, server};
        prepare(curl.get(), server, handover);
        curl_easy_setopt(curl.get(), CURLOPT_USERNAME, server.user.toUtf8().constData());
        curl_easy_setopt(curl.get(), CURLOPT_PASSWORD, server.password.toUtf8().constData());
        curl_easy_setopt(curl.get(), CURLOPT_LOGIN_OPTIONS, "AUTH=PLAIN;AUTH=LOGIN"); // others need more than a password
        curl_easy_setopt(curl.get(), CURLOPT_UPLOAD, 1L);
        curl_easy_setopt(curl.get(), CURLOPT_READFUNCTION, giveMail);
        curl_easy_setopt(curl.get(), CURLOPT_READDATA, &handover);
        curl_easy_setopt(curl.get(), CURLOPT_MAIL_FROM, from.toUtf8().constData());
        const std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> recipients(curl_slist_append(nullptr, to.toUtf8().constData()),
                                                                                     curl_slist_free_all);
        curl_easy_setopt(curl.get(), CURLOPT_MAIL_RCPT, recipients.get());

        const CURLcode code = curl_easy_perform(curl.get());
        const MailAnswer::Kind kind = kindOf(code, handover, handover.hasAnswered || isReached(curl.get()));
        if (code == CURLE_ABORTED_BY_CALLBACK)
            return {kind};
        const QByteArray why = handover.refusal.isEmpty() ? QByteArray(handover.problem) : handover.refusal;
        return {kind, withoutLogin(QString::fromUtf8(why), server)};
    }

    bool isReachable(const MailServer &server, const std::atomic_bool &isGivenUp) override
    {
        const Curl curl = start();
        const QByteArray nothing;
        Handover handover{nothing, isGivenUp, server};
        prepare(curl.get(), server, handover);
        curl_easy_setopt(curl.get(), CURLOPT_CONNECT_ONLY, 1L);
        const CURLcode code = curl_easy_perform(curl.get());
        return kindOf(code, handover, handover.hasAnswered || isReached(curl.get())) != MailAnswer::Unreachable;
    }

    void keepSecret(const QString &folder, const QString &name, const QString &secret) override { ::keepSecret(folder, name, secret); }
    QString secret(const QString &folder, const QString &name) override { return readSecret(folder, name); }

private:
    using Curl = std::unique_ptr<CURL, decltype(&curl_easy_cleanup)>;
    static Curl start()
    {
        Curl curl(curl_easy_init(), curl_easy_cleanup);
        if (!curl)
            throw std::runtime_error("libcurl doesn't start");
        return curl;
    }
    static bool isReached(CURL *curl)
    {
        double seconds = 0;
        curl_easy_getinfo(curl, CURLINFO_CONNECT_TIME, &seconds);
        return seconds > 0;
    }
};

#include "mailplugincurl.moc"
