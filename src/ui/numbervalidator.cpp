#include "ui/numbervalidator.h"
#include "base/numbers.h"

QValidator::State NumberValidator::validate(QString &text, int &cursor) const
{
    const qsizetype sign = m_negative && (text.startsWith(u'-') || text.startsWith(u'+')) ? 1 : 0;
    const std::optional<QString> kept = numberInput(text.mid(sign), m_decimals);
    if (!kept)
        return Invalid;
    text = text.left(sign) + *kept;
    cursor = qMin(cursor, int(text.size()));
    return Acceptable;
}
