#pragma once
#include "base/background.h"
#include "base/failure.h"
#include "base/json.h"
#include <QFile>
#include <QStringList>
#include <deque>
#include <functional>

/// The items in a file that an export has written, or in the CSV export of another program. A file that cannot be read as a whole
/// is refused at once; a broken item only keeps itself out.
class ItemsFile
{
public:
    explicit ItemsFile(const QString &path);

    int count() const { return int(m_items.size() + m_rows.size()); }
    bool isTable() const { return m_isTable; } ///< the maps of its items hold only what their rows say
    std::optional<Failure> problem() const;    ///< why a table can't be read: its columns aren't there

    /// What `read(map)` makes of an item's map, or why there is nothing to be made out.
    template <class Result> struct Read
    {
        Result result;
        std::exception_ptr failure;
    };
    /// Reads items on other threads, some ahead of who takes them. Their maps are like those of an export.
    template <class Result> class Reader
    {
    public:
        Reader(ItemsFile &file, const QList<int> &numbers, const std::function<Result(const Json &)> &reading)
            : m_file(file), m_numbers(numbers), m_reading(reading)
        {}

        /// The next ones in their order; none at the end.
        std::vector<Read<Result>> next()
        {
            static constexpr qsizetype together = 40, ahead = 4;
            for (; m_next < m_numbers.size() && m_coming.size() < ahead; m_next += together)
                m_coming.push_back(runOn(m_file.m_pool, [texts = m_file.textsOf(m_numbers.mid(m_next, together)), reading = m_reading] {
                    std::vector<Read<Result>> results;
                    for (const Text &text : texts) {
                        Read<Result> &read = results.emplace_back();
                        try {
                            read.result = reading(text());
                        } catch (...) {
                            read.failure = std::current_exception();
                        }
                    }
                    return results;
                }));
            if (m_coming.empty())
                return {};
            std::vector<Read<Result>> results = m_coming.front().takeResult();
            m_coming.pop_front();
            return results;
        }

    private:
        ItemsFile &m_file;
        const QList<int> m_numbers;
        const std::function<Result(const Json &)> m_reading;
        qsizetype m_next = 0;
        std::deque<QFuture<std::vector<Read<Result>>>> m_coming;
    };

private:
    struct Slice
    {
        qint64 start, length;
    };
    /// Makes the map of what was read from the disk.
    using Text = std::function<Json()>;
    QList<Text> textsOf(const QList<int> &numbers);
    void findItems();
    void readRows();

    QFile m_file;
    const bool m_isTable;
    QList<Slice> m_items; ///< pictures make a file too large to be held
    QStringList m_columns;
    QList<QStringList> m_rows;
    QThreadPool m_pool; ///< of its own: who waits for it may hold the last thread of another one
};
