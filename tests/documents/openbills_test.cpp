/*
 * Drives open bills and the editor of their lines against a shop with a database, checking
 * quantities, totals, questions and messages after each step. Items enter through scan or addItem
 * and become lines; editLine hands a line to the function in edit and applies what comes back.
 * Both edit and answer have to be set before the step that needs them. Questions and messages pile
 * up during a test, so the expected numbers are running totals rather than what the last step
 * added. Results that arrive later are awaited with comes.
 */
#include "documents/bills/lineeditor.h"
#include "documents/bills/linefromitem.h"
#include "testing/openshop.h"
#include <QSignalSpy>

TEST(LineFromItem, ReadsWhatALabelSays)
{
    using enum DocumentType;
    struct Case
    {
        // The first four values are what goes in: the kind of document, the quantity and total on
        // the label, and the item's sale price. The last two are the quantity and price expected
        // of the line.
        DocumentType type;
        std::optional<double> quantity, total;
        double price, lineQuantity, linePrice;
    };
    // A label with both numbers sets the price of a sale: 12 / 1.5 = 8. With a total alone the
    // quantity follows from the sale price, 12 / 4 = 3, even in a purchase, whose line is still
    // priced at the cost of 2. A sale price of 0 can't be divided by, so the line becomes one
    // piece at 12.
    const Case cases[]{{Sale, {}, {}, 4, 1, 4},     {Purchase, {}, {}, 4, unsaid, 2}, {Loss, {}, {}, 4, unsaid, 0},
                       {Sale, 1.5, {}, 4, 1.5, 4},  {Sale, 1.5, 12, 4, 1.5, 8},       {Sale, {}, 12, 4, 3, 4},
                       {Sale, {}, 12, 0, 1, 12},    {Purchase, 1.5, 12, 4, 1.5, 2},   {Purchase, {}, 12, 4, 3, 2},
                       {Inventory, {}, 12, 4, 3, 0}};
    for (const Case &c : cases) {
        WeighedItem item;
        item.costPrice = 2;
        item.defaultSalePrice.value = c.price;
        item.defaultSalePrice.discount = Discount{AmountType::Percentage, 10};
        item.quantity = c.quantity;
        item.totalPrice = c.total;
        const Line line = lineFromItem(item, rulesOf(c.type), {});
        // NaN is unequal even to itself, so an unsaid quantity has to be tested with isnan.
        EXPECT_TRUE(std::isnan(c.lineQuantity) ? std::isnan(line.quantity) : line.quantity == c.lineQuantity);
        // A line without a price counts as 0 here, which is what the rows for Loss and Inventory
        // expect.
        EXPECT_EQ(line.price ? line.price->value : 0, c.linePrice);
        // A total on the label is final and the item's 10% discount must not lower it again: 12
        // stays 12. Without one the discount applies, so one piece at 4 comes to 3.6.
        if (c.type == Sale)
            EXPECT_EQ(figuresOf(line).total, c.total.value_or(0.9 * c.linePrice * c.lineQuantity)) << "the label says something else";
    }
}

struct OpenBills : testing::Test, OpenShop
{};

