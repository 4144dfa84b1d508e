/*
 * Checks that each form shown gets an answer, be it from a user, from closeAll or from the end of
 * Forms itself. With nobody connected to the signal, the answer comes at once and is invalid.
 */
#include "ui/forms.h"
#include <gtest/gtest.h>

TEST(Forms, AlwaysAnswer)
{
    auto forms = std::make_unique<Forms>(nullptr);
    const QFuture<QVariant> withoutAWindow = forms->show("Pos/SplitPayment");
    ASSERT_TRUE(withoutAWindow.isFinished());
    EXPECT_FALSE(withoutAWindow.result().isValid());

    QList<int> shown;
    QObject::connect(forms.get(), &Forms::requested, [&](int dialog) { shown.append(dialog); });
    const QFuture<QVariant> paid = forms->show("Pos/SplitPayment"), left = forms->show("Pos/SplitPayment");
    forms->answer(shown[0], 12.5);
    // The first answer counts: this second one leaves 12.5 in place.
    forms->answer(shown[0], {}); // it closes
    EXPECT_EQ(paid.result(), 12.5);
    forms->closeAll();
    EXPECT_FALSE(left.result().isValid());
    const QFuture<QVariant> open = forms->show("Pos/SplitPayment");
    forms.reset();
    EXPECT_FALSE(open.result().isValid());
}
