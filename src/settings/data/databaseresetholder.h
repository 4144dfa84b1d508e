#pragma once
#include "base/flow.h"
#include "upkeep/databasereset.h"
#include <QVariantList>
#include <qqmlintegration.h>

/// Leads through a reset of the database: what to clear, an administrator's password, the reset itself, the way back to the
/// sign-in. Nothing is cleared without the steps before it.
class DatabaseResetHolder : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(Stage stage READ stage NOTIFY stateChanged)
    Q_PROPERTY(QVariant categories READ categories NOTIFY countsChanged) ///< of what can be cleared; empty until it is counted
    Q_PROPERTY(QStringList chosen READ chosen NOTIFY stateChanged)       ///< keys of categories
    Q_PROPERTY(bool allChosen READ areAllChosen NOTIFY stateChanged)
    Q_PROPERTY(bool busy READ isBusy NOTIFY stateChanged)         ///< while the password is being checked
    Q_PROPERTY(QString error READ error NOTIFY stateChanged)      ///< why the current step does not go on
    Q_PROPERTY(int progress READ progress NOTIFY progressChanged) ///< of the backup in percent, -1 when it is done
public:
    enum Stage { Idle, Choosing, Authorizing, Resetting };
    Q_ENUM(Stage)

    explicit DatabaseResetHolder(QObject *parent = nullptr);

    Stage stage() const { return m_stage; }
    QVariantList categories() const;
    QStringList chosen() const;
    bool areAllChosen() const { return m_chosen == ResetCategories::allBut(); }
    bool isBusy() const { return m_busy; }
    QString error() const { return m_error; }
    int progress() const;

    Q_INVOKABLE void start() { launch(count()); }
    Q_INVOKABLE void choose(const QString &category, bool wanted); ///< with those that have to go with it
    Q_INVOKABLE void chooseAll(bool wanted);
    Q_INVOKABLE void confirmChoice(); ///< asks for an administrator
    Q_INVOKABLE void authorize(const QString &username, const QString &password) { launch(authorizeAndReset(username, password)); }
    Q_INVOKABLE void leave(Stage step); ///< gives the reset up, unless it has gone on from that step

signals:
    void stateChanged();
    void countsChanged();
    void progressChanged();

private:
    QCoro::Task<> count();
    QCoro::Task<> authorizeAndReset(QString username, QString password);
    QCoro::Task<> reset();
    void setStage(Stage stage, const QString &error = {});

    Stage m_stage = Idle;
    QList<qint64> m_counts;
    ResetCategories m_chosen;
    bool m_busy = false;
    QString m_error;
};
