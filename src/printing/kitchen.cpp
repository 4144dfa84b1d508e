#include "printing/kitchen.h"
#include <algorithm>

/// Lines of one item with the same notes count together.
static bool isSameOrder(const Line &a, const Line &b)
{
    const auto same = [](const KitchenNote &one, const KitchenNote &other) { return one.value == other.value; };
    return a.itemId == b.itemId &&
           std::equal(a.kitchenNotes.begin(), a.kitchenNotes.end(), b.kitchenNotes.begin(), b.kitchenNotes.end(), same);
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