TEST_F(OpenBills, AddToAnEqualLineAndOnlyThere)
{
    const Item tea = add("Tea", 10), coffee = add("Coffee", 20, [](Item &item) { item.isActive = false; });
    Settings settings = session.settings();
    // Tea is never counted in here; with this off, selling ten of it needs no answer.
    settings.askForNegativeQuantitySales = false;
    session.setSettings(settings);

    // Ten scans of the same item end in one line of 10, while the inactive coffee adds no line and
    // leaves one message.
    for (int i = 0; i < 10; ++i)
        scan(tea);
    scan(coffee);
    EXPECT_EQ(quantities(), QList<double>{10});
    EXPECT_EQ(messages.rowCount(), 1) << "nobody was told about the inactive item";
    EXPECT_EQ(bill()->total(), 100);

    edit = [](Line line) { // a note for the kitchen makes it another order
        line.kitchenNotes = {{{"111111111111111111111111"}, "hot"}};
        return QVariant::fromValue(line);
    };
    bill()->editLine(bill()->lineAt(0));
    EXPECT_EQ(quantities(), QList<double>{10});
    // The line with the note no longer equals a freshly scanned one, so the first scan starts a
    // second line. The next scan has to find that second line and raise it to 2, leaving the first
    // at 10.
    scan(tea);
    scan(tea);
    EXPECT_EQ(quantities(), (QList<double>{10, 2}));

    // What is stored has other rows, but is the same to its user.
    const Document known = bill()->document();
    const Document stored = run([=](DatabaseService &db) { return saveDocument(db, known); });
    // The spies watch the model that is shown. If replace removed and inserted rows instead of
    // updating them in place, the final lines would look the same and only these signals would
    // tell.
    QSignalSpy removed(bill()->shownLines(), &QAbstractItemModel::rowsRemoved),
        inserted(bill()->shownLines(), &QAbstractItemModel::rowsInserted);
    bill()->replace(stored);
    EXPECT_FALSE(bill()->changed());
    EXPECT_EQ(removed.size() + inserted.size(), 0) << "saving has rebuilt the rows";
    // The line must still be found after the swap for its stored counterpart: it goes from 2 to 3
    // instead of a third line appearing. This is also the first change since the save, so changed
    // turns true.
    scan(tea);
    EXPECT_EQ(quantities(), (QList<double>{10, 3}));
    EXPECT_TRUE(bill()->changed());

    // This document is among the opened ones, not at the till, so its quantities are asked for by
    // name. The tea that the till sold is left out of the purchase, with a second message after
    // the one about coffee.
    OpenDocument *purchase = documents->opened()->openNew(DocumentType::Purchase, QDateTime::currentDateTime());
    documents->opened()->addItem(mapOf(tea));
    EXPECT_TRUE(quantities(purchase).isEmpty());
    EXPECT_EQ(messages.rowCount(), 2) << "nobody was told that it was left out";
}

TEST_F(OpenBills, SellNothingThatIsNotForSaleAndTakeItBack)
{
    // Not being salable stops a sale but not a return, since a customer may bring back what is no
    // longer sold. Opening the return makes it the till's current bill, so the second scan and
    // quantities() both refer to it.
    const Item old = add("Old tea", 10, [](Item &item) { item.isSalable = false; });
    scan(old);
    EXPECT_TRUE(quantities().isEmpty());
    EXPECT_EQ(messages.rowCount(), 1) << "nobody was told why";
    documents->till()->openNew(DocumentType::SaleReturn);
    scan(old);
    EXPECT_EQ(quantities(), QList<double>{1});
}

