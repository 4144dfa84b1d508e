/*
 * Checks who can sign in, and what the signed-in user may do to users and roles. Staff opens a
 * database with an owner and a cashier and leaves the owner signed in. That sign-in is shared
 * state: it also decides what a roles repository on the same worker accepts, so the order of
 * signIn calls and saves matters in each test. Refused changes are expected as a Failure from the
 * future, and raw SQL makes the rows that the repositories would not write.
 */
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
    expectAllToComeBack<Language, Country, Address, Role, User, ClientsCategory, Client, FundAccount, PaymentMethod, ExpenseCategory,
                        Expense, Shift, Shortage, Alert, Notification, AutomatedReport>();
}

/// A shop with its first user and a cashier, the first one signed in.
struct Staff
{
    // The first user can be saved while nobody is signed in; the cashier can't, so the owner signs
    // in between. The cashier shares the owner's role but has level 3, and gets an empty password.
    Staff()
    {
        worker.openPosDatabase({}, {});
        owner = users.save({{}, "Ali", {}, "ali", {}, true, {{}, "Admin", Permissions::allBut()}}, "12-AB/7").result();
        signIn("ali", "12-AB/7");
        cashier = users.save({{}, "Mona", {}, "mona", {}, true, owner.role, 3}, {}).result();
    }
    // Gives the text of the refusal, or an empty string when the sign-in worked, so that tests can
    // compare either outcome with one string.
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
    EXPECT_EQ(hashPassword("12-AB/7"), "d43b240448718689cd8f40d22e8b75e5934ea8e9b271c472a814546ffc88f8a7");

    Staff staff;
    EXPECT_EQ(staff.signIn("ali", "12-AB/7"), "");
    EXPECT_EQ(staff.signIn("ali", ""), "incorrect password for (\u2068ali\u2069)");
    EXPECT_EQ(staff.signIn("mona", ""), "") << "stored with an empty password";

    // NULL is not the same as the stored form of an empty password: with NULL, not even an empty
    // password is accepted.
    staff.execute("UPDATE Users SET password = NULL WHERE username = 'mona'");
    EXPECT_EQ(staff.signIn("mona", ""), "incorrect password for (\u2068mona\u2069)");
    // The password is wrong too, but the disabled account is what gets reported.
    staff.execute("UPDATE Users SET isActive = 0 WHERE username = 'mona'");
    EXPECT_EQ(staff.signIn("mona", "wrong"), "user account is disabled");
    // The row is still disabled at this point, yet a deleted user is reported as unknown and is
    // missing from the list of all users.
    staff.execute("UPDATE Users SET deletedAt = '2024-01-01T00:00:00.000' WHERE username = 'mona'");
    EXPECT_EQ(staff.signIn("mona", ""), "no user with username (\u2068mona\u2069)");
    EXPECT_EQ(staff.users.all().result(), QList{staff.owner});
}

