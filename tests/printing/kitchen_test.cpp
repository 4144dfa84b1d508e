/*
 * Tests how changes of a sale reach the stations of a kitchen, and how typed commands for a cash
 * drawer become bytes. sale() makes a document from a short text and told() turns lines back into
 * such a text, so expectations can be compared as strings. The first test compares two states of a
 * sale in memory. The second leads one order through a database, where a Waiter passes it on,
 * readWaitingOrders() sorts it by station, and markTaken() and deleteTaken() clear what a station
 * has taken.
 */
#include "data/writerecords.h"
#include "printing/kitchen.h"
#include "printing/receiptcommands.h"
#include "testing/printing.h"
#include <gtest/gtest.h>

/// "2 tea, 1 tea hot sweet": quantity, item and notes.
static Document sale(const QString &orders)
{
    Document sale;
    // An empty text gives a sale without lines. If empty parts were kept, words[1] below would be
    // out of range.
    for (const QString &order : orders.split(", ", Qt::SkipEmptyParts)) {
        const QStringList words = order.split(u' ');
        Line line;
        line.quantity = words[0].toDouble();
        // The word is both id and name, so equal words mean the same item.
        line.itemId = line.name = words[1];
        for (const QString &note : words.mid(2))
            line.kitchenNotes.append(KitchenNote{{}, note});
        sale.lines.append(line);
    }
    return sale;
}

// Tells only the first note of a line, so "1 tea hot sweet" comes back as "1 tea hot".
static QString told(const QList<Line> &lines)
{
    QStringList orders;
    for (const Line &line : lines)
        orders.append(QStringLiteral("%1 %2%3")
                          .arg(line.quantity)
                          .arg(line.name, line.kitchenNotes.isEmpty() ? QString() : u' ' + line.kitchenNotes[0].value));
    return orders.join(", ");
}

TEST(Kitchen, HearsOnlyOfChanges)
{
    // Each case holds the stored sale, the edited one and the expected changes. Lines count as the
    // same when item and notes agree, whatever the order of the notes, and their quantities are
    // summed. A new note therefore takes back the old tea and orders another. The rice needs a
    // tolerance, since 0.1 + 0.2 isn't exactly 0.3 in a double.
    const std::tuple<const char *, const char *, const char *> cases[] = {
        {"2 tea", "5 tea", "3 tea"},
        {"2 tea", "1 tea", "-1 tea"},
        {"2 tea", "2 tea", ""},
        {"2 tea, 1 cake", "", "-2 tea, -1 cake"},
        {"2 tea", "2 tea hot", "-2 tea, 2 tea hot"},
        {"1 cake, 2 tea", "1 cake, 1 tea, 1 tea hot", "-1 tea, 1 tea hot"},
        {"1 tea hot sweet", "1 tea sweet hot", ""},
        {"1 tea, 1 tea hot", "1 tea, 1 tea hot", ""},
        {"1 tea, 1 tea hot", "1 tea hot, 3 tea", "2 tea"},
        {"1 tea, 1 tea", "2 tea", ""},
        {"1 cake", "2 tea, 1 cake", "2 tea"},
        {"0.3 rice", "0.1 rice, 0.2 rice", ""}};
    for (const auto &[stored, edited, changes] : cases)
        EXPECT_EQ(told(kitchenChanges(sale(stored).lines, sale(edited).lines)), changes) << stored << " -> " << edited;
}

