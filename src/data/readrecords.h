#pragma once
#include "data/columns.h"
#include "data/mediapath.h"
#include <QHash>
#include <QSet>

// Rows as records, from the record's field table. Everything here runs on a thread of the database.

/// What a function for all kinds of fields asks: `if constexpr (KindOf<decltype(field)>::isReference)`.
template <class F> using KindOf = std::remove_cvref_t<F>;

template <class T> const QString &referencedId(const T &value) { return value.id; }
template <class T> QString referencedId(const Maybe<T> &value) { return value ? value->id : QString(); }

/// Some rows are known by their owner alone.
template <class Record>
concept HasId = requires(Record record)
{
    record.id;
};

/// Calls `use` for each field that has a column of the record's own table.
template <class Record, class Use> void forEachColumn(Use &&use)
{
    forEachField<Record>([&](const auto &field) {
        if constexpr (KindOf<decltype(field)>::inColumn)
            if (!(field.use & MapOnly))
                use(field);
    });
}

/// Calls `use` for each list that lies in another table.
template <class Record, class Use> void forEachList(Use &&use)
{
    forEachField<Record>([&](const auto &field) {
        if constexpr (!KindOf<decltype(field)>::inColumn)
            use(field);
    });
}

template <size_t... At, class... Fields> constexpr bool hasLists(const FieldPlaces<std::index_sequence<At...>, Fields...> &)
{
    return (!KindOf<Fields>::inColumn || ...);
}

inline QByteArray quoted(const char *column) { return QByteArray("\"") + column + '"'; }

/// The record's columns by name, in the order of its fields: what `readRecord` expects.
template <class Record> const QByteArray &selectColumns()
{
    static const QByteArray columns = [] {
        QByteArray names;
        forEachColumn<Record>([&](const auto &field) { names += (names.isEmpty() ? "" : ", ") + quoted(field.column); });
        return names;
    }();
    return columns;
}

template <class Record, class F> [[noreturn]] void refuseMissing(const F &field)
{
    throw Failure({Failure::key(QStringLiteral("Invalid data")),
                   Failure::fixed(QStringLiteral(": %1.%2").arg(QLatin1String(Record::table), QLatin1String(field.column)))});
}

/// The row's own columns. Of a referenced record only the id is there until `readRelations` has run.
template <class Record> Record readRecord(const Statement &row, const QString &dataFolder, int firstColumn = 0)
{
    Record record;
    int column = firstColumn;
    forEachColumn<Record>([&](const auto &field) {
        const int at = column++;
        auto &value = record.*field.member;
        using Value = std::remove_cvref_t<decltype(value)>;
        if constexpr (std::is_same_v<Value, QString>) {
            QString text = row.text(at); // null when the column is; asking for that first would cost a tenth of the reading
            if (text.isNull() && (field.use & Required))
                refuseMissing<Record>(field);
            if (text.isNull())
                return;
            if (field.use & MediaPath)
                text = resolveMediaUri(text, dataFolder);
            if (field.use & IdText)
                text = readIdText(text, field.use);
            value = std::move(text);
        } else if (row.isNull(at)) {
            if (field.use & Required)
                refuseMissing<Record>(field);
            if constexpr (std::is_same_v<Value, bool>)
                value = false;
        } else if constexpr (KindOf<decltype(field)>::isReference) {
            typename Referenced<Value>::Record found;
            found.id = row.text(at);
            value = std::move(found);
        } else {
            readColumn(row, at, value);
        }
    });
    return record;
}

inline QString loggedId(const Statement &row) { return row.text(0); }
inline QString loggedId(const QString &id) { return id; }

/// Runs `read` for one row. A row that cannot be read is logged and left out: it must not take its whole list with it.
template <class Row, class Read> bool readOrLeaveOut(const char *table, const Row &row, Read &&read)
{
    try {
        read();
        return true;
    } catch (const Failure &failure) {
        qWarning("%s: row of %s left out: %s", table, qUtf8Printable(loggedId(row)), failure.what());
        return false;
    }
}

