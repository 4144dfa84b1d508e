/*
 * Converts records to ordered JSON maps and back by walking the field list that each record type
 * declares. toJson sends each member through fieldToJson to the valueToJson overload for its type,
 * and fromJson goes the other way through fieldFromJson and valueFromJson. Nested records, lists
 * and maps come back to the same functions, so the conversion is recursive. A value of the wrong
 * kind ends in refuseJson, which throws a Failure; readOrKeep catches it where one bad entry must
 * not spoil the rest. A new field type needs an overload in both directions.
 */
#pragma once
#include "base/datetimetext.h"
#include "base/failure.h"
#include "base/json.h"
#include "base/objectid.h"
#include "records/enumtexts.h"
#include "records/field.h"
#include <QMap>
#include <QStringList>
#include <QTime>
#include <QtDebug>
#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>

/// Records as ordered JSON maps and back. Forms, exports and stored preferences all use these two.
template <HasFields Record> Json toJson(const Record &record);
/// `isNamed`: it stands in another record, which stores only its id. Nothing else is known of one that is gone.
template <HasFields Record> Record fromJson(const Json &map, bool isNamed = false);

/// The loose reading of a stored flag: 0, nothing and what is empty are false.
inline bool toBoolLoose(const Json &value)
{
    // The kinds are tried in turn, and text counts by its length alone: "0" and "false" are both
    // true.
    if (const auto flag = value.as<bool>())
        return *flag;
    if (value.isNumber())
        return value.toDouble() != 0;
    if (const auto text = value.as<QString>())
        return !text->isEmpty();
    if (const auto array = value.as<Json::Array>())
        return !array->empty();
    if (const auto object = value.as<Json::Object>())
        return !object->empty();
    return false;
}

[[noreturn]] inline void refuseJson(const char *key, const Json &value)
{
    // The first part is a key to be translated and the second is fixed text. Passing both
    // arguments to one arg() call fills them in a single pass, so a % in the first cannot be taken
    // for a placeholder.
    throw Failure({Failure::key(QStringLiteral("Invalid data")),
                   Failure::fixed(QStringLiteral(": %1 (%2)").arg(QLatin1String(key), QLatin1String(value.typeName())))});
}

/// An id that names another row. A damaged one reads as none where it may be missing.
inline QString readIdText(const QString &text, unsigned use)
{
    // A required id goes to parseObjectIdHex, while an optional one is only tested and dropped to
    // null if it is not an id.
    return (use & Required) ? parseObjectIdHex(text) : isObjectIdText(text) ? text : QString();
}

// One overload pair for each type that a field can have.

inline Json valueToJson(bool value) { return value; }
inline Json valueToJson(int value) { return value; }
inline Json valueToJson(qint64 value) { return value; }
inline Json valueToJson(double value) { return value; }
// Null and empty stay distinct: a null string becomes JSON null, an empty one stays text.
inline Json valueToJson(const QString &value) { return value.isNull() ? Json() : Json(value); }
inline Json valueToJson(const QDateTime &value) { return value.isValid() ? Json(toDateTimeText(value)) : Json(); }
// Seconds are not kept: 08:05:30 is written as "08:05".
inline Json valueToJson(const QTime &value) { return value.isValid() ? Json(value.toString(QStringLiteral("HH:mm"))) : Json(); }
inline Json valueToJson(const Json &value) { return value; }
template <HasEnumTexts E> Json valueToJson(E value) { return enumText(value); }
template <class E> Json valueToJson(const EnumSet<E> &set)
{
    Json::Array names;
    // Names come out in enum order, not in the order of insertion: canAddItems (6) put in before
    // canShowDashboard (1) is still written after it.
    for (size_t i = 0; i < set.valueCount; ++i)
        if (set.contains(E(i)))
            names.push_back(enumText(E(i)));
    return names;
}
template <HasFields T> Json valueToJson(const T &value) { return toJson(value); }
template <class T> Json valueToJson(const std::optional<T> &value) { return value ? valueToJson(*value) : Json(); }
template <class T> Json valueToJson(const Maybe<T> &value) { return value ? toJson(*value) : Json(); }
template <class T> Json valueToJson(const QList<T> &values)
{
    Json::Array array;
    for (const T &value : values)
        array.push_back(valueToJson(value));
    return array;
}

