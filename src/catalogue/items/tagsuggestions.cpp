#include "catalogue/items/tagsuggestions.h"
#include "items/itemsrepository.h"
#include "session/session.h"
#include <QCoroFuture>
#include <QJSEngine>

QCoro::Task<> TagSuggestions::doFind(QString typed, QJSValue found)
{
    const QStringList tags = co_await whileAlive(this, Session::instance()->repository<ItemsRepository>().knownTags(typed));
    found.call({qjsEngine(this)->toScriptValue(tags)});
}
