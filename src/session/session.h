#pragma once
#include "data/backups.h"
#include "data/databaseworker.h"
#include "data/datafolder.h"
#include "data/posprofiles.h"
#include "data/prefs.h"
#include "data/settingsrepository.h"
#include "data/userprefs.h"
#include "session/recordlists.h"
#include <QCoroTask>
#include <QObject>
#include <memory>
#include <qqmlintegration.h>

class QJSEngine;
class QQmlEngine;

/// Which shop is open, who is signed in, and what they may do. `main()` makes the one object before the engine.
///
/// The window shows by `state` what there is to see. Leaving `SignedIn` ends all pages and everything that they hold.
class Session : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(State state READ state NOTIFY stateChanged)
    Q_PROPERTY(QString error READ error NOTIFY stateChanged)
    Q_PROPERTY(QVariantMap settings READ settingsMap NOTIFY settingsChanged)
    Q_PROPERTY(QVariantMap user READ userMap NOTIFY userChanged)
    Q_PROPERTY(QVariantMap rights READ rights NOTIFY userChanged)
    Q_PROPERTY(QVariantMap preferences READ preferences NOTIFY preferencesChanged)
    Q_PROPERTY(RecordLists *lists READ lists NOTIFY listsChanged)
public:
    enum State {
        Starting,  ///< the shop is being opened
        Failed,    ///< it cannot be opened; `error` says why
        FirstRun,  ///< there is no shop yet, or a further one is being set up
        SignedOut, ///< the shop is open
        SignedIn
    };
    Q_ENUM(State)
    enum SignInProblem { UnknownUser, Disabled, WrongPassword, NoAnswer };
    Q_ENUM(SignInProblem)

    explicit Session(const ProgramFolders &folders, QObject *parent = nullptr);
    ~Session() override;
    static Session *instance();
    static Session *create(QQmlEngine *, QJSEngine *);

    State state() const { return m_state; }
    QString error() const { return m_error; }

    const Settings &settings() const { return m_settings; }
    QVariantMap settingsMap() const { return toJson(m_settings).toVariant().toMap(); }
    void setSettings(const Settings &settings); ///< as they were stored, or as the first run has them so far

    const std::optional<User> &user() const { return m_user; }
    QVariantMap userMap() const; ///< empty while nobody is signed in
    QVariantMap rights() const;  ///< the rights that the user has, each true: `Session.rights.canAddUnits === true`
    Q_INVOKABLE bool hasPermission(const QString &right) const;

    QVariantMap preferences() const { return toJson(m_userPrefs.state()).toVariant().toMap(); }
    Q_INVOKABLE void setPreference(const QString &key, const QVariant &value);

    /// Opens the shop that was open last, or begins the first run.
    Q_INVOKABLE void openShop() { launch(doOpenShop(m_profiles.currentPos())); }
    /// Signs out and opens another shop. It becomes the current one once it is open.
    Q_INVOKABLE void switchPosProfile(const QString &posId) { launch(doOpenShop(posId)); }
    /// Signs out and begins the first run of a further shop. `openShop` goes back.
    Q_INVOKABLE void addPosProfile() { launch(beginFirstRun()); }

    /// Ends with `SignedIn`, or with `signInFailed`.
    Q_INVOKABLE void signIn(const QString &username, const QString &password) { launch(doSignIn(username, password)); }
    Q_INVOKABLE void signOut() { launch(doSignOut()); }

    RecordLists *lists() const { return m_lists.get(); }
    DatabaseWorker &worker() { return m_worker; }
    const ProgramFolders &folders() const { return m_folders; }
    QString picturesFolder() const; ///< of the open shop; empty during the first run
    const PosProfiles &profiles() const { return m_profiles; }
    Prefs &prefs() { return m_prefs; }
    UserPrefs &userPrefs() { return m_userPrefs; }
    Backups &backups() { return m_backups; }

signals:
    void stateChanged();
    void settingsChanged();
    void userChanged();
    void preferencesChanged();
    void listsChanged();
    void signInFailed(Session::SignInProblem problem, const QString &message);

private:
    QCoro::Task<> doOpenShop(QString posId);
    QCoro::Task<> beginFirstRun();
    QCoro::Task<> doSignIn(QString username, QString password);
    QCoro::Task<> doSignOut();
    QCoro::Task<> refreshUser();

    void setState(State state, const QString &error = {});
    void setUser(const std::optional<User> &user);
    void forgetUser(); ///< with all lists, selections and preferences
    void resetLists();

    const ProgramFolders m_folders;
    const PosProfiles m_profiles;
    Prefs m_prefs;
    UserPrefs m_userPrefs;
    DatabaseWorker m_worker;
    Backups m_backups;
    const SettingsRepository m_settingsRepository;
    const UsersRepository m_users;

    State m_state = Starting;
    QString m_error;
    Settings m_settings;
    std::optional<User> m_user;
    std::unique_ptr<RecordLists> m_lists;
    int m_opening = 0; ///< counts changes of shop, so that an overtaken one ends
};
