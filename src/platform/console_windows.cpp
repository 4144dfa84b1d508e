#include "platform/console.h"
#include <QMutex>
#include <QString>
#include <windows.h>

static HANDLE s_file = nullptr; ///< of "talvoro-pos 2> file"

/// Has the console only while it writes: else whoever closes that window would end the program with it.
static void print(QtMsgType type, const QMessageLogContext &context, const QString &message)
{
    static QMutex mutex;
    const QMutexLocker locker(&mutex);
    const QString line = qFormatLogMessage(type, context, message) + QStringLiteral("\r\n");
    DWORD written = 0;
    if (s_file) {
        const QByteArray bytes = line.toUtf8();
        WriteFile(s_file, bytes.constData(), DWORD(bytes.size()), &written, nullptr);
    } else if (AttachConsole(ATTACH_PARENT_PROCESS)) {
        const HANDLE console = CreateFileW(L"CONOUT$", GENERIC_READ | GENERIC_WRITE, FILE_SHARE_WRITE, nullptr, OPEN_EXISTING, 0, nullptr);
        WriteConsoleW(console, qUtf16Printable(line), DWORD(line.size()), &written, nullptr);
        CloseHandle(console);
        FreeConsole();
    }
}

void useStartersConsole()
{
    if (const HANDLE file = GetStdHandle(STD_ERROR_HANDLE); GetFileType(file) != FILE_TYPE_UNKNOWN)
        s_file = file;
    qInstallMessageHandler(print);
}
