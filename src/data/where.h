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
        return select(db, head, tail, Where());
    }
    /// The same for a query with conditions at a second place: `second` between `middle` and `tail`.
    Statement select(DatabaseService &db, const QByteArray &head, const QByteArray &middle, const Where &second,
                     const QByteArray &tail = {}) const
    {
        Statement statement = db.prepare(head + m_sql + middle + second.m_sql + tail);
        int place = 0;
        for (const Where *part : {this, &second})
            for (const auto &bind : part->m_values)
                bind(statement, ++place);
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
    QByteArray m_sql;
    std::vector<std::function<void(Statement &, int)>> m_values;
};
