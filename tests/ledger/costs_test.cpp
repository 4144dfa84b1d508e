/*
 * Books the same random trade into two shops, one without errors and one where some purchases go
 * wrong and are put right up to five steps later, and expects both to end at the costs of a tally
 * kept outside the database. Goods is that tally. In a Month, decide() has to follow a booking,
 * because the next book() copies the cost it finds on the item into its lines. err() makes the
 * mistake and hands back its correction, which the test keeps in a map until its step comes.
 */
#include "ledger/costs.h"
#include "ledger/shopwithdocuments.h"
#include <cmath>
#include <gtest/gtest.h>
#include <map>
#include <random>

using enum DocumentType;

namespace {

/// What is wrong about a purchase for some time.
enum Slip { TenTimesThePrice, ThreeTimesTheQuantity, ItemForgotten, Deleted, EnteredLate };

/// Goods of an item as they come and go when nobody errs.
struct Goods
{
    // A return comes in with a negative quantity, so goods that leave below their cost raise the
    // average of the rest: 10 pieces at 10.5 less one at 10 leave (105 - 10) / 9 = 10.556. With no
    // stock left there is nothing to divide by, and the last cost stays.
    void move(double quantity, double price)
    {
        const double before = stock;
        stock += quantity;
        if (stock > 0)
            cost = std::round((cost * before + price * quantity) / stock * 1000) / 1000;
        if (quantity > 0)
            newest = price;
    }
    double stock = 0, cost = 10, newest = 10;
};

/// A shop that takes each cost that is proposed: the average, or the newest.
struct Month : ShopWithDocuments
{
    explicit Month(bool takesNewest) : takesNewest(takesNewest) {}

    double costOf(const QString &itemId) { return readById<Item>(db, itemId)->costPrice; }
    // Moves on by a minute with each call, so no two bookings or deletions share a time.
    QDateTime now() { return start.addSecs(60 * ++minutes); }
    void decide(const QList<Document> &changed)
    {
        QStringList ids;
        for (const Document &document : changed)
            ids.append(document.id);
        for (const ItemCosts &costs : readItemCosts(db, ids))
            db.execute("UPDATE Items SET costPrice = ? WHERE id = ?", takesNewest ? costs.newest : costs.average, costs.item.id);
    }
    // A correction keeps the line costs and the inventoryDate of the document it replaces. A line
    // whose item the original lacks takes the present cost of that item.
    Document book(DocumentType type, const QList<Line> &lines, const Document &original = {})
    {
        Document document;
        document.type = type;
        document.lines = lines;
        for (Line &line : document.lines) {
            line.costPrice = costOf(line.itemId);
            for (const Line &old : original.lines) // as replaceDocuments() does
                if (old.itemId == line.itemId)
                    line.costPrice = old.costPrice;
        }
        document.date = document.submittedAt = now();
        document.inventoryDate = original.inventoryDate;
        return add(document);
    }
    void setDeleted(const Document &document, bool isDeleted)
    {
        db.execute("UPDATE Documents SET deletedAt = ? WHERE id = ?", isDeleted ? now() : QDateTime(), document.id);
    }
    /// Books a purchase wrong. What is answered puts it right: in one step, or by a copy of what was deleted before.
    std::function<void()> err(const QList<Line> &right, Slip slip, bool inOneStep)
    {
        // Nothing is booked yet, but the inventoryDate is fixed now, so that the later booking
        // still tells when the goods came.
        if (slip == EnteredLate) {
            Document forgotten;
            forgotten.inventoryDate = now();
            return [=, this] { decide({book(Purchase, right, forgotten)}); };
        }
        QList<Line> typed = right;
        for (Line &line : typed) {
            ItemPrice price = *line.price;
            price.value *= slip == TenTimesThePrice ? 10 : 1;
            line.price = price;
            line.quantity *= slip == ThreeTimesTheQuantity ? 3 : 1;
        }
        if (slip == ItemForgotten)
            typed.removeLast();
        const Document wrong = book(Purchase, typed);
        decide({wrong});
        // Holds copies of the documents but a mere pointer to this shop, which therefore has to
        // outlive the correction.
        return [=, this] {
            if (!inOneStep || slip == Deleted) {
                setDeleted(wrong, true);
                decide({wrong});
            }
            if (slip == Deleted) {
                setDeleted(wrong, false);
                decide({wrong});
                return;
            }
            const Document copy = book(Purchase, right, wrong);
            // In one step both purchases stand for a moment, and costs are decided once, after the
            // wrong one is gone. Otherwise they were already decided without any purchase in its
            // place.
            if (inOneStep)
                setDeleted(wrong, true);
            decide({copy, wrong});
        };
    }

