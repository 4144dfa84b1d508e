#include "cash/accounts/fundhistory.h"
#include "cash/accounts/fundperiod.h"
#include "session/session.h"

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
        return movement.number ? QStringLiteral("%1  %2").arg(type).arg(*movement.number) : type;
    }
    case Date: return movement.submittedAt;
    case Method: return qtTrId(movement.method.toUtf8().constData());
    case Change: return movement.change;
    case Balance: return showsBalance() ? movement.balance : QVariant();
    default: return {};
    }
}

bool FundHistoryRows::showsBalance() { return Session::instance()->hasPermission(PermissionKey::canShowFundBalance); }

bool FundHistoryRows::mayRead() const
{
    return !m_accountId.isEmpty() && Session::instance()->hasPermission(PermissionKey::canShowFundHistory);
}

QCoro::Task<> FundHistoryRows::read()
{
    const auto order = m_isNewestFirst ? FundOrder::NewestFirst : FundOrder::OldestFirst;
    return readInto(m_history, [=, account = m_accountId, period = fundPeriod(m_period)](const std::optional<FundMovement> &last,
                                                                                         const QObject *request) {
        return Session::instance()->worker().readOnDatabaseWorker(
            [=](DatabaseService &db) { return readFundHistory(db, account, period, order, last, pageSize); }, request);
    });
}
