#pragma once
#include <QLocale>
#include <QStringList>

// A locale is kept and compared as a text: "ar", "ar_LY", "zh_Hant", "zh_Hant_TW".

/// What a user can choose, in the order in which it is offered.
const QStringList &supportedLocales();

/// Where nothing else is known.
inline constexpr char fallbackLocale[] = "ar_LY";

/// Qt's rules for a locale text. Stored texts say UK where Qt says GB. A language without a country goes by the rules of the
/// fallback's, where that speaks it: in Arabic these decide between two kinds of digits, and numbers are always Western here.
QLocale toQLocale(const QString &localeText);
