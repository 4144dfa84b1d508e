#include "lists/recordwhere.h"
#include "base/json.h"

static bool isList(const QVariant &value) { return value.typeId() == QMetaType::QVariantList || value.typeId() == QMetaType::QStringList; }

/// As records give their values: dates are texts, and another record is its id.
static QVariant plain(const QVariant &value)
{
    if (value.typeId() == QMetaType::QDateTime)
        return toDateTimeText(value.toDateTime());
    if (value.typeId() == QMetaType::QVariantMap)
        return value.toMap().value(QStringLiteral("id"));
    return value;
}

/// The first and the last value of a period; none where it is open.
static std::optional<std::pair<QVariant, QVariant>> periodOf(const QVariant &wanted)
{
    const QVariantMap map = wanted.toMap();
    const auto from = map.constFind(QStringLiteral("from")), to = map.constFind(QStringLiteral("to"));
    if (from == map.constEnd() && to == map.constEnd())
        return {};
    return std::pair(from == map.constEnd() ? QVariant() : plain(*from), to == map.constEnd() ? QVariant() : plain(*to));
}

bool fits(const QVariant &value, const QVariant &wanted)
{
    if (isList(wanted)) {
        const QVariantList list = wanted.toList();
        return list.isEmpty() || std::any_of(list.begin(), list.end(), [&](const QVariant &one) { return fits(value, one); });
    }
    if (isList(value)) {
        const QVariantList list = value.toList();
        return std::any_of(list.begin(), list.end(), [&](const QVariant &one) { return fits(one, wanted); });
    }
    const QVariant own = plain(value);
    if (const auto period = periodOf(wanted)) {
        const auto &[from, to] = *period;
        return !own.isNull() && (from.isNull() || QVariant::compare(own, from) >= 0) && (to.isNull() || QVariant::compare(own, to) <= 0);
    }
    return own == plain(wanted);
}

void addCondition(Where &where, const QByteArray &column, const QVariant &wanted)
{
    const auto bound = [](const QVariantList &values) { return QString::fromUtf8(Json::fromVariant(values).toText()); };
    if (const auto period = periodOf(wanted)) {
        for (const auto &[value, comparison] : {std::pair(period->first, " >= "), {period->second, " <= "}})
            if (!value.isNull())
                where.add(column + comparison + "(SELECT value FROM json_each(?))", bound({value}));
        return;
    }
    QVariantList values;
    for (const QVariant &value : isList(wanted) ? wanted.toList() : QVariantList{wanted})
        values.append(plain(value));
    if (values.isEmpty())
        return;
    const bool withNone = std::any_of(values.begin(), values.end(), [](const QVariant &value) { return value.isNull(); });
    where.add(column + " IN (SELECT value FROM json_each(?))" + (withNone ? " OR " + column + " IS NULL" : ""), bound(values));
}
