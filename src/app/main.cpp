#include "app/allfeatures.h"
#include "base/translator.h"
#include "platform/clock.h"
#include "platform/console.h"
#include "session/session.h"
#include "ui/forms.h"
#include "ui/messages.h"
#include "ui/pictureprovider.h"
#include "ui/uisetup.h"
#include "upkeep/backups.h"
#include "upkeep/posprofiles.h"
#include "upkeep/prefs.h"
#include <QEventLoop>
#include <QGuiApplication>
#include <QQmlComponent>
#include <QQmlEngine>
#include <QScreen>

static QUrl fileOfThisModule(const char *name) { return QUrl(QStringLiteral("qrc:/qt/qml/Talvoro/App/") + QLatin1String(name)); }

static void startLanguage(const QString *saved) { Translator::instance().start(saved ? *saved : QString()); }

/// Says why the program cannot start. True when the user wants to try again.
static bool offerRetry(QQmlEngine &engine, const QString &problem)
{
    QQmlComponent component(&engine, fileOfThisModule("StartFailedWindow.qml"));
    const std::unique_ptr<QObject> window(component.createWithInitialProperties({{QStringLiteral("problem"), problem}}));
    QGuiApplication::exec();
    return window->property("wantsRetry").toBool();
}

/// Opens the shop while the interface loads, and shows both when they are there.
static int run(QQmlComponent &interface)
{
    const ProgramFolders folders = ensureDataFolder();
    std::unique_ptr<FileLock> lock; // goes last: the session still writes while it ends
    Session session(folders);
    startLanguage(session.prefs().value(QStringLiteral("locale")).as<QString>());
    lock = lockDataFolder(folders.data);
    PictureProvider::setCopiesFolder(folders.support + QStringLiteral("/Small pictures"));
    const std::optional<Failure> repaired = session.profiles().repairSettings();
    session.openShop();
    session.backups().schedulePeriodicAutoBackup();
    setUpFonts();

    QEventLoop loading; // `processEvents` might wait for one more event behind the last one
    QObject::connect(&interface, &QQmlComponent::statusChanged, &loading, &QEventLoop::quit);
    if (interface.isLoading())
        loading.exec();
    const QSize room = QGuiApplication::primaryScreen()->availableSize() * 0.9; // beside the window's frame
    const std::unique_ptr<QObject> window(interface.createWithInitialProperties(
        {{QStringLiteral("width"), std::min(1200, room.width())}, {QStringLiteral("height"), std::min(800, room.height())}}));
    if (!window)
        qFatal("%s", qUtf8Printable(interface.errorString()));
    if (repaired)
        Messages::instance()->showErrorToast(repaired->message());
    const auto tellNotices = [&session] {
        if (const QStringList notices = session.takeNotices(); !notices.isEmpty())
            Messages::instance()->showMessageDialog(notices.join(QStringLiteral("\n\n")));
    };
    QObject::connect(&session, &Session::noticed, window.get(), tellNotices);
    tellNotices();
    return QGuiApplication::exec();
}

int main(int argc, char **argv)
{
    useStartersConsole();
    QGuiApplication app(argc, argv);
    followTimeZone();
    QGuiApplication::setApplicationName(QStringLiteral("Talvoro POS"));
    QGuiApplication::setApplicationVersion(QStringLiteral(TALVORO_VERSION));

    setUpFeatures();
    Messages messages(nullptr);
    Forms forms(nullptr);
    QQmlEngine engine;
    setUpEngine(&engine);
    // Both are read on a thread of its own, beside all that follows: the window, and the page that a start mostly ends with.
    QQmlComponent interface(&engine, fileOfThisModule("MainWindow.qml"), QQmlComponent::Asynchronous);
    const QQmlComponent firstPage(&engine, fileOfThisModule("SignInPage.qml"), QQmlComponent::Asynchronous);
    for (;;) {
        QString problem;
        try {
            return run(interface);
        } catch (const Failure &failure) {
            if (Translator::instance().locale().isEmpty())
                startLanguage(nullptr);
            reportError(failure);
            problem = failure.message();
        }
        setUpFonts();
        if (!offerRetry(engine, problem))
            return 1;
    }
}
