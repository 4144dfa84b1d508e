#include "platform/folders.h"
#include <QDir>
#include <QStandardPaths>
#include <windows.h>

#include <sddl.h>

QString documentsFolder() { return QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation); }
QString programDataFolder() { return QStringLiteral("C:/ProgramData"); }
QString applicationSupportFolder() { return QStandardPaths::writableLocation(QStandardPaths::AppDataLocation); }
QStringList fontFolders() { return {QStringLiteral("C:/Windows/Fonts")}; }

bool makeSharedFolder(const QString &path)
{
    // Full control for the system and administrators, "modify" for users, all handed down to what is made inside. Without
    // this a file that one account has made is read-only for the others.
    PSECURITY_DESCRIPTOR rights = nullptr;
    if (!ConvertStringSecurityDescriptorToSecurityDescriptorW(L"D:(A;OICI;FA;;;SY)(A;OICI;FA;;;BA)(A;OICI;0x1301bf;;;BU)", SDDL_REVISION_1,
                                                              &rights, nullptr))
        return false;
    SECURITY_ATTRIBUTES attributes{sizeof(attributes), rights, FALSE};
    const bool made = CreateDirectoryW(QDir::toNativeSeparators(path).toStdWString().c_str(), &attributes);
    LocalFree(rights);
    return made || QDir(path).exists();
}
