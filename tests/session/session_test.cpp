#include "app/allfeatures.h"
#include "base/files.h"
#include "base/translator.h"
#include "data/settingsrepository.h"
#include "data/usersrepository.h"
#include "lists/recordeditor.h"
#include "session/navigation.h"
#include "session/recordlists.h"
#include "session/sections.h"
#include "session/session.h"
#include "testing/printing.h"
#include "testing/sampleshop.h"
#include "testing/signin.h"
#include "testing/waiting.h"
#include "ui/messages.h"
#include "upkeep/posprofiles.h"
#include <QSignalSpy>
#include <QTemporaryDir>
#include <gtest/gtest.h>

struct SessionTest : testing::Test
{
    SessionTest() { setUpFeatures(); }
    bool reaches(Session &session, Session::State state)
    {
        return comes([&] { return session.state() == state; });
    }
    /// Someone with a role of their own and the password "till", added by whoever is signed in.
    User addColleague(Session &session, const QString &name, const Permissions &rights)
    {
        return session.worker()
            .runOnDatabaseWorker([=](DatabaseService &db) {
                return addUser(db, User{{}, name, {}, name, {}, true, insertRecord(db, Role{{}, name + " role", rights})}, "till");
            })
            .result();
    }
    QTemporaryDir folder;
    const ProgramFolders folders = ensureDataFolder(folder.path());
    Messages messages{nullptr};
    const Permissions inCharge{PermissionKey::canShowRoles, PermissionKey::canEditRoles};
};

TEST_F(SessionTest, WithoutAShopTheFirstRunBegins)
{
    Session session(folders);
    session.openShop();
    EXPECT_TRUE(reaches(session, Session::FirstRun));
}

TEST_F(SessionTest, SignsInAndOut)
{
    makeShop(folders, "Oasis");
    Session session(folders);
    session.openShop();
    ASSERT_TRUE(reaches(session, Session::SignedOut)) << session.error().toStdString();
    EXPECT_EQ(session.settings().posName, "Oasis");

    QSignalSpy refused(&session, &Session::signInFailed);
    session.signIn("nobody", "secret");
    ASSERT_TRUE(comes([&] { return refused.size() == 1; }));
    session.signIn("admin", "wrong");
    ASSERT_TRUE(comes([&] { return refused.size() == 2; }));
    EXPECT_EQ(refused[0][0].value<Session::SignInProblem>(), Session::UnknownUser);
    EXPECT_EQ(refused[1][0].value<Session::SignInProblem>(), Session::WrongPassword);
    EXPECT_FALSE(session.hasPermission("canAddUnits"));

    session.signIn("admin", "secret");
    ASSERT_TRUE(reaches(session, Session::SignedIn));
    EXPECT_TRUE(session.hasPermission("canAddUnits"));
    EXPECT_FALSE(session.hasPermission("canFly"));

    session.signOut();
    EXPECT_TRUE(reaches(session, Session::SignedOut));
    EXPECT_FALSE(session.hasPermission("canAddUnits"));
}

TEST_F(SessionTest, NoListOutlivesIt)
{
    QPointer<RecordLists> before, now;
    {
        Session session(folders);
        before = &session.lists();
        session.addPosProfile();
        now = &session.lists();
        ASSERT_NE(before, now);
    }
    EXPECT_FALSE(before) << "what still waits for the database would ask a session that is gone";
    EXPECT_FALSE(now);
}

