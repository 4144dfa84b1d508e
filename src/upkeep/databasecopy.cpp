#include "upkeep/databasecopy.h"
#include "base/files.h"
#include "data/carriedsums.h"
#include "data/databaseworker.h"
#include "platform/files.h"
#include <QDir>
#include <QRegularExpression>
#include <limits>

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

/// A new file that counts only when it is complete: it needs no journal.
Connection makeTarget(const QString &path)
{
    removeFile(path);
    sqlite3 *raw = nullptr;
    const int result = sqlite3_open(QDir::toNativeSeparators(path).toUtf8().constData(), &raw);
    Connection connection(raw);
    if (result != SQLITE_OK)
        throw DatabaseError(result, QString::fromUtf8(sqlite3_errstr(result)));
    sqlite3_exec(raw, "PRAGMA journal_mode = OFF; PRAGMA synchronous = OFF", nullptr, nullptr, nullptr);
    return connection;
}

/// Whether others can write while somebody reads. Where they can't, the copying begins again when they have.
bool hasLog(DatabaseService &db)
{
    Statement mode = db.selectWithArguments("PRAGMA journal_mode");
    return mode.next() && mode.text(0) == QLatin1String("wal");
}

} // namespace

void copyDatabase(DatabaseWorker &worker, const QString &source, const QString &target, const std::function<void(double)> &onProgress)
{
    worker.sendWorkerTask([](DatabaseService *) {}).waitForFinished();
    const auto from = DatabaseService::openReadOnly(source);
    const Connection to = makeTarget(target);
    const auto copy = [&] {
        const std::unique_ptr<sqlite3_backup, Finisher> copy(sqlite3_backup_init(to.get(), "main", from->connection(), "main"));
        if (!copy)
            throw DatabaseError(sqlite3_errcode(to.get()), QString::fromUtf8(sqlite3_errmsg(to.get())));
        for (int steps = 0;;) {
            static constexpr int pages = 256; // a megabyte
            const int result = sqlite3_backup_step(copy.get(), pages);
            if (result == SQLITE_DONE)
                break;
            if (result != SQLITE_OK)
                throw DatabaseError(result, QString::fromUtf8(sqlite3_errstr(result)));
            // What waits for the disk stays little: a sale that is stored meanwhile may have to wait for all of it.
            if (++steps % 16 == 0)
                syncFile(target);
            onProgress(1 - double(sqlite3_backup_remaining(copy.get())) / std::max(1, sqlite3_backup_pagecount(copy.get())));
        }
    };
    if (hasLog(*from))
        from->inTransaction([&] {
            from->selectWithArguments("SELECT 1 FROM sqlite_schema").next(); // from here on it sees one moment
            copy();
        });
    else
        copy();
    DatabaseService::makeSingleFile(to.get());
    syncFile(target);
    onProgress(1);
}

void addEmptyLogs(const QString &copy)
{
    for (const char *ending : {"-wal", "-journal"})
        replaceFile(copy + QLatin1String(ending), {});
}

/// The first thing that can't be read. Pages that lie idle do no harm, and may be many.
static QString readDamage(DatabaseService &db)
{
    static const QRegularExpression harmless(QStringLiteral("^(ok|\\*\\*\\* in database .*|Page \\d+.* never used|NULL value in .*)$"));
    for (Statement row = db.selectWithArguments("SELECT quick_check FROM pragma_quick_check(?)", std::numeric_limits<int>::max());
         row.next();)
        for (const QString &line : row.text(0).split(u'\n'))
            if (!harmless.match(line).hasMatch())
                return line;
    return {};
}

bool isSoundDatabase(const QString &path, const std::function<bool()> &isUnwanted)
{
    try {
        const auto db = DatabaseService::openReadOnly(path);
        db->giveUpWhen(isUnwanted);
        // Rows that older versions wrote against today's constraints can be read all the same.
        db->execute("PRAGMA ignore_check_constraints = 1");
        QString damage = readDamage(*db);
        if (!damage.isEmpty() && replaceDamagedSums(*db))
            damage = readDamage(*db);
        if (damage.isEmpty())
            return true;
        qWarning("%s: %s", qUtf8Printable(path), qUtf8Printable(damage));
    } catch (const DatabaseError &error) {
        qWarning("%s: %s", qUtf8Printable(path), error.what());
    }
    return false;
}
