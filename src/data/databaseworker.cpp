#include "data/databaseworker.h"
#include <QScopeGuard>
#include <QtDebug>

DatabaseWorker::DatabaseWorker()
{
    m_thread.setObjectName(QStringLiteral("DatabaseWorker"));
    m_onThread.moveToThread(&m_thread);
    m_thread.start();
}

DatabaseWorker::~DatabaseWorker()
{
    // The thread ends by its last job: quit() from outside would drop the writes that are still queued. An opening that is
    // under way first lets go the tasks that wait for it, so the end is queued again behind them.
    post([this] {
        const std::lock_guard lock(m_mutex);
        const auto never = std::make_exception_ptr(Failure(QStringLiteral("Not initialized yet")));
        for (const Waiting &task : m_waiting)
            task(never);
        m_waiting.clear();
        post([this] {
            closeService();
            m_thread.quit();
        });
    });
    m_thread.wait();
}

void DatabaseWorker::post(std::function<void()> job) { QMetaObject::invokeMethod(&m_onThread, std::move(job), Qt::QueuedConnection); }

void DatabaseWorker::sendWhenOpen(Waiting task)
{
    const std::lock_guard lock(m_mutex);
    if (m_gate == Gate::Open)
        post([task = std::move(task)] { task(nullptr); });
    else if (m_gate == Gate::Failed)
        post([task = std::move(task), failure = m_failure] { task(failure); });
    else
        m_waiting.push_back(std::move(task));
}

DatabaseService &DatabaseWorker::openService() const
{
    if (!m_service)
        throw Failure(QStringLiteral("Not initialized yet"));
    return *m_service;
}

DatabaseService &DatabaseWorker::ReadingThread::open(const QString &path, const QString &dataFolder)
{
    if (!service)
        service = DatabaseService::openReadOnly(path, dataFolder);
    return *service;
}

void DatabaseWorker::read(ReadingThread &thread, std::exception_ptr failure, const std::function<bool()> &isUnwanted,
                          const std::function<void(const Reader &)> &job)
{
    if (failure || !m_service)
        return job([&]() -> DatabaseService & {
            if (failure)
                std::rethrow_exception(failure);
            return openService();
        });
    if (!m_service->isReadableBeside()) {
        m_service->setReadOnly(true);
        job([&]() -> DatabaseService & { return *m_service; });
        return m_service->setReadOnly(false);
    }
    thread.thread.run([=, this, &thread, path = m_service->path(), dataFolder = m_service->dataFolder(), user = m_service->signedInUserId] {
        job([&]() -> DatabaseService & {
            const auto mustEnd = [this, isUnwanted] { return m_isClosing || isUnwanted(); };
            if (mustEnd())
                throw GivenUp();
            DatabaseService &service = thread.open(path, dataFolder);
            service.worker = this;
            service.signedInUserId = user;
            service.giveUpWhen(mustEnd);
            return service;
        });
        if (thread.service)
            thread.service->giveUpWhen({}); // lets go of what the condition holds
    });
}

/// What the log holds goes to the file in the thread for pages. The engine would do it amid a commit, and now and then a sale would
/// wait for the disk a tenth of a second longer.
void DatabaseWorker::keepLogShort()
{
    if (m_service->isReadableBeside())
        sqlite3_wal_hook(
            m_service->connection(),
            [](void *worker, sqlite3 *, const char *, int pages) {
                static_cast<DatabaseWorker *>(worker)->settleLog(pages);
                return SQLITE_OK;
            },
            this);
}

void DatabaseWorker::settleLog(int pages)
{
    static constexpr int worthIt = 1000, tooMany = 25'000; // of 4 KB
    const auto settle = [](DatabaseService &db) {
        sqlite3_wal_checkpoint_v2(db.connection(), nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr);
    };
    if (pages >= tooMany) // the other thread can't keep up
        settle(*m_service);
    else if (pages >= worthIt && !m_isSettling.exchange(true))
        m_pages.thread.run([=, this, path = m_service->path(), dataFolder = m_service->dataFolder()] {
            const auto done = qScopeGuard([this] { m_isSettling = false; });
            if (!m_isClosing)
                settle(m_pages.open(path, dataFolder));
        });
}

void DatabaseWorker::closeService()
{
    // The writing connection goes last: it settles the log, so that a shop at rest is one file.
    m_isClosing = true;
    for (ReadingThread *thread : {&m_pages, &m_reports, &m_answers})
        thread->thread.run([thread] { thread->service.reset(); }).waitForFinished();
    m_isClosing = false;
    m_service.reset();
}

QFuture<void> DatabaseWorker::openPosDatabase(const QString &path, const QString &dataFolder)
{
    int opening;
    {
        const std::lock_guard lock(m_mutex);
        if (m_gate != Gate::Closed)
            return sendWorkerTask([](DatabaseService *) {});
        m_gate = Gate::Opening;
        opening = ++m_opening;
    }
    return sendWorkerTask([this, path, dataFolder, opening](DatabaseService *) {
        std::exception_ptr failure;
        try {
            m_service = std::make_unique<DatabaseService>(path, dataFolder);
            m_service->worker = this;
            keepLogShort();
        } catch (const std::exception &error) {
            qWarning("Worker Error: %s", error.what());
            failure = std::current_exception();
        }
        {
            const std::lock_guard lock(m_mutex);
            if (opening == m_opening) {
                m_gate = failure ? Gate::Failed : Gate::Open;
                m_failure = failure;
                // Posted under the lock, so that they stay ahead of tasks sent from now on.
                for (Waiting &task : m_waiting)
                    post([task = std::move(task), failure] { task(failure); });
                m_waiting.clear();
            }
        }
        if (failure)
            std::rethrow_exception(failure);
    });
}

QFuture<void> DatabaseWorker::closePosDatabase()
{
    const std::lock_guard lock(m_mutex);
    m_gate = Gate::Closed;
    m_failure = nullptr;
    ++m_opening;
    return sendWorkerTask([this](DatabaseService *) { closeService(); });
}
