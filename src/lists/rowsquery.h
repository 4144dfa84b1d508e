#pragma once
#include "data/where.h"

/// Which rows of a table a view shows, and in which order.
struct RowsQuery
{
    Where where;
    /// Columns that together tell every row apart. None of them may be NULL, else rows are missed.
    QByteArrayList order{"rowid"};
    bool descending = false;
};

/// Where a row stands in the order of its query: the values of the columns of `order`.
using RowPlace = QList<SqlValue>;

/// What a view asks for: its first rows, its last ones, those around a record, more on either side of the rows that it has, or
/// these as they are now.
struct RowsRequest
{
    enum Part { First, Last, Around, Before, Behind, Again };
    Part part = First;
    QString id;          ///< of the record for `Around`
    RowPlace begin, end; ///< of the rows that the view has. An empty place is the begin or the end of all rows
    int count = 0;       ///< how many they are
};

/// Rows that follow each other, with the places to go on from.
struct FoundRows
{
    QStringList ids;
    RowPlace begin, end;
};

/// Finds the rows of a request, by the values of those at the edge and never by counting from the first. Runs on the database
/// worker.
FoundRows findRows(DatabaseService &db, const QByteArray &table, const RowsQuery &query, const RowsRequest &request);

/// The ids of all rows, in no order.
QStringList findAllIds(DatabaseService &db, const QByteArray &table, const RowsQuery &query);
