#pragma once
#include "data/columns.h"
#include "data/mediapath.h"
#include <QHash>
#include <QSet>

// Rows as records and back, from the record's field table. Everything here runs on the database worker.

template <class F> struct FieldKind
{
    static constexpr bool inColumn = true, isReference = false;
};
template <class R, class V> struct FieldKind<Reference<R, V>>
{
    static constexpr bool inColumn = true, isReference = true;
};
template <class R, class L> struct FieldKind<Rows<R, L>>
{
    static constexpr bool inColumn = false, isReference = false;
};
template <class R, class C> struct FieldKind<Children<R, C>>
{
    static constexpr bool inColumn = false, isReference = false;
};
template <class F> using KindOf = FieldKind<std::remove_cvref_t<F>>;

template <class T> struct Referenced
{
    using Record = T;
};
template <class T> struct Referenced<Maybe<T>>
{
    using Record = T;
};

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

// Reading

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
        qWarning("%s: row of %s left out: %s", table, qPrintable(loggedId(row)), failure.what());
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
            qWarning("%s: unknown name %s", field.table, qPrintable(row.text(1)));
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

// Writing

/// Binds a field's value as the column stores it.
template <class Record, class F>
void bindField(Statement &statement, int index, const Record &record, const F &field, const QString &dataFolder)
{
    const auto &value = record.*field.member;
    using Value = std::remove_cvref_t<decltype(value)>;
    if constexpr (KindOf<F>::isReference) {
        statement.bind(index, referencedId(value));
    } else if constexpr (std::is_same_v<Value, QString>) {
        if (field.use & MediaPath)
            statement.bind(index, toStoredMediaPath(value, dataFolder));
        else
            statement.bind(index, value.isNull() && (field.use & Required) ? QStringLiteral("") : value);
    } else {
        statement.bind(index, columnValue(value));
    }
}

/// Some tables are declared to replace a row that clashes. Where that would delete data unseen, the record kind says
/// `onConflict = "OR ABORT "`, which overrules the declaration.
template <class Record> constexpr const char *conflictClause()
{
    if constexpr (requires { Record::onConflict; })
        return Record::onConflict;
    else
        return "";
}

template <class Record> constexpr bool isSoftDeleted()
{
    if constexpr (requires { Record::softDeleted; })
        return Record::softDeleted;
    else
        return false;
}

/// Runs the writing of a record's row. Where another row has what only one may have, the kind's own words say so.
template <class Record> void writeRow(Statement &statement)
{
    if constexpr (requires { Record::takenText; }) {
        try {
            statement.next();
        } catch (const DatabaseError &error) {
            if (error.code() == SQLITE_CONSTRAINT)
                throw Failure(QString::fromLatin1(Record::takenText));
            throw;
        }
    } else {
        statement.next();
    }
}

template <class Record> void complete(Record &record)
{
    if constexpr (requires { record.complete(); })
        record.complete();
}

/// Two with one title couldn't be told apart, however the letters are written.
template <class Record> void refuseTitleOfAnother(DatabaseService &db, const Record &record)
{
    if constexpr (requires { Record::titleTakenText; }) {
        Statement row = db.selectWithArguments(
            QByteArray("SELECT title FROM ") + Record::table + " WHERE id IS NOT ? AND deletedAt IS NULL", record.id);
        while (row.next())
            if (row.text(0).compare(record.title, Qt::CaseInsensitive) == 0)
                throw Failure(QString::fromLatin1(Record::titleTakenText));
    }
}

/// Writes a new row with all that belongs to it and returns the record with every id it has got. `owner` is the column
/// that names the record to which a child belongs.
template <class Record> Record insertRecord(DatabaseService &db, Record record, const char *owner = nullptr, const QString &ownerId = {})
{
    if constexpr (HasId<Record>)
        if (record.id.isEmpty())
            record.id = generateObjectId();
    complete(record);
    refuseTitleOfAnother(db, record);
    if constexpr (HasId<Record>)
        saveOwnedRecords<Record>(db, record, nullptr);

    static thread_local QHash<const char *, QByteArray> sqlByOwner; // making the text takes as long as using it
    QByteArray &sql = sqlByOwner[owner];
    if (sql.isEmpty()) {
        const QByteArray columns = selectColumns<Record>() + (owner ? ", " + quoted(owner) : QByteArray());
        sql = QByteArray("INSERT ") + conflictClause<Record>() + "INTO " + Record::table + " (" + columns + ") VALUES (?" +
              QByteArray(", ?").repeated(columns.count(',')) + ')';
    }
    Statement insert = db.prepare(sql);
    int index = 0;
    forEachColumn<Record>([&](const auto &field) { bindField(insert, ++index, record, field, db.dataFolder()); });
    if (owner)
        insert.bind(++index, ownerId);
    writeRow<Record>(insert);
    forEachList<Record>([&](const auto &field) { writeList<Record>(db, record, nullptr, field); });
    return record;
}

