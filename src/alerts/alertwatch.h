#pragma once
#include "base/flow.h"
#include "records/reminders.h"
#include <QObject>
#include <QTimer>

class RecordLists;

/// Fires the shop's alerts while somebody is signed in: at their times, and when documents change what they watch. It also tells when
/// the folder for backups is gone, or none can be made.
class AlertWatch : public QObject
{
public:
    explicit AlertWatch(RecordLists &lists);

private:
    QCoro::Task<> checkTimes();
    QCoro::Task<> checkBackups();
    QCoro::Task<> tellOfNoBackup(QString problem);
    QCoro::Task<> notify(QString title, QString body);
    QCoro::Task<> doCheckDocuments(QStringList ids);
    void checkDocuments(const QStringList &ids);
    void wait(const QDateTime &looked);
    void tell(const QList<Notification> &fired);

    RecordLists &m_lists;
    QTimer m_timer;
    int m_checks = 0;
    QDateTime m_next;        ///< when an alert is due; invalid while none waits
    QStringList m_documents; ///< changed, and not yet looked at
};
