/*
 * Tests on a database of its own which alerts are found and what firing them leaves behind. The
 * fixture adds alerts directly, then either sells something and looks for alerts reached by that
 * document, or asks which are due at a given time. Both ways end in fireAlerts, whose returned
 * notifications are checked. All times derive from one fixed moment, so no test depends on the
 * clock.
 */
#include "alerts/firing.h"
#include "ledger/shopwithdocuments.h"
#include "testing/printing.h"
#include <gtest/gtest.h>

struct Alerts : testing::Test
{
    Alert add(const std::function<void(Alert &)> &change)
    {
        Alert alert;
        alert.title = QStringLiteral("watch out");
        alert.createdAt = now;
        change(alert);
        return insertRecord(shop.db, alert);
    }
    // Without a kind and ids the alert is attached to nothing and so watches everything in its
    // category.
    Alert watch(AlertCategory category, double value, std::optional<AlertReferenceType> kind = {}, const QStringList &ids = {})
    {
        return add([&](Alert &alert) {
            alert.type = AlertType::ValueBased;
            alert.category = category;
            alert.triggerValue = value;
            alert.referenceType = kind;
            alert.referenceIds = ids;
        });
    }
    /// What fires after a sale.
    QList<Notification> sell(const QList<Line> &lines, const Maybe<Client> &client = {})
    {
        Document bill;
        bill.lines = lines;
        bill.client = client;
        // The document has to be stored first, because findReachedAlerts starts from its id.
        return fireAlerts(shop.db, findReachedAlerts(shop.db, {shop.add(bill).id}), now);
    }
    QList<Notification> fireDue(const QDateTime &time) { return fireAlerts(shop.db, findDueAlerts(shop.db, time), time); }

    ShopWithDocuments shop;
    const QDateTime now{QDate(2026, 4, 1), QTime(9, 0)};
};

TEST_F(Alerts, FireOnceWhenTheirTimeHasCome)
{
    const auto at = [&](const char *title, int days, bool isActive = true) {
        add([&](Alert &alert) {
            alert.title = QString::fromUtf8(title);
            alert.triggerDate = now.addDays(days);
            alert.isActive = isActive;
        });
    };
    at("in a year", 365);
    at("today", 0);
    at("missed", -2);
    at("switched off", -1, false);
    // It has neither a trigger date nor a value to reach, so it must not show up among the due
    // ones.
    add([](Alert &) {}); // without a time it never comes
    QStringList titles;
    for (const Notification &notification : fireDue(now))
        titles.append(notification.title);
    // The earlier trigger date comes first: two days ago before today, though "today" was added
    // before "missed".
    EXPECT_EQ(titles, QStringList({"missed", "today"}));
    // Firing uses an alert up, so asking again for the same moment yields nothing and the stored
    // count stays at 2.
    EXPECT_TRUE(fireDue(now).isEmpty());
    EXPECT_EQ(readRecords<Notification>(shop.db).size(), 2);
    EXPECT_EQ(findNextAlertTime(shop.db, now), now.addDays(365));
    // The search is for a time strictly later than the given one. At the very moment of the last
    // alert nothing is left, and the result is an invalid time.
    EXPECT_FALSE(findNextAlertTime(shop.db, now.addDays(365)).isValid());
}

TEST_F(Alerts, FireWhenStockIsDownToTheirValue)
{
    const Item milk = shop.item("milk"), tea = shop.item("tea");
    Item delivery = shop.item("delivery");
    delivery.isService = true;
    updateRecord(shop.db, delivery);
    shop.add(DocumentType::Purchase, {shop.line(milk, 10), shop.line(tea, 10)});
    const Alert own = watch(AlertCategory::StockLevel, 5, AlertReferenceType::Item, {milk.id});

    EXPECT_TRUE(sell({shop.line(milk, 4.5), shop.line(tea, 9)}).isEmpty()) << "5.5 of its item are left, and the other one isn't its own";
    // 5.5 less 0.5 leaves exactly 5, and reaching the value is enough to fire.
    const QList<Notification> fired = sell({shop.line(delivery, 1), shop.line(milk, 0.5)});
    ASSERT_EQ(fired.size(), 1);
    EXPECT_TRUE(fired[0].body.isEmpty() == false && fired[0].actions.size() == 1);
    EXPECT_EQ(fired[0].actions[0].payload, (Json::Object{{"route", "/item"}, {"ids", Json::Array{milk.id}}}));
    // Milk falls further, from 5 to 4, but its alert has fired already.
    EXPECT_TRUE(sell({shop.line(milk, 1)}).isEmpty());

    // Tea has 1 left after the sale of 9, so selling that one brings it to 0 and fires this alert.
    watch(AlertCategory::StockLevel, 0);
    EXPECT_TRUE(sell({shop.line(delivery, 1)}).isEmpty()) << "a service has no stock";
    EXPECT_EQ(sell({shop.line(tea, 1)}).size(), 1) << "one that is attached to nothing watches all items";
}

TEST_F(Alerts, FireWhenAClientOwesTheirValue)
{
    const Client mona = shop.client("Mona"), ali = shop.client("Ali");
    const Item tea = shop.item("tea");
    watch(AlertCategory::DebitLevel, 100, AlertReferenceType::Client, {mona.id});
    // The sign doesn't matter for a debt: Mona owes 99, then 100, which fires the first alert,
    // then 300, which fires this one. Each sale gives one notification, as the first alert isn't
    // repeated at 300. Ali's 500 counts for neither.
    watch(AlertCategory::DebitLevel, -300, AlertReferenceType::Client, {mona.id});
    EXPECT_TRUE(sell({shop.line(tea, 1, 500)}, ali).isEmpty());
    EXPECT_TRUE(sell({shop.line(tea, 1, 99)}, mona).isEmpty());
    EXPECT_EQ(sell({shop.line(tea, 1, 1)}, mona).size(), 1);
    EXPECT_EQ(sell({shop.line(tea, 1, 200)}, mona).size(), 1);
}

TEST_F(Alerts, DontFireWhenTheyWereChangedMeanwhile)
{
    const Alert alert = add([&](Alert &alert) { alert.triggerDate = now; });
    const QList<TrueAlert> found = findDueAlerts(shop.db, now);
    ASSERT_EQ(found.size(), 1);
    // The list found above still holds the old date, while the database now has a later one.
    // fireAlerts has to notice the difference and drop the alert.
    Alert changed = alert;
    changed.triggerDate = now.addDays(1);
    updateRecord(shop.db, changed);
    EXPECT_TRUE(fireAlerts(shop.db, found, now).isEmpty());
}
