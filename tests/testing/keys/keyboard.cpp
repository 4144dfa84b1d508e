#include "keyboard.h"
#include <QGuiApplication>
#include <QThread>
#include <qpa/qwindowsysteminterface.h>

// In ms. A scanner lets go of a key at once, or at the very time of its next one.
static constexpr int fingersTouch = 70, scannersTouch = 10;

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
        send(QEvent::KeyRelease, key, keyText, gap < fingersTouch ? std::min(gap, scannersTouch) : fingersTouch);
        QThread::msleep(ulong(stall));
        QCoreApplication::processEvents();
    }
}

void Keyboard::press(int key, int gap)
{
    m_time += ulong(gap);
    send(QEvent::KeyPress, key, {});
    send(QEvent::KeyRelease, key, {}, fingersTouch);
}

void Keyboard::scan(const QString &code, const QStringList &letters)
{
    static constexpr QStringView keys = u"1234567890-=  qwertyuiop[]  asdfghjkl;'` \\zxcvbnm,./"; // from the 10th of X11
    for (qsizetype i = 0; i < code.size(); ++i) {
        m_time += 10;
        for (const QEvent::Type type : {QEvent::KeyPress, QEvent::KeyRelease})
            QWindowSystemInterface::handleExtendedKeyEvent(
                QGuiApplication::focusWindow(), m_time, type, letters[i].size() > 1 ? 0 : letters[i][0].unicode(),
                code[i].isUpper() ? Qt::ShiftModifier : Qt::NoModifier, quint32(keys.indexOf(code[i].toLower())) + 10, 0, 0, letters[i]);
        QCoreApplication::processEvents();
    }
    type(QStringLiteral("\n"), 10);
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
