#pragma once
#include "lists/pagedlist.h"
#include "lists/rowfigures.h"
#include "records/catalogue.h"

class Session;

/// The items of one view. To the fields they add what tiles and rows say of an item: `picture`, `price` with its `discount` and
/// `priceList` (the default one, or that of the only list that the view has), `unitName`, `groupTitle`, and the `stock` with its `totalCost` and
/// `totalSale` in the shop's own inventory, or in the one that the view names by `inventory`.
class ItemRows : public WithFigures<PagedRowsOf<Item>>
{
public:
    ItemRows(PagedList<Item> &list, Session &session);

    QHash<int, QByteArray> roleNames() const override;
    QVariant data(const QModelIndex &index, int role) const override;

protected:
    QVariant figureAt(int row) const override; ///< the stock; a service has none

private:
    bool isHidden(int role) const;
    enum OwnRole { Picture = Qt::UserRole - 100, SalePrice, SaleDiscount, PriceList, UnitName, GroupTitle, TotalCost, TotalSale };
    const ItemPrice &priceOf(const Item &item) const;
    QString inventory() const;

    Session &m_session;
    const int m_costRole;
    mutable QString m_inventory; ///< of the stock that is known
};
