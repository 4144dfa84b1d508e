#pragma once
#include "base/failure.h"
#include <QString>
#include <array>
#include <bitset>
#include <initializer_list>
#include <optional>

/// The stored names of an enumeration, in its order. Specialised beside each enumeration:
///     template <> struct EnumTexts<ViewType> { static constexpr std::array texts{"grid", "group"}; };
/// It may also say `anyCase = true` when texts are read in any letter case, and what a text that matches none means: with
/// `refusal` it is refused with that message, with `fallback` it reads as that value, with neither as the first.
template <class E> struct EnumTexts;

template <class E>
concept HasEnumTexts = std::is_enum_v<E> && requires
{
    EnumTexts<E>::texts;
};

template <HasEnumTexts E> QString enumText(E value) { return QString::fromLatin1(EnumTexts<E>::texts[size_t(value)]); }

template <HasEnumTexts E> std::optional<E> enumFromText(QStringView text)
{
    const auto caseRule = requires { EnumTexts<E>::anyCase; }
    ? Qt::CaseInsensitive : Qt::CaseSensitive;
    for (size_t i = 0; i < EnumTexts<E>::texts.size(); ++i)
        if (text.compare(QLatin1String(EnumTexts<E>::texts[i]), caseRule) == 0)
            return E(i);
    return {};
}

/// What a stored text stands for, under the enumeration's rule for texts that match none.
template <HasEnumTexts E> E enumFromStoredText(const QString &text)
{
    const std::optional<E> found = enumFromText<E>(text);
    if constexpr (requires { EnumTexts<E>::refusal; }) {
        if (!found)
            throw Failure({Failure::key(QString::fromLatin1(EnumTexts<E>::refusal)), Failure::fixed(QStringLiteral(" (%1)").arg(text))});
        return *found;
    } else if constexpr (requires { EnumTexts<E>::fallback; }) {
        return found.value_or(EnumTexts<E>::fallback);
    } else {
        return found.value_or(E{});
    }
}

template <> struct EnumTexts<Qt::LayoutDirection>
{
    static constexpr std::array texts{"ltr", "rtl"};
    static constexpr auto fallback = Qt::RightToLeft;
};

/// Whether a table has one row for each value, in their order: `member` names the value that a row is for.
template <HasEnumTexts E, class Row, size_t count> constexpr bool isTableOf(const std::array<Row, count> &rows, E Row::*member)
{
    for (size_t i = 0; i < count; ++i)
        if (rows[i].*member != E(i))
            return false;
    return count == EnumTexts<E>::texts.size();
}

/// A set of an enumeration's values.
template <HasEnumTexts E> class EnumSet
{
public:
    static constexpr size_t valueCount = EnumTexts<E>::texts.size();

    EnumSet() = default;
    EnumSet(std::initializer_list<E> values)
    {
        for (const E value : values)
            insert(value);
    }
    static EnumSet allBut(const EnumSet &others = {})
    {
        EnumSet set;
        set.m_values = ~others.m_values;
        return set;
    }

    bool contains(E value) const { return m_values[size_t(value)]; }
    bool contains(const EnumSet &others) const { return (others.m_values & ~m_values).none(); }
    bool isEmpty() const { return m_values.none(); }
    void insert(E value) { m_values.set(size_t(value)); }
    void remove(E value) { m_values.reset(size_t(value)); }
    bool operator==(const EnumSet &) const = default;

private:
    std::bitset<valueCount> m_values;
};
