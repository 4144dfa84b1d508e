#include "data/databaseservice.h"
#include "base/files.h"
#include "base/json.h"
#include "data/migrations.h"
#include "data/sqlfunctions.h"
#include "platform/files.h"
#include <QDeadlineTimer>
#include <QDir>
#include <QFileInfo>
#include <QScopeGuard>
#include <QThread>
#include <cstring>
#include <filesystem>

static std::vector<Failure::Piece> explain(int code, const QString &engineText)
{
    switch (code & 0xFF) {
    case SQLITE_FULL: return {Failure::key(QStringLiteral("disk full"))};
    case SQLITE_READONLY: return {Failure::key(QStringLiteral("database read only"))};
    case SQLITE_CORRUPT:
    case SQLITE_NOTADB: return {Failure::key(QStringLiteral("database damaged"))};
    case SQLITE_CANTOPEN: return {Failure::key(QStringLiteral("database cannot be opened"))};
    case SQLITE_BUSY:
    case SQLITE_LOCKED: return {Failure::key(QStringLiteral("database in use"))};
    case SQLITE_IOERR: return {Failure::key(QStringLiteral("disk error"))};
    default: return {Failure::key(QStringLiteral("unexpected failure")), Failure::logged(engineText)};
    }
}

DatabaseError::DatabaseError(int code, const QString &engineText) : Failure(explain(code, engineText)), m_code(code & 0xFF) {}

[[noreturn]] static void fail(sqlite3 *connection)
{
    if (sqlite3_errcode(connection) == SQLITE_INTERRUPT)
        throw GivenUp();
    throw DatabaseError(sqlite3_errcode(connection), QString::fromUtf8(sqlite3_errmsg(connection)));
}

bool Statement::next()
{
    switch (sqlite3_step(m_handle.get())) {
    case SQLITE_ROW: return true;
    case SQLITE_DONE: return false;
    default: fail(sqlite3_db_handle(m_handle.get()));
    }
}

void Statement::runAgain() { sqlite3_reset(m_handle.get()); }

void Statement::bind(int index, std::nullptr_t) { sqlite3_bind_null(m_handle.get(), index); }
void Statement::bind(int index, qint64 value) { sqlite3_bind_int64(m_handle.get(), index, value); }
void Statement::bind(int index, double value) { sqlite3_bind_double(m_handle.get(), index, value); }
void Statement::bind(int index, const SqlValue &value) { sqlite3_bind_value(m_handle.get(), index, value.get()); }
void Statement::bind(int index, const QDateTime &value) { bind(index, value.isValid() ? toDateTimeText(value) : QString()); }

void Statement::bind(int index, const QString &value)
{
    if (value.isNull())
        return bind(index, nullptr);
    const QByteArray utf8 = value.toUtf8();
    sqlite3_bind_text(m_handle.get(), index, utf8.constData(), int(utf8.size()), SQLITE_TRANSIENT);
}

void Statement::bind(int index, const QStringList &values)
{
    bind(index, QString::fromUtf8(Json(Json::Array(values.begin(), values.end())).toText()));
}

DatabaseService::Connection DatabaseService::open(const QString &path, int flags)
{
    // Every connection belongs to one thread, and nobody asks how much memory is in use: without these locks threads don't wait.
    static const int withoutStatistics = sqlite3_config(SQLITE_CONFIG_MEMSTATUS, 0);
    // Every small table that a query makes for itself, as for a list of ids, would else take 86 KB. Where the system gets them back each
    // time, that takes ten times as long as the query.
    static const int withoutRoomAhead = sqlite3_config(SQLITE_CONFIG_PAGECACHE, nullptr, 0, 0);
    Q_UNUSED(withoutStatistics)
    Q_UNUSED(withoutRoomAhead)
    sqlite3 *raw = nullptr;
    const int result = sqlite3_open_v2(path.isEmpty() ? ":memory:" : QDir::toNativeSeparators(path).toUtf8().constData(), &raw,
                                       flags | SQLITE_OPEN_NOMUTEX, nullptr);
    Connection connection(raw);
    if (result != SQLITE_OK)
        throw DatabaseError(result, QString::fromUtf8(raw ? sqlite3_errmsg(raw) : sqlite3_errstr(result)));
    sqlite3_busy_timeout(raw, 5000);
    // KiB, taken as pages are read. With the engine's own 2 MB a large shop's stock takes three times as long.
    sqlite3_exec(raw, "PRAGMA cache_size = -65536", nullptr, nullptr, nullptr);
    return connection;
}

