#include "platform/mailplugin.h"
#include "platform/secrets.h"
#include <QObject>
#include <curl/curl.h>
#include <memory>
#include <stdexcept>

// libcurl hands the mails in. A connection is encrypted before anything is said on it that others may not know, and the server
// has to prove its name.

struct Handover
{
    const QByteArray &mail;
    const std::atomic_bool &isGivenUp;
    qsizetype sent = 0;
    QByteArray answer; ///< the last line that the server has said
};

static size_t giveMail(char *buffer, size_t size, size_t count, void *data)
{
    auto &handover = *static_cast<Handover *>(data);
    const qsizetype taken = std::min(qsizetype(size * count), handover.mail.size() - handover.sent);
    memcpy(buffer, handover.mail.constData() + handover.sent, size_t(taken));
    handover.sent += taken;
    return size_t(taken);
}

static size_t noteAnswer(char *line, size_t size, size_t count, void *data)
{
    static_cast<Handover *>(data)->answer = QByteArray(line, qsizetype(size * count)).trimmed();
    return size * count;
}

static int watch(void *data, curl_off_t, curl_off_t, curl_off_t, curl_off_t) { return static_cast<Handover *>(data)->isGivenUp; }

static MailAnswer::Kind kindOf(CURLcode code, bool isConnected)
{
    switch (code) {
    case CURLE_OK: return MailAnswer::Accepted;
    case CURLE_URL_MALFORMAT:
    case CURLE_COULDNT_RESOLVE_HOST:
    case CURLE_COULDNT_CONNECT: return MailAnswer::Unreachable;
    case CURLE_OPERATION_TIMEDOUT: return isConnected ? MailAnswer::Silent : MailAnswer::Unreachable;
    case CURLE_USE_SSL_FAILED:
    case CURLE_SSL_CONNECT_ERROR: return MailAnswer::NotEncrypted;
    case CURLE_PEER_FAILED_VERIFICATION:
    case CURLE_SSL_ISSUER_ERROR:
    case CURLE_SSL_CACERT_BADFILE: return MailAnswer::NotTrusted;
    case CURLE_LOGIN_DENIED: return MailAnswer::LoginRefused;
    default: return MailAnswer::MailRefused;
    }
}

static void prepare(CURL *curl, const MailServer &server, Handover &handover)
{
    curl_easy_setopt(curl, CURLOPT_PROTOCOLS_STR, "smtp");
    curl_easy_setopt(curl, CURLOPT_USE_SSL, long(CURLUSESSL_ALL));
    curl_easy_setopt(curl, CURLOPT_SSLVERSION, long(CURL_SSLVERSION_TLSv1_2));
    curl_easy_setopt(curl, CURLOPT_SSL_OPTIONS, long(CURLSSLOPT_NATIVE_CA | CURLSSLOPT_REVOKE_BEST_EFFORT));
    // Whose word is taken for a server's name, where that isn't left to the system. OpenSSL's own programs go by it, too.
    if (const QByteArray trusted = qgetenv("SSL_CERT_FILE"); !trusted.isEmpty())
        curl_easy_setopt(curl, CURLOPT_CAINFO, trusted.constData());

    curl_easy_setopt(curl, CURLOPT_USERNAME, server.user.toUtf8().constData());
    curl_easy_setopt(curl, CURLOPT_PASSWORD, server.password.toUtf8().constData());
    curl_easy_setopt(curl, CURLOPT_LOGIN_OPTIONS, "AUTH=PLAIN;AUTH=LOGIN"); // others need more than a password

    curl_easy_setopt(curl, CURLOPT_NOSIGNAL, 1L);   // this is not the only thread
    curl_easy_setopt(curl, CURLOPT_QUICK_EXIT, 1L); // a name that is still being looked up keeps nobody
    curl_easy_setopt(curl, CURLOPT_CONNECTTIMEOUT, long(std::min(server.patience, 15)));
    curl_easy_setopt(curl, CURLOPT_SERVER_RESPONSE_TIMEOUT, long(server.patience));
    curl_easy_setopt(curl, CURLOPT_LOW_SPEED_LIMIT, 1L);
    curl_easy_setopt(curl, CURLOPT_LOW_SPEED_TIME, long(server.patience));

    curl_easy_setopt(curl, CURLOPT_UPLOAD, 1L);
    curl_easy_setopt(curl, CURLOPT_READFUNCTION, giveMail);
    curl_easy_setopt(curl, CURLOPT_READDATA, &handover);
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
        const std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> curl(curl_easy_init(), curl_easy_cleanup);
        if (!curl)
            throw std::runtime_error("libcurl doesn't start");
        Handover handover{mail, isGivenUp};
        prepare(curl.get(), server, handover);
        char problem[CURL_ERROR_SIZE] = "";
        curl_easy_setopt(curl.get(), CURLOPT_ERRORBUFFER, problem);
        // Behind the slash stands what this machine calls itself: its own name may be in Arabic, which servers refuse.
        const QByteArray port = QByteArray::number(server.port);
        curl_easy_setopt(curl.get(), CURLOPT_URL, ("smtp://" + server.host.toUtf8() + ':' + port + "/%5B127.0.0.1%5D").constData());
        curl_easy_setopt(curl.get(), CURLOPT_MAIL_FROM, from.toUtf8().constData());
        const std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> recipients(curl_slist_append(nullptr, to.toUtf8().constData()),
                                                                                     curl_slist_free_all);
        curl_easy_setopt(curl.get(), CURLOPT_MAIL_RCPT, recipients.get());

        const CURLcode code = curl_easy_perform(curl.get());
        long answer = 0;
        curl_easy_getinfo(curl.get(), CURLINFO_RESPONSE_CODE, &answer);
        const bool isConnected = !handover.answer.isEmpty() || isReached(curl.get());
        return {kindOf(code, isConnected), QString::fromUtf8(answer >= 400 ? handover.answer : QByteArray(problem))};
    }

    void keepSecret(const QString &folder, const QString &name, const QString &secret) override { ::keepSecret(folder, name, secret); }
    QString secret(const QString &folder, const QString &name) override { return readSecret(folder, name); }

private:
    static bool isReached(CURL *curl)
    {
        double seconds = 0;
        curl_easy_getinfo(curl, CURLINFO_CONNECT_TIME, &seconds);
        return seconds > 0;
    }
};

#include "mailplugincurl.moc"