TEST_F(SessionTest, WhatAUserHasChosenForAListEndsWithThem)
{
    makeShop(folders, "Oasis");
    Session session(folders);
    session.openShop();
    ASSERT_TRUE(reaches(session, Session::SignedOut));
    const std::array<std::function<void()>, 3> ways{[&] { session.signOut(); }, [&] { session.openShop(); },
                                                    [&] { session.addPosProfile(); }};
    for (const auto &leave : ways) {
        session.signIn("admin", "secret");
        ASSERT_TRUE(reaches(session, Session::SignedIn));
        RecordList *documents = session.lists().list("documents"), *users = session.lists().list("users");
        const QVariantMap before = documents->where();
        const QString look = users->viewType();
        documents->setWhere({{"deleteStatus", "deleted"}}); // the next one would miss her sales, and enter them again
        users->setViewType("list");
        users->selection()->replaceSelection({"1"});
        leave();
        EXPECT_EQ(session.lists().list("documents")->where(), before);
        EXPECT_EQ(session.lists().list("users")->viewType(), look);
        EXPECT_EQ(session.lists().list("users")->selection()->count(), 0);
        ASSERT_TRUE(comes([&] { return session.state() == Session::SignedOut || session.state() == Session::FirstRun; }));
    }
}

TEST_F(SessionTest, ALostRightEndsAtOnceForButtonsAndActions)
{
    makeShop(folders, "Oasis");
    Session session(folders);
    signIn(session);

    addColleague(session, "owner", inCharge); // else the last right to edit roles could not go
    RecordList *roles = session.lists().list("roles");
    roles->load();
    ASSERT_TRUE(comes([&] { return roles->loaded(); }));
    QVariantMap role = roles->record(session.user()->role.id);
    role["permissions"] = QStringList{"canEditRoles"};
    launch([](RecordList *roles, QVariantMap role) -> QCoro::Task<> { co_await roles->save(role); }(roles, role));
    EXPECT_TRUE(comes([&] { return !session.hasPermission("canAddUnits"); }));

    bool refused = false;
    launch([](RecordList *units, bool &refused) -> QCoro::Task<> {
        try {
            co_await units->save({{"name", "Kg"}});
        } catch (const Failure &) {
            refused = true;
        }
    }(session.lists().list("units"), refused));
    EXPECT_TRUE(refused);
}

/// The user's own choice, else the language in their record, else the shop's.
TEST_F(SessionTest, SpeaksTheLanguageOfWhoeverIsThere)
{
    const QString english = makeShop(folders, "Oasis"), arabic = makeShop(folders, "الواحة");
    Session session(folders);
    const auto speaks = [](const QString &locale) { return comes([&] { return Translator::instance().locale() == locale; }); };
    const auto execute = [&](const QByteArray &sql) {
        session.worker().runOnDatabaseWorker([sql](DatabaseService &db) { db.executeBatch(sql); }).waitForFinished();
    };
    session.openShop();
    ASSERT_TRUE(reaches(session, Session::SignedOut));
    execute("UPDATE Settings SET defaultLanguageId = (SELECT id FROM Languages WHERE countryCode = 'LY')");
    session.switchPosProfile(english);
    EXPECT_TRUE(speaks("en_US"));
    session.switchPosProfile(arabic);
    EXPECT_TRUE(speaks("ar_LY"));

    ASSERT_TRUE(reaches(session, Session::SignedOut));
    execute("UPDATE Users SET language = (SELECT id FROM Languages WHERE countryCode = 'UK')");
    session.signIn("admin", "secret");
    EXPECT_TRUE(speaks("en_UK"));
    session.setPreference("locale", "fr");
    EXPECT_TRUE(speaks("fr"));
    session.signOut();
    EXPECT_TRUE(speaks("ar_LY"));
    session.signIn("admin", "secret");
    EXPECT_TRUE(speaks("fr"));
}

TEST_F(SessionTest, WithoutTheRightOneEditsOnlyOnesNames)
{
    makeShop(folders, "Oasis");
    Session session(folders);
    signIn(session);
    addColleague(session, "owner", inCharge);
    const auto save = [](RecordList *list, QVariantMap record) -> QCoro::Task<> { co_await list->save(record); };
    RecordList *roles = session.lists().list("roles"), *users = session.lists().list("users");
    roles->load();
    users->load();
    ASSERT_TRUE(comes([&] { return roles->loaded() && users->loaded(); }));
    QVariantMap role = roles->record(session.user()->role.id);
    role["permissions"] = QStringList();
    launch(save(roles, role));
    ASSERT_TRUE(comes([&] { return !users->canEdit(); }));

    QVariantMap self = users->record(session.user()->id);
    self["firstName"] = "Salma";
    self["level"] = 5;
    self["role"] = roles->record(roles->ids().last());
    launch(save(users, self));
    EXPECT_TRUE(comes([&] { return session.user()->firstName == "Salma"; }));
    EXPECT_EQ(session.user()->level, 100);
    EXPECT_EQ(session.user()->role.id, role["id"]);
}