TEST(Users, SignInByTheOnlyNameThatIsLikeTheirs)
{
    Staff staff;
    // Clearing the id makes the copy of the cashier a new user. The name serves as the password as
    // well, so each account has one that tells it from the others.
    const auto add = [&](const QString &name) {
        User user = staff.cashier;
        user.id.clear();
        user.username = name;
        return staff.users.save(user, name).result();
    };
    add("أحمد");
    User twin = add("Mona2"), third = add("third");
    // The repository would refuse Mona beside mona, as the attempts with MONA below show, so the
    // row is renamed behind its back. The local copy is changed to match it.
    staff.execute("UPDATE Users SET username = 'Mona' WHERE username = 'Mona2'"); // by an older version
    twin.username = "Mona";
    struct Case
    {
        QString name, password, problem;
    };
    // An exact name wins: Mona and mona each reach their own account. Otherwise the name must be
    // like exactly one: Ali finds ali and احمد finds أحمد, but MONA is like two and finds none.
    // Part of a name, as in احم, is not enough. Passwords get no such tolerance, neither for case
    // nor for spelling.
    for (const auto &[name, password, problem] : {
             Case{"Ali", "12-AB/7", ""},
             {"Ali", "12-ab/7", "incorrect password for (\u2068Ali\u2069)"},
             {"احمد", "أحمد", ""},
             {"احمد", "احمد", "incorrect password for (\u2068احمد\u2069)"},
             {"احم", "أحمد", "no user with username (\u2068احم\u2069)"},
             {"Mona", "Mona2", ""}, // there is another one
             {"mona", "", ""},
             {"MONA", "", "no user with username (\u2068MONA\u2069)"},
         })
        EXPECT_EQ(staff.signIn(name, password), problem) << name.toStdString();

    // The cases above signed in others, and the saves below are judged by who is signed in.
    staff.signIn("ali", "12-AB/7");
    // Each name is like a stored one, by case, spelling or a trailing space. It is refused for a
    // new user and for a stored one who wants to change to it.
    for (const char *name : {"ALI", "احمد", "MONA", "ali "}) {
        EXPECT_THROW(add(name), Failure) << name;
        third.username = name;
        EXPECT_THROW(staff.users.save(third).result(), Failure) << name;
    }
    // Mona is still like mona, but the name itself doesn't change in this save, so it is let
    // through.
    twin.firstName = "Mona B.";
    EXPECT_EQ(staff.users.save(twin).result(), twin) << "who has such a name keeps it";
    staff.owner.username = "Ali";
    EXPECT_EQ(staff.users.save(staff.owner).result(), staff.owner) << "nobody else is called so";
}

TEST(Users, AreAddedBySomeoneWhoIsSignedIn)
{
    Staff staff;
    // The owner was saved without a level and has 100, while the cashier keeps the 3 that was
    // given.
    EXPECT_EQ(staff.owner.level, 100);
    EXPECT_EQ(staff.cashier.level, 3);
    EXPECT_TRUE(staff.owner.role.permissions.contains(PermissionKey::canDeleteCosts));

    User third = staff.cashier;
    third.id.clear();
    EXPECT_THROW(staff.users.save(third, "x").result(), Failure) << "the name is taken";
    third.username = "huda";
    staff.users.signOut().waitForFinished();
    // The name is free now, so the missing sign-in is what is left to refuse the new user. The
    // save after it shows the same for a user who is already stored.
    EXPECT_THROW(staff.users.save(third, "x").result(), Failure);

    EXPECT_THROW(staff.users.save(staff.cashier, "x").result(), Failure) << "nobody is signed in";

    staff.signIn("ali", "12-AB/7");
    // This copy keeps the cashier's id, so the saves rename the cashier and don't add anyone.
    third = staff.cashier;
    third.username = "ali";
    EXPECT_THROW(staff.users.save(third).result(), Failure);
    third.username = "mona2";
    EXPECT_EQ(staff.users.save(third, "new").result().username, "mona2");
    EXPECT_EQ(staff.signIn("mona2", "new"), "");
    // Takes the name back to mona without passing a password. The one set together with mona2 has
    // to stay.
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

    // The shortage names the cashier in updatedBy, so the row can't go. The user is made inactive
    // instead, and remove returns what is left.
    staff.execute("INSERT INTO Shortages (id, title, updatedBy) VALUES ('1', 'milk', '" + staff.cashier.id.toUtf8() + "')");
    const std::optional<User> left = staff.users.remove(staff.cashier).result();
    ASSERT_TRUE(left);
    EXPECT_FALSE(left->isActive);

    // Makes the cashier active once more, so that the list below starts with an active user and
    // the change to its row can be seen.
    staff.users.save(staff.cashier).waitForFinished();
    ListHolder<User> list(staff.users);
    list.assign({staff.cashier});
    bool edited = false;
    QObject::connect(&list, &RecordList::edited, [&] { edited = true; });
    // The list must show the inactive user in place of the old row and report an edit, because the
    // record was not really removed.
    list.remove({staff.cashier.id});
    ASSERT_TRUE(comes([&] { return edited; }));
    EXPECT_EQ(list.rows(), QList{*left});

    // With nothing left that names the cashier, the row itself goes and the result is empty.
    staff.execute("DELETE FROM Shortages");
    EXPECT_FALSE(staff.users.remove(staff.cashier).result());
    EXPECT_EQ(staff.users.all().result(), QList{staff.owner});
}

