#pragma once
#include <QDateTime>
#include <QString>
#include <memory>
#include <tuple>

// A record kind is a plain struct with a tuple `fields`. Rows, SQL, JSON, list roles and forms all come from that tuple.
// A kind with a `table` has rows of its own; one without is a value that stands inside another record as JSON text.

/// How a field is read and written, beyond its type.
enum FieldUse : unsigned {
    Optional = 0,
    Required = 1,     ///< reading a map or row without it fails
    Defaulted = 2,    ///< a flag that keeps the struct's initial value when a map lacks it, instead of false
    MapOnly = 4,      ///< has no column
    WriteOnce = 8,    ///< written with a new row, never changed by an update
    MediaPath = 16,   ///< a file's place, stored relative to the data folder
};

/// A value in a column of its own.
template <class Record, class Value>
struct Field
{
    const char *key;
    Value Record::*member;
    unsigned use;
    const char *column;
};

template <class Record, class Value>
constexpr Field<Record, Value> field(const char *key, Value Record::*member, unsigned use = Optional, const char *column = nullptr)
{
    return {key, member, use, column ? column : key};
}

/// Another record: the row holds its id, the map the whole record. Value is that record, or `Maybe` of it.
template <class Record, class Value>
struct Reference
{
    const char *key;
    Value Record::*member;
    unsigned use;
    const char *column;
};

template <class Record, class Value>
constexpr Reference<Record, Value> reference(const char *key, Value Record::*member, unsigned use = Optional, const char *column = nullptr)
{
    return {key, member, use, column ? column : key};
}

/// A list that lies in another table, found by the column `owner` there. Texts and linked records stand in the column
/// `value`; child records are the rows of that table themselves (no `value`).
template <class Record, class List>
struct Rows
{
    const char *key;
    List Record::*member;
    const char *table;
    const char *owner;
    const char *value;
};

template <class Record, class List>
constexpr Rows<Record, List> rows(const char *key, List Record::*member, const char *table, const char *owner, const char *value = nullptr)
{
    return {key, member, table, owner, value};
}

/// A record that may be missing, or that nests its own kind (a group in a group). Compared by value, cheap to copy.
template <class T>
class Maybe
{
public:
    Maybe() = default;
    Maybe(T value) : m_value(std::make_shared<const T>(std::move(value))) {}

    explicit operator bool() const { return bool(m_value); }
    const T &operator*() const { return *m_value; }
    const T *operator->() const { return m_value.get(); }
    bool operator==(const Maybe &other) const
    {
        return m_value == other.m_value || (m_value && other.m_value && *m_value == *other.m_value);
    }

private:
    std::shared_ptr<const T> m_value;
};

/// What every record with rows of its own starts with.
struct BaseRecord
{
    QString id;          ///< empty until the record is stored
    QDateTime deletedAt; ///< valid once it is soft-deleted
    bool operator==(const BaseRecord &) const = default;
};

inline constexpr std::tuple baseFields{field("id", &BaseRecord::id), field("deletedAt", &BaseRecord::deletedAt)};

/// The fields of a stored record: the base fields, then its own.
template <class... Fields>
constexpr auto storedFields(Fields... own)
{
    return std::tuple_cat(baseFields, std::tuple{own...});
}

template <class T> concept HasFields = requires { T::fields; };
template <class T> concept HasTable = HasFields<T> && requires { T::table; };

/// Calls `use(field)` for each field in its order.
template <class Record, class Use>
constexpr void forEachField(Use &&use)
{
    std::apply([&](const auto &...field) { (use(field), ...); }, Record::fields);
}
