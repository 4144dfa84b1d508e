#include "ui/uisetup.h"
#include "base/assetbundle.h"
#include "base/translator.h"
#include "ui/assetimageprovider.h"
#include <QFontDatabase>
#include <QGuiApplication>
#include <QQmlEngine>
#include <QQuickStyle>

void setUpInterface()
{
    QQuickStyle::setStyle(QStringLiteral("Basic"));
    for (const char *weight : {"Regular", "Bold"})
        QFontDatabase::addApplicationFontFromData(AssetBundle::load(QStringLiteral("assets/fonts/Almarai-%1.ttf").arg(QLatin1String(weight))));
    QFont font(QStringLiteral("Almarai"));
    font.setPixelSize(14);
    QGuiApplication::setFont(font);
}

void setUpEngine(QQmlEngine *engine)
{
    engine->addImportPath(QStringLiteral("qrc:/qt/qml"));
    engine->addImageProvider(QStringLiteral("asset"), new AssetImageProvider);
    QObject::connect(&Translator::instance(), &Translator::localeChanged, engine, &QQmlEngine::retranslate);
}
