#pragma once
#include <QByteArray>
#include <QString>

/// The program's own files (texts, fonts, icons, sounds), enciphered when the program was built.
///
/// "assets/fonts/x.ttf" names a file as it lies in the repository. Safe to call from any thread.
namespace AssetBundle {

QString encryptedAssetPath(const QString &key); ///< "assets_encrypted/fonts/x.ttf.enc"
bool contains(const QString &key);
QByteArray load(const QString &key); ///< throws when the file is missing or has been changed

}
