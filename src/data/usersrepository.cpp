#include "data/usersrepository.h"
#include "base/files.h"
#include "data/migrations.h"
#include <QCryptographicHash>

/// Stands in front of every password that is digested. All stored digests depend on it.
static constexpr char passwordPrefix[] = "Wuxo";

QString hashPassword(const QString &password)
{
    return QString::fromLatin1(QCryptographicHash::hash(passwordPrefix + password.toUtf8(), QCryptographicHash::Sha256).toHex());
}

/// Those whose name a search would take for the first argument: people write أحمد as احمد, and Ali as ali.
static const QByteArray isNamedAlike = "containsText(username, ?1) AND containsText(?1, username) AND deletedAt IS NULL";

/// Whose name it is, or else the only one who is named alike.
static std::optional<User> findByName(DatabaseService &db, const QString &username)
{
    QList<User> found = readRecords<User>(db, "WHERE username IS ? AND deletedAt IS NULL", username);
    if (found.isEmpty())
        found = readRecords<User>(db, "WHERE " + isNamedAlike, username);
    return found.size() == 1 ? std::optional(found.first()) : std::nullopt;
}

SignInResult checkSignIn(DatabaseService &db, const QString &username, const QString &password)
{
    using Reason = SignInRefusal::Reason;
    const auto named = [&](const char *key) {
        return Failure({Failure::key(QString::fromLatin1(key)), Failure::fixed(QStringLiteral(" (\u2068%1\u2069)").arg(username))});
    };
    const std::optional<User> user = findByName(db, username);
    if (!user)
        return SignInRefusal{Reason::UnknownUser, named(QT_TRID_NOOP("no user with username"))};
    if (!user->isActive)
        return SignInRefusal{Reason::Disabled, Failure(QStringLiteral("user account is disabled"))};

    Statement row = db.selectWithArguments("SELECT password FROM Users WHERE id IS ?", user->id);
    if (!row.next() || row.text(0) != hashPassword(password))
        return SignInRefusal{Reason::WrongPassword, named(QT_TRID_NOOP("incorrect password for"))};
    return *user;
}

User authorizeAdministrator(DatabaseService &db, const QString &username, const QString &password, const char *refusal)
{
    const QString name = username.trimmed();
    if (name.isEmpty())
        throw Failure(QStringLiteral("Please enter a username"));
    const SignInResult result = checkSignIn(db, name, password);
    if (const auto refused = std::get_if<SignInRefusal>(&result))
        throw refused->message;
    const User &user = std::get<User>(result);
    if (db.selectWithArguments("SELECT 1 FROM Users WHERE isActive = 1 AND deletedAt IS NULL AND level > ?", user.level).next())
        throw Failure(QString::fromLatin1(refusal));
    return user;
}

/// Whoever has a name like another one's from before keeps it. Blanks around it, which nobody sees, tell nobody apart.
static void refuseTakenName(DatabaseService &db, User &user)
{
    user.username = user.username.trimmed();
    if (db.selectWithArguments("SELECT 1 FROM Users WHERE id IS NOT ?2 AND (username IS ?1 OR " + isNamedAlike +
                                   " AND ?1 IS NOT (SELECT username FROM Users WHERE id IS ?2))",
                               user.username, user.id)
            .next())
        throw Failure(QStringLiteral("username already exists"));
}

/// Whether an active user above a level can open the roles and change them, which brings back every other right.
static bool canSomeoneEditRoles(DatabaseService &db, int aboveLevel = -1)
{
    return db
        .selectWithArguments("SELECT 1 FROM Users WHERE isActive = 1 AND deletedAt IS NULL AND IFNULL(level, 0) > ? AND (SELECT COUNT(*) "
                             "FROM Permissions WHERE roleId IS Users.role AND value = 1 AND key IN (?, ?)) = 2 LIMIT 1",
                             aboveLevel, enumText(PermissionKey::canShowRoles), enumText(PermissionKey::canEditRoles))
        .next();
}

/// Whether a user has a higher level than the one who acts, or a right that they lack. Nobody is above the one who edits the
/// roles, or the highest of those: else what they once gave up would be lost for all.
static bool isAboveSelf(DatabaseService &db, const User &user)
{
    const std::optional<User> self = readById<User>(db, db.signedInUserId);
    if (!self || !self->isActive || self->deletedAt.isValid())
        throw Failure(QStringLiteral("no permission"));
    const Permissions &own = self->role.permissions;
    if (own.contains({PermissionKey::canShowRoles, PermissionKey::canEditRoles}) && !canSomeoneEditRoles(db, self->level))
        return false;
    return user.level > self->level || !own.contains(user.role.permissions);
}

static void refuseSomeoneAbove(DatabaseService &db, const QString &userId)
{
    if (const std::optional<User> user = readById<User>(db, userId); user && isAboveSelf(db, *user))
        throw Failure(QStringLiteral("user is above you"));
}

