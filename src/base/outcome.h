#pragma once
#include "base/failure.h"
#include <QCoroFuture>
#include <QCoroTask>

/// What a flow waited for: its value, or the text to show for what went wrong.
template <typename T> struct Outcome
{
    T value{};
    QString error;
};
template <> struct Outcome<void>
{
    QString error;
};

/// Waits for a task or a future. Its failure becomes a text, so that the caller can go on awaiting.
template <template <typename> typename Awaited, typename T> QCoro::Task<Outcome<T>> outcomeOf(Awaited<T> awaited)
{
    Outcome<T> outcome;
    try {
        if constexpr (std::is_void_v<T>)
            co_await awaited;
        else
            outcome.value = co_await awaited;
    } catch (const std::exception &e) {
        outcome.error = messageOf(e);
    }
    co_return outcome;
}
