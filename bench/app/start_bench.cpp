#include "testing/sampleshop.h"
#include <QCoreApplication>
#include <QElapsedTimer>
#include <QProcess>
#include <QTemporaryDir>
#include <algorithm>
#include <cstdio>

/// Milliseconds from the start of a program until its window stands: Qt Quick logs every frame, and the last one before a
/// moment of rest has all that the first screen needs. Without a screen or window manager in the way.
static double timeToStand(const QString &program, const QString &folder)
{
    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    environment.insert("TALVORO_FOLDER", folder);
    environment.insert("QT_LOGGING_RULES", "qt.scenegraph.time.renderloop=true");
    for (const auto &[name, value] : {std::pair{"QT_QPA_PLATFORM", "offscreen"}, {"QT_QUICK_BACKEND", "software"}})
        if (!environment.contains(name))
            environment.insert(name, value);

    QProcess process;
    process.setProcessEnvironment(environment);
    process.setProcessChannelMode(QProcess::MergedChannels);
    QElapsedTimer clock;
    clock.start();
    process.start(program, QStringList());
    double lastFrame = 0;
    for (constexpr int restMs = 350; process.waitForReadyRead(lastFrame > 0 ? restMs : 10000);)
        if (process.readAll().contains("Frame rendered"))
            lastFrame = double(clock.nsecsElapsed()) / 1e6;
    process.kill();
    process.waitForFinished();
    if (lastFrame == 0)
        qFatal("%s shows no window", qUtf8Printable(program));
    return lastFrame;
}

/// The middle of the faster half: whatever else the machine does only ever makes a start longer.
static double undisturbed(QList<double> values)
{
    std::sort(values.begin(), values.end());
    return values[values.size() / 4];
}

int main(int argc, char **argv)
{
    QCoreApplication app(argc, argv);
    QTemporaryDir folder;
    makeShop(ensureDataFolder(folder.path()), "Oasis");

    const QString here = QCoreApplication::applicationDirPath();
    QList<double> program, emptyWindow;
    for (int i = 0; i < 21; ++i) { // in turn, so that both see the same machine
        emptyWindow.append(timeToStand(here + "/emptywindow", folder.path()));
        program.append(timeToStand(here + "/../talvoro-pos", folder.path()));
    }
    std::printf("empty window %.0f ms, sign-in page %.0f ms: %.2f times\n", undisturbed(emptyWindow), undisturbed(program),
                undisturbed(program) / undisturbed(emptyWindow));
}
