/*
 * Checks how low stock becomes a question to the user and how the answer becomes entries in the
 * list of shortages. A sale or a saved item makes the shop look at stock; items at or below their
 * minimum go into a ShortageWatch, which one open question shows and later sales update. The
 * fixture catches that question instead of having it answered, so a test can inspect the rows and
 * reply when it likes. Other tests cover editing, hiding stock figures from users without the
 * right, adding an item by hand and the printed list.
 */
#include "alerts/shortageslist.h"
#include "alerts/shortagespaper.h"
#include "alerts/shortagewatch.h"
#include "base/translator.h"
#include "printing/samples.h"
#include "testing/openshop.h"
#include "testing/papertexts.h"
#include <QSignalSpy>

/// A shop whose user is asked about low stock, and answers by hand.
struct ShopWithShortages : testing::Test, OpenShop
{
    ShopWithShortages()
    {
        shortages = static_cast<ShortagesList *>(session.lists().list("shortages"));
        QObject::disconnect(&forms, &Forms::requested, nullptr, nullptr); // else each is answered at once
        // Keeps the id, which the answer needs, and the model behind the question. Counting
        // dialogs here shows whether a new question was opened or the open one was updated.
        QObject::connect(&forms, &Forms::requested, &forms, [this](int id, const QUrl &file, const QVariant &properties) {
            EXPECT_EQ(file.fileName(), "ShortageQuestion.qml");
            ++dialogs;
            question = id;
            watch = properties.toMap().value("watch").value<ShortageWatch *>();
        });
    }
    Item addWatched(const QString &name, double minimum, double stock)
    {
        const Item item = add(name, 10, [=](Item &made) { made.minimumStock = minimum; });
        // A new item has no stock anyway, so 0 needs no count.
        if (stock != 0)
            count(item, stock);
        return item;
    }
    void execute(const QByteArray &sql)
    {
        // Waits for the worker, so the next line of a test already finds the change.
        session.worker().runOnDatabaseWorker([sql](DatabaseService &db) { db.executeBatch(sql); }).waitForFinished();
    }
    void note(const QString &title)
    {
        // Written past the list, as if the entry had been there before, so no question or message
        // comes of it.
        Shortage shortage;
        shortage.title = title;
        shortage.updatedAt = QDateTime::currentDateTime();
        shortage.updatedBy = *session.user();
        run([=](DatabaseService &db) { return insertRecord(db, shortage); });
    }
    QStringList asked() const
    {
        QStringList names;
        // While nothing is asked the loop doesn't touch watch, which is null until the first
        // question.
        for (int row = 0; row < shortages->asked(); ++row)
            names.append(watch->rows()[row].name);
        return names;
    }
    void reply(const QStringList &ids)
    {
        // Sets each row explicitly, since a row may be ticked already. No ids at all means
        // "later", which is answered with false.
        for (int row = 0; row < watch->count(); ++row)
            watch->want(row, ids.contains(watch->rows()[row].id));
        forms.answer(question, QJSValue(!ids.isEmpty()));
    }
    QStringList titles()
    {
        QStringList titles;
        for (const Shortage &shortage : run([](DatabaseService &db) { return readRecords<Shortage>(db, "ORDER BY title"); }))
            titles.append(shortage.title);
        return titles;
    }

    ShortagesList *shortages = nullptr;
    ShortageWatch *watch = nullptr;
    int question = 0;
};

