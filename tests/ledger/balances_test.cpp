#include "ledger/balances.h"
#include "ledger/documentpage.h"
#include "ledger/salesfigures.h"
#include "ledger/shopwithdocuments.h"
#include "records/shop.h"
#include "testing/printing.h"
#include <gtest/gtest.h>
#include <random>

using enum DocumentType;

struct ShopFigures : testing::Test, ShopWithDocuments
{
    double owed(const Client &client) { return readClientBalances(db, {client.id}).value(client.id); }
    Item tea = item("tea", 2), milk = item("milk", 1);
    Client mona = client("Mona"), omar = client("عمر");
};

TEST_F(ShopFigures, BalancesAClient)
{
    EXPECT_EQ(owed(mona), 0);
    Line two = line(tea, 2, 10, amountOff(1));
    ItemPrice price = *two.price;
    price.discount = percent(10);
    two.price = price;
    Document sale;
    sale.lines = {two};
    sale.discount = percent(50);
    sale.client = mona;
    const Document stored = add(sale);
    EXPECT_EQ(owed(mona), -8.5);
    pay(PaymentIn, {payment(8, drawer), payment(0.5, safe)}, mona);
    EXPECT_EQ(owed(mona), 0);
    EXPECT_EQ(readClientBalances(db, {mona.id, omar.id}), (QHash<QString, double>{{mona.id, 0}}));
}

TEST_F(ShopFigures, TakesABillAndItsOwnPaymentAsOne)
{
    const auto sell = [&](double price, bool isPaid) {
        Document sale;
        sale.lines = {line(tea, 1, price)};
        sale.client = mona;
        sale = add(sale);
        if (isPaid) {
            Document voucher;
            voucher.type = PaymentIn;
            voucher.payments = {payment(price, drawer)};
            voucher.client = mona;
            voucher.submittedAt = sale.submittedAt;
            add(voucher);
        }
        return readBalanceChanges(db, {mona.id}, {sale.id}).value(sale.id);
    };
    EXPECT_EQ(sell(10, true), (BalanceChange{0, 0}));
    EXPECT_EQ(sell(7, false), (BalanceChange{0, -7}));
    EXPECT_EQ(sell(5, true), (BalanceChange{-7, -7}));
}

TEST_F(ShopFigures, ReckonsInTheDatabaseAsInTheProgram)
{
    std::mt19937 random(1);
    const auto upTo = [&](int end) { return int(random() % unsigned(end)); };
    const QList<Maybe<Discount>> discounts{{}, {}, percent(10), percent(33.33), amountOff(0.3), amountOff(0)};
    const QList<double> prices{0.005, 0.1, 0.333, 1.115, 2.675, 10.1, 20.2}, quantities{1, 3, 0.333, 1 / 3.0, 0.0625};
    QHash<QString, double> balances;
    QHash<QString, Document> documents;
    Figures sales;
    QHash<QString, Figures> sold;
    int salesCount = 0;
    for (int i = 0; i < 400; ++i) {
        Document document;
        document.type = documentTypesWhere([](const DocumentRules &rules) { return rules.hasClient(); })[upTo(6)];
        document.client = upTo(2) ? mona : omar;
        if (rulesOf(document.type).isVoucher()) {
            document.payments = {payment(prices[upTo(7)], drawer), payment(prices[upTo(7)] / 4, safe)}; // finer than coins, as in old files
        } else {
            document.discount = discounts[upTo(6)];
            for (int lines = 1 + upTo(4); lines > 0; --lines) {
                document.lines.append(line(upTo(2) ? tea : milk, quantities[upTo(5)], prices[upTo(7)], discounts[upTo(6)]));
                document.lines.last().rounding = (upTo(3) - 1) / 1000.0; // as in old files
            }
        }
        isDraft = upTo(10) == 0;
        document = add(document);
        documents.insert(document.id, document);
        if (isDraft)
            continue;
        balances[document.client->id] = toAmount(balances[document.client->id] + signedTotal(document));
        if (rulesOf(document.type).isSaleOrReturn()) {
            const int sign = -rulesOf(document.type).clientSign;
            sales.add(figuresOf(document), sign);
            ++salesCount;
            const QList<Figures> lines = figuresOfLines(document);
            for (qsizetype at = 0; at < lines.size(); ++at)
                sold[document.lines[at].itemId].add(lines[at], sign);
        }
    }
    EXPECT_EQ(readClientBalances(db, {mona.id, omar.id}), balances);

    const SalesSummary summary = readSalesSummary(db, confirmedDocuments({}, start));
    EXPECT_EQ(summary.netTotal, sales.total);
    EXPECT_EQ(summary.profit, sales.profit());
    EXPECT_NEAR(summary.margin, sales.margin(), 1e-9);
    EXPECT_EQ(summary.documentsCount, salesCount);
    EXPECT_EQ(sumOfAmounts(summary.points, &SalesChartPoint::value), sales.total);

    for (const TopProductEntry &product : readTopProducts(db, {})) {
        EXPECT_EQ(product.netTotal, sold[product.itemId].total);
        EXPECT_NEAR(product.quantity, sold[product.itemId].quantity, 1e-9);
    }

    for (const DocumentSummary &summary : readDocumentPage(db, {}, 1000)) {
        const Figures figures = figuresOf(documents[summary.id]);
        EXPECT_EQ(summary.subtotal, figures.subtotal);
        EXPECT_EQ(summary.total, figures.total);
    }
}

