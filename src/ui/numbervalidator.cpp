#include "ui/numbervalidator.h"
#include "base/numbers.h"

QValidator::State NumberValidator::validate(QString &text, int &cursor) const
{
    const std::optional<QString> kept = numberInput(text, m_decimals);
    if (!kept)
        return Invalid;
    text = *kept;
    cursor = qMin(cursor, int(text.size()));
    return Acceptable;
}
