#pragma once
#include "data/repository.h"
#include "records/people.h"
#include <variant>

/// The form in which passwords are stored.
QString hashPassword(const QString &password);

/// Why someone is not let in.
struct SignInRefusal
{
    enum class Reason { UnknownUser, Disabled, WrongPassword };
    Reason reason;
    Failure message;
};

/// Who signed in, or why not.
using SignInResult = std::variant<User, SignInRefusal>;

/// Checks a name and a password against the user's row as it is now. Signs nobody in.
SignInResult checkSignIn(DatabaseService &db, const QString &username, const QString &password);

/// The administrator with this name and password: nobody who may sign in has a higher level. Throws why it is none, and `refusal` for
/// somebody else.
User authorizeAdministrator(DatabaseService &db, const QString &username, const QString &password, const char *refusal);

/// Adds a user with the digest of the password. Only someone who is signed in may do so; the first user needs nobody and gets
/// the highest level.
User addUser(DatabaseService &db, User user, const QString &password);

void updateUserPassword(DatabaseService &db, const QString &userId, const QString &password);

/// The roles. Nobody gives rights that they lack, or changes what somebody above them may do. Their rights can't be changed so
/// that nobody is left who could give them back.
class RolesRepository : public Repository<Role>
{
public:
    using Repository::Repository;
    Role insert(DatabaseService &db, const Role &role) const override;
    Role update(DatabaseService &db, const Role &role) const override;
};

/// The users. One who has made documents, expenses or shortages is deactivated instead of deleted. Nobody can lock
/// themselves out, and somebody who can give rights always stays.
///
/// Nobody changes who is above them, which is who has a higher level or a right that they lack, and nobody makes anybody so,
/// themselves included.
class UsersRepository : public Repository<User>
{
public:
    using Repository::Repository;
    using Repository::save;

    /// Without those that an older version has marked as deleted.
    QList<User> readAll(DatabaseService &db) const override { return readRecords<User>(db, "WHERE deletedAt IS NULL"); }
    User insert(DatabaseService &db, const User &user) const override { return addUser(db, user, {}); }
    User update(DatabaseService &db, const User &user) const override;
    std::optional<User> remove(DatabaseService &db, const User &user) const override;
    using Repository::remove;

    /// Saves a user and a new password together.
    QFuture<User> save(const User &user, const QString &password, const std::optional<User> &loaded = {}) const;

    /// Checks the password and makes that user the one who acts on the database from now on.
    QFuture<SignInResult> signIn(const QString &username, const QString &password) const;
    QFuture<void> signOut() const;
};
