#include "data/settingsrepository.h"
#include "lists/recordeditor.h"
#include "shopwindow.h"
#include <QElapsedTimer>
#include <sqlite3.h>

// Saving the settings: one write, nothing is built anew, and no frame waits. `longestTurn` is the longest time in ms that the
// interface was busy without a chance to draw; a frame has 16.

static int writesSoFar(Session &session)
{
    return session.worker().runOnDatabaseWorker([](DatabaseService &db) { return sqlite3_total_changes(db.connection()); }).result();
}

/// Saves one value and then the other, in turns.
static void saveSettings(benchmark::State &state, const QString &key, const QStringList &values)
{
    ShopWindow &shop = *shopWindow;
    QQmlComponent component(&shop.engine);
    component.setData("import Talvoro.Settings\nGeneralSettingsPage { anchors.fill: parent }", {});
    const std::unique_ptr<QObject> page(
        component.createWithInitialProperties({{"parent", QVariant::fromValue(shop.window->contentItem())}}));
    RecordEditor *editor = page->property("editor").value<RecordEditor *>();
    int rebuilt = 0;
    QObject::connect(shop.session.get(), &Session::listsChanged, page.get(), [&] { ++rebuilt; });
    QTest::qWait(500); // its lists are loaded
    const int writesBefore = writesSoFar(*shop.session);
    double longest = 0;
    QElapsedTimer turn;
    const auto takeTurn = [&] {
        turn.start();
        QCoreApplication::processEvents();
        longest = std::max(longest, turn.nsecsElapsed() / 1e6);
    };
    for (int count = 0; auto _ : state) {
        editor->set(key, values[count++ % 2]);
        editor->save();
        while (editor->isSaving())
            takeTurn();
        state.PauseTiming();
        if (editor->isChanged())
            qFatal("not saved");
        for (int i = 0; i < 20; ++i) { // what follows from it
            takeTurn();
            QThread::msleep(1);
        }
        while (shop.messages.rowCount() > 0)
            shop.messages.close(shop.messages.data(shop.messages.index(0, 0), Qt::UserRole).toInt());
        QTest::qWait(20);
        state.ResumeTiming();
    }
    state.counters["longestTurn"] = longest;
    state.counters["writes"] = double(writesSoFar(*shop.session) - writesBefore) / double(state.iterations());
    state.counters["rebuilt"] = rebuilt;
}

static void saveName(benchmark::State &state)
{
    saveSettings(state, QStringLiteral("posName"), {QStringLiteral("Harbour"), QStringLiteral("Oasis")});
}
BENCHMARK(saveName)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(100);

/// Which the whole interface speaks at once.
static void saveLanguage(benchmark::State &state)
{
    const QList<Language> languages =
        shopWindow->session->worker()
            .runOnDatabaseWorker([](DatabaseService &db) { return readRecords<Language>(db, "ORDER BY rowid LIMIT 2"); })
            .result();
    saveSettings(state, QStringLiteral("defaultLanguageId"), {languages[1].id, languages[0].id});
}
BENCHMARK(saveLanguage)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(100);

int main(int argc, char **argv) { return runInterfaceBenchmarks(argc, argv); }