/// Why a list can't have a text: another record has it, which is named where it has a name.
template <class Record, class Owner, class List> Failure taken(DatabaseService &db, const Rows<Owner, List> &field, const QString &text)
{
    QString what = text;
    Statement row =
        db.selectWithArguments("SELECT " + quoted(field.owner) + " FROM " + field.table + " WHERE " + quoted(field.value) + " IS ?", text);
    if constexpr (requires(Record record) { record.name; })
        if (row.next())
            if (const std::optional<Record> other = readById<Record>(db, row.text(0)))
                what += QStringLiteral("\u2069, \u2068") + other->name;
    return Failure({Failure::key(QString::fromLatin1(field.takenText)), Failure::fixed(QStringLiteral(" (\u2068%1\u2069)").arg(what))});
}

/// Makes a list's rows the current ones. Linked records that are new are stored first.
template <class Record, class Owner, class Element>
void writeList(DatabaseService &db, Record &record, const Record *stored, const Rows<Owner, QList<Element>> &field)
{
    if (stored)
        db.execute("DELETE FROM " + QByteArray(field.table) + " WHERE " + quoted(field.owner) + " IS ?", record.id);
    if ((record.*field.member).isEmpty())
        return;
    const bool ownIds = field.use & RowIds;
    static thread_local QHash<const char *, QByteArray> sqlByTable;
    QByteArray &sql = sqlByTable[field.table];
    if (sql.isEmpty()) {
        const QByteArray value = (field.use & SharedTags) ? "(SELECT id FROM Tags WHERE tag IS ?)" : "?";
        sql = "INSERT INTO " + QByteArray(field.table) + " (" + quoted(field.owner) + ", " + quoted(field.value) +
              (ownIds ? ", id) VALUES (?, " : ") VALUES (?, ") + value + (ownIds ? ", ?)" : ")");
    }
    Statement insert = db.prepare(sql);
    for (Element &element : record.*field.member) {
        insert.bind(1, record.id);
        if constexpr (HasTable<Element>) {
            if (element.id.isEmpty())
                element = insertRecord(db, element);
            insert.bind(2, element.id);
        } else if constexpr (std::is_same_v<Element, QString>) {
            if (field.use & SharedTags)
                db.execute("INSERT OR IGNORE INTO Tags (id, tag) VALUES (?, ?)", generateObjectId(), element);
            insert.bind(2, (field.use & MediaPath) ? toStoredMediaPath(element, db.dataFolder()) : element);
        } else {
            insert.bind(2, element);
        }
        if (ownIds)
            insert.bind(3, generateObjectId());
        try {
            insert.next();
        } catch (const DatabaseError &error) {
            if constexpr (std::is_same_v<Element, QString>)
                if (field.takenText && error.code() == SQLITE_CONSTRAINT)
                    throw taken<Record>(db, field, element);
            throw;
        }
        insert.runAgain();
    }
}

/// A set has a row for each name. Rows keep their ids, and names that a newer program knows stay as they are.
template <class Record, class Owner, class E>
void writeList(DatabaseService &db, Record &record, const Record *, const Rows<Owner, EnumSet<E>> &field)
{
    const QByteArray table = field.table, owner = quoted(field.owner), name = quoted(field.value);
    for (size_t i = 0; i < EnumSet<E>::valueCount; ++i) {
        const bool contained = (record.*field.member).contains(E(i));
        db.execute("UPDATE " + table + " SET value = ? WHERE " + owner + " IS ? AND " + name + " IS ?", contained, record.id, E(i));
        if (db.changedRows() == 0)
            db.execute("INSERT INTO " + table + " (id, value, " + owner + ", " + name + ") VALUES (?, ?, ?, ?)", generateObjectId(),
                       contained, record.id, E(i));
    }
}

