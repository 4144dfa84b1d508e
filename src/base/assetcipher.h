#pragma once
#include <QByteArray>

// AES-256 in GCM mode. A file is a 16-byte initialisation vector, then the ciphertext with its 16-byte tag.

QByteArray encipherAsset(const QByteArray &plain, const QByteArray &key);
/// Throws std::runtime_error with the reason when the key is wrong or a byte was changed.
QByteArray decipherAsset(const QByteArray &enciphered, const QByteArray &key);
