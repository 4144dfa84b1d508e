/*
 * Turns changes of sales into kitchen tickets and gathers these again for printing. A Waiter
 * compares a sale with the lines in KitchenOrders, writes one row in KitchenTickets for each
 * changed line and then remembers the new sum. readWaitingOrders() joins the tickets by station
 * and sale, leaving out what a station has taken. After printing, markTaken() notes the station on
 * the tickets, and deleteTaken() removes those that no order in its list still holds.
 */
#include "printing/kitchen.h"
#include "data/readrecords.h"
#include "ledger/documentsrepository.h"
#include <algorithm>

/// Lines that a ticket would say alike count together.
static bool isSameOrder(const Line &a, const Line &b)
{
    const auto same = [](const KitchenNote &one, const KitchenNote &other) { return one.value == other.value; };
    return a.itemId == b.itemId && a.name == b.name && // notes in whichever order somebody has ticked them
           std::is_permutation(a.kitchenNotes.begin(), a.kitchenNotes.end(), b.kitchenNotes.begin(), b.kitchenNotes.end(), same);
}

// Each sum stands where its first line stood and keeps that line's other fields.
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
    // Rounding has to come before the test for zero: 0.1 + 0.2 - 0.3 leaves a tiny remainder,
    // which would otherwise pass for a change.
    for (Line &sum : sums)
        sum.quantity = roundTo3Decimals(sum.quantity);
    sums.removeIf([](const Line &line) { return line.quantity == 0; });
    return sums;
}

static QList<Line> negative(QList<Line> lines)
{
    for (Line &line : lines)
        line.quantity *= -1;
    return lines;
}

QList<Line> kitchenChanges(const QList<Line> &told, const QList<Line> &wanted)
{
    // With 2 told and 3 wanted, 1 remains. If only a note differs, the lines don't add up: -1 with
    // the old note and +1 with the new one remain. Wanted lines come first, so items keep the
    // order of the sale, and those that were dropped from it follow.
    QList<Line> changes = summedUp(wanted + negative(told));
    QStringList items;
    for (const Line &change : std::as_const(changes))
        items.append(change.itemId);
    // The first place of an item brings its changes together, and false sorts before true, so its
    // cancellation comes before the new order. The places come from a separate list, which the
    // sorting doesn't disturb.
    const auto place = [&](const Line &change) { return std::pair(items.indexOf(change.itemId), change.quantity > 0); };
    std::stable_sort(changes.begin(), changes.end(), [&](const Line &a, const Line &b) { return place(a) < place(b); });
    return changes;
}

/// Where items are prepared now: at the stations that they name, else at the shop's own, if it takes kitchen tickets.
static QHash<QString, QStringList> readStations(DatabaseService &db, const QList<Line> &lines, const QString &shopStation)
{
    QStringList items;
    for (const Line &line : lines)
        items.append(line.itemId);
    QHash<QString, QStringList> stations;
    // Links to stations that no longer exist are passed over, so that such an item can still fall
    // to the shop's station.
    Statement row = db.selectWithArguments("SELECT itemId, printerId FROM ItemPrinters WHERE itemId IN (SELECT value FROM json_each(?))"
                                           " AND printerId IN (SELECT id FROM PrintStations)",
                                           items);
    while (row.next())
        stations[row.text(0)].append(row.text(1));
    if (db.selectWithArguments("SELECT 1 FROM PrintTemplates WHERE printStationId = ? AND template = ?", shopStation,
                               PrintTemplate::KitchenTicket)
            .next())
        for (const QString &item : std::as_const(items))
            if (!stations.contains(item))
                stations[item] = {shopStation};
    // An item that nobody prepares has no entry, which callers test for.
    return stations;
}

/// What the kitchens were told last of those documents that they have heard of.
static QHash<QString, QList<Line>> readTold(DatabaseService &db, const QStringList &ids)
{
    QHash<QString, QList<Line>> told;
    Statement row =
        db.selectWithArguments("SELECT documentId, lines FROM KitchenOrders WHERE documentId IN (SELECT value FROM json_each(?))", ids);
    while (row.next())
        readOrLeaveOut("KitchenOrders", row, [&] { valueFromJson("lines", Json::parse(row.text(1).toUtf8()), told[row.text(0)]); });
    return told;
}

/// What was paid, served or deleted before concerns no kitchen any more.
static QDateTime yesterday() { return QDateTime::currentDateTime().addDays(-1); }
/// Of a ticket, with that time as ?1: a printer that was off for days prints no old orders.
static constexpr char isOver[] = "EXISTS (SELECT 1 FROM Documents WHERE id = documentId AND coalesce(deletedAt, submittedAt) < ?1)";

