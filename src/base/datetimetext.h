#pragma once
#include <QDateTime>

/// Stored date-times: ISO 8601 on the local clock with milliseconds, so that they can be compared as texts.
QString toDateTimeText(const QDateTime &time);

/// Accepts up to six decimals and a final "Z"; throws when the text is no date-time.
QDateTime parseDateTimeText(QStringView text);

/// The first moment that stands behind a stored one.
QDateTime momentBehind(QStringView text);
