#pragma once
#include <QString>
#include <array>
#include <optional>

/// The stored names of an enumeration, in its order. Specialised beside each enumeration:
///     template <> struct EnumTexts<ViewType> { static constexpr std::array texts{"grid", "group"}; };
/// With `refusal` a text that matches none is refused with that message; without, the first value is taken.
template <class E> struct EnumTexts;

template <class E> concept HasEnumTexts = std::is_enum_v<E> && requires { EnumTexts<E>::texts; };

template <HasEnumTexts E>
QString enumText(E value)
{
    return QString::fromLatin1(EnumTexts<E>::texts[size_t(value)]);
}

template <HasEnumTexts E>
std::optional<E> enumFromText(QStringView text)
{
    for (size_t i = 0; i < EnumTexts<E>::texts.size(); ++i)
        if (text == QLatin1String(EnumTexts<E>::texts[i]))
            return E(i);
    return {};
}
