#include "catalogue/shortages.h"
#include "records/reminders.h"
#include "session/recordlists.h"
#include "ui/messages.h"

QCoro::Task<> addToShortages(QString title)
{
    const QPointer session = Session::instance();
    QString error;
    try {
        const QFuture<bool> looking = session->worker().runOnDatabaseWorker([title](DatabaseService &db) {
            return db.selectWithArguments("SELECT 1 FROM Shortages WHERE title = ?", title).next();
        });
        const bool isNoted = co_await looking;
        if (isNoted) {
            const QFuture<bool> asking = Messages::instance()->ask(Messages::Question{.text = qtTrId("Item is already in shortages list, are you sure you want to continue?")});
            const bool isWanted = co_await asking;
            if (!isWanted)
                co_return;
        }
        if (!session || !session->user())
            co_return;
        Shortage shortage;
        shortage.title = title;
        shortage.updatedAt = QDateTime::currentDateTime();
        shortage.updatedBy = *session->user();
        const QFuture<void> adding = session->worker().runOnDatabaseWorker([shortage](DatabaseService &db) { insertRecord(db, shortage); });
        co_await adding;
        if (!session)
            co_return;
        if (RecordList *shortages = session->lists().list(QStringLiteral("shortages")); shortages && shortages->loaded())
            shortages->load();
        Messages::instance()->showSuccessToast(qtTrId("saved successfully"));
    } catch (const std::exception &e) {
        error = messageOf(e);
    }
    if (!error.isEmpty())
        Messages::instance()->showErrorToast(error);
}