/// The shop's settings hold for everybody at once; what a user has chosen for themselves stays.
TEST_F(SessionTest, SavedSettingsTakeEffectAtOnce)
{
    const QString oasis = makeShop(folders, "Oasis");
    Session session(folders);
    signIn(session);
    RecordList *languages = session.lists().list("languages");
    languages->load();
    ASSERT_TRUE(comes([&] { return languages->loaded(); }));
    const auto idOf = [&](const QString &code) {
        for (const QString &id : languages->ids())
            if (languages->record(id)["languageCode"] == code)
                return id;
        return QString();
    };

    RecordEditor editor;
    editor.setList(session.lists().list("settings"));
    QString problem;
    QObject::connect(&editor, &RecordEditor::failed, &editor, [&](const QString &message) { problem = message; });
    const auto save = [&](const QString &key, const QVariant &value) {
        editor.set(key, value.toString());
        EXPECT_TRUE(editor.isChanged());
        editor.save();
        return comes([&] { return !editor.isSaving(); }) && problem.isEmpty();
    };
    Translator::instance().setLocale("ar");
    ASSERT_TRUE(save("defaultLanguageId", idOf("en")));
    EXPECT_TRUE(comes([] { return Translator::instance().locale() == "en"; }));
    EXPECT_FALSE(editor.isChanged());
    EXPECT_EQ(session.settings().currentPOS, oasis) << "without it the program would begin its first run";

    session.setPreference("locale", "en_US");
    ASSERT_TRUE(save("defaultLanguageId", idOf("ar")));
    ASSERT_TRUE(save("posName", "Harbour"));
    EXPECT_EQ(Translator::instance().locale(), "en_US");
    EXPECT_EQ(session.settings().posName, "Harbour");
    EXPECT_EQ(session.worker().runOnDatabaseWorker(readSettings).result()->posName, "Harbour");

    session.signOut();
    ASSERT_TRUE(reaches(session, Session::SignedOut));
    RecordEditor late;
    late.setList(session.lists().list("settings"));
    QObject::connect(&late, &RecordEditor::failed, &late, [&](const QString &message) { problem = message; });
    late.set("posName", "Nobody's");
    late.save();
    EXPECT_TRUE(comes([&] { return !problem.isEmpty(); }));
    EXPECT_EQ(session.settings().posName, "Harbour");
}

static QStringList keysOf(const QVariantList &entries)
{
    QStringList keys;
    for (const QVariant &entry : entries)
        keys.append(entry.toMap().value("key").toString());
    return keys;
}

TEST_F(SessionTest, NoWayLeadsPastAMissingRight)
{
    makeShop(folders, "Oasis");
    Session session(folders);
    Navigation &navigation = *session.navigation();
    session.openShop();
    ASSERT_TRUE(reaches(session, Session::SignedOut));
    EXPECT_FALSE(navigation.open("units"));

    session.signIn("admin", "secret");
    ASSERT_TRUE(reaches(session, Session::SignedIn));
    EXPECT_EQ(navigation.section(), navigation.mainSection());
    EXPECT_TRUE(keysOf(navigation.settings()).contains("units"));
    session.setPreference("quickAccessItems", QStringList{"units"});
    EXPECT_FALSE(keysOf(navigation.settings()).contains("units"));
    EXPECT_TRUE(keysOf(navigation.menu()).contains("units"));
    EXPECT_TRUE(navigation.openRoute("/unit"));
    EXPECT_EQ(navigation.section(), "units");

    addColleague(session, "owner", inCharge); // else the last right to edit roles could not go
    RecordList *roles = session.lists().list("roles");
    roles->load();
    ASSERT_TRUE(comes([&] { return roles->loaded(); }));
    QVariantMap role = roles->record(session.user()->role.id);
    role["permissions"] = QStringList{"canEditRoles"};
    launch([](RecordList *roles, QVariantMap role) -> QCoro::Task<> { co_await roles->save(role); }(roles, role));
    EXPECT_TRUE(comes([&] { return navigation.section() != "units"; })) << "the page of a lost right stays open";
    EXPECT_FALSE(keysOf(navigation.menu()).contains("units"));
    EXPECT_FALSE(navigation.open("units"));
    EXPECT_FALSE(navigation.openRoute("/units"));
}