template <class Record> void readRelations(DatabaseService &db, QList<Record> &records);

/// Records of the rows that `tail` picks ("WHERE name IS ? ORDER BY …"), with all that belongs to them.
template <class Record, class... Arguments>
QList<Record> readRecords(DatabaseService &db, const QByteArray &tail = {}, const Arguments &...arguments)
{
    QList<Record> records;
    Statement row = db.selectWithArguments("SELECT " + selectColumns<Record>() + " FROM " + Record::table + ' ' + tail, arguments...);
    while (row.next())
        readOrLeaveOut(Record::table, row, [&] { records.append(readRecord<Record>(row, db.dataFolder())); });
    readRelations(db, records);
    if constexpr (requires(Record record) { record.complete(); })
        for (qsizetype i = records.size(); --i >= 0;)
            if (!readOrLeaveOut(Record::table, records.at(i).id, [&] { records[i].complete(); }))
                records.removeAt(i);
    return records;
}

template <class Record> QList<Record> readByIds(DatabaseService &db, const QStringList &ids)
{
    return ids.isEmpty() ? QList<Record>() : readRecords<Record>(db, "WHERE id IN (SELECT value FROM json_each(?))", ids);
}

template <class Record> std::optional<Record> readById(DatabaseService &db, const QString &id)
{
    QList<Record> found = readRecords<Record>(db, "WHERE id IS ?", id);
    return found.isEmpty() ? std::nullopt : std::optional(std::move(found.first()));
}

/// Where each record of a page stands, for the rows of other tables that belong to it.
struct PagePlaces
{
    QStringList ids;
    QHash<QString, qsizetype> byId;

    template <class Record> explicit PagePlaces(const QList<Record> &records)
    {
        for (const Record &record : records) {
            byId.insert(record.id, ids.size());
            ids.append(record.id);
        }
    }
};

/// Fills references and lists of a whole page: one query for each relation, never one for each record.
template <class Record> void readRelations(DatabaseService &db, QList<Record> &records)
{
    if (records.isEmpty())
        return;
    forEachField<Record>([&](const auto &field) {
        if constexpr (KindOf<decltype(field)>::isReference)
            readReferences(db, records, field);
    });
    if constexpr (hasLists(Record::fields)) {
        const PagePlaces places(records);
        forEachList<Record>([&](const auto &field) { readList(db, records, places, field); });
    }
}

template <class Record, class Owner, class Value>
void readReferences(DatabaseService &db, QList<Record> &records, const Reference<Owner, Value> &field)
{
    using Other = typename Referenced<Value>::Record;
    if constexpr (std::is_same_v<Other, Owner>) {
        readParents(db, records, field);
    } else {
        QSet<QString> ids;
        for (const Record &record : std::as_const(records))
            ids.insert(referencedId(record.*field.member));
        ids.remove({});
        QHash<QString, Value> others;
        for (const Other &other : readByIds<Other>(db, ids.values()))
            others.insert(other.id, other);
        for (Record &record : records) {
            Value &value = record.*field.member;
            const auto other = others.constFind(referencedId(value));
            if (other != others.constEnd())
                value = *other;
            else if constexpr (!std::is_same_v<Value, Other>)
                value = {};
        }
    }
}

/// Chains of parents: the table is read once and linked in memory. A chain that leads back to itself ends there.
template <class Record> void readParents(DatabaseService &db, QList<Record> &records, const Reference<Record, Maybe<Record>> &field)
{
    if (std::none_of(records.cbegin(), records.cend(), [&](const Record &record) { return bool(record.*field.member); }))
        return;
    QHash<QString, Record> all;
    Statement row = db.selectWithArguments("SELECT " + selectColumns<Record>() + " FROM " + Record::table);
    while (row.next()) {
        readOrLeaveOut(Record::table, row, [&] {
            const Record record = readRecord<Record>(row, db.dataFolder());
            all.insert(record.id, record);
        });
    }
    for (Record &record : records) {
        QStringList chain{record.id};
        QString next = referencedId(record.*field.member);
        while (all.contains(next) && !chain.contains(next)) {
            chain.append(next);
            next = referencedId(all[next].*field.member);
        }
        Maybe<Record> parent;
        for (qsizetype i = chain.size(); --i > 0;) {
            Record ancestor = all[chain[i]];
            ancestor.*field.member = parent;
            parent = ancestor;
        }
        record.*field.member = parent;
    }
}

