#pragma once
#include "base/flow.h"
#include "data/repository.h"
#include "lists/recordkind.h"
#include "lists/selection.h"
#include <QAbstractListModel>
#include <QCoroFuture>
#include <QCoroTask>
#include <QPointer>
#include <QSet>
#include <functional>
#include <qqmlintegration.h>

/// What QML knows of every list of records; `ListHolder` adds the kind. Roles are the keys of the record's fields.
class RecordList : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("made in C++")
    Q_PROPERTY(bool loading READ loading NOTIFY loadingChanged)
    Q_PROPERTY(bool loaded READ loaded NOTIFY loadingChanged)
    Q_PROPERTY(int count READ count NOTIFY countChanged)
    Q_PROPERTY(QString error READ error NOTIFY loadingChanged)
    Q_PROPERTY(RecordKind kind READ kind CONSTANT)
    Q_PROPERTY(Selection *selection READ selection CONSTANT)
    Q_PROPERTY(QString viewType READ viewType WRITE setViewType NOTIFY viewTypeChanged)
    Q_PROPERTY(QVariantMap where READ where WRITE setWhere NOTIFY whereChanged)
    Q_PROPERTY(bool canAdd READ canAdd NOTIFY rightsChanged)
    Q_PROPERTY(bool canAddWhilePicking READ canAddWhilePicking NOTIFY rightsChanged)
    Q_PROPERTY(bool canEdit READ canEdit NOTIFY rightsChanged)
    Q_PROPERTY(bool canDelete READ canDelete NOTIFY rightsChanged)
public:
    explicit RecordList(const RecordKind &kind = {}, QObject *parent = nullptr);

    const RecordKind &kind() const { return m_kind; }
    Selection *selection() { return &m_selection; } ///< that of the kind's own page, kept while the user is elsewhere
    QString viewType() const { return m_kind.viewType; }
    void setViewType(const QString &viewType);
    QVariantMap where() const { return m_kind.where; } ///< values of the records that views show, as the user's filters have them
    void setWhere(const QVariantMap &where);
    /// Asked for the kind's right by every control, and again before every change. Whoever sets it emits `rightsChanged`.
    void setPermissionCheck(std::function<bool(const QString &right)> hasPermission) { m_hasPermission = std::move(hasPermission); }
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
    int count() const { return rowCount({}); }
    QString error() const { return m_error; } ///< why the last loading failed

    /// Reads all rows again.
    Q_INVOKABLE virtual void load() = 0;
    /// A record as a map, empty when there is none with the id; without an id the record that a new one starts from.
    Q_INVOKABLE virtual QVariantMap record(const QString &id) const = 0;
    /// What a record is called; a translation key where the kind has those.
    Q_INVOKABLE QString titleOf(const QVariantMap &record) const
    {
        return m_kind.titleOf([&](const QString &field) { return record.value(field); });
    }
    /// Adds or changes a record given as a map. The result is the record as stored, or an exception.
    virtual QCoro::Task<QVariantMap> save(QVariantMap values) = 0;
    /// Finds out what `remove` would do and asks for a yes by `removalPlanned`, or says by `removeFailed` why it can't be.
    Q_INVOKABLE virtual void planRemoval(const QStringList &ids) = 0;
    /// Deletes one after the other and goes on after a refusal. At the end `removeFailed` gives the refusals, each on a line.
    /// A record that stays in another form, such as a user in use who is deactivated, is reported by `edited`.
    Q_INVOKABLE virtual void remove(const QStringList &ids) = 0;
    Q_INVOKABLE virtual QStringList ids() const = 0;

signals:
    void loadingChanged();
    void countChanged();
    void viewTypeChanged();
    void whereChanged();
    void added(const QString &id);
    void edited(const QString &id);
    void removed(const QString &id);
    void removalPlanned(const QStringList &ids, const QVariantMap &question); ///< for `Messages.ask`; empty where the usual one does
    void removeFailed(const QString &reasons);
    void rightsChanged();

protected:
    void setLoading(bool loading, const QString &error = {});
    bool isAllowed(const QString &right) const { return !m_hasPermission || m_hasPermission(right); }
    static void demand(bool permission); ///< throws when it is missing
    bool m_loaded = false;

