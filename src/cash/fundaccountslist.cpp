#include "cash/fundaccountslist.h"
#include "base/numbers.h"
#include "base/outcome.h"

FundAccountsList::FundAccountsList(const FundAccountsRepository &accounts, const RecordKind &kind)
    : ListHolder(accounts, kind), m_accounts(accounts)
{
    connect(this, &RecordList::rightsChanged, this, [this] {
        m_balances.reset();
        if (m_loaded)
            launch(loadBalances());
    });
}

QHash<int, QByteArray> FundAccountsList::roleNames() const
{
    QHash<int, QByteArray> names = ListHolder::roleNames();
    names.insert(
        {{Balance, "balance"}, {BalanceError, "balanceError"}, {BalancePlaces, "balancePlaces"}, {BalanceDecimals, "balanceDecimals"}});
    return names;
}

QVariant FundAccountsList::data(const QModelIndex &index, int role) const
{
    switch (role) {
    case Balance: return m_balances && index.isValid() ? m_balances->value(rows()[index.row()].id) : QVariant();
    case BalanceError: return m_balanceError;
    case BalancePlaces: return m_places;
    case BalanceDecimals: return m_decimals;
    default: return ListHolder::data(index, role);
    }
}

void FundAccountsList::load()
{
    ListHolder::load();
    launch(loadBalances());
}

QCoro::Task<> FundAccountsList::loadBalances()
{
    if (!isAllowed(QStringLiteral("canShowFundBalance")))
        co_return;
    const QPointer self = this;
    const QFuture<QHash<QString, double>> reading = m_accounts.balances();
    const auto [balances, error] = co_await outcomeOf(reading);
    if (!self)
        co_return;
    m_balances = error.isEmpty() ? std::optional(balances) : std::nullopt;
    m_balanceError = error;
    m_places = 1;
    m_decimals = 0;
    for (const double balance : balances) {
        const QString text = formatNumberTrimmed(balance);
        m_places = std::max(m_places, int(text.section(u'.', 0, 0).size()));
        m_decimals = std::max(m_decimals, int(text.section(u'.', 1).size()));
    }
    if (const int count = rowCount())
        emit dataChanged(index(0), index(count - 1), {Balance, BalanceError, BalancePlaces, BalanceDecimals});
}
