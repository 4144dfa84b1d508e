#include "catalogue/textsuggestions.h"
#include "items/itemsrepository.h"
#include "session/session.h"
#include <QCoroFuture>
#include <QJSEngine>
#include <QPointer>

QCoro::Task<> TextSuggestions::doFind(QString typed, QJSValue found)
{
    const QPointer self = this;
    const auto source = m_source == Tags ? ItemsRepository::Texts::Tags : ItemsRepository::Texts::Notes;
    const QFuture<QStringList> asking = Session::instance()->repository<ItemsRepository>().suggestions(source, typed);
    const QStringList texts = co_await asking;
    if (self)
        found.call({qjsEngine(this)->toScriptValue(texts)});
}
