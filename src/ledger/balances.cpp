#include "ledger/balances.h"
#include "data/columns.h"
#include "data/readrecords.h"
#include "ledger/carrying.h"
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

/// For a sum that others are added to: in ten years the errors of a million additions would come to an amount.
static double withoutDrift(double money) { return std::round(money * 1e6) / 1e6; }

/// The changes in the balances of the `asked` clients up to an `end` of each, which is not included: first the last sum that was carried
/// forward to `since` at most, then what each document has done after it.
static QByteArray clientChangesSql(const QByteArray &asked)
{
    return filledSql(R"(
        WITH asked AS MATERIALIZED ({asked}),
        carried AS MATERIALIZED (
            SELECT asked.client, asked.end, ifnull(sum.upTo, '') AS upTo, value
            FROM asked LEFT JOIN CarriedClients sum ON sum.rowid = (
                SELECT rowid FROM CarriedClients s WHERE s.owner = asked.client AND upTo <= since AND run IS NULL
                ORDER BY upTo DESC LIMIT 1)),
        bills AS (
            SELECT d.id, d.client, d.submittedAt, {sign} AS sign, d.discount, {subtotal} AS subtotal
            {documents} LEFT JOIN DocumentItems l ON l.documentId = d.id {priceOfLine}
            WHERE {counts} AND d.type IN {bills} GROUP BY d.id),
        changes AS (
            SELECT '' AS id, client, '' AS submittedAt, value AS change FROM carried WHERE value IS NOT NULL
            UNION ALL SELECT id, client, submittedAt, sign * {total} FROM bills
            UNION ALL SELECT d.id, d.client, d.submittedAt, {sign} * {paid} {documents} WHERE {counts} AND d.type IN {vouchers}) )",
                     {{"documents", "FROM carried CROSS JOIN Documents d ON d.client = carried.client AND d.submittedAt >= carried.upTo"
                                    " AND d.submittedAt < carried.end"},
                      {"asked", asked},
                      {"sign", signSql(&DocumentRules::clientSign)},
                      {"subtotal", amountSql("total(" + lineNetSql() + ")")},
                      {"total", amountSql(afterDiscountSql("subtotal", "discount"))},
                      {"paid", amountSql("(SELECT total(value) FROM Payments WHERE voucherId = d.id)")},
                      {"priceOfLine", priceOfLineSql},
                      {"counts", countsSql},
                      {"bills", typesSql(&DocumentRules::isBill)},
                      {"vouchers", typesSql(&DocumentRules::isVoucher)}});
}

/// Carries the balances of some clients forward.
class CarryingClients : public CarryingEach
{
public:
    explicit CarryingClients(const QStringList &clients, int rowsOfStep = ::rowsOfStep)
        : CarryingEach({"CarriedClients", "Documents WHERE client = ?1", "submittedAt", "(SELECT '' AS id)", &CarriedUpTo::submittedAt},
                       clients, rowsOfStep)
    {}

    void addUp(DatabaseService &db, const QString &) override
    {
        static const QByteArray sql = clientChangesSql("SELECT key AS client, value AS since, value AS end FROM json_each(?1)") +
                                      "SELECT client, sum(change) FROM changes GROUP BY client";
        for (Statement row = db.selectWithArguments(sql, toJsonObject(m_ends)); row.next();)
            m_sums.append({row.text(0), QStringLiteral(""), withoutDrift(row.real(1)), {}, {}});
    }
};

void carryClientsForward(DatabaseService &db, const QStringList &clientIds, int rowsOfStep, const Meanwhile &meanwhile)
{
    CarryingClients sums(clientIds, rowsOfStep);
    carryForwardNow(db, sums, meanwhile);
}

static void carryFrequentClients(DatabaseService &db, const QStringList &clientIds)
{
    if (!db.worker)
        return;
    QStringList frequent;
    for (Statement row = db.selectWithArguments(R"(
            SELECT asked.value FROM json_each(?1) AS asked WHERE (SELECT count(*) FROM (SELECT 1 FROM Documents WHERE client = asked.value
                AND submittedAt < ?2 AND submittedAt >= (SELECT ifnull(max(upTo), '') FROM CarriedClients WHERE owner = asked.value
                AND run IS NULL) LIMIT 32)) = 32)",
                                                clientIds, readCarriedUpTo(db).submittedAt);
         row.next();)
        frequent.append(row.text(0));
    if (!frequent.isEmpty())
        carryForward<CarryingClients>(db, frequent);
}

