#pragma once
#include "base/background.h"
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
    bool isTable() const { return m_isTable; } ///< the maps of its items hold only what it has columns for

    /// What `read(map)` makes of an item's map, or why there is nothing to be made out.
    template <class Result> struct Read
    {
        Result result;
        std::exception_ptr failure;
    };
    /// Reads items on other threads, some ahead, and calls `use(place, read)` for one after the other. Their maps are like those of
    /// an export.
    template <class Reading, class Use> void forEach(const QList<int> &numbers, Reading reading, const Use &use)
    {
        using Result = std::invoke_result_t<Reading, Json>;
        static constexpr qsizetype together = 40, ahead = 4;
        std::deque<QFuture<std::vector<Read<Result>>>> coming;
        for (qsizetype next = 0, place = 0; place < numbers.size();) {
            for (; next < numbers.size() && coming.size() < ahead; next += together)
                coming.push_back(runOn(m_pool, [texts = textsOf(numbers.mid(next, together)), reading] {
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
            for (Read<Result> &read : coming.front().takeResult())
                use(place++, read);
            coming.pop_front();
        }
    }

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
