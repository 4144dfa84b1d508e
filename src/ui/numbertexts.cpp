#include "ui/numbertexts.h"
#include "base/numbers.h"

QString NumberTexts::formatNumberTrimmed(double number, int digits) { return ::formatNumberTrimmed(number, digits); }
QString NumberTexts::formatTrimmedDecimal(double number, int digits) { return ::formatTrimmedDecimal(number, digits); }
double NumberTexts::roundTo3Decimals(double number) { return ::roundTo3Decimals(number); }
double NumberTexts::parseDecimal(const QString &text) { return ::parseDecimal(text).value_or(qQNaN()); }
double NumberTexts::parseInteger(const QString &text)
{
    const std::optional<qint64> number = ::parseInteger(text);
    return number ? double(*number) : qQNaN();
}
