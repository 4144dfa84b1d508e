#include "cash/shifts/shiftfigures.h"
#include "cash/shifts/shiftsrepository.h"
#include "data/settingsrepository.h"
#include "ledger/balances.h"
#include "ledger/ledgershop.h"
#include "ledger/salesfigures.h"
#include "testing/waiting.h"
#include <gtest/gtest.h>
#include <map>

using enum DocumentType;

/// A day with two cashiers, of which the test keeps its own account.
struct Day : testing::Test, LedgerShop
{
    Author omar = run([](DatabaseService &db) {
        User user{{}, "Omar", {}, "omar"};
        user.role = readRecords<Role>(db).first();
        return Author(insertRecord(db, user));
    });
    PaymentMethod card = run([](DatabaseService &db) { return insertRecord(db, PaymentMethod{{}, "Card"}); });
    std::map<QString, double> lies; ///< in each account, by its title

    Payment into(const FundAccount &account, double value, const PaymentMethod &method) { return {{}, value, method, account}; }
    void trade(DocumentType type, const QList<Line> &lines, const QList<Payment> &payments, const Author &by,
               const Maybe<Discount> &discount = {})
    {
        Document bill = newDocument(type, by, QDateTime::currentDateTime());
        bill.lines = lines;
        bill.discount = discount;
        documents.pay(bill, payments, by).result();
        for (const Payment &payment : payments)
            lies[payment.fundAccount.title] += type == SaleReturn ? -payment.value : payment.value;
    }
    Document voucher(DocumentType type, double value, const Author &by, bool isConfirmed = true)
    {
        Document voucher = newDocument(type, by, QDateTime::currentDateTime());
        voucher.payments = {into(drawer, value, cash)};
        if (type == MoneyTransfer)
            voucher.toFundAccount = safe;
        if (isConfirmed)
            voucher.submittedAt = QDateTime::currentDateTime();
        if (isConfirmed)
            lies["Drawer"] -= value;
        if (type == MoneyTransfer)
            lies["Safe"] += value;
        return documents.save(voucher).result();
    }
    void spend(const Document &voucher, const Author &by)
    {
        run([=](DatabaseService &db) {
            db.execute("INSERT INTO Expenses (id, title, voucher, createdAt, \"by\") VALUES (?, 'fuel', ?, ?, ?)", generateObjectId(),
                       voucher.id, QDateTime::currentDateTime(), by.id);
            return 0;
        });
    }
    Shift close()
    {
        QTest::qSleep(2); // neither what was before nor what comes next has the same moment
        const QDateTime end = QDateTime::currentDateTime();
        QTest::qSleep(2);
        Shift shift;
        shift.endDate = end;
        shift.hash = "x";
        return ShiftsRepository(worker).save(shift).result();
    }
    QList<ShiftFigures> figures(const QDateTime &end)
    {
        return run([end](DatabaseService &db) { return readShiftFigures(db, end); });
    }
};

static double in(const NamedAmounts &amounts, const QString &name)
{
    const auto found = std::find_if(amounts.begin(), amounts.end(), [&](const auto &amount) { return amount.first == name; });
    return found == amounts.end() ? 0 : found->second;
}

