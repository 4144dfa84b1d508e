#pragma once
#include "data/databaseservice.h"
#include "data/mediapath.h"
#include "records/recordjson.h"
#include <QSet>
#include <QtDebug>

// Rows as records and back, from the record's field table. Everything here runs on the database worker.

// One overload for each type that a column can hold.
inline void readColumn(const Statement &row, int column, QString &value) { value = row.text(column); }
inline void readColumn(const Statement &row, int column, bool &value) { value = row.integer(column) != 0; }
inline void readColumn(const Statement &row, int column, int &value) { value = int(row.integer(column)); }
inline void readColumn(const Statement &row, int column, qint64 &value) { value = row.integer(column); }
inline void readColumn(const Statement &row, int column, double &value) { value = row.real(column); }
inline void readColumn(const Statement &row, int column, QDateTime &value) { value = parseDateTimeText(row.text(column)); }
template <HasEnumTexts E> void readColumn(const Statement &row, int column, E &value) { valueFromJson("", row.text(column), value); }
template <HasFields T> void readColumn(const Statement &row, int column, T &value) { value = fromJson<T>(Json::parse(row.text(column).toUtf8())); }
template <class T> void readColumn(const Statement &row, int column, std::optional<T> &value) { readColumn(row, column, value.emplace()); }
template <class T> void readColumn(const Statement &row, int column, Maybe<T> &value)
{
    T found;
    readColumn(row, column, found);
    value = Maybe<T>(std::move(found));
}

template <class T> const T &columnValue(const T &value) { return value; }
template <HasFields T> QString columnValue(const T &value) { return QString::fromUtf8(toJson(value).toText()); }
template <class T> QString columnValue(const Maybe<T> &value) { return value ? columnValue(*value) : QString(); }

template <class F> struct FieldKind;
template <class R, class V> struct FieldKind<Field<R, V>> { static constexpr bool inColumn = true, isReference = false, isRows = false; };
template <class R, class V> struct FieldKind<Reference<R, V>> { static constexpr bool inColumn = true, isReference = true, isRows = false; };
template <class R, class V> struct FieldKind<Rows<R, V>> { static constexpr bool inColumn = false, isReference = false, isRows = true; };
template <class F> using KindOf = FieldKind<std::remove_cvref_t<F>>;

/// Calls `use` for each field that has a column of the record's own table.
template <class Record, class Use>
void forEachColumn(Use &&use)
{
    forEachField<Record>([&](const auto &field) {
        if constexpr (KindOf<decltype(field)>::inColumn)
            if (!(field.use & MapOnly))
                use(field);
    });
}

/// The record's columns by name, in the order of its fields: what `readRecord` expects.
template <class Record>
const QByteArray &selectColumns()
{
    static const QByteArray columns = [] {
        QByteArray names;
        forEachColumn<Record>([&](const auto &field) { names += QByteArray(names.isEmpty() ? "" : ", ") + '"' + field.column + '"'; });
        return names;
    }();
    return columns;
}

template <class T> struct Referenced { using Record = T; };
template <class T> struct Referenced<Maybe<T>> { using Record = T; };

/// The row's own columns. Of a referenced record only the id is there until `readRelations` has run.
template <class Record>
Record readRecord(const Statement &row, const QString &dataFolder)
{
    Record record;
    int column = 0;
    forEachColumn<Record>([&](const auto &field) {
        const int at = column++;
        auto &value = record.*field.member;
        if (row.isNull(at)) {
            if (field.use & Required)
                throw Failure({Failure::key(QStringLiteral("Invalid data")), Failure::fixed(QStringLiteral(": %1.%2").arg(QLatin1String(Record::table), QLatin1String(field.column)))});
            if constexpr (std::is_same_v<std::remove_reference_t<decltype(value)>, bool>)
                value = false;
            return;
        }
        if constexpr (KindOf<decltype(field)>::isReference) {
            typename Referenced<std::remove_cvref_t<decltype(value)>>::Record found;
            found.id = row.text(at);
            value = found;
        } else {
            readColumn(row, at, value);
            if constexpr (std::is_same_v<std::remove_reference_t<decltype(value)>, QString>)
                if (field.use & MediaPath)
                    value = resolveMediaUri(value, dataFolder);
        }
    });
    return record;
}

template <class Record> void readRelations(DatabaseService &db, QList<Record> &records);

/// Records of the rows that `tail` picks ("WHERE name IS ? ORDER BY …"), with all that belongs to them. A row that cannot
/// be read is logged and left out: it must not take its whole list with it.
template <class Record, class... Arguments>
QList<Record> readRecords(DatabaseService &db, const QByteArray &tail = {}, const Arguments &...arguments)
{
    QList<Record> records;
    Statement row = db.selectWithArguments("SELECT " + selectColumns<Record>() + " FROM " + Record::table + ' ' + tail, arguments...);
    while (row.next()) {
        try {
            records.append(readRecord<Record>(row, db.dataFolder()));
        } catch (const Failure &failure) {
            qWarning("%s row %s left out: %s", Record::table, qPrintable(row.text(0)), failure.what());
        }
    }
    readRelations(db, records);
    return records;
}

