/*
 * Checks that a shop's books end up the same whether a document was typed right at once or typed
 * wrong and corrected. One test plays a fixed series of documents twice or more, first without
 * mistakes and then with them, and compares stock, costs, balances and sales. The other corrects,
 * deletes and restores a paid bill step by step and compares who is owed what. Both drive the real
 * document actions, answer their questions through answerTo and wait until the database shows the
 * effect. Price proposals that arrive on the way are collected and applied before the next step.
 */
#include "catalogue/prices/purchasepricing.h"
#include "documents/lists/documentactions.h"
#include "ledger/balances.h"
#include "ledger/figures.h"
#include "ledger/stock.h"
#include "records/documentfigures.h"
#include "testing/openshop.h"
#include <QRandomGenerator>
#include <QSignalSpy>
#include <map>

using enum DocumentType;

/// How somebody puts right what he has typed wrong.
enum Way {
    Right,
    // The mistake is noticed before confirming, so nothing wrong reaches the books.
    AsDraft,
    // The wrong document is deleted and the right one entered as a new document, with no tie
    // between them.
    TypedAgain,
    DeletedAndCopied,
    // The corrected copy is confirmed first and the wrong document deleted afterwards, so for a
    // while both count.
    CopiedAndDeleted,
    // The wrong document is deleted while its copy is still open.
    DeletedMeanwhile,
    Replaced,
    // Like Replaced, but the copy is saved and opened again before it is confirmed, so it has to
    // remember from the database what it replaces.
    ReplacedLater,
    ReplacedOnItsDay,
    // Deleted, restored and deleted again, then corrected through a copy.
    RestoredByMistake
};

struct CorrectingShop : OpenShop
{
    CorrectingShop()
    {
        // A form that is requested with items is a proposal of new prices. It is kept for
        // applyPricing(), and other requests are ignored.
        QObject::connect(&forms, &Forms::requested, &forms, [this](int, const QUrl &, const QVariant &properties) {
            if (const QVariantList items = properties.toMap().value("items").toList(); !items.isEmpty())
                proposals.append(QVariant(items));
        });
        // Returns the index of the chosen answer and recognises the question by the text of its
        // first answer. At the till it takes the second one, and "replace the original" is
        // accepted only while replaces is set. In other questions the first answer is taken.
        answerTo = [this](const QVariantMap &question) {
            const QVariantList answers = question.value("answers").toList();
            const QString first = answers.first().toMap().value("text").toString();
            if (first == qtTrId("at the till"))
                return 1;
            return first == qtTrId("replace the original") && !replaces ? 1 : 0;
        };
    }
    // Waits for the oldest proposal and saves it as it was proposed. Each step that changes costs
    // has to call this once, or its proposal would be taken for that of a later step.
    void applyPricing()
    {
        ASSERT_TRUE(comes([&] { return !proposals.isEmpty(); }));
        PurchasePricing pricing;
        // Has to listen before save() is called, or it could miss the signal.
        QSignalSpy saved(&pricing, &PurchasePricing::saved);
        pricing.save(proposals.takeFirst().toList());
        ASSERT_TRUE(comes([&] { return saved.size() == 1; }));
    }
    bool isPriced(const Document &document) const { return rulesOf(document.type).changesCosts(); }

