#pragma once
#include <QCoroTask>
#include <QFuture>
#include <QObject>
#include <qqmlintegration.h>

/// Ends the program safely: asks, makes a backup, and only then lets the window go. Without a backup it closes only when the user
/// wants that. Reports that are on their way, as at the end of a shift, may arrive. When the system ends the program, nobody is asked.
class ClosingHolder : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(Stage stage READ stage NOTIFY stageChanged)
    Q_PROPERTY(QString problem READ problem NOTIFY stageChanged) ///< why there is no backup
    Q_PROPERTY(int progress READ progress NOTIFY progressChanged)
public:
    enum Stage { Open, Asking, BackingUp, Failed, Sending, Done };
    Q_ENUM(Stage)

    explicit ClosingHolder(QObject *parent = nullptr);

    Stage stage() const { return m_stage; }
    QString problem() const { return m_problem; }
    int progress() const; ///< of the backup, in percent

    Q_INVOKABLE void handleWindowClose();
    Q_INVOKABLE void backUpAgain();
    Q_INVOKABLE void closeWithoutBackup();

signals:
    void stageChanged();
    void progressChanged();

private:
    QCoro::Task<> confirmAndClose();
    QCoro::Task<> backUpAndClose();
    void closeForSystem();
    void setStage(Stage stage);

    Stage m_stage = Open;
    QString m_problem;
    QFuture<void> m_backup; ///< the last one
};
