#pragma once

#include <QByteArray>

class DatabaseService;

// Tables for the sums that the ledger carries forward, and the triggers that take away those that a change has made wrong. All of it
// is a cache: whatever is missing comes again. The triggers lie in the file, so that they also watch other programs that write to it.

/// Raise this when the same documents come to another stock or balance than before: then the sums of older versions go.
inline constexpr int carriedSumsVersion = 1;

/// Makes them. When any part isn't as this program made it, also the sums are gone: nobody has watched over them.
void bringCarriedSumsUpToDate(DatabaseService &db);
/// Makes them anew where the file is damaged in them, with sums and all. False when they are whole.
bool replaceDamagedSums(DatabaseService &db);
/// Before tables are made anew, or emptied, which row by row would take minutes.
void dropCarriedSums(DatabaseService &db);
/// Whether a table is one of theirs.
bool isOfCarriedSums(const QByteArray &table);
