#pragma once
#include "data/databaseworker.h"
#include "data/writerecords.h"
#include <map>
#include <memory>
#include <typeindex>

/// The stored records of one kind. The first methods run on the database worker, inside a task; kinds with rules of their
/// own override them. The others queue such a task and return its future.
template <class Record> class Repository
{
public:
    explicit Repository(DatabaseWorker &worker) : m_worker(worker) {}
    virtual ~Repository() = default;

    virtual QList<Record> readAll(DatabaseService &db) const { return readRecords<Record>(db); }
    /// Those with the ids, in any order, as a page of a list shows them.
    virtual QList<Record> readSome(DatabaseService &db, const QStringList &ids) const { return readByIds<Record>(db, ids); }
    virtual Record insert(DatabaseService &db, const Record &record) const { return readBack(db, insertRecord(db, record)).value(); }
    virtual Record update(DatabaseService &db, const Record &record) const { return updateRecord(db, record); }
    /// The result is what is left of the record: nothing, or how it stays (marked as deleted, deactivated). Throws when it
    /// may not go.
    virtual std::optional<Record> remove(DatabaseService &db, const Record &record) const { return removeRecord(db, record); }

    QFuture<QList<Record>> all() const
    {
        return m_worker.runOnDatabaseWorker([this](DatabaseService &db) { return readAll(db); });
    }
    QFuture<std::optional<Record>> byId(const QString &id) const
    {
        return m_worker.runOnDatabaseWorker([id](DatabaseService &db) { return readById<Record>(db, id); });
    }
    /// In the order of the ids. Those that are gone are left out.
    QFuture<QList<Record>> byIds(const QStringList &ids) const
    {
        return m_worker.runOnDatabaseWorker([this, ids](DatabaseService &db) { return readInOrder(db, ids); });
    }
    QList<Record> readInOrder(DatabaseService &db, const QStringList &ids) const
    {
        const QList<Record> found = readSome(db, ids);
        const PagePlaces places(found);
        QList<Record> inOrder;
        for (const QString &id : ids)
            if (const auto place = places.byId.constFind(id); place != places.byId.constEnd())
                inOrder.append(found[*place]);
        return inOrder;
    }
    /// Those that other records name.
    QFuture<QStringList> usedAmong(const QStringList &ids) const
    {
        return m_worker.runOnDatabaseWorker([ids](DatabaseService &db) {
            QStringList used;
            std::copy_if(ids.begin(), ids.end(), std::back_inserter(used), [&](const QString &id) { return isUsed<Record>(db, id); });
            return used;
        });
    }
    /// Adds a record without an id, changes one that has it; the result is the record as stored.
    QFuture<Record> save(const Record &record) const
    {
        return m_worker.runOnDatabaseWorker(
            [this, record](DatabaseService &db) { return record.id.isEmpty() ? insert(db, record) : update(db, record); });
    }
    /// Saves what was changed in a record since it was loaded, and leaves alone what others have saved meanwhile.
    QFuture<Record> saveChanges(const Record &record, const Record &loaded) const
    {
        return m_worker.runOnDatabaseWorker(
            [this, record, loaded](DatabaseService &db) { return update(db, onStored(db, record, loaded)); });
    }
    QFuture<std::optional<Record>> remove(const Record &record) const
    {
        return m_worker.runOnDatabaseWorker([this, record](DatabaseService &db) { return remove(db, record); });
    }
    /// What has become of records that were to be deleted.
    struct Removals
    {
        std::vector<std::pair<QString, std::optional<Record>>> done; ///< by id, what is left of each: see `remove`
        QStringList refusals;                                        ///< why others stay
    };
    /// Deletes records in one step, as they are stored now. One that has to stay doesn't keep the others, and one that is gone already is no
    /// fault.
    QFuture<Removals> removeByIds(const QStringList &ids) const
    {
        return m_worker.runOnDatabaseWorker([this, ids](DatabaseService &db) {
            Removals removals;
            for (const QString &id : ids)
                try {
                    const std::optional<Record> record = readById<Record>(db, id);
                    removals.done.emplace_back(id, record ? db.inTransaction([&] { return remove(db, *record); }) : std::nullopt);
                } catch (const std::exception &reason) {
                    removals.refusals.append(messageOf(reason));
                }
            return removals;
        });
    }

    DatabaseWorker &worker() const { return m_worker; }

protected:
    static Record onStored(DatabaseService &db, const Record &record, const Record &loaded)
    {
        const std::optional<Record> stored = readById<Record>(db, record.id);
        return stored ? withChanges(*stored, loaded, record) : record;
    }

private:
    DatabaseWorker &m_worker;
};

/// The repositories, one of each type for a whole run: a task that waits on the database worker still needs its own when the
/// list that asked is gone.
class Repositories
{
public:
    explicit Repositories(DatabaseWorker &worker) : m_worker(worker) {}

    template <class Records> const Records &get()
    {
        std::shared_ptr<const void> &made = m_made[typeid(Records)];
        if (!made)
            made = std::make_shared<const Records>(m_worker);
        return *static_cast<const Records *>(made.get());
    }

private:
    DatabaseWorker &m_worker;
    std::map<std::type_index, std::shared_ptr<const void>> m_made;
};
