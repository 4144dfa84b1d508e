#pragma once
#include "lists/pagedrows.h"
#include "lists/recordlist.h"
#include "lists/recordwhere.h"

template <class Record> class PagedRowsOf;

/// The list of a table that is too large to be held, such as the items. Each view has rows of its own, which it reads by pages.
///
/// A kind with a filter of its own says by `query` what it means; its fields come as the map that a `FilterForm` makes.
template <class Record>
class PagedList : public RecordRows<Record, TableList<Record>> // the rows are the records that forms and pickers have asked for
{
    using Rows = RecordRows<Record, TableList<Record>>;

public:
    explicit PagedList(const Repository<Record> &repository, const RecordKind &kind = {}) : Rows(repository, kind)
    {
        this->m_loaded = true;
    }

    /// What a view shows that has these conditions and this search.
    virtual RowsQuery query(const QVariantMap &where, const QString &searchText) const
    {
        return {whereOf<Record>(this->kind(), where, searchText)};
    }

    PagedRows *newRows() override
    {
        PagedRowsOf<Record> *rows = makeRows();
        m_views.append(rows);
        QObject::connect(rows, &QAbstractItemModel::modelReset, this, &RecordList::countChanged);
        QObject::connect(rows, &QAbstractItemModel::rowsInserted, this, &RecordList::countChanged);
        return rows;
    }
    int count() const override
    {
        forEachView([&](const PagedRowsOf<Record> &rows) { m_mostRows = std::max(m_mostRows, rows.rowCount()); });
        return m_mostRows;
    }
    QStringList ids() const override
    {
        QStringList ids;
        forEachView([&](const PagedRowsOf<Record> &rows) { ids += this->idsOf(rows.rows()); });
        ids.removeDuplicates();
        return ids;
    }

    void load() override { readAgain({}); }
    void refresh(const QStringList &ids) override
    {
        readAgain(ids);
        emit this->edited(ids);
    }
    QVariantMap record(const QString &id) const override
    {
        std::optional<Record> found;
        if (id.isEmpty())
            found.emplace();
        const auto look = [&](const QList<Record> &rows) {
            const auto row = std::find_if(rows.begin(), rows.end(), [&](const Record &record) { return record.id == id; });
            if (!found && row != rows.end())
                found = *row;
        };
        look(this->m_rows);
        forEachView([&](const PagedRowsOf<Record> &rows) { look(rows.rows()); });
        return found ? toJson(*found).toVariant().toMap() : QVariantMap();
    }
    bool provide(const QStringList &ids) override
    {
        QSet<QString> unknown(ids.begin(), ids.end());
        unknown.remove({});
        unknown.subtract(m_asked);
        forEachView([&](const PagedRowsOf<Record> &rows) {
            for (const Record &record : rows.rows())
                unknown.remove(record.id);
        });
        if (unknown.isEmpty())
            return true;
        launch(doProvide(unknown.values()));
        return m_asked.contains(unknown); // the answer may have come at once
    }

protected:
    /// For kinds whose views show more than the records say.
    virtual PagedRowsOf<Record> *makeRows() { return new PagedRowsOf<Record>(*this); }
    void put(const Record &record) override
    {
        if (m_asked.contains(record.id))
            this->putRecord(record);
        if (m_readings > 0)
            m_meanwhile.insert(record.id, record);
        forEachView([&](PagedRowsOf<Record> &rows) {
            rows.renew(record);
            rows.readAgain({record.id}); // it may have another place now, or none
        });
    }
    void take(const QStringList &ids) override
    {
        this->takeRecords(ids);
        for (const QString &id : ids)
            if (m_readings > 0)
                m_meanwhile.insert(id, std::nullopt);
        forEachView([&](PagedRowsOf<Record> &rows) { rows.readAgain(ids); });
    }

private:
    template <class Use> void forEachView(Use use) const
    {
        for (const QPointer<PagedRowsOf<Record>> &rows : m_views)
            if (rows)
                use(*rows);
    }
    void readAgain(const QStringList &ids)
    {
        m_views.removeIf([](const QPointer<PagedRowsOf<Record>> &rows) { return !rows; });
        forEachView([&](PagedRowsOf<Record> &rows) { rows.readAgain(ids); });
        if (!m_asked.isEmpty())
            launch(doProvide(m_asked.values()));
    }
    QCoro::Task<> doProvide(QStringList ids)
    {
        ++m_readings;
        this->setLoading(true);
        auto [records, error] = co_await whileAlive(this, outcomeOf(reported(this->m_repository.byIds(ids))));
        for (const QString &id : ids) // after a failure, too: only `load` tries again
            m_asked.insert(id);
        if (error.isEmpty()) {
            this->takeRecords(ids);
            for (Record &record : records)
                record = m_meanwhile.value(record.id, record).value_or(Record());
            records.removeIf([](const Record &record) { return record.id.isEmpty(); });
            this->insertRecords(0, records);
        }
        if (--m_readings > 0) {
            emit this->loadingChanged();
        } else {
            m_meanwhile.clear();
            this->setLoading(false, error);
        }
    }

