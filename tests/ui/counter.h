#pragma once
#include "ui/typing.h"
#include <QElapsedTimer>
#include <QMap>
#include <functional>
#include <gtest/gtest.h>
#include <map>
#include <random>

/// What arrives at the places of a window: two fields and a button, which knows only Enter.
struct Arrivals
{
    QStringList codes;
    QString places[3];
};

/// People and scanners at one counter, by turns. `meant` is what they mean to do.
template <class Desk> class Counter
{
public:
    explicit Counter(unsigned seed) : m_random(seed) {}

    void doAnything()
    {
        const int what = between(1, 10);
        what <= 4 ? type() : what <= 8 ? scan() : change();
    }
    /// What all of them have done since the last time.
    void happen()
    {
        m_time += 2000;
        for (const auto &[time, event] : m_events) {
            desk.pass(time, happens(20));
            event();
        }
        desk.pass(m_time, false);
        m_events.clear();
    }

    Desk desk;
    Arrivals meant;

private:
    int between(int least, int most) { return least + int(m_random() % unsigned(most - least + 1)); }
    bool happens(int percent) { return between(1, 100) <= percent; }
    template <class Values> auto anyOf(const Values &values) { return values[between(0, int(values.size()) - 1)]; }
    int pause() { return between(0, happens(50) ? 100 : 1500); }

    QString press(QChar letter, int hold)
    {
        static const QMap<QChar, QString> arabic{{u'B', "لآ"}, {u'b', "لا"}, {u'G', "لأ"}, {u'T', "لإ"},
                                                 {u'D', "]"},  {u'a', "ش"},  {u'x', "ء"},  {u'/', "ظ"}};
        const QString text = m_isArabic ? arabic.value(letter, letter) : QString(letter);
        const Typing::Key key{letter.toLower().unicode(), m_time, text, letter, !m_isArabic};
        m_downUntil[letter.toLower()] = m_time + hold;
        m_events.emplace(m_time, [this, key] { desk.press(key); });
        m_events.emplace(m_time + hold, [this, key, hold] { desk.release(key, key.pressed + hold); });
        return text;
    }
    /// Nobody presses a key that is still down.
    void waitFor(const QString &letters)
    {
        for (const QChar letter : letters)
            m_time = std::max(m_time, m_downUntil[letter.toLower()] + 1);
    }
    void finish(bool isEnter)
    {
        m_events.emplace(m_time, [this, isEnter, time = m_time] { desk.finish(time, isEnter); });
    }
    void type()
    {
        m_time += 60 + pause();
        const bool isLight = happens(20); // as keys on a screen are
        for (int keys = between(1, 6); keys > 0; --keys) {
            QChar letter;
            do
                letter = anyOf(QStringLiteral("0123456789abBGTDx/"));
            while (m_time < m_downUntil[letter.toLower()] + 60);        // no finger presses it again as soon
            const bool rollsOver = !isLight && keys > 1 && happens(30); // to the next key, before this one is let go
            const int next = rollsOver ? between(15, 60) : between(61, 300);
            const QString text = press(letter, isLight ? between(0, 60) : between(rollsOver ? std::max(next, 35) + 1 : 65, 150));
            if (m_place < 2)
                meant.places[m_place] += text;
            m_time += next;
        }
        if (happens(30)) {
            m_time += 60 + pause();
            finish(true);
            meant.places[m_place] += u'\n';
        }
    }
    void scan()
    {
        m_time += 100 + pause(); // no scan comes sooner behind a hand
        QString code;
        const bool isPrinted = happens(50); // on goods; else by the shop itself
        for (int letters = isPrinted ? anyOf(QList{4, 5, 8, 13}) : between(3, 9); letters > 0; --letters)
            code += anyOf(isPrinted ? QStringLiteral("0123456789") : QStringLiteral("0123456789abBGTDx/"));
        if (!isPrinted)
            code = anyOf(QStringLiteral("abBGTDx")) + code + u'7';
        waitFor(code);
        // One key comes late: a little, or a bad radio stops.
        const bool canStop = m_ending != u' ' && !m_isNew;
        const int stop = between(61, canStop && happens(50) ? 390 : 95);
        const int late = code.size() > 4 || canStop ? between(stop <= 95 || code.size() == 13 ? 1 : 2, int(code.size()) * 3) : 0;
        for (int i = 0; i < code.size(); ++i) {
            if (i > 0)
                m_time += i == late ? stop : m_pace + between(0, 3);
            press(code[i], happens(50) ? m_pace : m_pace / 2);
        }
        meant.codes += code;
        m_time += m_ending == u' ' ? (m_isNew ? 400 : 100) : m_pace;
        if (m_ending != u' ')
            finish(m_ending == u'\n');
        m_isNew = false;
    }
    void change()
    {
        m_time += 60 + pause();
        m_isArabic = happens(50);
        m_place = between(0, 2);
        m_events.emplace(m_time, [this, place = m_place] { desk.click(place); });
        if (happens(50)) { // another scanner
            m_ending = anyOf(QStringLiteral("\n\t "));
            m_pace = between(3, 50);
            m_isNew = true;
        }
    }

    std::mt19937 m_random;
    std::multimap<qint64, std::function<void()>> m_events;
    qint64 m_time = 0;
    QMap<QChar, qint64> m_downUntil;
    int m_place = 0;
    bool m_isArabic = false;
    QChar m_ending = u'\n'; ///< of codes, or a space for none
    int m_pace = 10;
    bool m_isNew = true; ///< no code of this scanner has come yet
};

/// Lets people and scanners work at one counter after another for a second. TYPING_SECONDS=600 makes it ten minutes, TYPING_SEED begins
/// with a counter that has failed.
template <class Desk> void workAtCounters()
{
    QElapsedTimer clock;
    clock.start();
    const int seconds = std::max(1, qEnvironmentVariableIntValue("TYPING_SECONDS"));
    for (auto seed = unsigned(qEnvironmentVariableIntValue("TYPING_SEED")); clock.elapsed() < seconds * 1000; ++seed) {
        Counter<Desk> counter(seed);
        for (int turn = 1; turn <= 100; ++turn) {
            counter.doAnything();
            if (turn % 10 > 0)
                continue;
            counter.happen();
            const Arrivals arrived = counter.desk.takeArrivals(counter.meant);
            ASSERT_EQ(arrived.codes, counter.meant.codes) << "TYPING_SEED=" << seed;
            for (int place = 0; place < 3; ++place)
                ASSERT_EQ(arrived.places[place], counter.meant.places[place]) << "TYPING_SEED=" << seed;
            counter.meant = {};
        }
    }
}