// Expects the whole sum, as it replaces the earlier one. It also clears out old entries whose
// document is gone, or was deleted or submitted before yesterday. An open draft has neither time,
// so coalesce falls back to ?2, which passes the comparison and keeps the entry.
static void remember(DatabaseService &db, const QString &id, const QList<Line> &told)
{
    db.execute("INSERT OR REPLACE INTO KitchenOrders (documentId, lines) VALUES (?, ?)", id, QString::fromUtf8(valueToJson(told).toText()));
    // Ids begin with their time, so that this looks at a few old ones only.
    db.execute("DELETE FROM KitchenOrders WHERE documentId < ?1 AND NOT EXISTS (SELECT 1 FROM Documents WHERE id = documentId AND"
               " coalesce(deletedAt, submittedAt, ?2) >= ?2)",
               generateObjectId(yesterday()), yesterday());
}

/// The notes of the whole order are remembered with each line, as one under this id: whoever changes them, changes all lines.
static constexpr QLatin1String ofOrder("order");
static bool isOfOrder(const KitchenNote &note) { return note.id == ofOrder; }

// Works on copies of both arguments: the sale is stripped down, then reduced to its changes, and
// at last written into the tickets with one line each.
Waiter::Answer Waiter::tell(DatabaseService &db, Document sale, QList<Line> told) const
{
    const KitchenNote notes{{ofOrder}, QStringLiteral("notes: ") + sale.notes};
    for (Line &line : told) // older versions remembered the client, too, who changes nothing that is cooked
        line.kitchenNotes.removeIf([](const KitchenNote &note) { return isOfOrder(note) && note.value.startsWith(u"client: "); });
    // The first line speaks for all, since the notes are added to all of them at once. The present
    // notes are taken as already told and stored right away: the function may return before the
    // other remember(), and a later change of the notes would then go unnoticed.
    if (!told.isEmpty() && std::none_of(told[0].kitchenNotes.begin(), told[0].kitchenNotes.end(), &isOfOrder)) {
        for (Line &line : told) // by a version that didn't remember them
            line.kitchenNotes.append(notes);
        remember(db, sale.id, told);
    }
    for (Line &line : sale.lines) { // pictures and prices are no matter for a kitchen
        Line plain;
        plain.itemId = line.itemId;
        plain.name = line.name;
        plain.quantity = line.quantity;
        plain.kitchenNotes = line.kitchenNotes + QList{notes};
        line = plain;
    }
    sale.by = user;
    sale.lines = kitchenChanges(told, sale.lines);
    const bool isServed = sale.inventoryDate.isValid() && sale.inventoryDate < yesterday(); // as when it corrects an old one
    if (sale.lines.isEmpty() || isServed)
        return NothingNew;
    const QHash<QString, QStringList> stations = readStations(db, sale.lines, shopStation);
    // A copy, because the loop overwrites the lines of the sale for each ticket.
    const QList<Line> changes = sale.lines;
    // Grows only by what gets a ticket. An addition that no station takes is not remembered, so it
    // turns up as a change again next time, when there may be a station.
    QList<Line> now = told;
    for (const Line &change : changes)
        if (stations.contains(change.itemId) || change.quantity < 0) { // it may still wait for a station that is gone
            now.append(change);
            sale.lines = {change};
            db.execute("INSERT INTO KitchenTickets (id, documentId, sale) VALUES (?, ?, ?)", generateObjectId(), sale.id,
                       QString::fromUtf8(toJson(sale).toText()));
        }
    if (now.size() == told.size())
        return NobodyTakesIt;
    // Once 2 were told and -2 follows, the sum is an empty list, and tellAll() then passes over
    // the document while it is a draft.
    remember(db, sale.id, summedUp(now));
    return HasTickets;
}

Waiter::Answer Waiter::order(DatabaseService &db, const Document &sale) const
{
    // A sale that was never told has an empty list here, so all of its lines count as new.
    return hasKitchens && sale.type == DocumentType::Sale ? tell(db, sale, readTold(db, {sale.id}).value(sale.id)) : NothingNew;
}

void Waiter::passOn(DatabaseService &db, const QStringList &ids, const QString &successor)
{
    QList<Line> told;
    // The successor's own lines are read as well, because remember() replaces them: 2 from an old
    // document and 1 of its own become 3.
    for (const QList<Line> &lines : readTold(db, ids + QStringList{successor}))
        told += lines;
    if (told.isEmpty())
        return;
    // Goes before remember(), so that a successor that is itself among the ids keeps its new
    // entry.
    db.execute("DELETE FROM KitchenOrders WHERE documentId IN (SELECT value FROM json_each(?))", ids);
    remember(db, successor, summedUp(told));
}

