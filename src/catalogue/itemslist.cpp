#include "catalogue/itemslist.h"
#include "base/background.h"
#include "catalogue/itemrows.h"
#include "session/session.h"

ItemsList::ItemsList(const RecordKind &kind, Session &session)
    : PagedList(session.repository<ItemsRepository>(), kind), m_session(session), m_items(session.repository<ItemsRepository>())
{
    connect(&session, &Session::settingsChanged, this, &ItemsList::renewStart);
}

void ItemsList::setGroupForNew(const QString &id)
{
    if (m_groupForNew == id)
        return;
    m_groupForNew = id;
    emit groupForNewChanged();
    renewStart();
}

RowsQuery ItemsList::query(const QVariantMap &where, const QString &searchText) const
{
    auto query = fromJson<ItemQuery>(Json::fromVariant(where));
    query.searchText = searchText;
    return {itemWhere(query)};
}

PagedRowsOf<Item> *ItemsList::makeRows() { return new ItemRows(*this, m_session); }

bool ItemsList::provide(const QStringList &ids)
{
    const bool isReady = !ids.contains(QString()) || !m_new.isEmpty();
    if (!isReady)
        launch(doRenewStart());
    return PagedList::provide(ids) && isReady;
}

void ItemsList::renew()
{
    load();
    renewStart();
}

void ItemsList::renewStart()
{
    if (!m_new.isEmpty()) // else nobody has asked yet
        launch(doRenewStart());
}

QCoro::Task<> ItemsList::doRenewStart()
{
    const QPointer self = this;
    const int renewal = ++m_renewals;
    const ItemFormDefaults defaults = m_session.userPrefs().state().itemFormDefaults;
    const QFuture<Item> making = m_items.worker().runOnDatabaseWorker([defaults, group = m_groupForNew](DatabaseService &db) { return makeNewItem(db, defaults, group); });
    const Item start = co_await making;
    if (!self || renewal != m_renewals)
        co_return;
    m_new = toJson(start).toVariant().toMap();
    emit loadingChanged();
}

/// The pictures with copies in the shop's folder in place of those that were picked elsewhere. Copies all or none.
static QStringList withOwnPictures(QStringList pictures, const QStringList &known, const QString &folder)
{
    QStringList copies;
    try {
        for (QString &picture : pictures) {
            if (known.contains(picture) || picture.startsWith(QLatin1String("http")))
                continue;
            picture = savePictureToPosFolder(picture, folder);
            copies.append(picture);
        }
    } catch (...) {
        for (const QString &copy : std::as_const(copies))
            deletePicture(copy, folder);
        throw;
    }
    return pictures;
}

QCoro::Task<QVariantMap> ItemsList::saveChanges(QVariantMap values, QVariantMap loaded)
{
    const QPointer self = this;
    Item item = fromJson<Item>(Json::fromVariant(values));
    const bool isNew = item.id.isEmpty();
    demand(canSave(item.id));
    std::optional<Item> before;
    if (!isNew && !loaded.isEmpty())
        before = fromJson<Item>(Json::fromVariant(loaded));
    const PriceRights rights{isAllowed(QStringLiteral("canEditItemCost")), isAllowed(QStringLiteral("canEditSalePrices")), isAllowed(QStringLiteral("canAddSalePrices"))};
    const ItemsRepository &items = m_items;
    const QString folder = picturesFolder();

    const QStringList known = before ? before->media : QStringList(), picked = item.media;
    const QFuture<QStringList> copying = runOn(*QThreadPool::globalInstance(), [=] { return withOwnPictures(picked, known, folder); });
    item.media = co_await copying;
    const QFuture<Item> saving = items.save(item, before, rights);
    std::optional<Item> stored;
    std::exception_ptr failure;
    try {
        stored = co_await saving;
    } catch (...) {
        failure = std::current_exception();
    }
    QStringList unused = stored ? known : item.media;
    unused.removeIf([&](const QString &picture) { return stored ? stored->media.contains(picture) : picked.contains(picture); });
    runOn(*QThreadPool::globalInstance(), [unused, folder] {
        for (const QString &picture : unused)
            deletePicture(picture, folder);
    });
    if (failure)
        std::rethrow_exception(failure);
    if (self) { // the screen may be gone; the save is not undone
        m_session.setPreference(QStringLiteral("itemFormDefaults"), toJson(formDefaultsOf(*stored, m_session.userPrefs().state().itemFormDefaults)).toVariant());
        if (isNew)
            m_groupForNew = stored->group ? stored->group->id : QString();
        renewStart();
        put(*stored);
        isNew ? emit added(stored->id) : emit edited(stored->id);
    }
    co_return toJson(*stored).toVariant().toMap();
}

QCoro::Task<> ItemsList::doRestore(QStringList ids)
{
    const QPointer self = this;
    QString error;
    try {
        demand(canDelete());
        const QFuture<QList<Item>> restoring = m_items.setDeleted(ids, false);
        co_await restoring;
    } catch (const std::exception &e) {
        error = messageOf(e);
    }
    if (!self)
        co_return;
    if (error.isEmpty())
        refresh(ids);
    else
        emit removeFailed(error);
}