TEST_F(ShopFigures, KnowsWhatLiesInAnAccount)
{
    pay(PaymentIn, {payment(100.5, drawer)});
    const Document out = pay(PaymentOut, {payment(30, drawer), payment(1, safe)});
    Document transfer;
    transfer.type = MoneyTransfer;
    transfer.payments = {payment(20, drawer)};
    transfer.toFundAccount = safe;
    add(transfer);
    transfer.toFundAccount = drawer;
    transfer.id.clear();
    add(transfer); // to itself

    EXPECT_EQ(readFundBalances(db), (QHash<QString, double>{{drawer.id, 50.5}, {safe.id, 19}}));
    EXPECT_EQ(readFundBalances(db, {out.submittedAt, out.submittedAt}).value(safe.id), -1);

    const FundHistory history = readFundHistory(db, drawer.id, {.from = out.submittedAt});
    EXPECT_EQ(history.initial, 100.5);
    ASSERT_EQ(history.movements.size(), 2);
    EXPECT_EQ(history.movements[0].change, -30);
    EXPECT_EQ(history.movements[0].method, "cash");
    EXPECT_EQ(history.movements[1].balance, 50.5);
}

/// In pages of three, whether few vouchers name the account or most of them do.
TEST_F(ShopFigures, AnAccountsHistoryIsTheSameFromBothEnds)
{
    double balance = 0;
    QList<double> balances;
    const auto note = [&](double change) { balances.append(balance = toAmount(balance + change)); };
    const auto readAll = [&](FundOrder order) {
        QList<double> read;
        std::optional<FundMovement> last;
        for (FundHistory page; !last || !page.movements.isEmpty();) {
            page = readFundHistory(db, drawer.id, {}, order, last, 3);
            for (const FundMovement &movement : page.movements)
                read.append(movement.balance);
            if (page.movements.isEmpty())
                break;
            last = page.movements.last();
        }
        if (order == FundOrder::NewestFirst)
            std::reverse(read.begin(), read.end());
        return read;
    };
    const auto trade = [&] {
        for (const double value : {10.5, 3.0, 7.25, 0.1}) {
            pay(PaymentIn, {payment(value, drawer), payment(1, safe)});
            note(value);
            pay(PaymentOut, {payment(1, safe)});
            Document transfer;
            transfer.type = MoneyTransfer;
            transfer.payments = {payment(2, safe)};
            transfer.toFundAccount = drawer;
            add(transfer);
            note(2);
        }
    };
    trade();
    EXPECT_EQ(readAll(FundOrder::OldestFirst), balances);
    EXPECT_EQ(readAll(FundOrder::NewestFirst), balances);
    pay(PaymentOut, QList<Payment>(5000, payment(0.001, drawer)));
    note(-5);
    trade();
    EXPECT_EQ(readAll(FundOrder::OldestFirst), balances);
    EXPECT_EQ(readAll(FundOrder::NewestFirst), balances);
}

