#include "base/datetimetext.h"
#include "base/failure.h"
#include "base/localtime.h"

QString toDateTimeText(const QDateTime &time) { return time.toString(Qt::ISODateWithMs); }

QDateTime parseDateTimeText(QStringView text)
{
    QString milliseconds = text.toString();
    // Qt rounds up what is finer, and a shift would end behind itself.
    if (constexpr qsizetype length = 23; text.size() > length && text[length].isDigit())
        milliseconds.remove(length, 3);
    const QDateTime time = QDateTime::fromString(milliseconds, Qt::ISODateWithMs);
    if (time.isValid())
        return time;
    if (!time.date().isValid() || !time.time().isValid())
        throw Failure({Failure::key(QStringLiteral("Invalid date format")), Failure::fixed(QStringLiteral(" (%1)").arg(text))});
    return localTime(time.date(), time.time());
}

/// Not by adding to a local time: in the hour that comes twice it takes the same text for either of them.
QDateTime momentBehind(QStringView text)
{
    const QDateTime time = parseDateTimeText(text);
    const QDateTime next = QDateTime(time.date(), time.time(), Qt::UTC).addMSecs(1);
    return localTime(next.date(), next.time());
}
