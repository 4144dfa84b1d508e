#include "data/settingsrepository.h"
#include "scales/tillscale.h"
#include "testing/openshop.h"

TEST(TillScale, FollowsTheShopsSettings)
{
    OpenShop shop;
    TillScale till;
    EXPECT_TRUE(till.scaleMap().isEmpty());
    RecordList *scales = shop.session.lists().list("smartScales");
    EXPECT_FALSE(scales->loaded()) << "a shop without a scale looks for one";

    const SmartScale scale = shop.run([](DatabaseService &db) {
        SmartScale scale;
        scale.name = "Counter";
        scale.type = SmartScaleType::Serial;
        scale.port = "/nowhere/1";
        return insertRecord(db, scale);
    });
    const auto choose = [&](const QString &id) {
        Settings settings = shop.session.settings();
        settings.defaultSmartScale = id;
        shop.session.saveSettings(settings);
    };
    choose(scale.id);
    ASSERT_TRUE(comes([&] { return till.scaleMap().value("port") == "/nowhere/1"; }));
    EXPECT_NE(till.status(), ScaleLink::Connected);

    QVariantMap moved = till.scaleMap();
    moved["port"] = "/nowhere/2";
    scales->save(moved);
    EXPECT_TRUE(comes([&] { return till.scaleMap().value("port") == "/nowhere/2"; }));

    shop.session.signOut();
    EXPECT_TRUE(comes([&] { return till.scaleMap().isEmpty(); }));
    shop.session.signIn("admin", "secret");
    EXPECT_TRUE(comes([&] { return till.scaleMap().value("port") == "/nowhere/2"; }));

    choose("ffffffffffffffffffffffff");
    EXPECT_TRUE(comes([&] { return till.missing(); }));
    EXPECT_TRUE(till.scaleMap().isEmpty());
    choose({});
    EXPECT_TRUE(comes([&] { return !till.missing(); }));
}