    const bool takesNewest;
    int minutes = 0;
    const std::array<Item, 2> items{item("Tea", 10), item("Rice", 10)};
};

} // namespace

TEST(Costs, AreThoseOfAMonthWithoutMistakes)
{
    for (int seed = 0; seed < 25; ++seed)
        for (const bool takesNewest : {false, true}) {
            // The sequence of mt19937 is fixed by the standard, so the seed printed with a failure
            // brings the same numbers back.
            std::mt19937 dice(seed);
            const auto below = [&](int bound) { return int(dice() % unsigned(bound)); };
            Month month(takesNewest), mistaken(takesNewest);
            std::array<Goods, 2> goods;
            // The key is the step after which a correction is due. Corrections that share a step
            // run in the order in which they were added.
            std::multimap<int, std::function<void()>> corrections;
            const auto correct = [&](int until) {
                for (; !corrections.empty() && corrections.begin()->first <= until; corrections.erase(corrections.begin()))
                    corrections.begin()->second();
            };
            for (int i = 0; i < 40; ++i) {
                const int which = below(2), what = below(8);
                Goods &some = goods[which];
                const auto bookBoth = [&](DocumentType type, double quantity, double price) {
                    for (Month *shop : {&month, &mistaken})
                        shop->decide({shop->book(type, {shop->line(shop->items[which], quantity, price)})});
                };
                if (what < 4) {
                    // An empty stock makes this a sale of zero pieces, so the stock does not fall
                    // below zero.
                    const double quantity = std::min(some.stock, 1. + below(12));
                    bookBoth(Sale, quantity, 20);
                    some.stock -= quantity;
                } else if (what == 4 && some.stock > 0) {
                    const bool isAll = below(2);
                    const double quantity = isAll ? some.stock : 1, price = isAll ? 0 : std::floor(some.cost);
                    bookBoth(PurchaseReturn, quantity, price);
                    some.move(-quantity, price);
                } else {
                    const std::array quantities{5. + below(15), 5. + below(15)}, prices{8. + below(5), 8. + below(5)};
                    // Each shop has items of its own, so the lines are built anew for each from
                    // the same numbers.
                    const auto lines = [&](const Month &shop) {
                        return QList{shop.line(shop.items[0], quantities[0], prices[0]),
                                     shop.line(shop.items[1], quantities[1], prices[1])};
                    };
                    month.decide({month.book(Purchase, lines(month))});
                    // EnteredLate has the value 4, so a shop that takes the newest price draws
                    // from 0 to 3 and does not meet that slip.
                    if (below(2)) // what is entered late says its own price
                        corrections.emplace(i + below(6),
                                            mistaken.err(lines(mistaken), Slip(below(takesNewest ? EnteredLate : 5)), below(2)));
                    else
                        mistaken.decide({mistaken.book(Purchase, lines(mistaken))});
                    for (int each : {0, 1})
                        goods[each].move(quantities[each], prices[each]);
                }
                correct(i);
            }
            // Corrections from the last steps may be due as late as step 44, after the loop has
            // ended.
            correct(INT_MAX);
            for (int each : {0, 1}) {
                // A corrected average may be off by a twentieth, 0.5 at a cost of 10, while the
                // newest price has to be met as closely as in the shop without mistakes.
                const double right = takesNewest ? goods[each].newest : goods[each].cost;
                EXPECT_NEAR(month.costOf(month.items[each].id), right, 0.002) << seed;
                EXPECT_NEAR(mistaken.costOf(mistaken.items[each].id), right, takesNewest ? 0.002 : right / 20) << seed;
            }
        }
}