TEST_F(OpenBills, AskBeforeTheWholeBillTakesMoreThanThereIs)
{
    const Item tea = add("Tea", 10), delivery = add("Delivery", 5, [](Item &item) { item.isService = true; });
    // Five pieces are in stock and every question is answered with no. Of seven scans the first
    // five pass silently and the last two ask and are refused, which gives two questions; the
    // delivery is a service and asks nothing.
    count(tea, 5);
    answer = 1; // no
    for (int i = 0; i < 7; ++i)
        scan(tea);
    scan(delivery);
    EXPECT_EQ(quantities(), (QList<double>{5, 1}));
    ASSERT_EQ(questions.size(), 2);
    // What is compared with the stock is the whole quantity the bill would then have, 5 + 1 = 6,
    // not the single piece being added.
    EXPECT_EQ(questions[0].value("contentProperties").toMap().value("required"), 6);
    EXPECT_EQ(questions[0].value("contentProperties").toMap().value("available"), 5);

    answer = 0;
    // Both clicks are agreed to and both must count, 5 to 6 to 7, each with its own question. The
    // second may not start from the quantity that the first one saw.
    bill()->increase(bill()->lineAt(0));
    bill()->increase(bill()->lineAt(0)); // a double click
    EXPECT_EQ(quantities(), (QList<double>{7, 1}));
    EXPECT_EQ(questions.size(), 4);

    // The bill already holds more than the stock, but a new name doesn't raise the quantity, so
    // the edit passes without a question.
    edit = [](Line line) {
        line.name = "Green tea";
        return QVariant::fromValue(line);
    };
    bill()->editLine(bill()->lineAt(0));
    EXPECT_EQ(quantities(), (QList<double>{7, 1}));
    EXPECT_EQ(questions.size(), 4) << "nothing more leaves the shop";
    answer = 1;
    // Going from 7 to 9 asks again and is refused. Only the quantity falls back to 7; the new name
    // from the same edit is kept.
    edit = [](Line line) {
        line.name = "Black tea";
        line.quantity = 9;
        return QVariant::fromValue(line);
    };
    bill()->editLine(bill()->lineAt(0));
    EXPECT_EQ(quantities(), (QList<double>{7, 1}));
    EXPECT_EQ(questions.size(), 5);
    EXPECT_EQ(bill()->lines().rows()[0].name, "Black tea") << "the rest of the edit is lost";

    // A return brings goods in, so seven pieces against a stock of five raise no question and the
    // running total stays at 5.
    documents->till()->openNew(DocumentType::SaleReturn);
    for (int i = 0; i < 7; ++i)
        scan(tea);
    EXPECT_EQ(quantities(), QList<double>{7});
    EXPECT_EQ(questions.size(), 5) << "what comes back was asked about";
}

TEST_F(OpenBills, SellTheLastOfWhatIsWeighedWithoutAQuestion)
{
    const Item cheese = add("Cheese", 10);
    // As doubles, 0.1 + 0.2 is slightly more than 0.3. A plain comparison with the stock would
    // therefore ask about the last piece of cheese, though exactly what was there is sold.
    count(cheese, 0.3);
    for (const double weight : {0.1, 0.2})
        documents->till()->addItem(weighed(cheese, weight));
    EXPECT_EQ(quantities().size(), 1);
    EXPECT_EQ(questions.size(), 0);
}

TEST_F(OpenBills, LoseNoLineWithoutAQuestion)
{
    const Item delivery = add("Delivery", 5, [](Item &item) { item.isService = true; });
    scan(delivery);
    ASSERT_EQ(quantities(), QList<double>{1});
    const QString line = bill()->lineAt(0);
    // Taking one from a line of 1 would delete it, and so would editing its quantity to 0. Both
    // ways ask first, and after a no the line is still there with 1.
    answer = 1;
    bill()->decrease(line);
    EXPECT_EQ(quantities(), QList<double>{1});
    edit = [](Line line) {
        line.quantity = 0;
        return QVariant::fromValue(line);
    };
    bill()->editLine(line);
    EXPECT_EQ(quantities(), QList<double>{1});
    EXPECT_EQ(questions.size(), 2);
    answer = 0;
    bill()->removeLine(line);
    // The id is stale now, so the second call must neither ask nor touch another line: three
    // questions in all.
    bill()->removeLine(line); // it is gone by then
    EXPECT_TRUE(quantities().isEmpty());
    EXPECT_EQ(questions.size(), 3);

    OpenDocument *loss = documents->opened()->openNew(DocumentType::Loss, QDateTime::currentDateTime());
    // A loss takes a line with the quantity 0, and decreasing it gives -1 instead of removing the
    // line. Reaching or passing zero thus ends a line at the till but not here.
    documents->opened()->addItem(weighed(delivery, 0));
    ASSERT_TRUE(comes([&] { return loss->lineCount() == 1; }));
    loss->decrease(loss->lineAt(0));
    EXPECT_EQ(quantities(loss), QList<double>{-1});
}