    void confirm(OpenDocument *open)
    {
        // Copied now, because the open document is gone once it has been confirmed, and its type
        // and key are needed afterwards.
        const Document document = open->document();
        actions.confirmOpen(open);
        ASSERT_TRUE(comes([&] { return documents->opened()->count() == 0; }));
        if (isPriced(document))
            applyPricing();
        // The first payment out also gets an expense that points to it. If that payment was a
        // mistake, the rent in the books shows whether the expense followed the correction.
        if (document.type == PaymentOut && rows("Expenses") == 0)
            run([&](DatabaseService &db) {
                return insertRecord(db, Expense{{}, "Rent", document.key, {}, {}, {}, document.date, *session.user()});
            });
    }
    void remove(const Document &document)
    {
        actions.remove(document.key);
        // The deletion runs on its own, so the books may be touched again only when the row is
        // marked as deleted.
        ASSERT_TRUE(comes([&] { return rows("Documents WHERE deletedAt IS NULL AND id = '" + document.key.toLatin1() + '\'') == 0; }));
        if (isPriced(document))
            applyPricing();
    }
    void restore(const Document &document)
    {
        actions.restore(document.key);
        ASSERT_TRUE(comes([&] { return rows("Documents WHERE deletedAt IS NULL AND id = '" + document.key.toLatin1() + '\'') == 1; }));
        if (isPriced(document))
            applyPricing();
    }
    /// Types the right numbers over the wrong ones.
    void putRight(OpenDocument *open, const Document &right)
    {
        for (int i = 0; i < right.lines.size(); ++i) {
            // Answers the editing of one line. Only quantity and price are taken over, and what
            // else the open line holds, such as its id, stays.
            edit = [line = right.lines[i]](Line edited) {
                edited.quantity = line.quantity;
                edited.price = line.price;
                return QVariant::fromValue(edited);
            };
            open->editLine(open->lineAt(i));
            quantities(open);
        }
        // Cleared, so that no later editing is answered with the numbers of the last line.
        edit = {};
        for (int i = 0; i < right.payments.size(); ++i)
            open->setPaymentValue(i, right.payments[i].value);
    }
    OpenDocument *copy(const Document &wrong)
    {
        actions.copy(wrong.key);
        // Expects that nothing else was open before, since it takes the one open document for the
        // copy.
        EXPECT_TRUE(comes([&] { return documents->opened()->count() == 1; }));
        return documents->opened()->current();
    }
    /// Saved for later, and opened again.
    OpenDocument *reopened(OpenDocument *open)
    {
        const QString id = open->key();
        actions.saveOpen(open);
        // Closing has to wait until the document is stored, because it is opened again from the
        // database by its id.
        EXPECT_TRUE(comes([&] { return open->stored() && !open->busy(); }));
        documents->close(id);
        actions.edit(id);
        EXPECT_TRUE(comes([&] { return documents->opened()->count() == 1; }));
        return documents->opened()->current();
    }
    static Document mistyped(Document document)
    {
        // The wrong document needs a key of its own, since the right one may be confirmed later
        // beside it.
        document.key = generateObjectId();
        for (Line &line : document.lines) {
            line.id = {};
            // The mistake is put where it hurts. Documents that change costs get ten times the
            // price, so 4.5 becomes 45, and the others move two pieces too many.
            if (!rulesOf(document.type).changesCosts())
                line.quantity += 2;
            else {
                ItemPrice price = *line.price;
                price.value *= 10;
                line.price = price;
            }
        }
        for (Payment &payment : document.payments)
            payment.value *= 10;
        return document;
    }
    /// Types a document wrong. What is answered puts it right.
    std::function<void()> err(const Document &right, Way way)
    {
        const Document wrong = mistyped(right);
        if (way == AsDraft) {
            OpenDocument *open = reopened(documents->opened()->open(wrong));
            putRight(open, right);
            confirm(open);
            return [] {};
        }
        confirm(documents->opened()->open(wrong));
        // Captures the documents by value, because the correction may run long after err() has
        // returned.
        return [=, this] {
            // Set anew for each correction, since answerTo reads it when the copy is confirmed and
            // an earlier correction may have left another value.
            replaces = way == Replaced || way == ReplacedLater || way == ReplacedOnItsDay;
            if (way == TypedAgain || way == DeletedAndCopied || way == RestoredByMistake)
                remove(wrong);
            if (way == RestoredByMistake) {
                restore(wrong);
                remove(wrong);
            }
            if (way == TypedAgain) {
                confirm(documents->opened()->open(right));
                return;
            }
            OpenDocument *open = copy(wrong);
            putRight(open, right);
            if (way == ReplacedOnItsDay) {
                ASSERT_TRUE(comes([&] { return !open->copyNote().isEmpty(); }));
                // Puts the correction on the date of the wrong document.
                open->setDate(wrong.date);
            }
            if (way == DeletedMeanwhile)
                remove(wrong);
            if (way == ReplacedLater)
                open = reopened(open);
            confirm(open);
            if (way == CopiedAndDeleted)
                remove(wrong);
        };
    }
    Line line(const Item &item, double quantity, double cost = 0)
    {
        Line line;
        line.itemId = item.id;
        line.name = item.name;
        line.quantity = quantity;
        line.inventory.id = session.settings().defaultInventory;
        line.price = item.defaultSalePrice;
        // Read afresh, because purchases made since the shop was set up may have changed the cost
        // that the tea and coffee members still hold.
        line.costPrice = run([&](DatabaseService &db) { return readById<Item>(db, item.id)->costPrice; });
        // A cost of 0 means that none is given, and the line keeps the item's sale price.
        if (cost) {
            ItemPrice price;
            price.value = cost;
            line.price = price;
        }
        return line;
    }
    // Collects the figures under readable names, so that two runs can be compared entry by entry
    // and a failure names the figure that differs.
    QMap<QString, double> books()
    {
        return run([this](DatabaseService &db) {
            QMap<QString, double> books;
            const QHash<QString, double> stock = readTotalStock(db, {tea.id, coffee.id});
            for (const Item &item : readByIds<Item>(db, {tea.id, coffee.id})) {
                books["stock of " + item.name] = stock.value(item.id);
                books["cost of " + item.name] = item.costPrice;
            }
            books["balance"] = readClientBalances(db, {client.id}).value(client.id);
            for (const auto &[id, balance] : readFundBalances(db).asKeyValueRange())
                books["account " + readById<FundAccount>(db, id)->title] = balance;
            for (const GroupFigures &sold : readSales(db, confirmedDocuments({Sale, SaleReturn}))) // which keep the cost of a mistake
                books["sales"] = sold.figures.total;
            // Money spent on a payment that no longer counts is entered as 0, not left out.
            for (const SpentMoney &spent : readSpentMoney(db, {}))
                books["rent"] = spent.counts ? spent.value : 0;
            return books;
        });
    }