TEST_F(ShopFigures, FindsDocumentsByWhatTheyAre)
{
    Document sale;
    sale.lines = {line(tea, 1, 5)};
    sale.client = omar;
    sale.title = "100% tea";
    sale.externalNumber = "A-17";
    sale = add(sale);
    const Document count = add(Inventory, {line(milk, 3)});
    Document linked = pay(PaymentIn, {payment(5, drawer)}, omar), spent = pay(PaymentOut, {payment(7, drawer)}),
             free = pay(PaymentOut, {payment(8, drawer)});
    PaymentDetail detail;
    detail.value = 5;
    detail.payment = linked.payments.first();
    insertRecord(db, detail, "referenceId", sale.id);
    db.execute("INSERT INTO Expenses (id, title, voucher, createdAt) VALUES ('1', 'rent', ?, ?)", spent.id, spent.date);

    const auto found = [&](auto change) {
        DocumentFilter filter;
        change(filter);
        QStringList ids;
        for (int offset = 0;; offset += 2) {
            const QList<DocumentSummary> page = readDocumentPage(db, filter, 2, offset);
            for (const DocumentSummary &document : page)
                ids.append(document.id);
            if (page.size() < 2)
                return ids;
        }
    };
    const QStringList all{free.id, spent.id, linked.id, count.id, sale.id};
    EXPECT_EQ(found([](DocumentFilter &) {}), all);
    EXPECT_EQ(found([&](DocumentFilter &filter) { filter.items = {milk.id}; }), QStringList{count.id});
    EXPECT_EQ(found([&](DocumentFilter &filter) {
                  filter.clients = {omar.id};
                  filter.types = {Sale, Loss};
              }),
              QStringList{sale.id});
    EXPECT_EQ(found([&](DocumentFilter &filter) { filter.methods = {cash.id}; }), (QStringList{free.id, spent.id, linked.id, sale.id}))
        << "a bill counts by what paid it";
    EXPECT_EQ(found([&](DocumentFilter &filter) {
                  filter.from = count.date;
                  filter.to = linked.date;
              }),
              (QStringList{linked.id, count.id}));
    EXPECT_EQ(found([&](DocumentFilter &filter) { filter.number = count.number; }), QStringList{count.id});
    EXPECT_EQ(found([](DocumentFilter &filter) {
                  filter.onlyUnlinked = true;
                  filter.types = {Sale, PaymentIn};
              }),
              QStringList{free.id})
        << "vouchers of both kinds";
    EXPECT_EQ(found([](DocumentFilter &filter) {
                  filter.onlyUnlinked = true;
                  filter.types = {PaymentIn};
              }),
              QStringList());
    EXPECT_EQ(found([](DocumentFilter &filter) { filter.searchText = "TEA عُمر "; }), QStringList{sale.id});
    EXPECT_EQ(found([](DocumentFilter &filter) { filter.searchText = "0%"; }), QStringList{sale.id});
    EXPECT_EQ(found([](DocumentFilter &filter) { filter.searchText = "' OR 1=1 --"; }), QStringList());
    EXPECT_EQ(found([](DocumentFilter &filter) { filter.deletedStatus = DeletedStatus::Deleted; }), QStringList());
    EXPECT_THROW(found([&](DocumentFilter &filter) { filter.from = filter.to = sale.date; }), Failure);
    EXPECT_EQ(readDocumentIds(db, confirmedDocuments({Inventory, Sale})), (QStringList{count.id, sale.id}));
    db.execute("UPDATE Documents SET deletedAt = date WHERE id = ?", linked.id);
    EXPECT_EQ(found([&](DocumentFilter &filter) { filter.methods = {cash.id}; }), (QStringList{free.id, spent.id}))
        << "it was paid by card";
}

TEST_F(ShopFigures, AddsUpADayForTheDashboard)
{
    EXPECT_EQ(readSalesSummary(db, {}).points.size(), 0);
    EXPECT_TRUE(std::isinf(readSalesSummary(db, {}).margin));

    const QDateTime ten(QDate(2026, 3, 5), QTime(10, 1));
    add(Sale, {line(tea, 10, 5)}, ten);
    add(Sale, {line(milk, 10, 3), line(tea, 1, 5)}, ten.addSecs(58 * 60));
    add(SaleReturn, {line(tea, 1, 5)}, ten.addSecs(3600));
    add(Purchase, {line(tea, 100, 2)}, ten);
    const SalesSummary summary = readSalesSummary(db, confirmedDocuments({}, ten, ten.addSecs(3600)));
    EXPECT_EQ(summary.documentsCount, 3);
    EXPECT_EQ(summary.netTotal, 80);
    EXPECT_EQ(summary.profit, 50);
    EXPECT_EQ(summary.points.size(), 2);
    EXPECT_EQ(summary.points[0].time, QDateTime(ten.date(), QTime(10, 0)));
    EXPECT_EQ(summary.points[0].value, 85);
    EXPECT_EQ(summary.points[1].value, -5);
    EXPECT_EQ(readTopProducts(db, confirmedDocuments({}, ten)).first().name, "tea");

    const Document rent = pay(PaymentOut, {payment(7, drawer)}), old = pay(PaymentOut, {payment(9, drawer)});
    db.execute(
        "INSERT INTO Expenses (id, title, voucher, createdAt, deletedAt) VALUES ('1', 'rent', ?, ?, NULL), ('2', 'old', ?, ?, '2026-03-06')",
        rent.id, ten, old.id, ten);
    EXPECT_EQ(readTotalExpenses(db, confirmedDocuments({}, {}, ten)), 7);
    EXPECT_EQ(readTotalExpenses(db, confirmedDocuments({}, ten.addMSecs(1))), 0);
    EXPECT_EQ(readCashBalances(db).first().balance, -16);
}