TEST_F(OpenBills, ShowInACountWhatWasThereAndThen)
{
    const Item tea = add("Tea", 10);
    count(tea, 8); // yesterday
    // Eight were counted yesterday and one is sold now, so the stock is 7 at present and was 8 an
    // hour ago.
    sell({tea});
    OpenDocument *counting = documents->opened()->openNew(DocumentType::Inventory, QDateTime::currentDateTime());
    documents->opened()->addItem(weighed(tea, 7));
    ASSERT_EQ(quantities(counting).size(), 1);
    // The stock is filled in some time after the line or the date changes, so the cell is polled
    // until it shows the expected number.
    const auto isThere = [&](double stock) {
        return comes([&] { return counting->lines().data(counting->lines().index(0), DocumentLines::Stock) == stock; });
    };
    EXPECT_TRUE(isThere(7));
    // An hour back lies between the count and the sale, hence 8. An empty date means the present
    // again, hence 7.
    counting->setInventoryDate(QDateTime::currentDateTime().addSecs(-3600));
    EXPECT_TRUE(isThere(8));
    counting->setInventoryDate({});
    EXPECT_TRUE(isThere(7));
    edit = [](Line line) {
        // Stock belongs to one inventory. Nothing was ever counted in this other one, so the line
        // has to show 0 and not keep the 7 of the old one.
        line.inventory.id = "another";
        return QVariant::fromValue(line);
    };
    counting->editLine(counting->lineAt(0));
    EXPECT_TRUE(isThere(0));
}

TEST_F(OpenBills, LetNoLinePayForAnother)
{
    const Item rice = add("Rice", 19.99, [](Item &item) { item.isService = true; }),
               given = add("Given", 2, [](Item &item) {
                   item.isService = true;
                   // The discount exceeds the price, 2 - 15 = -13. Alone such a line would be
                   // negative, and beside the rice it would quietly lower what the rice costs, so
                   // the scan is refused with the first message.
                   item.salePriceList[0].discount = item.defaultSalePrice.discount = Discount{AmountType::Value, 15};
               });
    scan(rice);
    scan(rice);
    scan(given);
    EXPECT_EQ(quantities(), QList<double>{2});
    edit = [](Line line) {
        // The discount is for the whole line: 2 * 19.99 - 39 = 0.98. With one piece less it would
        // be 19.99 - 39 = -19.01, so the decrease is refused with the second message.
        line.discount = Discount{AmountType::Value, 39};
        return QVariant::fromValue(line);
    };
    bill()->editLine(bill()->lineAt(0));
    bill()->decrease(bill()->lineAt(0));
    EXPECT_EQ(quantities(), QList<double>{2});
    EXPECT_EQ(bill()->total(), 0.98);
    EXPECT_EQ(messages.rowCount(), 2) << "one for each refusal";

    // The same rule holds when saving, for each line and not just for the sum. The first line
    // comes to -19.01 and the second to 3 * 19.99 = 59.97; the bill as a whole is positive at
    // 40.96 and must still be rejected. The id is cleared so that the copy counts as a line of its
    // own.
    Document bad = bill()->document();
    bad.lines[0].quantity = 1;
    bad.lines.append(bad.lines[0]);
    bad.lines[1].id.clear();
    bad.lines[1].discount = {};
    bad.lines[1].quantity = 3;
    EXPECT_THROW(run([=](DatabaseService &db) { return saveDocument(db, bad); }), Failure) << "the others pay for it";
}

