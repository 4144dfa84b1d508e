#include "documents/openshop.h"
#include "records/reminders.h"

static Alert dueAt(const QDateTime &time)
{
    Alert alert;
    alert.title = QStringLiteral("milk");
    alert.triggerDate = time;
    return alert;
}

TEST(AlertWatch, FiresWhileSomebodyIsSignedIn)
{
    OpenShop shop;
    const auto fired = [&](int count) { return comes([&] { return shop.rows("Alerts WHERE isEvaluated") == count && shop.rows("Notifications") == count; }); };
    RecordList *alerts = shop.session.lists().list("alerts");
    launch([](RecordList *alerts) -> QCoro::Task<> { co_await alerts->save(OpenShop::mapOf(dueAt(QDateTime::currentDateTime().addSecs(1)))); }(alerts));
    EXPECT_TRUE(fired(1));

    // One that came due while nobody was there waits for the next user.
    shop.session.signOut();
    ASSERT_TRUE(comes([&] { return shop.session.state() == Session::SignedOut; }));
    shop.run([](DatabaseService &db) {
        Alert missed = dueAt(QDateTime::currentDateTime().addDays(-3));
        missed.createdAt = missed.triggerDate;
        return insertRecord(db, missed);
    });
    QTest::qWait(50);
    EXPECT_EQ(shop.rows("Notifications"), 1);
    shop.session.signIn("admin", "secret");
    EXPECT_TRUE(fired(2));
}

TEST(AlertWatch, FiresAfterASale)
{
    OpenShop shop;
    const Item tea = shop.add("tea", 4);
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
    Document bill = newDocument(DocumentType::Sale, Author(*shop.session.user()), QDateTime::currentDateTime());
    bill.submittedAt = bill.date;
    Line line;
    line.itemId = tea.id;
    line.name = tea.name;
    line.quantity = 1;
    line.inventory.id = shop.session.settings().defaultInventory;
    bill.lines = {line};
    launch([](DocumentsList *documents, Document bill) -> QCoro::Task<> { co_await documents->saveDocument(bill); }(shop.documents, bill));
    ASSERT_TRUE(comes([&] { return shop.rows("Notifications") == 1; }));
    EXPECT_EQ(shop.rows("Alerts WHERE isEvaluated"), 1);
}
