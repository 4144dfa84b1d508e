#pragma once
#include <QFuture>
#include <QPromise>
#include <QThreadPool>
#include <memory>

/// Runs `job` and hands its result, or its exception, to whoever has the promise's future.
template <class Result, class Job> void fulfil(QPromise<Result> &promise, Job &&job)
{
    try {
        if constexpr (std::is_void_v<Result>)
            job();
        else
            promise.addResult(job());
    } catch (...) {
        promise.setException(std::current_exception());
    }
    promise.finish();
}

/// Runs `job` on a thread of the pool.
template <class Job> auto runOn(QThreadPool &pool, Job job) -> QFuture<std::invoke_result_t<Job>>
{
    // An unstarted promise crashes whoever reads its future, so it starts before anybody sees it.
    const auto promise = std::make_shared<QPromise<std::invoke_result_t<Job>>>();
    promise->start();
    pool.start([promise, job = std::move(job)]() mutable { fulfil(*promise, job); });
    return promise->future();
}

/// A thread for slow work that the interface must not wait for. Jobs run one after the other, and all of them have run when
/// this is destroyed.
class BackgroundThread
{
public:
    BackgroundThread()
    {
        m_pool.setMaxThreadCount(1);
        m_pool.setExpiryTimeout(-1); // never: what one job leaves to the next may hold fonts, which end with their thread
    }

    template <class Job> auto run(Job job) { return runOn(m_pool, std::move(job)); }

private:
    QThreadPool m_pool;
};
