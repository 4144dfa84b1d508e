#pragma once
#include "lists/recordlist.h"
#include "records/reminders.h"

class Session;

/// What the shop has been told. A new notification pops up, and the menus count those that nobody has seen yet; both only for
/// users who may see notifications.
class NotificationsList : public ListHolder<Notification>
{
    Q_OBJECT
    Q_PROPERTY(int unseen READ unseen NOTIFY unseenChanged)
public:
    NotificationsList(const RecordKind &kind, Session &session);
    static NotificationsList &of(const Session &session);
    QVariant data(const QModelIndex &index, int role) const override;

    /// Tells of notifications that have just been stored by somebody else, as part of their own transaction.
    void announce(const QList<Notification> &stored);
    int unseen() const { return m_unseen; }

    Q_INVOKABLE void markAllSeen();
    Q_INVOKABLE void markRead(const QString &id);
    /// Marks a notification as read and shows all of it. One that has popped up may be shown before the list has it.
    void show(const Notification &notification);
    Q_INVOKABLE void show(const QString &id);

    /// How long ago something was, in words; after a week its date and time.
    Q_INVOKABLE static QString relativeTime(const QDateTime &time, const QDateTime &now = QDateTime::currentDateTime());

signals:
    void unseenChanged();

private:
    bool isOffered() const; ///< whether the user may see notifications
    QString bodyForUser(const QString &body) const;
    void popUp(const Notification &notification);
    void setUnseen(int unseen);
    QCoro::Task<> countUnseen();
    QCoro::Task<> doMarkAllSeen();
    QCoro::Task<> doMarkRead(QString id);

    Session &m_session;
    int m_unseen = 0;
    int m_counting = 0; ///< so that an overtaken count changes nothing
};
