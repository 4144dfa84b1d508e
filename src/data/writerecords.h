#pragma once
#include "data/deleterecords.h"

// Records as rows. Everything here runs on the database worker.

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

/// What people call a record; empty where its kind has no such thing.
template <class Record> QString nameOf(const Record &record)
{
    if constexpr (requires { record.name; })
        return record.name;
    else if constexpr (requires { record.title; })
        return record.title;
    else if constexpr (requires { record.username; })
        return record.username;
    else
        return {};
}

/// Why a record cannot be changed: its kind's own text, in some kinds behind what was tried and with whom.
template <class Record> Failure notFound(const QString &name = {})
{
    if constexpr (requires { Record::editText; })
        return Failure({Failure::key(QString::fromLatin1(Record::editText)),
                        Failure::fixed(name.isEmpty() ? QString() : QStringLiteral(" (\u2068%1\u2069)").arg(name)),
                        Failure::key(QStringLiteral(", ")), Failure::key(QString::fromLatin1(Record::notFoundText))});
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
        throw notFound<Record>(nameOf(record));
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
