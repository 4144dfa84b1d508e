#pragma once
#include "base/background.h"
#include "data/carriedsums.h"
#include "data/databaseservice.h"
#include <QPointer>
#include <QThread>
#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

/// The thread that works with the database, and three beside it that only read. Tasks run in the order in which they are sent,
/// each in a transaction.
///
/// Tasks sent while no database is open wait for the next opening; when that fails they fail with its error, and when it
/// never comes, with "Not initialized yet".
class DatabaseWorker
{
public:
    DatabaseWorker();
    ~DatabaseWorker();
    DatabaseWorker(const DatabaseWorker &) = delete;

    /// Opens the database in `path`, or one in memory when it is empty. Does nothing while one is open.
    QFuture<void> openPosDatabase(const QString &path, const QString &dataFolder);
    /// Closes the database behind the tasks sent so far; later ones wait for the next opening.
    QFuture<void> closePosDatabase();

    /// Whether a task may run again, which it does when it has met damage in the carried sums. One that changes what it was given may not.
    enum Runs { Repeatable, Once };
    /// Runs `task(DatabaseService &)` on the worker, whole or not at all. It gets values, never interface objects.
    template <class Task> auto runOnDatabaseWorker(Task task, Runs runs = Repeatable)
    {
        using Result = std::invoke_result_t<Task, DatabaseService &>;
        return start<Result>(true,
                             [this, runs, task = std::move(task)]() mutable -> Result { return runWhole(openService(), task, runs); });
    }

    /// Runs a `task(DatabaseService &)` that only reads and may take a while, on the second thread: no sale waits for it. It sees all
    /// that the tasks sent before it have written, as of one moment.
    ///
    /// When `page` is destroyed, the future is cancelled or the shop is closed, the task is given up and fails with `GivenUp`.
    template <class Task> auto readOnDatabaseWorker(Task task, const QObject *page = nullptr)
    {
        return startReading(m_pages, std::move(task), page);
    }
    /// The same for what may take many seconds, such as a report, on the third thread: no page waits for it either.
    template <class Task> auto reportOnDatabaseWorker(Task task, const QObject *page = nullptr)
    {
        return startReading(m_reports, std::move(task), page);
    }

    /// The same for what somebody at the till waits for and takes milliseconds, such as a scan or a receipt, on the fourth thread: lists
    /// and their figures are read meanwhile.
    template <class Task> auto answerOnDatabaseWorker(Task task, const QObject *page = nullptr)
    {
        return startReading(m_answers, std::move(task), page);
    }

    /// Runs a task that no transaction may hold (a backup, VACUUM), or that works without an open database.
    template <class Task> auto sendWorkerTask(Task task)
    {
        using Result = std::invoke_result_t<Task, DatabaseService *>;
        return start<Result>(false, [this, task = std::move(task)]() mutable -> Result { return task(m_service.get()); });
    }

private:
    enum class Gate { Closed, Opening, Open, Failed };
    /// Runs what waited, or fails it with the given error.
    using Waiting = std::function<void(std::exception_ptr)>;
    /// Gives the connection to read from, or throws why there is none.
    using Reader = std::function<DatabaseService &()>;
    struct ReadingThread
    {
        /// Runs there, with the connection.
        DatabaseService &open(const QString &path, const QString &dataFolder);

        std::unique_ptr<DatabaseService> service; ///< only touched on the thread
        BackgroundThread thread;                  ///< the last member: it ends before what its jobs use
    };

    template <class Task> static auto runWhole(DatabaseService &db, Task &task, Runs runs = Repeatable)
    {
        const auto run = [&] { return db.inTransaction([&] { return task(db); }); };
        try {
            return run();
        } catch (const DatabaseError &error) {
            if (error.code() != SQLITE_CORRUPT || runs == Once || !replaceDamagedSums(db))
                throw;
        }
        return run();
    }

    template <class Task> auto startReading(ReadingThread &thread, Task task, const QObject *page)
    {
        using Result = std::invoke_result_t<Task, DatabaseService &>;
        const auto promise = std::make_shared<QPromise<Result>>();
        promise->start();
        std::function<bool()> isUnwanted = [promise, page = QPointer(page), hasPage = page != nullptr] {
            return promise->isCanceled() || (hasPage && !page);
        };
        sendWhenOpen([this, &thread, promise, isUnwanted, task = std::move(task)](std::exception_ptr failure) {
            read(thread, failure, isUnwanted,
                 [promise, task](const Reader &reader) mutable { fulfil(*promise, [&]() -> Result { return runWhole(reader(), task); }); });
        });
        return promise->future();
    }

    template <class Result, class Job> QFuture<Result> start(bool needsDatabase, Job job)
    {
        // An unstarted promise crashes whoever reads its future, so it starts before anybody sees it.
        auto promise = std::make_shared<QPromise<Result>>();
        promise->start();
        auto run = [promise, job = std::move(job)](std::exception_ptr failure) mutable {
            fulfil(*promise, [&]() -> Result {
                if (failure)
                    std::rethrow_exception(failure);
                return job();
            });
        };
        if (needsDatabase)
            sendWhenOpen(std::move(run));
        else
            post([run = std::move(run)]() mutable { run(nullptr); });
        return promise->future();
    }

    void post(std::function<void()> job);
    void sendWhenOpen(Waiting task);
    DatabaseService &openService() const;
    void read(ReadingThread &thread, std::exception_ptr failure, const std::function<bool()> &isUnwanted,
              const std::function<void(const Reader &)> &job);
    void closeService(); ///< gives up what still reads
    void keepLogShort();
    void settleLog(int pages);

    QThread m_thread;
    QObject m_onThread;
    std::unique_ptr<DatabaseService> m_service; ///< only touched on the thread

    std::atomic_bool m_isClosing = false, m_isSettling = false;

    std::mutex m_mutex; ///< guards what follows
    Gate m_gate = Gate::Closed;
    int m_opening = 0; ///< counts openings and closings, so that an overtaken one changes nothing
    std::exception_ptr m_failure;
    std::vector<Waiting> m_waiting;

    ReadingThread m_pages, m_reports, m_answers; // the last members: they end before what their jobs use
};