TEST_F(OpenBills, GiveWhatIsScannedDuringASaveToTheNextBill)
{
    const Item delivery = add("Delivery", 5, [](Item &item) { item.isService = true; });
    OpenDocument *first = bill();
    scan(delivery);
    ASSERT_EQ(quantities(), QList<double>{1});
    // A busy bill must stay as it is. The two scans are held back for the bill that follows,
    // whereas increase is aimed at this very line and is dropped.
    first->setBusy(true);
    scan(delivery);
    scan(delivery);
    first->increase(first->lineAt(0));
    // Gives a late change the time to arrive; without the wait the check could pass just before
    // the bill changed.
    QTest::qWait(50);
    EXPECT_EQ(first->quantity(), 1) << "a bill changed while it was being saved";
    documents->till()->close(first->key());
    // Closing the only bill makes the till open an empty one, which receives both scans that were
    // held.
    EXPECT_EQ(quantities(), QList<double>{2});
    EXPECT_EQ(documents->till()->count(), 1);

    Document confirmed = bill()->document();
    // A bill with a submission time is confirmed and takes no further items, so its quantity stays
    // at 2.
    confirmed.submittedAt = QDateTime::currentDateTime();
    bill()->replace(confirmed);
    scan(delivery);
    EXPECT_EQ(quantities(), QList<double>{2});
}

TEST_F(OpenBills, CloseAfterAQuestionAndDropTheDraft)
{
    const Item delivery = add("Delivery", 5, [](Item &item) { item.isService = true; });
    scan(delivery);
    ASSERT_EQ(quantities(), QList<double>{1});
    // The bill counts as a loss while its line exists only in memory, and no longer once the
    // stored version has replaced it.
    EXPECT_FALSE(documents->losses().isEmpty());
    const Document known = bill()->document();
    bill()->replace(run([=](DatabaseService &db) { return saveDocument(db, known); }));
    EXPECT_TRUE(documents->losses().isEmpty());
    const QString key = bill()->key();
    answer = 1;
    documents->till()->askToClose(key);
    ASSERT_TRUE(comes([&] { return questions.size() == 1; }));
    // The answer is handled after the question appears; the pause lets a wrong closing happen
    // before the checks.
    QTest::qWait(20);
    EXPECT_EQ(bill()->key(), key);
    EXPECT_EQ(rows("Documents"), 1);
    answer = 0;
    ASSERT_TRUE(comes([&] {
        documents->till()->askToClose(key); // asks nothing as long as the last answer is under way
        return questions.size() == 2;
    }));
    // The question has been asked but its yes is not yet handled. The bill must be looked at again
    // when the answer arrives: a busy one stays open and keeps its draft.
    bill()->setBusy(true); // being paid by the time of the answer
    QTest::qWait(20);
    ASSERT_EQ(bill()->key(), key);
    EXPECT_EQ(rows("Documents"), 1);
    bill()->setBusy(false);
    const auto execute = [this](const QByteArray &sql) {
        session.worker().runOnDatabaseWorker([sql](DatabaseService &db) { db.executeBatch(sql); }).waitForFinished();
    };
    QObject::connect(&messages, &Messages::questionAsked, &messages, [this](int id) { messages.answer(id, 0, true); }); // its draft, too
    // The trigger makes every DELETE on Documents fail. The draft then can't be dropped, so the
    // bill has to stay open with an error message; closing it would leave a stored draft that no
    // open bill shows.
    execute("CREATE TRIGGER full BEFORE DELETE ON Documents BEGIN SELECT RAISE(ABORT, 'full'); END");
    documents->till()->askToClose(key);
    ASSERT_TRUE(comes([&] { return messages.rowCount() == 1; }));
    EXPECT_EQ(bill()->key(), key) << "an order that nobody sees any more";
    execute("DROP TRIGGER full");
    documents->till()->askToClose(key);
    // Once deleting works, the same request closes the bill, the till shows an empty one under
    // another key, and the draft's row is gone.
    ASSERT_TRUE(comes([&] { return bill()->key() != key; }));
    EXPECT_EQ(bill()->lineCount(), 0);
    EXPECT_EQ(rows("Documents"), 0);
}

