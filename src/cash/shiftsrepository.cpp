#include "cash/shiftsrepository.h"
#include "data/heavyrecords.h"
#include "ledger/documentpage.h"
#include "ledger/shifts.h"
#include "records/document.h"
#include <QCryptographicHash>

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

QCoro::Task<QString> ShiftsRepository::fingerprint(QDateTime end, const QObject *page, std::function<void(int)> onProgress) const
{
    static constexpr int atOnce = 500;
    const QFuture<QStringList> finding = worker().reportOnDatabaseWorker(
        [end](DatabaseService &db) {
            QStringList ids = readDocumentIds(db, allOfShift(end));
            std::reverse(ids.begin(), ids.end());
            return ids;
        },
        page);
    const QStringList ids = co_await finding;
    Json::Object digests;
    for (qsizetype first = 0; first < ids.size(); first += atOnce) {
        if (onProgress && ids.size() > atOnce)
            onProgress(int(100 * first / ids.size()));
        const QFuture<QHash<QString, QString>> reading = worker().reportOnDatabaseWorker(
            [some = ids.mid(first, atOnce)](DatabaseService &db) {
                QHash<QString, QString> found;
                for (const Document &document : readByIds<Document>(db, some))
                    found.insert(document.id, digestOf(toJson(document)));
                return found;
            },
            page);
        const QHash<QString, QString> found = co_await reading;
        for (const QString &id : ids.mid(first, atOnce))
            if (found.contains(id))
                digests.emplace_back(id, found[id]);
    }
    co_return digestOf(digests);
}