/// Children that left the list go with all that is theirs, and the others keep their rows. They are read in the order of
/// their rows, so a row that has to stand behind a new one, or behind one that it stood before, moves to the end.
template <class Record, class Owner, class Child>
void writeList(DatabaseService &db, Record &record, const Record *stored, const Children<Owner, Child> &field)
{
    QList<Child> &children = record.*field.member;
    if constexpr (!HasId<Child>) {
        if (stored)
            deleteList<Record>(db, record.id, field);
        for (Child &child : children)
            child = insertRecord(db, std::move(child), field.owner, record.id);
    } else {
        const QList<Child> before = stored ? stored->*field.member : QList<Child>();
        const PagePlaces places(before), kept(children);
        for (const Child &child : before)
            if (!kept.byId.contains(child.id))
                removeChild(db, child);

        qsizetype last = -1;
        for (Child &child : children) {
            const qsizetype place = places.byId.value(child.id, -1);
            if (place < 0) {
                child = insertRecord(db, std::move(child), field.owner, record.id);
                last = before.size();
                continue;
            }
            writeChanges(db, child, before[place]);
            if (place < last) {
                db.execute(QByteArray("UPDATE ") + Child::table + " SET rowid = (SELECT max(rowid) + 1 FROM " + Child::table +
                               ") WHERE id IS ?",
                           child.id);
                last = before.size();
            } else {
                last = place;
            }
        }
    }
}

template <class Child> void removeChild(DatabaseService &db, const Child &child)
{
    if constexpr (!isSoftDeleted<Child>())
        deleteRecord<Child>(db, child.id);
    else if (!child.deletedAt.isValid())
        db.execute(QByteArray("UPDATE ") + Child::table + " SET deletedAt = ? WHERE id IS ?", QDateTime::currentDateTime(), child.id);
}

/// Stores the referenced records that belong to this one alone, such as a client's address.
template <class Record> void saveOwnedRecords(DatabaseService &db, Record &record, const Record *stored)
{
    forEachField<Record>([&](const auto &field) {
        if constexpr (KindOf<decltype(field)>::isReference) {
            using Value = std::remove_cvref_t<decltype(record.*field.member)>;
            if constexpr (!std::is_same_v<Value, typename Referenced<Value>::Record>)
                if (field.use & Owned)
                    saveOwnedRecord(db, record.id, record.*field.member, stored ? stored->*field.member : Value(), field.owner);
        }
    });
}

template <class Other>
void saveOwnedRecord(DatabaseService &db, const QString &ownerId, Maybe<Other> &owned, const Maybe<Other> &before, const char *owner)
{
    if (owned == before)
        return;
    // Old bills may name a row of the catalogue itself, which then is neither changed nor deleted with them.
    const bool isOwn =
        before &&
        (!owner || db.selectWithArguments(QByteArray("SELECT 1 FROM ") + Other::table + " WHERE id IS ? AND " + quoted(owner) + " IS ?",
                                          before->id, ownerId)
                       .next());
    if (owned && isOwn && owned->id == before->id) {
        Other changed = *owned;
        writeChanges(db, changed, *before);
        owned = changed;
        return;
    }
    if (isOwn)
        deleteRecord<Other>(db, before->id);
    if (!owned)
        return;
    Other added = *owned;
    if (owner)
        added.id.clear(); // it is a copy of another one's
    if (const std::optional<Other> found = added.id.isEmpty() ? std::nullopt : readById<Other>(db, added.id))
        writeChanges(db, added, *found);
    else
        added = insertRecord(db, added, owner, ownerId);
    owned = added;
}

/// Why a record cannot be changed: its kind's own text, in some kinds behind what was tried and the id.
template <class Record> Failure notFound(const QString &id)
{
    if constexpr (requires { Record::editText; })
        return Failure({Failure::key(QString::fromLatin1(Record::editText)), Failure::fixed(QStringLiteral(" (%1), ").arg(id)),
                        Failure::key(QString::fromLatin1(Record::notFoundText))});
    else
        return Failure(QString::fromLatin1(Record::notFoundText));
}

/// The record as its rows tell it, with what the given one carries beside them.
template <class Record> std::optional<Record> readBack(DatabaseService &db, const Record &record)
{
    std::optional<Record> stored = readById<Record>(db, record.id);
    if (stored)
        forEachField<Record>([&](const auto &field) {
            if (field.use & MapOnly)
                (*stored).*field.member = record.*field.member;
        });
    return stored;
}

