#pragma once
#include "base/flow.h"
#include "ledger/balances.h"
#include <QAbstractListModel>
#include <QVariantMap>
#include <memory>
#include <qqmlintegration.h>

/// What vouchers did to a fund account in a period, read a page at a time as a view comes to see it.
class FundHistoryRows : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString accountId MEMBER m_accountId NOTIFY wishChanged)
    Q_PROPERTY(QVariantMap period MEMBER m_period NOTIFY wishChanged) ///< `from` and `to`, or the record of a `shift`; empty for all
    Q_PROPERTY(bool newestFirst MEMBER m_isNewestFirst NOTIFY wishChanged)
    Q_PROPERTY(double initial READ initial NOTIFY loaded) ///< what was there at the start of the period
    Q_PROPERTY(bool ready MEMBER m_isReady NOTIFY loaded)
    Q_PROPERTY(int count READ count NOTIFY loaded) ///< of the rows that are there
    Q_PROPERTY(QString error MEMBER m_error NOTIFY loaded)
public:
    explicit FundHistoryRows(QObject *parent = nullptr);

    double initial() const { return m_history.initial; }
    int count() const { return int(m_history.movements.size()); }
    Q_INVOKABLE void load();

    int rowCount(const QModelIndex &parent = {}) const override { return parent.isValid() ? 0 : count(); }
    QHash<int, QByteArray> roleNames() const override;
    QVariant data(const QModelIndex &index, int role) const override;
    bool canFetchMore(const QModelIndex &parent) const override { return !parent.isValid() && m_hasMore && !m_isReading; }
    void fetchMore(const QModelIndex &parent) override;

signals:
    void wishChanged();
    void loaded();

private:
    enum Role { Title = Qt::UserRole, Date, Method, Change, Balance };
    QCoro::Task<> read();

    QString m_accountId;
    QVariantMap m_period;
    bool m_isNewestFirst = false;
    FundHistory m_history;
    QString m_error;
    bool m_isReady = false, m_hasMore = false, m_isReading = false;
    std::unique_ptr<QObject> m_request; ///< what a newer one replaces is no longer read
};
