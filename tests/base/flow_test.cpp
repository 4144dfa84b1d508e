#include "base/flow.h"
#include <QPromise>
#include <gtest/gtest.h>

/// Keeps the answer to what was asked last.
struct Asker : QObject
{
    QCoro::Task<> ask(QFuture<int> answer) { kept.append(co_await whileLatest(this, &questions, answer)); }

    int questions = 0;
    QList<int> kept;
};

TEST(Flows, KeepOnlyTheAnswerToTheLatestQuestion)
{
    Asker asker;
    QPromise<int> first, second;
    first.start();
    second.start();
    launch(asker.ask(first.future()));
    second.addResult(2);
    second.finish();
    launch(asker.ask(second.future())); // its answer is there already
    first.addResult(1);
    first.finish();
    QCoreApplication::processEvents();
    EXPECT_EQ(asker.kept, QList<int>({2}));

    QPromise<int> failing;
    failing.start();
    launch(asker.ask(failing.future()));
    launch(asker.ask(second.future()));
    failing.setException(std::make_exception_ptr(Failure(QStringLiteral("too late"))));
    failing.finish();
    QCoreApplication::processEvents();
    EXPECT_EQ(asker.kept, QList<int>({2, 2}));
}
