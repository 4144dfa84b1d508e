#include "printing/kitchen.h"
#include "data/readrecords.h"
#include <algorithm>

/// Lines of one item with the same notes count together.
static bool isSameOrder(const Line &a, const Line &b)
{
    const auto same = [](const KitchenNote &one, const KitchenNote &other) { return one.value == other.value; };
    return a.itemId == b.itemId && // in whichever order somebody has ticked them
           std::is_permutation(a.kitchenNotes.begin(), a.kitchenNotes.end(), b.kitchenNotes.begin(), b.kitchenNotes.end(), same);
}

static QList<Line> summedUp(const QList<Line> &lines)
{
    QList<Line> sums;
    for (const Line &line : lines) {
        const auto sum = std::find_if(sums.begin(), sums.end(), [&](const Line &other) { return isSameOrder(line, other); });
        if (sum == sums.end())
            sums.append(line);
        else
            sum->quantity += line.quantity;
    }
    return sums;
}

static Line times(Line line, double factor)
{
    line.quantity *= factor;
    return line;
}

Document kitchenChanges(const Document &stored, const Document &edited)
{
    QList<Line> ordered = summedUp(stored.lines);
    Document changes = edited;
    changes.lines.clear();
    const QList<Line> wanted = summedUp(edited.lines);
    const auto isWanted = [&](const Line &line) {
        return std::any_of(wanted.begin(), wanted.end(), [&](const Line &other) { return isSameOrder(line, other); });
    };
    const auto cancel = [&](auto concerns) {
        for (auto line = ordered.begin(); line != ordered.end();) {
            if (!isWanted(*line) && concerns(*line)) {
                changes.lines.append(times(*line, -1));
                line = ordered.erase(line);
            } else {
                ++line;
            }
        }
    };
    for (const Line &line : wanted) {
        cancel([&](const Line &old) { return old.itemId == line.itemId; });
        const auto before = std::find_if(ordered.begin(), ordered.end(), [&](const Line &other) { return isSameOrder(line, other); });
        Line change = line;
        change.quantity = roundTo3Decimals(line.quantity - (before == ordered.end() ? 0 : before->quantity));
        if (change.quantity != 0)
            changes.lines.append(change);
    }
    cancel([](const Line &) { return true; });
    return changes;
}

QList<KitchenOrder> kitchenOrders(const Document &sale, const std::optional<PrintStation> &shopStation)
{
    QList<KitchenOrder> orders;
    const auto add = [&](const PrintStation &station, const Line &line) {
        auto order = std::find_if(orders.begin(), orders.end(), [&](const KitchenOrder &other) { return other.station.id == station.id; });
        if (order == orders.end()) {
            order = orders.insert(orders.end(), {station, sale});
            order->sale.lines.clear();
        }
        order->sale.lines.append(line);
    };
    const bool takesRest = shopStation && shopStation->supportedTemplates.contains(PrintTemplate::KitchenTicket);
    for (const Line &line : sale.lines) {
        const QList<PrintStation> stations = line.item ? line.item->supportedPrintStations : QList<PrintStation>();
        for (const PrintStation &station : stations)
            add(station, line);
        if (stations.isEmpty() && takesRest)
            add(*shopStation, line);
    }
    return orders;
}

void storeKitchenOrders(DatabaseService &db, const QList<KitchenOrder> &orders)
{
    for (const KitchenOrder &order : orders) {
        Document sale = order.sale;
        for (Line &line : sale.lines)
            line.item = {}; // its pictures and prices are no matter for a kitchen
        db.execute("INSERT INTO KitchenTickets (id, documentId, printStationId, sale) VALUES (?, ?, ?, ?)", generateObjectId(), sale.id,
                   order.station.id, QString::fromUtf8(toJson(sale).toText()));
    }
}

QList<WaitingOrder> readKitchenOrders(DatabaseService &db)
{
    QList<WaitingOrder> orders;
    Statement row = db.selectWithArguments("SELECT id, printStationId, sale FROM KitchenTickets ORDER BY rowid");
    while (row.next()) {
        const QString stationId = row.text(1);
        Document sale;
        try {
            sale = fromJson<Document>(Json::parse(row.text(2).toUtf8()));
        } catch (const Failure &failure) {
            qWarning("Kitchen order left out: %s", failure.what());
            continue;
        }
        const auto same = std::find_if(orders.begin(), orders.end(), [&](const WaitingOrder &order) {
            return order.station.id == stationId && order.sale.id == sale.id;
        });
        if (same == orders.end()) {
            WaitingOrder order;
            order.station.id = stationId;
            order.sale = sale;
            order.ids = {row.text(0)};
            orders.append(order);
        } else {
            sale.lines = same->sale.lines + sale.lines;
            same->sale = sale;
            same->ids.append(row.text(0));
        }
    }
    for (WaitingOrder &order : orders) {
        order.sale.lines = summedUp(order.sale.lines);
        order.sale.lines.removeIf([](const Line &line) { return roundTo3Decimals(line.quantity) == 0; });
        if (const std::optional<PrintStation> station = readById<PrintStation>(db, order.station.id))
            order.station = *station;
        else
            order.sale.lines.clear(); // nobody works there any more
    }
    return orders;
}

void deleteKitchenOrders(DatabaseService &db, const QStringList &ids)
{
    for (const QString &id : ids)
        db.execute("DELETE FROM KitchenTickets WHERE id IS ?", id);
}
