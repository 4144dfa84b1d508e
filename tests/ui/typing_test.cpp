/*
 * Runs the counter scenarios against Typing alone, without a window or events. PlainDesk feeds it
 * keys and times, and settle applies the parts that it returns: plain keys are written to the
 * current place, while a code is recorded and its keys that were already written are taken back.
 * m_written and m_texts run in parallel and hold the keys that no part has covered yet, oldest
 * first.
 */
#include "counter.h"

/// A window without anything but places: it writes what was typed, and takes back what a code has left.
class PlainDesk
{
public:
    void pass(qint64 time, bool isBusy)
    {
        // Imitates a timer while it is undecided who types: from 0 to 50 it ticks at 16, 32 and
        // 48. A busy desk gets no ticks and jumps straight to the new time.
        while (!isBusy && m_typing.typist() == Typing::Typist::Unknown && m_now + 16 < time) {
            m_now += 16;
            settle(m_typing.wait(m_now));
        }
        m_now = time;
    }
    void press(Typing::Key key)
    {
        settle(m_typing.wait(key.pressed));
        key.canWrite = m_place < 2;
        // The key must be in both lists before Typing sees it, since the parts returned by press
        // may already count it.
        m_written.append(false);
        m_texts.append(key.text);
        settle(m_typing.press(key));
    }
    void release(const Typing::Key &key, qint64 time) { m_typing.release(key.place, time); }
    void finish(qint64 time, bool isEnter)
    {
        settle(m_typing.wait(time));
        settle(m_typing.finish(time, isEnter));
        if (m_typing.typist() != Typing::Typist::Scanner)
            m_arrived.places[m_place] += isEnter ? u'\n' : u'\t';
    }
    void click(int place)
    {
        // Pending keys are settled before the place changes, or they would land in the place
        // clicked.
        settle(m_typing.stop());
        m_place = place;
    }
    Arrivals takeArrivals(const Arrivals &) { return std::exchange(m_arrived, {}); }

private:
    void write(qsizetype count)
    {
        // A key is marked as written even in place 2, which takes no text, so it isn't tried again
        // after a click elsewhere.
        for (qsizetype i = 0; i < count; ++i)
            if (!std::exchange(m_written[i], true) && m_place < 2)
                m_arrived.places[m_place] += m_texts[i];
    }
    void settle(const QList<Typing::Part> &parts)
    {
        for (const Typing::Part &part : parts) {
            if (part.code.isEmpty())
                write(part.keys);
            else {
                m_arrived.codes += part.code;
                for (qsizetype i = part.keys - 1; i >= 0; --i)
                    if (m_written[i] && m_place < 2)
                        m_arrived.places[m_place].chop(m_texts[i].size());
            }
            m_written.remove(0, part.keys);
            m_texts.remove(0, part.keys);
        }
        if (m_typing.typist() != Typing::Typist::Unknown)
            write(m_texts.size());
    }

    Typing m_typing;
    Arrivals m_arrived;
    int m_place = 0;
    qint64 m_now = 0;
    QList<bool> m_written;
    QStringList m_texts;
};

TEST(Typing, ArrivesOnceAndWholeWhoeverTypes) { workAtCounters<PlainDesk>(); }

TEST(Typing, TakesDigitsAsTheyAreWritten)
{
    Typing typing;
    // Digit and text differ on purpose: the code must be 4001 and not "!!!!".
    for (const QChar digit : QStringLiteral("4001")) // on an Arabic keyboard that needs Shift for them
        typing.press({digit.unicode(), 10, digit, QStringLiteral("!"), false, true});
    EXPECT_EQ(typing.finish(10, true).last().code, "4001");
}
