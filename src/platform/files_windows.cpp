#include "platform/files.h"
#include <QDir>
#include <windows.h>

static HANDLE openFile(const QString &path, DWORD sharing, DWORD creation)
{
    const std::wstring name = QDir::toNativeSeparators(path).toStdWString();
    return CreateFileW(name.c_str(), GENERIC_READ | GENERIC_WRITE, sharing, nullptr, creation, FILE_ATTRIBUTE_NORMAL, nullptr);
}

FileLock::FileLock(const QString &path)
{
    const HANDLE file = openFile(path, 0, OPEN_ALWAYS);
    if (file != INVALID_HANDLE_VALUE) {
        m_handle = qintptr(file);
        m_state = Held;
    } else if (GetLastError() == ERROR_SHARING_VIOLATION) {
        m_state = HeldByAnother;
    }
}

FileLock::~FileLock()
{
    if (m_state == Held)
        CloseHandle(HANDLE(m_handle));
}

void syncFile(const QString &path)
{
    const HANDLE file = openFile(path, FILE_SHARE_READ | FILE_SHARE_WRITE, OPEN_EXISTING);
    if (file != INVALID_HANDLE_VALUE) {
        FlushFileBuffers(file);
        CloseHandle(file);
    }
}
