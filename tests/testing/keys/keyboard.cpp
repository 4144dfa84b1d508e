#include "keyboard.h"
#include <QGuiApplication>
#include <QThread>
#include <qpa/qwindowsysteminterface.h>

static constexpr int longestPress = 60; // ms

void Keyboard::send(QEvent::Type type, int key, const QString &text, int later, bool isMarkedRepetition)
{
    QWindowSystemInterface::handleKeyEvent<QWindowSystemInterface::SynchronousDelivery>(
        QGuiApplication::focusWindow(), m_time + ulong(later), type, key, Qt::NoModifier, text, isMarkedRepetition);
}

void Keyboard::type(const QString &text, int gap, int stall)
{
    for (const QChar letter : text) {
        m_time += ulong(gap);
        const int key = letter == u'\n' ? int(Qt::Key_Return) : letter == u'\t' ? int(Qt::Key_Tab) : letter.toUpper().unicode();
        const QString keyText = letter == u'\n' ? QStringLiteral("\r") : QString(letter);
        send(QEvent::KeyPress, key, keyText);
        send(QEvent::KeyRelease, key, keyText, std::min(gap, longestPress)); // a scanner's may come at the very time of its next digit
        QThread::msleep(ulong(stall));
        QCoreApplication::processEvents();
    }
}

void Keyboard::hold(int key, const QString &text, int repetitions, int interval)
{
#ifdef Q_OS_WIN
    constexpr bool areMarked = true;
#else
    constexpr bool areMarked = false;
#endif
    m_time += 1000;
    send(QEvent::KeyPress, key, text);
    m_time += 150;
    for (int i = 0; i < repetitions; ++i, m_time += ulong(interval)) {
        send(QEvent::KeyRelease, key, text, 0, areMarked);
        QCoreApplication::processEvents();
        send(QEvent::KeyPress, key, text, 0, areMarked);
        QCoreApplication::processEvents();
    }
    send(QEvent::KeyRelease, key, text);
}
