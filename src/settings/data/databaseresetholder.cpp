#include "databaseresetholder.h"
#include "base/outcome.h"
#include "base/translator.h"
#include "settings/allowed.h"
#include "upkeep/backups.h"
#include <QCoroFuture>

DatabaseResetHolder::DatabaseResetHolder(QObject *parent) : QObject(parent)
{
    connect(&Session::instance()->backups(), &Backups::progressChanged, this, &DatabaseResetHolder::progressChanged);
}

int DatabaseResetHolder::progress() const { return Session::instance()->backups().progress(); }

void DatabaseResetHolder::setStage(Stage stage, const QString &error)
{
    m_stage = stage;
    m_busy = false;
    m_error = error;
    emit stateChanged();
}

QVariantList DatabaseResetHolder::categories() const
{
    QVariantList entries;
    for (qsizetype i = 0; i < m_counts.size(); ++i) {
        const ResetCategoryInfo &category = allResetCategories()[i];
        entries.append(QVariantMap{{QStringLiteral("key"), enumText(category.kind)},
                                   {QStringLiteral("label"), qtTrId(category.label)},
                                   {QStringLiteral("description"), qtTrId(category.description)},
                                   {QStringLiteral("icon"), QString::fromLatin1(category.icon)},
                                   {QStringLiteral("count"), m_counts[i]},
                                   {QStringLiteral("clearsDocuments"), category.dependencies.contains(ResetCategory::Documents)}});
    }
    return entries;
}

QStringList DatabaseResetHolder::chosen() const
{
    QStringList keys;
    for (const ResetCategoryInfo &category : allResetCategories())
        if (m_chosen.contains(category.kind))
            keys.append(enumText(category.kind));
    return keys;
}

QCoro::Task<> DatabaseResetHolder::count()
{
    if (m_stage != Idle || !isAllowed(PermissionKey::canShowDBSettings))
        co_return;
    m_chosen = {};
    m_counts.clear();
    emit countsChanged();
    setStage(Choosing);
    const auto [counts, error] =
        co_await whileAlive(this, outcomeOf(Session::instance()->worker().runOnDatabaseWorker(countResetCategoryRows)));
    if (m_stage != Choosing)
        co_return;
    m_counts = counts;
    emit countsChanged();
    if (!error.isEmpty())
        setStage(Choosing, qtTrId("Could not read the database"));
}

void DatabaseResetHolder::choose(const QString &key, bool wanted)
{
    const auto kind = enumFromText<ResetCategory>(key);
    if (!kind || m_stage != Choosing)
        return;
    if (wanted) {
        m_chosen.insert(*kind);
        m_chosen = expandResetCategories(m_chosen);
    } else {
        m_chosen.remove(*kind);
        for (const ResetCategoryInfo &category : allResetCategories())
            if (category.dependencies.contains(*kind))
                m_chosen.remove(category.kind);
    }
    emit stateChanged();
}

void DatabaseResetHolder::chooseAll(bool wanted)
{
    if (m_stage != Choosing)
        return;
    m_chosen = wanted ? ResetCategories::allBut() : ResetCategories();
    emit stateChanged();
}

void DatabaseResetHolder::confirmChoice()
{
    if (m_stage == Choosing && !m_chosen.isEmpty())
        setStage(Authorizing);
}

void DatabaseResetHolder::leave(Stage step)
{
    if (m_stage == step && step != Resetting)
        setStage(Idle);
}

QCoro::Task<> DatabaseResetHolder::authorizeAndReset(QString username, QString password)
{
    if (m_stage != Authorizing || m_busy)
        co_return;
    m_busy = true;
    m_error.clear();
    emit stateChanged();
    const auto check = [username, password](DatabaseService &db) {
        return authorizeAdministrator(db, username, password, "This account is not authorized to reset the database");
    };
    const auto [user, refusal] = co_await whileAlive(this, outcomeOf(Session::instance()->worker().runOnDatabaseWorker(check)));
    if (m_stage != Authorizing)
        co_return;
    if (refusal.isEmpty())
        launch(reset());
    else
        setStage(Authorizing, refusal);
}

QCoro::Task<> DatabaseResetHolder::reset()
{
    if (!isAllowed(PermissionKey::canShowDBSettings)) { // it may be gone since the first step
        setStage(Idle);
        co_return;
    }
    const QPointer self = this;
    setStage(Resetting);
    Session *session = Session::instance();
    const QFuture<QString> resetting = resetDatabase(session->backups(), session->worker(), session->settings().currentPOS, m_chosen);
    const auto [backup, error] = co_await outcomeOf(resetting);
    if (self)
        setStage(Idle);
    if (!error.isEmpty()) {
        Messages::instance()->showErrorToast(qtTrId("reset failed").arg(error));
        co_return;
    }
    const Messages::Question done{.text = qtTrId("Database reset successfully. You will be returned to the login screen"),
                                  .icon = QStringLiteral("check-circle"),
                                  .title = qtTrId("Reset Database"),
                                  .detail = qtTrId("backups are in").arg(Translator::isolated(backup)),
                                  .answers = {Messages::yes(qtTrId("OK"))}};
    co_await Messages::instance()->ask(done);
    if (Session::instance())
        Session::instance()->signOut();
}
