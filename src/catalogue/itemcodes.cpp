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
    const QFuture<ItemsRepository::CodeOwner> asking = Session::instance()->repository<ItemsRepository>().codeOwner(code, m_itemId);
    const auto [name, isDeleted] = co_await asking;
    if (!self || name.isNull())
        co_return;
    const QString owner = isDeleted ? QStringLiteral("%1 - %2").arg(name, qtTrId("deleted")) : name; // no view shows it at first
    QMetaObject::invokeMethod(
        this, [this, code, owner] { emit taken(code, owner); }, Qt::QueuedConnection);
}
