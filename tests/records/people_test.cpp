#include "data/languagesrepository.h"
#include "data/recordsampler.h"
#include "data/usersrepository.h"
#include "lists/recordlist.h"
#include "records/cash.h"
#include "records/clients.h"
#include "records/reminders.h"
#include "testing/waiting.h"

TEST(People, ComeBackFromRowsAndJson)
{
    expectAllToComeBack<Language, Country, Address, Role, User, ClientsCategory, Client, FundAccount, PaymentMethod, ExpenseCategory, Expense, Shift,
                        Shortage, Alert, Notification, AutomatedReport>();
}

/// A shop with its first user and a cashier, the first one signed in.
struct Staff
{
    Staff()
    {
        worker.openPosDatabase({}, {});
        owner = users.save({{}, "Ali", {}, "ali", {}, true, {{}, "Admin", Permissions::allBut()}}, "12-AB/7").result();
        signIn("ali", "12-AB/7");
        cashier = users.save({{}, "Mona", {}, "mona", {}, true, owner.role, 3}, {}).result();
    }
    QString signIn(const QString &name, const QString &password)
    {
        const SignInResult result = users.signIn(name, password).result();
        const auto refusal = std::get_if<SignInRefusal>(&result);
        return refusal ? QString::fromUtf8(refusal->message.what()) : QString();
    }
    void execute(const QByteArray &sql)
    {
        worker.sendWorkerTask([sql](DatabaseService *db) { db->executeBatch(sql); }).waitForFinished();
    }
    DatabaseWorker worker;
    UsersRepository users{worker};
    User owner, cashier;
};

TEST(Users, SignInAgainstTheirRowAsItIs)
{
    // The stored form of every password since the first version.
    EXPECT_EQ(hashPassword("12-AB/7"), "d4349c814a9d3052728ab96e80b7458f9ccc8e8074668cc54013b5c5b79c1ccb");

    Staff staff;
    EXPECT_EQ(staff.signIn("ali", "12-AB/7"), "");
    EXPECT_EQ(staff.signIn("ali", ""), "incorrect password for (\u2068ali\u2069)");
    EXPECT_EQ(staff.signIn("Ali", "12-AB/7"), "no user with username (\u2068Ali\u2069)");
    EXPECT_EQ(staff.signIn("mona", ""), "") << "stored with an empty password";

    staff.execute("UPDATE Users SET password = NULL WHERE username = 'mona'");
    EXPECT_EQ(staff.signIn("mona", ""), "incorrect password for (\u2068mona\u2069)");
    staff.execute("UPDATE Users SET isActive = 0 WHERE username = 'mona'");
    EXPECT_EQ(staff.signIn("mona", "wrong"), "user account is disabled");
    staff.execute("UPDATE Users SET deletedAt = '2024-01-01T00:00:00.000' WHERE username = 'mona'");
    EXPECT_EQ(staff.signIn("mona", ""), "no user with username (\u2068mona\u2069)");
    EXPECT_EQ(staff.users.all().result(), QList{staff.owner});
}

TEST(Users, AreAddedBySomeoneWhoIsSignedIn)
{
    Staff staff;
    EXPECT_EQ(staff.owner.level, 100);
    EXPECT_EQ(staff.cashier.level, 3);
    EXPECT_TRUE(staff.owner.role.permissions.contains(PermissionKey::canDeleteCosts));

    User third = staff.cashier;
    third.id.clear();
    EXPECT_THROW(staff.users.save(third, "x").result(), Failure) << "the name is taken";
    third.username = "Mona";
    staff.users.signOut().waitForFinished();
    EXPECT_THROW(staff.users.save(third, "x").result(), Failure);

    third = staff.cashier;
    third.username = "ali";
    EXPECT_THROW(staff.users.save(third).result(), Failure);
    third.username = "mona2";
    EXPECT_EQ(staff.users.save(third, "new").result().username, "mona2");
    EXPECT_EQ(staff.signIn("mona2", "new"), "");
    EXPECT_EQ(staff.users.save(staff.cashier).result(), staff.cashier);
    EXPECT_EQ(staff.signIn("mona", "new"), "") << "saving the form without a password keeps the old one";
}

