#include "keyboard.h"
#include <QGuiApplication>
#include <QKeyEvent>
#include <QThread>
#include <QWindow>

void Keyboard::type(const QString &text, int gap, int stall)
{
    for (const QChar letter : text) {
        m_time += quint64(gap);
        const int key = letter == u'\n' ? int(Qt::Key_Return) : letter == u'\t' ? int(Qt::Key_Tab) : letter.toUpper().unicode();
        for (const QEvent::Type type : {QEvent::KeyPress, QEvent::KeyRelease}) {
            QKeyEvent event(type, key, Qt::NoModifier, letter == u'\n' ? QStringLiteral("\r") : QString(letter));
            event.setTimestamp(m_time);
            QCoreApplication::sendEvent(QGuiApplication::focusWindow(), &event);
        }
        QThread::msleep(ulong(stall));
        QCoreApplication::processEvents();
    }
}
