#include "base/localtime.h"

QDateTime localTime(const QDate &date, const QTime &time)
{
    const QDateTime local(date, time);
    return local.isValid() ? local : QDateTime::fromMSecsSinceEpoch(local.toMSecsSinceEpoch());
}
