#include "catalogue/itemscanner.h"
#include "base/outcome.h"
#include "catalogue/itemslist.h"
#include "session/session.h"
#include "ui/messages.h"
#include <QCoroFuture>
#include <QPointer>

QCoro::Task<> ItemScanner::doSubmit(QString text)
{
    if (text.trimmed().isEmpty())
        co_return;
    const QPointer self = this;
    QPromise<void> answered; // at the latest when this flow ends
    answered.start();
    const QFuture<void> before = std::exchange(m_last, answered.future());
    auto query = fromJson<ItemQuery>(Json::fromVariant(m_where));
    struct Answer
    {
        std::optional<WeighedItem> item;
        bool severalFit = false;
    };
    const QFuture<Answer> asking =
        Session::instance()->worker().runOnDatabaseWorker([code = text.trimmed(), query](DatabaseService &db) mutable {
            const std::optional<WeighedItem> item = findScannedItem(db, code, query);
            query.searchText = code;
            return Answer{item, !item && itemWhere(query).select(db, "SELECT 1 FROM Items", " LIMIT 1").next()};
        });
    const auto [answer, error] = co_await outcomeOf(asking);
    co_await outcomeOf(before); // an answer that is here at once would overtake those on their way
    if (!self)
        co_return;
    if (!error.isEmpty())
        Messages::instance()->showErrorToast(error);
    else if (answer.item)
        emit found(visibleItem(*Session::instance(), toJson(*answer.item).toVariant().toMap()));
    else if (answer.severalFit)
        emit several(text);
    else
        emit unknown(text);
}