TEST_F(SessionTest, TheMenuNamesEachPlaceOnce)
{
    makeShop(folders, "Oasis");
    Session session(folders);
    signIn(session);
    session.setPreference("quickAccessItems", QStringList{"documents", "units"});
    Settings settings = session.settings();
    settings.mainPage = MainPage::Documents;
    session.setSettings(settings);
    EXPECT_EQ(keysOf(session.navigation()->menu()), (QStringList{"documents", "posPage", "units"}));
}

/// What saving a record is refused with.
static QCoro::Task<QString> refusalOf(RecordList *list, QVariantMap record)
{
    try {
        co_await list->save(record);
    } catch (const Failure &failure) {
        co_return failure.what();
    }
    co_return {};
}

TEST_F(SessionTest, ACashierFindsNoWayRound)
{
    makeShop(folders, "Oasis");
    Session session(folders);
    Navigation &navigation = *session.navigation();
    signIn(session);
    const User cashier = addColleague(session, "mona", {PermissionKey::canShowUnits});
    session.signOut();
    ASSERT_TRUE(reaches(session, Session::SignedOut));
    session.signIn("mona", "till");
    ASSERT_TRUE(reaches(session, Session::SignedIn));

    session.setPreference("quickAccessItems", QStringList{"users", "roles", "units"});
    EXPECT_EQ(keysOf(navigation.menu()), (QStringList{"posPage", "units"}));
    const QString before = navigation.section();
    for (const Section &section : allSections()) {
        if (!section.right || *section.right == PermissionKey::canShowUnits)
            continue;
        SCOPED_TRACE(section.name);
        EXPECT_FALSE(keysOf(navigation.settings()).contains(section.name));
        EXPECT_FALSE(navigation.open(section.name));
        for (const QString &route : QString(section.routes).split(' ', Qt::SkipEmptyParts))
            EXPECT_FALSE(navigation.openRoute('/' + route));
        EXPECT_EQ(navigation.section(), before);
    }

    for (RecordList *list : session.lists().all()) {
        if (list == session.lists().list("kitchenNotes")) // whoever sells may write some
            continue;
        SCOPED_TRACE(session.lists().keys().at(session.lists().all().indexOf(list)).toStdString());
        list->load();
        ASSERT_TRUE(comes([&] { return list->loaded(); }));
        const QStringList ids = list->ids();
        EXPECT_FALSE(list->canSave({}));
        if (ids.isEmpty())
            continue;
        EXPECT_FALSE(list->canSave(ids.first()));
        QVariantMap record = list->record(ids.first());
        EXPECT_EQ(QCoro::waitFor(refusalOf(list, record)), "no permission");
        record["id"] = QString();
        EXPECT_EQ(QCoro::waitFor(refusalOf(list, record)), "no permission") << "adding";
        QSignalSpy refused(list, &RecordList::removeFailed);
        list->remove(ids);
        ASSERT_TRUE(comes([&] { return !refused.isEmpty(); }));
        EXPECT_EQ(refused[0][0].toString(), qtTrId("no permission"));
        EXPECT_EQ(list->ids(), ids);
        EXPECT_EQ(messages.rowCount(), 1) << "and the user hears of it";
        messages.close(messages.index(0, 0).data(Qt::UserRole).toInt());
    }
    EXPECT_TRUE(session.lists().list("users")->canSave(cashier.id)) << "everybody has a profile";
}

