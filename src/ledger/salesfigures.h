#pragma once
#include "ledger/figures.h"
#include "ledger/shifts.h"
#include "records/cash.h"
#include <QList>
#include <limits>

// The figures of the dashboard. They run on a thread of the database, inside a task. `period` is a filter that names a shift or a time.

struct SalesChartPoint
{
    QDateTime time;   ///< the start of an hour
    double value = 0; ///< sold in it; negative when more came back
};

struct SalesSummary
{
    double netTotal = 0, profit = 0;
    double margin = std::numeric_limits<double>::infinity(); ///< in percent of the goods' cost; infinite without one
    int documentsCount = 0;
    QList<SalesChartPoint> points; ///< of the hours with documents, in their order
};
SalesSummary readSalesSummary(DatabaseService &db, const DocumentFilter &period);

struct TopProductEntry
{
    QString itemId, name;
    double quantity = 0, netTotal = 0;
};
/// The ten items that brought in most, with their share of the bills' discounts.
QList<TopProductEntry> readTopProducts(DatabaseService &db, const DocumentFilter &period);

/// What the confirmed vouchers of the expenses of a period paid.
double readTotalExpenses(DatabaseService &db, const DocumentFilter &period);

/// What a user has done in a period: the documents they made, what their confirmed sales earned and what their expenses cost.
struct UserFigures
{
    int documentsCount = 0;
    double profit = 0, expenses = 0;
    bool operator==(const UserFigures &) const = default;
};
UserFigures readUserFigures(DatabaseService &db, const QString &userId, const QDateTime &from, const QDateTime &to);

struct CashBalanceEntry
{
    QString title;
    double balance = 0;
};
/// Of every fund account.
QList<CashBalanceEntry> readCashBalances(DatabaseService &db);

/// What the figures of the dashboard are about. A shift runs from the end of the one before it to its own.
struct DashboardPeriod
{
    enum Kind { CurrentShift, ClosedShift, CustomRange } kind = CurrentShift;
    Shift shift;        ///< the closed one
    QDateTime from, to; ///< of the custom range
    bool operator==(const DashboardPeriod &) const = default;

    DocumentFilter filter(const QDateTime &now = QDateTime::currentDateTime()) const
    {
        return kind == CustomRange ? confirmedDocuments({}, from, to) : documentsOfShift(kind == ClosedShift ? shift.endDate : now);
    }
};

PeriodBounds readPeriodBounds(DatabaseService &db, const DashboardPeriod &period, const QDateTime &now = QDateTime::currentDateTime());
