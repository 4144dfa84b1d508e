/*
 * Holds what the whole program shares: the open shop, its settings, the signed-in user with their
 * rights and preferences, and the lists of records. Opening a shop leads from Starting to
 * SignedOut or Failed, or to FirstRun when there is no shop, and signing in leads on to SignedIn.
 * Database work runs on the worker, and its results are applied here afterwards. Since another
 * shop may have been opened meanwhile, m_opening counts the openings, and a late result with an
 * older number is dropped. The setters emit their signals only for real changes.
 */
#include "session/session.h"
#include "base/outcome.h"
#include "base/soundcues.h"
#include "base/translator.h"
#include "data/settingsrepository.h"
#include "data/usersrepository.h"
#include "session/navigation.h"
#include "session/recordlists.h"
#include "upkeep/backups.h"
#include "upkeep/posprofiles.h"
#include "upkeep/userprefs.h"
#include <QFileInfo>
#include <QGuiApplication>
#include <QJSEngine>

static Session *s_instance = nullptr;

void SharedValues::show(const QVariantMap &values)
{
    // Keys that are no longer there are emptied rather than left with old values, and equal values
    // aren't written again. After a=1, b=2, showing a=1, c=3 leaves a alone, empties b and adds c.
    for (const QString &key : keys())
        if (!values.contains(key))
            insert(key, {});
    for (auto value = values.begin(); value != values.end(); ++value)
        if (!contains(value.key()) || this->value(value.key()) != value.value())
            insert(value.key(), value.value());
}

Session::Session(const ProgramFolders &folders, QObject *parent)
    : QObject(parent), m_folders(folders), m_profiles(std::make_unique<PosProfiles>(folders.data)),
      m_prefs(std::make_unique<Prefs>(folders.support)), m_userPrefs(std::make_unique<UserPrefs>(*m_prefs)),
      m_backups(std::make_unique<Backups>(folders, *m_prefs, m_worker))
{
    // Stands before the lists and the navigation are built, so that whatever they create can
    // already reach the session.
    s_instance = this;
    showRights();
    m_sharedSettings.show(toJson(m_settings).toVariant().toMap());
    resetLists();
    connect(m_userPrefs.get(), &UserPrefs::changed, this, &Session::applyPreferences);
    connect(m_userPrefs.get(), &UserPrefs::changed, this, &Session::preferencesChanged);
    connect(&Translator::instance(), &Translator::localeChanged, this, [this] {
        const Json locale = Translator::instance().locale();
        if (m_prefs->value(QStringLiteral("locale")) != locale) // it is what the program has just started in
            m_prefs->set(QStringLiteral("locale"), locale);
    });
    SoundCues::instance().setVolumeSource([this](SoundCues::SoundCue cue) {
        switch (cue) {
        case SoundCues::Notify: return m_settings.notificationSounds;
        case SoundCues::Info: return m_settings.infoSounds;
        case SoundCues::Success: return m_settings.successSounds;
        case SoundCues::Warning: return m_settings.warningSounds;
        case SoundCues::Error: return m_settings.errorSounds;
        case SoundCues::Danger: return m_settings.dangerousSounds;
        }
        return 1.0;
    });
    // Comes last, because its constructor reads the settings, the user and the preferences.
    m_navigation = std::make_unique<Navigation>(*this);
}

Session::~Session()
{
    // The source set in the constructor holds a pointer to this session, and the sound cues live
    // on.
    SoundCues::instance().setVolumeSource({});
    s_instance = nullptr;
}

Session *Session::instance() { return s_instance; }

Session *Session::create(QQmlEngine *, QJSEngine *)
{
    // A session must exist before QML first asks for it. It belongs to C++, so the engine must not
    // delete it.
    QJSEngine::setObjectOwnership(s_instance, QJSEngine::CppOwnership);
    return s_instance;
}

QVariantMap Session::preferences() const { return toJson(m_userPrefs->state()).toVariant().toMap(); }

QString Session::backupsFolder() { return m_backups->automaticBackupsFolder(); }

void Session::setState(State state, const QString &error)
{
    // The error counts too: a second failure with another message is announced.
    if (m_state == state && m_error == error)
        return;
    m_backups->setResting(state == Failed);
    m_state = state;
    m_error = error;
    emit stateChanged();
}

void Session::setSettings(const Settings &settings)
{
    // Another id counts as a change even where the comparison finds the settings equal.
    if (m_settings == settings && m_settings.id == settings.id)
        return;
    m_settings = settings;
    // Updated before the signal, so that receivers find the same settings in both places.
    m_sharedSettings.show(toJson(settings).toVariant().toMap());
    emit settingsChanged();
}

