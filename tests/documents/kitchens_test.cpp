/*
 * Checks which tickets the kitchens get when orders are saved, sent, paid, cancelled, deleted,
 * restored or corrected. The tests change orders through the documents list and read the waiting
 * tickets from the database in place of a printer. A ticket tells only the difference to what was
 * told before, with negative quantities for what is no longer wanted. One test does random deeds
 * and compares the sum of the tickets with its own account; the others follow single cases.
 */
#include "printing/kitchen.h"
#include "testing/openshop.h"
#include <QCoroTask>
#include <QRandomGenerator>

using Goods = QMap<QString, double>;

// Sums up the quantities by name and drops a name whose sum is zero, so that an order taken back
// entirely equals one never heard of: Tea 2 and Tea -2 leave nothing. Comparing with zero is exact
// for whole quantities.
static Goods goodsOf(const QList<Line> &lines)
{
    Goods goods;
    for (const Line &line : lines)
        if ((goods[line.name] += line.quantity) == 0)
            goods.remove(line.name);
    return goods;
}

// The way back from goodsOf, with just the name and quantity that it reads, so that a sum can be
// added to the lines of a ticket.
static QList<Line> linesOf(const Goods &goods)
{
    QList<Line> lines;
    for (auto good = goods.begin(); good != goods.end(); ++good) {
        Line line;
        line.name = good.key();
        line.quantity = good.value();
        lines.append(line);
    }
    return lines;
}

/// Whatever happens to orders, and whenever a printer takes its tickets: together these say what the kitchens are to make.
TEST(Kitchens, HearOfAllOrdersOnce)
{
    OpenShop shop;
    const auto station = [&](const char *name) {
        PrintStation station;
        station.name = name;
        station.printer = Printer{"gone", "gone"}; // the test takes the tickets
        station.supportedTemplates = {PrintTemplate::KitchenTicket};
        return shop.run([station](DatabaseService &db) { return insertRecord(db, station); });
    };
    Settings settings = shop.session.settings();
    // Cake names no station of its own and so belongs to the default one, while Tea goes to the
    // bar.
    const QString oven = settings.defaultPrintStation = station("Oven").id;
    shop.session.setSettings(settings);
    const QList<PrintStation> bar{station("Bar")};
    const QList<Item> items{shop.add("Tea", 1, [&](Item &item) { item.supportedPrintStations = bar; }), shop.add("Cake", 2)};

    // Without the variable the seed is 0, so a plain run repeats the same deeds; another number
    // gives another sequence.
    QRandomGenerator random(qEnvironmentVariableIntValue("ORDERS_SEED"));
    const auto happens = [&](int percent) { return random.bounded(100) < percent; };
    struct Order
    {
        Document stored;
        Goods heard, wanted; ///< by the kitchens: from all tickets, and as they ought to know it
    };
    QList<Order> orders;
    // Plays the printer: takes either all waiting tickets or about 30 of 100, so that later
    // changes meet both printed and unprinted tickets. Tickets for the bar come too, although the
    // oven's id is passed.
    const auto takeTickets = [&](bool areAllTaken) {
        const QList<WaitingOrder> waiting = shop.run([=](DatabaseService &db) { return readWaitingOrders(db, oven); });
        for (const WaitingOrder &ticket : waiting)
            for (Order &order : orders)
                if (order.stored.id == ticket.sale.id && (areAllTaken || happens(30))) {
                    for (const Line &line : ticket.sale.lines)
                        EXPECT_EQ(ticket.station.name, line.name == "Tea" ? "Bar" : "Oven");
                    // Adds the ticket to what was heard before: Tea 3 and a ticket of Tea -1 give
                    // Tea 2.
                    order.heard = goodsOf(ticket.sale.lines + linesOf(order.heard));
                    shop.run([=](DatabaseService &db) {
                        markTaken(db, ticket);
                        // The tickets are read again after the mark, as the list from above still
                        // holds the one just taken.
                        deleteTaken(db, readWaitingOrders(db, oven));
                        return true;
                    });
                }
    };
    // Adds up to two lines of one to three pieces, then drops a line half of the time. The last
    // line stays, so no order becomes empty.
    const auto edited = [&](Document order) {
        for (int i = random.bounded(3); i > 0; --i) {
            order.lines.append(shop.newSale(items[random.bounded(2)]).lines);
            order.lines.last().quantity = 1 + random.bounded(3);
        }
        if (order.lines.size() > 1 && happens(50))
            order.lines.removeAt(random.bounded(int(order.lines.size())));
        return order;
    };
    for (int step = 0; step < 400; ++step) {
        // The first three steps each add an order. Its wanted goods are empty, since saving alone
        // tells the kitchens nothing.
        if (orders.size() < 3 || happens(10)) // by the office
            orders.append({QCoro::waitFor(shop.documents->saveDocument(edited(shop.newSale(items[0])))), {}, {}});
        // Chosen after the append, which may move the orders in memory and would leave an earlier
        // reference dangling.
        Order &order = orders[random.bounded(int(orders.size()))];
        Document &stored = order.stored;
        const bool isPaid = stored.submittedAt.isValid(), isDeleted = stored.deletedAt.isValid();
        const Document changed = edited(stored);
        // A deleted order is restored by 0 to 2 and otherwise left alone. One that isn't deleted
        // is deleted by 0; if unpaid, it is cancelled by 1, saved by 2, paid by 3 and sent by 4 or
        // 5. A paid one stays as it is from 1 on.
        const int deed = random.bounded(6);
        if (isDeleted) {
            if (deed < 3) {
                QCoro::waitFor(shop.documents->restore(stored.id));
                if (isPaid) // else it waits until somebody wants it
                    order.wanted = goodsOf(stored.lines);
            }
        } else if (deed == 0) {
            QCoro::waitFor(shop.documents->markDeleted({stored.id}));
            order.wanted.clear();
        } else if (!isPaid && deed == 1) {
            QCoro::waitFor(shop.documents->cancelInKitchens(stored.id));
            order.wanted.clear();
        } else if (!isPaid && deed == 2) {
            stored = QCoro::waitFor(shop.documents->saveDocument(changed, stored));
            // Saving passes a change on only if the kitchens already have the order; one that was
            // never sent, or was cancelled, stays unknown to them.
            if (!order.wanted.isEmpty())
                order.wanted = goodsOf(stored.lines);
        } else if (!isPaid) {
            stored = deed == 3 ? QCoro::waitFor(shop.documents->pay(changed, {}, stored)).bill
                               : QCoro::waitFor(shop.documents->sendToKitchens(changed, stored));
            order.wanted = goodsOf(stored.lines);
        }
        // Restoring, deleting and cancelling give back no document here, so the next step needs
        // the stored state to know what is paid or deleted and to have the right version to
        // change.
        stored = shop.run([id = stored.id](DatabaseService &db) { return readDocuments(db, {id}).first(); });
        takeTickets(false);
        // Only when no ticket waits can the two sums be equal, so all are taken before comparing.
        if (happens(5)) {
            takeTickets(true);
            for (const Order &order : std::as_const(orders))
                ASSERT_EQ(order.heard, order.wanted) << "after step " << step;
        }
        if (happens(2)) {
            shop.session.signOut();
            ASSERT_TRUE(comes([&] { return shop.session.state() == Session::SignedOut; }));
            shop.session.signIn("admin", "secret");
            ASSERT_TRUE(comes([&] { return shop.session.state() == Session::SignedIn; }));
            // The list belongs to the signed-in user, so the old pointer must not be used after
            // signing in again.
            shop.documents = &DocumentsList::of(shop.session);
        }
    }
}

