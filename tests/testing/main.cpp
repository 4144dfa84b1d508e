#include <QGuiApplication>
#include <gtest/gtest.h>

int main(int argc, char **argv)
{
    QGuiApplication app(argc, argv);
    QGuiApplication::addLibraryPath(QStringLiteral(PLUGIN_FOLDER)); // where the program has its plug-ins
    testing::InitGoogleTest(&argc, argv);
    return RUN_ALL_TESTS();
}
