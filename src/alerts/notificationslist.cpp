#include "alerts/notificationslist.h"
#include "alerts/knownfigures.h"
#include "base/translator.h"
#include "session/navigation.h"
#include "session/recordlists.h"
#include "session/session.h"
#include "ui/forms.h"
#include "ui/messages.h"

static constexpr int mostPopUps = 3; ///< at once: more would cover the till

NotificationsList::NotificationsList(const RecordKind &kind, Session &session)
    : ListHolder(session.repository<Repository<Notification>>(), kind), m_session(session)
{
    const auto count = [this] { launch(countUnseen()); };
    connect(this, &RecordList::rightsChanged, this, count);
    connect(this, &RecordList::removed, this, count);
    connect(this, &RecordList::loadingChanged, this, [this, count] {
        if (!loading())
            count();
    });
    count();
}

NotificationsList &NotificationsList::of(const Session &session)
{
    return dynamic_cast<NotificationsList &>(*session.lists().list(QStringLiteral("notifications")));
}

bool NotificationsList::isOffered() const { return m_session.hasPermission(PermissionKey::canShowNotifications); }

QString NotificationsList::bodyForUser(const QString &body) const
{
    return withKnownFigures(body, [this](PermissionKey right) { return m_session.hasPermission(right); });
}

QVariant NotificationsList::data(const QModelIndex &index, int role) const
{
    const QVariant value = ListHolder::data(index, role);
    return roleNames().value(role) == "body" ? bodyForUser(value.toString()) : value;
}

void NotificationsList::announce(const QList<Notification> &stored)
{
    if (m_loaded)
        for (const Notification &notification : stored)
            put(notification);
    if (!isOffered() || stored.isEmpty())
        return;
    launch(countUnseen());
    if (stored.size() <= mostPopUps) {
        for (const Notification &notification : stored)
            popUp(notification);
        return;
    }
    const QPointer self = this;
    const Messages::Footer footer{qtTrId("notifications"), QStringLiteral("bell"),
                                  [self] {
                                      if (self)
                                          self->m_session.navigation()->open(QStringLiteral("notifications"));
                                  },
                                  true};
    Messages::instance()->showInfoFlash(
        Translator::filled(qtTrId("new notifications: {count}"), {{QStringLiteral("count"), stored.size()}}), {}, footer);
}

void NotificationsList::popUp(const Notification &notification)
{
    const QPointer self = this;
    const Messages::Footer footer{qtTrId("View Details"), QStringLiteral("eye"),
                                  [self, notification] {
                                      if (self) // the user may have signed out meanwhile
                                          self->show(notification);
                                  },
                                  true};
    Messages::instance()->showInfoFlash(notification.title, {}, notification.actions.isEmpty() ? Messages::Footer() : footer);
}

void NotificationsList::show(const Notification &notification)
{
    if (!isOffered())
        return;
    if (!notification.id.isEmpty() && !notification.read.isValid())
        markRead(notification.id);
    Notification shown = notification;
    shown.body = bodyForUser(notification.body);
    Forms::instance()->show(QStringLiteral("Alerts/NotificationDetailsDialog"),
                            {{QStringLiteral("notification"), toJson(shown).toVariant()}});
}

void NotificationsList::show(const QString &id)
{
    if (const int row = find(id); row >= 0)
        show(Notification(rows()[row]));
}

void NotificationsList::setUnseen(int unseen)
{
    if (m_unseen == unseen)
        return;
    m_unseen = unseen;
    emit unseenChanged();
}

QCoro::Task<> NotificationsList::countUnseen()
{
    const int counting = ++m_counting;
    if (!isOffered()) {
        setUnseen(0);
        co_return;
    }
    const auto count = [](DatabaseService &db) {
        Statement row =
            db.selectWithArguments("SELECT COUNT(*) FROM Notifications WHERE deletedAt IS NULL AND seen IS NULL AND read IS NULL");
        row.next();
        return int(row.integer(0));
    };
    const int unseen = co_await whileAlive(this, repository().worker().runOnDatabaseWorker(count));
    if (counting == m_counting)
        setUnseen(unseen);
}

void NotificationsList::markAllSeen() { perform(doMarkAllSeen()); }
void NotificationsList::markRead(const QString &id) { perform(doMarkRead(id)); }

QCoro::Task<> NotificationsList::doMarkAllSeen()
{
    if (!isOffered())
        co_return;
    const auto mark = [now = QDateTime::currentDateTime()](DatabaseService &db) {
        db.execute("UPDATE Notifications SET seen = ? WHERE seen IS NULL", now);
    };
    co_await whileAlive(this, repository().worker().runOnDatabaseWorker(mark));
    load();
}

QCoro::Task<> NotificationsList::doMarkRead(QString id)
{
    if (!isOffered())
        co_return;
    const auto mark = [id, now = QDateTime::currentDateTime()](DatabaseService &db) {
        db.execute("UPDATE Notifications SET read = ? WHERE id = ? AND read IS NULL", now, id);
        return readById<Notification>(db, id);
    };
    const std::optional<Notification> notification = co_await whileAlive(this, repository().worker().runOnDatabaseWorker(mark));
    if (notification && find(id) >= 0)
        put(*notification);
    co_await countUnseen();
}

QString NotificationsList::relativeTime(const QDateTime &time, const QDateTime &now)
{
    const qint64 minutes = time.msecsTo(now) / 60'000, hours = minutes / 60, days = hours / 24;
    if (days >= 7 || minutes < 0) // a clock that was wrong has written the future
        return time.toString(QStringLiteral("d/M/yyyy")) + qtTrId(" at ") + time.toString(QStringLiteral("HH:mm"));
    if (days == 1)
        return qtTrId("yesterday");
    if (days > 1)
        return qtTrId("days ago", int(days));
    if (hours > 0)
        return qtTrId("hours ago", int(hours));
    return minutes == 0 ? qtTrId("just now") : qtTrId("minutes ago", int(minutes));
}
