#include "ledger/balances.h"
#include "data/columns.h"
#include "data/readrecords.h"
#include "ledger/ledgersql.h"
#include "ledger/shifts.h"
#include "records/cash.h"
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

/// From one text of a time to another one, which is not included.
struct Span
{
    QString from = QStringLiteral(""), end = QStringLiteral("~");
};

/// The first text behind a moment: a stored one may have three digits more.
static QString behind(const QDateTime &time) { return toDateTimeText(time) + u'0'; }

static Span spanOf(DatabaseService &db, const ConfirmedIn &period)
{
    Span span;
    if (period.shiftEnd.isValid()) {
        if (const QDateTime before = readShiftStart(db, period.shiftEnd); before.isValid())
            span.from = behind(before);
        span.end = behind(period.shiftEnd);
        return span;
    }
    if (period.from.isValid())
        span.from = toDateTimeText(period.from);
    if (period.to.isValid())
        span.end = behind(period.to);
    return span;
}

static const QByteArray &transfersSql()
{
    static const QByteArray sql = typesSql([](const DocumentRules &rules) { return rules.party == DocumentParty::FundAccount; });
    return sql;
}

/// Every movement of money, as `account` and `change`. ?1 and ?2 are the span, ?3 the account where it is for one.
static QByteArray fundMovementsSql(const QByteArray &from, const QByteArray &to)
{
    static const QByteArray inSpan = "d.deletedAt IS NULL AND +d.submittedAt >= ?1 AND +d.submittedAt < ?2"; // found by the payments
    return "SELECT payment.fundAccount AS account, " + signSql(fundSign) +
           " * payment.value AS change FROM Payments payment JOIN Documents d ON d.id = payment.voucherId WHERE " + inSpan + from +
           " UNION ALL SELECT d.toFundAccount, payment.value FROM Documents d JOIN Payments payment ON payment.voucherId = d.id WHERE " +
           inSpan + " AND d.type IN " + transfersSql() + to;
}

QHash<QString, double> readFundBalances(DatabaseService &db, const ConfirmedIn &period)
{
    static const QByteArray sql = "SELECT account, sum(change) FROM (" + fundMovementsSql({}, {}) + ") GROUP BY account";
    const Span span = spanOf(db, period);
    return balances(db.selectWithArguments(sql, span.from, span.end));
}

static double balanceIn(DatabaseService &db, const QString &accountId, const Span &span)
{
    static const QByteArray sql =
        "SELECT total(change) FROM (" + fundMovementsSql(" AND payment.fundAccount IS ?3", " AND d.toFundAccount IS ?3") + ")";
    Statement row = db.selectWithArguments(sql, span.from, span.end, accountId);
    row.next();
    return toAmount(row.real(0));
}

double readFundBalance(DatabaseService &db, const QString &accountId, const ConfirmedIn &period)
{
    return balanceIn(db, accountId, spanOf(db, period));
}

FundAccount readTransferGoal(DatabaseService &db, const QString &till)
{
    const QList<FundAccount> accounts = readRecords<FundAccount>(db, "WHERE deletedAt IS NULL ORDER BY rowid");
    if (accounts.isEmpty())
        throw Failure(QStringLiteral("no fundAccounts found"));
    const QString &source = till.isEmpty() ? accounts.first().id : till;
    const auto goal = std::find_if(accounts.begin(), accounts.end(), [&](const FundAccount &account) { return account.id != source; });
    return goal == accounts.end() ? FundAccount() : *goal;
}

/// An account that few vouchers name is read by these and sorted; one that most of them name is found faster on the way through all.
static bool isBusy(DatabaseService &db, const QString &accountId)
{
    static constexpr int many = 5000;
    Statement row =
        db.selectWithArguments("SELECT count(*) FROM (SELECT 1 FROM Payments WHERE fundAccount IS ?1 LIMIT ?2)", accountId, many);
    row.next();
    return row.integer(0) == many;
}

/// ?1 and ?2 are the span, ?3 the account, ?4 the limit, ?5 the document behind which it goes on.
static QByteArray historySql(FundOrder order, bool isBusy, bool goesOn)
{
    const QByteArray direction = order == FundOrder::OldestFirst ? "" : " DESC";
    const QByteArray behind = !goesOn ? ""
                                      : QByteArray(" AND (d.submittedAt, d.id) ") + (order == FundOrder::OldestFirst ? ">" : "<") +
                                            " (SELECT submittedAt, id FROM Documents WHERE id IS ?5)";
    const QByteArray own = isBusy ? ""
                                  : " AND d.id IN (SELECT voucherId FROM Payments WHERE fundAccount IS ?3 UNION"
                                    " SELECT id FROM Documents WHERE type IN " +
                                        transfersSql() + " AND toFundAccount IS ?3)";
    return "SELECT d.id, d.type, d.number, d.submittedAt, (SELECT title FROM Payments JOIN PaymentMethods m ON m.id = method"
           " WHERE voucherId = d.id ORDER BY fundAccount IS ?3 DESC, Payments.rowid DESC LIMIT 1), (SELECT total(value * ((fundAccount IS ?3) * " +
           signSql(fundSign) + " + (d.toFundAccount IS ?3 AND d.type IN " + transfersSql() +
           "))) FROM Payments WHERE voucherId = d.id) AS change FROM Documents d WHERE d.deletedAt IS NULL AND +d.type IN " +
           typesSql(&DocumentRules::isVoucher) + " AND " + (isBusy ? "" : "+") + "d.submittedAt >= ?1 AND " + (isBusy ? "" : "+") +
           "d.submittedAt < ?2" + behind + own + " AND round(change, 3) != 0 ORDER BY d.submittedAt" + direction + ", d.id" + direction +
           " LIMIT ?4";
}

FundHistory readFundHistory(DatabaseService &db, const QString &accountId, const ConfirmedIn &period, FundOrder order,
                            const std::optional<FundMovement> &last, int limit)
{
    Span span = spanOf(db, period);
    FundHistory history;
    if (!last && !span.from.isEmpty())
        history.initial = balanceIn(db, accountId, {QStringLiteral(""), span.from});

    const bool isForwards = order == FundOrder::OldestFirst;
    double next = last ? last->balance : isForwards ? history.initial : history.initial + balanceIn(db, accountId, span);
    if (last && !isForwards)
        next -= last->change;
    const QByteArray sql = historySql(order, isBusy(db, accountId), last.has_value());
    Statement row = last ? db.selectWithArguments(sql, span.from, span.end, accountId, limit, last->documentId)
                         : db.selectWithArguments(sql, span.from, span.end, accountId, limit);
    while (row.next()) {
        FundMovement movement;
        readColumn(row, 0, movement.documentId);
        readColumn(row, 1, movement.type);
        if (!row.isNull(2))
            readColumn(row, 2, movement.number);
        readColumn(row, 3, movement.submittedAt);
        readColumn(row, 4, movement.method);
        movement.change = toAmount(row.real(5));
        movement.balance = toAmount(isForwards ? next + movement.change : next);
        next = isForwards ? movement.balance : movement.balance - movement.change;
        history.movements.append(movement);
    }
    return history;
}