TEST_F(OpenBills, ReckonWhatIsTypedIntoALine)
{
    struct Case
    {
        const char *type;
        bool keepsQuantity;
        double quantity, price, discount;
        AmountType kind;
        double sum, newQuantity, newPrice;
        Maybe<Discount> ofPrice = {};
    };
    using enum AmountType;
    // A typed sum changes the price if the quantity is kept, 100 / 8 = 12.5, and else the
    // quantity, 25 / 10 = 2.5. Discounts are reckoned backwards: (25 + 5) / 10 = 3 with 5 off the
    // line, 25 / (10 * 0.5) = 5 with 50%, and 18 + 2 = 20 for a price with 2 off. Where this would
    // divide by zero, as with no quantity, no price or 100% off, nothing changes.
    const Case cases[]{{"Purchase", true, 8, 2, 0, Value, 100, 8, 12.5},
                       {"Purchase", true, 3, 2, 0, Value, 10, 3, 10.0 / 3},
                       {"Purchase", true, 0, 2, 0, Value, 100, 0, 2},
                       {"Sale", false, 1, 10, 0, Value, 25, 2.5, 10},
                       {"Sale", false, 1, 10, 5, Value, 25, 3, 10},
                       {"Sale", false, 1, 10, 50, Percentage, 25, 5, 10},
                       {"Sale", false, 1, 0, 0, Value, 25, 1, 0},
                       {"Sale", false, 1, 10, 100, Percentage, 25, 1, 10},
                       {"Sale", false, 1, 12, 0, Value, 18, 1.8, 12, Discount{Value, 2}},
                       {"Purchase", true, 1, 12, 0, Value, 18, 1, 20, Discount{Value, 2}},
                       {"Purchase", true, 3, 12, 0, Value, 10, 3, 20.0 / 3, Discount{Percentage, 50}},
                       {"Purchase", true, 3, 12, 0, Value, 0, 3, 12, Discount{Percentage, 100}}};
    for (const Case &c : cases) {
        Line line;
        line.quantity = c.quantity;
        ItemPrice price;
        price.value = c.price;
        price.discount = c.ofPrice;
        line.price = price;
        if (c.discount)
            line.discount = Discount{c.kind, c.discount, {}};
        LineEditor editor;
        editor.setType(c.type);
        editor.setLine(QVariant::fromValue(line));
        EXPECT_EQ(editor.keepsQuantity(), c.keepsQuantity);
        editor.setSum(c.sum);
        EXPECT_EQ(editor.quantity(), c.newQuantity) << c.type << c.sum;
        EXPECT_EQ(editor.price(), c.newPrice) << c.type << c.sum;
        // The typed sum must come back exactly where the price was fitted to it. Three pieces for
        // 10 need a price of 10 / 3; rounded to 3.33 it would give 9.99.
        EXPECT_TRUE(!c.keepsQuantity || !c.quantity || editor.total() == c.sum) << "it comes to another sum than was typed";
    }

    LineEditor haggled;
    haggled.setLine(QVariant::fromValue(lineFromItem({add("Phone", 400)}, rulesOf(DocumentType::Sale), {})));
    haggled.setSum(350);
    EXPECT_EQ(haggled.quantity(), 0.875);
    // Switching afterwards applies the typed sum anew to the line as it was before: first 350 /
    // 400 = 0.875 pieces at 400, then one piece at 350, not 0.875 pieces at 400.
    haggled.setKeepsQuantity(true);
    EXPECT_EQ(haggled.quantity(), 1) << "nobody has left the sum's field yet";
    EXPECT_EQ(haggled.price(), 350);

    const Item cup = add("Cup", 10, [](Item &item) { item.isQuantityDividable = false; });
    LineEditor editor;
    editor.setLine(QVariant::fromValue(lineFromItem({cup}, rulesOf(DocumentType::Sale), {})));
    // A sum of 25 would be 2.5 cups, which can't be divided, so the editor asks. Answer 0 leaves
    // the quantity as it was, 1 rounds up to 3 and 2 rounds down to 2. The order matters, since
    // the first row relies on the 1 the line began with.
    for (const auto &[given, kept] : {std::pair(0, 1.0), std::pair(1, 3.0), std::pair(2, 2.0)}) {
        answer = given;
        editor.setSum(25);
        EXPECT_TRUE(editor.asking());
        ASSERT_TRUE(comes([&] { return !editor.asking(); }));
        EXPECT_EQ(editor.quantity(), kept);
    }
    answer = 1;
    editor.weigh(3.25);
    ASSERT_TRUE(comes([&] { return !editor.asking(); }));
    EXPECT_EQ(editor.quantity(), 4);
    // A scale may report nothing, less than nothing or no number; each is ignored and the 4 stays.
    for (const double nothing : {0.0, -1.0, qQNaN()})
        editor.weigh(nothing);
    EXPECT_EQ(editor.quantity(), 4) << "a line without a quantity is deleted";
    // 10 - 15 is below zero, so there is an error and the line isn't sound. The same 15 as a
    // percentage gives 8.5 and clears it.
    editor.setPriceDiscount({{"type", "Value"}, {"value", 15}});
    EXPECT_FALSE(editor.priceDiscountError().isEmpty());
    EXPECT_FALSE(editor.isSound()) << "a price became negative";
    editor.setPriceDiscount({{"type", "Percentage"}, {"value", 15}}); // what was typed was meant like this
    EXPECT_EQ(editor.netPrice(), 8.5);
    EXPECT_TRUE(editor.isSound());
    // The editor remembers the chosen kind while its number is still 0, but the line it hands out
    // carries no discount at all.
    editor.setPriceDiscount({{"type", "Percentage"}, {"value", 0}});
    EXPECT_EQ(editor.priceDiscount().value("type"), "Percentage") << "the choice went before a number was typed";
    EXPECT_FALSE(editor.line().value<Line>().price->discount) << "a discount of nothing is stored";
}

