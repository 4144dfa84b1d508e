#pragma once
#include "data/readrecords.h"

// How records go, with all that is theirs. Everything here runs on the database worker.

template <class Record> constexpr bool isSoftDeleted()
{
    if constexpr (requires { Record::softDeleted; })
        return Record::softDeleted;
    else
        return false;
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
            why.insert(why.end(), {Failure::fixed(QStringLiteral("\u2069")), Failure::key(QStringLiteral(", ")),
                                   Failure::fixed(QStringLiteral("\u2068"))});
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