TEST_F(Day, AllFiguresOfAShiftAgree)
{
    trade(Sale, {line(tea, 10)}, {into(drawer, 100, cash)}, seller);
    const Shift yesterday = close();
    const std::map<QString, double> before = lies;

    trade(Sale, {line(tea, 2), line(coffee, 1)}, {into(drawer, 20, cash), into(safe, 4.5, card)}, seller);
    trade(Sale, {line(tea, 1)}, {into(drawer, 9, cash)}, omar, Discount{AmountType::Value, 1, {}});
    trade(SaleReturn, {line(coffee, 1)}, {into(drawer, 4.5, cash)}, omar);
    spend(voucher(PaymentOut, 3, seller), omar);
    spend(voucher(PaymentOut, 50, seller, false), seller); // promised
    voucher(MoneyTransfer, 15, seller);
    const Shift today = close();
    trade(Sale, {line(tea, 1)}, {into(drawer, 10, cash)}, omar); // of the next one
    lies["Drawer"] -= 10;

    const QList<ShiftFigures> parts = figures(today.endDate);
    ASSERT_EQ(parts.size(), 3);
    const ShiftFigures &all = parts[0], &mona = parts[1], &second = parts[2];
    EXPECT_EQ(second.userName, "Omar");
    EXPECT_EQ(all[Sale].total, 33.5);
    EXPECT_EQ(all[Sale].discount, 1);
    EXPECT_EQ(all[SaleReturn].total, 4.5);
    EXPECT_EQ(all.expenses, 3);
    EXPECT_EQ(second.expenses, 3) << "of whoever wrote it down";
    EXPECT_EQ(all.paidIn.total, 33.5);
    EXPECT_EQ(in(all.paidIn.methods, "Card"), 4.5);
    EXPECT_EQ(all.paidOut.total, 7.5);
    EXPECT_EQ(all.transferred.total, 15);
    EXPECT_EQ(all.balance, 26);
    EXPECT_EQ(all.documents, 8) << "three bills with their vouchers, an expense's and the transfer";
    EXPECT_EQ(all.documents, mona.documents + second.documents);
    EXPECT_EQ(all.balance, mona.balance + second.balance);

    for (const FundAccount &account : {drawer, safe}) {
        const double moved = toAmount(lies[account.title] - (before.contains(account.title) ? before.at(account.title) : 0));
        EXPECT_EQ(in(all.accounts, account.title), moved);
        EXPECT_EQ(toAmount(in(mona.accounts, account.title) + in(second.accounts, account.title)), moved);
        const FundHistory history =
            run([&](DatabaseService &db) { return readFundHistory(db, account.id, {.shiftEnd = today.endDate}, FundOrder::NewestFirst); });
        EXPECT_EQ(history.movements.first().balance, toAmount(lies[account.title]));
        EXPECT_EQ(toAmount(history.initial + moved), toAmount(lies[account.title]));
        for (const FundMovement &movement : history.movements)
            EXPECT_EQ(movement.method == "Card", movement.change == 4.5) << "the part of a split payment that went elsewhere";
    }
    const DashboardPeriod shift{DashboardPeriod::ClosedShift, today};
    EXPECT_EQ(run([&](DatabaseService &db) { return readSalesSummary(db, shift.filter()).netTotal; }), 29);
    EXPECT_EQ(run([&](DatabaseService &db) { return readTotalExpenses(db, shift.filter()); }), 3);
    EXPECT_EQ(run([&](DatabaseService &db) { return readFundBalances(db).value(drawer.id); }), toAmount(lies["Drawer"] + 10));

    const QList<ShiftFigures> open = figures(QDateTime::currentDateTime());
    ASSERT_EQ(open.size(), 2);
    EXPECT_EQ(open[0][Sale].total, 10);
    EXPECT_EQ(figures(yesterday.endDate)[0].balance, 100);

    const auto deletedSince = [&](const Shift &shift) {
        return run([&](DatabaseService &db) { return countDeletedSince(db, shift.endDate); });
    };
    documents.remove(run([&](DatabaseService &db) { return readDocumentIds(db, documentsOfShift(yesterday.endDate)); })).waitForFinished();
    EXPECT_EQ(deletedSince(yesterday), 2) << "nobody knows why a paper from its end says something else";
    EXPECT_EQ(deletedSince(today), 0);
}

TEST_F(Day, ShiftsAndTheirOrdersAreCounted)
{
    const auto order = [&] { return documents.pay(newBill(), {payment(24.5)}, seller).result().bill.orderNumber; };
    EXPECT_EQ(order(), 1);
    EXPECT_EQ(order(), 2);
    const Shift first = close();
    EXPECT_EQ(first.number, 1);
    EXPECT_EQ(order(), 1);
    const Shift second = close();
    const ShiftsRepository shifts(worker);
    shifts.remove(first).waitForFinished();
    EXPECT_EQ(close().number, 3);
    Shift late = second; // the clock was put back since
    late.id.clear();
    late.endDate = second.endDate.addDays(-1);
    EXPECT_EQ(shifts.save(late).result().number, 4);

    Shift noted = second;
    noted.notes = "two coins short";
    noted.endDate = QDateTime::currentDateTime();
    shifts.save(noted).waitForFinished();
    const Shift stored = shifts.byId(second.id).result().value();
    EXPECT_EQ(stored.notes, noted.notes);
    EXPECT_EQ(stored.endDate, second.endDate) << "a closed shift keeps its end";
}

