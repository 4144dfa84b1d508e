#include "catalogue/items/itemslist.h"
#include "base/outcome.h"
#include "catalogue/groups/itemgroupslist.h"
#include "catalogue/items/itemrows.h"
#include "session/session.h"
#include "ui/messages.h"
#include "upkeep/userprefs.h"

QVariantMap visibleItem(const Session &session, QVariantMap item)
{
    if (!session.hasPermission(PermissionKey::canShowCostPrices))
        item.remove(QStringLiteral("costPrice"));
    return item;
}

PriceRights priceRights(const Session &session)
{
    return {session.hasPermission(PermissionKey::canEditItemCost) && session.hasPermission(PermissionKey::canShowCostPrices),
            session.hasPermission(PermissionKey::canEditSalePrices), session.hasPermission(PermissionKey::canAddSalePrices)};
}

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

QVariantMap ItemsList::proposalsFor(const QVariantMap &item) const
{
    const auto &groups = ItemGroupsList::of(m_session);
    if (groups.openId().isEmpty() || !item.value("group").toMap().isEmpty())
        return {};
    return {{"group", groups.record(groups.openId())}};
}

bool ItemsList::provide(const QStringList &ids)
{
    const bool isReady = !ids.contains(QString()) || !m_new.isEmpty();
    if (!isReady)
        launch(doRenewStart());
    return PagedList::provide(ids) && isReady;
}

void ItemsList::load()
{
    PagedList::load();
    renewStart();
}

void ItemsList::renewStart()
{
    if (!m_new.isEmpty()) // else nobody has asked yet
        launch(doRenewStart());
}

QCoro::Task<> ItemsList::doRenewStart()
{
    const ItemFormDefaults defaults = m_session.userPrefs().state().itemFormDefaults;
    const Item start = co_await whileLatest(this, &m_renewals,
                                            m_items.worker().runOnDatabaseWorker([defaults, group = m_groupForNew](DatabaseService &db) {
                                                return makeNewItem(db, defaults, group);
                                            }));
    m_new = toJson(start).toVariant().toMap();
    emit loadingChanged();
}

QCoro::Task<QVariantMap> ItemsList::saveChanges(QVariantMap values, QVariantMap loaded)
{
    const QPointer self = this;
    const Item item = fromJson<Item>(Json::fromVariant(values));
    const bool isNew = item.id.isEmpty();
    demand(canSave(item.id));
    std::optional<Item> before;
    if (!isNew && !loaded.isEmpty())
        before = fromJson<Item>(Json::fromVariant(loaded));
    const Item stored = co_await m_items.save(item, before, priceRights(m_session));
    if (self) { // the screen may be gone; the save is not undone
        m_session.setPreference(QStringLiteral("itemFormDefaults"),
                                toJson(formDefaultsOf(stored, m_session.userPrefs().state().itemFormDefaults)).toVariant());
        put(stored);
        isNew ? emit added({stored.id}) : emit edited({stored.id});
        if (!m_new.isEmpty())
            co_await outcomeOf(doRenewStart()); // the item is saved in any case
    }
    const QVariantMap saved = toJson(stored).toVariant().toMap();
    co_return self ? visibleItem(m_session, saved) : saved;
}

void ItemsList::remove(const QStringList &ids) { perform(setDeleted(ids, true)); }
void ItemsList::restore(const QStringList &ids) { perform(setDeleted(ids, false)); }

QCoro::Task<> ItemsList::setDeleted(QStringList ids, bool deleted)
{
    demand(canDelete());
    co_await whileAlive(this, m_items.setDeleted(ids, deleted));
    refresh(ids);
}
