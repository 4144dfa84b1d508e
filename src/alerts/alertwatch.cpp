#include "alerts/alertwatch.h"
#include "alerts/firing.h"
#include "alerts/notificationslist.h"
#include "base/files.h"
#include "base/outcome.h"
#include "base/translator.h"
#include "data/writerecords.h"
#include "session/recordlists.h"
#include "ui/messages.h"
#include "upkeep/backups.h"
#include "upkeep/prefs.h"

/// Alerts may be months ahead, and the clock may be changed or the machine sleep meanwhile, which no timer notices.
static constexpr qint64 longestWait = 60'000; // ms

AlertWatch::AlertWatch(RecordLists &lists) : QObject(&lists), m_lists(lists)
{
    m_timer.setSingleShot(true);
    connect(&m_timer, &QTimer::timeout, this, [this] {
        const QDateTime now = QDateTime::currentDateTime();
        if (m_next <= now)
            launch(checkTimes());
        wait(now);
    });
    connect(&lists.session(), &Session::stateChanged, this, [this] {
        const Session &session = m_lists.session();
        if (session.state() != Session::SignedIn || &session.lists() != &m_lists) // the lists of before may still be there
            return;
        launch(checkTimes());
        launch(checkBackups());
    });
    connect(&lists.session().backups(), &Backups::periodicBackupFailed, this,
            [this](const QString &problem) { launch(tellOfNoBackup(problem)); });
    const RecordList *alerts = lists.list(QStringLiteral("alerts"));
    for (const auto signal : {&RecordList::added, &RecordList::edited, &RecordList::removed})
        connect(alerts, signal, this, [this] { launch(checkTimes()); });
    const RecordList *documents = lists.list(QStringLiteral("documents"));
    for (const auto signal : {&RecordList::added, &RecordList::edited}) // what is erased had been deleted before
        connect(documents, signal, this, &AlertWatch::checkDocuments);
}

/// From the moment at which somebody looked whether the next alert is due: what has come due since isn't what was tried then.
void AlertWatch::wait(const QDateTime &looked)
{
    if (!m_next.isValid()) {
        m_timer.stop();
        return;
    }
    const qint64 left = looked.msecsTo(m_next);
    m_timer.start(int(left > 0 ? std::min(left, longestWait) : longestWait)); // what is due and couldn't be stored is tried again
}

QCoro::Task<> AlertWatch::checkTimes()
{
    using Answer = std::pair<QList<Notification>, QDateTime>;
    const QDateTime now = QDateTime::currentDateTime();
    const auto check = [now](DatabaseService &db) -> Answer {
        return {fireAlerts(db, findDueAlerts(db, now), now), findNextAlertTime(db, now)};
    };
    const int checking = ++m_checks;
    const auto [fired, next] = co_await whileAlive(this, m_lists.session().worker().runOnDatabaseWorker(check));
    if (checking == m_checks) { // else a later one knows of an alert that was saved meanwhile
        m_next = next;
        wait(now);
    }
    tell(fired);
}

/// Once, until the folder is there again: a stick that stays away would else be a message for each day.
QCoro::Task<> AlertWatch::checkBackups()
{
    static const QString toldKey = QStringLiteral("missing backup folder");
    Session &session = m_lists.session();
    const QString folder = session.backups().loadDefaultBackupPath();
    const bool exists = co_await whileAlive(this, folderExists(folder));
    if (exists || session.prefs().value(toldKey) == Json(folder)) {
        if (exists && session.prefs().containsKey(toldKey))
            session.prefs().remove(toldKey);
        co_return;
    }
    co_await notify(qtTrId("backup folder missing"),
                    Translator::filled(qtTrId("backups lie elsewhere"),
                                       {{QStringLiteral("folder"), folder}, {QStringLiteral("instead"), session.folders().documents}}));
    session.prefs().set(toldKey, folder);
}

QCoro::Task<> AlertWatch::tellOfNoBackup(QString problem)
{
    const QString title = qtTrId("automatic backup failed");
    const auto [error] = co_await whileAlive(this, outcomeOf(notify(title, problem)));
    if (error.isEmpty()) // else the disk is full, and the next one tells it again
        m_lists.session().backups().keepFailure();
    if (!error.isEmpty() ||
        !m_lists.session().hasPermission(PermissionKey::canShowNotifications)) // who is there can fetch somebody who may
        Messages::instance()->showErrorToast(title + u'\n' + problem);
}

/// Leads to the settings, where backups can get another folder.
QCoro::Task<> AlertWatch::notify(QString title, QString body)
{
    Notification notification;
    notification.title = title;
    notification.body = body;
    notification.createdAt = QDateTime::currentDateTime();
    notification.actions = {{.title = qtTrId("Settings"), .payload = Json::Object{{QStringLiteral("route"), QStringLiteral("/settings")}}}};
    const auto store = [notification](DatabaseService &db) { return insertRecord(db, notification); };
    const Notification stored = co_await whileAlive(this, m_lists.session().worker().runOnDatabaseWorker(store));
    NotificationsList::of(m_lists.session()).announce({stored});
}

/// A payment tells of its bill and its voucher; one look is enough for both.
void AlertWatch::checkDocuments(const QStringList &ids)
{
    if (m_documents.isEmpty())
        QMetaObject::invokeMethod(
            this, [this] { launch(doCheckDocuments(std::exchange(m_documents, {}))); }, Qt::QueuedConnection);
    m_documents += ids;
}

QCoro::Task<> AlertWatch::doCheckDocuments(QStringList ids)
{
    const QPointer self = this;
    const QPointer session = &m_lists.session();
    const QList<TrueAlert> reached =
        co_await session->worker().readOnDatabaseWorker([ids](DatabaseService &db) { return findReachedAlerts(db, ids); });
    if (!session || reached.isEmpty())
        co_return;
    // Also when the user has left meanwhile: nothing would look at these documents again.
    const QList<Notification> fired = co_await session->worker().runOnDatabaseWorker(
        [reached, now = QDateTime::currentDateTime()](DatabaseService &db) { return fireAlerts(db, reached, now); });
    if (self)
        tell(fired);
}

void AlertWatch::tell(const QList<Notification> &fired)
{
    if (fired.isEmpty())
        return;
    if (RecordList *alerts = m_lists.list(QStringLiteral("alerts")); alerts->loaded())
        alerts->load();
    NotificationsList::of(m_lists.session()).announce(fired);
}
