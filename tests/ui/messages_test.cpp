#include "ui/messages.h"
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
    messages->answer(asked[1], 0);
    messages->answer(asked[1], 1); // closing the question says no once more
    messages->answer(asked[0], 1);
    EXPECT_FALSE(first.result());
    EXPECT_TRUE(second.result());
    EXPECT_FALSE(open.isFinished());
    messages.reset();
    EXPECT_EQ(open.result().answer, 0);
}

TEST(Messages, ActionsMayCloseTheirOwnMessage)
{
    Messages messages(nullptr);
    int taps = 0;
    const auto id = [&] { return messages.index(0).data(Qt::UserRole).toInt(); };
    messages.showInfoFlash("update", [&] {
        ++taps;
        messages.close(id());
    });
    messages.tap(id());
    EXPECT_EQ(taps, 1);
    EXPECT_EQ(messages.rowCount(), 0);
}
