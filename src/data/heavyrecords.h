#pragma once
#include "data/writerecords.h"
#include "records/catalogue.h"
#include "records/clients.h"

// Reading and writing one of these kinds costs the compiler seconds. heavyrecords.cpp does it once for all files that include this.

#define RECORD_FUNCTIONS(template_, Record)                                                                                                \
    template_ QList<Record> readRecords<Record>(DatabaseService &, const QByteArray &);                                                    \
    template_ QList<Record> readByIds<Record>(DatabaseService &, const QStringList &);                                                     \
    template_ std::optional<Record> readById<Record>(DatabaseService &, const QString &);                                                  \
    template_ void readRelations<Record>(DatabaseService &, QList<Record> &);                                                              \
    template_ Record insertRecord<Record>(DatabaseService &, Record, const char *, const QString &);                                       \
    template_ std::optional<Record> readBack<Record>(DatabaseService &, const Record &);                                                   \
    template_ void writeChanges<Record>(DatabaseService &, Record &, const Record &);                                                      \
    template_ Record updateRecord<Record>(DatabaseService &, Record);                                                                      \
    template_ Record withChanges<Record>(Record, const Record &, const Record &);                                                          \
    template_ void deleteRecord<Record>(DatabaseService &, const QString &);                                                               \
    template_ std::optional<Record> removeRecord<Record>(DatabaseService &, const Record &);

RECORD_FUNCTIONS(extern template, Item)
RECORD_FUNCTIONS(extern template, Client)
