#pragma once
#include <QByteArray>
#include <QString>
#include <optional>

// What receipt printers understand beside pages (ESC/POS).

/// Feeds the paper until the last line is outside, and cuts it.
inline QByteArray cutAfterDocument() { return QByteArrayLiteral("\x1b\x64\x02\n\n\n\n\n\x1d\x56\x30"); }
inline QByteArray cutAfterKitchenTicket() { return QByteArrayLiteral("\x1b\x64\x04\n\n\n\n\n\x1d\x56\x30"); }

/// The bytes of a command as settings hold it: numbers between commas, "27,112,0,148,49" or "0x1B,0x70". Nothing when one of
/// them isn't a number.
std::optional<QByteArray> commandBytes(const QString &text);