TEST(Roles, AlwaysLeaveSomeoneWhoCanEditThem)
{
    using enum PermissionKey;
    Staff staff;
    const RolesRepository roles(staff.worker);
    // Clerks may change users but not roles, so someone with this role doesn't count as able to
    // edit roles.
    const Role clerks = roles.save({{}, "Clerks", {canShowUsers, canEditUsers, canDeleteUsers}}).result();
    // Both helpers take the record by value and return the changed copy, so the originals stay as
    // they were stored.
    const auto withRole = [](User user, const Role &role) {
        user.role = role;
        return user;
    };
    const auto withRights = [](Role role, const Permissions &rights) {
        role.permissions = rights;
        return role;
    };

    // With the cashier among the clerks, the owner is the last one who can edit roles. Both
    // changes that would end this are refused, and the stored role stays the same.
    staff.users.save(withRole(staff.cashier, clerks)).waitForFinished();
    EXPECT_THROW(staff.users.save(withRole(staff.owner, clerks)).result(), Failure);
    EXPECT_THROW(roles.save(withRights(staff.owner.role, {canEditRoles})).result(), Failure) << "nobody could open the page";
    EXPECT_EQ(staff.users.byId(staff.owner.id).result()->role, staff.owner.role);
    // Seeing and editing roles together are enough; no other right is needed to be in charge.
    EXPECT_NO_THROW(roles.save(withRights(staff.owner.role, {canShowRoles, canEditRoles})).result());

    // The clerk's rights to edit and delete users don't reach as far as the owner.
    EXPECT_EQ(staff.signIn("mona", {}), "");
    EXPECT_THROW(staff.users.remove(staff.owner).result(), Failure);
    User inactive = staff.owner;
    inactive.isActive = false;
    EXPECT_THROW(staff.users.save(inactive).result(), Failure);

    // Now no role has any right. A removal must still go through, as there is nobody in charge who
    // could be lost.
    staff.execute("DELETE FROM Permissions");
    staff.signIn("ali", "12-AB/7");
    EXPECT_NO_THROW(staff.users.remove(staff.cashier).result()) << "an old shop without anybody in charge still works";
}