/// For a user as they are to be. What counts of the role is what is stored of it.
static void refuseMoreThanOwn(DatabaseService &db, User user)
{
    const std::optional<Role> role = readById<Role>(db, user.role.id);
    if (!role)
        throw notFound<Role>(user.role.name);
    user.role = *role;
    if (isAboveSelf(db, user))
        throw Failure(QStringLiteral("more than you have"));
}

User addUser(DatabaseService &db, User user, const QString &password)
{
    const bool isFirst = !db.selectWithArguments("SELECT 1 FROM Users").next();
    if (!isFirst && db.signedInUserId.isEmpty())
        throw Failure(QStringLiteral("unauthorized process (add user)"));
    refuseTakenName(db, user);
    if (!isFirst)
        refuseMoreThanOwn(db, user);
    else if (!readById<Role>(db, user.role.id))
        user.role = insertRecord(db, user.role);
    if (isFirst)
        user.level = 100;
    user = insertRecord(db, user);
    updateUserPassword(db, user.id, password);
    return readBack(db, user).value();
}

void updateUserPassword(DatabaseService &db, const QString &userId, const QString &password)
{
    db.execute("UPDATE Users SET password = ? WHERE id IS ?", hashPassword(password), userId);
    if (db.changedRows() == 0)
        throw notFound<User>();
}

/// Makes a change, and fails when it has left nobody in charge: the task's transaction undoes it.
template <class Change> static auto keepingSomeoneInCharge(DatabaseService &db, const Change &change)
{
    const bool before = canSomeoneEditRoles(db);
    auto result = change();
    if (before && !canSomeoneEditRoles(db))
        throw Failure(QStringLiteral("nobody could edit roles"));
    return result;
}

Role RolesRepository::insert(DatabaseService &db, const Role &role) const
{
    if (isAboveSelf(db, {.role = role, .level = 0}))
        throw Failure(QStringLiteral("more than you have"));
    return Repository::insert(db, role);
}

Role RolesRepository::update(DatabaseService &db, const Role &role) const
{
    if (const std::optional<Role> stored = readById<Role>(db, role.id); stored && !(stored->permissions == role.permissions)) {
        for (const User &user :
             readRecords<User>(db, "WHERE role IS ? AND isActive = 1 AND deletedAt IS NULL ORDER BY level DESC LIMIT 1", role.id))
            refuseSomeoneAbove(db, user.id);
        if (isAboveSelf(db, {.role = *stored, .level = 0}) || isAboveSelf(db, {.role = role, .level = 0}))
            throw Failure(QStringLiteral("more than you have"));
    }
    return keepingSomeoneInCharge(db, [&] { return updateRecord(db, role); });
}

User UsersRepository::update(DatabaseService &db, const User &changed) const
{
    User user = changed;
    if (!user.isActive && user.id == db.signedInUserId)
        throw Failure(QStringLiteral("you cannot deactivate yourself"));
    refuseTakenName(db, user);
    refuseSomeoneAbove(db, user.id);
    refuseMoreThanOwn(db, user);
    return keepingSomeoneInCharge(db, [&] { return updateRecord(db, user); });
}

std::optional<User> UsersRepository::remove(DatabaseService &db, const User &user) const
{
    if (user.id == db.signedInUserId)
        throw Failure(QStringLiteral("you cannot delete yourself"));
    refuseSomeoneAbove(db, user.id);
    return keepingSomeoneInCharge(db, [&]() -> std::optional<User> {
        if (!isUsed<User>(db, user.id))
            return removeRecord(db, user);
        User inactive = user;
        inactive.isActive = false;
        return updateRecord(db, inactive);
    });
}

QFuture<User> UsersRepository::save(const User &user, const QString &password, const std::optional<User> &loaded) const
{
    return worker().runOnDatabaseWorker([this, user, password, loaded](DatabaseService &db) {
        if (user.id.isEmpty())
            return addUser(db, user, password);
        const User stored = update(db, loaded ? onStored(db, user, *loaded) : user);
        updateUserPassword(db, user.id, password);
        return stored;
    });
}

QFuture<SignInResult> UsersRepository::signIn(const QString &username, const QString &password) const
{
    return worker().runOnDatabaseWorker([username, password](DatabaseService &db) {
        SignInResult result = checkSignIn(db, username, password);
        if (const auto user = std::get_if<User>(&result)) {
            db.signedInUserId = user->id;
            if (!db.wasUpdated && !db.path().isEmpty())
                removeFile(copyBeforeUpdate(db.path())); // the update has proved good
        }
        return result;
    });
}

QFuture<void> UsersRepository::signOut() const
{
    return worker().runOnDatabaseWorker([](DatabaseService &db) { db.signedInUserId.clear(); });
}
