#include "platform/folders.h"
#include <QStandardPaths>

QString documentsFolder() { return QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation); }
QString programDataFolder() { return QStringLiteral("C:/ProgramData"); }
QString applicationSupportFolder() { return QStandardPaths::writableLocation(QStandardPaths::AppDataLocation); }
