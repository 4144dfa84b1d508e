#pragma once
#include <QString>

/// Folders that the operating system gives a program. Each is empty when the system has none.
QString documentsFolder();
QString programDataFolder();        ///< shared by all accounts of the machine
QString applicationSupportFolder(); ///< of this account, for this program
