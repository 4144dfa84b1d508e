#include "cash/shiftholder.h"
#include "dashboard/dashboardholder.h"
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
    EXPECT_EQ(all.size(), 12) << all.join(", ").toStdString();
    shop.signInCashier({PermissionKey::canShowDashboard, PermissionKey::canShowShiftsDetails});
    EXPECT_EQ(knownFigures(), QStringList({"documentsCount", "netTotal", qtTrId("sales"), qtTrId("salesReturn")}));
}
