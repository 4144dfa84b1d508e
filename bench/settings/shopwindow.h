#pragma once
#include "app/allfeatures.h"
#include "base/translator.h"
#include "session/session.h"
#include "testing/sampleshop.h"
#include "ui/forms.h"
#include "ui/messages.h"
#include "ui/uisetup.h"
#include "upkeep/posprofiles.h"
#include <QGuiApplication>
#include <QQmlApplicationEngine>
#include <QQuickItem>
#include <QQuickWindow>
#include <QTemporaryDir>
#include <QTest>
#include <benchmark/benchmark.h>

/// A shop where its administrator is signed in, and an empty window. SHOP may name the program's folder where such a shop is or will be.
struct ShopWindow
{
    ShopWindow()
    {
        const ProgramFolders folders = ensureDataFolder(qEnvironmentVariable("SHOP", folder.path()));
        if (PosProfiles(folders.data).currentPos().isEmpty())
            makeShop(folders, QStringLiteral("Oasis"));
        setUpFeatures();
        session = std::make_unique<Session>(folders);
        session->openShop();
        const auto reaches = [this](Session::State state) { return QTest::qWaitFor([=, this] { return session->state() == state; }); };
        if (!reaches(Session::SignedOut))
            qFatal("%s", qUtf8Printable(session->error()));
        session->signIn(QStringLiteral("admin"), QStringLiteral("secret"));
        if (!reaches(Session::SignedIn))
            qFatal("not signed in");
        setUpEngine(&engine);
        engine.loadData("import Talvoro.Ui\nAppWindow { width: 1000; height: 700; visible: true }");
        window = qobject_cast<QQuickWindow *>(engine.rootObjects().constFirst());
    }

    QTemporaryDir folder;
    Messages messages{nullptr};
    Forms forms{nullptr};
    std::unique_ptr<Session> session;
    QQmlApplicationEngine engine;
    QQuickWindow *window;
};

inline ShopWindow *shopWindow = nullptr;

inline int runInterfaceBenchmarks(int argc, char **argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("QT_QUICK_BACKEND", "software");
    QGuiApplication app(argc, argv);
    Translator::instance().setLocale(QStringLiteral("ar_LY"));
    setUpFonts();
    ShopWindow shop;
    shopWindow = &shop;
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
    benchmark::Shutdown();
    return 0;
}
