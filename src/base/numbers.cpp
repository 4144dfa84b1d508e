#include "base/numbers.h"
#include <QLocale>
#include <QRegularExpression>
#include <cmath>

QString shortestDecimal(double number)
{
    const double size = std::abs(number);
    const char format = size != 0 && (size < 1e-6 || size >= 1e21) ? 'e' : 'f';
    QString text = QString::number(number, format, QLocale::FloatingPointShortest);
    if (format == 'f' && std::isfinite(number) && !text.contains(u'.'))
        text += QStringLiteral(".0");
    return text;
}

/// 1.005 and 0.333 * 1.5 are stored a little below the half that they stand for, and would fall to the wrong side. So a number
/// that close to a half counts as one.
static double roundTo(double number, int digits)
{
    const double scale = std::pow(10, digits);
    if (!(std::abs(number) * scale < 1e14)) // no digits left to round, or no number
        return number;
    return std::round(number * (scale * (1 + 1e-15))) / scale;
}

QString formatFixedDecimal(double number, int digits)
{
    if (std::isinf(number))
        return QStringLiteral("INF");
    if (std::isnan(number))
        return QStringLiteral("NaN");
    const double rounded = roundTo(number, digits);
    return QString::number(rounded == 0 ? 0 : rounded, 'f', digits); // never "-0.000"
}

QString formatNumberTrimmed(double number, int digits)
{
    QString text = formatFixedDecimal(number, digits);
    if (text.contains(u'.')) {
        while (text.endsWith(u'0'))
            text.chop(1);
        if (text.endsWith(u'.'))
            text.chop(1);
    }
    return text;
}

double roundTo3Decimals(double number) { return roundTo(number, 3); }

static constexpr char16_t zeros[] = {u'0', 0x0660, 0x06F0};

static QString withDigitsFrom(char16_t zero, QString text)
{
    for (QChar &c : text)
        for (const char16_t other : zeros)
            if (c >= QChar(other) && c <= QChar(other + 9)) {
                c = QChar(zero + (c.unicode() - other));
                break;
            }
    return text;
}

QString withWesternDigits(QString text) { return withDigitsFrom(u'0', text); }

QChar checkDigit(const QString &digits)
{
    int sum = 0, weight = 3;
    for (auto digit = digits.rbegin(); digit != digits.rend(); ++digit, weight = 4 - weight)
        sum += digit->digitValue() * weight;
    return QChar(u'0' + (10 - sum % 10) % 10);
}

QStringList codeSpellings(const QString &code)
{
    static const QRegularExpression american(QStringLiteral("^0?([0-9]{11})([0-9])$"));
    QStringList texts{code}, spellings;
    if (code.startsWith(u'('))
        texts.append(QString(code).remove(u'(').remove(u')'));
    const QString digits = withWesternDigits(code);
    if (const auto match = american.match(digits); match.hasMatch() && match.captured(2) == checkDigit(match.captured(1)))
        texts.append(digits.size() == 12 ? u'0' + digits : digits.mid(1));
    for (const QString &text : texts)
        for (const char16_t zero : zeros)
            if (const QString spelling = withDigitsFrom(zero, text); !spellings.contains(spelling))
                spellings.append(spelling);
    return spellings;
}

QString typedNumber(const QString &text, qsizetype cursor)
{
    QString western = withWesternDigits(text);
    for (QChar &mark : western)
        if (mark == QChar(0x066B)) // the Arabic decimal separator
            mark = u'.';
        else if (mark == QChar(0x060C) || mark == QChar(0x066C)) // the comma and the thousands separator beside it
            mark = u',';
    constexpr QStringView typedPoints = u",زو"; // the letters are what Arabic keyboards write for point and comma
    if (cursor > 0 && cursor <= western.size() && typedPoints.contains(western[cursor - 1]))
        western[cursor - 1] = u'.';
    return western.trimmed();
}

/// The same number as QString reads it. One that has several meanings keeps its comma, and so is none.
static QString toWestern(const QString &text)
{
    static const QRegularExpression thousands(QStringLiteral("^[-+]?[1-9]\\d{0,2}(,\\d{3})+([.]\\d*)?$"));
    static const QRegularExpression pointedThousands(QStringLiteral("^[-+]?[1-9]\\d{0,2}([.]\\d{3})+,\\d*$"));
    QString western = typedNumber(text);
    const qsizetype commas = western.count(u',');
    if (commas == 0)
        return western;
    const bool hasPoint = western.contains(u'.');
    if (thousands.match(western).hasMatch())
        return commas > 1 || hasPoint ? western.remove(u',') : western;
    if (commas == 1 && (!hasPoint || pointedThousands.match(western).hasMatch()))
        return western.remove(u'.').replace(u',', u'.');
    return western;
}

std::optional<double> parseDecimal(const QString &text)
{
    bool ok = false;
    const double number = toWestern(text).toDouble(&ok);
    return ok && std::isfinite(number) ? std::optional(number) : std::nullopt;
}

std::optional<qint64> parseInteger(const QString &text)
{
    bool ok = false;
    const qint64 number = toWestern(text).toLongLong(&ok);
    return ok ? std::optional(number) : std::nullopt;
}

std::optional<QString> numberInput(const QString &text, int decimals)
{
    static const QRegularExpression number(QStringLiteral("^[0-9]*([.][0-9]*)?$"));
    const QString western = toWestern(text);
    const qsizetype point = western.indexOf(u'.');
    if (!number.match(western).hasMatch() || (point >= 0 && decimals == 0))
        return {};
    return point >= 0 && decimals > 0 ? western.left(point + 1 + decimals) : western;
}
