#pragma once
#include <QList>
#include <QString>
#include <optional>

/// Tells the codes of scanners from what people type: a scanner is a keyboard, too.
///
/// 1. A scanner presses its next key within 60 ms, now and then within 100. Only a bad radio stops for longer, for up to 0.4 s.
/// 2. A finger rests on its key for longer than a scanner needs for its next one. Such a key belongs to no code, nor do those that came
///    before it at a scanner's speed, and a code before them has ended. Nor does a single key belong to the code behind a pause, unless
///    it completes 13 digits.
/// 3. Four keys at a scanner's speed are a code, or three and an Enter or Tab. In a field a digit is among them, or the Enter comes at
///    once: else a screen keyboard wrote a word. Where nothing can be written two and an Enter are enough, or one and an Enter at once.
/// 4. An Enter within a second belongs to the code. As long as scanners send one, a code waits 0.4 s for it, else 0.1 s.
/// 5. Until all this is known the keys wait. Only one behind a pause that completes no code is written at once, and taken back when it
///    turns out to be a code's.
///
/// All times are in ms.
class Typing
{
public:
    struct Key
    {
        int place = 0; ///< on the keyboard
        qint64 pressed = 0;
        QString text;
        QString meant;         ///< what an American keyboard writes there: scanners mean that
        bool isLatin = true;   ///< whether the layout has the letters that scanners mean
        bool canWrite = false; ///< whether there is a field for it
        std::optional<qint64> released = {};
    };
    /// Who has typed the last keys.
    enum class Typist {
        Nobody,
        Fingers, ///< it seems: the keys are written, but could still be the beginning of a code
        Unknown, ///< the keys wait
        Scanner  ///< a code, to which the next Enter belongs
    };
    /// What is known of the oldest keys, which are forgotten then.
    struct Part
    {
        qsizetype keys = 0;
        QString code = {}; ///< none: they were typed
    };

    Typist typist() const { return m_typist; }
    /// Whether a key of that time belongs to those before it for sure.
    bool goesOn(qint64 time) const;

    /// Until then no other key was pressed. To be asked before each of the next three, and now and then while the keys wait.
    QList<Part> wait(qint64 time);
    QList<Part> press(const Key &key);
    QList<Part> finish(qint64 time, bool isEnter); ///< by Enter or Tab, which belongs to a code if a scanner is the typist then
    QList<Part> stop();                            ///< somebody does something else
    void release(int place, qint64 time);
    void expectNoEnter(); ///< behind the last code

private:
    qint64 pace() const;
    QList<Part> takeFingers(qint64 now);
    QList<Part> take(qsizetype count, std::optional<qint64> untilEnter = {});

    QList<Key> m_keys; ///< which could be a code's
    Typist m_typist = Typist::Nobody;
    bool m_expectsEnter = true; ///< as the last scan had one
    qint64 m_last = 0;          ///< when the last code ended
    qint64 m_patience = 0;      ///< for its Enter
};
