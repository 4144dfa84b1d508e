#include "upkeep/databasecopy.h"
#include "base/files.h"
#include "data/databaseworker.h"
#include "data/shorttask.h"
#include "platform/files.h"
#include <QDeadlineTimer>
#include <QDir>
#include <QFileInfo>

namespace {

struct Closer
{
    void operator()(sqlite3 *connection) const { sqlite3_close_v2(connection); }
};
using Connection = std::unique_ptr<sqlite3, Closer>;
struct Finisher
{
    void operator()(sqlite3_backup *copy) const { sqlite3_backup_finish(copy); }
};

/// A new file that counts only when it is complete: it needs no journal, and the worker need not wait for the disk.
Connection makeTarget(const QString &path)
{
    QFile::remove(path);
    sqlite3 *raw = nullptr;
    const int result = sqlite3_open(QDir::toNativeSeparators(path).toUtf8().constData(), &raw);
    Connection connection(raw);
    if (result != SQLITE_OK)
        throw DatabaseError(result, QString::fromUtf8(sqlite3_errstr(result)));
    sqlite3_exec(raw, "PRAGMA journal_mode = OFF; PRAGMA synchronous = OFF", nullptr, nullptr, nullptr);
    return connection;
}

/// One copy on its way; only touched on the database worker.
class DatabaseCopy
{
public:
    DatabaseCopy(const QString &source, const QString &target) : m_source(source), m_target(target) {}

    /// Copies some pages; the part that is done by now. Changes that `shop` makes in between reach the copy as well, because
    /// they come by the connection that is copied from.
    double advance(DatabaseService *shop)
    {
        const bool isOpen = shop && QFileInfo(shop->path()) == QFileInfo(m_source);
        DatabaseService *source = isOpen ? shop : m_own.get();
        if (!source || source->connection() != m_from)
            start(isOpen ? shop : nullptr);
        const QDeadlineTimer end(shortTask);
        int result;
        do
            result = sqlite3_backup_step(m_copy.get(), 64);
        while (result == SQLITE_OK && !end.hasExpired());
        if (result == SQLITE_OK)
            return 1 - double(sqlite3_backup_remaining(m_copy.get())) / std::max(1, sqlite3_backup_pagecount(m_copy.get()));
        if (result != SQLITE_DONE)
            throw DatabaseError(result, QString::fromUtf8(sqlite3_errstr(result)));
        m_copy.reset();
        DatabaseService::makeSingleFile(m_to.get());
        m_to.reset();
        m_own.reset();
        return 1;
    }

private:
    /// Begins, also again when the shop was opened or closed meanwhile.
    void start(DatabaseService *shop)
    {
        m_copy.reset();
        m_to.reset();
        m_own.reset();
        if (!shop)
            m_own = DatabaseService::openReadOnly(m_source);
        m_from = (shop ? shop : m_own.get())->connection();
        m_to = makeTarget(m_target);
        m_copy.reset(sqlite3_backup_init(m_to.get(), "main", m_from, "main"));
        if (!m_copy)
            throw DatabaseError(sqlite3_errcode(m_to.get()), QString::fromUtf8(sqlite3_errmsg(m_to.get())));
    }

    const QString m_source, m_target;
    sqlite3 *m_from = nullptr;
    std::unique_ptr<DatabaseService> m_own; ///< of a shop that is not open
    Connection m_to;
    std::unique_ptr<sqlite3_backup, Finisher> m_copy;
};

} // namespace

void copyDatabase(DatabaseWorker &worker, const QString &source, const QString &target, const std::function<void(double)> &onProgress)
{
    const auto copy = std::make_shared<DatabaseCopy>(source, target);
    for (double done = 0; done < 1;) {
        done = worker.sendWorkerTask([copy](DatabaseService *shop) { return copy->advance(shop); }).result();
        onProgress(done);
    }
    syncFile(target);
}

void addEmptyLogs(const QString &copy)
{
    for (const char *ending : {"-wal", "-journal"})
        replaceFile(copy + QLatin1String(ending), {});
}

bool isSoundDatabase(const QString &path, const std::function<bool()> &isUnwanted)
{
    try {
        const auto db = DatabaseService::openReadOnly(path);
        db->giveUpWhen(isUnwanted);
        // Rows that older versions wrote against today's constraints can be read all the same.
        db->execute("PRAGMA ignore_check_constraints = 1");
        Statement problem = db->selectWithArguments(
            "SELECT quick_check FROM pragma_quick_check WHERE quick_check <> 'ok' AND quick_check NOT LIKE 'NULL value in %'");
        if (!problem.next())
            return true;
        qWarning("%s: %s", qPrintable(path), qPrintable(problem.text(0).section(u'\n', 0, 1))); // the first of many
    } catch (const DatabaseError &error) {
        qWarning("%s: %s", qPrintable(path), error.what());
    }
    return false;
}
