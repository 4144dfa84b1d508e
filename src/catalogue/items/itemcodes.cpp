#include "catalogue/items/itemcodes.h"
#include "base/translator.h"
#include "items/itemsrepository.h"
#include "session/session.h"
#include <QCoroFuture>

void ItemCodes::setItemId(const QString &id)
{
    if (m_itemId == id)
        return;
    m_itemId = id;
    emit itemIdChanged();
    if (!m_wanted.isEmpty())
        launch(doCheck());
}

void ItemCodes::setWanted(const QStringList &codes)
{
    if (m_wanted == codes)
        return;
    m_wanted = codes;
    emit wantedChanged();
    launch(doCheck()); // before a save that may follow at once, else the item itself would have them
}

QCoro::Task<> ItemCodes::doMake()
{
    const QString code = co_await whileAlive(this, Session::instance()->repository<ItemsRepository>().newCode());
    emit made(code);
}

QCoro::Task<> ItemCodes::doCheck()
{
    const auto taken = co_await whileLatest(this, &m_checks, Session::instance()->repository<ItemsRepository>().takenCode(m_wanted, m_itemId));
    QString problem;
    if (!taken.code.isNull())
        problem = QStringLiteral("%1 (%2, %3)")
                      .arg(taken.isOwnerDeleted ? qtTrId("a deleted item has this code") : qtTrId("code already exists"),
                           Translator::isolated(taken.code), Translator::isolated(taken.owner));
    if (m_problem == problem)
        co_return;
    m_problem = problem;
    emit problemChanged();
}
