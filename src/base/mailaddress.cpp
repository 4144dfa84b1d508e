#include "base/mailaddress.h"
#include <QRegularExpression>

bool isMailAddress(const QString &text)
{
    // What can't be seen ("\\p{C}"), such as the marks for a direction that are copied with Arabic text, belongs to no address.
    static const QString word = QStringLiteral(R"([^\s\p{C}@<>()\[\]\\,;:".]+)"),
                         label = QStringLiteral(R"([\p{L}\p{M}\p{N}]([\p{L}\p{M}\p{N}-]*[\p{L}\p{M}\p{N}])?)");
    static const QRegularExpression address(QStringLiteral(R"(\A%1(\.%1)*@%2(\.%2)+\z)").arg(word, label),
                                            QRegularExpression::UseUnicodePropertiesOption);
    return address.match(text).hasMatch();
}
