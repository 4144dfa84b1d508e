#include <QGuiApplication>
#include <QQmlApplicationEngine>
#include <QQuickStyle>

/// What `start_bench` compares the program with: a window with a field and a button.
int main(int argc, char **argv)
{
    QGuiApplication app(argc, argv);
    QQuickStyle::setStyle(QStringLiteral("Basic"));
    QQmlApplicationEngine engine(QUrl(QStringLiteral("qrc:/qt/qml/EmptyWindow/app/EmptyWindow.qml")));
    return app.exec();
}