private:
    RecordKind m_kind;
    Selection m_selection{this};
    std::function<bool(const QString &)> m_hasPermission;
    QString m_picturesFolder;
    bool m_loading = false;
    QString m_error;
};

template <class Record>
class ListHolder : public RecordList
{
public:
    explicit ListHolder(const Repository<Record> &repository, const RecordKind &kind = {}, QObject *parent = nullptr)
        : RecordList(kind, parent), m_repository(repository) {}

    const QList<Record> &rows() const { return m_rows; }
    /// Takes new rows and touches only what differs, so that a view keeps its place.
    void assign(const QList<Record> &fresh);

    int rowCount(const QModelIndex &parent = {}) const override { return parent.isValid() ? 0 : int(m_rows.size()); }
    QHash<int, QByteArray> roleNames() const override
    {
        QHash<int, QByteArray> names;
        int role = Qt::UserRole;
        forEachField<Record>([&](const auto &field) { names.insert(role++, field.key); });
        return names;
    }
    QVariant data(const QModelIndex &index, int role) const override
    {
        QVariant value;
        if (!checkIndex(index, CheckIndexOption::IndexIsValid))
            return value;
        const Record &row = m_rows[index.row()];
        int current = Qt::UserRole;
        forEachField<Record>([&](const auto &field) {
            if (current++ == role)
                value = valueToJson(row.*field.member).toVariant();
        });
        return value;
    }

    void load() override { launch(doLoad()); }
    QVariantMap record(const QString &id) const override
    {
        if (id.isEmpty())
            return toJson(Record()).toVariant().toMap();
        const int row = find(id);
        return row < 0 ? QVariantMap() : toJson(m_rows[row]).toVariant().toMap();
    }
    QCoro::Task<QVariantMap> save(QVariantMap values) override
    {
        const QPointer self = this;
        const Record record = permitted(fromJson<Record>(Json::fromVariant(values)));
        const bool isNew = record.id.isEmpty();
        const QFuture<Record> saving = store(record, values);
        const Record stored = co_await saving;
        if (self) { // the screen may be gone; the save is not undone
            put(stored);
            if constexpr (requires { Record::replacesOthers; })
                load();
            isNew ? emit self->added(stored.id) : emit self->edited(stored.id);
        }
        co_return toJson(stored).toVariant().toMap();
    }
    void planRemoval(const QStringList &ids) override
    {
        if constexpr (requires { Record::usedBy; })
            launch(doPlanRemoval(ids));
        else
            emit removalPlanned(ids, {});
    }
    void remove(const QStringList &ids) override { launch(doRemove(ids)); }
    QStringList ids() const override { return idsOf(m_rows); }

protected:
    /// What the user may save of a record. Throws when that is nothing.
    virtual Record permitted(const Record &record) const
    {
        demand(canSave(record.id));
        return record;
    }
    /// Queues the saving. A kind whose form gives more than the record takes that from `values`.
    virtual QFuture<Record> store(const Record &record, const QVariantMap &values)
    {
        Q_UNUSED(values)
        return m_repository.save(record);
    }
    /// Ends the planning, knowing which of the records other ones name.
    virtual void decideRemoval(const QList<Record> &records, const QSet<QString> &used)
    {
        if constexpr (requires { Record::inUseText; } && !requires { Record::inUseReason; }) {
            QList<Record> kept;
            std::copy_if(records.begin(), records.end(), std::back_inserter(kept), [&](const Record &record) { return used.contains(record.id); });
            if (!kept.isEmpty()) {
                emit removeFailed(inUse(kept).message());
                return;
            }
        }
        emit removalPlanned(idsOf(records), {});
    }
    static QStringList idsOf(const QList<Record> &records)
    {
        QStringList ids;
        for (const Record &record : records)
            ids.append(record.id);
        return ids;
    }

private:
    QCoro::Task<> doPlanRemoval(QStringList ids)
    {
        const QPointer self = this;
        const QFuture<QStringList> asking = m_repository.usedAmong(ids);
        QStringList used;
        QString error;
        try {
            used = co_await asking;
        } catch (const std::exception &e) {
            error = messageOf(e);
        }
        if (!self)
            co_return;
        if (!error.isEmpty()) {
            emit removeFailed(error);
            co_return;
        }
        QList<Record> records;
        for (const QString &id : ids)
            if (const int row = find(id); row >= 0)
                records.append(m_rows[row]);
        decideRemoval(records, QSet(used.begin(), used.end()));
    }
    QCoro::Task<> doLoad()
    {
        const QPointer self = this;
        const int request = ++m_request;
        setLoading(true);
        QList<Record> rows;
        QString error;
        try {
            rows = co_await m_repository.all();
        } catch (const std::exception &e) {
            reportError(e);
            error = messageOf(e);
        }
        if (!self || request != m_request)
            co_return;
        if (error.isEmpty()) {
            assign(rows);
            m_loaded = true;
        }
        setLoading(false, error);
    }
    QCoro::Task<> doRemove(QStringList ids)
    {
        const QPointer self = this;
        QStringList reasons;
        for (const QString &id : ids) {
            const int row = find(id);
            if (row < 0)
                continue;
            const Record record = m_rows[row];
            std::optional<Record> left;
            QString error;
            try {
                demand(canDelete());
                left = co_await m_repository.remove(record);
            } catch (const std::exception &e) {
                error = messageOf(e);
            }
            if (!self)
                co_return;
            if (!error.isEmpty()) {
                if (!reasons.contains(error))
                    reasons.append(error);
            } else if (left) {
                put(*left);
                emit edited(id);
            } else {
                take(id);
                emit removed(id);
            }
        }
        if (!reasons.isEmpty())
            emit removeFailed(reasons.join(u'\n'));
    }

