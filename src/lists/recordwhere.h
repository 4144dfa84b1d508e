#pragma once
#include "data/readrecords.h"
#include "data/where.h"
#include "lists/recordkind.h"
#include <QVariantMap>

// What filters ask of the fields of a record, by their keys: a value, a list of those that will do (an empty one lets all
// through), or a period such as `{from: …, to: …}`, of which one side may be missing. A record is known by its id.

/// Whether the value of a field is what is wanted.
bool fits(const QVariant &value, const QVariant &wanted);

/// The same of a column.
void addCondition(Where &where, const QByteArray &column, const QVariant &wanted);

/// The rows whose fields are as wanted and in which a search finds the text. It looks at what is stored, so the titles of a kind
/// that is read in pages are no translation keys.
template <class Record> Where whereOf(const RecordKind &kind, const QVariantMap &wanted, const QString &searchText)
{
    Where where;
    QByteArrayList searched;
    const QStringList searchFields = kind.searchFields.isEmpty() ? kind.titleField.split(u' ') : kind.searchFields;
    forEachColumn<Record>([&](const auto &field) {
        const QString key = QString::fromLatin1(field.key);
        if (const auto value = wanted.constFind(key); value != wanted.constEnd())
            addCondition(where, quoted(field.column), *value);
        if (searchFields.contains(key))
            searched.append("ifnull(" + quoted(field.column) + ", '')");
    });
    if (!searchText.isEmpty() && !searched.isEmpty()) // one text, because a title may consist of several
        where.add("containsText(" + searched.join(" || ' ' || ") + ", ?)", searchText);
    return where;
}
