#pragma once
#include "base/failure.h"
#include <QCoroFuture>
#include <QCoroTask>
#include <QPointer>
#include <exception>

/// Writes an exception that nobody awaited to the log.
void reportError(const std::exception &error);

/// Starts a flow that nobody awaits; its exception is reported instead of lost.
template <class Result> void launch(QCoro::Task<Result> flow)
{
    flow.then([] {}, [](const std::exception &e) { reportError(e); });
}

/// Writes the failure of what is awaited to the log, where its caller only shows it.
template <template <typename> typename Awaited, typename T> QCoro::Task<T> reported(Awaited<T> awaited)
{
    try {
        co_return co_await awaited;
    } catch (const std::exception &error) {
        reportError(error);
        throw;
    }
}

/// Waits for a future or another flow, and ends the flow that waits when its owner has gone meanwhile: behind it `this` is there.
/// What has to go on without its owner uses `co_await` alone.
template <template <typename> typename Awaited, typename T> QCoro::Task<T> whileAlive(const QObject *owner, Awaited<T> awaited)
{
    const QPointer<const QObject> alive = owner;
    try {
        if constexpr (std::is_void_v<T>) {
            co_await awaited;
            if (alive)
                co_return;
        } else {
            T result = co_await awaited;
            if (alive)
                co_return result;
        }
    } catch (...) {
        if (alive)
            throw;
    }
    throw GivenUp();
}

/// The same for what is asked again and again, like figures that follow a choice: what a newer question has overtaken ends its flow.
/// Answers don't come in the order of their questions, not even from one thread. `questions` is the owner's, and counts them.
template <template <typename> typename Awaited, typename T> QCoro::Task<T> whileLatest(const QObject *owner, int *questions, Awaited<T> awaited)
{
    const int question = ++*questions;
    try {
        T answer = co_await whileAlive(owner, std::move(awaited));
        if (question == *questions)
            co_return answer;
    } catch (const GivenUp &) { // the owner may have gone
        throw;
    } catch (...) {
        if (question == *questions)
            throw;
    }
    throw GivenUp();
}
