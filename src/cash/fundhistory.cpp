/*
 * Reads the movements of a fund account in pages. A changed wish calls `load`, which starts again
 * from the first page, and a view that scrolls calls `fetchMore`, which appends the next. Both end
 * in `read`, where `m_hasMore` decides between the two and `m_request` tells whether the answer is
 * still wanted.
 */
#include "cash/fundhistory.h"
#include "base/outcome.h"
#include "cash/fundperiod.h"
#include "session/session.h"

static constexpr int pageSize = 100;

FundHistoryRows::FundHistoryRows(QObject *parent) : QAbstractListModel(parent)
{
    connect(this, &FundHistoryRows::wishChanged, this, &FundHistoryRows::load);
}

QHash<int, QByteArray> FundHistoryRows::roleNames() const
{
    return {{Title, "title"}, {Date, "date"}, {Method, "method"}, {Change, "change"}, {Balance, "balance"}};
}

QVariant FundHistoryRows::data(const QModelIndex &index, int role) const
{
    if (!checkIndex(index, CheckIndexOption::IndexIsValid))
        return {};
    const FundMovement &movement = m_history.movements[index.row()];
    switch (role) {
    case Title: {
        const QString type = qtTrId(documentTypeLabelKey(movement.type).toUtf8().constData());
        // Only some movements have a number; the others show the type alone.
        return movement.number ? QStringLiteral("%1  %2").arg(type).arg(*movement.number) : type;
    }
    case Date: return movement.submittedAt;
    case Method: return qtTrId(movement.method.toUtf8().constData());
    case Change: return movement.change;
    case Balance: return movement.balance;
    default: return {};
    }
}

/// The old rows stay until the new ones are there.
void FundHistoryRows::load()
{
    // Replacing the object destroys the old one, which empties the `QPointer` held by a reading
    // under way, so its late answer is dropped.
    m_request = std::make_unique<QObject>();
    // Makes `read` begin with the first page, and keeps views from fetching more until that has
    // come.
    m_hasMore = false;
    if (!m_accountId.isEmpty() && Session::instance()->hasPermission(PermissionKey::canShowFundHistory))
        launch(read());
}

void FundHistoryRows::fetchMore(const QModelIndex &parent)
{
    if (canFetchMore(parent))
        launch(read());
}

QCoro::Task<> FundHistoryRows::read()
{
    const QPointer request = m_request.get();
    const bool goesOn = m_hasMore;
    // The next page continues after this movement. The list cannot be empty here, since
    // `m_hasMore` is only set after a full page.
    const std::optional<FundMovement> last = goesOn ? std::optional(m_history.movements.last()) : std::nullopt;
    const auto order = m_isNewestFirst ? FundOrder::NewestFirst : FundOrder::OldestFirst;
    m_isReading = true;
    // Everything the worker needs is copied into the lambda, so it touches no member from another
    // thread.
    const QFuture<FundHistory> reading = Session::instance()->worker().readOnDatabaseWorker(
        [=, account = m_accountId, period = fundPeriod(m_period)](DatabaseService &db) {
            return readFundHistory(db, account, period, order, last, pageSize);
        },
        request);
    const Outcome<FundHistory> page = co_await outcomeOf(reading);
    // The request also goes when the model is destroyed, so this check must come before any member
    // is used.
    if (!request)
        co_return;
    m_isReading = false;
    m_error = page.error;
    const QList<FundMovement> &movements = page.value.movements;
    // A full page suggests more. 250 movements come as 100, 100 and 50; with exactly 200 a third,
    // empty page ends it, which is why empty pages are skipped below.
    m_hasMore = movements.size() == pageSize;
    if (!goesOn) {
        beginResetModel();
        m_history = page.value;
        endResetModel();
    } else if (!movements.isEmpty()) {
        // With 100 rows present and 50 new ones, rows 100 to 149 are announced.
        beginInsertRows({}, count(), count() + int(movements.size()) - 1);
        m_history.movements += movements;
        endInsertRows();
    }
    m_isReady = true;
    emit loaded();
}
