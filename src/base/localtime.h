#pragma once
#include <QDateTime>

/// A time of a day on the local clock. Where that has skipped it, as in the first hour of summer time, it is as much later: to Qt such
/// times are no times, but shops have stored them, on a machine that had another zone or didn't know of its summer time yet.
QDateTime localTime(const QDate &date, const QTime &time);
