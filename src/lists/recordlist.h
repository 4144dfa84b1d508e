#pragma once
#include "base/flow.h"
#include "base/outcome.h"
#include "data/repository.h"
#include "lists/recordkind.h"
#include "lists/recordrows.h"
#include "lists/selection.h"
#include <QAbstractListModel>
#include <QCoroFuture>
#include <QCoroTask>
#include <QPointer>
#include <functional>
#include <qqmlintegration.h>

class PagedRows;

/// What QML knows of every list of records. `ListHolder` holds a small table whole, `PagedList` reads a large one as views ask.
/// Roles are the keys of the record's fields.
class RecordList : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("made in C++")
    Q_PROPERTY(bool loading READ loading NOTIFY loadingChanged)
    Q_PROPERTY(bool loaded READ loaded NOTIFY loadingChanged)
    Q_PROPERTY(int count READ count NOTIFY countChanged) ///< of a large table what views have come to see
    Q_PROPERTY(QString error READ error NOTIFY loadingChanged)
    Q_PROPERTY(RecordKind kind READ kind CONSTANT)
    Q_PROPERTY(Selection *selection READ selection CONSTANT)
    Q_PROPERTY(QString viewType READ viewType WRITE setViewType NOTIFY viewTypeChanged)
    Q_PROPERTY(QVariantMap where READ where WRITE setWhere NOTIFY whereChanged)
    Q_PROPERTY(QStringList hiddenColumns READ hiddenColumns WRITE setHiddenColumns NOTIFY hiddenColumnsChanged)
    Q_PROPERTY(bool canShow READ canShow NOTIFY rightsChanged)
    Q_PROPERTY(bool canAdd READ canAdd NOTIFY rightsChanged)
    Q_PROPERTY(bool canAddWhilePicking READ canAddWhilePicking NOTIFY rightsChanged)
    Q_PROPERTY(bool canEdit READ canEdit NOTIFY rightsChanged)
    Q_PROPERTY(bool canDelete READ canDelete NOTIFY rightsChanged)
public:
    explicit RecordList(const RecordKind &kind = {});

    const RecordKind &kind() const { return m_kind; }
    Selection *selection() { return &m_selection; } ///< that of the kind's own page
    QString viewType() const { return m_kind.viewType; }
    void setViewType(const QString &viewType);
    QVariantMap where() const { return m_where; } ///< what the user has narrowed the kind's own page to
    void setWhere(const QVariantMap &where);
    QStringList hiddenColumns() const { return m_kind.hiddenColumns; } ///< keys of those that its tables don't show
    void setHiddenColumns(const QStringList &keys);
    /// Asked for the kind's right by every control, and again before every change. Whoever sets it emits `rightsChanged`.
    void setPermissionCheck(std::function<bool(const QString &right)> hasPermission) { m_hasPermission = std::move(hasPermission); }
    bool isAllowed(const QString &right) const { return !m_hasPermission || m_hasPermission(right); }
    bool canShow() const { return m_kind.showRight.isEmpty() || isAllowed(m_kind.showRight); }
    bool canAdd() const { return isAllowed(m_kind.addRight); }
    bool canAddWhilePicking() const { return m_kind.pickerAddRight.isEmpty() ? canAdd() : isAllowed(m_kind.pickerAddRight); }
    bool canEdit() const { return isAllowed(m_kind.editRight); }
    bool canDelete() const { return isAllowed(m_kind.deleteRight); }
    /// Whether the user may save anything of a record, or without an id add one.
    Q_INVOKABLE virtual bool canSave(const QString &id) const { return id.isEmpty() ? canAdd() || canAddWhilePicking() : canEdit(); }

    /// Where the pictures of the records lie.
    QString picturesFolder() const { return m_picturesFolder; }
    void setPicturesFolder(const QString &folder) { m_picturesFolder = folder; }

    bool loading() const { return m_loading; }
    bool loaded() const { return m_loaded; } ///< rows() is what the database held at some time
    virtual int count() const { return rowCount({}); }
    QString error() const { return m_error; } ///< why the last loading failed

    /// Reads all rows again.
    Q_INVOKABLE virtual void load() = 0;
    /// A record as a map, empty when there is none with the id; without an id the record that a new one starts from.
    Q_INVOKABLE virtual QVariantMap record(const QString &id) const = 0;
    /// Values that a form offers when it opens this record, for whoever saves it.
    virtual QVariantMap proposalsFor(const QVariantMap &record) const
    {
        Q_UNUSED(record)
        return {};
    }
    /// Whether `record` can tell of all of these. If not, they are read, and `loadingChanged` says when it can.
    Q_INVOKABLE virtual bool provide(const QStringList &ids);
    /// Shows as they are now those that something else than this list has added, changed or deleted.
    Q_INVOKABLE virtual void refresh(const QStringList &ids);
    /// The rows for one view of a table that is read in pages; none where the list is itself the model of all rows.
    virtual PagedRows *newRows() { return nullptr; }
    /// What a record is called; a translation key where the kind has those.
    Q_INVOKABLE QString titleOf(const QVariantMap &record) const
    {
        return m_kind.titleOf([&](const QString &field) { return record.value(field); });
    }
    /// Adds or changes a record given as a map. The result is the record as stored, or an exception.
    QCoro::Task<QVariantMap> save(QVariantMap values) { return saveChanges(values, {}); }
    /// The same for a form, which says how it has loaded the record: only what differs is saved.
    virtual QCoro::Task<QVariantMap> saveChanges(QVariantMap values, QVariantMap loaded) = 0;
    /// What a user's wish to delete begins with. Finds out what `remove` would do and asks for a yes by `removalPlanned`, or says by
    /// `removeFailed` why it can't be.
    Q_INVOKABLE virtual void planRemoval(const QStringList &ids) = 0;
    /// Deletes all but those that have to stay. `removeFailed` gives the refusals, each on a line.
    /// A record that stays in another form, such as a user in use who is deactivated, is reported by `edited`.
    Q_INVOKABLE virtual void remove(const QStringList &ids) = 0;
    Q_INVOKABLE virtual QStringList ids() const = 0;

    /// While `added`, `edited` or `removed` are told: the records of other kinds whose figures that has changed. Nothing when it may be any.
    const std::optional<QStringList> &touched() const { return m_touched; }