TEST(Users, NeitherReachNorTouchWhatIsAboveThem)
{
    using enum PermissionKey;
    Staff staff;
    const RolesRepository roles(staff.worker);
    const Role clerks = roles.save({{}, "Clerks", {canShowUsers}}).result();
    const Role managers =
        roles.save({{}, "Managers", {canShowUsers, canAddUsers, canEditUsers, canDeleteUsers, canShowRoles, canAddRoles, canEditRoles}})
            .result();
    const auto add = [&](const QString &name, const Role &role, int level) {
        return staff.users.save({{}, name, {}, name, {}, true, role, level}, "till").result();
    };
    // Omar has level 50. Huda has fewer rights but level 60, Nour has fewer rights at the same
    // level, and the cashier has all rights at level 3. So rights and levels can each be tested as
    // the only thing that stands above him.
    const User omar = add("omar", managers, 50), huda = add("huda", clerks, 60), nour = add("nour", clerks, 50);
    ASSERT_EQ(staff.signIn("omar", "till"), "");

    // Keeps each attempt as a function, so that one loop can run them all and name the one that
    // went through.
    struct Attempt
    {
        const char *what;
        std::function<void()> make;
    };
    const auto changed = [](auto record, const auto &change) {
        change(record);
        return record;
    };
    const auto save = [&](const User &user) { staff.users.save(user).waitForFinished(); };
    // All of these run as Omar. The roles of others count too: taking rights from the clerks is
    // refused because Huda, who is above him, has that role.
    for (const Attempt &attempt : std::initializer_list<Attempt>{
             {"the owner's role for himself", [&] { save(changed(omar, [&](User &user) { user.role = staff.owner.role; })); }},
             {"a role that isn't stored",
              [&] { save(changed(omar, [&](User &user) {
                        user.role = {{}, "All", Permissions::allBut()};
                    })); }},
             {"a higher level for himself", [&] { save(changed(omar, [](User &user) { user.level = 51; })); }},
             {"more rights in his role",
              [&] { roles.save(changed(managers, [](Role &role) { role.permissions.insert(canShowCosts); })).waitForFinished(); }},
             {"a new role with all rights",
              [&] {
                  roles.save({{}, "All", Permissions::allBut()}).waitForFinished();
              }},
             {"a new user with the owner's role", [&] { add("omar2", staff.owner.role, 1); }},
             {"a new user with a higher level", [&] { add("omar3", clerks, 51); }},
             {"the owner's password", [&] { staff.users.save(staff.owner, "x").waitForFinished(); }},
             {"the password of one with more rights and a low level", [&] { staff.users.save(staff.cashier, "x").waitForFinished(); }},
             {"the password of one with few rights and a higher level", [&] { staff.users.save(huda, "x").waitForFinished(); }},
             {"the owner's account", [&] { save(changed(staff.owner, [](User &user) { user.isActive = false; })); }},
             {"the owner gone", [&] { staff.users.remove(staff.owner).waitForFinished(); }},
             {"fewer rights for the owner",
              [&] { roles.save(changed(staff.owner.role, [](Role &role) { role.permissions.remove(canShowCosts); })).waitForFinished(); }},
             {"fewer rights for one above him",
              [&] { roles.save(changed(clerks, [](Role &role) { role.permissions = {}; })).waitForFinished(); }},
         })
        EXPECT_THROW(attempt.make(), Failure) << attempt.what;

    // The same rights and the same level are the limit, and reaching it is allowed. Omar may also
    // remove Nour and set his own password.
    EXPECT_EQ(staff.users.save(changed(nour, [&](User &user) { user.role = managers; }), "new").result().role, managers)
        << "as much as he has himself";
    EXPECT_FALSE(staff.users.remove(nour).result());
    EXPECT_EQ(staff.users.save(omar, "new").result(), omar);

    staff.signIn("ali", "12-AB/7");
    // Takes a right away from the one role that has it. The owner's local copy still contains it,
    // and saving that copy brings it back although nobody has the right at that moment.
    roles.save(changed(staff.owner.role, [](Role &role) { role.permissions.remove(canShowCosts); })).waitForFinished();
    EXPECT_NO_THROW(roles.save(staff.owner.role).result()) << "whoever is in charge brings back what nobody has";
}

TEST(Roles, KeepRightsThatANewerProgramKnows)
{
    Staff staff;
    Role role = staff.owner.role;
    EXPECT_THROW(Repository<Role>(staff.worker).remove(role).result(), Failure) << "in use";
    // Renaming a key leaves a granted right that this program doesn't know, and takes away the row
    // of one it does know. Saving the role has to keep the first and write the second anew.
    staff.execute("UPDATE Permissions SET key = 'canFly' WHERE key = 'canShowItems'");
    role.permissions = managerPermissionSet();
    EXPECT_EQ(Repository<Role>(staff.worker).save(role).result(), role);
    EXPECT_FALSE(role.permissions.contains(PermissionKey::canShowRoles));
    const auto rows = staff.worker.runOnDatabaseWorker([](DatabaseService &db) {
        Statement row = db.selectWithArguments("SELECT COUNT(*), SUM(value) FROM Permissions");
        row.next();
        return std::pair(row.integer(0), row.integer(1));
    });
    // There are 113 rows: 112 known keys and canFly. Their sum is 94: the 112 without the 19 that
    // the manager's set lacks, and canFly, which is still granted. The query needs no condition,
    // as this is the only role.
    EXPECT_EQ(rows.result(), std::pair(qint64(112 + 1), qint64(112 - 19 + 1)));
}

TEST(Languages, AreStoredOnce)
{
    DatabaseWorker worker;
    worker.openPosDatabase({}, {});
    const LanguagesRepository languages(worker);
    const Language arabic = languages.save({{}, "languages.arabic", {}, LanguageCode::Ar}).result();
    // Neither record has an id, yet the second save finds the stored language, keeps its id and
    // fills in the native name.
    const Language again = languages.save({{}, "languages.arabic", "العربية", LanguageCode::Ar}).result();
    EXPECT_EQ(again.id, arabic.id);
    EXPECT_EQ(languages.all().result(), QList{again});
}