    const Item tea = add("Tea", 12), coffee = add("Coffee", 20);
    const Client client = run([](DatabaseService &db) { return insertRecord(db, Client{{}, "Ali"}); });
    const PaymentMethod cash = run([](DatabaseService &db) { return readRecords<PaymentMethod>(db, "WHERE title = 'Cash'").first(); });
    const FundAccount drawer = run([](DatabaseService &db) { return readRecords<FundAccount>(db).first(); });
    bool replaces = false;
    QVariantList proposals;
    DocumentActions actions;
};

/// How somebody errs in a document, and how many documents later that is put right.
struct Mistake
{
    Way way = Right;
    // Counted in documents: 0 corrects right after the wrong one, 3 lets three more come in
    // between.
    int delay = 0;
};

/// What the books say after some weeks.
static QMap<QString, double> work(const std::function<Mistake()> &mistake)
{
    CorrectingShop shop;
    shop.count(shop.tea, 15);
    shop.count(shop.coffee, 30);
    // A fixed seed, so each run gets the same documents. The mistakes are drawn from a generator
    // of their own, because drawing them from this one would shift the documents that follow.
    QRandomGenerator dice(14);
    const auto below = [&](int bound) { return int(dice.bounded(bound)); };
    // Ordered by the number of the document after which each correction is due. Several may be due
    // at the same number, and they then run in the order they were added.
    std::multimap<int, std::function<void()>> corrections;
    const auto correct = [&](int until) {
        // Runs what is due and removes it only afterwards, so the function still exists while it
        // runs.
        for (; !corrections.empty() && corrections.begin()->first <= until; corrections.erase(corrections.begin()))
            corrections.begin()->second();
    };
    // Purchase and Sale stand here twice and are therefore drawn twice as often as the others.
    constexpr std::array types{Purchase, Sale, PaymentOut, Sale, SaleReturn, Loss, Purchase, PaymentIn, PurchaseReturn, Inventory};
    // A fatal failure leaves only the helper in which it happens, so the loop has to look for it
    // itself.
    for (int i = 0; i < 24 && !testing::Test::HasFatalFailure(); ++i) {
        QTest::qWait(2); // each has a moment of its own
        Document document = newDocument(types[size_t(below(types.size()))], Author(*shop.session.user()), QDateTime::currentDateTime());
        const DocumentRules &rules = rulesOf(document.type);
        // The quantity is 1 to 4, and the cost 4 to 7.5 in steps of a half.
        const double quantity = 1 + below(4), cost = 4 + below(8) / 2.;
        if (rules.isVoucher())
            document.payments = {Payment{{}, 10. + below(20), shop.cash, shop.drawer}};
        else if (rules.changesCosts())
            document.lines = {shop.line(shop.tea, rules.stockSign > 0 ? 5 * quantity : 1, cost), shop.line(shop.coffee, 2, 2 * cost)};
        else
            document.lines = {shop.line(below(2) ? shop.tea : shop.coffee, rules.setsStock ? 20 + below(5) : quantity)};
        if (rules.hasClient() && document.type != PaymentOut)
            document.client = shop.client;
        // Only documents with an even number can be wrong, so a right one always follows a wrong
        // one. For the odd ones mistake() isn't even called.
        if (const auto [way, delay] = i % 2 ? Mistake() : mistake(); way != Right)
            corrections.emplace(i + delay, shop.err(document, way));
        else
            shop.confirm(shop.documents->opened()->open(document));
        correct(i);
    }
    // Corrections may be due after the last document: one for document 22 with a delay of 5 would
    // wait for number 27.
    correct(INT_MAX);
    return shop.books();
}

