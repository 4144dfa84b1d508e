#include "platform/keytimes.h"
#include <QAbstractNativeEventFilter>
#include <QCoreApplication>
#include <deque>
#include <windows.h>

/// A key event of Qt has the time at which Qt came to it, the message from Windows that of the press.
class KeyMessages : public QAbstractNativeEventFilter
{
public:
    bool nativeEventFilter(const QByteArray &, void *message, qintptr *) override
    {
        const MSG &msg = *static_cast<const MSG *>(message);
        if (msg.message < WM_KEYFIRST || msg.message > WM_KEYLAST)
            return false;
        const bool isSame = msg.message == m_last.message && msg.wParam == m_last.wParam && msg.time == m_last.time; // it comes by twice
        m_last = msg;
        const bool isRepeated = HIWORD(msg.lParam) & KF_REPEAT;
        if (!isSame && !isRepeated && (msg.message == WM_KEYDOWN || msg.message == WM_SYSKEYDOWN))
            m_presses.push_back(msg);
        return false;
    }
    qint64 take(const QKeyEvent &key)
    {
        while (!m_presses.empty()) {
            const MSG press = m_presses.front();
            m_presses.pop_front();
            if (press.wParam == key.nativeVirtualKey())
                return press.time;
        }
        return m_last.message ? qint64(m_last.time) : qint64(key.timestamp()); // tests have windows to which Windows says nothing
    }

private:
    MSG m_last{};
    std::deque<MSG> m_presses; ///< that Qt hasn't told yet
};

static KeyMessages s_messages;

qint64 timePressed(const QKeyEvent &key) { return s_messages.take(key); }

bool isRepetition(const QKeyEvent &press) { return press.isAutoRepeat(); }

void noteRelease(const QKeyEvent &) {}

void watchKeyTimes() { qApp->installNativeEventFilter(&s_messages); }