// Reads the database, so it is called on the worker. Empty when the language isn't found.
static QString localeOf(DatabaseService &db, const Settings &settings)
{
    const std::optional<Language> language = readById<Language>(db, settings.defaultLanguageId);
    return language ? language->locale() : QString();
}

QFuture<Settings> Session::saveSettings(const Settings &settings)
{
    const int opening = m_opening;
    auto saving = m_worker.runOnDatabaseWorker([settings](DatabaseService &db) {
        const Settings stored = ::saveSettings(db, settings);
        return std::pair(stored, localeOf(db, stored));
    });
    return saving.then(this, [=, this](const std::pair<Settings, QString> &stored) {
        // The caller still gets what was stored, but the shop that is open now keeps its own
        // settings.
        if (opening != m_opening) // another shop is open
            return stored.first;
        setSettings(stored.first);
        if (m_shopLocale != stored.second) {
            m_shopLocale = stored.second;
            chooseLanguage();
        }
        return stored.first;
    });
}

/// What the user has chosen for themselves, else the language that they are said to speak, else that of the shop.
void Session::chooseLanguage()
{
    // The first locale that the translator accepts ends the search; if it takes none, the language
    // stays as it is.
    for (const QString &locale :
         {m_userPrefs->state().locale, m_user && m_user->language ? m_user->language->locale() : QString(), m_shopLocale})
        if (Translator::instance().setLocale(locale))
            return;
}

void Session::setUser(const std::optional<User> &user)
{
    if (m_user == user)
        return;
    m_user = user;
    // Rights and language come before the signal, so that whoever hears it already sees those of
    // the new user.
    showRights();
    chooseLanguage();
    emit userChanged();
}

QVariantMap Session::userMap() const { return m_user ? toJson(*m_user).toVariant().toMap() : QVariantMap(); }

void Session::showRights()
{
    QVariantMap rights;
    // The index is turned into the key, so the texts must stand in the order of PermissionKey,
    // from 0 without gaps.
    for (size_t i = 0; i < EnumTexts<PermissionKey>::texts.size(); ++i)
        rights.insert(QString::fromLatin1(EnumTexts<PermissionKey>::texts[i]), hasPermission(PermissionKey(i)));
    m_sharedRights.show(rights);
}

QVariant Session::sharedLists() const { return QVariant::fromValue<QObject *>(m_lists.get()); }

bool Session::hasPermission(const QString &right) const
{
    const auto key = enumFromText<PermissionKey>(right);
    // An unknown name is refused like a missing right, but with a warning, as it is probably
    // misspelt. An empty one is refused silently.
    if (!key && !right.isEmpty())
        qWarning("No right is called %s.", qUtf8Printable(right));
    return key && hasPermission(*key);
}

QString Session::picturesFolder() const { return shopId().isEmpty() ? QString() : posPicturesFolder(m_folders.data, shopId()); }

QCoro::Task<> Session::doSetPreference(QString key, QVariant value)
{
    // Going through JSON lets a field be set by its name. The key and the value belong to the
    // coroutine, not to the caller, so they outlast the waiting below.
    const QFuture<void> saving = m_userPrefs->updateUserPrefs([&](UserPrefsState &state) {
        Json map = toJson(state);
        map.set(key, Json::fromVariant(value));
        state = fromJson<UserPrefsState>(map);
    });
    const QString error = (co_await whileAlive(this, outcomeOf(saving))).error;
    if (!error.isEmpty())
        emit preferenceNotSaved(error);
}

void Session::applyPreferences()
{
    chooseLanguage();
    QGuiApplication::setLayoutDirection(m_userPrefs->state().textDirection.value_or(Qt::LayoutDirectionAuto));
}

void Session::resetLists()
{
    // Pages that are just closing may still look at the old ones.
    if (m_lists) {
        // The new parent deletes the old lists with the session if the event loop ends before
        // deleteLater() is carried out.
        m_lists->setParent(&m_leavingLists);
        m_lists.release()->deleteLater();
    }
    m_lists = std::make_unique<RecordLists>(*this);
    emit listsChanged();
}

void Session::forgetUser()
{
    setUser({});
    m_userPrefs->resetUserPrefs();
    resetLists();
}

