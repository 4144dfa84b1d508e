#include "ledger/balances.h"
#include "data/columns.h"
#include "ledger/ledgersql.h"
#include "records/money.h"

static QHash<QString, double> balances(Statement row)
{
    QHash<QString, double> found;
    while (row.next())
        found.insert(row.text(0), toAmount(row.real(1)));
    return found;
}

/// What documents do to the balances of their clients, as `changes`. ?1 is the last moment that counts.
static QByteArray clientChangesSql(const QByteArray &clients)
{
    const QByteArray where = " WHERE " + QByteArray(countsSql) + " AND " + clients +
                             " AND (?1 IS NULL OR d.submittedAt <= ?1) AND +d.type IN "; // the plus leaves the index to the clients
    return "WITH bills AS (SELECT d.id, d.client, d.submittedAt, " + signSql(&DocumentRules::clientSign) + " AS sign, d.discount, " +
           amountSql("total(" + lineNetSql() + ")") +
           " AS subtotal"
           " FROM Documents d LEFT JOIN DocumentItems l ON l.documentId = d.id " +
           priceOfLineSql + where + typesSql(&DocumentRules::isBill) +
           " GROUP BY d.id), changes AS (SELECT id, client, submittedAt, sign * " + amountSql(afterDiscountSql("subtotal", "discount")) +
           " AS change FROM bills UNION ALL SELECT d.id, d.client, d.submittedAt, " + signSql(&DocumentRules::clientSign) +
           " * payment.value FROM Documents d JOIN Payments payment ON payment.voucherId = d.id" + where +
           typesSql(&DocumentRules::isVoucher) + ")";
}
static constexpr char balancesSql[] = " SELECT client, sum(change) FROM changes GROUP BY client";
static constexpr char ofSomeClients[] = "d.client IN (SELECT value FROM json_each(?2))";

QHash<QString, double> readClientBalances(DatabaseService &db, const QStringList &clientIds, const QDateTime &upTo)
{
    static const QByteArray sql = clientChangesSql(ofSomeClients) + balancesSql;
    return balances(db.selectWithArguments(sql, upTo, clientIds));
}

QHash<QString, double> readAllClientBalances(DatabaseService &db, const QDateTime &upTo)
{
    static const QByteArray sql = clientChangesSql("d.client IS NOT NULL") + balancesSql;
    return balances(db.selectWithArguments(sql, upTo));
}

QHash<QString, BalanceChange> readBalanceChanges(DatabaseService &db, const QStringList &clientIds, const QStringList &documentIds)
{
    static const QByteArray sql =
        clientChangesSql(ofSomeClients) +
        " SELECT id, reached - own, reached FROM (SELECT id, sum(change) OVER (PARTITION BY client, submittedAt) AS own,"
        " sum(change) OVER (PARTITION BY client ORDER BY submittedAt) AS reached FROM changes)"
        " WHERE id IN (SELECT value FROM json_each(?3))";
    QHash<QString, BalanceChange> changes;
    for (Statement row = db.selectWithArguments(sql, QDateTime(), clientIds, documentIds); row.next();)
        changes.insert(row.text(0), {toAmount(row.real(1)), toAmount(row.real(2))});
    return changes;
}

int fundSign(const DocumentRules &rules) { return !rules.isVoucher() ? 0 : rules.clientSign > 0 ? +1 : -1; }

/// Every movement of money, as `account`, `change`, `payment` and the document. ?1 to ?3 are the period, ?4 the account where
/// `accounts` is for one.
static QByteArray fundMovementsSql(const QByteArray &from, const QByteArray &to)
{
    static const QByteArray columns = "payment.rowid AS payment, payment.method, d.id AS document, d.type, d.number, d.submittedAt FROM ";
    static const QByteArray period =
        QByteArray(countsSql) +
        " AND (?1 IS NULL OR d.submittedAt >= ?1) AND (?2 IS NULL OR d.submittedAt <= ?2) AND (?3 IS NULL OR d.submittedAt < ?3)";
    static const QByteArray transfers =
        " AND d.type IN " + typesSql([](const DocumentRules &rules) { return rules.party == DocumentParty::FundAccount; });
    return "SELECT payment.fundAccount AS account, " + signSql(fundSign) + " * payment.value AS change, " + columns +
           "Payments payment JOIN Documents d ON d.id = payment.voucherId WHERE " + period + from +
           " UNION ALL SELECT d.toFundAccount, payment.value, " + columns +
           "Documents d JOIN Payments payment ON payment.voucherId = d.id WHERE " + period + transfers + to;
}
static QByteArray movementsOfAccountSql() { return fundMovementsSql(" AND payment.fundAccount IS ?4", " AND d.toFundAccount IS ?4"); }

QHash<QString, double> readFundBalances(DatabaseService &db, const ConfirmedIn &period)
{
    static const QByteArray sql = "SELECT account, sum(change) FROM (" + fundMovementsSql({}, {}) + ") GROUP BY account";
    return balances(db.selectWithArguments(sql, period.from, period.to, period.before));
}

double readFundBalance(DatabaseService &db, const QString &accountId, const ConfirmedIn &period)
{
    static const QByteArray sql = "SELECT total(change) FROM (" + movementsOfAccountSql() + ")";
    Statement row = db.selectWithArguments(sql, period.from, period.to, period.before, accountId);
    row.next();
    return toAmount(row.real(0));
}

FundHistory readFundHistory(DatabaseService &db, const QString &accountId, const QDateTime &from, const QDateTime &to)
{
    static const QByteArray sql = "SELECT document, type, number, submittedAt, m.title, sum(change), max(payment) FROM (" +
                                  movementsOfAccountSql() +
                                  ") LEFT JOIN PaymentMethods m ON m.id = method GROUP BY document ORDER BY submittedAt, document";
    FundHistory history;
    double balance = history.initial = from.isValid() ? readFundBalance(db, accountId, {{}, {}, from}) : 0;
    for (Statement row = db.selectWithArguments(sql, from, to, QString(), accountId); row.next();) {
        FundMovement movement;
        readColumn(row, 0, movement.documentId);
        readColumn(row, 1, movement.type);
        if (!row.isNull(2))
            readColumn(row, 2, movement.number);
        readColumn(row, 3, movement.submittedAt);
        readColumn(row, 4, movement.method);
        movement.change = toAmount(row.real(5));
        movement.balance = balance = toAmount(balance + movement.change);
        if (movement.change != 0)
            history.movements.append(movement);
    }
    return history;
}
