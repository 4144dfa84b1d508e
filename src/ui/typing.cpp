#include "ui/typing.h"
#include <algorithm>
#include <limits>

static constexpr qint64 nextKey = 60;
static constexpr qint64 touch = 35;    ///< shorter than any finger's, and than the time between two of them
static constexpr qint64 lateKey = 100; ///< or one that seems late: Windows tells times in steps of 16 ms
static constexpr qint64 stall = 400;
static constexpr qint64 patience = 1000;

using Keys = QList<Typing::Key>;

/// Clocks can be put back: what comes then has nothing to do with what was before.
static qint64 between(qint64 from, qint64 to) { return to < from ? std::numeric_limits<qint64>::max() : to - from; }

static qint64 timeBefore(const Keys &keys, qsizetype i) { return between(i > 0 ? keys[i - 1].pressed : 0, keys[i].pressed); }

static bool isAfterPause(const Keys &keys, qsizetype i) { return i == 0 || timeBefore(keys, i) > nextKey; }

static bool isDigit(const QString &text) { return text >= u"0" && text <= u"9"; }

/// Digits are those that are written: Arabic keyboards of the French kind need Shift for them, and their scanners press it.
static QString codeOf(const Keys &keys)
{
    const bool isLatin = std::all_of(keys.begin(), keys.end(), [](const Typing::Key &key) { return key.isLatin; });
    QString code;
    for (const Typing::Key &key : keys)
        code += isLatin || isDigit(key.text) ? key.text : key.meant;
    return code;
}

/// How many keys came as fast as a scanner's.
static qsizetype countFast(const Keys &keys)
{
    qsizetype fast = 1;
    for (qsizetype i = 1; i < keys.size(); ++i)
        fast += !isAfterPause(keys, i);
    return fast;
}

/// Whether no fingers have typed the keys, behind which an Enter came after this time, or none.
static bool isCode(const Keys &keys, std::optional<qint64> untilEnter)
{
    if (keys.isEmpty())
        return false;
    const bool endsAtOnce = untilEnter && *untilEnter <= touch;
    if (!keys[0].canWrite) // nobody means to type there, and then to press something
        return countFast(keys) >= (endsAtOnce ? 1 : untilEnter ? 2 : 4);
    // Suggestions of a screen keyboard write whole words at once.
    const QString code = codeOf(keys);
    const bool hasDigit = std::any_of(code.begin(), code.end(), [](QChar letter) { return letter.isDigit(); });
    return countFast(keys) >= (untilEnter ? 3 : 4) && (endsAtOnce || hasDigit);
}

/// How many single keys were typed before the code. Screen keyboards let go of them as soon as scanners, and a radio seldom stops just
/// behind the first. It has if that completes the 13 digits of most goods.
static qsizetype countTyped(const Keys &keys)
{
    qsizetype typed = 0;
    for (qsizetype i = 1; i < keys.size() && isAfterPause(keys, i); ++i)
        if (timeBefore(keys, i) > lateKey)
            typed = i;
    const bool isFirstOfCode = typed > 0 && keys.size() - typed == 12 &&
                               std::all_of(keys.end() - 13, keys.end(), [](const Typing::Key &key) { return isDigit(codeOf({key})); });
    return isFirstOfCode ? typed - 1 : typed;
}

bool Typing::goesOn(qint64 time) const { return !m_keys.isEmpty() && between(m_keys.last().pressed, time) <= nextKey; }

/// How long a scanner that has typed these keys can need for one of them.
qint64 Typing::pace() const
{
    qint64 pace = 0;
    for (qsizetype i = 1; i < m_keys.size(); ++i)
        if (!isAfterPause(m_keys, i))
            pace = std::max({pace, timeBefore(m_keys, i), touch});
    return pace > 0 ? pace : nextKey;
}