TEST(Corrections, LeaveWhatWouldBeThereWithoutTheMistake)
{
    const QMap<QString, double> right = work([] { return Mistake(); });
    const auto compare = [&](QMap<QString, double> books) {
        // Costs may differ by a fiftieth, so 0.1 at a cost of 5, and the other figures by no more
        // than 0.001.
        for (const auto &[name, value] : right.asKeyValueRange()) // nearly, where something was typed anew later
            EXPECT_NEAR(books.value(name), value, name.startsWith("cost") ? value / 50 : 0.001) << qPrintable(name);
    };
    // Picks one of the seven ways and a delay of 0 to 5 documents, the same ones in each run of
    // the test.
    QRandomGenerator dice(113);
    compare(work([&] {
        constexpr std::array ways{AsDraft,       DeletedAndCopied, DeletedMeanwhile, Replaced,
                                  ReplacedLater, ReplacedOnItsDay, RestoredByMistake};
        const Way way = ways[dice.bounded(uint(ways.size()))];
        return Mistake{way, dice.bounded(6)};
    }));
    for (const Way way : {TypedAgain, CopiedAndDeleted}) { // at once: the new document doesn't know when the goods of the old one moved
        QMap<QString, double> books = work([way] { return Mistake{way}; });
        books["rent"] = right["rent"]; // its payment is chosen anew by hand
        compare(books);
    }
}

/// A phone for 100 is paid in cash, by nobody with a name or in the name of the wrong client, and corrected.
struct ShopWithAPaidBill : CorrectingShop
{
    using Step = std::function<void(QStringList &bills)>;

    ShopWithAPaidBill()
    {
        // Each correction in this shop takes the place of the original.
        replaces = true;
        // A copy of the answers set by the base class. The new function falls back on it, and
        // calling answerTo itself there would never end.
        const auto usual = answerTo;
        answerTo = [=, this](const QVariantMap &question) {
            return question.value("text") == qtTrId("delete its payment too?") && keepsPayment ? 1 : usual(question);
        };
    }
    // Returns a step that corrects the latest bill through a copy and appends the copy's key.
    // Index 0 is thus the original, 1 its first copy and 2 the copy of that copy. Without a name
    // the copy loses its client.
    Step correct(const Maybe<Client> &name, double price)
    {
        return [=, this](QStringList &bills) {
            actions.copy(bills.last());
            ASSERT_TRUE(comes([&] { return documents->opened()->count() == 1; }));
            OpenDocument *copy = documents->opened()->current();
            bills.append(copy->key());
            copy->setClient(name ? mapOf(*name) : QVariantMap());
            Document right = copy->document();
            ItemPrice own = *right.lines.first().price;
            own.value = price;
            right.lines.first().price = own;
            putRight(copy, right);
            // Forgets the questions asked so far, so that only those from confirming the copy are
            // counted below.
            questions.clear();
            confirm(copy);
            EXPECT_EQ(questions.size(), 2) << "whether it replaces the original, and whether it is final";
        };
    }
    // Names the bill by its place in the list and says whether the payment goes with it. That is
    // noted in keepsPayment just before the deletion asks.
    Step remove(int bill, bool withPayment)
    {
        return [=, this](const QStringList &bills) {
            keepsPayment = !withPayment;
            Document document;
            document.key = bills[bill];
            // Has to name the base class, because the remove() of this class hides the one that
            // takes a document.
            CorrectingShop::remove(document);
        };
    }
    Step restore(int bill)
    {
        return [=, this](const QStringList &bills) {
            Document document;
            document.key = bills[bill];
            CorrectingShop::restore(document);
        };
    }
    // Ali, Omar and the drawer, in the order of the expected sums. Who has no balance yet counts
    // as 0.
    QList<double> sums()
    {
        return run([this](DatabaseService &db) {
            const QHash<QString, double> balances = readClientBalances(db, {client.id, omar.id});
            return QList<double>{balances.value(client.id), balances.value(omar.id), readFundBalances(db).value(drawer.id)};
        });
    }

