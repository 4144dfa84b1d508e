#pragma once
#include "base/json.h"
#include "records/catalogue.h"

/// An item of a file, and beside it what still has to be found in the shop, or made there.
struct FileItem
{
    Item item;
    QStringList told;       ///< the keys of what a table says; empty when the file says all
    QList<Json> priceLists; ///< of its prices; null for the shop's own
    Json group, unit, stations, taxes, media;
    bool hasCost = true; ///< else whoever has exported it may not know it
};

/// Takes what a file says of an item, or a table, which says less. Fails with what is wrong with it.
FileItem readFileItem(Json map, bool isOfTable);

/// Leaves an item only the price that it is sold for at first.
void keepDefaultPrice(FileItem &read);

/// A stored item with what a table says of it. That knows one price and not always all codes; the others stay.
Item withRow(const Item &stored, const Item &row, const QStringList &told);

/// Where a new picture of the shop goes. It is noted in `written`.
QString newPicture(const QString &folder, const QString &extension, QStringList &written);
/// Puts the pictures that lie in a file into the shop's folder, and names them in its item.
void unpackPictures(FileItem &read, const QString &folder, QStringList &written);
