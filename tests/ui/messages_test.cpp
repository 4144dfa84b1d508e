/*
 * Checks that questions get an answer even without a window, that requests wait while the window
 * is unfinished, and that a message can be closed from within its own action. Connected lambdas
 * stand in for the window and note what it would be asked to show.
 */
#include "ui/forms.h"
#include "ui/messages.h"
#include <QTest>
#include <gtest/gtest.h>

TEST(Messages, AlwaysAnswerAQuestion)
{
    auto messages = std::make_unique<Messages>(nullptr);
    const QFuture<bool> withoutAWindow = messages->ask({"delete?"});
    ASSERT_TRUE(withoutAWindow.isFinished());
    EXPECT_FALSE(withoutAWindow.result());

    QList<int> asked;
    QObject::connect(messages.get(), &Messages::questionAsked, [&](int question) { asked.append(question); });
    const QFuture<bool> first = messages->ask({"first?"});
    const QFuture<bool> second = messages->askForDeletion("Tea");
    const QFuture<Messages::Reply> open = messages->choose({.text = "still open?", .answers = {{"keep", {}, {}, true}, {"up"}, {"down"}}});
    // Answer 0 is yes and 1 is no for both kinds of question. Answering the second question before
    // the first shows that the numbers, not the order, decide which future is finished.
    messages->answer(asked[1], 0);
    messages->answer(asked[1], 1); // closing the question says no once more
    messages->answer(asked[0], 1);
    EXPECT_FALSE(first.result());
    EXPECT_TRUE(second.result());
    EXPECT_FALSE(open.isFinished());
    messages.reset();
    // Destroying Messages settles the open choice with answer 0, here "keep", the one marked true.
    EXPECT_EQ(open.result().answer, 0);
}

TEST(Messages, WaitForAWindowThatIsStillBeingMade)
{
    Messages messages(nullptr);
    Forms forms(nullptr);
    QStringList shown;
    const auto show = [&](const QString &what) { return [&shown, what] { shown.append(what); }; };
    QObject::connect(&messages, &Messages::messageDialogRequested, show("dialog"));
    QObject::connect(&messages, &Messages::questionAsked, show("question"));
    QObject::connect(&forms, &Forms::requested, show("form"));
    // With no duration at all the toast would be gone during the wait below, unless the unfinished
    // window holds it.
    messages.setDuration(0);
    // This is set on messages alone, yet forms holds its requests back as well.
    messages.setWindowUnfinished(true);
    messages.showMessageDialog("The data file is damaged.");
    messages.showErrorToast("The list of shops was damaged.");
    const QFuture<bool> answer = messages.ask({"quit?"});
    const QFuture<QVariant> left = forms.show("Pos/SplitPayment");
    // The first form is closed while it still waits, so only the second one is requested later.
    forms.closeAll();
    forms.show("Pos/SplitPayment");
    QTest::qWait(20);
    EXPECT_EQ(shown, QStringList());
    EXPECT_EQ(messages.rowCount(), 1) << "gone before anybody could read it";
    EXPECT_FALSE(answer.isFinished());

    messages.setWindowUnfinished(false);
    EXPECT_EQ(shown, QStringList({"dialog", "question", "form"}));
    EXPECT_TRUE(QTest::qWaitFor([&] { return messages.rowCount() == 0; }));
}

TEST(Messages, ActionsMayCloseTheirOwnMessage)
{
    Messages messages(nullptr);
    int taps = 0;
    const auto id = [&] { return messages.index(0).data(Qt::UserRole).toInt(); };
    // The action removes the very row that tap is dealing with, so tap must cope with the message
    // vanishing while its action runs.
    messages.showInfoFlash("update", [&] {
        ++taps;
        messages.close(id());
    });
    messages.tap(id());
    EXPECT_EQ(taps, 1);
    EXPECT_EQ(messages.rowCount(), 0);
}