Waiter::Answer Waiter::tellAll(DatabaseService &db, const QStringList &ids, bool isOver) const
{
    Answer answer = NothingNew;
    // Documents without an entry drop out here, and without kitchens that is all of them.
    const QHash<QString, QList<Line>> told = hasKitchens ? readTold(db, ids) : QHash<QString, QList<Line>>();
    for (Document &sale : readDocuments(db, told.keys())) {
        const bool isPaid = sale.submittedAt.isValid();
        if (isPaid ? sale.submittedAt < yesterday() : told[sale.id].isEmpty())
            continue;
        // With no lines wanted, tell() finds everything that was told to be too much and cancels
        // it.
        if (isOver || sale.deletedAt.isValid())
            sale.lines.clear();
        // The answers are declared in rising order, so one document with tickets decides the
        // result.
        answer = std::max(answer, tell(db, sale, told[sale.id]));
    }
    return answer;
}

QList<WaitingOrder> readWaitingOrders(DatabaseService &db, const QString &shopStation, const QList<WaitingOrder> &taken)
{
    struct Ticket
    {
        QString id;
        Document sale;
        QStringList takenBy;
    };
    QList<Ticket> tickets;
    QList<Line> lines;
    // In the order of writing, so that the sale of the latest ticket prevails when they are
    // joined.
    static const QByteArray sql = QByteArray("SELECT id, sale, takenBy FROM KitchenTickets WHERE NOT ") + isOver + " ORDER BY rowid";
    for (Statement row = db.selectWithArguments(sql, yesterday()); row.next();)
        try {
            Ticket ticket{row.text(0), fromJson<Document>(Json::parse(row.text(1).toUtf8()))};
            valueFromJson("takenBy", Json::parse(row.text(2).toUtf8()), ticket.takenBy);
            for (const WaitingOrder &order : taken)
                if (order.ids.contains(ticket.id))
                    ticket.takenBy.append(order.station.id);
            lines += ticket.sale.lines;
            tickets.append(ticket);
        } catch (const Failure &failure) {
            // One unreadable ticket doesn't hold up the others.
            qWarning("Kitchen order left out: %s", failure.what());
        }
    const QHash<QString, QStringList> stations = readStations(db, lines, shopStation);
    QList<WaitingOrder> orders;
    const auto add = [&](const QString &station, const Ticket &ticket, const Line &line) {
        auto order = std::find_if(orders.begin(), orders.end(), [&](const WaitingOrder &order) {
            return order.station.id == station && order.sale.id == ticket.sale.id;
        });
        if (order == orders.end()) {
            order = orders.insert(orders.end(), WaitingOrder());
            order->station.id = station;
        }
        // Has to be summed before the next line replaces the sale together with its lines. If +2
        // and -2 both wait, no line is left, but both ids are kept, so that both tickets can be
        // marked as taken.
        const QList<Line> sum = summedUp(order->sale.lines + QList{line});
        order->sale = ticket.sale;
        order->sale.lines = sum;
        order->ids.append(ticket.id);
    };
    for (const Ticket &ticket : std::as_const(tickets))
        for (const Line &line : ticket.sale.lines)
            for (const QString &station : stations.value(line.itemId, {QString()}))
                if (!ticket.takenBy.contains(station))
                    add(station, ticket, line);
    for (WaitingOrder &order : orders) {
        // Only after the summing: the notes keep a cancelled line and its new version apart, which
        // would otherwise cancel each other out.
        for (Line &line : order.sale.lines)
            line.kitchenNotes.removeIf(&isOfOrder);
        if (const std::optional<PrintStation> station = readById<PrintStation>(db, order.station.id))
            order.station = *station;
        else // where nobody prepares anything, nobody has to stop
            order.sale.lines.removeIf([](const Line &line) { return line.quantity < 0; });
    }
    return orders;
}

void markTaken(DatabaseService &db, const WaitingOrder &order)
{
    // Appends to the JSON array, so [] becomes ["a"] and then ["a","b"]. A null id is stored as an
    // empty text, which readWaitingOrders() finds again for orders without a station.
    db.execute(
        "UPDATE KitchenTickets SET takenBy = json_insert(takenBy, '$[#]', ifnull(?, '')) WHERE id IN (SELECT value FROM json_each(?))",
        order.station.id, order.ids);
}

void deleteTaken(DatabaseService &db, const QList<WaitingOrder> &waiting)
{
    QStringList ids;
    for (const WaitingOrder &order : waiting)
        ids += order.ids;
    // A ticket that one station has taken and another still waits for is among the ids and stays.
    // One that nobody has taken stays, too, even if it was written after the list was read. The
    // time is bound first because isOver expects it as ?1.
    db.execute(QByteArray("DELETE FROM KitchenTickets WHERE (takenBy <> '[]' AND id NOT IN (SELECT value FROM json_each(?2))) OR ") +
                   isOver,
               yesterday(), ids);
}