template <class Record>
QList<Record> readByIds(DatabaseService &db, const QStringList &ids)
{
    return ids.isEmpty() ? QList<Record>() : readRecords<Record>(db, "WHERE id IN (SELECT value FROM json_each(?))", ids);
}

template <class Record>
std::optional<Record> readById(DatabaseService &db, const QString &id)
{
    QList<Record> found = readRecords<Record>(db, "WHERE id IS ?", id);
    return found.isEmpty() ? std::nullopt : std::optional(std::move(found.first()));
}

/// Fills references and lists of a whole page: one query for each relation, never one for each record.
template <class Record>
void readRelations(DatabaseService &db, QList<Record> &records)
{
    if (records.isEmpty())
        return;
    forEachField<Record>([&](const auto &field) {
        using Kind = KindOf<decltype(field)>;
        if constexpr (Kind::isReference) {
            using Value = std::remove_cvref_t<decltype(records.first().*field.member)>;
            using Other = typename Referenced<Value>::Record;
            static_assert(!std::is_same_v<Other, Record>, "a chain of parents is read by readParents");
            const auto idOf = [&](const Record &record) -> QString {
                const Value &value = record.*field.member;
                if constexpr (std::is_same_v<Value, Other>) return value.id;
                else return value ? value->id : QString();
            };
            QSet<QString> ids;
            for (const Record &record : records)
                ids.insert(idOf(record));
            ids.remove({});
            QHash<QString, Other> others;
            for (const Other &other : readByIds<Other>(db, ids.values()))
                others.insert(other.id, other);
            for (qsizetype i = records.size(); i-- > 0;) {
                const QString id = idOf(records.at(i));
                const auto other = others.constFind(id);
                if (other != others.constEnd()) {
                    records[i].*field.member = *other;
                } else if (field.use & Required) {
                    qWarning("%s row %s left out: its %s is gone", Record::table, qPrintable(records.at(i).id), field.key);
                    records.removeAt(i);
                } else if (!id.isEmpty()) {
                    records[i].*field.member = Value();
                }
            }
        } else if constexpr (Kind::isRows) {
            readRows(db, records, field);
        }
    });
}

/// The lists of a page of records, from the table that holds them.
template <class Record, class Element>
void readRows(DatabaseService &db, QList<Record> &records, const Rows<Record, QList<Element>> &field)
{
    QHash<QString, qsizetype> places;
    for (qsizetype i = 0; i < records.size(); ++i)
        places.insert(records.at(i).id, i);
    const QStringList owners = places.keys();
    const QByteArray owner = QByteArray("\"") + field.owner + '"';
    const QByteArray from = QByteArray(" FROM ") + field.table + " WHERE " + owner + " IN (SELECT value FROM json_each(?)) ORDER BY rowid";

    if constexpr (HasTable<Element>) {
        if (!field.value) { // the rows are the records
            Statement row = db.selectWithArguments("SELECT " + selectColumns<Element>() + ", " + owner + from, owners);
            const int ownerColumn = int(selectColumns<Element>().count(',')) + 1;
            QList<Element> elements;
            QStringList elementOwners;
            while (row.next()) {
                elements.append(readRecord<Element>(row, db.dataFolder()));
                elementOwners.append(row.text(ownerColumn));
            }
            QHash<QString, QString> ownerOf;
            for (qsizetype i = 0; i < elements.size(); ++i)
                ownerOf.insert(elements.at(i).id, elementOwners.at(i));
            readRelations(db, elements);
            for (const Element &element : std::as_const(elements))
                (records[places.value(ownerOf.value(element.id))].*field.member).append(element);
            return;
        }
        // The rows link to records of another table.
        QList<std::pair<QString, QString>> links;
        QSet<QString> ids;
        Statement row = db.selectWithArguments("SELECT " + owner + ", \"" + field.value + '"' + from, owners);
        while (row.next()) {
            links.append({row.text(0), row.text(1)});
            ids.insert(row.text(1));
        }
        QHash<QString, Element> elements;
        for (const Element &element : readByIds<Element>(db, ids.values()))
            elements.insert(element.id, element);
        for (const auto &[ownerId, id] : std::as_const(links))
            if (elements.contains(id))
                (records[places.value(ownerId)].*field.member).append(elements.value(id));
    } else {
        Statement row = db.selectWithArguments("SELECT " + owner + ", \"" + field.value + '"' + from, owners);
        while (row.next())
            readColumn(row, 1, (records[places.value(row.text(0))].*field.member).emplaceBack());
    }
}

/// Binds a field's value as the column stores it.
template <class Record, class F>
void bindField(Statement &statement, int index, const Record &record, const F &field, const QString &dataFolder)
{
    const auto &value = record.*field.member;
    using Value = std::remove_cvref_t<decltype(value)>;
    if constexpr (KindOf<F>::isReference) {
        if constexpr (requires { value->id; })
            statement.bind(index, value ? value->id : QString());
        else
            statement.bind(index, value.id);
    } else if constexpr (std::is_same_v<Value, QString>) {
        if (field.use & MediaPath)
            statement.bind(index, toStoredMediaPath(value, dataFolder));
        else
            statement.bind(index, value.isNull() && (field.use & Required) ? QStringLiteral("") : value);
    } else {
        statement.bind(index, columnValue(value));
    }
}