TEST_F(OpenBills, TellTheKitchenWhatIsTyped)
{
    LineEditor editor;
    editor.setLine(QVariant::fromValue(lineFromItem({add("Tea", 10)}, rulesOf(DocumentType::Sale), {})));
    // Notes are trimmed before they are compared, so " hot " and "hot" are one note. Each new one
    // is also stored in KitchenNotes, which happens later and is therefore awaited.
    editor.addNote(" hot ");
    editor.addNote("hot");
    editor.addNote("sweet");
    EXPECT_EQ(editor.notes(), (QStringList{"hot", "sweet"}));
    ASSERT_TRUE(comes([&] { return rows("KitchenNotes") == 2; })) << "they are not offered again";
    Document sale = newDocument(DocumentType::Sale, Author(*session.user()));
    sale.lines = {editor.line().value<Line>()};
    sale = run([sale](DatabaseService &db) { return saveDocument(db, sale); });
    EXPECT_EQ(sale.lines[0].kitchenNotes.size(), 2);
}

TEST_F(OpenBills, KnowTheCostThatTheirCashierMayNotSee)
{
    const Item tea = add("Tea", 10, [](Item &item) { item.isService = true; });
    signInCashier({PermissionKey::canShowItems});
    RecordList *items = session.lists().list("items");
    ASSERT_TRUE(comes([&] { return items->provide({tea.id}); }));
    // The record is filtered by the cashier's permissions and has no cost. Since this very map is
    // what goes to the till, the line's cost of 5 can't come from it and has to be looked up in
    // the shop.
    const QVariantMap shown = items->record(tea.id);
    EXPECT_EQ(shown["name"], "Tea");
    EXPECT_FALSE(shown.contains("costPrice"));
    EXPECT_FALSE(session.lists().list("itemGroups")->canAdd()) << "who only looks at items sorts none";
    documents->till()->addItem(shown);
    ASSERT_EQ(quantities(), QList<double>({1}));
    EXPECT_EQ(bill()->lines().rows().first().costPrice, 5);
}

