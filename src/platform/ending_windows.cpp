#include "platform/ending.h"
#include <QGuiApplication>
#include <QWindow>
#include <windows.h>

void onTermination(QObject *, const std::function<void()> &) {} // Windows closes the window, or ends the session

void explainDelay(const QString &reason)
{
    for (const QWindow *window : QGuiApplication::topLevelWindows())
        if (window->isVisible())
            ShutdownBlockReasonCreate(HWND(window->winId()), qUtf16Printable(reason));
}
