#include "cash/shifts/shiftfigures.h"
#include "cash/shifts/shiftslist.h"
#include "documents/lists/documentactions.h"
#include "testing/openshop.h"

TEST(ClosingAShift, IsOfTheMomentInWhichItWasAskedFor)
{
    OpenShop shop;
    auto &shifts = dynamic_cast<ShiftsList &>(*shop.session.lists().list("shifts"));
    const Item tea = shop.add("tea", 10);
    shop.sell({tea});
    QVariantMap begun;
    QObject::connect(&shop.forms, &Forms::requested, &shop.forms,
                     [&](int, const QUrl &, const QVariant &properties) { begun = properties.toMap()["preset"].toMap(); });
    shifts.closeShift();
    EXPECT_TRUE(shifts.isClosing());
    ASSERT_TRUE(comes([&] { return !begun.isEmpty() && !shifts.isClosing(); }));
    QTest::qSleep(2);
    shop.sell({tea}); // while the question is open

    int closings = 0;
    QObject::connect(&shifts, &ShiftsList::closed, &shifts,
                     [&](const Shift &shift) { closings += shift.number == 1 && shift.hash.size() == 64; });
    const auto save = [&] {
        QVariantMap values = shifts.record({});
        values.insert(begun);
        std::optional<QString> answer;
        shifts.save(values).then([&](const QVariantMap &) { answer = ""; },
                                 [&](const std::exception &error) { answer = messageOf(error); });
        EXPECT_TRUE(comes([&] { return answer.has_value(); }));
        return answer.value_or("");
    };
    shop.run([](DatabaseService &db) {
        db.executeBatch("CREATE TRIGGER full BEFORE INSERT ON Shifts BEGIN SELECT RAISE(ABORT, 'disk full'); END");
        return 0;
    });
    EXPECT_NE(save(), "");
    EXPECT_EQ(shop.rows("Shifts"), 0);
    EXPECT_EQ(closings, 0);
    shop.run([](DatabaseService &db) {
        db.executeBatch("DROP TRIGGER full");
        return 0;
    });
    EXPECT_EQ(save(), "");
    EXPECT_EQ(closings, 1);
    const QDateTime end = shifts.rows().first().endDate;
    EXPECT_EQ(shop.run([end](DatabaseService &db) { return readShiftFigures(db, end).first().documents; }), 1);
    EXPECT_EQ(shifts.startOf(shifts.rows().first().id).toDateTime(), shop.session.settings().createdAt);
    Settings settings = shop.session.settings();
    settings.createdAt = end.addSecs(3600); // by a clock that was ahead
    shop.session.setSettings(settings);
    EXPECT_TRUE(shifts.startOf(shifts.rows().first().id).isNull()) << "a period that ends before it begins";

    shop.signInCashier({PermissionKey::canShowShifts});
    auto &seen = dynamic_cast<ShiftsList &>(*shop.session.lists().list("shifts"));
    seen.closeShift();
    EXPECT_FALSE(seen.isClosing());
}

TEST(MoneyTransfer, TakesFromTheTill)
{
    OpenShop shop;
    QVariantMap asked;
    QObject::connect(&shop.forms, &Forms::requested, &shop.forms,
                     [&](int, const QUrl &, const QVariant &properties) { asked = properties.toMap()["toFundAccount"].toMap(); });
    const auto begun = [&] {
        asked.clear();
        dynamic_cast<ShiftsList &>(*shop.session.lists().list("shifts")).transferMoney();
        EXPECT_TRUE(comes([&] { return !asked.isEmpty(); }));
        DocumentActions().openNew("MoneyTransfer");
        EXPECT_TRUE(comes([&] { return shop.documents->opened()->current(); }));
        OpenDocument *transfer = shop.documents->opened()->current();
        EXPECT_EQ(transfer->toFundAccount().toMap()["title"], asked["title"]);
        PaymentMethod cash = shop.run([](DatabaseService &db) { return readRecords<PaymentMethod>(db).first(); });
        cash.supportedFundAccounts = shop.run([](DatabaseService &db) { return readRecords<FundAccount>(db); });
        transfer->payBy(OpenShop::mapOf(cash));
        const QString from = transfer->document().payments.first().fundAccount.title;
        shop.documents->opened()->close(transfer->key());
        return QStringList{from, asked["title"].toString()};
    };
    EXPECT_EQ(begun(), QStringList({"Cash Drawer", "Main Safe"}));
    Settings settings = shop.session.settings();
    settings.defaultFundAccount = asked["id"].toString();
    shop.session.saveSettings(settings);
    ASSERT_TRUE(comes([&] { return shop.session.settings().defaultFundAccount == settings.defaultFundAccount; }));
    EXPECT_EQ(begun(), QStringList({"Main Safe", "Cash Drawer"}));
}
