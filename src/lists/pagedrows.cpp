#include "lists/pagedrows.h"
#include "base/failure.h"
#include "base/flow.h"
#include <QPointer>

/// Rows from the edge at which the next page is read: a screenful and more.
static constexpr int margin = 40;

void PagedRows::search(const QVariantMap &where, const QString &text)
{
    m_where = where;
    m_text = text;
    ++m_search;
    m_readingMark = std::make_unique<QObject>();
    m_goal = RowsRequest{RowsRequest::First};
    work();
}

void PagedRows::readAgain(const QStringList &ids)
{
    m_isOutdated = true;
    for (const QString &id : ids)
        m_outdated.insert(id);
    for (int row = rowCount(); ids.isEmpty() && row-- > 0;)
        m_outdated.insert(idAt(row));
    work();
}

void PagedRows::noteSeen(int row) const
{
    if (row < margin && !m_begin.isEmpty())
        m_needsBefore = true;
    else if (row >= rowCount() - margin && !m_end.isEmpty())
        m_needsBehind = true;
    else
        return;
    work();
}

void PagedRows::go(const RowsRequest &request)
{
    if (!m_isOutdated && reach(request))
        return;
    m_goal = request;
    work();
}

/// Goes to a row that is there already.
bool PagedRows::reach(const RowsRequest &request)
{
    if (m_shown != m_search)
        return false;
    int row = -1;
    if (request.part == RowsRequest::Around)
        row = rowOf(request.id);
    else if (request.part == RowsRequest::First ? m_begin.isEmpty() : m_end.isEmpty())
        row = request.part == RowsRequest::First ? 0 : rowCount() - 1;
    if (row >= 0)
        emit reached(row);
    return row >= 0;
}

/// Starts the reading later, so that what is asked for in one go is read once.
void PagedRows::work() const
{
    if (m_isWorking)
        return;
    m_isWorking = true;
    const auto self = const_cast<PagedRows *>(this); // a view that reads a row is what makes more of them come
    QMetaObject::invokeMethod(
        self, [self] { launch(self->doWork()); }, Qt::QueuedConnection);
}

std::optional<RowsRequest> PagedRows::nextRequest()
{
    const auto beside = [this](RowsRequest::Part part) { return RowsRequest{part, {}, m_begin, m_end, rowCount()}; };
    if (m_shown == m_search && m_isOutdated) {
        m_isOutdated = false;
        return beside(RowsRequest::Again);
    }
    if (const std::optional<RowsRequest> goal = std::exchange(m_goal, {}); goal && !reach(*goal)) {
        m_isOutdated = false; // what is read from now on is new
        m_outdated.clear();
        return goal;
    }
    if (m_shown != m_search)
        return RowsRequest{RowsRequest::First};
    if (std::exchange(m_needsBehind, false) && !m_end.isEmpty())
        return beside(RowsRequest::Behind);
    if (std::exchange(m_needsBefore, false) && !m_begin.isEmpty())
        return beside(RowsRequest::Before);
    return {};
}

QCoro::Task<> PagedRows::doWork()
{
    const QPointer self = this;
    QString error;
    while (const std::optional<RowsRequest> request = nextRequest()) {
        const int search = m_search;
        error.clear();
        try {
            co_await fulfil(*request, search);
        } catch (const std::exception &e) {
            reportError(e);
            if (!dynamic_cast<const GivenUp *>(&e))
                error = messageOf(e);
        }
        if (!self)
            co_return;
        if (!error.isEmpty() && search == m_search)
            break; // until somebody asks again
    }
    m_isWorking = false;
    if (m_error != error) {
        m_error = error;
        emit stateChanged();
    }
}

void PagedRows::setEdges(const FoundRows &found, RowsRequest::Part part)
{
    if (part != RowsRequest::Behind)
        m_begin = found.begin;
    if (part != RowsRequest::Before)
        m_end = found.end;
}

void PagedRows::noteShown()
{
    if (rowCount() < margin) { // no view would ask
        m_needsBehind = !m_end.isEmpty();
        m_needsBefore = !m_begin.isEmpty();
    }
    if (m_shown != m_search) {
        m_shown = m_search;
        emit stateChanged();
    }
}
