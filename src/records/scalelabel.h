#pragma once
#include "base/numbers.h"
#include "records/scales.h"
#include <algorithm>

// How the barcodes on labels of weighed goods are divided: the pattern that is stored, its parts as a form shows them, and what a
// scanned code says by it.

enum class LabelPart { Prefix, Code, Quantity, Price };
template <> struct EnumTexts<LabelPart>
{
    static constexpr std::array texts{"prefix", "code", "quantity", "price"};
    static constexpr auto fallback = LabelPart::Prefix;
};

/// The parts of a pattern, in their order. A check digit ends it.
struct LabelLayout
{
    int codeDigits = 0, quantityDigits = 0, quantityDecimals = 0, priceDigits = 0, priceDecimals = 0;
    QList<LabelPart> order{LabelPart::Prefix, LabelPart::Code, LabelPart::Quantity, LabelPart::Price};
    bool operator==(const LabelLayout &) const = default;

    static constexpr auto fields =
        fieldList(field("codeDigits", &LabelLayout::codeDigits), field("quantityDigits", &LabelLayout::quantityDigits),
                  field("quantityDecimals", &LabelLayout::quantityDecimals), field("priceDigits", &LabelLayout::priceDigits),
                  field("priceDecimals", &LabelLayout::priceDecimals), field("order", &LabelLayout::order));
};

inline QString labelPattern(const LabelLayout &layout, const QString &prefix)
{
    const auto letters = [](QChar letter, int count) { return QString(std::clamp(count, 0, 99), letter); };
    const auto figure = [&](QChar letter, int digits, int decimals) {
        return digits < 1 ? QString() : letters(letter, digits - decimals) + (decimals > 0 ? u'.' + letters(letter, decimals) : QString());
    };
    QStringList parts;
    for (const LabelPart part : layout.order) {
        const QString text = part == LabelPart::Prefix     ? prefix
                             : part == LabelPart::Code     ? letters(u'c', layout.codeDigits)
                             : part == LabelPart::Quantity ? figure(u'q', layout.quantityDigits, layout.quantityDecimals)
                                                           : figure(u'p', layout.priceDigits, layout.priceDecimals);
        if (part == LabelPart::Prefix || !text.isEmpty())
            parts.append(text);
    }
    return (parts << QStringLiteral("x")).join(u'-');
}

inline LabelLayout readLabelPattern(QString pattern)
{
    if (pattern.endsWith(u'x', Qt::CaseInsensitive))
        pattern.chop(1);
    const auto digits = [&](QChar letter) { return int(pattern.count(letter)); };
    const auto decimals = [&](QChar letter) {
        const qsizetype point = pattern.indexOf(QString(u'.') + letter);
        return point < 0 ? 0 : int(QStringView(pattern).sliced(point).count(letter));
    };
    const auto place = [&](LabelPart part) {
        static constexpr QStringView letters = u"cqp";
        const auto isOf = [&](QChar sign) {
            return part == LabelPart::Prefix ? !letters.contains(sign) && sign != u'-' && sign != u'.' : sign == letters[int(part) - 1];
        };
        return std::find_if(pattern.cbegin(), pattern.cend(), isOf);
    };
    LabelLayout layout{digits(u'c'), digits(u'q'), decimals(u'q'), digits(u'p'), decimals(u'p')};
    std::stable_sort(layout.order.begin(), layout.order.end(), [&](LabelPart one, LabelPart other) { return place(one) < place(other); });
    return layout;
}

/// How many digits a code has by a pattern.
inline int labelLength(const QString &pattern)
{
    return int(std::count_if(pattern.cbegin(), pattern.cend(), [](QChar sign) { return sign != u'-' && sign != u'.'; }));
}

/// What a scale has printed into the code of a label.
struct ScaleLabel
{
    QString itemCode;
    std::optional<double> quantity, totalPrice;
};

/// The signs of a code that stand where the scale's pattern has the letter. A "-" in the pattern stands for no sign, a "." for the
/// decimal point of the field beside it.
inline QString scaleField(const LabelScale &scale, const QString &code, QChar letter)
{
    const QString &pattern = scale.pattern;
    QString field;
    for (qsizetype i = 0, at = 0; i < pattern.size() && at < code.size(); ++i) {
        if (pattern[i] == u'.') {
            if ((i > 0 && pattern[i - 1] == letter) || (i + 1 < pattern.size() && pattern[i + 1] == letter))
                field += u'.';
        } else if (pattern[i] != u'-') {
            if (pattern[i] == letter)
                field += code[at];
            ++at;
        }
    }
    return field;
}

/// Where the prefix stands in a code: at the first sign that belongs to no field. The last one is the check digit.
inline qsizetype prefixPlace(const QString &pattern)
{
    for (qsizetype i = 0, place = 0; i + 1 < pattern.size(); ++i) {
        if (pattern[i] == u'-' || pattern[i] == u'.')
            continue;
        if (!QStringView(u"cqp").contains(pattern[i]))
            return place;
        ++place;
    }
    return 0;
}

/// Nothing when the code is none of this scale's labels.
inline std::optional<ScaleLabel> readScaleLabel(const LabelScale &scale, const QString &code)
{
    if (!scale.isActive || code.size() != scale.barcodeLength ||
        !QStringView(code).sliced(std::min(prefixPlace(scale.pattern), code.size())).startsWith(scale.prefix))
        return {};
    ScaleLabel label{scaleField(scale, code, u'c'), parseDecimal(scaleField(scale, code, u'q')),
                     parseDecimal(scaleField(scale, code, u'p'))};
    if (label.quantity == 0.0 && label.totalPrice.value_or(0) > 0)
        label.quantity.reset(); // a piece that nobody weighs still has its price
    while (scale.removeZerosFromCode && label.itemCode.startsWith(u'0'))
        label.itemCode.remove(0, 1);
    return label.itemCode.isEmpty() || (!label.quantity && !label.totalPrice) ? std::nullopt : std::optional(label);
}
