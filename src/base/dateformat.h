#pragma once
#include <QDateTime>

// Dates and times as people read them; stored ones are in datetimetext.h.

/// A pattern has the letters E y M d a H h m s, more of a letter for longer forms, and 'fixed text'. The words "yMd",
/// "yMMMMd", "yMMMM", "jm" and "Hm" stand for the locale's own order: "yMd jm" is "5/1/2024 5:05 PM" in the United States.
QString formatDateTime(const QDateTime &time, const QString &locale, const QString &pattern = QStringLiteral("E yyyy/MM/dd a HH:mm"));

/// Western digits in the Arabic countries that use them.
QString normaliseDigitsForLocale(const QString &text, const QString &locale);
bool isDigitNormalisedLocale(const QString &locale);
QString replaceArabicIndicDigits(const QString &text);

/// Whether a time is picked on a clock of 24 hours.
bool uses24HourClock(const QString &locale);
