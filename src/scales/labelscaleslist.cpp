/*
 * Takes a label scale's pattern apart when a form reads the record, and puts the parts together
 * again when the form stores it.
 */
#include "scales/labelscaleslist.h"

QVariantMap LabelScalesList::record(const QString &id) const
{
    QVariantMap values = ListHolder::record(id);
    if (!values.isEmpty()) {
        const QString pattern = values.value(QStringLiteral("pattern")).toString();
        // A scale without a pattern gets the layout of LabelScale's default one. An id without a
        // record stays an empty map.
        values.insert(QStringLiteral("layout"), toJson(readLabelPattern(pattern.isEmpty() ? LabelScale().pattern : pattern)).toVariant());
    }
    return values;
}

QFuture<LabelScale> LabelScalesList::store(const LabelScale &scale, const std::optional<LabelScale> &loaded, const QVariantMap &values)
{
    LabelScale laidOut = scale;
    // Values without a layout leave the pattern as it is in `scale`.
    if (values.contains(QStringLiteral("layout")))
        laidOut.pattern = LabelPatterns::patternOf(values);
    return ListHolder::store(laidOut, loaded, values);
}

QString LabelPatterns::patternOf(const QVariantMap &values)
{
    const auto layout = fromJson<LabelLayout>(Json::fromVariant(values.value(QStringLiteral("layout"))));
    return labelPattern(layout, values.value(QStringLiteral("prefix")).toString());
}