signals:
    void loadingChanged();
    void countChanged();
    void viewTypeChanged();
    void whereChanged();
    void hiddenColumnsChanged();
    // Each tells at once of all that has changed together, which may be thousands.
    void added(const QStringList &ids);
    void edited(const QStringList &ids);
    void removed(const QStringList &ids);
    void removalPlanned(const QStringList &ids, const QVariantMap &question); ///< for `Messages.ask`; see `ui/deletions.h`
    void removeFailed(const QString &reasons);
    void rightsChanged();

protected:
    void setLoading(bool loading, const QString &error = {});
    static void demand(bool permission); ///< throws when it is missing
    static constexpr int mostNamed = 5;  ///< in a question
    /// The usual one. It names what goes: a search may hide what was selected before it.
    static QVariantMap removalQuestion(const QStringList &names);
    QString shownTitle(const QVariantMap &record) const;
    bool m_loaded = false;
    std::optional<QStringList> m_touched;

private:
    RecordKind m_kind;
    QVariantMap m_where{m_kind.where};
    Selection m_selection{this};
    std::function<bool(const QString &)> m_hasPermission;
    QString m_picturesFolder;
    bool m_loading = false;
    QString m_error;
};

/// How the records of a table are saved and deleted, wherever the rows are that views show.
template <class Record> class TableList : public RecordList
{
public:
    TableList(const Repository<Record> &repository, const RecordKind &kind) : RecordList(kind), m_repository(repository) {}

    QCoro::Task<QVariantMap> saveChanges(QVariantMap values, QVariantMap loaded) override
    {
        const QPointer self = this;
        const Record record = permitted(fromJson<Record>(Json::fromVariant(values)));
        const bool isNew = record.id.isEmpty();
        std::optional<Record> before;
        if (!isNew && !loaded.isEmpty())
            before = fromJson<Record>(Json::fromVariant(loaded));
        const Record stored = co_await store(record, before, values);
        if (self) { // the screen may be gone; the save is not undone
            put(stored);
            if constexpr (requires { Record::replacesOthers; })
                this->load();
            isNew ? emit self->added({stored.id}) : emit self->edited({stored.id});
        }
        co_return toJson(stored).toVariant().toMap();
    }
    void planRemoval(const QStringList &ids) override { launch(doPlanRemoval(ids)); }
    void remove(const QStringList &ids) override { launch(doRemove(ids)); }
    const Repository<Record> &repository() const { return m_repository; }

protected:
    /// What the user may save of a record. Throws when that is nothing.
    virtual Record permitted(const Record &record) const
    {
        demand(canSave(record.id));
        return record;
    }
    /// Queues the saving of what differs from `loaded`, where that is known. A kind whose form gives more than the record takes
    /// that from `values`.
    virtual QFuture<Record> store(const Record &record, const std::optional<Record> &loaded, const QVariantMap &values)
    {
        Q_UNUSED(values)
        return loaded ? m_repository.saveChanges(record, *loaded) : m_repository.save(record);
    }
    /// Ends the planning, knowing which of the records other ones name.
    virtual void decideRemoval(const QList<Record> &records, const QSet<QString> &used)
    {
        if constexpr (
            requires { Record::inUseText; } && !requires { Record::inUseReason; }) {
            QList<Record> kept;
            std::copy_if(records.begin(), records.end(), std::back_inserter(kept),
                         [&](const Record &record) { return used.contains(record.id); });
            if (!kept.isEmpty()) {
                emit removeFailed(inUse(kept).message());
                return;
            }
        }
        emit removalPlanned(idsOf(records), removalQuestion(namesOf(records, records.size())));
    }
    /// The names of some records, and how many there are when these aren't all.
    QStringList namesOf(const QList<Record> &records, qsizetype count) const
    {
        QStringList names;
        for (const Record &record : records.first(std::min<qsizetype>(records.size(), mostNamed)))
            names.append(shownTitle(toJson(record).toVariant().toMap()));
        if (count > names.size())
            names.append(QStringLiteral("… (%1)").arg(count));
        return names;
    }
    static QStringList idsOf(const QList<Record> &records)
    {
        QStringList ids;
        for (const Record &record : records)
            ids.append(record.id);
        return ids;
    }
    virtual void put(const Record &record) = 0;    ///< shows a record that was added or has changed
    virtual void take(const QStringList &ids) = 0; ///< shows them no longer

    /// Deletes records amid a task that deletes others with them: all of it or nothing. `showRemoved` comes behind it.
    std::function<void(DatabaseService &)> removal(const QStringList &ids) const
    {
        this->demand(canDelete());
        return [ids, &repository = m_repository](DatabaseService &db) {
            for (const Record &record : readByIds<Record>(db, ids))
                repository.remove(db, record);
        };
    }
    void showRemoved(const QStringList &ids)
    {
        take(ids);
        emit removed(ids);
    }

    const Repository<Record> &m_repository;

private:
    QCoro::Task<> doPlanRemoval(QStringList ids)
    {
        static constexpr bool canBeUsed = requires { Record::usedBy; };
        QStringList used;
        if constexpr (canBeUsed) {
            const Outcome<QStringList> asked = co_await whileAlive(this, outcomeOf(m_repository.usedAmong(ids)));
            if (!asked.error.isEmpty()) {
                emit removeFailed(asked.error);
                co_return;
            }
            used = asked.value;
        }
        const QStringList read = canBeUsed ? ids : ids.first(std::min<qsizetype>(ids.size(), mostNamed));
        const Outcome<QList<Record>> records = co_await whileAlive(this, outcomeOf(m_repository.byIds(read)));
        if (!records.error.isEmpty())
            emit removeFailed(records.error);
        else if constexpr (canBeUsed)
            decideRemoval(records.value, QSet(used.begin(), used.end()));
        else
            emit removalPlanned(ids, removalQuestion(namesOf(records.value, ids.size())));
    }
    QCoro::Task<> doRemove(QStringList ids)
    {
        if (!canDelete()) {
            emit removeFailed(qtTrId("no permission"));
            co_return;
        }
        static constexpr qsizetype atOnce = 100; // a sale waits for these, not for thousands
        QStringList gone, changed, refusals;
        for (qsizetype begun = 0; begun < ids.size(); begun += atOnce) {
            const auto [removal, error] = co_await whileAlive(this, outcomeOf(m_repository.removeByIds(ids.mid(begun, atOnce))));
            for (const auto &[id, left] : removal.done) {
                if (left)
                    put(*left);
                (left ? changed : gone).append(id);
            }
            refusals += removal.refusals;
            if (!error.isEmpty()) {
                refusals.append(error);
                break;
            }
        }
        if (!gone.isEmpty())
            showRemoved(gone);
        if (!changed.isEmpty())
            emit edited(changed);
        refusals.removeDuplicates();
        if (!refusals.isEmpty())
            emit removeFailed(refusals.join(u'\n'));
    }
};

