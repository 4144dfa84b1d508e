#pragma once
#include "base/flow.h"
#include "dashboard/saleshours.h"
#include <QFuture>
#include <QObject>
#include <QQmlPropertyMap>
#include <memory>
#include <qqmlintegration.h>

/// The figures of the dashboard for a period. Each arrives on its own, as an object with its `value`, of a list also the
/// `count` of all its entries, or with the `error` that kept
/// it away. Until then the one before it stands, unless that was of another period.
class DashboardHolder : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    /// `from` and `to` of a custom range, or the record of a closed `shift`; empty for the current one.
    Q_PROPERTY(QVariantMap period READ period WRITE setPeriod NOTIFY periodChanged)
    Q_PROPERTY(QVariant from READ from NOTIFY loaded)      ///< of the figures that are shown; null when they begin with the first document
    Q_PROPERTY(QVariant to READ to NOTIFY loaded)          ///< null until the period is known
    Q_PROPERTY(QString error MEMBER m_error NOTIFY loaded) ///< why it is not
    /// `sales`, `expenses`, `topProducts`, `cashBalances` and `lowStock`. Those that the user may not know never come.
    Q_PROPERTY(QVariant figures READ figures CONSTANT)
    Q_PROPERTY(QVariant hours READ hours CONSTANT) ///< `SalesHours`
public:
    explicit DashboardHolder(QObject *parent = nullptr);

    QVariantMap period() const;
    void setPeriod(const QVariantMap &period);
    QVariant from() const { return m_bounds.from.isValid() ? m_bounds.from : QVariant(); }
    QVariant to() const { return m_bounds.to.isValid() ? m_bounds.to : QVariant(); }
    QVariant figures() { return QVariant::fromValue<QObject *>(&m_figures); }

    QVariant hours() { return QVariant::fromValue<QObject *>(&m_hours); }

    Q_INVOKABLE void load() { launch(doLoad()); }

signals:
    void periodChanged();
    void loaded();

private:
    QCoro::Task<> doLoad();
    template <class Result> QCoro::Task<> show(QString name, QFuture<Result> reading);
    void clear();

    DashboardPeriod m_period;
    PeriodBounds m_bounds;
    QString m_error;
    QQmlPropertyMap m_figures;
    SalesHours m_hours;
    std::unique_ptr<QObject> m_request; ///< what a newer one replaces is no longer read
};