template <class T> Json valueToJson(const QMap<QString, T> &values)
{
    Json::Object object;
    // QMap iterates by ascending key, so equal maps give the same member order.
    for (auto it = values.begin(); it != values.end(); ++it)
        object.emplace_back(it.key(), valueToJson(it.value()));
    return object;
}

inline void valueFromJson(const char *, const Json &json, bool &value) { value = toBoolLoose(json); }
inline void valueFromJson(const char *key, const Json &json, double &value)
{
    if (!json.isNumber())
        refuseJson(key, json);
    value = json.toDouble();
}
// Restricted to exactly int and qint64, so that other arithmetic types do not slip in by
// conversion. 3.0 is accepted, 2.5 is refused.
template <class Whole>
requires std::is_same_v<Whole, int> || std::is_same_v<Whole, qint64>
void valueFromJson(const char *key, const Json &json, Whole &value)
{
    // A form's numbers arrive as reals, and may be larger than any whole one.
    if (!json.isNumber() || json.toDouble() != std::floor(json.toDouble()))
        refuseJson(key, json);
    const double number = json.toDouble();
    using Limits = std::numeric_limits<Whole>;
    // Out-of-range numbers are held at the limits, since casting them would be undefined:
    // 3000000000 read into an int gives 2147483647. Within range the stored integer is preferred
    // to the double, which cannot hold every whole number above 2^53; 9007199254740993 would lose
    // its last digit.
    value = number >= double(Limits::max())   ? Limits::max()
            : number <= double(Limits::min()) ? Limits::min()
            : json.as<qint64>()               ? Whole(*json.as<qint64>())
                                              : Whole(number);
}
inline void valueFromJson(const char *key, const Json &json, QString &value)
{
    const auto text = json.as<QString>();
    if (!text)
        refuseJson(key, json);
    value = *text;
}
inline void valueFromJson(const char *key, const Json &json, QDateTime &value)
{
    const auto text = json.as<QString>();
    if (!text)
        refuseJson(key, json);
    value = parseDateTimeText(*text);
}
inline void valueFromJson(const char *key, const Json &json, QTime &value)
{
    const auto text = json.as<QString>();
    if (!text)
        refuseJson(key, json);
    // "H:m" also takes single digits, such as "8:5". Text that is no time is not refused but gives
    // an invalid QTime, which is written back as null.
    value = QTime::fromString(*text, QStringLiteral("H:m"));
}
inline void valueFromJson(const char *, const Json &json, Json &value) { value = json; }
// Text goes through the enum's own table. A number is clamped to the valid positions and
// truncated: for PageSize, with two texts, 7 becomes 1 (Roll80) and -1 becomes 0 (A4Portrait).
template <HasEnumTexts E> void valueFromJson(const char *key, const Json &json, E &value)
{
    if (const auto text = json.as<QString>())
        value = enumFromStoredText<E>(*text);
    else if (json.isNumber()) // its place in the order
        value = E(std::clamp(json.toDouble(), 0.0, double(EnumTexts<E>::texts.size() - 1)));
    else
        refuseJson(key, json);
}
template <HasFields T> void valueFromJson(const char *key, const Json &json, T &value)
{
    // A record that stands inside another may come as the JSON text of its map.
    if (const auto text = json.as<QString>())
        value = fromJson<T>(Json::parse(text->toUtf8()));
    else if (json.as<Json::Object>())
        value = fromJson<T>(json);
    else
        refuseJson(key, json);
}
template <class T> void valueFromJson(const char *key, const Json &json, std::optional<T> &value)
{
    // Null is not handled here, because fromJson skips null fields and leaves the optional empty.
    valueFromJson(key, json, value.emplace());
}
template <class T> void valueFromJson(const char *key, const Json &json, Maybe<T> &value)
{
    T found;
    valueFromJson(key, json, found);
    value = Maybe<T>(std::move(found));
}
template <class T> void valueFromJson(const char *key, const Json &json, QList<T> &values)
{
    const auto array = json.as<Json::Array>();
    if (!array)
        refuseJson(key, json);
    // The list is replaced, not extended. One element that cannot be read throws and so refuses
    // the whole list.
    values.clear();
    for (const Json &element : *array)
        valueFromJson(key, element, values.emplaceBack());
}
template <class E> void valueFromJson(const char *key, const Json &json, EnumSet<E> &set)
{
    QStringList names;
    valueFromJson(key, json, names);
    // Rights or other values that the set held before are dropped, so the result is just what the
    // JSON names.
    set = {};
    for (const QString &name : std::as_const(names))
        set.insert(enumFromStoredText<E>(name));
}

