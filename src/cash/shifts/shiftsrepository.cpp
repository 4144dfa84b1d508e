#include "cash/shifts/shiftsrepository.h"
#include "data/heavyrecords.h"
#include "ledger/documentpage.h"
#include "ledger/shifts.h"
#include "records/document.h"
#include <QCryptographicHash>
#include <QQueue>

/// Also those that were deleted since.
static DocumentFilter allOfShift(const QDateTime &end)
{
    DocumentFilter filter = documentsOfShift(end);
    filter.deletedStatus = DeletedStatus::NotSpecified;
    return filter;
}

QList<Shift> ShiftsRepository::readAll(DatabaseService &db) const { return readRecords<Shift>(db, "ORDER BY endDate"); }

Shift ShiftsRepository::insert(DatabaseService &db, const Shift &shift) const
{
    Statement row = db.selectWithArguments("SELECT max(CAST(number AS INTEGER)) FROM Shifts"); // they are stored as texts
    row.next();
    Shift numbered = shift;
    numbered.number = int(row.integer(0)) + 1;
    numbered.endDate = readConfirmationTime(db, shift.endDate); // else it would take from one that is closed
    return Repository::insert(db, numbered);
}

std::optional<Shift> ShiftsRepository::remove(DatabaseService &db, const Shift &shift) const
{
    removeRecord(db, shift);
    returnToPresent(db, QDateTime::currentDateTime());
    return {};
}

QFuture<QDateTime> ShiftsRepository::openShiftEnd(const QDateTime &now) const
{
    return worker().readOnDatabaseWorker([now](DatabaseService &db) { return readOpenShiftEnd(db, now); });
}

QFuture<bool> ShiftsRepository::isEmpty(const QDateTime &end) const
{
    return worker().readOnDatabaseWorker(
        [end](DatabaseService &db) { return !documentWhere(allOfShift(end)).select(db, "SELECT 1 FROM Documents", " LIMIT 1").next(); });
}

static QString digestOf(const Json &json)
{
    return QString::fromLatin1(QCryptographicHash::hash(json.toText(), QCryptographicHash::Sha256).toHex());
}

using Digests = QList<std::pair<QString, QString>>; // by document

/// In the order of the ids.
static Digests digestsOf(const QStringList &ids, const QList<Document> &documents)
{
    const PagePlaces places(documents);
    Digests digests;
    for (const QString &id : ids)
        if (const auto place = places.byId.constFind(id); place != places.byId.constEnd())
            digests.append({id, digestOf(toJson(documents[*place]))});
    return digests;
}

QCoro::Task<QString> ShiftsRepository::fingerprint(QDateTime end, const QObject *page, std::function<void(int)> onProgress) const
{
    const QStringList ids = co_await worker().reportOnDatabaseWorker(
        [end](DatabaseService &db) {
            QStringList ids = readDocumentIds(db, allOfShift(end));
            std::reverse(ids.begin(), ids.end());
            return ids;
        },
        page);
    // One thread reads documents, the others digest those that were read.
    static constexpr int atOnce = 500;
    QThreadPool &pool = *QThreadPool::globalInstance();
    QQueue<QFuture<Digests>> underWay;
    Json::Object digests;
    for (qsizetype next = 0; next < ids.size() || !underWay.isEmpty(); next += atOnce) {
        if (next < ids.size()) {
            if (onProgress && ids.size() > atOnce)
                onProgress(int(100 * next / ids.size()));
            const QStringList some = ids.mid(next, atOnce);
            const QList<Document> documents =
                co_await worker().reportOnDatabaseWorker([some](DatabaseService &db) { return readByIds<Document>(db, some); }, page);
            underWay.enqueue(runOn(pool, [some, documents] { return digestsOf(some, documents); }));
            if (underWay.size() < pool.maxThreadCount())
                continue;
        }
        const Digests some = co_await underWay.dequeue();
        for (const auto &[id, digest] : some)
            digests.emplace_back(id, digest);
    }
    co_return digestOf(digests);
}
