#include "platform/folders.h"
#include <QStandardPaths>

QString documentsFolder() { return QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation); }
QString programDataFolder() { return QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation); }
QString applicationSupportFolder() { return QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation) + QStringLiteral("/talvoro-pos"); }