DatabaseService::DatabaseService(const QString &path, const QString &dataFolder)
    : m_path(path), m_dataFolder(dataFolder), m_connection(open(path, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE))
{
    registerSqlFunctions(*this);
    bringSchemaUpToDate(*this);
    startLog();
}

/// Changes go to a log beside the file: others read meanwhile, and a change waits for the disk once. The last connection that
/// is closed settles it.
void DatabaseService::startLog()
{
    execute("PRAGMA synchronous = FULL");
    // Where two programs begin one at once the engine refuses one of them without waiting, and it finds the other's next time.
    for (const QDeadlineTimer end(5000);; QThread::msleep(10))
        try {
            Statement mode = selectWithArguments("PRAGMA journal_mode = WAL");
            m_hasLog = mode.next() && mode.text(0) == QLatin1String("wal");
            return;
        } catch (const DatabaseError &error) {
            if (error.code() != SQLITE_BUSY || end.hasExpired())
                throw;
        }
}

void DatabaseService::makeSingleFile(sqlite3 *copy)
{
    // The first statement finds out that the copied pages speak of a log.
    if (sqlite3_exec(copy, "SELECT 1 FROM sqlite_schema; PRAGMA journal_mode = DELETE", nullptr, nullptr, nullptr) != SQLITE_OK)
        fail(copy);
}

std::unique_ptr<DatabaseService> DatabaseService::openReadOnly(const QString &path, const QString &dataFolder)
{
    std::unique_ptr<DatabaseService> service(new DatabaseService);
    service->m_path = path;
    service->m_dataFolder = dataFolder;
    // After a crash the file needs its journal played back, which the engine refuses to a read-only connection.
    service->m_connection = open(path, SQLITE_OPEN_READWRITE);
    registerSqlFunctions(*service);
    service->setReadOnly(true);
    return service;
}

void DatabaseService::setReadOnly(bool isReadOnly)
{
    m_isReadOnly = isReadOnly;
    execute(isReadOnly ? "PRAGMA query_only = 1" : "PRAGMA query_only = 0");
}

void DatabaseService::giveUpWhen(const std::function<bool()> &isUnwanted)
{
    m_isUnwanted = isUnwanted;
    sqlite3_progress_handler(
        m_connection.get(), isUnwanted ? 1000 : 0,
        [](void *service) { return int(static_cast<DatabaseService *>(service)->m_isUnwanted()); }, this);
}

void DatabaseService::refuseArguments(const QByteArray &sql, size_t count)
{
    throw DatabaseError(SQLITE_RANGE, QStringLiteral("%1 arguments given for: %2").arg(count).arg(QString::fromUtf8(sql)));
}

sqlite3_stmt *SpareStatements::take(const QByteArray &sql)
{
    const auto place = m_statements.find(sql);
    return place == m_statements.end() ? nullptr : std::exchange(*place, nullptr);
}

void SpareStatements::put(sqlite3_stmt *statement)
{
    static constexpr qsizetype most = 200;
    const char *sql = sqlite3_sql(statement);
    auto place = m_statements.find(QByteArray::fromRawData(sql, qsizetype(std::strlen(sql))));
    if (place == m_statements.end()) {
        if (m_statements.size() >= most)
            clear();
        place = m_statements.insert(sql, nullptr);
    }
    sqlite3_reset(statement);
    if (*place) {
        sqlite3_finalize(statement);
        return;
    }
    sqlite3_clear_bindings(statement);
    *place = statement;
}

void SpareStatements::clear()
{
    for (sqlite3_stmt *statement : std::as_const(m_statements))
        sqlite3_finalize(statement);
    m_statements.clear();
}

