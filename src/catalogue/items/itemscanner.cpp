#include "catalogue/items/itemscanner.h"
#include "base/flow.h"
#include "catalogue/items/itemslist.h"
#include "items/itemsrepository.h"
#include "session/session.h"
#include "ui/messages.h"
#include <QPromise>
#include <QScopeGuard>

static int s_scans = 0; ///< of all views

void ItemScanner::submit(const QString &text, const QString &whole)
{
    if (!text.trimmed().isEmpty())
        perform(doSubmit(text, whole, ++s_scans));
}

QCoro::Task<> ItemScanner::doSubmit(QString text, QString whole, int scan)
{
    emit begun(scan);
    const auto end = qScopeGuard([self = QPointer(this), scan] {
        if (self)
            emit self->ended(scan);
    });
    QPromise<void> answered; // at the latest when this flow ends
    answered.start();
    const QFuture<void> before = std::exchange(m_last, answered.future());
    auto query = fromJson<ItemQuery>(Json::fromVariant(m_where));
    struct Answer
    {
        std::optional<WeighedItem> item;
        bool severalFit = false;
    };
    const QFuture<Answer> asking = Session::instance()->worker().answerOnDatabaseWorker(
        [code = text.trimmed(), whole = whole.trimmed(), query](DatabaseService &db) mutable {
            std::optional<WeighedItem> item = whole.size() > code.size() ? findScannedItem(db, whole, query) : std::nullopt;
            if (!item)
                item = findScannedItem(db, code, query);
            query.searchText = code;
            return Answer{item, !item && itemWhere(query).select(db, "SELECT 1 FROM Items", " LIMIT 1").next()};
        });
    std::exception_ptr failure;
    Answer answer;
    try {
        answer = co_await whileAlive(this, asking);
    } catch (const GivenUp &) { // the view may have gone
        throw;
    } catch (...) {
        failure = std::current_exception();
    }
    co_await whileAlive(this, before); // an answer that is here at once would overtake those on their way
    if (failure)
        std::rethrow_exception(failure);
    if (answer.item)
        emit found(visibleItem(*Session::instance(), toJson(*answer.item).toVariant().toMap()), scan);
    else if (answer.severalFit)
        emit several(text);
    else
        emit unknown(text);
}
