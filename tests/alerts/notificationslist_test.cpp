/*
 * Checks the list of notifications in a running shop: how it counts the unseen, what pops up and
 * what pressing a message does. The fixture stores notifications directly in the database, and the
 * list learns of them only through announce(), after which the tests look at its count and at the
 * shown messages. Seen and read are separate states, and the count follows the first. A last test,
 * without a shop, checks the wording of elapsed time in two languages.
 */
#include "alerts/notificationslist.h"
#include "base/translator.h"
#include "session/navigation.h"
#include "testing/openshop.h"

struct NotificationsListTest : testing::Test, OpenShop
{
    // Fetched anew on each call instead of being kept, since the tests sign out and in, and a list
    // belongs to one user's session.
    NotificationsList &list() { return static_cast<NotificationsList &>(*session.lists().list("notifications")); }
    /// As somebody else does it, who then announces them.
    QList<Notification> store(const QStringList &titles, const QList<NotificationAction> &actions = {})
    {
        return run([=](DatabaseService &db) {
            QList<Notification> stored;
            for (const QString &title : titles) {
                Notification notification;
                notification.title = title;
                notification.createdAt = QDateTime::currentDateTime();
                notification.actions = actions;
                stored.append(insertRecord(db, notification));
            }
            return stored;
        });
    }
    bool comesToUnseen(int count)
    {
        return comes([&] { return list().unseen() == count; });
    }
    QStringList shownMessages()
    {
        QStringList texts;
        for (int row = 0; row < messages.rowCount(); ++row)
            texts.append(messages.data(messages.index(row), messages.roleNames().key("message")).toString());
        return texts;
    }

    // An action is what gives a notification details to open; without one, pressing its message
    // opens no dialog.
    const NotificationAction toItems{"move_to_items_page", NotificationActionType::Navigate, Json::Object{{"route", Json("/item")}}};
};

TEST_F(NotificationsListTest, CountsWhatNobodyHasSeen)
{
    EXPECT_EQ(list().unseen(), 0);
    const QList<Notification> stored = store({"Rent", "Milk", "Bread"});
    list().announce(stored);
    EXPECT_TRUE(comesToUnseen(3));
    // Showing one marks it as read, and what is read is no longer unseen: 3 becomes 2.
    list().show(stored[0]);
    EXPECT_TRUE(comesToUnseen(2)) << "one was read";
    session.signOut();
    EXPECT_TRUE(comes([&] { return session.state() == Session::SignedOut; }));
    session.signIn("admin", "secret");
    ASSERT_TRUE(comes([&] { return session.state() == Session::SignedIn; }));
    // The new session has to take the count from the database, where two are still unseen.
    EXPECT_TRUE(comesToUnseen(2)) << "nobody has opened the page";

    list().markAllSeen();
    EXPECT_TRUE(comesToUnseen(0));
    EXPECT_TRUE(comes([&] { return list().count() == 3; }));
    // Marking all as seen doesn't mark them as read: only the first, which was shown before, has a
    // time of reading.
    EXPECT_TRUE(list().rows()[0].read.isValid() && !list().rows()[1].read.isValid());
    list().announce(store({"Eggs"}));
    EXPECT_EQ(list().count(), 4);
    EXPECT_TRUE(comesToUnseen(1));
    // Row 3 is the new one and the only one unseen, so removing it has to lower the count as well.
    list().remove({list().rows()[3].id});
    EXPECT_TRUE(comesToUnseen(0));
}

TEST_F(NotificationsListTest, PopsUpWithItsDetails)
{
    list().announce(store({"Rent"}));
    list().announce(store({"Milk", "Bread"}, {toItems}));
    EXPECT_EQ(shownMessages(), QStringList({"Rent", "Milk", "Bread"}));
    // Presses by row, but the message is addressed by its id, as rows move up when a message goes.
    const auto press = [&](int row) {
        messages.useFooter(messages.data(messages.index(row), messages.roleNames().key("messageId")).toInt());
    };
    press(0);
    EXPECT_EQ(dialogs, 0) << "there is nothing more to tell";
    press(1);
    EXPECT_EQ(dialogs, 1);
    // Milk's message went when its details opened, while Rent's stayed. Of three unseen, only Milk
    // has been dealt with, which leaves two.
    EXPECT_EQ(shownMessages(), QStringList({"Rent", "Bread"}));
    EXPECT_TRUE(comesToUnseen(2));

    // Five at once share a single message. With Rent and Bread still shown that makes three, and
    // the shared one is row 2.
    list().announce(store({"a", "b", "c", "d", "e"}));
    EXPECT_EQ(shownMessages().size(), 3) << "one for all, or they would cover the till";
    press(2);
    EXPECT_EQ(session.navigation()->section(), "notifications");

    session.signOut();
    EXPECT_TRUE(comes([&] { return session.state() == Session::SignedOut; }));
    // Row 1 is Bread, which has an action and would have opened a second dialog for a signed-in
    // user.
    press(1);
    EXPECT_EQ(dialogs, 1) << "the message is still there, its reader is not";
    // Without a signed-in user an announcement neither pops up nor counts.
    list().announce(store({"Secret"}));
    EXPECT_FALSE(shownMessages().contains("Secret"));
    EXPECT_EQ(list().unseen(), 0);
}

TEST(Notifications, SayHowLongAgo)
{
    Translator::instance().setLocale("en_US");
    const QDateTime now(QDate(2025, 3, 11), QTime(9, 10));
    struct Case
    {
        qint64 seconds;
        const char *text;
    };
    constexpr qint64 minute = 60, hour = 60 * minute, day = 24 * hour;
    // The seconds say how long ago it was, and negative ones lie ahead. Days are full spans of 24
    // hours, not dates: 36 hours before 9:10 on 11 March is the evening of 9 March, and still
    // "Yesterday". Beyond the last days the date itself is given, day before month, and so it is
    // for two hours ahead, while five seconds ahead pass as now.
    for (const auto &[seconds, text] : {Case{30, "Just now"},
                                        {minute, "1 minute ago"},
                                        {59 * minute, "59 minutes ago"},
                                        {day - minute, "23 hours ago"},
                                        {36 * hour, "Yesterday"},
                                        {6 * day, "6 days ago"},
                                        {8 * day + 5 * minute, "3/3/2025 at 09:05"},
                                        {-2 * hour, "11/3/2025 at 11:10"},
                                        {-5, "Just now"}})
        EXPECT_EQ(NotificationsList::relativeTime(now.addSecs(-seconds), now), text);

    Translator::instance().setLocale("ar");
    // Arabic has separate forms for one, for two, for 3 to 10 and for 11 onwards, so each gets a
    // case.
    for (const auto &[seconds, text] : {Case{minute, "قبل دقيقة"},
                                        {2 * minute, "قبل دقيقتين"},
                                        {5 * minute, "قبل 5 دقائق"},
                                        {11 * minute, "قبل 11 دقيقة"},
                                        {2 * day, "قبل يومين"}})
        EXPECT_EQ(NotificationsList::relativeTime(now.addSecs(-seconds), now), text);
    // The translator is shared by the whole program, so the tests that follow would otherwise run
    // in Arabic.
    Translator::instance().setLocale("en_US");
}
