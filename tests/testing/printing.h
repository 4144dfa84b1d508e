#pragma once
#include "records/recordjson.h"
#include <QString>
#include <ostream>

// Failed comparisons show texts and records, not bytes.
inline void PrintTo(const QString &text, std::ostream *out) { *out << '"' << text.toStdString() << '"'; }
inline void PrintTo(const QByteArray &text, std::ostream *out) { *out << '"' << text.toStdString() << '"'; }
template <HasFields Record> void PrintTo(const Record &record, std::ostream *out) { *out << toJson(record).toText().toStdString(); }
