#pragma once
#include <QLocale>
#include <QStringList>

// A locale is kept and compared as a text: "ar", "ar_LY", "zh_Hant", "zh_Hant_TW".

/// What a user can choose, in the order in which it is offered.
const QStringList &supportedLocales();

/// Qt's rules for a locale text. Stored texts say UK where Qt says GB.
QLocale toQLocale(const QString &localeText);
