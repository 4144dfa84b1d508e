/*
 * Checks the documents list of a signed-in session, as views and row figures see it. A filter
 * shows the list, and the tests save, delete, restore and erase a loss, then wait for the effect
 * in rows, signals or requests for figures. Effects may come later than the call, so each step
 * waits for its own before the next one starts.
 */
#include "app/allfeatures.h"
#include "documents/lists/documentslist.h"
#include "lists/recordfilter.h"
#include "lists/rowfigures.h"
#include "session/recordlists.h"
#include "testing/printing.h"
#include "testing/sampleshop.h"
#include "testing/signin.h"
#include "testing/waiting.h"
#include <QSignalSpy>
#include <QTemporaryDir>
#include <gtest/gtest.h>

// The members build on each other in the order of declaration: the session needs the folders,
// which need the temporary folder. They go in reverse, so the files outlast the session.
struct DocumentsListTest : testing::Test
{
    DocumentsListTest()
    {
        setUpFeatures();
        makeShop(folders, "Oasis");
        signIn(session);
        list = &DocumentsList::of(session);
        shown.setList(list);
    }
    /// Runs a flow to its end.
    template <class Result> Result await(QCoro::Task<Result> flow)
    {
        const auto result = std::make_shared<std::optional<Result>>(); // the flow may outlive a test that has failed
        // An exception counts as a failed test, which also ends the wait below.
        flow.then([result](Result done) { *result = std::move(done); }, [](const std::exception &error) { ADD_FAILURE() << error.what(); });
        EXPECT_TRUE(comes([&] { return *result || HasFailure(); }));
        // Without a result the caller gets an empty one, so that the test can go on to report its
        // failure.
        return result->value_or(Result());
    }
    QVariant value(int row, const char *key) const { return shown.data(shown.index(row, 0), shown.roleNames().key(key)); }

    QTemporaryDir folder;
    const ProgramFolders folders = ensureDataFolder(folder.path());
    Session session{folders};
    DocumentsList *list = nullptr;
    RecordFilter shown;
};

TEST_F(DocumentsListTest, TellsEveryViewWhatHappensToADocument)
{
    QStringList events;
    QObject::connect(list, &RecordList::added, [&] { events.append("added"); });
    QObject::connect(list, &RecordList::edited, [&] { events.append("edited"); });
    QObject::connect(list, &RecordList::removed, [&] { events.append("removed"); });

    Document loss = newDocument(DocumentType::Loss, Author(*session.user()));
    loss.title = "broken";
    loss = await(list->saveDocument(loss));
    ASSERT_TRUE(comes([&] { return shown.rowCount() == 1; }));
    EXPECT_EQ(value(0, "title"), "broken");

    Document changed = loss;
    changed.title = "stolen";
    // The second argument is the version that the change started from.
    changed = await(list->saveDocument(changed, loss));
    ASSERT_TRUE(comes([&] { return value(0, "title") == "stolen"; }));
    Document confirmed = changed;
    confirmed.submittedAt = QDateTime::currentDateTime();
    await(list->saveDocument(confirmed, changed));
    ASSERT_TRUE(comes([&] { return !value(0, "submittedAt").isNull(); }));

    list->remove({loss.id});
    ASSERT_TRUE(comes([&] { return shown.rowCount() == 0; }));
    launch(list->restore(loss.id));
    ASSERT_TRUE(comes([&] { return shown.rowCount() == 1; }));
    launch(list->erase(loss.id));
    ASSERT_TRUE(comes([&] { return shown.rowCount() == 0; }));
    // The two saves after the first give two "edited". Removing and restoring give the other two,
    // as the record stays and only the filter hides it; erasing alone tells "removed".
    EXPECT_EQ(events, QStringList({"added", "edited", "edited", "edited", "edited", "removed"}));
}

TEST_F(DocumentsListTest, RenewsTheFiguresThatADocumentTouchesAndNoOthers)
{
    QList<QStringList> asked;
    RowFigures stock(*list, {}, [&](QStringList ids) {
        ids.sort();
        asked.append(ids);
        return QtFuture::makeReadyFuture(QHash<QString, double>());
    });
    stock.follow(*list);
    // Takes what was asked since the last call and empties it. A second request or a further id
    // fails, as the whole list must equal one request.
    const auto asks = [&](const QStringList &ids) {
        const bool isAsked = comes([&] { return !asked.isEmpty(); });
        return isAsked && std::exchange(asked, {}) == QList<QStringList>{ids};
    };
    stock.of("milk"), stock.of("tea");
    EXPECT_TRUE(asks({"milk", "tea"}));

    Document loss = newDocument(DocumentType::Loss, Author(*session.user()));
    // Nobody has asked for a figure of the second item, so its id must be missing from the
    // requests below.
    for (const char *item : {"tea", "a tile that nobody has seen"}) {
        loss.lines.append(Line());
        loss.lines.last().itemId = loss.lines.last().name = item;
        loss.lines.last().quantity = 1;
    }
    loss.submittedAt = QDateTime::currentDateTime();
    loss = await(list->saveDocument(loss));
    EXPECT_TRUE(asks({"tea"}));
    // Ends with the loss deleted, so the erasing below starts from there and still has to renew
    // the figure.
    for (const bool isDeleted : {true, false, true}) {
        if (isDeleted)
            launch(list->markDeleted({loss.id}));
        else
            launch(list->restore(loss.id));
        EXPECT_TRUE(asks({"tea"}));
    }
    launch(list->erase(loss.id));
    EXPECT_TRUE(asks({"tea"}));
}

TEST_F(DocumentsListTest, OffersWhatTheStateAndTheRightsAllow)
{
    EXPECT_TRUE(list->can(DocumentsList::Edit, false, false));
    EXPECT_FALSE(list->can(DocumentsList::Edit, true, false));
    EXPECT_FALSE(list->can(DocumentsList::Confirm, false, true));
    EXPECT_TRUE(list->can(DocumentsList::Erase, true, true));
    session.signOut();
    ASSERT_TRUE(comes([&] { return session.state() == Session::SignedOut; }));
    QTest::qWait(0); // the lists of that user end with the next events, and before the session
}