TEST_F(ShopWithShortages, AskOnceForAllThatASaleHasBroughtToItsMinimum)
{
    // The sale takes one of each. 6 becomes 5 and meets the minimum, 6.01 becomes 5.01 and stays
    // above it. A minimum of 0 means that the item isn't watched, even at -4, and a service has no
    // stock to run low.
    QList<Item> sold{addWatched("At its minimum", 5, 6),
                     addWatched("Just above", 5, 6.01),
                     addWatched("Below", 5, 1),
                     addWatched("Unwatched", 0, -3),
                     addWatched("Listed", 5, 1),
                     addWatched("Listed by this question", 5, 1),
                     addWatched("Tea", 5, 1),
                     add("Service", 10, [](Item &item) { item.minimumStock = 5, item.isService = true; })};
    // An item counts as listed under its bare name or with "Low stock: " before it. "Green Tea"
    // only contains the name of another item, so Tea must still be asked about.
    note("Listed");
    note("Low stock: Listed by this question");
    note("Green Tea");
    sell(sold);
    ASSERT_TRUE(comes([&] { return dialogs == 1; }));
    EXPECT_EQ(asked(), QStringList({"At its minimum", "Below", "Tea"}));
    EXPECT_TRUE(watch->index(0).data(ShortageWatch::Figures).toString().contains("Current stock: 5.00"));

    // Nobody has answered yet, and the next sale doesn't wait for it.
    sell({addWatched("Sugar", 5, 3)});
    ASSERT_TRUE(comes([&] { return asked().contains("Sugar"); }));
    EXPECT_EQ(dialogs, 1);
    EXPECT_EQ(asked().size(), 4);

    // Two of the four are wanted, which with the three noted before makes five entries. Below and
    // Sugar are put off.
    reply({sold[0].id, sold[6].id});
    ASSERT_TRUE(comes([&] { return messages.rowCount() == 1; })); // until then it isn't asked about again
    ASSERT_EQ(titles().size(), 5);
    EXPECT_EQ(titles(),
              QStringList({"Green Tea", "Listed", "Low stock: At its minimum", "Low stock: Listed by this question", "Low stock: Tea"}));
    EXPECT_EQ(run([](DatabaseService &db) { return readRecords<Shortage>(db, "WHERE title = 'Low stock: Tea'").first().description; }),
              "Current stock: 0.00 (minimum: 5.00)");

    // "Later" holds for the sales that follow, and not for what is deleted from the list.
    execute("DELETE FROM Shortages WHERE title = 'Low stock: Tea'");
    // Both are still low. Only Tea comes back, because its entry was deleted, while Below was
    // answered with "later".
    sell({sold[2], sold[6]});
    ASSERT_TRUE(comes([&] { return dialogs == 2; }));
    EXPECT_EQ(asked(), QStringList("Tea"));

    // Buying enough of it takes the question back.
    count(sold[6], 100);
    sell({sold[6]});
    EXPECT_TRUE(comes([&] { return asked().isEmpty(); }));
}

TEST_F(ShopWithShortages, TellOnlyWhatASaleHasChanged)
{
    const QList<Item> low{addWatched("Rice", 5, 3), addWatched("Sugar", 5, 3), addWatched("Tea", 5, 3)};
    const Item other = addWatched("Milk", 5, 300);
    sell(low);
    ASSERT_TRUE(comes([&] { return asked().size() == 3; }));
    // Rows are sorted by name, so row 1 is Sugar between Rice and Tea.
    watch->want(1, false);

    // Attached after the first question is up, so they record only what the later sales change.
    QSignalSpy rows(watch, &QAbstractItemModel::dataChanged), questions(watch, &ShortageWatch::changed);
    // Milk stays far above its minimum and must not touch any row. Sugar went from 3 to 2 in the
    // first sale and goes to 1 here, which is the single changed row.
    sell({other});
    sell({low[1]});
    ASSERT_TRUE(comes([&] { return !rows.isEmpty(); }));
    EXPECT_EQ(rows.size(), 1);
    EXPECT_EQ(watch->rows()[1].quantity, 1);
    EXPECT_FALSE(watch->rows()[1].isWanted) << "what was ticked stays";
    EXPECT_TRUE(questions.isEmpty());

    count(low[0], 100); // the first and the last have come, the others stay
    count(low[2], 100);
    // Rice and Tea leave with 99 each and Salt enters at 0, so this time the set of rows changes
    // and not just a figure. Salt sorts before Sugar.
    sell({low[0], low[2], addWatched("Salt", 5, 1)});
    ASSERT_TRUE(comes([&] { return !questions.isEmpty(); }));
    EXPECT_EQ(asked(), QStringList({"Salt", "Sugar"}));
    reply({});
}

