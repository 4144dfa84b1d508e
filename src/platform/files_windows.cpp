/*
 * Uses CreateFileW for both the lock and the flush. The open handle is itself the lock, as it is
 * shared with nobody, and the constructor takes it through insist.
 */
#include "platform/files.h"
#include <QDeadlineTimer>
#include <QDir>
#include <QThread>
#include <windows.h>

static HANDLE openFile(const QString &path, DWORD sharing, DWORD creation)
{
    const std::wstring name = QDir::toNativeSeparators(path).toStdWString();
    return CreateFileW(name.c_str(), GENERIC_READ | GENERIC_WRITE, sharing, nullptr, creation, FILE_ATTRIBUTE_NORMAL, nullptr);
}

FileLock::FileLock(const QString &path)
{
    insist([&] { // the program that had it may just be ending
        const HANDLE file = openFile(path, 0, OPEN_ALWAYS);
        m_handle = qintptr(file);
        // Only a sharing violation is tried again; any other failure ends insist at once.
        m_state = file != INVALID_HANDLE_VALUE ? Held : GetLastError() == ERROR_SHARING_VIOLATION ? HeldByAnother : Impossible;
        return m_state != HeldByAnother;
    });
}

FileLock::~FileLock()
{
    if (m_state == Held)
        CloseHandle(HANDLE(m_handle));
}

bool insist(const std::function<bool()> &work, std::chrono::milliseconds patience)
{
    // The work runs at least once, even without patience, then after pauses of 50 ms.
    for (const QDeadlineTimer end(patience); !work(); QThread::msleep(50))
        if (end.hasExpired())
            return false;
    return true;
}

void syncFile(const QString &path)
{
    // Flushing needs write access, which openFile asks for.
    const HANDLE file = openFile(path, FILE_SHARE_READ | FILE_SHARE_WRITE, OPEN_EXISTING);
    if (file != INVALID_HANDLE_VALUE) {
        FlushFileBuffers(file);
        CloseHandle(file);
    }
}
