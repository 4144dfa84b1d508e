#include "mail/message.h"
#include "base/files.h"

/// A text as a header may hold it: in ASCII, and in pieces of whole letters that are short enough for a line each.
static QByteArray headerText(const QString &text)
{
    QByteArray words;
    QByteArray piece;
    const auto finish = [&] {
        if (!piece.isEmpty())
            words += (words.isEmpty() ? "=?UTF-8?B?" : "\r\n =?UTF-8?B?") + piece.toBase64() + "?=";
        piece.clear();
    };
    for (const uint letter : text.simplified().toUcs4()) {
        const QByteArray bytes = QString::fromUcs4(reinterpret_cast<const char32_t *>(&letter), 1).toUtf8();
        if (piece.size() + bytes.size() > 42)
            finish();
        piece += bytes;
    }
    finish();
    return words;
}

/// The name of a file, of which a line of a header holds as many letters as have room.
static QByteArray fileNameParameters(const QString &name)
{
    const QByteArray encoded = "UTF-8''" + safeFileName(name).toUtf8().toPercentEncoding();
    QByteArray parameters;
    for (qsizetype from = 0, to, number = 0; from < encoded.size(); from = to, ++number) {
        to = std::min(from + 60, encoded.size());
        while (to < encoded.size() && (encoded[to - 1] == '%' || encoded[to - 2] == '%')) // "%D9" stays in one piece
            --to;
        parameters += ";\r\n filename*" + QByteArray::number(number) + "*=" + encoded.sliced(from, to - from);
    }
    return parameters;
}

static QByteArray base64Lines(const QByteArray &content)
{
    constexpr qsizetype bytesOfLine = 57; // 76 letters
    QByteArray lines;
    lines.reserve(content.size() * 78 / bytesOfLine + 78);
    for (qsizetype from = 0; from < content.size(); from += bytesOfLine)
        lines += QByteArray::fromRawData(content.constData() + from, std::min(bytesOfLine, content.size() - from)).toBase64() + "\r\n";
    return lines;
}

static QByteArray part(const QByteArray &headers, const QByteArray &content)
{
    return "Content-Type: " + headers + "\r\nContent-Transfer-Encoding: base64\r\n\r\n" + base64Lines(content);
}

/// Parts of one kind. Their boundary is a random one, which stands in none of them.
static QByteArray multipart(const QByteArray &kind, const QList<QByteArray> &parts)
{
    const QByteArray boundary = QUuid::createUuid().toByteArray(QUuid::Id128);
    QByteArray whole = "Content-Type: multipart/" + kind + "; boundary=" + boundary + "\r\n\r\n";
    for (const QByteArray &part : parts)
        whole += "--" + boundary + "\r\n" + part + "\r\n";
    return whole + "--" + boundary + "--\r\n";
}

static QString htmlOf(const Mail &mail)
{
    const QString text = mail.text.toHtmlEscaped().replace(u'\n', QStringLiteral("<br>"));
    return QStringLiteral(R"(<div dir="%1" style="text-align: %2; font-family: sans-serif; line-height: 1.6;"><p>%3</p></div>)")
        .arg(mail.isRightToLeft ? QStringLiteral("rtl") : QStringLiteral("ltr"),
             mail.isRightToLeft ? QStringLiteral("right") : QStringLiteral("left"), text);
}

QByteArray mailText(const Mail &mail, const MailAccount &from, const QDateTime &now)
{
    const QByteArray sender = from.sender().toUtf8();
    QByteArray headers = "Date: " + now.toString(Qt::RFC2822Date).toLatin1() + "\r\n";
    headers += "From: " + headerText(from.senderName) + " <" + sender + ">\r\n";
    headers += "To: <" + mail.to.toUtf8() + ">\r\n";
    headers += "Subject: " + headerText(mail.subject) + "\r\n";
    headers += "Message-ID: <" + mail.id + sender.mid(sender.indexOf('@')) + ">\r\n";
    headers += "MIME-Version: 1.0\r\n";

    QList<QByteArray> parts{multipart(
        "alternative", {part("text/plain; charset=utf-8", mail.text.toUtf8()), part("text/html; charset=utf-8", htmlOf(mail).toUtf8())})};
    for (const Mail::File &file : mail.files)
        parts.append(part("application/pdf\r\nContent-Disposition: attachment" + fileNameParameters(file.name), file.content));
    return headers + multipart("mixed", parts);
}