/// The list of a table that is small enough to be held whole.
template <class Record> class ListHolder : public RecordRows<Record, TableList<Record>>
{
    using Rows = RecordRows<Record, TableList<Record>>;

public:
    explicit ListHolder(const Repository<Record> &repository, const RecordKind &kind = {}) : Rows(repository, kind) {}

    void assign(const QList<Record> &fresh)
    {
        if (const QStringList gone = this->replaceRows(fresh); !gone.isEmpty())
            emit this->removed(gone);
    }

    void load() override { launch(doLoad()); }
    QVariantMap record(const QString &id) const override
    {
        if (id.isEmpty())
            return toJson(Record()).toVariant().toMap();
        const int row = this->find(id);
        return row < 0 ? QVariantMap() : toJson(this->m_rows[row]).toVariant().toMap();
    }
    QStringList ids() const override { return this->idsOf(this->m_rows); }

protected:
    void put(const Record &record) override { this->putRecord(record); }
    void take(const QStringList &ids) override { this->takeRecords(ids); }

private:
    QCoro::Task<> doLoad()
    {
        this->setLoading(true);
        const auto [rows, error] = co_await whileLatest(this, &m_readings, outcomeOf(reported(this->m_repository.all())));
        if (error.isEmpty()) {
            assign(rows);
            this->m_loaded = true;
        }
        this->setLoading(false, error);
    }

    int m_readings = 0;
};

/// The list of a table that holds one record, like the shop's own details. Without an id it gives that record, or while there
/// is none what a new one starts from.
template <class Record> class SingleRecord : public ListHolder<Record>
{
public:
    using ListHolder<Record>::ListHolder;
    QVariantMap record(const QString &id) const override
    {
        if (!this->loaded())
            return {};
        return ListHolder<Record>::record(id.isEmpty() && !this->rows().isEmpty() ? this->rows().first().id : id);
    }
};
