#pragma once
#include <QStringList>

/// Folders that the operating system gives a program. Each is empty when the system has none.
QString documentsFolder();
QString programDataFolder();        ///< shared by all accounts of the machine
QString applicationSupportFolder(); ///< of this account, for this program

/// Where the system and this account keep their fonts, some of them in folders below.
QStringList fontFolders();

/// Makes a folder in which every account of the machine may change every file, whoever made it. The folder above it must
/// exist. True also when it is there already.
bool makeSharedFolder(const QString &path);
