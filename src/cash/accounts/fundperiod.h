#pragma once
#include "ledger/balances.h"
#include "records/recordjson.h"
#include <QVariantMap>

/// A period as `HistoryPeriodDialog` answers it. A shift counts by its own rule, whatever its bounds are said to be.
inline ConfirmedIn fundPeriod(const QVariantMap &period)
{
    const QString shiftEnd = period.value(QStringLiteral("shift")).toMap().value(QStringLiteral("endDate")).toString();
    if (!shiftEnd.isEmpty())
        return {.shiftEnd = parseDateTimeText(shiftEnd)};
    return {period.value(QStringLiteral("from")).toDateTime(), period.value(QStringLiteral("to")).toDateTime()};
}
