#include "base/assetbundle.h"
#include "records/appsection.h"
#include "session/sections.h"
#include "testing/printing.h"
#include <QSet>
#include <gtest/gtest.h>

TEST(Sections, AreWhole)
{
    QSet<QString> routes;
    QSet<int> menuPlaces;
    for (const Section &section : allSections()) {
        SCOPED_TRACE(section.name);
        for (const char *style : {"regular", "fill"})
            EXPECT_TRUE(section.inSettings == Section::Absent ||
                        AssetBundle::contains(QStringLiteral("assets/icons/%1/%2.svg").arg(style, section.icon)))
                << style;
        for (const QString &route : QString(section.routes).split(' ', Qt::SkipEmptyParts)) {
            EXPECT_FALSE(routes.contains(route));
            routes.insert(route);
        }
    }
    for (const char *name : EnumTexts<AppSection>::texts) {
        SCOPED_TRACE(name);
        const Section *section = sectionNamed(name);
        ASSERT_TRUE(section);
        EXPECT_TRUE(section->right) << "whoever has no right to it would have it in the menu";
        EXPECT_TRUE(section->menuPlace > 0 && !menuPlaces.contains(section->menuPlace));
        menuPlaces.insert(section->menuPlace);
    }
}

TEST(Sections, AreFoundByTheirRoutes)
{
    struct Case
    {
        const char *route, *name;
    };
    for (const auto &[route, name] : {Case{"/inventories", "inventories"},
                                      {"/inventory", "inventories"},
                                      {"/setting", "settings"},
                                      {"/bill", "documents"},
                                      {"/inventor", nullptr},
                                      {"/inventories/5", nullptr},
                                      {"/Units", nullptr},
                                      {"units", nullptr},
                                      {"/", nullptr},
                                      {"", nullptr}}) {
        const Section *section = sectionOfRoute(route);
        EXPECT_EQ(section ? section->name : QString(), QString(name)) << route;
    }
}
