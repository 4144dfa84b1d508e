#include "printing/kitchen.h"
#include "printing/receiptcommands.h"
#include "testing/printing.h"
#include <gtest/gtest.h>

/// "2 tea, 1 tea hot sweet": quantity, item and notes.
static Document sale(const QString &orders)
{
    Document sale;
    for (const QString &order : orders.split(", ", Qt::SkipEmptyParts)) {
        const QStringList words = order.split(u' ');
        Line line;
        line.quantity = words[0].toDouble();
        line.itemId = line.name = words[1];
        for (const QString &note : words.mid(2))
            line.kitchenNotes.append(KitchenNote{{}, note});
        sale.lines.append(line);
    }
    return sale;
}

static QString told(const Document &sale)
{
    QStringList orders;
    for (const Line &line : sale.lines)
        orders.append(QStringLiteral("%1 %2%3")
                          .arg(line.quantity)
                          .arg(line.name, line.kitchenNotes.isEmpty() ? QString() : u' ' + line.kitchenNotes[0].value));
    return orders.join(", ");
}

TEST(Kitchen, HearsOnlyOfChanges)
{
    const std::tuple<const char *, const char *, const char *> cases[] = {{"2 tea", "5 tea", "3 tea"},
                                                                          {"2 tea", "1 tea", "-1 tea"},
                                                                          {"2 tea", "2 tea", ""},
                                                                          {"2 tea, 1 cake", "", "-2 tea, -1 cake"},
                                                                          {"2 tea", "2 tea hot", "-2 tea, 2 tea hot"},
                                                                          {"1 tea hot sweet", "1 tea sweet hot", ""},
                                                                          {"1 tea, 1 tea hot", "1 tea, 1 tea hot", ""},
                                                                          {"1 tea, 1 tea hot", "1 tea hot, 3 tea", "2 tea"},
                                                                          {"1 tea, 1 tea", "2 tea", ""},
                                                                          {"1 cake", "2 tea, 1 cake", "2 tea"},
                                                                          {"0.3 rice", "0.1 rice, 0.2 rice", ""}};
    for (const auto &[stored, edited, changes] : cases)
        EXPECT_EQ(told(kitchenChanges(sale(stored), sale(edited))), changes) << stored << " -> " << edited;
}

TEST(Kitchen, GetsEachLineWhereItIsPrepared)
{
    const auto station = [](const char *name, QList<PrintTemplate> templates) {
        PrintStation station;
        station.id = station.name = name;
        station.supportedTemplates = templates;
        return station;
    };
    const auto item = [](const QList<PrintStation> &stations) {
        Item item;
        item.supportedPrintStations = stations;
        return item;
    };
    const PrintStation bar = station("bar", {}), oven = station("oven", {}), till = station("till", {PrintTemplate::KitchenTicket}),
                       office = station("office", {PrintTemplate::Invoice});
    Document order = sale("1 tea, 2 cake, 3 bread, 4 bag");
    order.lines[0].item = item({bar});
    order.lines[1].item = item({oven, bar});
    order.lines[2].item = item({});
    const auto orders = [&](const std::optional<PrintStation> &shopStation) {
        QStringList told;
        for (const KitchenOrder &one : kitchenOrders(order, shopStation))
            told.append(one.station.name + ": " + ::told(one.sale));
        return told.join("; ");
    };
    EXPECT_EQ(orders(till), "bar: 1 tea, 2 cake; oven: 2 cake; till: 3 bread, 4 bag");
    EXPECT_EQ(orders(office), "bar: 1 tea, 2 cake; oven: 2 cake");
    EXPECT_EQ(orders({}), "bar: 1 tea, 2 cake; oven: 2 cake");
}

TEST(DrawerCommands, AreNumbersBetweenCommas)
{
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
