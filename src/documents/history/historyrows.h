#pragma once
#include "base/flow.h"
#include "base/outcome.h"
#include <QAbstractListModel>
#include <QVariantMap>
#include <memory>
#include <qqmlintegration.h>

/// How something came about in a period, movement by movement, read a page at a time as a view comes to see it. `HistoryDialog` shows it.
class HistoryRows : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("of what")
    Q_PROPERTY(QVariantMap period MEMBER m_period NOTIFY wishChanged) ///< as `HistoryPeriodDialog` answers it; empty for all time
    Q_PROPERTY(bool newestFirst MEMBER m_isNewestFirst NOTIFY wishChanged)
    Q_PROPERTY(QVariant initial READ initial NOTIFY loaded) ///< what was there at the start of the period, for those who may know it
    Q_PROPERTY(bool ready MEMBER m_isReady NOTIFY loaded)
    Q_PROPERTY(int count READ count NOTIFY loaded) ///< of the rows that are there
    Q_PROPERTY(QString error MEMBER m_error NOTIFY loaded)
public:
    explicit HistoryRows(QObject *parent = nullptr);

    virtual QVariant initial() const = 0;
    virtual int count() const = 0;
    Q_INVOKABLE void load();

    int rowCount(const QModelIndex &parent = {}) const override { return parent.isValid() ? 0 : count(); }
    bool canFetchMore(const QModelIndex &parent) const override { return !parent.isValid() && m_hasMore && !m_isReading; }
    void fetchMore(const QModelIndex &parent) override;

signals:
    void wishChanged();
    void loaded();

protected:
    static constexpr int pageSize = 100;
    virtual bool mayRead() const = 0; ///< whether it is known of what, and the user may see it
    virtual QCoro::Task<> read() = 0; ///< `readInto` what the rows are

    /// Reads the first page, or the next one. `History` has what was there `initial`ly and the `movements`; `readPage` gives the page behind
    /// a movement, and gives up when the object has gone.
    template <class History, class ReadPage> QCoro::Task<> readInto(History &history, ReadPage readPage)
    {
        const QPointer request = m_request.get();
        const bool goesOn = m_hasMore;
        m_isReading = true;
        const auto last = goesOn ? std::optional(history.movements.last()) : std::nullopt;
        const Outcome<History> page = co_await outcomeOf(readPage(last, request.data()));
        if (!request)
            co_return;
        m_isReading = false;
        m_error = page.error;
        const auto &movements = page.value.movements;
        m_hasMore = movements.size() == pageSize;
        if (!goesOn) {
            beginResetModel();
            history = page.value;
            endResetModel();
        } else if (!movements.isEmpty()) {
            beginInsertRows({}, count(), count() + int(movements.size()) - 1);
            history.movements += movements;
            endInsertRows();
        }
        m_isReady = true;
        emit loaded();
    }

    QVariantMap m_period;
    bool m_isNewestFirst = false;

private:
    QString m_error;
    bool m_isReady = false, m_hasMore = false, m_isReading = false;
    std::unique_ptr<QObject> m_request; ///< what a newer one replaces is no longer read
};
