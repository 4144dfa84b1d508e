#include "catalogue/items/itemcodes.h"
#include "items/itemsrepository.h"
#include "session/session.h"
#include <QCoroFuture>

QCoro::Task<> ItemCodes::doMake()
{
    const QString code = co_await whileAlive(this, Session::instance()->repository<ItemsRepository>().newCode());
    emit made(code);
}

QCoro::Task<> ItemCodes::doCheck(QString code)
{
    const auto [name, isDeleted] = co_await whileAlive(this, Session::instance()->repository<ItemsRepository>().codeOwner(code, m_itemId));
    if (name.isNull())
        co_return;
    const QString owner = isDeleted ? QStringLiteral("%1 - %2").arg(name, qtTrId("deleted")) : name; // no view shows it at first
    QMetaObject::invokeMethod(
        this, [this, code, owner] { emit taken(code, owner); }, Qt::QueuedConnection);
}