    int find(const QString &id, int from = 0) const
    {
        const auto it = std::find_if(m_rows.begin() + from, m_rows.end(), [&](const Record &row) { return row.id == id; });
        return it == m_rows.end() ? -1 : int(it - m_rows.begin());
    }
    void put(const Record &record)
    {
        const int row = find(record.id);
        if (row >= 0) {
            m_rows[row] = record;
            emit dataChanged(index(row), index(row));
        } else {
            beginInsertRows({}, int(m_rows.size()), int(m_rows.size()));
            m_rows.append(record);
            endInsertRows();
        }
    }
    void take(const QString &id)
    {
        const int row = find(id);
        if (row < 0)
            return;
        beginRemoveRows({}, row, row);
        m_rows.removeAt(row);
        endRemoveRows();
    }

    const Repository<Record> &m_repository;
    QList<Record> m_rows;
    int m_request = 0;
};

template <class Record>
void ListHolder<Record>::assign(const QList<Record> &fresh)
{
    if (m_rows.isEmpty()) { // the first rows come at once
        if (fresh.isEmpty())
            return;
        beginInsertRows({}, 0, int(fresh.size()) - 1);
        m_rows = fresh;
        endInsertRows();
        return;
    }
    QSet<QString> kept;
    for (const Record &row : fresh)
        kept.insert(row.id);
    for (int i = int(m_rows.size()); i-- > 0;) {
        if (kept.contains(m_rows[i].id))
            continue;
        beginRemoveRows({}, i, i);
        m_rows.removeAt(i);
        endRemoveRows();
    }
    for (int i = 0; i < fresh.size(); ++i) {
        const int old = i < m_rows.size() && m_rows[i].id == fresh[i].id ? i : find(fresh[i].id, i);
        if (old < 0) {
            beginInsertRows({}, i, i);
            m_rows.insert(i, fresh[i]);
            endInsertRows();
            continue;
        }
        if (old > i) {
            beginMoveRows({}, old, old, {}, i);
            m_rows.move(old, i);
            endMoveRows();
        }
        if (!(m_rows[i] == fresh[i])) {
            m_rows[i] = fresh[i];
            emit dataChanged(index(i), index(i));
        }
    }
}

/// The list of a table that holds one record, like the shop's own details. Without an id it gives that record, or while there
/// is none what a new one starts from.
template <class Record>
class SingleRecord : public ListHolder<Record>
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
