#include "backupsettingsholder.h"
#include "settings/allowed.h"
#include "upkeep/backups.h"

BackupSettingsHolder::BackupSettingsHolder(QObject *parent) : QObject(parent)
{
    Backups &backups = Session::instance()->backups();
    m_folder = backups.loadDefaultBackupPath();
    m_maxNumber = QString::number(backups.loadMaxBackupNumber());
    m_period = QString::number(backups.loadAutoBackupPeriod());
    m_stored = texts();
    connect(&backups, &Backups::progressChanged, this, &BackupSettingsHolder::progressChanged);
}

int BackupSettingsHolder::progress() const { return std::max(0, Session::instance()->backups().progress()); }
QString BackupSettingsHolder::documentsFolder() const { return Session::instance()->folders().documents; }

QCoro::Task<> BackupSettingsHolder::doSave()
{
    if (!isAllowed(PermissionKey::canShowDBSettings))
        co_return;
    const QStringList sent = texts();
    m_saving = true;
    emit stateChanged();
    const QFuture<void> saving = Session::instance()->backups().saveBackupSettings(m_maxNumber, m_period, m_folder);
    const bool succeeded = co_await whileAlive(this, Messages::instance()->showOutcome(saving, qtTrId("saved successfully")));
    m_saving = false;
    if (succeeded)
        m_stored = sent;
    emit stateChanged();
}

QCoro::Task<> BackupSettingsHolder::doMakeBackup(QString folder)
{
    if (!isAllowed(PermissionKey::canShowDBSettings))
        co_return;
    m_backingUp = true;
    emit stateChanged();
    const QFuture<void> backup(Session::instance()->backups().makeManualBackup(folder));
    co_await whileAlive(this, Messages::instance()->showOutcome(backup, qtTrId("Backup saved successfully")));
    m_backingUp = false;
    emit stateChanged();
}
