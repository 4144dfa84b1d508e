#include "dashboardholder.h"
#include "base/outcome.h"
#include "ledger/stock.h"
#include "session/session.h"
#include <QCoroFuture>

static const QStringList figureNames{"sales", "expenses", "topProducts", "cashBalances", "lowStock"};

static QVariant valueOf(double figure) { return figure; }

static QVariantMap valueOf(const TopProductEntry &entry)
{
    return {{"name", entry.name}, {"quantity", entry.quantity}, {"netTotal", entry.netTotal}};
}
static QVariantMap valueOf(const CashBalanceEntry &entry) { return {{"title", entry.title}, {"balance", entry.balance}}; }
static QVariantMap valueOf(const LowStockEntry &entry)
{
    return {{"name", entry.name}, {"quantity", entry.quantity}, {"minimum", entry.minimum}};
}

/// A shop may lack thousands of things: the first hundred are enough to look at.
template <class Entry> static QVariantList valueOf(const QList<Entry> &entries)
{
    QVariantList rows;
    for (const Entry &entry : entries.first(std::min<qsizetype>(entries.size(), 100)))
        rows.append(valueOf(entry));
    return rows;
}

static QVariantMap valueOf(const SalesSummary &sales)
{
    QVariantMap figures{{"netTotal", sales.netTotal}, {"documentsCount", sales.documentsCount}};
    if (Session::instance()->hasPermission(PermissionKey::canShowProfitsReports))
        figures.insert({{"profit", sales.profit}, {"margin", sales.margin}});
    return figures;
}

DashboardHolder::DashboardHolder(QObject *parent) : QObject(parent) { clear(); }

void DashboardHolder::clear()
{
    for (const QString &name : figureNames)
        m_figures.insert(name, QVariantMap());
}

QVariantMap DashboardHolder::period() const
{
    switch (m_period.kind) {
    case DashboardPeriod::CustomRange: return {{"from", m_period.from}, {"to", m_period.to}};
    case DashboardPeriod::ClosedShift: return {{"shift", toJson(m_period.shift).toVariant()}};
    case DashboardPeriod::CurrentShift: break;
    }
    return {};
}

void DashboardHolder::setPeriod(const QVariantMap &period)
{
    m_period = {};
    if (period.contains("shift"))
        m_period = {DashboardPeriod::ClosedShift, fromJson<Shift>(Json::fromVariant(period["shift"]))};
    else if (!period.isEmpty())
        m_period = {DashboardPeriod::CustomRange, {}, period.value("from").toDateTime(), period.value("to").toDateTime()};
    emit periodChanged();
    clear();
    load();
}

QCoro::Task<> DashboardHolder::doLoad()
{
    m_request = std::make_unique<QObject>();
    const QObject *request = m_request.get();
    Session &session = *Session::instance();
    if (!session.hasPermission(PermissionKey::canShowDashboard))
        co_return;
    const auto read = [&](auto task) { return session.worker().readOnDatabaseWorker(std::move(task), request); };

    const auto [bounds, error] =
        co_await whileAlive(request, outcomeOf(read([period = m_period](DatabaseService &db) { return readPeriodBounds(db, period); })));
    m_bounds = bounds;
    m_error = error;
    emit loaded();
    if (!error.isEmpty())
        co_return;
    const DocumentFilter period = m_period.filter(bounds.to);
    launch(show("sales", read([=](DatabaseService &db) { return readSalesSummary(db, period); })));
    if (session.hasPermission(PermissionKey::canShowFundBalance))
        launch(show("cashBalances", read([](DatabaseService &db) { return readCashBalances(db); })));
    launch(show("topProducts", read([=](DatabaseService &db) { return readTopProducts(db, period); })));
    if (session.hasPermission(PermissionKey::canShowExpensesValue))
        launch(show("expenses", read([=](DatabaseService &db) { return readTotalExpenses(db, period); })));
    if (session.hasPermission(PermissionKey::canShowQuantities))
        launch(show("lowStock", read([inventory = session.settings().defaultInventory](DatabaseService &db) {
                        return inventory.isEmpty() ? QList<LowStockEntry>() : readLowStock(db, inventory);
                    })));
}

template <class Result> QCoro::Task<> DashboardHolder::show(QString name, QFuture<Result> reading)
{
    const auto [result, error] = co_await whileAlive(m_request.get(), outcomeOf(reading));
    QVariantMap figure;
    if (!error.isEmpty()) {
        figure.insert("error", error);
    } else {
        if constexpr (std::is_same_v<Result, SalesSummary>)
            m_hours.show(result.points);
        figure.insert("value", valueOf(result));
        if constexpr (requires { result.size(); })
            figure.insert("count", result.size());
    }
    m_figures.insert(name, figure);
}