/// Writes what differs between a record and the one that its rows hold.
template <class Record> void writeChanges(DatabaseService &db, Record &record, const Record &stored)
{
    complete(record);
    if (record == stored)
        return;
    saveOwnedRecords(db, record, &stored);

    QByteArray columns;
    const auto isChanged = [&](const auto &field) {
        if (field.use & WriteOnce)
            return false;
        if constexpr (KindOf<decltype(field)>::isReference)
            return referencedId(record.*field.member) != referencedId(stored.*field.member);
        else
            return !(record.*field.member == stored.*field.member);
    };
    forEachColumn<Record>([&](const auto &field) {
        if (isChanged(field))
            columns += (columns.isEmpty() ? "" : ", ") + quoted(field.column) + " = ?";
    });
    if (!columns.isEmpty()) {
        Statement update =
            db.prepare(QByteArray("UPDATE ") + conflictClause<Record>() + Record::table + " SET " + columns + " WHERE id IS ?");
        int index = 0;
        forEachColumn<Record>([&](const auto &field) {
            if (isChanged(field))
                bindField(update, ++index, record, field, db.dataFolder());
        });
        update.bind(++index, record.id);
        writeRow<Record>(update);
    }
    forEachList<Record>([&](const auto &field) {
        if (!(record.*field.member == stored.*field.member))
            writeList<Record>(db, record, &stored, field);
    });
}

/// Writes a changed record and returns it as it is now stored.
template <class Record> Record updateRecord(DatabaseService &db, Record record)
{
    const std::optional<Record> stored = readBack(db, record);
    if (!stored)
        throw notFound<Record>(record.id);
    complete(record);
    if (*stored == record)
        return *stored;
    refuseTitleOfAnother(db, record);
    refuseOwnAncestor(db, record);
    writeChanges(db, record, *stored);
    return readBack(db, record).value();
}

/// What a user's changes make of a record that others may have saved since it was loaded: only what differs between `loaded`
/// and `changed` is taken over.
template <class Record> Record withChanges(Record stored, const Record &loaded, const Record &changed)
{
    forEachField<Record>([&](const auto &field) {
        auto &value = stored.*field.member;
        if ((field.use & MapOnly) || !(changed.*field.member == loaded.*field.member))
            takeChanges(value, loaded.*field.member, changed.*field.member, field);
    });
    return stored;
}

template <class Value, class F> void takeChanges(Value &stored, const Value &, const Value &changed, const F &) { stored = changed; }

/// Short texts and links to other records: what was added here is added, and what was taken away goes.
template <class Element, class Owner>
void takeChanges(QList<Element> &stored, const QList<Element> &loaded, const QList<Element> &changed, const Rows<Owner, QList<Element>> &)
{
    if (stored == loaded) { // then the new order holds as well
        stored = changed;
        return;
    }
    const auto isIn = [](const QList<Element> &list, const Element &element) {
        return std::any_of(list.begin(), list.end(), [&](const Element &other) {
            if constexpr (HasId<Element>)
                return !element.id.isEmpty() && other.id == element.id;
            else
                return other == element;
        });
    };
    stored.removeIf([&](const Element &element) { return isIn(loaded, element) && !isIn(changed, element); });
    for (const Element &element : changed)
        if (!isIn(loaded, element) && !isIn(stored, element))
            stored.append(element);
}

/// Each child for itself: one that was deleted meanwhile comes back only when it was changed here.
template <class Child, class Owner>
requires HasId<Child>
void takeChanges(QList<Child> &stored, const QList<Child> &loaded, const QList<Child> &changed, const Children<Owner, Child> &)
{
    const PagePlaces storedPlaces(stored), loadedPlaces(loaded), changedPlaces(changed);
    QList<Child> merged;
    for (const Child &child : changed) {
        const qsizetype was = loadedPlaces.byId.value(child.id, -1), is = storedPlaces.byId.value(child.id, -1);
        if (was >= 0 && is >= 0)
            merged.append(withChanges(stored[is], loaded[was], child));
        else if (was < 0 || !(child == loaded[was]))
            merged.append(child);
    }
    for (const Child &child : std::as_const(stored))
        if (!loadedPlaces.byId.contains(child.id) && !changedPlaces.byId.contains(child.id))
            merged.append(child);
    stored = merged;
}

/// A group that lies in itself would be found nowhere.
template <class Record> void refuseOwnAncestor(DatabaseService &db, const Record &record)
{
    forEachField<Record>([&](const auto &field) {
        if constexpr (std::is_same_v<std::remove_cvref_t<decltype(record.*field.member)>, Maybe<Record>>) {
            std::optional<Record> ancestor = readById<Record>(db, referencedId(record.*field.member));
            for (Maybe<Record> at = ancestor ? Maybe<Record>(*ancestor) : Maybe<Record>(); at; at = (*at).*field.member)
                if (at->id == record.id)
                    throw Failure(QStringLiteral("cannot be its own parent"));
        }
    });
}

