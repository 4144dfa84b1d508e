#pragma once
#include <QElapsedTimer>
#include <QEvent>
#include <QMap>
#include <gtest/gtest.h>
#include <map>
#include <random>

/// A key, a click or a touch, as the window hears of it.
struct Message
{
    QEvent::Type type = QEvent::KeyPress;
    QChar key;    ///< as an American keyboard has it; for clicks and touches the place
    QString text; ///< by the active layout
    qint64 time = 0;
    bool isMarked = false; ///< as a repetition
};

/// What arrives at the places of a window: two fields and one that knows only Enter. A click or touch beside them leads there.
struct Arrivals
{
    QStringList codes;
    QString places[3];
    bool isHeld = false; ///< something stays pressed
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
            Message &message = event->second;
            message.time = event->first / m_step * m_step;
            const auto next = std::next(event);
            const bool looksHeld = message.type == QEvent::KeyRelease && next != m_events.end() && next->second.type == QEvent::KeyPress &&
                                   next->second.key == message.key && next->first / m_step * m_step == message.time;
            message.isMarked = std::exchange(isMarked, looksHeld && happens(70)) || isMarked; // X11 marks both when it finds them together
            message.text.isEmpty() ? desk.touch(message) : desk.send(message);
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
        m_events.emplace(m_time, Message{QEvent::KeyPress, letter, text});
        m_events.emplace(m_time + hold, Message{QEvent::KeyRelease, letter, text});
        m_downUntil[letter.toLower()] = m_time + hold;
        return text;
    }
    void touch(int place, qint64 from, qint64 until)
    {
        const bool isFinger = happens(50);
        const QChar key(u'0' + place);
        m_events.emplace(from, Message{isFinger ? QEvent::TouchBegin : QEvent::MouseButtonPress, key, {}});
        m_events.emplace(until, Message{isFinger ? QEvent::TouchEnd : QEvent::MouseButtonRelease, key, {}});
        m_touchedUntil = until;
    }
    /// While a code arrives, or shortly before. Nothing happens unless press and release leave the code alone.
    void touchAmid(qint64 first, qint64 enter)
    {
        const qint64 from = std::max({first - 60, m_touchedUntil + 1, m_scannedUntil}) + between(0, int(enter - first + 60));
        if (from >= enter)
            return;
        const qint64 until = from + between(30, 250);
        const int place = between(0, 2);
        touch(place, from, until);
        if (from >= first || (until >= first && until < enter))
            return;
        m_place = place;
        m_time = std::max(m_time, until + 1);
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
        const qint64 first = m_time;
        qint64 enter = 0;
        for (int i = 0; i < keys.size(); ++i) {
            const int next = i + 1 == late && late < code.size() ? between(m_pace, 380) : m_pace + between(0, 3);
            // Some let go of a key only behind the next one, unless that is the same.
            const bool overlaps = m_overlaps && i + 1 < keys.size() && !keys.mid(i + 1, 2).contains(keys[i], Qt::CaseInsensitive);
            if (i == code.size())
                enter = m_time;
            press(keys[i], overlaps ? next + 1 : happens(50) && next < 80 ? next : (m_pace + 1) / 2);
            m_time += next;
        }
        meant.codes += code;
        m_isScanning = true;
        if (happens(30))
            touchAmid(first, enter);
        m_scannedUntil = enter;
    }
    void change()
    {
        m_time = std::max(m_time, m_touchedUntil) + 60 + pause();
        m_isArabic = happens(50);
        m_place = between(0, 2);
        const int hold = between(30, 150);
        touch(m_place, m_time, m_time + hold);
        m_time += hold;
        if (happens(50)) { // another scanner
            m_ending = anyOf(QStringList{"\n", "\t", "\n\n"});
            m_pace = between(2, 50);
            m_overlaps = happens(50);
        }
        m_isScanning = false;
    }

    std::mt19937 m_random;
    std::multimap<qint64, Message> m_events;
    const int m_step = happens(50) ? 16 : 1; ///< Windows tells times in such steps
    qint64 m_time = 0;
    QMap<QChar, qint64> m_downUntil;
    qint64 m_touchedUntil = 0, m_scannedUntil = 0;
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
            ASSERT_FALSE(arrived.isHeld) << "TYPING_SEED=" << seed;
            counter.meant = {};
        }
    }
    std::printf("%u counters\n", seed - first);
}
