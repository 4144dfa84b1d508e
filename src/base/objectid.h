#pragma once
#include <QString>

class QDateTime;

/// Identifiers of stored records: 4 bytes seconds, 5 random bytes of this process, 3 bytes counter, as 24 hexadecimal
/// digits. Records carry them as that text.
QString generateObjectId();
QString generateObjectId(const QDateTime &time); ///< one that tells this time
bool isObjectIdText(const QString &text);
/// When an identifier was made, to the second.
QDateTime objectIdTime(const QString &id);

/// The text itself; throws when it is no identifier.
QString parseObjectIdHex(const QString &text);
