#pragma once
#include "data/databaseservice.h"
#include "records/recordjson.h"
#include <QtDebug>

// How the types of fields stand in columns. What has fields of its own stands there as the JSON text of its map.

inline void readColumn(const Statement &row, int column, QString &value) { value = row.text(column); }
inline void readColumn(const Statement &row, int column, bool &value) { value = row.integer(column) != 0; }
inline void readColumn(const Statement &row, int column, int &value) { value = int(row.integer(column)); }
inline void readColumn(const Statement &row, int column, qint64 &value) { value = row.integer(column); }
inline void readColumn(const Statement &row, int column, double &value) { value = row.real(column); }
inline void readColumn(const Statement &row, int column, QDateTime &value) { value = parseDateTimeText(row.text(column)); }
inline void readColumn(const Statement &row, int column, QTime &value)
{
    value = QTime(0, 0).addSecs(int(row.real(column)) * 60);
} // minutes after midnight
template <HasEnumTexts E> void readColumn(const Statement &row, int column, E &value) { value = enumFromStoredText<E>(row.text(column)); }
template <class T> void readColumn(const Statement &row, int column, std::optional<T> &value) { readColumn(row, column, value.emplace()); }

/// Damaged JSON reads as nothing: it must not take the rest of its row along.
template <class T> void readJsonColumn(const Statement &row, int column, T &value)
{
    const QByteArray text = row.text(column).toUtf8();
    try {
        if (!text.isEmpty())
            valueFromJson("", Json::parse(text), value);
    } catch (const Failure &failure) {
        qWarning("%s in a column: %s", failure.what(), text.constData());
        value = T();
    }
}
template <class T> void readColumn(const Statement &row, int column, Maybe<T> &value) { readJsonColumn(row, column, value); }
template <class T> void readColumn(const Statement &row, int column, QList<T> &value) { readJsonColumn(row, column, value); }

/// Ids and other plain texts are joined by commas.
inline void readColumn(const Statement &row, int column, QStringList &value)
{
    value = row.text(column).split(u',', Qt::SkipEmptyParts);
    for (QString &text : value)
        text = text.trimmed();
}

/// Reads the columns of a row into values, one after the other. Where a column is empty its value stays.
template <class... Values> void readRow(const Statement &row, Values &...values)
{
    int column = 0;
    const auto read = [&](auto &value) {
        if (!row.isNull(column))
            readColumn(row, column, value);
        ++column;
    };
    (read(values), ...);
}

template <class T> const T &columnValue(const T &value) { return value; }
template <class T> QString columnValue(const Maybe<T> &value) { return value ? QString::fromUtf8(toJson(*value).toText()) : QString(); }
template <class T> QString columnValue(const QList<T> &value) { return QString::fromUtf8(valueToJson(value).toText()); }
inline QString columnValue(const QStringList &value) { return value.isEmpty() ? QStringLiteral("") : value.join(u','); }
inline std::optional<double> columnValue(const QTime &value)
{
    return value.isValid() ? std::optional(value.msecsSinceStartOfDay() / 60000.0) : std::nullopt;
}
