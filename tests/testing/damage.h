#pragma once
#include "data/databaseservice.h"
#include <QFile>
#include <gtest/gtest.h>

/// Writes nonsense over the first pages of a table and its indexes, in a file that nobody has open.
inline void damageTable(const QString &database, const QString &table)
{
    QList<qint64> pages;
    qint64 size = 0;
    {
        const auto db = DatabaseService::openReadOnly(database);
        Statement page = db->selectWithArguments("PRAGMA page_size");
        size = page.next() ? page.integer(0) : 0;
        for (Statement row = db->selectWithArguments("SELECT rootpage FROM sqlite_schema WHERE tbl_name IS ? AND rootpage > 0", table);
             row.next();)
            pages.append(row.integer(0));
    }
    EXPECT_FALSE(pages.isEmpty());
    QFile file(database);
    EXPECT_TRUE(file.open(QIODevice::ReadWrite));
    for (const qint64 page : std::as_const(pages)) {
        file.seek((page - 1) * size);
        file.write(QByteArray(size, 'x'));
    }
}
