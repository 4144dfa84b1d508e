#include "platform/folders.h"
#include <QDir>
#include <QStandardPaths>

QString documentsFolder() { return QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation); }
QString programDataFolder() { return QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation); }
QString applicationSupportFolder()
{
    return QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation) + QStringLiteral("/talvoro-pos");
}
QStringList fontFolders() { return QStandardPaths::standardLocations(QStandardPaths::FontsLocation); }

// Here the program's data folder lies among the account's own files, so there is nothing to share.
bool makeSharedFolder(const QString &path) { return QDir(path).exists() || QDir().mkdir(path); }