TEST_F(OpenBills, KeepPricesFromThoseWhoMayNotChangeThem)
{
    // The item itself allows another name and cost, so only the cashier's permissions can hold the
    // line back. Each setter below has to leave it alone, which the comparison of the whole line
    // shows at once.
    const Item tea = add("Tea", 10, [](Item &item) { item.canChangeName = item.canChangeCost = true; });
    signInCashier({PermissionKey::canEditItemCost}); // but not to see it

    LineEditor editor;
    const Line line = lineFromItem({tea}, rulesOf(DocumentType::Sale), {});
    editor.setLine(QVariant::fromValue(line));
    editor.setName("x");
    editor.setCostPrice(1);
    editor.setPrice(1);
    editor.setKeepsQuantity(true); // else a sum would change the price
    editor.setSum(10.5);
    editor.setSum(10);
    editor.setDiscount({{"type", "Value"}, {"value", 5}});
    editor.setPriceDiscount({{"type", "Value"}, {"value", 5}});
    EXPECT_EQ(editor.line().value<Line>(), line);
    editor.setType("Purchase");
    EXPECT_FALSE(editor.canShowPrice()) << "what the shop has paid is told by its line";

    OpenDocument sale(newDocument(DocumentType::Sale, {}), session);
    // The discount of a whole bill would get round the same limit, so it is refused too.
    sale.setDiscount({{"type", "Value"}, {"value", 5}});
    EXPECT_FALSE(sale.document().discount);
}

TEST_F(OpenBills, SayWhateverMakesThemCheaperThanTheyMayBe)
{
    const Item tea = add("Tea", 10, [](Item &item) {
        item.isService = true;
        item.salePriceList[0].minPrice = item.defaultSalePrice.minPrice = 8;
    });
    const auto priced = [](const auto &change) {
        // The returned function is stored in edit and runs later, so it keeps its own copy of
        // change.
        return [change](Line line) {
            ItemPrice price = *line.price;
            change(line, price);
            line.price = price;
            return QVariant::fromValue(line);
        };
    };
    const auto lowered = [&](double value, double off, double offLine) {
        return priced([=](Line &line, ItemPrice &price) {
            price.value = value;
            price.discount = Discount{AmountType::Value, off};
            line.discount = Discount{AmountType::Value, offLine};
        });
    };
    struct Case
    {
        double price, off, offLine, offBill;
        bool isTold;
    };
    // The least price is 8, and what counts is what remains after every reduction. Exactly 8 is
    // allowed, also as 10 less 20%; 10 less 21% is 7.9 and 9 less 12% is 7.92, which are told. The
    // cashier is only told: the line keeps its quantity of 1 either way.
    for (const Case &c : {Case{8, 0, 0, 0, false}, Case{2.7, 0, 0, 0, true}, Case{10, 3, 0, 0, true}, Case{10, 0, 3, 0, true},
                          Case{10, 0, 0, 20, false}, Case{10, 0, 0, 21, true}, Case{9, 0, 0, 12, true}}) {
        SCOPED_TRACE(testing::Message() << c.price << ' ' << c.off << ' ' << c.offLine << ' ' << c.offBill);
        scan(tea);
        ASSERT_EQ(quantities(), QList<double>{1});
        edit = lowered(c.price, c.off, c.offLine);
        bill()->editLine(bill()->lineAt(0));
        EXPECT_EQ(quantities(), QList<double>{1});
        const int before = messages.rowCount();
        // Imitates typing, 2.1 and then 21. The two steps together may add one message at most.
        for (const double typed : {c.offBill / 10, c.offBill})
            bill()->setDiscount({{"type", "Percentage"}, {"value", typed}});
        EXPECT_EQ(messages.rowCount() > 0, c.isTold);
        EXPECT_LE(messages.rowCount() - before, 1) << "again at every key";
        // Messages and the bill are cleared so that the next case starts with no message and a
        // fresh line at the item's own price.
        messages.closeAll(Messages::Error);
        documents->till()->close(bill()->key());
    }
}
