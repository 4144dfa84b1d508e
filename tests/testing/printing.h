#pragma once
#include <QString>
#include <ostream>

// Failed comparisons show texts, not bytes.
inline void PrintTo(const QString &text, std::ostream *out) { *out << '"' << text.toStdString() << '"'; }
inline void PrintTo(const QByteArray &text, std::ostream *out) { *out << '"' << text.toStdString() << '"'; }
