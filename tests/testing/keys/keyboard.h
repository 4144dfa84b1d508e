#pragma once
#include <QEvent>
#include <QObject>
#include <qqmlintegration.h>

/// Presses keys at times of its own, so that a test on a slow machine still types like a scanner, or like somebody with ten fingers.
class Keyboard : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
public:
    /// "\n" is Enter, "\t" Tab. `gap` ms lie before each key. After each the program is busy for `stall` ms.
    Q_INVOKABLE void type(const QString &text, int gap, int stall = 0);
    Q_INVOKABLE void press(int key, int gap);
    Q_INVOKABLE void rest(int time) { m_time += ulong(time); }
    Q_INVOKABLE void scan(const QString &code) { type(code + QLatin1Char('\n'), 10); }
    /// While the active layout makes other letters of the scanner's keys, of some of them two.
    Q_INVOKABLE void scan(const QString &code, const QStringList &letters);
    /// Lets go of a key only after so many repetitions. Each comes as a release and a press of the same time,
    /// which only Windows marks.
    Q_INVOKABLE void hold(int key, const QString &text, int repetitions = 30, int interval = 15);

private:
    void send(QEvent::Type type, int key, const QString &text, int later = 0, bool isMarkedRepetition = false);

    ulong m_time = 1'000'000'000; ///< far from the clock that other keys have
};
