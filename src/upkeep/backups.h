#pragma once
#include "base/background.h"
#include "base/flow.h"
#include "upkeep/datafolder.h"
#include <QObject>
#include <QTimer>
#include <atomic>
#include <functional>

class DatabaseWorker;
class Prefs;

/// Copies of the whole data folder: by hand, each hour or so, and on closing. They are written beside the interface, one after
/// the other, and each is read back before it counts. To restore one, copy its folder to where the data folder was.
///
/// Several tills may keep theirs in one folder. Each backup says whose it is, and automatic ones only take the place of their own.
class Backups : public QObject
{
    Q_OBJECT
    Q_PROPERTY(int progress READ progress NOTIFY progressChanged)
public:
    /// `prefs` and `worker` must live longer.
    Backups(const ProgramFolders &folders, Prefs &prefs, DatabaseWorker &worker, QObject *parent = nullptr);
    ~Backups() override;

    int progress() const { return m_progress; } ///< percent of the backup that is being written, -1 when there is none

    int loadMaxBackupNumber();        ///< of automatic backups; older ones are deleted
    int loadAutoBackupPeriod();       ///< in minutes
    QString loadDefaultBackupPath();  ///< may name a folder that is gone
    QString automaticBackupsFolder(); ///< where they are now; may take its time like `isExistingFolder`
    /// Takes the texts of the settings page. Fails with what is wrong with them; the result is there when they are stored.
    QFuture<void> saveBackupSettings(const QString &maxNumber, const QString &period, const QString &path);

    /// The result is the new backup's folder, or why there is none. Without an existing folder the documents take it.
    ///
    /// `then` is what only a good backup may be followed by. It runs beside the interface once the backup is complete, and when
    /// it fails, the result fails.
    QFuture<QString> makeManualBackup(const QString &folder, const std::function<void(const QString &backup)> &then = {});
    QFuture<QString> makeAutomaticBackup();

    /// Makes an automatic backup after each period from now on. A changed period counts from the next start.
    void schedulePeriodicAutoBackup();
    /// Fails with why there is no backup; whether the program closes all the same is the user's choice.
    QFuture<void> autoBackupOnClose();

    /// While the shop can't be opened, automatic backups rest: what is wrong with it must not push out the good ones.
    void setResting(bool isResting) { m_isResting = isResting; }

    /// Whether a shop's file is free of damage. It takes the time to read the whole file.
    QFuture<bool> isSound(const QString &database);

    /// Says no more of it until a periodic backup has succeeded.
    void keepFailure() { m_isFailureKept = true; }

signals:
    void progressChanged();
    void periodicBackupFailed(const QString &problem);

private:
    QString automaticBackupsFolder(const QString &chosen) const;
    /// A new backup and the databases in it that are damaged as their shops are.
    struct Written
    {
        QString folder;
        QStringList damaged;
    };
    Written writeBackup(const QString &kindFolder);
    QString writeAutomaticBackup(const QString &chosen, int maxNumber);
    QByteArray origin() const;
    bool isOwn(const QString &backup) const;
    QStringList ownBackups(const QString &folder) const;
    QStringList surplus(const QString &folder, int count, QStringList damaged) const;
    void makeRoom(const QString &folder) const;
    bool hasWhole(const QString &database) const;
    QStringList copyFolderTree(const QString &source, const QString &target);
    QFuture<void> makeBackupOfShops(); ///< makes none where there is no shop
    QCoro::Task<> makePeriodicBackup();
    bool isWhole(const QString &database) const;
    void setProgress(int percent); ///< from any thread

    const ProgramFolders m_folders;
    Prefs &m_prefs;
    DatabaseWorker &m_worker;
    QTimer m_timer{this};
    int m_progress = -1;
    bool m_isResting = false;
    bool m_isPeriodicUnderWay = false;
    bool m_isFailureKept = false;
    std::atomic_bool m_isEnding = false;
    BackgroundThread m_thread; // the last member: it ends before what its jobs use
};
