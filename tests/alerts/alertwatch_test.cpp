/*
 * Runs a whole shop with sessions and checks that alerts and backup troubles turn into
 * notifications without being asked for. The tests cause something, such as a sale, a sign-in or a
 * failed backup, and then poll the database or the messages until the effect is there. Where
 * nothing may happen, they wait a short while and count again. The last test covers who may save
 * an alert through the list.
 */
#include "records/reminders.h"
#include "testing/openshop.h"
#include "upkeep/backups.h"
#include "upkeep/prefs.h"
#include <QDir>

static Alert dueAt(const QDateTime &time)
{
    Alert alert;
    alert.title = QStringLiteral("milk");
    alert.triggerDate = time;
    return alert;
}

// The alert comes by value, so the coroutine has a copy of its own when the caller's temporary is
// gone.
static QCoro::Task<> save(RecordList *alerts, Alert alert) { co_await alerts->save(OpenShop::mapOf(alert)); }

TEST(AlertWatch, FiresWhileSomebodyIsSignedIn)
{
    OpenShop shop;
    // Both counts must agree: each alert that fired is marked as evaluated and has left one
    // notification.
    const auto fired = [&](int count) {
        return comes([&] { return shop.rows("Alerts WHERE isEvaluated") == count && shop.rows("Notifications") == count; });
    };
    // Not yet due when it is saved, so the watch has to wake up for it a second later.
    launch(save(shop.session.lists().list("alerts"), dueAt(QDateTime::currentDateTime().addSecs(1))));
    EXPECT_TRUE(fired(1));

    // One that came due while nobody was there waits for the next user.
    shop.session.signOut();
    ASSERT_TRUE(comes([&] { return shop.session.state() == Session::SignedOut; }));
    // Goes straight into the database, as the lists belong to a signed-in user.
    shop.run([](DatabaseService &db) {
        Alert missed = dueAt(QDateTime::currentDateTime().addDays(-3));
        missed.createdAt = missed.triggerDate;
        return insertRecord(db, missed);
    });
    // That nothing happens can't be waited for, so a wrong notification gets 50 ms to appear.
    QTest::qWait(50);
    EXPECT_EQ(shop.rows("Notifications"), 1);
    shop.session.signIn("admin", "secret");
    EXPECT_TRUE(fired(2));
}

TEST(AlertWatch, FiresAfterASale)
{
    OpenShop shop;
    const Item tea = shop.add("tea", 4);
    // Six in stock and one sold leaves 5, which is the trigger value.
    shop.count(tea, 6);
    shop.run([&](DatabaseService &db) {
        Alert alert;
        alert.title = QStringLiteral("buy tea");
        alert.type = AlertType::ValueBased;
        alert.category = AlertCategory::StockLevel;
        alert.triggerValue = 5;
        alert.createdAt = QDateTime::currentDateTime();
        return insertRecord(db, alert);
    });
    shop.sell({tea});
    ASSERT_TRUE(comes([&] { return shop.rows("Notifications") == 1; }));
    EXPECT_EQ(shop.rows("Alerts WHERE isEvaluated"), 1);
}

TEST(AlertWatch, TellsOnceThatTheFolderForBackupsIsGone)
{
    OpenShop shop;
    const QTemporaryDir stick;
    // Only the path is made up here; the folder itself doesn't exist until mkpath below.
    const QString folder = stick.filePath("Backups");
    shop.session.prefs().set("default_path", folder);
    // Takes the total number of notifications, not the new ones. When the total is to stay the
    // same, the first check passes at once, and it is the 100 ms after it that would reveal one
    // too many.
    const auto expectAtNextSignIn = [&](int told) {
        shop.session.signOut();
        EXPECT_TRUE(comes([&] { return shop.session.state() == Session::SignedOut; }));
        signIn(shop.session);
        EXPECT_TRUE(comes([&] { return shop.rows("Notifications") == told; }));
        QTest::qWait(100);
        EXPECT_EQ(shop.rows("Notifications"), told);
    };
    expectAtNextSignIn(1);
    expectAtNextSignIn(1);
    // A sign-in that finds the folder makes the next loss news again, so the totals run 1, 1, 1,
    // 2.
    ASSERT_TRUE(QDir().mkpath(folder));
    expectAtNextSignIn(1);
    ASSERT_TRUE(QDir(folder).removeRecursively());
    expectAtNextSignIn(2);
}

TEST(AlertWatch, KeepsWhyThereIsNoBackup)
{
    OpenShop shop;
    QStringList toasts;
    QObject::connect(&shop.messages, &QAbstractItemModel::rowsInserted, &shop.messages, [&](const QModelIndex &, int row) {
        toasts.append(shop.messages.index(row, 0).data(shop.messages.roleNames().key("message")).toString());
    });
    emit shop.session.backups().periodicBackupFailed("no room");
    EXPECT_TRUE(comes([&] { return shop.rows("Notifications WHERE body = 'no room'") == 1 && !toasts.isEmpty(); }));
    shop.signInCashier();
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete); // the lists of the user who has left hear it, too, until they go
    toasts.clear();
    emit shop.session.backups().periodicBackupFailed("no folder");
    EXPECT_TRUE(comes([&] { return toasts.filter("no folder").size() == 1; })) << "who may see no notifications can still fetch somebody";
    EXPECT_EQ(shop.rows("Notifications WHERE body = 'no folder'"), 1);
    // With the table renamed the notification can't be stored, and the user must still see the
    // message.
    shop.run([](DatabaseService &db) { return db.executeBatch("ALTER TABLE Notifications RENAME TO Gone"), true; }); // as on a full disk
    emit shop.session.backups().periodicBackupFailed("no byte");
    EXPECT_TRUE(comes([&] { return toasts.filter("no byte").size() == 1; }));
}

TEST(AlertsList, TakesExpirationsFromWhoeverBuysGoods)
{
    OpenShop shop;
    RecordList *alerts = shop.session.lists().list("alerts");
    // Refuses every permission, so whatever is stored below got in without one.
    alerts->setPermissionCheck([](const QString &) { return false; });
    Alert alert = dueAt(QDateTime::currentDateTime().addDays(90));
    alert.referenceType = AlertReferenceType::Item;
    // The wait below ends at the first row. If the custom alert were stored, too, the counts of
    // category and total would not both be 1.
    for (const AlertCategory category : {AlertCategory::Custom, AlertCategory::Expiration}) {
        alert.category = category;
        launch(save(alerts, alert));
    }
    ASSERT_TRUE(comes([&] { return shop.rows("Alerts") > 0; }));
    EXPECT_EQ(shop.rows("Alerts WHERE category = 'expiration'"), 1);
    EXPECT_EQ(shop.rows("Alerts"), 1);
}