inline bool isNamed(DatabaseService &db, const Place &place, const QString &id)
{
    return db
        .selectWithArguments("SELECT 1 FROM " + QByteArray(place.table) + " WHERE " + quoted(place.column) + " IS ? AND (" +
                                 place.condition + ") LIMIT 1",
                             id)
        .next();
}

/// Whether other rows name the record, so that it has to stay.
template <class Record> bool isUsed(DatabaseService &db, const QString &id)
{
    if constexpr (requires { Record::usedBy; })
        return std::any_of(Record::usedBy.begin(), Record::usedBy.end(), [&](const Place &place) { return isNamed(db, place, id); });
    else
        return false;
}

template <class Record, class Owner, class List> void deleteList(DatabaseService &db, const QString &id, const Rows<Owner, List> &field)
{
    db.execute("DELETE FROM " + QByteArray(field.table) + " WHERE " + quoted(field.owner) + " IS ?", id);
}

template <class Record, class Owner, class Child>
void deleteList(DatabaseService &db, const QString &id, const Children<Owner, Child> &field)
{
    if constexpr (HasId<Child>) {
        QStringList children;
        Statement row =
            db.selectWithArguments(QByteArray("SELECT id FROM ") + Child::table + " WHERE " + quoted(field.owner) + " IS ?", id);
        while (row.next())
            children.append(row.text(0));
        for (const QString &child : std::as_const(children))
            deleteRecord<Child>(db, child);
    } else {
        db.execute(QByteArray("DELETE FROM ") + Child::table + " WHERE " + quoted(field.owner) + " IS ?", id);
    }
}

/// Deletes a record's row and what lies in other tables for it.
template <class Record> void deleteRecord(DatabaseService &db, const QString &id)
{
    forEachField<Record>([&](const auto &field) {
        if constexpr (KindOf<decltype(field)>::isReference) {
            using Other = typename Referenced<std::remove_cvref_t<decltype(std::declval<Record>().*field.member)>>::Record;
            if ((field.use & Owned) && field.owner)
                db.execute(QByteArray("DELETE FROM ") + Other::table + " WHERE " + quoted(field.owner) + " IS ?", id);
            else if (field.use & Owned)
                db.execute(QByteArray("DELETE FROM ") + Other::table + " WHERE id IN (SELECT " + quoted(field.column) + " FROM " +
                               Record::table + " WHERE id IS ?)",
                           id);
        } else if constexpr (!KindOf<decltype(field)>::inColumn) {
            deleteList<Record>(db, id, field);
        }
    });
    if constexpr (requires { Record::linkedFrom; })
        for (const Place &place : Record::linkedFrom)
            db.execute("DELETE FROM " + QByteArray(place.table) + " WHERE " + quoted(place.column) + " IS ?", id);
    db.execute(QByteArray("DELETE FROM ") + Record::table + " WHERE id IS ?", id);
}

/// Why records have to stay, with their names among the kind's own texts.
template <class Record> Failure inUse(const QList<Record> &records)
{
    constexpr bool inSentence = requires { Record::inUseReason; };
    std::vector why{Failure::key(QString::fromLatin1(Record::inUseText)),
                    Failure::fixed(inSentence ? QStringLiteral(" \"\u2068") : QStringLiteral(" \u2068"))};
    for (const Record &record : records) {
        if (&record != &records.first())
            why.push_back(Failure::fixed(QStringLiteral("\u2069, \u2068")));
        if constexpr (requires { record.name; })
            why.push_back(Failure::key(record.name));
        else
            why.push_back(Failure::key(record.title));
    }
    why.push_back(Failure::fixed(inSentence ? QStringLiteral("\u2069\" ") : QStringLiteral("\u2069")));
    if constexpr (inSentence)
        why.push_back(Failure::key(QString::fromLatin1(Record::inUseReason)));
    return why;
}

/// Deletes a record as its kind wants it. The result is what is left of it: nothing, or the record marked as deleted.
template <class Record> std::optional<Record> removeRecord(DatabaseService &db, const Record &record)
{
    if constexpr (requires { Record::inUseText; })
        if (isUsed<Record>(db, record.id))
            throw inUse(QList{record});
    if constexpr (isSoftDeleted<Record>()) {
        db.execute(QByteArray("UPDATE ") + Record::table + " SET deletedAt = ? WHERE id IS ?", QDateTime::currentDateTime(), record.id);
        return readById<Record>(db, record.id);
    } else {
        deleteRecord<Record>(db, record.id);
        return {};
    }
}
