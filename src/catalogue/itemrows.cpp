#include "catalogue/itemrows.h"
#include "ledger/stock.h"
#include "session/recordlists.h"

ItemRows::ItemRows(PagedList<Item> &list, Session &session) : PagedRowsOf(list), m_session(session)
{
    connect(&session, &Session::settingsChanged, this, [this] { renewStock(); });
    if (const RecordList *documents = session.lists().list(QStringLiteral("documents")))
        for (const auto change : {&RecordList::added, &RecordList::edited, &RecordList::removed})
            connect(documents, change, this, [this] { renewStock(); });
}

QHash<int, QByteArray> ItemRows::roleNames() const
{
    QHash<int, QByteArray> names = PagedRowsOf::roleNames();
    names.insert({{Picture, "picture"},
                  {SalePrice, "price"},
                  {SaleDiscount, "discount"},
                  {PriceList, "priceList"},
                  {UnitName, "unitName"},
                  {GroupTitle, "groupTitle"},
                  {Stock, "stock"},
                  {TotalCost, "totalCost"},
                  {TotalSale, "totalSale"}});
    return names;
}

QVariant ItemRows::data(const QModelIndex &index, int role) const
{
    if (role < Picture || role > TotalSale || !checkIndex(index, CheckIndexOption::IndexIsValid))
        return PagedRowsOf::data(index, role);
    const Item &item = rows()[index.row()];
    const ItemPrice &price = priceOf(item);
    switch (OwnRole(role)) {
    case Picture: return item.media.value(0);
    case SalePrice: return price.value;
    case SaleDiscount: return price.discount ? toJson(*price.discount).toVariant() : QVariant();
    case PriceList: return price.price.name;
    case UnitName: return item.unit ? item.unit->name : QString();
    case GroupTitle: return item.group ? item.group->title : QString();
    default: break;
    }
    const QVariant stock = stockOf(item);
    if (role == Stock || !stock.isValid())
        return stock;
    return toAmount(stock.toDouble() * (role == TotalCost ? item.costPrice : priceAfterDiscount(price.value, price.discount)));
}

const ItemPrice &ItemRows::priceOf(const Item &item) const
{
    const QStringList lists = m_where.value(QStringLiteral("priceLists")).toStringList();
    if (lists.size() == 1)
        for (const ItemPrice &price : item.salePriceList)
            if (price.price.id == lists.first() && !price.deletedAt.isValid())
                return price;
    return item.defaultSalePrice;
}

QString ItemRows::inventory() const { return m_where.value(QStringLiteral("inventory"), m_session.settings().defaultInventory).toString(); }

QVariant ItemRows::stockOf(const Item &item) const
{
    if (item.isService)
        return {};
    const bool isKnown = m_inventory == inventory();
    if (!isKnown || !m_current.contains(item.id)) {
        m_unread.insert(item.id);
        if (!std::exchange(m_isReading, true)) // later, so that all rows which appear together are read together
            QMetaObject::invokeMethod(
                const_cast<ItemRows *>(this), [self = const_cast<ItemRows *>(this)] { launch(self->readStock()); }, Qt::QueuedConnection);
    }
    const auto stock = m_stock.constFind(item.id);
    return isKnown && stock != m_stock.constEnd() ? QVariant(*stock) : QVariant(); // what was known stays until the new figure is there
}

/// Makes the views ask again, each for what it shows.
void ItemRows::renewStock()
{
    m_current.clear();
    showStock();
}

void ItemRows::showStock()
{
    if (const int count = rowCount())
        emit dataChanged(index(0), index(count - 1), {Stock, TotalCost, TotalSale});
}

QCoro::Task<> ItemRows::readStock()
{
    const QPointer self = this;
    while (!m_unread.isEmpty()) {
        const QStringList ids = std::exchange(m_unread, {}).values();
        const QString place = inventory();
        if (m_inventory != place) {
            m_inventory = place;
            m_stock.clear();
            m_current.clear();
        }
        for (const QString &id : ids)
            m_current.insert(id); // whatever moves from now on takes it out again
        const QFuture<QHash<QString, double>> reading =
            m_session.worker().readOnDatabaseWorker([=](DatabaseService &db) { return ::readStock(db, place, ids); }, this);
        QHash<QString, double> stock;
        try {
            stock = co_await reading;
        } catch (const GivenUp &) {
            co_return;
        } catch (const std::exception &e) {
            reportError(e);
            if (self) {
                m_isReading = false;
                m_current.clear(); // whoever asks next tries again
            }
            co_return;
        }
        if (!self)
            co_return;
        if (m_inventory != place)
            continue;
        for (const QString &id : ids)
            m_stock.insert(id, stock.value(id));
        showStock();
    }
    m_isReading = false;
}