TEST_F(ShopFigures, AddsUpWhatAUserHasDone)
{
    const QDateTime ten(QDate(2026, 3, 5), QTime(10, 0));
    const auto figures = [&](const QDateTime &from, const QDateTime &to, const QString &userId = {}) {
        return readUserFigures(db, userId.isEmpty() ? owner.id : userId, from, to);
    };
    add(Sale, {line(tea, 2, 10)}, ten);
    EXPECT_EQ(figures({}, {}), (UserFigures{1, 16, 0}));
    add(SaleReturn, {line(tea, 2, 10)}, ten.addSecs(60));
    EXPECT_EQ(figures({}, {}), (UserFigures{2, 0, 0}));
    EXPECT_EQ(figures(ten, ten), (UserFigures{1, 16, 0}));
    isDraft = true;
    add(Sale, {line(tea, 1, 10)}, ten);
    EXPECT_EQ(figures({}, {}), (UserFigures{3, 0, 0})) << "a draft has earned nothing yet";

    isDraft = false;
    const Document rent = pay(PaymentOut, {payment(7, drawer)}), income = pay(PaymentIn, {payment(9, drawer)});
    db.execute(
        "INSERT INTO Expenses (id, title, voucher, createdAt, \"by\") VALUES ('1', 'rent', ?, ?, ?), ('2', 'income', ?, ?, ?), ('3', 'of another', ?, ?, 'omar')",
        rent.id, ten, owner.id, income.id, ten, owner.id, rent.id, ten);
    EXPECT_EQ(figures({}, ten).expenses, 7);
    EXPECT_EQ(figures(ten.addSecs(1), {}).expenses, 0);
    EXPECT_EQ(figures({}, {}, "omar"), (UserFigures{0, 0, 7}));
}

TEST_F(ShopFigures, ShiftsFollowEachOther)
{
    const QDateTime now(QDate(2026, 3, 9), QTime(9, 0)), opened(QDate(2026, 1, 1), QTime(0, 0));
    EXPECT_FALSE(readPeriodBounds(db, {}, now).from.isValid());
    Settings settings;
    settings.posName = "shop";
    settings.createdAt = opened;
    insertRecord(db, settings);
    EXPECT_EQ(readPeriodBounds(db, {}, now).from, opened);
    QList<Shift> shifts;
    for (const int day : {5, 3}) // stored in whichever order
        shifts.append(insertRecord(db, Shift{{}, day, "x", QDateTime(QDate(2026, 3, day), QTime(20, 0))}));
    const auto bounds = [&](const DashboardPeriod &period) {
        const PeriodBounds bounds = readPeriodBounds(db, period, now);
        return std::pair(bounds.from, bounds.to);
    };
    EXPECT_EQ(bounds({}), std::pair(shifts[0].endDate, now));
    EXPECT_EQ(bounds({DashboardPeriod::ClosedShift, shifts[0]}), std::pair(shifts[1].endDate, shifts[0].endDate));
    EXPECT_EQ(bounds({DashboardPeriod::ClosedShift, shifts[1]}), std::pair(opened, shifts[1].endDate));
    EXPECT_EQ(bounds({DashboardPeriod::CustomRange, {}, {}, now}), std::pair(QDateTime(), now));
    db.execute("UPDATE Settings SET createdAt = ?", now); // by a clock that was ahead
    EXPECT_EQ(bounds({DashboardPeriod::ClosedShift, shifts[1]}), std::pair(QDateTime(), shifts[1].endDate));
}
