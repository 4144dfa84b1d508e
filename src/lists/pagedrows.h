#pragma once
#include "lists/rowsquery.h"
#include <QAbstractListModel>
#include <QCoroTask>
#include <QFuture>
#include <QSet>
#include <QVariantMap>

/// The rows of a large table that one view has come to see, read a page at a time. More are on their way before the view reaches
/// the first or the last of them. `PagedRowsOf` adds the kind.
class PagedRows : public QAbstractListModel
{
    Q_OBJECT
public:
    using QAbstractListModel::QAbstractListModel;

    /// Shows other rows, from the first one on. The old ones stay until those are there.
    void search(const QVariantMap &where, const QString &text);
    /// These end with `reached`.
    void goToFirst() { go({RowsRequest::First}); }
    void goToLast() { go({RowsRequest::Last}); }
    void goTo(const QString &id) { go({RowsRequest::Around, id}); }
    /// Records with these ids, or without ids any, may have come, changed or gone.
    void readAgain(const QStringList &ids = {});

    /// The ids of all that a view with these conditions and this search can show, in no order.
    virtual QFuture<QStringList> allIds(const QVariantMap &where, const QString &text) const = 0;
    virtual QString idAt(int row) const = 0;
    virtual int rowOf(const QString &id) const = 0; ///< -1 when it isn't there

    bool loaded() const { return m_shown >= 0; } ///< there was an answer, so that no row means none
    bool isSearching() const { return m_shown != m_search && m_error.isEmpty(); } ///< the rows are still those of another search
    QString error() const { return m_error; }    ///< why the last reading failed

signals:
    void stateChanged();
    void reached(int row); ///< -1 when no row here is the one that was asked for

protected:
    /// Reads what is asked for and shows it, if `search` is still the number of the latest one then.
    virtual QCoro::Task<> fulfil(RowsRequest request, int search) = 0;
    /// A view reads this row, and will soon read those beside it.
    void noteSeen(int row) const;
    /// How far the rows reach that are about to come. A view may need more as soon as it reads them.
    void setEdges(const FoundRows &found, RowsRequest::Part part);
    void noteShown(); ///< once they are there
    /// Goes with the latest search: what is read for an older one is given up then.
    const QObject *readingMark() const { return m_readingMark.get(); }

    QVariantMap m_where;
    QString m_text;
    int m_search = 0;         ///< counts, so that answers to an older one are dropped
    QSet<QString> m_outdated; ///< of the rows that are there

private:
    void go(const RowsRequest &request);
    bool reach(const RowsRequest &request);
    void work() const;
    std::optional<RowsRequest> nextRequest();
    QCoro::Task<> doWork();

    std::unique_ptr<QObject> m_readingMark = std::make_unique<QObject>();
    int m_shown = -1;        ///< the search whose rows are there
    RowPlace m_begin, m_end; ///< of the rows that are there; see `RowsRequest`
    bool m_isOutdated = false;
    std::optional<RowsRequest> m_goal;
    mutable bool m_needsBefore = false, m_needsBehind = false, m_isWorking = false;
    QString m_error;
};