Statement DatabaseService::prepare(const QByteArray &sql)
{
    if (m_isUnwanted && m_isUnwanted()) // many small statements end as well
        throw GivenUp();
    sqlite3_stmt *handle = m_spares->take(sql);
    if (!handle &&
        sqlite3_prepare_v3(m_connection.get(), sql.constData(), int(sql.size()), SQLITE_PREPARE_PERSISTENT, &handle, nullptr) != SQLITE_OK)
        fail(m_connection.get());
    return Statement(handle, m_spares);
}

void DatabaseService::executeBatch(const QByteArray &sql)
{
    if (sqlite3_exec(m_connection.get(), sql.constData(), nullptr, nullptr, nullptr) != SQLITE_OK)
        fail(m_connection.get());
}

DatabaseService::Transaction::Transaction(DatabaseService &db) : m_db(db), m_nested(!sqlite3_get_autocommit(db.connection()))
{
    // Asks for the right to write at once. Then a second program on the file waits for its turn; after it had read, it could
    // only fail.
    db.executeBatch(m_nested ? "SAVEPOINT nested" : db.m_isReadOnly ? "BEGIN" : "BEGIN IMMEDIATE");
}

void DatabaseService::Transaction::commit()
{
    m_db.executeBatch(m_nested ? "RELEASE nested" : "COMMIT");
    m_open = false;
}

DatabaseService::Transaction::~Transaction()
{
    // After a full disk the engine has rolled back by itself, and there is nothing left to undo.
    if (m_open && !sqlite3_get_autocommit(m_db.connection()))
        sqlite3_exec(m_db.connection(), m_nested ? "ROLLBACK TO nested; RELEASE nested" : "ROLLBACK", nullptr, nullptr, nullptr);
}

static bool removeJournals(const QString &path)
{
    return removeFile(path + QStringLiteral("-journal")) && removeFile(path + QStringLiteral("-wal")) &&
           removeFile(path + QStringLiteral("-shm"));
}

/// A journal that a crash has left would be played back into whatever bears the file's name next, so the file gets it now.
static void settleJournals(const QString &path)
{
    if (QFile::exists(path))
        try {
            DatabaseService::openReadOnly(path)->execute("SELECT 1 FROM sqlite_schema");
        } catch (const DatabaseError &error) {
            if (error.code() != SQLITE_NOTADB && error.code() != SQLITE_CORRUPT)
                throw;
        }
    if (!removeJournals(path))
        throw DatabaseError(SQLITE_BUSY, path);
}

void DatabaseService::writeCopy(const QString &path)
{
    const Connection target = open(path, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE);
    sqlite3_backup *copy = sqlite3_backup_init(target.get(), "main", m_connection.get(), "main");
    if (!copy)
        fail(target.get());
    const int result = sqlite3_backup_step(copy, -1);
    sqlite3_backup_finish(copy); // says nothing about a copy that a lock has cut short
    if (result != SQLITE_DONE)
        throw DatabaseError(result, QString::fromUtf8(sqlite3_errstr(result)));
    makeSingleFile(target.get());
}

void DatabaseService::copyToFile(const QString &path)
{
    const QString partial = path + QStringLiteral(".part");
    const auto removePartial = [&] {
        removeFile(partial);
        removeJournals(partial);
    };
    removePartial(); // a crash may have left one
    const auto atEnd = qScopeGuard(removePartial);
    writeCopy(partial);
    settleJournals(path);
    const bool isReplaced = insist([&] { // by this function, since Qt's replaces nothing
        std::error_code error;
        std::filesystem::rename(QFileInfo(partial).filesystemFilePath(), QFileInfo(path).filesystemFilePath(), error);
        return !error;
    });
    if (!isReplaced)
        throw DatabaseError(SQLITE_CANTOPEN, path);
}

void DatabaseService::moveToFile(const QString &path)
{
    copyToFile(path);
    Connection moved = open(path, SQLITE_OPEN_READWRITE);
    m_connection.swap(moved);
    m_spares = std::make_shared<SpareStatements>();
    m_path = path;
    registerSqlFunctions(*this);
    startLog();
}
