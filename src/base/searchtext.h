#pragma once
#include <QString>

/// What somebody searches for, compared as people spell: letter case and Arabic marks and tatweel don't count, أ, إ and آ are ا,
/// ة is ه, ى is ي, and ٠ to ٩ are 0 to 9.
///
/// Lists in memory ask it directly, queries by `containsText(column, ?)`.
class SearchText
{
public:
    explicit SearchText(const QString &typed) : SearchText(QByteArrayView(typed.toUtf8())) {}
    explicit SearchText(QByteArrayView typedUtf8);

    bool isIn(const QString &text) const { return isIn(QByteArrayView(text.toUtf8())); }
    bool isIn(QByteArrayView utf8) const;

private:
    QByteArray m_folded;
};
