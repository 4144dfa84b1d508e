#include "platform/folders.h"
#include <QDir>
#include <QScopeGuard>
#include <QStandardPaths>
#include <windows.h>

#include <aclapi.h>
#include <sddl.h>

QString documentsFolder() { return QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation); }
QString programDataFolder() { return QStringLiteral("C:/ProgramData"); }
QString applicationSupportFolder() { return QStandardPaths::writableLocation(QStandardPaths::AppDataLocation); }
QStringList fontFolders()
{
    return {QStringLiteral("C:/Windows/Fonts"),
            QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation) + QStringLiteral("/Microsoft/Windows/Fonts")};
}

/// As text. Empty when they can't be read.
static QString rightsOf(const std::wstring &folder)
{
    PSECURITY_DESCRIPTOR rights = nullptr;
    wchar_t *text = nullptr;
    const auto atEnd = qScopeGuard([&] {
        LocalFree(rights);
        LocalFree(text);
    });
    if (GetNamedSecurityInfoW(folder.c_str(), SE_FILE_OBJECT, DACL_SECURITY_INFORMATION, nullptr, nullptr, nullptr, nullptr, &rights) !=
            ERROR_SUCCESS ||
        !ConvertSecurityDescriptorToStringSecurityDescriptorW(rights, SDDL_REVISION_1, DACL_SECURITY_INFORMATION, &text, nullptr))
        return {};
    return QString::fromWCharArray(text);
}

bool makeSharedFolder(const QString &path)
{
    // "Modify" for users, and full control for the system and administrators, all handed down to what is made inside. Without this a file
    // that one account has made is read-only for the others.
    const QString users = QStringLiteral("(A;OICI;0x1301bf;;;BU)");
    const QString all = QStringLiteral("D:(A;OICI;FA;;;SY)(A;OICI;FA;;;BA)") + users;
    std::wstring folder = QDir::toNativeSeparators(path).toStdWString();
    PSECURITY_DESCRIPTOR shared = nullptr;
    if (!ConvertStringSecurityDescriptorToSecurityDescriptorW(qUtf16Printable(all), SDDL_REVISION_1, &shared, nullptr))
        return false;
    const auto atEnd = qScopeGuard([&] { LocalFree(shared); });
    SECURITY_ATTRIBUTES attributes{sizeof(attributes), shared, FALSE};
    if (CreateDirectoryW(folder.c_str(), &attributes))
        return true;
    if (!QDir(path).exists())
        return false;

    // An older version may have made it, or somebody who put a backup in its place. Only he and administrators can share it.
    if (!rightsOf(folder).contains(users)) {
        BOOL isThere = FALSE, isDefault = FALSE;
        PACL rights = nullptr;
        GetSecurityDescriptorDacl(shared, &isThere, &rights, &isDefault);
        const DWORD error =
            SetNamedSecurityInfoW(folder.data(), SE_FILE_OBJECT, DACL_SECURITY_INFORMATION, nullptr, nullptr, rights, nullptr);
        if (error != ERROR_SUCCESS)
            qWarning("%s is not shared: %s", qUtf8Printable(path), qUtf8Printable(qt_error_string(int(error))));
    }
    return true;
}
