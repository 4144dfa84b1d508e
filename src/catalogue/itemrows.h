#pragma once
#include "lists/pagedlist.h"
#include "records/catalogue.h"

class Session;

/// The items of one view. To the fields they add what tiles and rows say of an item: `picture`, `price` with its `discount` and
/// `priceList` (the default one, or that of the only list that the view has), `unitName`, `groupTitle`, and the `stock` with its `totalCost` and
/// `totalSale` in the shop's own inventory, or in the one that the view names by `inventory`. The stock is read for those that are asked for it, all together, and comes later.
class ItemRows : public PagedRowsOf<Item>
{
public:
    ItemRows(PagedList<Item> &list, Session &session);

    QHash<int, QByteArray> roleNames() const override;
    QVariant data(const QModelIndex &index, int role) const override;

private:
    bool isHidden(int role) const;
    enum OwnRole { Picture = Qt::UserRole - 100, SalePrice, SaleDiscount, PriceList, UnitName, GroupTitle, Stock, TotalCost, TotalSale };
    const ItemPrice &priceOf(const Item &item) const;
    QVariant stockOf(const Item &item) const;
    QString inventory() const;
    void renewStock();
    void showStock();
    QCoro::Task<> readStock();

    Session &m_session;
    const int m_costRole;
    QString m_inventory; ///< of the stock that is known
    QHash<QString, double> m_stock;
    mutable QSet<QString> m_unread; ///< items that a view has asked for
    QSet<QString> m_current;        ///< of those known, the ones that nothing has moved since
    mutable bool m_isReading = false;
};