TEST_F(Day, NothingJoinsAClosedShiftWhenTheClockIsPutBack)
{
    const auto sell = [&](double quantity) {
        Document bill = newDocument(Sale, seller);
        bill.lines = {line(tea, quantity)};
        return documents.pay(bill, {payment(10 * quantity)}, seller).result().bill;
    };
    const auto openEnd = [&] { return run([](DatabaseService &db) { return readOpenShiftEnd(db, QDateTime::currentDateTime()); }); };
    sell(1);
    execute("UPDATE Documents SET submittedAt = strftime('%Y-%m-%dT%H:%M:%f', submittedAt, '+50 minutes')"); // the hour that comes twice
    const QDateTime now = QDateTime::currentDateTime();
    EXPECT_EQ(figures(openEnd())[0][Sale].total, 10) << "what was sold before is still of this shift";
    Shift early;
    early.hash = "x";
    early.endDate = now.addSecs(3600);
    early = ShiftsRepository(worker).save(early).result();

    EXPECT_EQ(sell(2).orderNumber, 2);
    const Document third = sell(3);
    EXPECT_EQ(third.orderNumber, 3);
    EXPECT_LT(third.date, now.addSecs(600)) << "what people read is the time of the clock";
    Document late = newBill(); // confirmed while a question was open, or by whoever would like to
    late.submittedAt = now.addDays(-1);
    documents.save(late).waitForFinished();
    const Document counted = documents.save(newBill(DocumentType::Inventory)).result();
    EXPECT_TRUE(documents.confirm(counted.id, seller).result().submittedAt.isValid());
    EXPECT_EQ(figures(early.endDate)[0][Sale].total, 10);
    EXPECT_EQ(figures(openEnd())[0][Sale].total, 74.5);

    const Shift next = close();
    EXPECT_GT(next.endDate, early.endDate);
    EXPECT_EQ(figures(next.endDate)[0][Sale].total, 74.5);
    EXPECT_EQ(figures(early.endDate)[0][Sale].total, 10);
    EXPECT_EQ(figures(openEnd()).size(), 1);
}

TEST_F(Day, OrdersAreNumberedByTheDocumentsOfTheShift)
{
    const auto pay = [&](const Document &bill) { return documents.pay(bill, {payment(24.5)}, seller).result().bill; };
    const Document sold = pay(newBill()), held = documents.save(newBill()).result();
    EXPECT_EQ(held.orderNumber, 2);
    close();
    EXPECT_EQ(pay(newBill()).orderNumber, 1);
    EXPECT_EQ(pay(held).orderNumber, 2);
    EXPECT_EQ(pay(newBill()).orderNumber, 2) << "what was held over from the shift before has a number of that one";
    EXPECT_EQ(pay(copyOf(sold, QDateTime::currentDateTime())).orderNumber, 3);
    const Document waiting = documents.save(newBill()).result(); // and so has the kitchen
    EXPECT_EQ(waiting.orderNumber, 4);
    EXPECT_EQ(pay(newBill()).orderNumber, 5);
}

TEST_F(Day, WhatIsSoldWithAnEmptyBatteryComesAfterAllOthers)
{
    const Client salma = run([](DatabaseService &db) {
        Settings settings;
        settings.posName = "Oasis";
        saveSettings(db, settings);
        return insertRecord(db, Client{{}, "Salma"});
    });
    const auto sell = [&] {
        Document bill = newBill();
        bill.client = salma;
        return documents.pay(bill, {}, seller).result().bill;
    };
    sell();
    execute("UPDATE Settings SET createdAt = strftime('%Y-%m-%dT%H:%M:%f', createdAt, '+9 years')"); // the clock has begun anew
    for (const char *column : {"date", "submittedAt", "inventoryDate"})
        execute(QByteArray("UPDATE Documents SET ") + column + " = strftime('%Y-%m-%dT%H:%M:%f', " + column + ", '+10 years')");
    const Document bill = sell();
    EXPECT_EQ(bill.orderNumber, 2);
    EXPECT_LT(bill.date, QDateTime::currentDateTime().addSecs(600)) << "what people read is the time of the clock";
    const BalanceChange owed = run([&](DatabaseService &db) {
        returnToPresent(db, QDateTime::currentDateTime()); // as when somebody deletes a shift now
        return readBalanceChanges(db, {salma.id}, {bill.id}).value(bill.id);
    });
    EXPECT_EQ(owed, (BalanceChange{-24.5, -49})) << "her receipt leaves out what she owed before";
    execute("UPDATE Settings SET createdAt = strftime('%Y-%m-%dT%H:%M:%f', 'now', 'localtime', '-1 day')"); // it was ahead for a while
    EXPECT_LT(sell().submittedAt, QDateTime::currentDateTime().addSecs(600));
}

