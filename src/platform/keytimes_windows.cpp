#include "platform/keytimes.h"
#include <QAbstractNativeEventFilter>
#include <QCoreApplication>
#include <algorithm>
#include <bitset>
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
        if (isSame || (msg.message != WM_KEYDOWN && msg.message != WM_SYSKEYDOWN))
            return false;
        const bool isRepeated = HIWORD(msg.lParam) & KF_REPEAT;
        m_isHeld[quint8(msg.wParam)] = isRepeated;
        if (!isRepeated)
            m_presses.push_back(msg);
        return false;
    }
    qint64 take(const QKeyEvent &key)
    {
        const auto press =
            std::find_if(m_presses.begin(), m_presses.end(), [&](const MSG &msg) { return msg.wParam == key.nativeVirtualKey(); });
        if (press != m_presses.end()) {
            m_taken = press->time;
            m_presses.erase(m_presses.begin(), press + 1);
        }
        return isSilent() ? qint64(key.timestamp()) : m_taken; // also for the second letter of a key
    }
    bool isHeld(const QKeyEvent &key) const { return isSilent() || m_isHeld[quint8(key.nativeVirtualKey())]; }

private:
    bool isSilent() const { return m_last.message == 0; } ///< tests have windows to which Windows says nothing

    MSG m_last{};
    std::deque<MSG> m_presses; ///< that Qt hasn't told yet
    qint64 m_taken = 0;
    std::bitset<256> m_isHeld;
};

static KeyMessages s_messages;

qint64 timePressed(const QKeyEvent &key) { return s_messages.take(key); }

/// Qt alone would call it one, too, when the release before went to a dialog of Windows.
bool isRepetition(const QKeyEvent &press) { return press.isAutoRepeat() && s_messages.isHeld(press); }

int placeOf(const QKeyEvent &key) { return int(key.nativeScanCode()); }

bool writesLatin(const QKeyEvent &) { return VkKeyScanW(L'a') != -1; }

void noteRelease(const QKeyEvent &) {}

void watchKeyTimes() { qApp->installNativeEventFilter(&s_messages); }
