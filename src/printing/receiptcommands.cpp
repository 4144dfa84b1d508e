#include "printing/receiptcommands.h"

std::optional<QByteArray> commandBytes(const QString &text)
{
    QByteArray bytes;
    for (const QString &piece : text.split(u',')) {
        const QString number = piece.trimmed();
        bool isNumber = false;
        const int value = number.toInt(&isNumber, number.startsWith(QLatin1String("0x"), Qt::CaseInsensitive) ? 16 : 10);
        if (!isNumber)
            return {};
        bytes.append(char(value)); // of larger numbers, the low eight bits
    }
    return bytes;
}