TEST_F(ShopWithShortages, AskWhenAnItemIsSavedAndOnlyWhomMayAddOne)
{
    const QVariantMap sugar = mapOf(addWatched("Sugar", 5, 3));
    RecordList *items = session.lists().list("items");
    // Saves the item as it is: the saving makes the shop look at its stock, not a change in it. A
    // failed ASSERT in here leaves only the lambda, not the test.
    const auto save = [&] {
        bool isSaved = false;
        items->save(sugar).then([&](const QVariantMap &) { isSaved = true; });
        ASSERT_TRUE(comes([&] { return isSaved; }));
    };
    for (int asking = 1; asking <= 2; ++asking) { // "later" ends when the item is saved
        save();
        ASSERT_TRUE(comes([&] { return dialogs == asking; }));
        reply({});
        ASSERT_TRUE(comes([&] { return asked().isEmpty(); }));
    }
    // Refuses every permission on shortages. A user who can't add an entry isn't asked, so the
    // count of dialogs stays at 2.
    shortages->setPermissionCheck([](const QString &) { return false; });
    save();
    QTest::qWait(200);
    EXPECT_EQ(dialogs, 2);
}

TEST_F(ShopWithShortages, AreListedAndEditedWhenTheirAuthorIsGone)
{
    // The author's id belongs to no user, as after the user was deleted. Reading must not drop the
    // row for that.
    execute("INSERT INTO Shortages (id, title, updatedBy) VALUES ('0123456789abcdef01234567', 'Milk', 'ffffffffffffffffffffffff')");
    const Shortage milk = run([](DatabaseService &db) { return readRecords<Shortage>(db).value(0); });
    ASSERT_EQ(milk.title, "Milk");
    QVariantMap loaded = mapOf(milk), changed = loaded;
    changed["description"] = "two boxes";
    bool isSaved = false;
    // The second handler reports an error as a test failure, which also ends the wait below early.
    shortages->saveChanges(changed, loaded)
        .then([&](const QVariantMap &) { isSaved = true; }, [](const std::exception &error) { ADD_FAILURE() << error.what(); });
    ASSERT_TRUE(comes([&] { return isSaved || HasFailure(); }));
    const Shortage stored = run([](DatabaseService &db) { return readRecords<Shortage>(db).value(0); });
    EXPECT_EQ(stored.description, "two boxes");
    // Saving replaces the missing author with the user who saved.
    EXPECT_EQ(stored.updatedBy.username, "admin");
}

TEST_F(ShopWithShortages, TellTheStockOnlyToWhomMayKnowIt)
{
    const QStringList told{"Current stock: 17.00 (minimum: 20.00)", "المخزون الحالي: \u20688.50-\u2069 (الحد الأدنى: 5.00)",
                           "3.50 each (dear)"};
    for (const QString &description : told)
        run([description, by = *session.user()](DatabaseService &db) {
            return insertRecord(db, Shortage{{}, "Low stock: Tea", description, QDateTime::currentDateTime(), by});
        });
    const auto shown = [&] {
        // Fetched again for each user, since the list from before belongs to the session that has
        // ended.
        shortages = static_cast<ShortagesList *>(session.lists().list("shortages"));
        const std::unique_ptr<PagedRows> rows(shortages->newRows());
        rows->goToFirst();
        EXPECT_TRUE(comes([&] { return rows->rowCount() == 3; }));
        QStringList texts;
        // Read from the bottom up, which gives the order in which they were stored.
        for (int row = 2; row >= 0; --row) {
            texts.append(rows->index(row, 0).data(rows->roleNames().key("description")).toString());
            // The row and the full record must hide the same things, or opening an entry would
            // tell what the list conceals.
            EXPECT_EQ(shortages->record(rows->idAt(row))["description"], texts.last());
        }
        return texts;
    };
    EXPECT_EQ(shown(), told);
    signInCashier({PermissionKey::canShowShortages, PermissionKey::canEditShortages});
    // The cashier sees the sentence with its figures replaced, and the handwritten text whole.
    EXPECT_EQ(shown(), QStringList({"Current stock: … (minimum: …)", "المخزون الحالي: … (الحد الأدنى: …)", told[2]}));

    const std::unique_ptr<PagedRows> rows(shortages->newRows());
    rows->goToFirst();
    ASSERT_TRUE(comes([&] { return rows->rowCount() == 3; }));
    // The last row is the first one stored, whose figures the cashier gets only as dots.
    const QVariantMap loaded = shortages->record(rows->idAt(2));
    QVariantMap changed = loaded;
    changed["title"] = "Green tea";
    bool isSaved = false;
    shortages->saveChanges(changed, loaded).then([&](const QVariantMap &) { isSaved = true; });
    ASSERT_TRUE(comes([&] { return isSaved; }));
    const Shortage stored = run([](DatabaseService &db) { return readRecords<Shortage>(db, "WHERE title = 'Green tea'").value(0); });
    // saveChanges gets both the loaded and the changed map. The description is the same in both,
    // so the dots aren't written over the real figures.
    EXPECT_EQ(stored.description, told[0]) << "for the others";
    EXPECT_EQ(stored.updatedBy.username, "cashier");
}

