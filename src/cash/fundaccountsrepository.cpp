#include "cash/fundaccountsrepository.h"

/// Bills count through the vouchers that pay them.
static QHash<QString, double> readBalances(DatabaseService &db)
{
    QHash<QString, double> balances;
    Statement sum = db.selectWithArguments("SELECT Documents.type, Payments.fundAccount, Documents.toFundAccount, SUM(Payments.value) "
                                           "FROM Payments JOIN Documents ON Payments.voucherId = Documents.id "
                                           "WHERE Documents.submittedAt IS NOT NULL AND Documents.deletedAt IS NULL "
                                           "AND Documents.type IN ('PaymentIn', 'PaymentOut', 'MoneyTransfer') GROUP BY 1, 2, 3");
    while (sum.next()) {
        const QString type = sum.text(0);
        const double value = sum.real(3);
        balances[sum.text(1)] += type == u"PaymentIn" ? value : -value;
        if (type == u"MoneyTransfer")
            balances[sum.text(2)] += value;
    }
    return balances;
}

QFuture<QHash<QString, double>> FundAccountsRepository::balances() const
{
    return worker().runOnDatabaseWorker(readBalances);
}
