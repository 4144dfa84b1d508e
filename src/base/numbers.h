#pragma once
#include <QStringList>
#include <optional>

/// Numbers are written and read here and nowhere else: digits run left to right with a point in every language.

/// The shortest text that reads back as the same number; a whole number keeps ".0".
QString shortestDecimal(double number);

/// Up to `digits` decimals, without the zeros at the end: 2.50 is "2.5", 3.0 is "3". "INF" and "NaN" for what is no number.
QString formatNumberTrimmed(double number, int digits = 4);
inline QString formatTrimmedDecimal(double number, int digits = 3) { return formatNumberTrimmed(number, digits); }

/// Exactly so many decimals: 2.4 is "2.400".
QString formatFixedDecimal(double number, int digits = 3);

/// Halves away from zero; infinite values and NaN pass unchanged.
double roundTo3Decimals(double number);

/// What a person wrote: Western or Arabic digits, a decimal point or comma, and marks between thousands. Nothing when it is no number,
/// or when nobody can say which: "1,250" may be little more than 1.
std::optional<double> parseDecimal(const QString &text);
std::optional<qint64> parseInteger(const QString &text);

/// The same text with Western digits for Arabic ones.
QString withWesternDigits(QString text);
/// The last digit of a code of EAN, UPC or ITF-14, which follows from those before it.
QChar checkDigit(const QString &digits);
/// How a code may have been typed, scanned or printed, whatever digits a keyboard writes. Brackets only show how a code is divided, as
/// in "(01)06281100000019(10)A7": no scanner reads them. American codes have 12 digits; scanners send them with a zero before them, or
/// without.
QStringList codeSpellings(const QString &code);

/// The text of a number field with Western digits, points and commas. The comma that stands right before the cursor was just typed, and
/// is the point, as is what an Arabic keyboard has there; any other was pasted.
QString typedNumber(const QString &text, qsizetype cursor = 0);

/// What a number field makes of its text after a key or a paste: Western digits and at most one point, with no more than
/// `decimals` digits after it (-1: any number of them, 0: no point). Nothing when the text can't become a number.
std::optional<QString> numberInput(const QString &text, int decimals = -1);