QCoro::Task<> Session::doOpenShop(QString posId)
{
    // The session may be gone after a wait, so this is asked before any member is used.
    const QPointer self = this;
    const int opening = ++m_opening;
    m_wantedPos = posId;
    setState(Starting);
    forgetUser();
    QString error;
    try {
        // Without an id the current shop of the profiles is opened; if there is none either, the
        // first run begins.
        if (posId.isEmpty())
            posId = m_profiles->currentPos();
        if (posId.isEmpty()) {
            beginFirstRun();
            co_return;
        }
        const QString path = posDatabasePath(m_folders.data, posId);
        // The size is 0 for a missing file as well as for an empty one.
        if (QFileInfo(path).size() == 0) // opening would make a new one
            throw Failure(QStringLiteral("database missing"));
        m_worker.closePosDatabase(); // behind what is still queued for the shop that was open
        const QFuture<void> opened = m_worker.openPosDatabase(path, m_folders.data);
        // Queued before the opening is awaited. That one is awaited first, so that a file that
        // can't be opened is reported as such and not as a failed reading.
        const auto reading = m_worker.runOnDatabaseWorker([](DatabaseService &db) {
            const std::optional<Settings> settings = readSettings(db);
            return std::pair(settings, settings ? localeOf(db, *settings) : QString());
        });
        co_await opened;
        const auto [stored, locale] = co_await reading;
        // If a second shop is opened while the first is still being read, the count has moved
        // from, say, 4 to 5, and the first ends here without touching the settings.
        if (!self || opening != m_opening)
            co_return;
        if (!stored)
            throw Failure(QStringLiteral("database without settings"));
        if (m_profiles->currentPos() != posId)
            m_profiles->setCurrentPos(posId);
        Settings settings = *stored;
        // These come from the profiles and the program on each opening, whatever the database
        // holds.
        settings.currentPOS = posId;
        settings.posList = m_profiles->posList();
        settings.version = QCoreApplication::applicationVersion();
        setSettings(settings);
        m_shopLocale = locale;
        chooseLanguage();
        // Not awaited, so that signing in needn't wait for the check of the whole file.
        launch(checkShop(path));
    } catch (const std::exception &e) {
        reportError(e);
        error = messageOf(e);
    }
    // A failure of an opening that has been overtaken is reported above but doesn't change the
    // state.
    if (self && opening == m_opening)
        setState(error.isEmpty() ? SignedOut : Failed, error);
}

/// Tells what the opening had to change, and whether the file is damaged in places that it didn't need.
QCoro::Task<> Session::checkShop(QString database)
{
    const int opening = m_opening;
    // Takes the notices out of the database service, so that each is told once.
    const QFuture<std::vector<Failure>> changes =
        m_worker.runOnDatabaseWorker([](DatabaseService &db) { return std::exchange(db.notices, {}); });
    const QFuture<bool> checking = m_backups->isSound(database);
    for (const Failure &change : co_await whileAlive(this, changes))
        notice(change.message());
    const bool isSound = co_await whileAlive(this, checking);
    if (opening == m_opening && !isSound)
        notice(qtTrId("database damaged"));
}

void Session::notice(const QString &message)
{
    m_notices.append(message);
    // The signal carries no text; the message waits in m_notices.
    emit noticed();
}

void Session::beginFirstRun()
{
    // Makes openings and sign-ins that are still waiting give up when they resume.
    ++m_opening;
    forgetUser();
    m_worker.closePosDatabase();
    setSettings({});
    setState(FirstRun);
}

QCoro::Task<> Session::doSignIn(QString username, QString password)
{
    const int opening = m_opening;
    const QFuture<SignInResult> asking = repository<UsersRepository>().signIn(username, password);
    const auto [result, error] = co_await whileAlive(this, outcomeOf(reported(asking)));
    // The shop may have changed during the wait, or another attempt may have succeeded first.
    if (opening != m_opening || m_state != SignedOut)
        co_return;
    if (!error.isEmpty()) {
        emit signInFailed(NoAnswer, error);
    } else if (const auto refusal = std::get_if<SignInRefusal>(&result)) {
        // The reason is converted by its number, so both enums must keep the same values.
        emit signInFailed(SignInProblem(refusal->reason), refusal->message.message());
    } else {
        const User &user = std::get<User>(result);
        // The order matters: setUser() chooses the language from these preferences, and the
        // navigation needs the user to find the main section before SignedIn takes it there.
        m_userPrefs->loadUserPrefs(user.id);
        setUser(user);
        setState(SignedIn);
    }
}

QCoro::Task<> Session::doSignOut()
{
    if (m_state != SignedIn)
        co_return;
    const QFuture<void> signedOut = repository<UsersRepository>().signOut();
    // The state changes first, so that the navigation leaves the page before the user and the
    // lists go. The database is awaited only at the end and holds nothing up.
    setState(SignedOut);
    forgetUser();
    co_await signedOut;
}

QCoro::Task<> Session::doRefreshUser()
{
    if (!m_user)
        co_return;
    // A copy, since the user may sign out or change during the wait; the answer then no longer
    // applies.
    const QString id = m_user->id;
    const std::optional<User> user = co_await whileLatest(this, &m_refreshes, repository<UsersRepository>().byId(id));
    if (!m_user || m_user->id != id)
        co_return;
    // Changed rights take effect through setUser(). A user who was deleted or is no longer active
    // is signed out.
    if (user && user->isActive)
        setUser(user);
    else
        signOut();
}
