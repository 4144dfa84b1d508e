#include "dashboardholder.h"
#include "ledger/stock.h"
#include "session/session.h"
#include <QCoroFuture>

static const QStringList figureNames{"sales", "expenses", "topProducts", "cashBalances", "lowStock"};

static QVariant toVariant(double figure) { return figure; }

static QVariantMap toVariant(const SalesChartPoint &point) { return {{"time", point.time}, {"value", point.value}}; }
static QVariantMap toVariant(const TopProductEntry &entry) { return {{"name", entry.name}, {"quantity", entry.quantity}, {"netTotal", entry.netTotal}}; }
static QVariantMap toVariant(const CashBalanceEntry &entry) { return {{"title", entry.title}, {"balance", entry.balance}}; }
static QVariantMap toVariant(const LowStockEntry &entry) { return {{"name", entry.name}, {"quantity", entry.quantity}, {"minimum", entry.minimum}}; }

template <class Entry>
static QVariantList toVariant(const QList<Entry> &entries)
{
    QVariantList rows;
    for (const Entry &entry : entries)
        rows.append(toVariant(entry));
    return rows;
}

/// With the hours of a day in which nothing was sold between those in which something was.
static QList<SalesChartPoint> withQuietHours(const QList<SalesChartPoint> &points)
{
    QList<SalesChartPoint> all;
    for (const SalesChartPoint &point : points) {
        while (!all.isEmpty() && all.last().time.date() == point.time.date() && all.last().time.addSecs(3600) < point.time)
            all.append({all.last().time.addSecs(3600), 0});
        all.append(point);
    }
    return all;
}

static QVariantMap toVariant(const SalesSummary &sales)
{
    return {{"netTotal", sales.netTotal}, {"profit", sales.profit}, {"margin", sales.margin}, {"documentsCount", sales.documentsCount},
            {"points", toVariant(withQuietHours(sales.points))}};
}

DashboardHolder::DashboardHolder(QObject *parent) : QObject(parent) { clear(); }

void DashboardHolder::clear()
{
    for (const QString &name : figureNames)
        m_figures.insert(name, QVariantMap());
}

QVariantMap DashboardHolder::period() const
{
    return m_period.kind == DashboardPeriod::CustomRange ? QVariantMap{{"from", m_period.from}, {"to", m_period.to}} : QVariantMap();
}

void DashboardHolder::setPeriod(const QVariantMap &period)
{
    m_period = {};
    if (!period.isEmpty())
        m_period = {DashboardPeriod::CustomRange, {}, period.value("from").toDateTime(), period.value("to").toDateTime()};
    emit periodChanged();
    clear();
    load();
}

QCoro::Task<> DashboardHolder::doLoad()
{
    m_request = std::make_unique<QObject>();
    const QPointer request = m_request.get();
    Session &session = *Session::instance();
    const auto read = [&](auto task) { return session.worker().readOnDatabaseWorker(std::move(task), request); };

    const auto reading = read([period = m_period](DatabaseService &db) { return readPeriodBounds(db, period); });
    PeriodBounds bounds;
    QString error;
    try {
        bounds = co_await reading;
    } catch (const std::exception &e) {
        error = messageOf(e);
    }
    if (!request)
        co_return;
    m_bounds = bounds;
    m_error = error;
    emit loaded();
    if (!error.isEmpty())
        co_return;
    launch(show("sales", read([=](DatabaseService &db) { return readSalesSummary(db, bounds.from, bounds.to); })));
    launch(show("cashBalances", read([](DatabaseService &db) { return readCashBalances(db); })));
    launch(show("topProducts", read([=](DatabaseService &db) { return readTopProducts(db, bounds.from, bounds.to); })));
    launch(show("expenses", read([=](DatabaseService &db) { return readTotalExpenses(db, bounds.from, bounds.to); })));
    launch(show("lowStock", read([inventory = session.settings().defaultInventory](DatabaseService &db) {
        return inventory.isEmpty() ? QList<LowStockEntry>() : readLowStock(db, inventory);
    })));
}

template <class Result>
QCoro::Task<> DashboardHolder::show(QString name, QFuture<Result> reading)
{
    const QPointer request = m_request.get();
    QVariantMap figure;
    try {
        const Result result = co_await reading;
        figure.insert("value", toVariant(result));
    } catch (const std::exception &e) {
        figure.insert("error", messageOf(e));
    }
    if (request)
        m_figures.insert(name, figure);
}
