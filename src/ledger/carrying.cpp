#include "ledger/carrying.h"
#include "base/objectid.h"
#include "data/databaseworker.h"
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

void carryForwardNow(DatabaseService &db, Carrying &sums)
{
    do {
        const QString run = generateObjectId();
        sums.reserve(db, run);
        sums.addUp(db, run);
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
