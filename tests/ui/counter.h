#pragma once
#include <QElapsedTimer>
#include <QEvent>
#include <QMap>
#include <gtest/gtest.h>
#include <map>
#include <random>

/// A key, as the window hears of it.
struct KeyMessage
{
    QEvent::Type type = QEvent::KeyPress;
    QChar key;    ///< as an American keyboard has it
    QString text; ///< by the active layout
    qint64 time = 0;
    bool isMarked = false; ///< as a repetition
};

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
        bool isMarked = false;
        for (auto event = m_events.begin(); event != m_events.end(); ++event) {
            KeyMessage &message = event->second;
            message.time = event->first / m_step * m_step;
            const auto next = std::next(event);
            const bool looksHeld = message.type == QEvent::KeyRelease && next != m_events.end() && next->second.type == QEvent::KeyPress &&
                                   next->second.key == message.key && next->first / m_step * m_step == message.time;
            message.isMarked = std::exchange(isMarked, looksHeld && happens(70)) || isMarked; // X11 marks both when it finds them together
            message.type == QEvent::MouseButtonPress ? desk.click(message.key.digitValue()) : desk.send(message);
        }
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
        const QString text = letter == u'\n' ? QStringLiteral("\r") : m_isArabic ? arabic.value(letter, letter) : QString(letter);
        m_events.emplace(m_time, KeyMessage{QEvent::KeyPress, letter, text});
        m_events.emplace(m_time + hold, KeyMessage{QEvent::KeyRelease, letter, text});
        m_downUntil[letter.toLower()] = m_time + hold;
        return text;
    }
    void type()
    {
        m_time += 60 + pause();
        bool rollsOver = false; // to the next key, before this one is let go: nobody does so twice in a row
        for (int keys = between(1, 6); keys > 0; --keys) {
            QChar letter;
            do
                letter = anyOf(QStringLiteral("0123456789abBGTDx/"));
            while (m_time < m_downUntil[letter.toLower()] + 60); // no finger presses it again as soon
            rollsOver = !rollsOver && keys > 1 && happens(30);
            const QString text = press(letter, between(65, 150));
            if (m_place < 2)
                meant.places[m_place] += text;
            m_time += rollsOver ? between(15, 60) : between(100, 300);
        }
        if (happens(30)) {
            press(u'\n', 50);
            meant.places[m_place] += u'\n';
        }
        m_isScanning = false;
    }
    void scan()
    {
        m_time += pause() + (m_isScanning ? m_pace : 100); // no scan comes sooner behind a hand
        QString code;
        const bool isPrinted = happens(50); // on goods; else by the shop itself
        for (int letters = isPrinted ? anyOf(QList{4, 5, 8, 13}) : between(3, 9); letters > 0; --letters)
            code += anyOf(isPrinted ? QStringLiteral("0123456789") : QStringLiteral("0123456789abBGTDx/"));
        if (!isPrinted)
            code = anyOf(QStringLiteral("abBGTDx")) + code + u'7';
        for (const QChar letter : code) // nobody presses a key that is still down
            m_time = std::max(m_time, m_downUntil[letter.toLower()] + 1);
        const int late = between(3, int(code.size()) * 3); // a bad radio stops there
        const QString keys = code + m_ending;
        for (int i = 0; i < keys.size(); ++i) {
            const int next = i + 1 == late && late < code.size() ? between(m_pace, 380) : m_pace + between(0, 3);
            // Some let go of a key only behind the next one, unless that is the same.
            const bool overlaps = m_overlaps && i + 1 < keys.size() && !keys.mid(i + 1, 2).contains(keys[i], Qt::CaseInsensitive);
            press(keys[i], overlaps ? next + 1 : happens(50) && next < 80 ? next : (m_pace + 1) / 2);
            m_time += next;
        }
        meant.codes += code;
        m_isScanning = true;
    }
    void change()
    {
        m_time += 60 + pause();
        m_isArabic = happens(50);
        m_place = between(0, 2);
        m_events.emplace(m_time, KeyMessage{QEvent::MouseButtonPress, QChar(u'0' + m_place)});
        if (happens(50)) { // another scanner
            m_ending = anyOf(QStringList{"\n", "\t", "\n\n"});
            m_pace = between(2, 50);
            m_overlaps = happens(50);
        }
        m_isScanning = false;
    }

    std::mt19937 m_random;
    std::multimap<qint64, KeyMessage> m_events;
    const int m_step = happens(50) ? 16 : 1; ///< Windows tells times in such steps
    qint64 m_time = 0;
    QMap<QChar, qint64> m_downUntil;
    int m_place = 0;
    bool m_isArabic = false;
    bool m_isScanning = false;
    QString m_ending = QStringLiteral("\n"); ///< of codes
    int m_pace = 10;
    bool m_overlaps = false;
};

/// Lets people and scanners work at one counter after another for a second. TYPING_SECONDS=600 makes it ten minutes, TYPING_SEED begins
/// with a counter that has failed.
template <class Desk> void workAtCounters()
{
    QElapsedTimer clock;
    clock.start();
    const int seconds = std::max(1, qEnvironmentVariableIntValue("TYPING_SECONDS"));
    const auto first = unsigned(qEnvironmentVariableIntValue("TYPING_SEED"));
    auto seed = first;
    for (; clock.elapsed() < seconds * 1000; ++seed) {
        Counter<Desk> counter(seed);
        for (int turn = 1; turn <= 100; ++turn) {
            counter.doAnything();
            if (turn % 10 > 0)
                continue;
            counter.happen();
            const Arrivals arrived = counter.desk.takeArrivals();
            ASSERT_EQ(arrived.codes, counter.meant.codes) << "TYPING_SEED=" << seed;
            for (int place = 0; place < 3; ++place)
                ASSERT_EQ(arrived.places[place], counter.meant.places[place]) << "TYPING_SEED=" << seed;
            counter.meant = {};
        }
    }
    std::printf("%u counters\n", seed - first);
}
