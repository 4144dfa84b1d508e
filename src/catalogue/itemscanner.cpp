#include "catalogue/itemscanner.h"
#include "items/itemsrepository.h"
#include "session/session.h"
#include "ui/messages.h"
#include <QCoroFuture>
#include <QPointer>

QCoro::Task<> ItemScanner::doSubmit(QString text)
{
    if (text.trimmed().isEmpty())
        co_return;
    const QPointer self = this;
    auto query = fromJson<ItemQuery>(Json::fromVariant(m_where));
    using Answer = std::pair<std::optional<WeighedItem>, bool>;
    const QFuture<Answer> asking = Session::instance()->worker().runOnDatabaseWorker([code = text.trimmed(), query](DatabaseService &db) mutable {
        const std::optional<WeighedItem> item = findScannedItem(db, code, query);
        query.searchText = code;
        return Answer{item, !item && itemWhere(query).select(db, "SELECT 1 FROM Items", " LIMIT 1").next()};
    });
    std::optional<WeighedItem> item;
    bool severalFit = false;
    QString error;
    try {
        std::tie(item, severalFit) = co_await asking;
    } catch (const std::exception &e) {
        error = messageOf(e);
    }
    if (!self)
        co_return;
    if (!error.isEmpty())
        Messages::instance()->showErrorToast(error);
    else if (item)
        emit found(toJson(*item).toVariant().toMap());
    else if (severalFit)
        emit several(text);
    else
        emit unknown(text);
}
