#include "ui/numbervalidator.h"
#include "base/numbers.h"

QValidator::State NumberValidator::validate(QString &text, int &cursor) const
{
    const qsizetype sign = m_negative && (text.startsWith(u'-') || text.startsWith(u'+')) ? 1 : 0;
    const QString number = typedNumber(text.mid(sign), cursor - sign);
    const std::optional<QString> kept = numberInput(number, m_decimals);
    if (!kept) {
        if (number.contains(u',') || (m_decimals == 0 && number.contains(u'.')))
            emit refused(text);
        return Invalid;
    }
    text = text.left(sign) + *kept;
    cursor = qMin(cursor, int(text.size()));
    return Acceptable;
}
