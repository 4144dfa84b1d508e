#include "catalogue/items/itemrows.h"
#include "ledger/stock.h"
#include "session/recordlists.h"

ItemRows::ItemRows(PagedList<Item> &list, Session &session)
    : WithFigures(list), m_session(session), m_costRole(WithFigures::roleNames().key("costPrice"))
{
    showFigures("stock", new RowFigures(list, "canShowQuantities", [this](const QStringList &ids) {
                    return m_session.worker().readOnDatabaseWorker(
                        [place = inventory(), ids](DatabaseService &db) { return readStock(db, place, ids); }, this);
                }));
    connect(&session, &Session::settingsChanged, figures(), qOverload<>(&RowFigures::renew));
    if (const RecordList *documents = session.lists().list(QStringLiteral("documents")))
        figures()->follow(*documents);
    connect(figures(), &RowFigures::changed, this, [this] {
        if (const int count = rowCount())
            emit dataChanged(index(0), index(count - 1), {TotalCost, TotalSale});
    });
}

QHash<int, QByteArray> ItemRows::roleNames() const
{
    QHash<int, QByteArray> names = WithFigures::roleNames();
    names.insert({{Picture, "picture"},
                  {SalePrice, "price"},
                  {SaleDiscount, "discount"},
                  {PriceList, "priceList"},
                  {UnitName, "unitName"},
                  {GroupTitle, "groupTitle"},
                  {TotalCost, "totalCost"},
                  {TotalSale, "totalSale"}});
    return names;
}

bool ItemRows::isHidden(int role) const
{
    return (role == m_costRole || role == TotalCost) && !m_session.hasPermission(PermissionKey::canShowCostPrices);
}

QVariant ItemRows::data(const QModelIndex &index, int role) const
{
    if (isHidden(role))
        return {};
    if (role < Picture || role > TotalSale || !checkIndex(index, CheckIndexOption::IndexIsValid))
        return WithFigures::data(index, role);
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
    const QVariant stock = figureAt(index.row());
    const double each = role == TotalCost ? item.costPrice : priceAfterDiscount(price.value, price.discount);
    return stock.isValid() ? toAmount(stock.toDouble() * each) : QVariant();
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

QVariant ItemRows::figureAt(int row) const
{
    if (rows()[row].isService)
        return {};
    if (const QString place = inventory(); m_inventory != place) {
        m_inventory = place;
        figures()->forget();
    }
    return WithFigures::figureAt(row);
}
