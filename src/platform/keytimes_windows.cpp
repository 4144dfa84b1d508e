#include "platform/keytimes.h"
#include <QAbstractNativeEventFilter>
#include <QCoreApplication>
#include <algorithm>
#include <bitset>
#include <deque>
#include <windows.h>

/// A key event of Qt has the time at which Qt came to it, the message from Windows that of the press, in steps of 16 ms (Wine: 1 ms).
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
        const bool isRelease = msg.message == WM_KEYUP || msg.message == WM_SYSKEYUP;
        if (isSame || !(isPress(msg) || isRelease))
            return false;
        const bool isRepeated = isPress(msg) && HIWORD(msg.lParam) & KF_REPEAT;
        if (isPress(msg))
            m_isHeld[quint8(msg.wParam)] = isRepeated;
        if (!isRepeated)
            m_messages.push_back(msg);
        return false;
    }
    qint64 take(const QKeyEvent &key)
    {
        const auto message = std::find_if(m_messages.begin(), m_messages.end(), [&](const MSG &msg) {
            return msg.wParam == key.nativeVirtualKey() && isPress(msg) == (key.type() == QEvent::KeyPress);
        });
        if (message != m_messages.end()) {
            m_taken = message->time;
            m_messages.erase(m_messages.begin(), message + 1);
        }
        return isSilent() ? qint64(key.timestamp()) : m_taken;
    }
    bool isHeld(const QKeyEvent &key) const { return isSilent() || m_isHeld[quint8(key.nativeVirtualKey())]; }

private:
    static bool isPress(const MSG &msg) { return msg.message == WM_KEYDOWN || msg.message == WM_SYSKEYDOWN; }
    bool isSilent() const { return m_last.message == 0; } ///< tests have windows to which Windows says nothing

    MSG m_last{};
    std::deque<MSG> m_messages; ///< that Qt hasn't told yet
    qint64 m_taken = 0;
    std::bitset<256> m_isHeld;
};

static KeyMessages s_messages;

qint64 timeOf(const QKeyEvent &key) { return s_messages.take(key); }

/// Qt alone would call it one, too, when the release before went to a dialog of Windows.
bool isRepetition(const QKeyEvent &press) { return press.isAutoRepeat() && s_messages.isHeld(press); }

int placeOf(const QKeyEvent &key) { return int(key.nativeScanCode()); }

bool writesLatin(const QKeyEvent &) { return VkKeyScanW(L'a') != -1; }

bool isNextLetter(const QKeyEvent &key) { return key.key() == 0 && !key.text().isEmpty(); }

void watchKeyTimes() { qApp->installNativeEventFilter(&s_messages); }