TEST(Kitchen, GetsEachLineWhereItIsPreparedNow)
{
    DatabaseService db{QString()};
    const auto station = [&](const char *name, const QList<PrintTemplate> &templates) {
        PrintStation station;
        station.name = name;
        station.supportedTemplates = templates;
        return insertRecord(db, station);
    };
    // Bar and oven get their work through ItemPrinters below. Of the other two, only the till
    // supports kitchen tickets.
    const PrintStation bar = station("bar", {}), oven = station("oven", {}), till = station("till", {PrintTemplate::KitchenTicket}),
                       office = station("office", {PrintTemplate::Invoice});
    const auto prepare = [&](const char *item, const PrintStation &station) {
        db.execute("INSERT INTO ItemPrinters (id, itemId, printerId) VALUES (?, ?, ?)", generateObjectId(), QString(item), station.id);
    };
    prepare("tea", bar);
    prepare("cake", oven);
    prepare("cake", bar);
    // The lambdas hold this by reference, so a new value changes which shop station their next
    // calls ask for.
    QString shopStation = office.id;
    const auto waiting = [&] {
        QStringList waiting;
        for (const WaitingOrder &order : readWaitingOrders(db, shopStation))
            waiting.append((order.station.id.isEmpty() ? "nobody" : order.station.name) + ": " + told(order.sale.lines));
        waiting.sort();
        return waiting.join("; ");
    };
    // The orders are read again for deleteTaken(), because those in the loop were read before the
    // marks were set.
    const auto take = [&](const PrintStation &station) {
        for (const WaitingOrder &order : readWaitingOrders(db, shopStation))
            if (order.station.id == station.id)
                markTaken(db, order);
        deleteTaken(db, readWaitingOrders(db, shopStation));
    };
    Document order = sale("1 tea, 2 cake, 3 bread");
    order.id = generateObjectId();
    const auto tell = [&] { return Waiter{true, {}, shopStation}.order(db, order); };
    // The first call serves bar and oven, the second finds only the bread left, which has no
    // station. Once the till is the shop station, it takes the bread, and a fourth call has
    // nothing to add.
    EXPECT_EQ(tell(), Waiter::HasTickets);
    EXPECT_EQ(waiting(), "bar: 1 tea, 2 cake; oven: 2 cake");
    EXPECT_EQ(tell(), Waiter::NobodyTakesIt) << "the bread";
    shopStation = till.id;
    EXPECT_EQ(tell(), Waiter::HasTickets);
    EXPECT_EQ(tell(), Waiter::NothingNew);
    EXPECT_EQ(waiting(), "bar: 1 tea, 2 cake; oven: 2 cake; till: 3 bread");

    take(oven);
    // The bar's tea falls to the till. Its cake doesn't, since the oven prepares cake too and has
    // already taken it.
    deleteRecord<PrintStation>(db, bar.id);
    EXPECT_EQ(waiting(), "till: 1 tea, 3 bread") << "the oven has its cake";
    shopStation = office.id;
    EXPECT_EQ(waiting(), "nobody: 1 tea, 3 bread");
    // Stations are worked out on reading, so tea that already waits moves to the oven.
    prepare("tea", oven);
    EXPECT_EQ(waiting(), "nobody: 3 bread; oven: 1 tea");
    take(oven);
    // Clearing the sale takes everything back. The oven took tea and cake and must hear of both,
    // while the bread was never taken, so 3 - 3 leaves an order without lines.
    order.lines.clear();
    EXPECT_EQ(tell(), Waiter::HasTickets);
    EXPECT_EQ(waiting(), "nobody: ; oven: -1 tea, -2 cake");
}

TEST(DrawerCommands, AreNumbersBetweenCommas)
{
    // The lengths are given because a zero byte would otherwise end the array. Numbers keep their
    // lowest eight bits: 300 becomes 0x2c and -1 becomes 0xff. A leading zero doesn't mean octal,
    // so 010 is 10. One empty or unreadable part voids the whole command.
    const std::pair<const char *, std::optional<QByteArray>> cases[] = {{"27,112,0,148,49", QByteArray("\x1b\x70\x00\x94\x31", 5)},
                                                                        {" 27, 112, 0, 25, 250 ", QByteArray("\x1b\x70\x00\x19\xfa", 5)},
                                                                        {"0x1B,0x70,0,60,120", QByteArray("\x1b\x70\x00\x3c\x78", 5)},
                                                                        {"300,-1,010", QByteArray("\x2c\xff\x0a", 3)},
                                                                        {"27,112,,25", {}},
                                                                        {"27,", {}},
                                                                        {"", {}},
                                                                        {"kick", {}}};
    for (const auto &[text, bytes] : cases)
        EXPECT_EQ(commandBytes(text), bytes) << text;
}
