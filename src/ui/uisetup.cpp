#include "ui/uisetup.h"
#include "base/assetbundle.h"
#include "base/translator.h"
#include "ui/accessibleitem.h"
#include "ui/assetimageprovider.h"
#include "ui/pictureprovider.h"
#include "ui/popups/popupwheel.h"
#include <QFontDatabase>
#include <QFontMetricsF>
#include <QGuiApplication>
#include <QQmlEngine>
#include <QQuickStyle>

void setUpFonts()
{
    for (const char *weight : {"Regular", "Bold"})
        QFontDatabase::addApplicationFontFromData(
            AssetBundle::load(QStringLiteral("assets/fonts/Almarai-%1.ttf").arg(QLatin1String(weight))));
    QFont font(QStringLiteral("Almarai"));
    font.setPixelSize(14);
    font.setHintingPreference(QFont::PreferVerticalHinting); // the same letters on each system
    QGuiApplication::setFont(font);
    (void)QFontMetricsF(font).height(); // reads it now, while the start waits for the interface anyway
}

void setUpEngine(QQmlEngine *engine)
{
    [[maybe_unused]] static const bool once = [] { // tests have several engines
        QQuickStyle::setStyle(QStringLiteral("Basic"));
        setUpAccessibility();
        qApp->installEventFilter(new PopupWheel(qApp));
#ifndef NDEBUG // what shops get has its QML compiled; Qt's cache on the disk mixes that of older builds in, and crashes
        qputenv("QML_DISABLE_DISK_CACHE", "1");
#endif
        return true;
    }();
    engine->addImportPath(QStringLiteral("qrc:/qt/qml"));
    engine->addImageProvider(QStringLiteral("asset"), new AssetImageProvider);
    engine->addImageProvider(QStringLiteral("picture"), new PictureProvider);
    QObject::connect(&Translator::instance(), &Translator::localeChanged, engine, &QQmlEngine::retranslate);
}