template <class Record, class Element>
void writeRows(DatabaseService &db, const Record &record, const Rows<Record, QList<Element>> &field)
{
    const QList<Element> &elements = record.*field.member;
    if constexpr (HasTable<Element>) {
        if (!field.value) {
            for (Element element : elements)
                insertRecord(db, std::move(element), {{field.owner, record.id}});
            return;
        }
    }
    Statement insert = db.prepare(QByteArray("INSERT INTO ") + field.table + " (\"" + field.owner + "\", \"" + field.value + "\") VALUES (?, ?)");
    for (const Element &element : elements) {
        insert.bind(1, record.id);
        if constexpr (HasTable<Element>)
            insert.bind(2, element.id);
        else
            insert.bind(2, element);
        insert.next();
        insert.runAgain();
    }
}

/// Some tables are declared to replace a row that clashes. Where that would delete data unseen, the record kind says
/// `onConflict = "OR ABORT "`, which overrules the declaration.
template <class Record>
constexpr const char *conflictClause()
{
    if constexpr (requires { Record::onConflict; })
        return Record::onConflict;
    else
        return "";
}

/// Writes a new row with all that belongs to it. A record without an id gets a fresh one. `owner` names the columns that
/// are no fields of the record itself.
template <class Record>
Record insertRecord(DatabaseService &db, Record record, const QList<std::pair<const char *, QString>> &owner = {})
{
    if (record.id.isEmpty())
        record.id = generateObjectId();
    QByteArray columns;
    int count = 0;
    forEachColumn<Record>([&](const auto &field) { columns += QByteArray(count++ ? ", \"" : "\"") + field.column + '"'; });
    for (const auto &[column, value] : owner)
        columns += QByteArray(", \"") + column + '"';
    Statement insert = db.prepare(QByteArray("INSERT ") + conflictClause<Record>() + "INTO " + Record::table + " (" + columns + ") VALUES (?" + QByteArray(", ?").repeated(count + owner.size() - 1) + ')');
    int index = 0;
    forEachColumn<Record>([&](const auto &field) { bindField(insert, ++index, record, field, db.dataFolder()); });
    for (const auto &[column, value] : owner)
        insert.bind(++index, value);
    insert.next();
    forEachField<Record>([&](const auto &field) {
        if constexpr (KindOf<decltype(field)>::isRows)
            writeRows(db, record, field);
    });
    return record;
}

/// Deletes a record's row and what lies in other tables for it.
template <class Record>
void deleteRecord(DatabaseService &db, const QString &id)
{
    forEachField<Record>([&](const auto &field) {
        if constexpr (KindOf<decltype(field)>::isRows)
            db.execute(QByteArray("DELETE FROM ") + field.table + " WHERE \"" + field.owner + "\" IS ?", id);
    });
    db.execute(QByteArray("DELETE FROM ") + Record::table + " WHERE id IS ?", id);
}

/// Why a record cannot be changed: its kind's own text, in some kinds behind what was tried and the id.
template <class Record>
Failure notFound(const QString &id)
{
    if constexpr (requires { Record::editText; })
        return Failure({Failure::key(QString::fromLatin1(Record::editText)), Failure::fixed(QStringLiteral(" (%1), ").arg(id)), Failure::key(QString::fromLatin1(Record::notFoundText))});
    else
        return Failure(QString::fromLatin1(Record::notFoundText));
}

/// Writes a changed record and returns it as it is now stored. One that is equal to what is stored writes nothing.
template <class Record>
Record updateRecord(DatabaseService &db, const Record &record)
{
    const std::optional<Record> stored = readById<Record>(db, record.id);
    if (!stored)
        throw notFound<Record>(record.id);
    if (*stored == record)
        return *stored;

    QByteArray columns;
    const auto changes = [](const auto &field) { return !(field.use & WriteOnce) && qstrcmp(field.column, "id") != 0; };
    forEachColumn<Record>([&](const auto &field) {
        if (changes(field))
            columns += QByteArray(columns.isEmpty() ? "\"" : ", \"") + field.column + "\" = ?";
    });
    Statement update = db.prepare(QByteArray("UPDATE ") + conflictClause<Record>() + Record::table + " SET " + columns + " WHERE id IS ?");
    int index = 0;
    forEachColumn<Record>([&](const auto &field) {
        if (changes(field))
            bindField(update, ++index, record, field, db.dataFolder());
    });
    update.bind(++index, record.id);
    update.next();

    forEachField<Record>([&](const auto &field) {
        if constexpr (KindOf<decltype(field)>::isRows) {
            if (record.*field.member == (*stored).*field.member)
                return;
            db.execute(QByteArray("DELETE FROM ") + field.table + " WHERE \"" + field.owner + "\" IS ?", record.id);
            writeRows(db, record, field);
        }
    });
    return readById<Record>(db, record.id).value();
}