TEST_F(ShopWithShortages, ItemsThatAreNotedAlreadyAreNotedAgainOnlyAfterAYes)
{
    // Only the same title counts as noted already, so "Tea" goes in without a question.
    note("Low stock: Tea"); // another title
    shortages->addItem("Tea");
    ASSERT_TRUE(comes([&] { return titles().size() == 2; }));
    EXPECT_TRUE(questions.isEmpty());
    // The answer is the index of the button: 1 declines and leaves two entries, 0 accepts and
    // makes it three.
    answer = 1;
    shortages->addItem("Tea");
    ASSERT_TRUE(comes([&] { return questions.size() == 1; }));
    EXPECT_EQ(questions[0]["harmless"], 0) << "only a no keeps it from the list, not closing the question";
    QTest::qWait(50); // for the answer
    EXPECT_EQ(titles().size(), 2);
    answer = 0;
    shortages->addItem("Tea");
    ASSERT_TRUE(comes([&] { return titles().size() == 3; }));
    EXPECT_EQ(questions.size(), 2);
}

// Prints in English, so that the expected texts can be compared, and puts the shared translator
// back to Arabic after each test.
class ShortagesPaper : public PaperTest
{
protected:
    void SetUp() override
    {
        PaperTest::SetUp();
        Translator::instance().setLocale("en");
    }
    void TearDown() override { Translator::instance().setLocale("ar"); }
};

TEST_F(ShortagesPaper, IsATableOnSheetsAndTenEntriesAPageOnRolls)
{
    QList<Shortage> shortages;
    for (int i = 1; i <= 25; ++i) {
        Shortage shortage;
        shortage.title = QStringLiteral("Item %1.").arg(i);
        // Only the last entry has a description, so its label may appear just once on the whole
        // roll.
        shortage.description = i == 25 ? "two boxes" : "";
        shortage.updatedAt = QDateTime(QDate(2026, 5, 1), QTime(13, 5));
        shortages.append(shortage);
    }
    const QStringList roll = textsOf(shortagesPrintout(shortages, samples::frame(PageSize::Roll80, "en")));
    // 25 entries at ten a page make pages of 10, 10 and 5. The heading stands on the first page
    // only, the page number on each.
    ASSERT_EQ(roll.size(), 3);
    for (int page = 0; page < 3; ++page) {
        EXPECT_EQ(roll[page].contains("Shortages list"), page == 0);
        EXPECT_TRUE(roll[page].contains(QStringLiteral("Page %1 of 3").arg(page + 1)));
        EXPECT_EQ(roll[page].count("Item "), page < 2 ? 10 : 5);
    }
    EXPECT_EQ(roll.join(u' ').count("Description"), 1);

    // simplified() turns line breaks and runs of spaces into single spaces, so neighbouring cells
    // can be found as one phrase.
    const QString sheets = textsOf(shortagesPrintout(shortages, samples::frame(PageSize::A4Portrait, "en"))).join(u' ').simplified();
    EXPECT_TRUE(sheets.contains("Title Date Description"));
    EXPECT_TRUE(sheets.contains("two boxes"));
}
