#pragma once
#include "records/document.h"

class DatabaseService;

// Which lines of a sale the kitchen hears of, and where.

/// What has changed since the kitchen saw the stored sale: more of an item as a positive line, less of it as a negative one. What
/// has other notes now is cancelled and ordered anew.
Document kitchenChanges(const Document &stored, const Document &edited);

struct KitchenOrder
{
    PrintStation station;
    Document sale; ///< with the station's lines alone
};
/// Each line goes to the stations that its item names. Those whose item names none go to the shop's own station, if it takes
/// kitchen tickets.
QList<KitchenOrder> kitchenOrders(const Document &sale, const std::optional<PrintStation> &shopStation);

// An order is stored until the queue of its station has taken it: neither a printer that fails nor a power cut may lose it.

/// What a station still has to hear of a sale. Nothing, where all of it was cancelled meanwhile: then it has no lines.
struct WaitingOrder : KitchenOrder
{
    QStringList ids; ///< of the orders that it joins
};
void storeKitchenOrders(DatabaseService &db, const QList<KitchenOrder> &orders);
QList<WaitingOrder> readKitchenOrders(DatabaseService &db);
void deleteKitchenOrders(DatabaseService &db, const QStringList &ids);
