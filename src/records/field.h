#pragma once
#include <QDateTime>
#include <QList>
#include <QString>
#include <array>
#include <memory>
#include <utility>

// A record kind is a plain struct with its `fields`. Rows, SQL, JSON, list roles and forms all come from those.
// A kind with a `table` has rows of its own; one without is a value that stands inside another record as JSON text.

/// How a field is read and written, beyond its type.
enum FieldUse : unsigned {
    Optional = 0,
    Required = 1,     ///< reading a map or row without it fails
    Defaulted = 2,    ///< a flag that keeps the struct's initial value when a map lacks it, instead of false
    MapOnly = 4,      ///< has no column
    WriteOnce = 8,    ///< written with a new row, never changed by an update
    MediaPath = 16,   ///< a file's place, stored relative to the data folder
    IdText = 32,      ///< names a row of another table; a damaged id reads as none
    Owned = 64,       ///< a referenced record that belongs to this one alone: saved and deleted with it
    RowIds = 128,     ///< each row of the list's table has an id of its own
    SharedTags = 256, ///< texts that stand once in `Tags`; the list's table links to them
};

/// A value in a column of its own.
template <class Record, class Value> struct Field
{
    static constexpr bool inColumn = true, isReference = false;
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

/// Another record: the row holds its id, the map the whole record. Value is that record, or `Maybe` of it. When the other
/// row is gone, the one stays with its id alone and the other becomes none.
template <class Record, class Value> struct Reference
{
    static constexpr bool inColumn = true, isReference = true;
    const char *key;
    Value Record::*member;
    unsigned use;
    const char *column;
    const char *owner; ///< the column of an owned record's table that names its owner, where it has one
};

template <class Record, class Value>
constexpr Reference<Record, Value> reference(const char *key, Value Record::*member, unsigned use = Optional, const char *column = nullptr,
                                             const char *owner = nullptr)
{
    return {key, member, use, column ? column : key, owner};
}

/// A list whose elements stand in the column `value` of another table, in rows found by the column `owner` there. They are
/// texts, names of an enumeration or links to records. An `EnumSet` has a row for each name of its enumeration.
template <class Record, class List> struct Rows
{
    static constexpr bool inColumn = false, isReference = false;
    const char *key;
    List Record::*member;
    const char *table;
    const char *owner;
    const char *value;
    unsigned use;
    const char *takenText; ///< said of a text that only one record may have when another has it
};

template <class Record, class List>
constexpr Rows<Record, List> rows(const char *key, List Record::*member, const char *table, const char *owner, const char *value,
                                  unsigned use = Optional, const char *takenText = nullptr)
{
    return {key, member, table, owner, value, use, takenText};
}

/// A list of records that belong to this one: rows of their own table, found by the column `owner` there. They keep their
/// order, and their rows for as long as they are in the list.
template <class Record, class Child> struct Children
{
    static constexpr bool inColumn = false, isReference = false;
    static constexpr const char *table = Child::table;
    const char *key;
    QList<Child> Record::*member;
    const char *owner;
    unsigned use;
};

template <class Record, class Child>
constexpr Children<Record, Child> children(const char *key, QList<Child> Record::*member, const char *owner, unsigned use = Optional)
{
    return {key, member, owner, use};
}

/// A record that may be missing, or that nests its own kind (a group in a group). Compared by value, cheap to copy.
template <class T> class Maybe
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

/// The record that a reference holds.
template <class T> struct Referenced
{
    using Record = T;
};
template <class T> struct Referenced<Maybe<T>>
{
    using Record = T;
};

/// The fields of a record kind, one base for each. A std::tuple says the same, but costs every file that knows a large record a
/// second to compile.
template <size_t At, class Field> struct FieldPlace
{
    Field field;
};
template <class Places, class... Fields> struct FieldPlaces;
template <size_t... At, class... Fields> struct FieldPlaces<std::index_sequence<At...>, Fields...> : FieldPlace<At, Fields>...
{};

template <class... Fields> constexpr auto fieldList(Fields... fields)
{
    return FieldPlaces<std::index_sequence_for<Fields...>, Fields...>{{fields}...};
}

/// A kind's fields and some more behind them.
template <size_t... At, class... Fields, class... More>
constexpr auto extended(const FieldPlaces<std::index_sequence<At...>, Fields...> &fields, More... more)
{
    return fieldList(static_cast<const FieldPlace<At, Fields> &>(fields).field..., more...);
}

/// What every record with rows of its own starts with.
struct BaseRecord
{
    QString id;          ///< empty until the record is stored
    QDateTime deletedAt; ///< valid once it is soft-deleted
    bool operator==(const BaseRecord &) const = default;
};

/// The fields of a stored record: the base fields, then its own.
template <class... Fields> constexpr auto storedFields(Fields... own)
{
    return fieldList(field("id", &BaseRecord::id), field("deletedAt", &BaseRecord::deletedAt), own...);
}

/// The same for the tables that have no column for soft deletion.
template <class... Fields> constexpr auto undeletableFields(Fields... own)
{
    return fieldList(field("id", &BaseRecord::id), field("deletedAt", &BaseRecord::deletedAt, MapOnly), own...);
}

template <class T>
concept HasFields = requires
{
    T::fields;
};
template <class T>
concept HasTable = HasFields<T> && requires
{
    T::table;
};

/// Calls `use(field)` for each field in its order.
template <class Record, class Use> constexpr void forEachField(Use &&use)
{
    [&]<size_t... At, class... Fields>(const FieldPlaces<std::index_sequence<At...>, Fields...> &fields)
    {
        (use(static_cast<const FieldPlace<At, Fields> &>(fields).field), ...);
    }
    (Record::fields);
}

/// Whether two records say the same, whichever rows they are. Kinds that are compared so use it as their `==`.
template <class Record> bool equalButForRow(const Record &one, const Record &other)
{
    return [&]<size_t... At, class... Fields>(const FieldPlaces<std::index_sequence<At...>, Fields...> &fields)
    {
        return ((At < 2 || one.*static_cast<const FieldPlace<At, Fields> &>(fields).field.member ==
                               other.*static_cast<const FieldPlace<At, Fields> &>(fields).field.member) &&
                ...);
    }
    (Record::fields);
}

// What a kind may say beside its table and fields; `data/writerecords.h` and `data/deleterecords.h` act on it:
//     notFoundText, editText    why a change fails when the row is gone
//     takenText                 why it isn't written when another row has a value that only one may have
//     titleTakenText            why it isn't written when another has its title
//     onConflict                "OR ABORT ", "OR REPLACE ": overrules what the table declares for rows that clash
//     replacesOthers = true     saving a record may take the place of another one
//     softDeleted = true        deleting only sets `deletedAt`, because other rows go on naming this one
//     usedBy, inUseText, inUseReason   places that name a record and so forbid its deletion; what is said then around its name.
//                               Without a reason the text is for several: one in use keeps all that were to go with it
//     linkedFrom                places whose rows go together with the record
//     void complete()           brings the record as a whole into its valid form, or refuses it with an exception; runs
//                               after every reading and before every writing

/// A place in another table that names a record by its id.
struct Place
{
    const char *table;
    const char *column;
    const char *condition = "TRUE"; ///< which of its rows count
};
