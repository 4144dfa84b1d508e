#pragma once
#include "data/databaseservice.h"
#include <functional>

/// The conditions of a query, all of which must hold, with the values for their places.
class Where
{
public:
    /// `condition` has a `?` for each value. Lists of values are for `IN (SELECT value FROM json_each(?))`.
    template <class... Values> Where &add(const QByteArray &condition, const Values &...values)
    {
        m_sql += (m_sql.isEmpty() ? " WHERE (" : " AND (") + condition + ')';
        (m_values.push_back([values](Statement &statement, int place) { statement.bind(place, values); }), ...);
        return *this;
    }

    Where &add(const QByteArray &condition, const QList<SqlValue> &values)
    {
        add(condition);
        for (const SqlValue &value : values)
            m_values.push_back([value](Statement &statement, int place) { statement.bind(place, value); });
        return *this;
    }

    /// Runs `head`, the conditions and `tail`, in which no other `?` may stand.
    Statement select(DatabaseService &db, const QByteArray &head, const QByteArray &tail = {}) const
    {
        Statement statement = db.prepare(head + m_sql + tail);
        int place = 0;
        bindTo(statement, place);
        return statement;
    }

    /// One of the conditions must hold; without any, all rows do. Each has one `?`, for the same value.
    template <class Value> Where &addAny(const QByteArrayList &conditions, const Value &value)
    {
        if (!conditions.isEmpty())
            add(conditions.join(" OR "));
        m_values.insert(m_values.end(), conditions.size(), [value](Statement &statement, int place) { statement.bind(place, value); });
        return *this;
    }

private:
    friend Statement selectWhere(DatabaseService &, QByteArray, std::initializer_list<std::pair<const char *, Where>>);
    void bindTo(Statement &statement, int &place) const
    {
        for (const auto &bind : m_values)
            bind(statement, ++place);
    }

    QByteArray m_sql;
    std::vector<std::function<void(Statement &, int)>> m_values;
};

/// Runs a query that has conditions at named places: `selectWhere(db, "SELECT id FROM Documents {chosen}", {{"chosen", where}})`. They are
/// given in the order in which they stand there; a place may be missing.
inline Statement selectWhere(DatabaseService &db, QByteArray sql, std::initializer_list<std::pair<const char *, Where>> conditions)
{
    std::vector<const Where *> found;
    for (const auto &[name, where] : conditions)
        if (const QByteArray place = '{' + QByteArray(name) + '}'; sql.contains(place)) {
            sql.replace(place, where.m_sql);
            found.push_back(&where);
        }
    Statement statement = db.prepare(sql);
    int place = 0;
    for (const Where *where : found)
        where->bindTo(statement, place);
    return statement;
}
