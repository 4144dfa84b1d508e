#pragma once
#include "base/datetimetext.h"
#include "base/failure.h"
#include "records/enumtexts.h"
#include "records/field.h"
#include <QHash>
#include <QStringList>
#include <functional>
#include <memory>
#include <optional>
#include <sqlite3.h>

class DatabaseWorker;

/// An error of the database engine, worded for the person at the till where there is something to do about it.
class DatabaseError : public Failure
{
public:
    DatabaseError(int code, const QString &engineText);
    int code() const { return m_code; } ///< SQLite's primary result code

private:
    int m_code;
};

/// A column's value as it is, whatever its type, to be bound again.
using SqlValue = std::shared_ptr<sqlite3_value>;

/// Prepared statements that are free to be used again: to prepare one takes longer than most of them run.
class SpareStatements
{
public:
    ~SpareStatements() { clear(); }
    sqlite3_stmt *take(const QByteArray &sql); ///< null when there is none
    void put(sqlite3_stmt *statement);

private:
    void clear();
    QHash<QByteArray, sqlite3_stmt *> m_statements; ///< null while one is in use
};

/// One prepared statement with its arguments. Columns count from 0.
class Statement
{
public:
    bool next(); ///< steps to the next row; false at the end

    int columnCount() const { return sqlite3_column_count(m_handle.get()); }
    bool isNull(int column) const { return sqlite3_column_type(m_handle.get(), column) == SQLITE_NULL; }
    qint64 integer(int column) const { return sqlite3_column_int64(m_handle.get(), column); }
    double real(int column) const { return sqlite3_column_double(m_handle.get(), column); }
    QString text(int column) const ///< null when the column is
    {
        const auto utf8 = reinterpret_cast<const char *>(sqlite3_column_text(m_handle.get(), column));
        return utf8 ? QString::fromUtf8(utf8, sqlite3_column_bytes(m_handle.get(), column)) : QString();
    }
    SqlValue value(int column) const { return {sqlite3_value_dup(sqlite3_column_value(m_handle.get(), column)), sqlite3_value_free}; }

    void bind(int index, std::nullptr_t);
    void bind(int index, bool value) { bind(index, qint64(value)); }
    void bind(int index, int value) { bind(index, qint64(value)); }
    void bind(int index, qint64 value);
    void bind(int index, double value);
    void bind(int index, const QString &value); ///< a null text binds NULL
    void bind(int index, const QDateTime &value);
    void bind(int index, const SqlValue &value);
    void bind(int index, const QStringList &values); ///< for `IN (SELECT value FROM json_each(?))`
    template <HasEnumTexts E> void bind(int index, E value) { bind(index, enumText(value)); }
    template <class T> void bind(int index, const std::optional<T> &value) { value ? bind(index, *value) : bind(index, nullptr); }

    void runAgain(); ///< ready for other arguments

private:
    friend class DatabaseService;
    struct Finisher
    {
        std::shared_ptr<SpareStatements> spares;
        void operator()(sqlite3_stmt *handle) const { spares->put(handle); }
    };
    Statement(sqlite3_stmt *handle, const std::shared_ptr<SpareStatements> &spares) : m_handle(handle, {spares}) {}
    std::unique_ptr<sqlite3_stmt, Finisher> m_handle;
};

/// A connection to a database. Those of the open shop live on the database worker, and only tasks that run there see them.
class DatabaseService
{
public:
    /// Opens the file, makes it when it is missing; in memory without a path. Brings the schema up to date.
    explicit DatabaseService(const QString &path, const QString &dataFolder = {});

    /// A connection to a file as it is: nothing is written, no schema, no migrations.
    static std::unique_ptr<DatabaseService> openReadOnly(const QString &path, const QString &dataFolder = {});

    const QString &path() const { return m_path; }
    const QString &dataFolder() const { return m_dataFolder; }
    sqlite3 *connection() const { return m_connection.get(); }
    /// Whether another connection can read while this one writes: not in memory, nor where the disk can't share memory.
    bool isReadableBeside() const { return m_hasLog; }

    template <class... Arguments> Statement selectWithArguments(const QByteArray &sql, const Arguments &...arguments)
    {
        Statement statement = prepare(sql);
        if (sqlite3_bind_parameter_count(statement.m_handle.get()) != int(sizeof...(Arguments)))
            refuseArguments(sql, sizeof...(Arguments)); // the engine takes a missing one for NULL and drops what is too much
        int index = 0;
        (statement.bind(++index, arguments), ...);
        return statement;
    }
    template <class... Arguments> void execute(const QByteArray &sql, const Arguments &...arguments)
    {
        selectWithArguments(sql, arguments...).next();
    }
    Statement prepare(const QByteArray &sql);
    void executeBatch(const QByteArray &sql); ///< several statements, no arguments
    int changedRows() const { return sqlite3_changes(m_connection.get()); }

    /// All of `work` or nothing. Inside another transaction a failure undoes only `work`.
    template <class Work> auto inTransaction(Work &&work)
    {
        Transaction transaction(*this);
        if constexpr (std::is_void_v<std::invoke_result_t<Work>>) {
            work();
            transaction.commit();
        } else {
            auto result = work();
            transaction.commit();
            return result;
        }
    }

    /// Writes the whole database to a file, whose old content stays until the new is complete and on the disk. No
    /// transaction may be open.
    void copyToFile(const QString &path);

    /// Replaces the open database by a copy of it in a file, from where work goes on. The old connection stays when the
    /// copy fails.
    void moveToFile(const QString &path);

    /// Refuses every change from now on, or allows it again.
    void setReadOnly(bool isReadOnly);
    bool isReadOnly() const { return m_isReadOnly; }

    /// Ends what runs here with `GivenUp` once the condition holds. It is asked often, on the thread that works here.
    void giveUpWhen(const std::function<bool()> &isUnwanted);

    /// Whose connection this is; null for one of its own.
    DatabaseWorker *worker = nullptr;

    /// Who is signed in, for the checks that run beside the data.
    QString signedInUserId;

    /// What the opening has changed in the shop's records, for the user to know.
    std::vector<Failure> notices;
    bool wasUpdated = false; ///< by the opening, from an older version

    /// Makes a finished copy a file that needs no others beside it, so that it can be read from any medium.
    static void makeSingleFile(sqlite3 *copy);

private:
    struct Closer
    {
        void operator()(sqlite3 *connection) const { sqlite3_close_v2(connection); }
    };
    using Connection = std::unique_ptr<sqlite3, Closer>;

    class Transaction
    {
    public:
        explicit Transaction(DatabaseService &db);
        ~Transaction();
        void commit();

    private:
        DatabaseService &m_db;
        bool m_nested;
        bool m_open = true;
    };

    DatabaseService() = default;
    static Connection open(const QString &path, int flags);
    [[noreturn]] static void refuseArguments(const QByteArray &sql, size_t count);
    void startLog();
    void writeCopy(const QString &path);

    QString m_path;
    QString m_dataFolder;
    bool m_hasLog = false;
    bool m_isReadOnly = false;
    std::function<bool()> m_isUnwanted;
    Connection m_connection;
    std::shared_ptr<SpareStatements> m_spares = std::make_shared<SpareStatements>(); ///< of this connection, which they keep open
};
