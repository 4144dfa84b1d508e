#include "cash/accounts/fundaccountslist.h"
#include "testing/waiting.h"
#include <gtest/gtest.h>

TEST(FundAccountsList, TellsTheMoneyAsLongAsOneMaySeeIt)
{
    DatabaseWorker worker;
    worker.openPosDatabase({}, {});
    const FundAccountsRepository accounts(worker);
    accounts.save({{}, "Safe"}).waitForFinished();

    const ListHolder<FundAccount> documents(accounts);
    FundAccountsList list(accounts, {.titleField = "title"}, documents);
    bool allowed = false;
    list.setPermissionCheck([&](const QString &right) { return allowed || right != u"canShowFundBalance"; });
    const auto balance = [&] { return list.data(list.index(0), list.roleNames().key("balance")); };
    list.load();
    ASSERT_TRUE(comes([&] { return list.loaded(); }));
    worker.runOnDatabaseWorker([](DatabaseService &) { return 0; }).waitForFinished(); // what was asked before is answered
    QTest::qWait(0);
    EXPECT_FALSE(balance().isValid());

    allowed = true;
    emit list.rightsChanged();
    EXPECT_TRUE(comes([&] { return balance() == QVariant(0.0); }));
    allowed = false;
    emit list.rightsChanged();
    EXPECT_FALSE(balance().isValid());
}
