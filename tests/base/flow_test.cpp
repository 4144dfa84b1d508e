/*
 * Checks coroutines that wait for a QFuture under a condition: whileAlive gives up when the owner
 * is destroyed, and whileLatest drops the answer to a question that a newer one has replaced. The
 * tests launch a coroutine, settle its promise before or after that, and let the event loop run
 * before they look at what was recorded.
 */
#include "base/flow.h"
#include <QPromise>
#include <gtest/gtest.h>

TEST(Flows, EndWithTheirOwnerAndElseWithWhatTheyWaitedFor)
{
    // Everything comes in as a parameter, which lives in the coroutine's frame, whereas captures
    // would be reached through the lambda object. The nested guards must pass on a result or an
    // exception just as one does.
    const auto wait = [](const QObject *owner, QFuture<QString> awaited, QString *ending) -> QCoro::Task<> {
        try {
            *ending = co_await whileAlive(owner, whileAlive(owner, awaited));
        } catch (const std::exception &error) {
            *ending = error.what();
        }
    };
    for (const bool fails : {false, true})
        for (const bool isGone : {false, true})
            for (const bool isLate : {false, true}) {
                auto owner = std::make_unique<QObject>();
                QPromise<QString> work;
                work.start();
                const auto finish = [&] {
                    if (fails)
                        work.setException(std::make_exception_ptr(Failure(QStringLiteral("failed"))));
                    else
                        work.addResult("done");
                    work.finish();
                };
                if (!isLate)
                    finish();
                QString ending;
                launch(wait(owner.get(), work.future(), &ending));
                if (isGone)
                    owner.reset();
                if (isLate)
                    finish();
                // The coroutine writes to `ending` through a pointer, so it has to be through
                // before this round ends.
                QCoreApplication::processEvents();
                // A lost owner matters only while the work is unfinished: if the result was there
                // at launch, the ending is still "done" or "failed".
                EXPECT_EQ(ending, isGone && isLate ? "given up" : fails ? "failed" : "done");
            }
}

/// Keeps the answer to what was asked last.
struct Asker : QObject
{
    QCoro::Task<> ask(QFuture<int> answer) { kept.append(co_await whileLatest(this, &questions, answer)); }

    // Shared by all calls of ask on this object, so a newer question can be told from an older
    // one.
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
    // The failure of a replaced question must not surface either.
    failing.setException(std::make_exception_ptr(Failure(QStringLiteral("too late"))));
    failing.finish();
    QCoreApplication::processEvents();
    EXPECT_EQ(asker.kept, QList<int>({2, 2}));
}
