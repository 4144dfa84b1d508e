#include "catalogue/itemcodes.h"
#include "items/itemsrepository.h"
#include "session/session.h"
#include <QCoroFuture>
#include <QPointer>

QCoro::Task<> ItemCodes::doMake()
{
    const QPointer self = this;
    const QFuture<QString> making = Session::instance()->repository<ItemsRepository>().newCode();
    const QString code = co_await making;
    if (self)
        emit made(code);
}

QCoro::Task<> ItemCodes::doCheck(QString code)
{
    const QPointer self = this;
    const QFuture<QString> asking = Session::instance()->repository<ItemsRepository>().codeOwner(code, m_itemId);
    const QString owner = co_await asking;
    if (!self)
        co_return;
    if (owner.isNull())
        emit free(code);
    else
        emit taken(code, owner);
}
