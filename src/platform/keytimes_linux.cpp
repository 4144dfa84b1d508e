#include "platform/keytimes.h"
#include <QAbstractNativeEventFilter>
#include <QGuiApplication>
#include <QInputMethodEvent>
#include <optional>
#include <qpa/qwindowsysteminterface.h>
#include <xcb/xproto.h>

/// Where one key of an Arabic keyboard writes two letters, Qt puts them into the field past all who listen to keys, and before the keys
/// that were pressed earlier. This makes a key event of them again.
class KeysOfTwoLetters : public QObject, public QAbstractNativeEventFilter
{
public:
    bool nativeEventFilter(const QByteArray &type, void *message, qintptr *) override
    {
        const auto &event = *static_cast<const xcb_key_press_event_t *>(message);
        if (type == "xcb_generic_event_t" && (event.response_type & 0x7f) == XCB_KEY_PRESS)
            m_press = event;
        return false;
    }
    bool eventFilter(QObject *, QEvent *event) override
    {
        const auto press = std::exchange(m_press, {}); // other events come once Qt is done with it
        if (!press || event->type() != QEvent::InputMethod)
            return false;
        const Qt::KeyboardModifiers modifiers = press->state & XCB_MOD_MASK_SHIFT ? Qt::ShiftModifier : Qt::NoModifier;
        QWindowSystemInterface::handleExtendedKeyEvent(QGuiApplication::focusWindow(), press->time, QEvent::KeyPress, 0, modifiers,
                                                       press->detail, 0, press->state,
                                                       static_cast<QInputMethodEvent *>(event)->commitString());
        return true;
    }

private:
    std::optional<xcb_key_press_event_t> m_press;
};

/// In ms. Nobody's keys begin to repeat sooner, and no scanner needs as long for its next digit.
static constexpr qint64 soonestRepetition = 100;

static qint64 s_lastPress = 0, s_lastRelease = 0;
static int s_released = 0; ///< the key that was let go last

qint64 timeOf(const QKeyEvent &key)
{
    const auto time = qint64(key.timestamp());
    if (key.type() == QEvent::KeyPress)
        return s_lastPress = time;
    s_released = placeOf(key);
    return s_lastRelease = time;
}

/// X11 sends a release at the very time of each repetition. Qt marks only those that it finds together, and among them a scanner's key
/// that comes up as it goes down again.
bool isRepetition(const QKeyEvent &press)
{
    const auto time = qint64(press.timestamp());
    const bool looksHeld = press.isAutoRepeat() || (placeOf(press) == s_released && time == s_lastRelease);
    return looksHeld && time - s_lastPress >= soonestRepetition;
}

int placeOf(const QKeyEvent &key) { return int(key.nativeScanCode()) - 8; } // X11 adds it

/// Nobody tells Qt which layout is active, but the last key for a letter does.
bool writesLatin(const QKeyEvent &press)
{
    static bool isLatin = true;
    const int place = placeOf(press);
    const bool isForLetters = (place >= 16 && place <= 25) || (place >= 30 && place <= 38) || (place >= 44 && place <= 49);
    for (const QChar letter : press.text())
        if (isForLetters || letter.isLetter() || letter.unicode() >= 0x250) // some Arabic keyboards have their own digits
            isLatin = letter.isLetter() && letter.unicode() < 0x250;
    return isLatin;
}

bool isNextLetter(const QKeyEvent &) { return false; }

void watchKeyTimes()
{
    static KeysOfTwoLetters keys;
    qApp->installNativeEventFilter(&keys);
    qApp->installEventFilter(&keys);
}