    const Client omar = run([](DatabaseService &db) { return insertRecord(db, Client{{}, "Omar"}); });
    const Item phone = add("Phone", 100, [](Item &item) { item.isService = true; });
    bool keepsPayment = false;
};

TEST(Corrections, LeaveWhatWasPaidPaidByWhomTheBillNames)
{
    ShopWithAPaidBill shop;
    const Maybe<Client> ali = shop.client, omar = shop.omar, nobody;
    struct Case
    {
        const char *name;
        Maybe<Client> payer;
        QList<ShopWithAPaidBill::Step> steps;
        QList<double> sums; ///< what Ali and Omar are owed then, and what lies in the drawer
        DocumentType type = Sale;
    };
    // Each case starts with 100 paid for a bill of 100. If it is corrected to 90 for Ali, the
    // payment follows the bill, so he is owed 10 while the drawer keeps 100. At 130 he owes 30,
    // hence -30. If the payment was deleted with the bill beforehand, the copy finds nothing to
    // take over: he owes the whole 90 and the drawer gets 0. For a return the signs turn round.
    const std::initializer_list<Case> cases{
        {"cheaper", ali, {shop.correct(ali, 90)}, {10, 0, 100}},
        {"dearer", ali, {shop.correct(ali, 130)}, {-30, 0, 100}},
        {"another client", omar, {shop.correct(ali, 100)}, {0, 0, 100}},
        {"no client before", nobody, {shop.correct(ali, 90)}, {10, 0, 100}},
        {"twice", omar, {shop.correct(omar, 90), shop.correct(ali, 80)}, {20, 0, 100}},
        {"a return", omar, {shop.correct(ali, 90)}, {-10, 0, -100}, SaleReturn},
        {"deleted before, without its payment", omar, {shop.remove(0, false), shop.correct(ali, 90)}, {10, 0, 100}},
        {"deleted before, with its payment", omar, {shop.remove(0, true), shop.correct(ali, 90)}, {-90, 0, 0}},
        {"deleted after all", omar, {shop.correct(ali, 90), shop.remove(1, true)}, {0, 0, 0}},
        {"the original again", omar, {shop.correct(ali, 90), shop.remove(1, true), shop.restore(0)}, {0, 0, 100}},
        {"the original, whose payment stayed", omar, {shop.correct(ali, 90), shop.remove(1, false), shop.restore(0)}, {0, 0, 100}},
        {"the original in place of the copy", omar, {shop.correct(ali, 90), shop.restore(0), shop.remove(1, false)}, {0, 0, 100}},
        {"the original by mistake", omar, {shop.correct(ali, 90), shop.restore(0), shop.remove(0, false)}, {10, 0, 100}},
        {"the second copy again",
         omar,
         {shop.correct(ali, 90), shop.correct(ali, 80), shop.remove(2, true), shop.restore(1)},
         {10, 0, 100}},
    };
    for (const Case &one : cases) {
        SCOPED_TRACE(one.name);
        // The cases share one shop and leave their bills in it, so only the difference that a case
        // makes is compared.
        const QList<double> before = shop.sums();
        QStringList bills = shop.run([&](DatabaseService &db) {
            Document bill = shop.newSale(shop.phone, one.type);
            bill.client = one.payer;
            return QStringList{payBill(db, bill, {{{}, 100, shop.cash, shop.drawer}}, bill.by).bill.id};
        });
        // The steps share the list of bills, and a later one may name by its index a copy that an
        // earlier one has made.
        for (const ShopWithAPaidBill::Step &step : one.steps)
            step(bills);
        QList<double> sums = shop.sums();
        for (int i = 0; i < sums.size(); ++i)
            sums[i] -= before[i];
        EXPECT_EQ(sums, one.sums);
    }
}
