#include "platform/ending.h"
#include <windows.h>

void onTermination(QObject *, const std::function<void()> &) {} // Windows closes the window, or ends the session

int endWith(int status)
{
    // MinGW frees a thread's `thread_local` objects before it destroys them. Qt has one on the thread that draws, which so dies
    // with a lock that the libraries wait for when they end. The program would stay, without a window.
    TerminateProcess(GetCurrentProcess(), UINT(status));
    return status;
}