struct ShopWithOven : OpenShop
{
    const QString oven = openKitchen();
    const Item tea = add("Tea", 1, [](Item &item) { item.isService = true; });

    /// The quantities on the tickets that have come since.
    QList<double> heard()
    {
        // Reads and deletes the tickets in one go, so the next call finds only newer ones. What
        // the kitchens were told is kept elsewhere and stays, so later tickets still tell
        // differences.
        const QList<WaitingOrder> orders = run([this](DatabaseService &db) {
            const QList<WaitingOrder> orders = readWaitingOrders(db, oven);
            db.execute("DELETE FROM KitchenTickets");
            return orders;
        });
        QList<double> quantities;
        for (const WaitingOrder &order : orders)
            for (const Line &line : order.sale.lines)
                quantities.append(line.quantity);
        return quantities;
    }
};

TEST(Kitchens, HearOfACorrectionWhatItChanges)
{
    ShopWithOven shop;
    const Client mona = shop.run([](DatabaseService &db) { return insertRecord(db, Client{{}, "Mona"}); });
    const auto orderOf = [&](double quantity) {
        Document sale = shop.newSale(shop.tea);
        sale.client = mona;
        sale.lines.first().quantity = quantity;
        return sale;
    };
    for (const bool isAtTill : {true, false}) {
        SCOPED_TRACE(isAtTill);
        // Replaces a paid sale by a new document that names the wrong one by its id, either by
        // paying at the till or by saving it as already submitted. It takes over the inventory
        // date, which decides whether the kitchens still care.
        const auto correct = [&](const Document &wrong, double quantity) {
            Document right = orderOf(quantity);
            right.inventoryDate = wrong.inventoryDate;
            if (isAtTill)
                return QCoro::waitFor(shop.documents->pay(right, {}, {}, {wrong.id})).bill;
            right.submittedAt = QDateTime::currentDateTime();
            return QCoro::waitFor(shop.documents->saveDocument(right, {}, {wrong.id}));
        };
        Document sale = QCoro::waitFor(shop.documents->pay(orderOf(2), {})).bill;
        EXPECT_EQ(shop.heard(), QList<double>{2});
        // Two were made and five are right, so the ticket asks for three more.
        sale = correct(sale, 5);
        EXPECT_EQ(shop.heard(), QList<double>{3});
        sale = correct(sale, 5);
        EXPECT_EQ(shop.heard(), QList<double>());
        // Changes just this copy; the date reaches the shop with the correction below, whose sixth
        // piece then brings no ticket.
        sale.inventoryDate = QDateTime::currentDateTime().addDays(-30);
        correct(sale, 6);
        EXPECT_EQ(shop.heard(), QList<double>()) << "what was served long ago";
    }
}

