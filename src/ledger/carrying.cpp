#include "ledger/carrying.h"
#include "base/json.h"
#include "base/objectid.h"
#include "data/databaseworker.h"
#include "ledger/ledgersql.h"
#include <QtDebug>

/// Nobody waits for the result, so that what goes wrong has to be said here.
template <class Step> static auto carefully(Step step)
{
    return [step = std::move(step)](DatabaseService &db) {
        try {
            step(db);
        } catch (const GivenUp &) {
            throw;
        } catch (const std::exception &error) {
            qWarning("Sums are not carried forward: %s", error.what());
            throw;
        }
    };
}

/// The threads of a worker take turns at one Carrying.
struct Turn
{
    ~Turn() { isUnderWay = false; } // also when the shop is closed, which drops the tasks

    DatabaseWorker &worker;
    const std::shared_ptr<Carrying> sums;
    std::atomic_bool &isUnderWay;
    QString run;
};

static void start(const std::shared_ptr<Turn> &turn);

static void store(const std::shared_ptr<Turn> &turn)
{
    turn->worker.runOnDatabaseWorker(carefully([turn](DatabaseService &db) {
        if (turn->sums->store(db, turn->run))
            store(turn);
        else if (turn->sums->goesOn())
            start(turn);
    }));
}

static void start(const std::shared_ptr<Turn> &turn)
{
    turn->run = generateObjectId();
    turn->worker.runOnDatabaseWorker(carefully([turn](DatabaseService &db) {
        turn->sums->reserve(db, turn->run);
        turn->worker.reportOnDatabaseWorker(carefully([turn](DatabaseService &db) {
            turn->sums->addUp(db, turn->run);
            store(turn);
        }));
    }));
}

void carryForward(DatabaseService &db, const std::shared_ptr<Carrying> &sums, std::atomic_bool &isUnderWay)
{
    if (db.worker && !isUnderWay.exchange(true))
        start(std::shared_ptr<Turn>(new Turn{*db.worker, sums, isUnderWay, {}}));
}

void carryForwardNow(DatabaseService &db, Carrying &sums, const Meanwhile &meanwhile)
{
    do {
        const QString run = generateObjectId();
        sums.reserve(db, run);
        sums.addUp(db, run);
        if (meanwhile)
            meanwhile();
        while (sums.store(db, run)) {
        }
    } while (sums.goesOn());
}

CarriedUpTo readCarriedUpTo(DatabaseService &db)
{
    // The latest rows, not the latest times: a clock that was wrong for a day would leave some ahead of all others for years.
    Statement row = db.selectWithArguments(
        "SELECT min(id), min(submittedAt) FROM (SELECT id, submittedAt FROM Documents ORDER BY rowid DESC LIMIT 24)");
    row.next();
    return {row.text(0), row.text(1)};
}

QString toJsonObject(const QMap<QString, QString> &values)
{
    Json::Object object;
    for (auto value = values.begin(); value != values.end(); ++value)
        object.emplace_back(value.key(), Json(value.value()));
    return QString::fromUtf8(Json(object).toText());
}

CarryingEach::CarryingEach(const Kind &kind, const QStringList &owners, int rowsOfStep)
    : m_findStep(filledSql(R"(
        WITH last AS (SELECT ifnull(max(upTo), '') AS step FROM {table} WHERE owner = ?1 AND isStep AND run IS NULL)
        SELECT place FROM (SELECT {place} AS place, step FROM last CROSS JOIN {rows} AND {place} >= step AND {place} < ?2
            ORDER BY {place} LIMIT 1 OFFSET ?3) WHERE place > step)",
                           {{"table", kind.table}, {"rows", kind.rows}, {"place", kind.place}})),
      m_reserve(QByteArray("INSERT INTO ") + kind.table + " (owner, upTo, inventory, run, isStep) SELECT ?, ?, id, ?, ? FROM " +
                kind.inventories + " WHERE true ON CONFLICT DO UPDATE SET isStep = isStep OR excluded.isStep," +
                " run = CASE WHEN run IS NULL THEN NULL ELSE excluded.run END"),
      m_store(QByteArray("UPDATE ") + kind.table + " SET run = NULL, value = ?, counted = ifnull(?, ''), latest = ?" +
              " WHERE owner = ? AND upTo = ? AND inventory = ? AND run = ?"),
      m_storeUnmoved(QByteArray("UPDATE ") + kind.table + " SET run = NULL, latest = '' WHERE owner = ? AND upTo = ? AND run = ?"),
      m_removeLast(QByteArray("DELETE FROM ") + kind.table + " WHERE owner = ? AND upTo < ? AND NOT isStep"), m_end(kind.end),
      m_rowsOfStep(rowsOfStep), m_left(owners)
{}

void CarryingEach::reserve(DatabaseService &db, const QString &run)
{
    static constexpr qsizetype atOnce = 100;
    const QStringList owners = m_left.mid(0, atOnce);
    m_left = m_left.mid(atOnce);
    m_ends.clear();
    m_sums.clear();
    const QString end = readCarriedUpTo(db).*m_end;
    if (end.isNull()) // there are only drafts
        return;
    QStringList again;
    for (const QString &owner : owners) {
        Statement step = db.selectWithArguments(m_findStep, owner, end, m_rowsOfStep);
        const bool isStep = step.next();
        const QString upTo = isStep ? step.text(0) : end;
        db.execute(m_reserve, owner, upTo, run, isStep);
        m_ends.insert(owner, upTo);
        if (isStep && db.changedRows() > 0) // a shop may have no inventory
            again.append(owner);
    }
    m_left = again + m_left;
}

bool CarryingEach::store(DatabaseService &db, const QString &run)
{
    for (const Sum &sum : std::as_const(m_sums))
        db.execute(m_store, sum.value, sum.counted, sum.latest, sum.owner, m_ends.value(sum.owner), sum.inventory, run);
    for (auto owner = m_ends.begin(); owner != m_ends.end(); ++owner) {
        db.execute(m_storeUnmoved, owner.key(), owner.value(), run); // the sum says only that
        db.execute(m_removeLast, owner.key(), owner.value());
    }
    return false;
}
