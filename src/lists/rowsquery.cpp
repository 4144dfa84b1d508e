#include "lists/rowsquery.h"

static constexpr int pageSize = 100;

/// Rows in one direction from a place on, at most to another one.
struct Stretch
{
    RowPlace from;
    bool withFrom = false; ///< also the row that stands there
    RowPlace to;
    bool backwards = false;
    int limit = pageSize;
};

static RowPlace placeAt(const Statement &row, qsizetype columns)
{
    RowPlace place;
    for (int column = 0; column < columns; ++column)
        place.append(row.value(column));
    return place;
}

static FoundRows readStretch(DatabaseService &db, const QByteArray &table, const RowsQuery &query, const Stretch &stretch)
{
    const QByteArray columns = query.order.join(", ");
    const bool falling = query.descending != stretch.backwards;
    Where where = query.where;
    const auto cut = [&](const RowPlace &place, const QByteArray &comparison) {
        if (!place.isEmpty())
            where.add('(' + columns + ") " + comparison + " (?" + QByteArray(", ?").repeated(place.size() - 1) + ')', place);
    };
    cut(stretch.from, QByteArray(falling ? "<" : ">") + (stretch.withFrom ? "=" : ""));
    cut(stretch.to, falling ? ">=" : "<=");
    const QByteArray direction = falling ? " DESC" : "";

    FoundRows found{{}, stretch.from, stretch.to};
    RowPlace place;
    Statement row =
        where.select(db, "SELECT " + columns + ", id FROM " + table,
                     " ORDER BY " + query.order.join(direction + ", ") + direction + " LIMIT " + QByteArray::number(stretch.limit + 1));
    while (row.next()) {
        if (found.ids.size() == stretch.limit) { // this one only tells that there are more
            found.end = place;
            break;
        }
        place = placeAt(row, query.order.size());
        found.ids.append(row.text(int(query.order.size())));
    }
    if (stretch.backwards) {
        std::reverse(found.ids.begin(), found.ids.end());
        std::swap(found.begin, found.end);
    }
    return found;
}

FoundRows findRows(DatabaseService &db, const QByteArray &table, const RowsQuery &query, const RowsRequest &request)
{
    const auto read = [&](const Stretch &stretch) { return readStretch(db, table, query, stretch); };
    switch (request.part) {
    case RowsRequest::First: return read({});
    case RowsRequest::Last: return read({.backwards = true});
    case RowsRequest::Before: return read({.from = request.begin, .backwards = true});
    case RowsRequest::Behind: return read({.from = request.end});
    case RowsRequest::Again: return read({.from = request.begin, .withFrom = true, .to = request.end, .limit = request.count + pageSize});
    case RowsRequest::Around: break;
    }
    Where where = query.where;
    where.add("id IS ?", request.id);
    Statement row = where.select(db, "SELECT " + query.order.join(", ") + " FROM " + table);
    if (!row.next())
        return {};
    const RowPlace place = placeAt(row, query.order.size());
    FoundRows found = read({.from = place, .backwards = true, .limit = pageSize / 2});
    const FoundRows behind = read({.from = place, .withFrom = true});
    found.ids += behind.ids;
    found.end = behind.end;
    return found;
}

QStringList findAllIds(DatabaseService &db, const QByteArray &table, const RowsQuery &query)
{
    QStringList ids;
    for (Statement row = query.where.select(db, "SELECT id FROM " + table); row.next();)
        ids.append(row.text(0));
    return ids;
}
