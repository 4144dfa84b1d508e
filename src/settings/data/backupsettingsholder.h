#pragma once
#include "base/flow.h"
#include <QObject>
#include <QStringList>
#include <qqmlintegration.h>

/// Where backups go, how many are kept and how often they are made, while that is being changed; and the backup by hand.
class BackupSettingsHolder : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString folder MEMBER m_folder NOTIFY stateChanged)
    Q_PROPERTY(QString maxNumber MEMBER m_maxNumber NOTIFY stateChanged)
    Q_PROPERTY(QString period MEMBER m_period NOTIFY stateChanged) ///< in minutes
    Q_PROPERTY(bool changed READ isChanged NOTIFY stateChanged)
    Q_PROPERTY(bool saving READ isSaving NOTIFY stateChanged)
    Q_PROPERTY(bool backingUp READ isBackingUp NOTIFY stateChanged)
    Q_PROPERTY(int progress READ progress NOTIFY progressChanged) ///< of a backup, in percent
    Q_PROPERTY(QString documentsFolder READ documentsFolder CONSTANT)
public:
    explicit BackupSettingsHolder(QObject *parent = nullptr);

    bool isChanged() const { return texts() != m_stored; }
    bool isSaving() const { return m_saving; }
    bool isBackingUp() const { return m_backingUp; }
    int progress() const;
    QString documentsFolder() const;

    Q_INVOKABLE void save() { launch(doSave()); }
    Q_INVOKABLE void makeBackup(const QString &folder) { launch(doMakeBackup(folder)); }

signals:
    void stateChanged();
    void progressChanged();

private:
    QStringList texts() const { return {m_folder, m_maxNumber, m_period}; }
    QCoro::Task<> doSave();
    QCoro::Task<> doMakeBackup(QString folder);

    QString m_folder, m_maxNumber, m_period;
    QStringList m_stored;
    bool m_saving = false, m_backingUp = false;
};