/// Reads a value, or logs why it cannot be read and leaves it as it is.
template <class T> bool readOrKeep(const char *key, const Json &json, T &value)
{
    // Works on a copy, because a reader may throw halfway through, for instance after clearing a
    // list. The caller's value changes only once everything has been read.
    T found = value;
    try {
        valueFromJson(key, json, found);
    } catch (const Failure &failure) {
        qWarning("%s not read: %s", key, failure.what());
        return false;
    }
    value = std::move(found);
    return true;
}
/// An entry that cannot be read is left out; the others count.
template <class T> void valueFromJson(const char *key, const Json &json, QMap<QString, T> &values)
{
    const auto object = json.as<Json::Object>();
    if (!object)
        refuseJson(key, json);
    values.clear();
    // If a name occurs twice, the later readable entry wins, since insert replaces.
    for (const auto &[name, element] : *object)
        if (T value; readOrKeep(key, element, value))
            values.insert(name, value);
}

template <class F, class Value> Json fieldToJson(const F &, const Value &value) { return valueToJson(value); }

/// What may be missing and says nothing is null, not a record without its required fields.
template <class Record, class Value> Json fieldToJson(const Reference<Record, Value> &field, const Value &value)
{
    // Matters for references such as Address::country. A default record written out in full would
    // have nulls in its required fields, and reading it back would be refused.
    return !(field.use & Required) && value == Value() ? Json() : valueToJson(value);
}

template <HasFields Record> Json toJson(const Record &record)
{
    Json::Object map;
    // Keys appear in the order in which the record type lists its fields.
    forEachField<Record>(
        [&](const auto &field) { map.emplace_back(QString::fromLatin1(field.key), fieldToJson(field, record.*field.member)); });
    return map;
}

// Ordinary fields ignore the flag. It is there so that fromJson can call this and the Reference
// overload alike.
template <class F, class Value> void fieldFromJson(const F &field, const Json &json, Value &value, bool)
{
    valueFromJson(field.key, json, value);
}
template <class Record, class Value>
void fieldFromJson(const Reference<Record, Value> &field, const Json &json, Value &value, bool isInNamed)
{
    // With an id, or inside a record that is itself only named, the object is read leniently and
    // its required fields may be absent. So {"id": ...} is enough for a country's language, while
    // {"name": "x"} is read strictly and refused for want of languageCode. What the record owns is
    // read strictly in either case.
    if (!(field.use & Owned) && json.as<Json::Object>() && (isInNamed || json[QStringLiteral("id")].as<QString>()))
        value = fromJson<typename Referenced<Value>::Record>(json, true);
    else
        valueFromJson(field.key, json, value);
}

/// A kind that says `keepsDefaults = true` takes its initial value for all that is missing or cannot be read.
template <class T>
concept KeepsDefaults = requires
{
    requires T::keepsDefaults;
};

template <HasFields Record> Record fromJson(const Json &map, bool isNamed)
{
    // Starts from the member initializers, which remain for optional fields that are absent, apart
    // from flags.
    Record record;
    forEachField<Record>([&](const auto &field) {
        auto &value = record.*field.member;
        const Json &json = map[QString::fromLatin1(field.key)];
        using Value = std::remove_reference_t<decltype(value)>;
        // Such a kind never refuses a field: null is skipped and an unreadable value is logged.
        // The return ends the work on this field only, passing over the checks for required
        // fields, flags and ids below.
        if constexpr (KeepsDefaults<Record>) {
            if (!json.isNull())
                readOrKeep(field.key, json, value);
            return;
        }
        // An absent key and an explicit null are treated alike. An absent flag becomes false even
        // if its member starts true, unless the field is Defaulted: Printer::available stays true,
        // Alert::isActive turns false.
        if (!json.isNull())
            fieldFromJson(field, json, value, isNamed);
        else if ((field.use & Required) && !isNamed)
            refuseJson(field.key, json);
        else if constexpr (std::is_same_v<Value, bool>)
            value = value && (field.use & Defaulted);
        // Runs after the value has been read, so an id is checked wherever the text came from; a
        // null one is left alone.
        if constexpr (std::is_same_v<Value, QString>)
            if ((field.use & IdText) && !value.isNull())
                value = readIdText(value, field.use);
    });
    // Must come last, since complete() may derive one field from another, as Printer takes its
    // name from its url.
    if constexpr (requires { record.complete(); })
        record.complete();
    return record;
}
