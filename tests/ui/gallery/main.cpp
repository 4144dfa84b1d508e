/*
 * Loads a QML file into a window, with the size, theme, scale and part that the command line asks
 * for. Language, fonts, messages and forms are set up before the engine loads it. With a picture
 * file given, the program saves what the window shows and quits.
 */
#include "base/translator.h"
#include "ui/forms.h"
#include "ui/messages.h"
#include "ui/uisetup.h"
#include <QCommandLineParser>
#include <QGuiApplication>
#include <QQmlApplicationEngine>
#include <QQuickWindow>
#include <QTimer>

/// Shows all controls in a window, or takes a picture of them.
int main(int argc, char **argv)
{
    QGuiApplication app(argc, argv);
    QCommandLineParser parser;
    parser.addHelpOption();
    parser.addOptions(
        {{"english", "From left to right."},
         {"dark", "The dark theme."},
         {"scale", "Draws larger or smaller.", "factor", "1"},
         {"size", "Of the window.", "size", "1400x900"},
         {"show", "fields, lists, table, menu, form, rows, colour, question, choices, messages, dialog, date or time.", "part", "fields"},
         {"picture", "Saves a picture and ends.", "file"}});
    parser.process(app);

    Translator::instance().setLocale(parser.isSet("english") ? "en_US" : "ar_LY");
    setUpFonts();
    Messages messages(nullptr);
    Forms forms(nullptr);
    QQmlApplicationEngine engine;
    setUpEngine(&engine);
    // 1400x900 becomes 1400 and 900. A part that is missing or is not a number becomes 0.
    const QStringList size = parser.value("size").split('x');
    engine.setInitialProperties({{"width", size.value(0).toInt()},
                                 {"height", size.value(1).toInt()},
                                 {"dark", parser.isSet("dark")},
                                 {"drawnAt", parser.value("scale").toDouble()},
                                 {"part", parser.value("show")}});
    engine.load(QUrl::fromLocalFile(GALLERY_FILE));
    // When loading fails there is no root object, and the event loop would run without a window to
    // close.
    if (engine.rootObjects().isEmpty())
        return 1;
    // The delay gives the window time to be drawn first; the timer fires only once exec is
    // running.
    if (parser.isSet("picture"))
        QTimer::singleShot(700, &app, [&] {
            qobject_cast<QQuickWindow *>(engine.rootObjects().constFirst())->grabWindow().save(parser.value("picture"));
            app.quit();
        });
    return app.exec();
}
