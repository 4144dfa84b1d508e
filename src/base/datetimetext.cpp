#include "base/datetimetext.h"
#include "base/failure.h"

QString toDateTimeText(const QDateTime &time) { return time.toString(Qt::ISODateWithMs); }

QDateTime parseDateTimeText(QStringView text)
{
    const QDateTime time = QDateTime::fromString(text.toString(), Qt::ISODateWithMs);
    if (!time.isValid())
        throw Failure({Failure::key(QStringLiteral("Invalid date format")), Failure::fixed(QStringLiteral(" (%1)").arg(text))});
    return time;
}
