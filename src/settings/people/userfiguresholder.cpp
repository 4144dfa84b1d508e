#include "userfiguresholder.h"
#include "base/outcome.h"
#include "session/session.h"
#include <QCoroFuture>

UserFiguresHolder::UserFiguresHolder(QObject *parent) : QObject(parent)
{
    connect(this, &UserFiguresHolder::periodChanged, this, &UserFiguresHolder::load);
    load();
}

QCoro::Task<> UserFiguresHolder::doLoad()
{
    Session &session = *Session::instance();
    if (!session.user())
        co_return;
    const auto reading =
        session.worker().readOnDatabaseWorker([id = session.user()->id, from = m_from.toDateTime(),
                                               to = m_to.toDateTime()](DatabaseService &db) { return readUserFigures(db, id, from, to); },
                                              this);
    const auto [figures, error] = co_await whileLatest(this, &m_questions, outcomeOf(reading));
    m_figures = {figures.documentsCount, session.hasPermission(PermissionKey::canShowProfitsReports) ? figures.profit : 0,
                 session.hasPermission(PermissionKey::canShowExpensesValue) ? figures.expenses : 0};
    m_error = error;
    m_loaded = true;
    emit figuresChanged();
}
