#pragma once
#include "base/flow.h"
#include "data/repository.h"
#include "records/people.h"
#include "records/shop.h"
#include "upkeep/datafolder.h"
#include <QCoroTask>
#include <QObject>
#include <QQmlPropertyMap>
#include <memory>
#include <qqmlintegration.h>

class Backups;
class Navigation;
class PosProfiles;
class Prefs;
class QJSEngine;
class QQmlEngine;
class RecordLists;
class UserPrefs;

/// Values by name for QML, which can't change them. A binding costs a fortieth of what a map by value does, and hears only of
/// the value that it reads.
class SharedValues : public QQmlPropertyMap
{
public:
    void show(const QVariantMap &values);

private:
    QVariant updateValue(const QString &key, const QVariant &) override { return value(key); }
};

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
    // By the keys of the records. qmllint takes the members of a QVariant as they come, those of a map as faults.
    Q_PROPERTY(QVariant settings READ sharedSettings CONSTANT)
    Q_PROPERTY(QVariant user READ userMap NOTIFY userChanged)
    Q_PROPERTY(QVariant rights READ sharedRights CONSTANT) ///< each of them true or false: `Session.rights.canAddUnits`
    Q_PROPERTY(QVariant preferences READ preferences NOTIFY preferencesChanged)
    Q_PROPERTY(QString dataFolder READ dataFolder CONSTANT)
    Q_PROPERTY(QString backupsFolder READ backupsFolder NOTIFY stateChanged)
    Q_PROPERTY(QVariant lists READ sharedLists NOTIFY listsChanged) ///< `RecordLists`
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
    QVariant sharedSettings() { return QVariant::fromValue<QObject *>(&m_sharedSettings); }
    void setSettings(const Settings &settings); ///< as they were stored, or as the first run has them so far
    /// Takes effect once it is stored.
    QFuture<Settings> saveSettings(const Settings &settings);

    const std::optional<User> &user() const { return m_user; }
    QVariantMap userMap() const; ///< empty while nobody is signed in
    QVariant sharedRights() { return QVariant::fromValue<QObject *>(&m_sharedRights); }
    bool hasPermission(PermissionKey right) const
    {
        return m_user && m_user->role.permissions.contains(right);
    } ///< every check of a right ends here
    Q_INVOKABLE bool hasPermission(const QString &right) const;

    QVariantMap preferences() const;
    /// Takes effect at once. `preferenceNotSaved` tells when it will not outlast the program.
    Q_INVOKABLE void setPreference(const QString &key, const QVariant &value) { launch(doSetPreference(key, value)); }

    /// Opens the shop that was open last, or begins the first run.
    Q_INVOKABLE void openShop() { launch(doOpenShop({})); }
    /// Signs out and opens another shop. It becomes the current one once it is open.
    Q_INVOKABLE void switchPosProfile(const QString &posId) { launch(doOpenShop(posId)); }
    /// Tries once more what ended with `Failed`.
    Q_INVOKABLE void retry() { launch(doOpenShop(m_wantedPos)); }
    /// Signs out and begins the first run of a further shop. `openShop` goes back.
    Q_INVOKABLE void addPosProfile() { beginFirstRun(); }

    /// Ends with `SignedIn`, or with `signInFailed`.
    Q_INVOKABLE void signIn(const QString &username, const QString &password) { launch(doSignIn(username, password)); }
    Q_INVOKABLE void signOut() { launch(doSignOut()); }

    /// What a user does may have changed the one who is signed in, or their role.
    void refreshUser() { launch(doRefreshUser()); }

    RecordLists &lists() const { return *m_lists; }
    QVariant sharedLists() const;
    Navigation *navigation() const { return m_navigation.get(); }
    DatabaseWorker &worker() { return m_worker; }
    template <class Records> const Records &repository() { return m_repositories.get<Records>(); }
    const ProgramFolders &folders() const { return m_folders; }
    const QString &shopId() const { return m_settings.currentPOS; } ///< of the open shop; empty during the first run
    QString picturesFolder() const;                                 ///< the same
    QString dataFolder() const { return m_folders.data; }
    QString backupsFolder();
    const PosProfiles &profiles() const { return *m_profiles; }
    Prefs &prefs() { return *m_prefs; }
    UserPrefs &userPrefs() { return *m_userPrefs; }
    const UserPrefs &userPrefs() const { return *m_userPrefs; }
    Backups &backups() { return *m_backups; }

    /// What the user has to know about the shop's data and nobody has told yet.
    QStringList takeNotices() { return std::exchange(m_notices, {}); }

signals:
    void stateChanged();
    void settingsChanged();
    void userChanged();
    void preferencesChanged();
    void preferenceNotSaved(const QString &message);
    void noticed(); ///< there are new notices to take
    void listsChanged();
    void signInFailed(Session::SignInProblem problem, const QString &message);

private:
    QCoro::Task<> doOpenShop(QString posId);
    QCoro::Task<> doSignIn(QString username, QString password);
    QCoro::Task<> doSignOut();
    QCoro::Task<> doRefreshUser();
    QCoro::Task<> checkShop(QString database);
    void notice(const QString &message);
    QCoro::Task<> doSetPreference(QString key, QVariant value);

    void beginFirstRun();
    void setState(State state, const QString &error = {});
    void setUser(const std::optional<User> &user);
    void showRights();
    void forgetUser(); ///< with all that they have chosen: preferences, and the lists with their filters, looks and selections
    void resetLists();
    void applyPreferences();
    void chooseLanguage();

    const ProgramFolders m_folders;
    const std::unique_ptr<const PosProfiles> m_profiles;
    const std::unique_ptr<Prefs> m_prefs;
    const std::unique_ptr<UserPrefs> m_userPrefs;
    Repositories m_repositories{m_worker}; // before the worker: what is queued there outlives the lists
    DatabaseWorker m_worker;
    const std::unique_ptr<Backups> m_backups;

    State m_state = Starting;
    QString m_error;
    QStringList m_notices;
    Settings m_settings;
    QString m_shopLocale; ///< the language that the settings name
    std::optional<User> m_user;
    SharedValues m_sharedSettings, m_sharedRights;
    QObject m_leavingLists; ///< parent of those of before, which must not outlive the session
    std::unique_ptr<RecordLists> m_lists;
    std::unique_ptr<Navigation> m_navigation;
    QString m_wantedPos; ///< the shop that was asked for last; empty for the current one
    int m_refreshes = 0; ///< of the user
    int m_opening = 0;   ///< counts changes of shop, so that an overtaken one ends
};
