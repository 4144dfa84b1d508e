#include "data/usersrepository.h"
#include <QCryptographicHash>

/// Stands in front of every password that is digested. All stored digests depend on it.
static constexpr char passwordPrefix[] = "Wuxo";

QString hashPassword(const QString &password)
{
    return QString::fromLatin1(QCryptographicHash::hash(passwordPrefix + password.toUtf8(), QCryptographicHash::Sha256).toHex());
}

SignInResult checkSignIn(DatabaseService &db, const QString &username, const QString &password)
{
    using Reason = SignInRefusal::Reason;
    const auto named = [&](const char *key) {
        return Failure({Failure::key(QString::fromLatin1(key)), Failure::fixed(QStringLiteral(" (\u2068%1\u2069)").arg(username))});
    };
    const QList<User> found = readRecords<User>(db, "WHERE username IS ? AND deletedAt IS NULL", username);
    if (found.isEmpty())
        return SignInRefusal{Reason::UnknownUser, named(QT_TRID_NOOP("no user with username"))};
    const User &user = found.first();
    if (!user.isActive)
        return SignInRefusal{Reason::Disabled, Failure(QStringLiteral("user account is disabled"))};

    Statement row = db.selectWithArguments("SELECT password FROM Users WHERE id IS ?", user.id);
    if (!row.next() || row.text(0) != hashPassword(password))
        return SignInRefusal{Reason::WrongPassword, named(QT_TRID_NOOP("incorrect password for"))};
    return user;
}

static void refuseTakenName(DatabaseService &db, const User &user)
{
    if (db.selectWithArguments("SELECT 1 FROM Users WHERE username IS ? AND id IS NOT ?", user.username, user.id).next())
        throw Failure(QStringLiteral("username already exists"));
}

User addUser(DatabaseService &db, User user, const QString &password)
{
    const bool isFirst = !db.selectWithArguments("SELECT 1 FROM Users").next();
    if (!isFirst && db.signedInUserId.isEmpty())
        throw Failure(QStringLiteral("unauthorized process (add user)"));
    refuseTakenName(db, user);
    if (isFirst)
        user.level = 100;
    if (!readById<Role>(db, user.role.id))
        user.role = insertRecord(db, user.role);
    user = insertRecord(db, user);
    updateUserPassword(db, user.id, password);
    return readBack(db, user).value();
}

void updateUserPassword(DatabaseService &db, const QString &userId, const QString &password)
{
    db.execute("UPDATE Users SET password = ? WHERE id IS ?", hashPassword(password), userId);
    if (db.changedRows() == 0)
        throw notFound<User>(userId);
}

/// Whether an active user can open the roles and change them, which brings back every other right.
static bool isSomeoneInCharge(DatabaseService &db)
{
    return db.selectWithArguments("SELECT 1 FROM Users WHERE isActive = 1 AND deletedAt IS NULL AND (SELECT COUNT(*) FROM Permissions "
                                  "WHERE roleId IS Users.role AND value = 1 AND key IN (?, ?)) = 2 LIMIT 1",
                                  enumText(PermissionKey::canShowRoles), enumText(PermissionKey::canEditRoles)).next();
}

/// Makes a change, and fails when it has left nobody in charge: the task's transaction undoes it.
template <class Change>
static auto keepingSomeoneInCharge(DatabaseService &db, const Change &change)
{
    const bool before = isSomeoneInCharge(db);
    auto result = change();
    if (before && !isSomeoneInCharge(db))
        throw Failure(QStringLiteral("nobody could edit roles"));
    return result;
}

Role RolesRepository::update(DatabaseService &db, const Role &role) const
{
    return keepingSomeoneInCharge(db, [&] { return updateRecord(db, role); });
}

User UsersRepository::update(DatabaseService &db, const User &user) const
{
    if (!user.isActive && user.id == db.signedInUserId)
        throw Failure(QStringLiteral("you cannot deactivate yourself"));
    refuseTakenName(db, user);
    return keepingSomeoneInCharge(db, [&] { return updateRecord(db, user); });
}

std::optional<User> UsersRepository::remove(DatabaseService &db, const User &user) const
{
    if (user.id == db.signedInUserId)
        throw Failure(QStringLiteral("you cannot delete yourself"));
    return keepingSomeoneInCharge(db, [&]() -> std::optional<User> {
        if (!isUsed<User>(db, user.id))
            return removeRecord(db, user);
        User inactive = user;
        inactive.isActive = false;
        return updateRecord(db, inactive);
    });
}

QFuture<User> UsersRepository::save(const User &user, const QString &password) const
{
    return worker().runOnDatabaseWorker([this, user, password](DatabaseService &db) {
        if (user.id.isEmpty())
            return addUser(db, user, password);
        const User stored = update(db, user);
        updateUserPassword(db, user.id, password);
        return stored;
    });
}

QFuture<SignInResult> UsersRepository::signIn(const QString &username, const QString &password) const
{
    return worker().runOnDatabaseWorker([username, password](DatabaseService &db) {
        SignInResult result = checkSignIn(db, username, password);
        if (const auto user = std::get_if<User>(&result))
            db.signedInUserId = user->id;
        return result;
    });
}

QFuture<void> UsersRepository::signOut() const
{
    return worker().runOnDatabaseWorker([](DatabaseService &db) { db.signedInUserId.clear(); });
}
