#include "base/objectid.h"
#include "base/failure.h"
#include <QDateTime>
#include <QRandomGenerator>
#include <algorithm>
#include <atomic>
#include <cstdio>

static bool isHexDigit(QChar c) { return (c >= u'0' && c <= u'9') || (c >= u'a' && c <= u'f') || (c >= u'A' && c <= u'F'); }

QString generateObjectId() { return generateObjectId(QDateTime::currentDateTimeUtc()); }

QString generateObjectId(const QDateTime &time)
{
    static const quint64 process = QRandomGenerator::system()->generate64() & 0xFF'FFFF'FFFF;
    static std::atomic<quint32> counter = QRandomGenerator::system()->generate();
    const auto seconds = quint32(time.toSecsSinceEpoch());
    char text[25];
    std::snprintf(text, sizeof text, "%08x%010llx%06x", seconds, process, ++counter & 0xFF'FFFF);
    return QString::fromLatin1(text, 24);
}

bool isObjectIdText(const QString &text) { return text.size() == 24 && std::all_of(text.begin(), text.end(), isHexDigit); }

QDateTime objectIdTime(const QString &id) { return QDateTime::fromSecsSinceEpoch(id.left(8).toUInt(nullptr, 16)); }

QString parseObjectIdHex(const QString &text)
{
    if (text.size() != 24)
        throw Failure(QStringLiteral("ObjectId hexString must be exactly 24 characters long."));
    const auto wrong = std::find_if_not(text.begin(), text.end(), isHexDigit);
    if (wrong != text.end())
        throw Failure({Failure::key(QStringLiteral("Invalid hex character")), Failure::fixed(QStringLiteral(" (%1)").arg(*wrong))});
    return text;
}
