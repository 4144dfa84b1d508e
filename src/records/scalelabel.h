#pragma once
#include "base/numbers.h"
#include "records/scales.h"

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

/// Nothing when the code is none of this scale's labels.
inline std::optional<ScaleLabel> readScaleLabel(const LabelScale &scale, const QString &code)
{
    if (!scale.isActive || code.size() != scale.barcodeLength || !code.startsWith(scale.prefix))
        return {};
    ScaleLabel label{scaleField(scale, code, u'c'), parseDecimal(scaleField(scale, code, u'q')), parseDecimal(scaleField(scale, code, u'p'))};
    while (scale.removeZerosFromCode && label.itemCode.startsWith(u'0'))
        label.itemCode.remove(0, 1);
    return label.itemCode.isEmpty() || (!label.quantity && !label.totalPrice) ? std::nullopt : std::optional(label);
}