inline constexpr char ownedByPage[] = " IN (SELECT value FROM json_each(?))";

template <class Record, class Owner, class Element>
void readList(DatabaseService &db, QList<Record> &records, const PagePlaces &places, const Rows<Owner, QList<Element>> &field)
{
    const QByteArray from = (field.use & SharedTags)
                                ? ", tag FROM " + QByteArray(field.table) + " AS link JOIN Tags ON Tags.id = link." + field.value
                                : ", " + quoted(field.value) + " FROM " + field.table + " AS link";
    Statement row = db.selectWithArguments(
        "SELECT " + quoted(field.owner) + from + " WHERE " + quoted(field.owner) + ownedByPage + " ORDER BY link.rowid", places.ids);
    const auto listOf = [&](const QString &owner) -> QList<Element> & { return records[places.byId.value(owner)].*field.member; };

    if constexpr (HasTable<Element>) {
        QList<std::pair<QString, QString>> links;
        QSet<QString> ids;
        while (row.next()) {
            links.append({row.text(0), row.text(1)});
            ids.insert(links.last().second);
        }
        QHash<QString, Element> elements;
        for (const Element &element : readByIds<Element>(db, ids.values()))
            elements.insert(element.id, element);
        for (const auto &[owner, id] : std::as_const(links))
            if (const auto element = elements.constFind(id); element != elements.constEnd())
                listOf(owner).append(*element);
    } else {
        while (row.next()) {
            readOrLeaveOut(field.table, row, [&] {
                Element element;
                readColumn(row, 1, element);
                if constexpr (std::is_same_v<Element, QString>)
                    if (field.use & MediaPath)
                        element = resolveMediaUri(element, db.dataFolder());
                listOf(row.text(0)).append(element);
            });
        }
    }
}

template <class Record, class Owner, class E>
void readList(DatabaseService &db, QList<Record> &records, const PagePlaces &places, const Rows<Owner, EnumSet<E>> &field)
{
    Statement row = db.selectWithArguments("SELECT " + quoted(field.owner) + ", " + quoted(field.value) + " FROM " + field.table +
                                               " WHERE value != 0 AND " + quoted(field.owner) + ownedByPage,
                                           places.ids);
    while (row.next()) {
        if (const std::optional<E> name = enumFromText<E>(row.text(1)))
            (records[places.byId.value(row.text(0))].*field.member).insert(*name);
        else
            qWarning("%s: unknown name %s", field.table, qUtf8Printable(row.text(1)));
    }
}

template <class Record, class Owner, class Child>
void readList(DatabaseService &db, QList<Record> &records, const PagePlaces &places, const Children<Owner, Child> &field)
{
    QList<Child> children;
    QList<qsizetype> owners;
    Statement row = db.selectWithArguments("SELECT " + quoted(field.owner) + ", " + selectColumns<Child>() + " FROM " + Child::table +
                                               " WHERE " + quoted(field.owner) + ownedByPage + " ORDER BY rowid",
                                           places.ids);
    while (row.next())
        if (readOrLeaveOut(Child::table, row, [&] { children.append(readRecord<Child>(row, db.dataFolder(), 1)); }))
            owners.append(places.byId.value(row.text(0)));
    readRelations(db, children);
    for (qsizetype i = 0; i < children.size(); ++i)
        (records[owners[i]].*field.member).append(children[i]);
}
