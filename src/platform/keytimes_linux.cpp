#include "platform/keytimes.h"

/// In ms. Nobody's keys begin to repeat sooner, and no scanner needs as long for its next digit.
static constexpr qint64 soonestRepetition = 100;

struct KeyMoment
{
    int key = 0;
    qint64 time = 0;
};
static KeyMoment s_pressed, s_released;

qint64 timePressed(const QKeyEvent &key)
{
    s_pressed = {key.key(), qint64(key.timestamp())};
    return s_pressed.time;
}

/// X11 sends a release at the very time of each repetition. Qt marks only those that it finds together, and among them the second
/// of two equal digits from a scanner.
bool isRepetition(const QKeyEvent &press)
{
    const auto time = qint64(press.timestamp());
    const bool looksHeld = press.isAutoRepeat() || (press.key() == s_released.key && time == s_released.time);
    return looksHeld && !(press.key() == s_pressed.key && time - s_pressed.time < soonestRepetition);
}

int placeOf(const QKeyEvent &key) { return int(key.nativeScanCode()) - 8; } // X11 adds it

/// Nobody tells Qt which layout is active, but its last letter does.
bool writesLatin(const QKeyEvent &press)
{
    static bool isLatin = true;
    for (const QChar letter : press.text())
        if (letter.isLetter() || letter.isMark())
            isLatin = letter.unicode() < 0x250;
    return isLatin;
}

void noteRelease(const QKeyEvent &key) { s_released = {key.key(), qint64(key.timestamp())}; }

void watchKeyTimes() {}