    QList<QPointer<PagedRowsOf<Record>>> m_views;
    QSet<QString> m_asked; ///< what the rows tell of, also when there is no such record
    int m_readings = 0;
    QHash<QString, std::optional<Record>> m_meanwhile; ///< saved while something was read, which may be older; none when it has gone
    mutable int m_mostRows = 0;
};

template <class Record> class PagedRowsOf : public RecordRows<Record, PagedRows>
{
public:
    explicit PagedRowsOf(PagedList<Record> &list) : RecordRows<Record, PagedRows>(&list), m_list(list) {}

    QVariant data(const QModelIndex &index, int role) const override
    {
        this->noteSeen(index.row());
        return RecordRows<Record, PagedRows>::data(index, role);
    }
    QString idAt(int row) const override { return this->m_rows[row].id; }
    int rowOf(const QString &id) const override { return this->find(id); }
    /// Shows a record as it is now, if it is here.
    void renew(const Record &record)
    {
        if (this->find(record.id) >= 0)
            this->putRecord(record);
    }
    QFuture<QStringList> allIds(const QVariantMap &where, const QString &text) const override
    {
        return m_list.repository().worker().readOnDatabaseWorker(
            [query = m_list.query(where, text)](DatabaseService &db) { return findAllIds(db, Record::table, query); });
    }

protected:
    QCoro::Task<> fulfil(RowsRequest request, int search) override
    {
        using Answer = std::pair<FoundRows, QList<Record>>;
        const bool startsAnew = request.part < RowsRequest::Before;
        QSet<QString> known;
        for (const Record &row : std::as_const(this->m_rows))
            if (!startsAnew && !this->m_outdated.contains(row.id))
                known.insert(row.id);
        this->m_outdated.clear();
        const auto read = [request, known, query = m_list.query(this->m_where, this->m_text),
                           &repository = m_list.repository()](DatabaseService &db) {
            Answer answer{findRows(db, Record::table, query, request), {}};
            QStringList unknown = answer.first.ids;
            unknown.removeIf([&](const QString &id) { return known.contains(id); });
            answer.second = repository.readInOrder(db, unknown);
            return answer;
        };
        const auto [found, records] =
            co_await whileAlive(this, m_list.repository().worker().readOnDatabaseWorker(read, this->readingMark()));
        if (search != this->m_search)
            co_return;
        if (startsAnew) {
            if (request.part == RowsRequest::Around && found.ids.isEmpty()) { // there is no such row here
                emit this->reached(-1);
                co_return;
            }
        }
        this->setEdges(found, request.part);
        if (startsAnew) {
            this->beginResetModel();
            this->m_rows = records;
            this->endResetModel();
        } else if (request.part == RowsRequest::Again) {
            this->replaceRows(withKnown(found.ids, records));
        } else {
            this->insertRecords(request.part == RowsRequest::Before ? 0 : int(this->m_rows.size()), records);
        }
        this->noteShown();
        if (startsAnew)
            emit this->reached(request.part == RowsRequest::First  ? 0
                               : request.part == RowsRequest::Last ? int(this->m_rows.size()) - 1
                                                                   : this->find(request.id));
    }

private:
    /// The rows with these ids: those that were read, and as they are the others and what has changed since.
    QList<Record> withKnown(const QStringList &ids, const QList<Record> &read) const
    {
        QHash<QString, Record> byId;
        for (const Record &record : read)
            byId.insert(record.id, record);
        for (const Record &record : this->m_rows)
            if (!byId.contains(record.id) || this->m_outdated.contains(record.id))
                byId.insert(record.id, record);
        QList<Record> rows;
        for (const QString &id : ids)
            if (const auto record = byId.constFind(id); record != byId.constEnd())
                rows.append(*record);
        return rows;
    }

    const PagedList<Record> &m_list;
};
