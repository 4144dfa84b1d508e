#pragma once
#include "records/document.h"

/// Whether a label from a scale says neither how much there is nor what it comes to.
inline bool isEmptyLabel(const WeighedItem &item)
{
    return (item.quantity || item.totalPrice) && item.quantity.value_or(0) <= 0 && item.totalPrice.value_or(0) <= 0;
}

/// What an item becomes on a document. A label from a scale tells how much there is, what it comes to, or both.
inline Line lineFromItem(const WeighedItem &item, const DocumentRules &rules, const Inventory &inventory)
{
    Line line;
    line.itemId = item.id;
    line.name = item.name;
    line.costPrice = item.costPrice;
    line.inventory = inventory;
    line.item = Item(item);
    const double total = item.totalPrice.value_or(0), asked = item.defaultSalePrice.value;
    line.quantity = item.quantity ? *item.quantity : total > 0 && asked > 0 ? total / asked : rules.newQuantity;
    if (rules.changesCosts()) {
        ItemPrice cost;
        cost.value = item.costPrice;
        line.price = cost;
    } else if (rules.isSaleOrReturn()) {
        ItemPrice price = item.defaultSalePrice;
        if (total > 0) {
            price.discount = {};                                    // the customer pays what the label says
            if (line.quantity > 0 && (item.quantity || asked <= 0)) // without a quantity and a price, one piece at what the label says
                price.value = total / line.quantity;
        }
        line.price = price;
    }
    return line;
}