TEST_F(Day, TimeGoesOnFromNowOnceWhatWasDatedAheadIsDeleted)
{
    const auto openEnd = [&] { return run([](DatabaseService &db) { return readOpenShiftEnd(db, QDateTime::currentDateTime()); }); };
    const QDateTime now = QDateTime::currentDateTime(), nextYear = now.addYears(1);
    const Shift before = close();
    PaidBill wrong = documents.pay(newBill(), {payment(24.5)}, seller).result(); // while the clock was a year ahead
    for (const char *column : {"submittedAt", "date"})
        execute(QByteArray("UPDATE Documents SET ") + column + " = strftime('%Y-%m-%dT%H:%M:%f', " + column + ", '+1 year')");
    Shift ahead; // closed before anybody noticed
    ahead.hash = "x";
    ahead.endDate = openEnd();
    EXPECT_GT(ahead.endDate, now.addDays(360));
    ahead = ShiftsRepository(worker).save(ahead).result();
    const QList<PaidBill> later{documents.pay(newBill(), {payment(24.5)}, seller).result(),
                                documents.pay(newBill(), {payment(24.5)}, seller).result()};
    EXPECT_GT(later[0].bill.submittedAt, nextYear);

    ShiftsRepository(worker).remove(ahead).waitForFinished();
    EXPECT_GT(openEnd(), nextYear) << "the wrong ones are still of this shift";
    run([&](DatabaseService &db) {
        markDeleted(db, {wrong.bill.id, wrong.voucher->id});
        return 0;
    });
    const QDateTime end = openEnd();
    EXPECT_LT(end, now.addSecs(600));
    EXPECT_EQ(figures(end)[0][Sale].total, 49) << "of what was sold meanwhile nothing is lost";
    const auto confirmed = [&](const Document &document) { return documents.load({document.id}).result().first().submittedAt; };
    EXPECT_EQ(confirmed(later[0].bill), confirmed(*later[0].voucher));
    EXPECT_LT(confirmed(later[0].bill), confirmed(later[1].bill));
    EXPECT_GT(confirmed(later[0].bill), before.endDate);
    EXPECT_LT(close().endDate, now.addSecs(600));
}

TEST_F(Day, AFingerprintTellsWhetherADocumentWasChanged)
{
    const ShiftsRepository shifts(worker);
    const auto fingerprint = [&](const QDateTime &end) {
        QString found;
        shifts.fingerprint(end).then([&](const QString &text) { found = text; });
        EXPECT_TRUE(comes([&] { return !found.isEmpty(); }));
        return found;
    };
    const QDateTime end = QDateTime::currentDateTime();
    EXPECT_TRUE(shifts.isEmpty(end).result());
    EXPECT_EQ(fingerprint(end), "44136fa355b3678a1146ad16f7e8649e94fb4fc21fe77e8310c060f61caaff8a") << "that of {}";

    trade(Sale, {line(tea, 1)}, {into(drawer, 10, cash)}, seller);
    trade(Sale, {line(tea, 2)}, {into(drawer, 20, cash)}, seller);
    const QDateTime later = QDateTime::currentDateTime();
    EXPECT_FALSE(shifts.isEmpty(later).result());
    const QString sold = fingerprint(later);
    EXPECT_EQ(fingerprint(later), sold);
    execute("UPDATE Payments SET value = 19 WHERE value = 20");
    EXPECT_NE(fingerprint(later), sold);
}
