#pragma once
#include "items/itemsrepository.h"
#include "lists/pagedlist.h"

class Session;

/// An item as screens get it: without its cost, where their user may not know that.
QVariantMap visibleItem(const Session &session, QVariantMap item);

PriceRights priceRights(const Session &session);

/// The items. A new one starts with the choices of the one that was saved last, and with a price in the shop's own price list.
class ItemsList : public PagedList<Item>
{
    Q_OBJECT
    Q_PROPERTY(QString groupForNew READ groupForNew WRITE setGroupForNew NOTIFY groupForNewChanged)
public:
    ItemsList(const RecordKind &kind, Session &session);

    QString groupForNew() const { return m_groupForNew; } ///< the id of the one that is open
    void setGroupForNew(const QString &id);

    /// `where` has the values of an `ItemQuery`.
    RowsQuery query(const QVariantMap &where, const QString &searchText) const override;
    QVariantMap record(const QString &id) const override { return id.isEmpty() ? m_new : visibleItem(m_session, PagedList::record(id)); }
    /// An item without a group joins the one that is open.
    QVariantMap proposalsFor(const QVariantMap &item) const override;
    /// Also when something that items name has changed.
    void load() override;
    bool provide(const QStringList &ids) override;
    /// Ends when `record` knows what the next new item starts with.
    QCoro::Task<QVariantMap> saveChanges(QVariantMap values, QVariantMap loaded) override;

    /// All at once: somebody may have chosen the whole catalogue.
    void remove(const QStringList &ids) override;
    Q_INVOKABLE void restore(const QStringList &ids); ///< takes back that they were deleted

signals:
    void groupForNewChanged();

protected:
    PagedRowsOf<Item> *makeRows() override;

private:
    QCoro::Task<> setDeleted(QStringList ids, bool deleted);
    void renewStart();
    QCoro::Task<> doRenewStart();

    Session &m_session;
    const ItemsRepository &m_items;
    QString m_groupForNew;
    QVariantMap m_new; ///< what a new item starts with; empty until it is known
    int m_renewals = 0;
};