TEST(Users, StayWhenTheirWorkNamesThem)
{
    Staff staff;
    EXPECT_THROW(staff.users.remove(staff.owner).result(), Failure) << "oneself";
    User inactive = staff.owner;
    inactive.isActive = false;
    EXPECT_THROW(staff.users.save(inactive).result(), Failure) << "oneself";

    staff.execute("INSERT INTO Shortages (id, title, updatedBy) VALUES ('1', 'milk', '" + staff.cashier.id.toUtf8() + "')");
    const std::optional<User> left = staff.users.remove(staff.cashier).result();
    ASSERT_TRUE(left);
    EXPECT_FALSE(left->isActive);

    staff.users.save(staff.cashier).waitForFinished();
    ListHolder<User> list(staff.users);
    list.assign({staff.cashier});
    bool edited = false;
    QObject::connect(&list, &RecordList::edited, [&] { edited = true; });
    list.remove({staff.cashier.id});
    ASSERT_TRUE(comes([&] { return edited; }));
    EXPECT_EQ(list.rows(), QList{*left});

    staff.execute("DELETE FROM Shortages");
    EXPECT_FALSE(staff.users.remove(staff.cashier).result());
    EXPECT_EQ(staff.users.all().result(), QList{staff.owner});
}

TEST(Roles, AlwaysLeaveSomeoneWhoCanEditThem)
{
    using enum PermissionKey;
    Staff staff;
    const RolesRepository roles(staff.worker);
    const Role clerks = roles.save({{}, "Clerks", {canShowUsers, canEditUsers, canDeleteUsers}}).result();
    const auto withRole = [](User user, const Role &role) { user.role = role; return user; };
    const auto withRights = [](Role role, const Permissions &rights) { role.permissions = rights; return role; };

    staff.users.save(withRole(staff.cashier, clerks)).waitForFinished();
    EXPECT_THROW(staff.users.save(withRole(staff.owner, clerks)).result(), Failure);
    EXPECT_THROW(roles.save(withRights(staff.owner.role, {canEditRoles})).result(), Failure) << "nobody could open the page";
    EXPECT_EQ(staff.users.byId(staff.owner.id).result()->role, staff.owner.role);
    EXPECT_NO_THROW(roles.save(withRights(staff.owner.role, {canShowRoles, canEditRoles})).result());

    EXPECT_EQ(staff.signIn("mona", {}), "");
    EXPECT_THROW(staff.users.remove(staff.owner).result(), Failure);
    User inactive = staff.owner;
    inactive.isActive = false;
    EXPECT_THROW(staff.users.save(inactive).result(), Failure);

    staff.execute("DELETE FROM Permissions");
    EXPECT_NO_THROW(staff.users.remove(staff.owner).result()) << "an old shop without anybody in charge still works";
}

TEST(Roles, KeepRightsThatANewerProgramKnows)
{
    Staff staff;
    Role role = staff.owner.role;
    EXPECT_THROW(Repository<Role>(staff.worker).remove(role).result(), Failure) << "in use";
    staff.execute("UPDATE Permissions SET key = 'canFly' WHERE key = 'canShowItems'");
    role.permissions = managerPermissionSet();
    EXPECT_EQ(Repository<Role>(staff.worker).save(role).result(), role);
    EXPECT_FALSE(role.permissions.contains(PermissionKey::canShowRoles));
    const auto rows = staff.worker.runOnDatabaseWorker([](DatabaseService &db) {
        Statement row = db.selectWithArguments("SELECT COUNT(*), SUM(value) FROM Permissions");
        row.next();
        return std::pair(row.integer(0), row.integer(1));
    });
    EXPECT_EQ(rows.result(), std::pair(qint64(112 + 1), qint64(112 - 19 + 1)));
}

TEST(Languages, AreStoredOnce)
{
    DatabaseWorker worker;
    worker.openPosDatabase({}, {});
    const LanguagesRepository languages(worker);
    const Language arabic = languages.save({{}, "languages.arabic", {}, LanguageCode::Ar}).result();
    const Language again = languages.save({{}, "languages.arabic", "العربية", LanguageCode::Ar}).result();
    EXPECT_EQ(again.id, arabic.id);
    EXPECT_EQ(languages.all().result(), QList{again});
}