TEST(Kitchens, HearOfWhateverChangesWhatTheyMake)
{
    ShopWithOven shop;
    const Client mona = shop.run([](DatabaseService &db) { return insertRecord(db, Client{{}, "Mona"}); });
    const Client ali = shop.run([](DatabaseService &db) { return insertRecord(db, Client{{}, "Ali"}); });
    Document order = QCoro::waitFor(shop.documents->sendToKitchens(shop.newSale(shop.tea)));
    // Sends a changed copy together with the version before it, and keeps the result as the base
    // of the next change.
    const auto change = [&](const auto &change) {
        Document changed = order;
        change(changed);
        order = QCoro::waitFor(shop.documents->sendToKitchens(changed, order));
    };
    const auto toTable = [&](const char *notes) { change([=](Document &order) { order.notes = notes; }); };
    toTable("Table 9");
    EXPECT_EQ(shop.heard(), QList<double>{1}) << "what changed before it was printed";
    // A change to how something is made takes the old line back and orders it again, though the
    // quantity stays the same.
    const QList<double> anew{-1, 1};
    toTable("Table 9, peanut allergy");
    EXPECT_EQ(shop.heard(), anew);
    change([&](Document &order) { order.client = mona; });
    EXPECT_EQ(shop.heard(), QList<double>()) << "who it is for is no matter";
    change([&](Document &order) { order.lines[0].name = "Mint tea"; });
    EXPECT_EQ(shop.heard(), anew);
    change([](Document &) {});
    EXPECT_EQ(shop.heard(), QList<double>());

    Document paid = order;
    // One piece is already known, so raising the quantity to two brings a ticket for one.
    paid.lines[0].quantity = 2;
    paid.client = ali;
    QCoro::waitFor(shop.documents->pay(paid, {}, order));
    EXPECT_EQ(shop.heard(), QList<double>{1}) << "who pays is no matter";

    order = QCoro::waitFor(shop.documents->sendToKitchens(shop.newSale(shop.tea)));
    // Clears the first ticket of the new order, so that the checks below see only what follows.
    shop.heard();
    // Overwrites what the kitchens are recorded to have been told, with the notes as a JSON array
    // rather than as text.
    const auto hasToldBefore = [&](const char *notes) { // an older version
        shop.run([&](DatabaseService &db) {
            db.execute(
                "UPDATE KitchenOrders SET lines = json_array(json_object('itemId', ?, 'name', 'Tea', 'quantity', 1.0, 'billItemNotes',"
                " json(?))) WHERE documentId = ?",
                shop.tea.id, QString(notes), order.id);
            return true;
        });
    };
    hasToldBefore(R"([{"id":"order","value":"notes: "},{"id":"order","value":"client: Ali"}])");
    change([](Document &) {});
    EXPECT_EQ(shop.heard(), QList<double>());
    hasToldBefore("[]");
    toTable("Table 7");
    EXPECT_EQ(shop.heard(), QList<double>()) << "it didn't say for which table";
    // The silent change before has recorded table 7, so now there is something to compare with and
    // the move is told.
    toTable("Table 8");
    EXPECT_EQ(shop.heard(), anew);
}

TEST(Kitchens, MakeNothingThatWasPaidDaysAgo)
{
    ShopWithOven shop;
    QCoro::waitFor(shop.documents->pay(shop.newSale(shop.tea), {}));
    const Document order = QCoro::waitFor(shop.documents->sendToKitchens(shop.newSale(shop.tea)));
    // Clears away what is done with before reading, so the count shows what remains to be made.
    const auto waiting = [&] {
        return shop.run([&](DatabaseService &db) {
            deleteTaken(db, readWaitingOrders(db, shop.oven));
            return readWaitingOrders(db, shop.oven);
        });
    };
    EXPECT_EQ(waiting().size(), 2);
    shop.run([](DatabaseService &db) {
        // Both documents become two days old, but the unpaid one keeps its empty submission time
        // and so still counts as unpaid.
        db.execute("UPDATE Documents SET date = ?1, submittedAt = iif(submittedAt IS NULL, NULL, ?1)",
                   QDateTime::currentDateTime().addDays(-2));
        return true;
    });
    ASSERT_EQ(waiting().size(), 1);
    EXPECT_EQ(waiting().first().sale.id, order.id) << "its customer hasn't paid yet";
    // The ticket of the paid sale is gone from the table, not just left out when reading.
    EXPECT_EQ(shop.rows("KitchenTickets"), 1);
}
