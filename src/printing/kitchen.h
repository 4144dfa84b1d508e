#pragma once
#include "records/document.h"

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
