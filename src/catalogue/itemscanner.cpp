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
    const QFuture<std::optional<WeighedItem>> asking = Session::instance()->repository<ItemsRepository>().scanned(text.trimmed(), fromJson<ItemQuery>(Json::fromVariant(m_where)));
    std::optional<WeighedItem> item;
    QString error;
    try {
        item = co_await asking;
    } catch (const std::exception &e) {
        error = messageOf(e);
    }
    if (!self)
        co_return;
    if (!error.isEmpty())
        Messages::instance()->showErrorToast(error);
    else if (item)
        emit found(toJson(*item).toVariant().toMap());
    else
        emit unknown(text);
}
