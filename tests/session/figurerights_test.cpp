#include "alerts/knownfigures.h"
#include "alerts/notificationslist.h"
#include "base/translator.h"
#include "cash/accounts/fundhistory.h"
#include "cash/shifts/shiftholder.h"
#include "dashboard/dashboardholder.h"
#include "documents/lists/documenttypes.h"
#include "documents/stock/stockholder.h"
#include "testing/openshop.h"

/// The names of what the user gets to know on the dashboard, and below the figures of the open shift.
static QStringList knownFigures()
{
    DashboardHolder dashboard;
    dashboard.load();
    ShiftHolder shift;
    shift.load();
    const auto &figures = *dashboard.figures().value<QQmlPropertyMap *>();
    const auto has = [&](const QString &name) { return figures.value(name).toMap().contains("value"); };
    EXPECT_TRUE(comes([&] { return has("sales") && has("topProducts") && shift.property("parts").isValid(); }));
    QTest::qWait(50); // what else is on its way
    QStringList known = figures.value("sales").toMap()["value"].toMap().keys();
    for (const char *name : {"cashBalances", "expenses", "lowStock"})
        if (has(name))
            known.append(name);
    const QVariantMap all = shift.property("parts").toList().value(0).toMap();
    if (all["balance"].isValid())
        known.append("balance");
    for (const char *side : {"incoming", "outgoing"})
        for (const QVariant &line : all[side].toList())
            known.append(line.toMap()["title"].toString());
    return known;
}

/// Whoever may open a page doesn't know everything that stands on it.
TEST(FigureRights, HoldOnEveryPage)
{
    OpenShop shop;
    shop.sell({shop.add("tea", 10)});
    const QStringList all = knownFigures();
    EXPECT_EQ(all.size(), 13) << all.join(", ").toStdString();
    shop.signInCashier({PermissionKey::canShowDashboard, PermissionKey::canShowShiftsDetails});
    EXPECT_EQ(knownFigures(), QStringList({"documentsCount", "netTotal", qtTrId("sales"), qtTrId("salesReturn")}));
}

TEST(FigureRights, HoldBesideARightToThePlace)
{
    OpenShop shop;
    const Item tea = shop.add("tea", 10);
    shop.count(tea, 5);
    const QString drawer = shop.session.settings().defaultFundAccount;
    shop.run([&](DatabaseService &db) {
        Document paid = newDocument(DocumentType::PaymentIn, Author(*shop.session.user()), QDateTime::currentDateTime());
        paid.submittedAt = paid.date;
        paid.payments = {{{}, 70, readRecords<PaymentMethod>(db).first(), readById<FundAccount>(db, drawer).value()}};
        saveDocument(db, paid);
        Notification debt;
        debt.title = "Ali";
        debt.body = Translator::isolated(figureFor(PermissionKey::canShowClientsBalance, "-50"));
        return insertRecord(db, debt);
    });
    const auto known = [&] {
        FundHistoryRows history;
        history.setProperty("accountId", drawer);
        StockHolder stock;
        stock.setProperty("inventoryId", shop.session.settings().defaultInventory);
        stock.setProperty("itemId", tea.id);
        auto &notifications = NotificationsList::of(shop.session);
        notifications.load();
        EXPECT_TRUE(comes(
            [&] { return history.property("ready").toBool() && stock.property("figures").isValid() && notifications.rowCount() == 1; }));
        const auto value = [](const QAbstractItemModel &rows, const char *role) {
            return rows.data(rows.index(0, 0), rows.roleNames().key(role));
        };
        EXPECT_EQ(value(history, "change"), 70);
        return QVariantList{history.initial().isValid(), value(history, "balance").isValid(),
                            stock.property("figures").toMap().contains("quantity"), value(notifications, "body").toString().contains("50"),
                            DocumentTypes::canShowSum("PaymentOut", true)};
    };
    EXPECT_EQ(known(), QVariantList(5, true));
    using enum PermissionKey;
    shop.signInCashier({canShowFundHistory, canShowInventories, canShowNotifications, canShowExpenses});
    EXPECT_EQ(known(), QVariantList(5, false));
}