/// The keys on which a finger has rested, with all before them.
QList<Typing::Part> Typing::takeFingers(qint64 now)
{
    QList<Part> parts;
    for (qsizetype i = 0, first = 0; i < m_keys.size(); ++i) {
        if (isAfterPause(m_keys, i))
            first = i;
        const bool isFollowed = i + 1 < m_keys.size() && !isAfterPause(m_keys, i + 1);
        if (!isFollowed && i > first) // a radio can stop there before it lets go of the key
            continue;
        const qint64 longest = isFollowed ? std::max(timeBefore(m_keys, i + 1), touch) : pace();
        if (between(m_keys[i].pressed, m_keys[i].released.value_or(now)) <= longest)
            continue;
        parts += take(first);
        parts += Part{i + 1 - first};
        m_keys.remove(0, i + 1 - first);
        m_typist = Typist::Nobody;
        i = -1;
    }
    return parts;
}

/// Says what the oldest keys are, now that nothing else belongs to them.
QList<Typing::Part> Typing::take(qsizetype count, std::optional<qint64> untilEnter)
{
    if (count == 0)
        return {};
    const Keys keys = m_keys.first(count);
    m_keys.remove(0, count);
    m_typist = isCode(keys, untilEnter) ? Typist::Scanner : Typist::Nobody;
    if (m_typist == Typist::Nobody)
        return {{count}};
    m_expectsEnter = untilEnter.has_value();
    m_last = keys.last().pressed + untilEnter.value_or(0);
    m_patience = untilEnter ? lateKey : patience; // some send two
    const qsizetype typed = countTyped(keys);
    QList<Part> parts{{count - typed, codeOf(keys.sliced(typed))}};
    if (typed > 0)
        parts.prepend({typed});
    return parts;
}

QList<Typing::Part> Typing::wait(qint64 time)
{
    if (m_keys.isEmpty() || goesOn(time))
        return {};
    QList<Part> parts = takeFingers(time);
    if (m_keys.isEmpty())
        return parts;
    m_typist = isCode(m_keys, {}) ? Typist::Unknown : Typist::Fingers;
    if (m_typist == Typist::Unknown && between(m_keys.last().pressed, time) > (m_expectsEnter ? stall : lateKey))
        parts += take(m_keys.size());
    return parts;
}

QList<Typing::Part> Typing::press(const Key &key)
{
    const bool othersWait = m_typist == Typist::Unknown;
    QList<Part> parts;
    if (!m_keys.isEmpty() && between(m_keys.last().pressed, key.pressed) > stall)
        parts = take(m_keys.size());
    m_keys.append(key);
    parts += takeFingers(key.pressed);
    const bool isFirst = m_keys.size() == 1 || (!othersWait && isAfterPause(m_keys, m_keys.size() - 1));
    m_typist = isFirst && key.canWrite && !isCode(m_keys, {}) ? Typist::Fingers : Typist::Unknown;
    return parts;
}

QList<Typing::Part> Typing::finish(qint64 time, bool isEnter)
{
    if (m_typist == Typist::Scanner && isEnter && between(m_last, time) <= m_patience) { // it comes late, or twice
        m_expectsEnter = true;
        m_last = time;
        m_patience = lateKey;
        return {};
    }
    QList<Part> parts = takeFingers(time);
    const qint64 untilEnter = m_keys.isEmpty() ? 0 : between(m_keys.last().pressed, time);
    if (m_keys.isEmpty())
        m_typist = Typist::Nobody;
    else
        parts += take(m_keys.size(), untilEnter <= (isEnter ? patience : nextKey) ? std::optional(untilEnter) : std::nullopt);
    return parts;
}

QList<Typing::Part> Typing::stop()
{
    if (m_keys.isEmpty())
        return {};
    QList<Part> parts = takeFingers(m_keys.last().pressed);
    parts += take(m_keys.size());
    return parts;
}

void Typing::release(int place, qint64 time)
{
    const auto key = std::find_if(m_keys.rbegin(), m_keys.rend(), [&](const Key &key) { return key.place == place && !key.released; });
    if (key != m_keys.rend())
        key->released = time;
}

void Typing::expectNoEnter()
{
    if (m_typist == Typist::Scanner)
        m_typist = Typist::Nobody;
}
