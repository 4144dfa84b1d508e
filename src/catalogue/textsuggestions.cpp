#include "catalogue/textsuggestions.h"
#include "items/itemsrepository.h"
#include "session/session.h"
#include <QCoroFuture>
#include <QPointer>

void TextSuggestions::setTyped(const QString &typed)
{
    if (m_typed == typed)
        return;
    m_typed = typed;
    emit typedChanged();
    launch(suggest());
}

QCoro::Task<> TextSuggestions::suggest()
{
    const QPointer self = this;
    const QString typed = m_typed;
    const auto source = m_source == Tags ? ItemsRepository::Texts::Tags : ItemsRepository::Texts::Notes;
    const QFuture<QStringList> asking = Session::instance()->repository<ItemsRepository>().suggestions(source, typed);
    const QStringList texts = co_await asking;
    if (!self || typed != m_typed) // more was typed meanwhile
        co_return;
    m_texts = texts;
    emit textsChanged();
}