TEST_F(SessionTest, DeletingUsersAsksByWhatTheyHaveDone)
{
    Translator::instance().setLocale("en_US");
    makeShop(folders, "Oasis");
    Session session(folders);
    signIn(session);
    QMap<QString, QString> ids{{"admin", session.user()->id}};
    for (const QString name : {"Ali", "Mona", "Omar"})
        ids[name] = addColleague(session, name, {}).id;
    session.worker()
        .runOnDatabaseWorker([=](DatabaseService &db) {
            for (const QString name : {"Ali", "Mona"})
                db.execute("INSERT INTO Expenses (id, title, createdAt, by) VALUES (?, 'rent', '', ?)", name, ids[name]);
        })
        .waitForFinished();
    RecordList *users = session.lists().list("users");
    users->load();
    ASSERT_TRUE(comes([&] { return users->loaded(); }));

    struct Case
    {
        QStringList names;
        const char *text, *yes;
    };
    for (const auto &[names, text, yes] :
         {Case{{"Omar"}, "Are you sure you want to delete \u2068Omar\u2069?", ""},
          {{"admin", "Omar"}, "Are you sure you want to delete \u2068Omar\u2069?", ""},
          {{"Ali"}, "This user has documents or expenses and can't be deleted. Deactivate the user instead?", "Deactivate"},
          {{"Mona", "Ali"},
           "These users have documents or expenses and can't be deleted: \u2068Mona\u2069, \u2068Ali\u2069. Deactivate them instead?",
           "Deactivate"},
          {{"Omar", "Ali"}, "Will be deleted: \u2068Omar\u2069\nWill be deactivated: \u2068Ali\u2069", "Continue"}}) {
        SCOPED_TRACE(names.join(' ').toStdString());
        QStringList chosen;
        for (const QString &name : names)
            chosen.append(ids[name]);
        QSignalSpy planned(users, &RecordList::removalPlanned);
        users->planRemoval(chosen);
        ASSERT_TRUE(comes([&] { return !planned.isEmpty(); }));
        EXPECT_EQ(planned[0][0].toStringList(), chosen);
        EXPECT_EQ(planned[0][1].toMap().value("text").toString(), QString::fromUtf8(text));
        EXPECT_EQ(planned[0][1].toMap().value("yes").toString(), QString(yes));
    }

    QSignalSpy refused(users, &RecordList::removeFailed);
    users->remove(ids.values());
    ASSERT_TRUE(comes([&] { return !refused.isEmpty(); }));
    EXPECT_EQ(refused[0][0].toString(), "You can't delete the account that you are logged in with");
    EXPECT_EQ(users->ids(), (QStringList{ids["admin"], ids["Ali"], ids["Mona"]}));
    EXPECT_FALSE(users->record(ids["Ali"]).value("isActive").toBool());
}

TEST_F(SessionTest, SwitchingShopsOpensTheOtherDatabase)
{
    const QString oasis = makeShop(folders, "Oasis");
    const QString harbour = makeShop(folders, "Harbour");
    Session session(folders);
    session.openShop();
    ASSERT_TRUE(reaches(session, Session::SignedOut));
    EXPECT_EQ(session.settings().posName, "Harbour");
    session.switchPosProfile(oasis);
    ASSERT_TRUE(comes([&] { return session.settings().posName == "Oasis" && session.state() == Session::SignedOut; }));
    EXPECT_EQ(session.profiles().currentPos(), oasis);

    ASSERT_TRUE(removeFile(posDatabasePath(folders.data, harbour)));
    session.switchPosProfile(harbour);
    ASSERT_TRUE(reaches(session, Session::Failed));
    EXPECT_EQ(session.profiles().currentPos(), oasis) << "a shop that cannot be opened does not become the current one";
    session.openShop();
    EXPECT_TRUE(reaches(session, Session::SignedOut));
}