QHash<QString, double> readClientBalances(DatabaseService &db, const QStringList &clientIds)
{
    static const QByteArray sql = clientChangesSql("SELECT DISTINCT value AS client, '~' AS since, '~' AS end FROM json_each(?)") +
                                  "SELECT client, sum(change) FROM changes GROUP BY client";
    const QHash<QString, double> found = balances(db.selectWithArguments(sql, clientIds));
    carryFrequentClients(db, clientIds);
    return found;
}

QHash<QString, BalanceChange> readBalanceChanges(DatabaseService &db, const QStringList &clientIds, const QStringList &documentIds)
{
    static const QByteArray sql =
        clientChangesSql("SELECT client, min(submittedAt) AS since, max(submittedAt) || ' ' AS end FROM Documents WHERE id IN"
                         " (SELECT value FROM json_each(?2)) AND +client IN (SELECT value FROM json_each(?1)) GROUP BY client") +
        "SELECT id, reached - own, reached FROM (SELECT id, sum(change) OVER (PARTITION BY client, submittedAt) AS own,"
        " sum(change) OVER (PARTITION BY client ORDER BY submittedAt) AS reached FROM changes)"
        " WHERE id IN (SELECT value FROM json_each(?2))";
    QHash<QString, BalanceChange> changes;
    for (Statement row = db.selectWithArguments(sql, clientIds, documentIds); row.next();)
        changes.insert(row.text(0), {toAmount(row.real(1)), toAmount(row.real(2))});
    carryFrequentClients(db, clientIds);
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

/// Every movement of money from ?1 up to ?2, which is not included, as `account`, `time` and `change`.
static const QByteArray &fundMovementsSql()
{
    static const QByteArray from = " FROM Documents d CROSS JOIN Payments payment ON payment.voucherId = d.id"
                                   " WHERE d.deletedAt IS NULL AND d.submittedAt >= ?1 AND d.submittedAt < ?2";
    static const QByteArray sql = "SELECT payment.fundAccount AS account, d.submittedAt AS time, " + signSql(fundSign) +
                                  " * payment.value AS change" + from + " UNION ALL SELECT d.toFundAccount, d.submittedAt, payment.value" +
                                  from + " AND d.type IN " + transfersSql();
    return sql;
}

/// Where the last balances were carried forward to, of all accounts together: they all move with every few vouchers.
static QString readLastAccountSums(DatabaseService &db, const QString &end, const QByteArray &which = {})
{
    Statement row = db.selectWithArguments(
        "SELECT upTo FROM CarriedAccounts WHERE upTo <= ? AND run IS NULL" + which + " ORDER BY upTo DESC LIMIT 1", end);
    return row.next() ? row.text(0) : QStringLiteral("");
}

/// Carries the balances of all accounts forward.
class CarryingAccounts : public Carrying
{
public:
    explicit CarryingAccounts(int rowsOfStep = ::rowsOfStep) : m_rowsOfStep(rowsOfStep) {}

    void reserve(DatabaseService &db, const QString &run) override
    {
        m_end = readCarriedUpTo(db).submittedAt;
        if (!m_end.isNull())
            db.execute("INSERT OR REPLACE INTO CarriedAccounts (upTo, account, run) VALUES (?, '', ?)", m_end, run);
    }

    void addUp(DatabaseService &db, const QString &) override
    {
        if (m_end.isNull())
            return;
        const QString since = readLastAccountSums(db, m_end, " AND isStep");
        QMap<QString, double> accounts{{QStringLiteral(""), 0}}; // says that there is a sum, also where no money has moved
        for (Statement row = db.selectWithArguments("SELECT account, value FROM CarriedAccounts WHERE upTo = ? AND run IS NULL", since);
             row.next();)
            accounts.insert(row.text(0), row.real(1));
        static const QByteArray sql =
            "SELECT time, account, sum(change) FROM (" + fundMovementsSql() + ") WHERE account IS NOT NULL GROUP BY 1, 2 ORDER BY 1";
        int movements = 0;
        QString time;
        for (Statement row = db.selectWithArguments(sql, since, m_end); row.next(); ++movements) {
            if (const QString next = row.text(0); next != time) {
                if (movements >= m_rowsOfStep) {
                    for (double &value : accounts)
                        value = withoutDrift(value);
                    m_steps.append({next, true, accounts});
                    movements = 0;
                }
                time = next;
            }
            accounts[row.text(1)] += row.real(2);
        }
        m_steps.append({m_end, false, accounts});
    }

    bool store(DatabaseService &db, const QString &run) override
    {
        static constexpr qsizetype atOnce = 50;
        for (const Step &step : m_steps.mid(0, atOnce)) {
            if (!db.selectWithArguments("SELECT 1 FROM CarriedAccounts WHERE upTo = ? AND run = ?", m_end, run).next())
                return false;
            if (!step.isStep)
                db.execute("DELETE FROM CarriedAccounts WHERE upTo <= ? AND isStep IS NOT true", m_end);
            for (auto account = step.accounts.begin(); account != step.accounts.end(); ++account)
                db.execute("INSERT OR REPLACE INTO CarriedAccounts (upTo, account, isStep, value) VALUES (?, ?, ?, ?)", step.upTo,
                           account.key(), step.isStep, account.value());
        }
        m_steps = m_steps.mid(atOnce);
        return !m_steps.isEmpty();
    }

private:
    struct Step
    {
        QString upTo;
        bool isStep;
        QMap<QString, double> accounts;
    };
    const int m_rowsOfStep;
    QString m_end;
    QList<Step> m_steps;
};

void carryAccountsForward(DatabaseService &db, int rowsOfStep, const Meanwhile &meanwhile)
{
    CarryingAccounts sums(rowsOfStep);
    carryForwardNow(db, sums, meanwhile);
}

/// What lay in the accounts at a moment, or in one of them.
static QHash<QString, double> balancesAt(DatabaseService &db, const QString &end, const QString &accountId = {})
{
    static const QByteArray sql = "SELECT account, sum(change) FROM (SELECT account, value AS change FROM CarriedAccounts WHERE upTo = ?1"
                                  " AND run IS NULL UNION ALL SELECT account, change FROM (" +
                                  fundMovementsSql() + ")) WHERE account <> '' AND (?3 IS NULL OR account = ?3) GROUP BY account";
    const QHash<QString, double> found = balances(db.selectWithArguments(sql, readLastAccountSums(db, end), end, accountId));
    if (db.worker && db.selectWithArguments("SELECT 1 FROM Documents WHERE submittedAt >= ? AND submittedAt < ? LIMIT 1 OFFSET 200",
                                            readLastAccountSums(db, QStringLiteral("~")), readCarriedUpTo(db).submittedAt)
                         .next())
        carryForward<CarryingAccounts>(db);
    return found;
}

static QHash<QString, double> balancesIn(DatabaseService &db, const Span &span, const QString &accountId = {})
{
    QHash<QString, double> found = balancesAt(db, span.end, accountId);
    if (!span.from.isEmpty()) {
        const QHash<QString, double> before = balancesAt(db, span.from, accountId);
        for (auto account = found.begin(); account != found.end(); ++account)
            *account = toAmount(*account - before.value(account.key()));
    }
    return found;
}

QHash<QString, double> readFundBalances(DatabaseService &db, const ConfirmedIn &period) { return balancesIn(db, spanOf(db, period)); }

static double balanceIn(DatabaseService &db, const QString &accountId, const Span &span)
{
    return balancesIn(db, span, accountId).value(accountId);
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
        readRow(row, movement.documentId, movement.type, movement.number, movement.submittedAt, movement.method, movement.change);
        movement.change = toAmount(movement.change);
        movement.balance = toAmount(isForwards ? next + movement.change : next);
        next = isForwards ? movement.balance : movement.balance - movement.change;
        history.movements.append(movement);
    }
    return history;
}
