#include "base/translator.h"
#include "ledger/balances.h"
#include "ledger/figures.h"
#include "ledger/salesfigures.h"
#include "printing/samples.h"
#include "reports/readreport.h"
#include "reports/reportkinds.h"
#include "reports/trademonth.h"
#include "testing/papertexts.h"
#include "testing/printing.h"

class ReportsOfAMonth : public PaperTest
{
protected:
    void SetUp() override
    {
        PaperTest::SetUp();
        Translator::instance().setLocale("en");
    }
    void TearDown() override { Translator::instance().setLocale("ar"); }

    static PaperFrame frame(PageSize size)
    {
        PaperFrame frame = samples::frame(size, "en");
        frame.settings.currencySymbol.clear();
        return frame;
    }
    QString read(ReportKind kind, const PaperFrame &frame) { return read(ReportRequest{.kind = kind}, frame); }
    QString read(const ReportRequest &request, const PaperFrame &frame)
    {
        Settings settings;
        settings.defaultInventory = shop.store.id;
        return textsOf(readReport(shop.db, request, settings)(frame)).join(u' ').simplified();
    }
    static QList<ReportKind> kinds()
    {
        QList<ReportKind> kinds;
        for (size_t kind = 0; kind < reportRules.size(); ++kind)
            kinds.append(ReportKind(kind));
        return kinds;
    }
    static QString text(TradeMonth::Thousandths amount) { return amountText(double(amount) / 1000); }

    TradeMonth shop;
};

TEST_F(ReportsOfAMonth, SayTheSameAsTheRestOfTheProgram)
{
    const TradeMonth::Sold &sales = shop.sales;
    const SalesSummary dashboard = readSalesSummary(shop.db, {});
    EXPECT_EQ(text(sales.total), amountText(dashboard.netTotal));
    EXPECT_EQ(text(sales.total - sales.cost), amountText(dashboard.profit));
    EXPECT_EQ(shop.confirmedSales, dashboard.documentsCount);
    const UserFigures user = readUserFigures(shop.db, shop.owner.id, {}, {});
    EXPECT_EQ(amountText(user.profit), amountText(dashboard.profit));
    EXPECT_EQ(text(shop.spent), amountText(user.expenses));
    EXPECT_EQ(text(shop.spent), amountText(readTotalExpenses(shop.db, {})));

    for (const PageSize size : {PageSize::Roll80, PageSize::A4Portrait}) {
        const PaperFrame paper = frame(size);
        using enum ReportKind;
        for (const ReportKind kind : {ItemsProfit, InvoicesProfit, InvoicesDetailsProfit, NetProfit}) {
            const QString words = read(kind, paper);
            for (const auto amount : {sales.cost, sales.total - sales.cost})
                EXPECT_TRUE(words.contains(text(amount))) << enumText(kind).toStdString() << " lacks " << text(amount).toStdString();
        }
        EXPECT_TRUE(read(NetProfit, paper).contains("Net profits = " + text(sales.total - sales.cost - shop.spent)));
        const QString bills = read(CommercialTransactions, paper);
        for (auto type = shop.bills.cbegin(); type != shop.bills.cend(); ++type) {
            const QString name = QStringLiteral("%1 (%2)").arg(qtTrId(rulesOf(type.key()).pluralKey)).arg(type->all);
            for (const QString &told : {name, text(type->total), QStringLiteral("Discount (%1)").arg(type->discounted)})
                EXPECT_TRUE(bills.contains(told)) << told.toStdString() << " is missing in " << bills.toStdString();
        }
        EXPECT_TRUE(read(ExpensesReport, paper).contains(text(shop.spent)));
        EXPECT_TRUE(read(ExpensesReportByCategory, paper).contains("Rent / Store"));
    }
}

TEST_F(ReportsOfAMonth, SayWhichDaysTheyCover)
{
    for (const PageSize size : {PageSize::Roll80, PageSize::A4Portrait}) {
        for (const ReportKind kind : kinds()) {
            const bool tellsToday = kind == ReportKind::InventoryReport || kind == ReportKind::CustomersAccounts;
            EXPECT_EQ(read(kind, frame(size)).contains("Period: All days"), !tellsToday) << enumText(kind).toStdString();
        }
        ReportRequest request{.kind = ReportKind::NetProfit};
        request.filter.from = QDateTime::currentDateTime();
        EXPECT_FALSE(read(request, frame(size)).contains("All days"));
    }
}

TEST_F(ReportsOfAMonth, TellEachItemsShareOfTheSales)
{
    double total = 0, gross = 0;
    for (const GroupFigures &item : readSales(shop.db, {}, By::Item)) {
        const TradeMonth::Sold &sold = shop.soldItems[item.id];
        EXPECT_NEAR(item.figures.quantity, sold.quantity, 1e-9);
        EXPECT_EQ(amountText(item.figures.cost), text(sold.cost));
        EXPECT_NEAR(item.figures.total, double(sold.total) / 1000, 0.001 * shop.confirmedSales) << "but for what is rounded in each bill";
        total += item.figures.total;
        gross += item.figures.gross;
    }
    EXPECT_EQ(amountText(toAmount(total)), text(shop.sales.total));
    const QString struckOut = amountText(toAmount(gross));
    EXPECT_TRUE(read(ReportKind::ItemsProfit, frame(PageSize::A4Portrait)).contains(struckOut)) << "not the sum of its column";
}

TEST_F(ReportsOfAMonth, TellWhatWasWeighedAndStrikeOutALinesDiscountOnce)
{
    ReportRequest request{.kind = ReportKind::ItemsProfit};
    request.filter.ids = {shop.add(DocumentType::Sale, {shop.line(shop.items[0], 0.4, 123.4, amountOff(1))}).id};
    const PaperFrame sheet = frame(PageSize::A4Portrait);
    EXPECT_TRUE(read(request, sheet).contains("Tea 0.4 ")) << read(request, sheet).toStdString();
    request.kind = ReportKind::InvoicesDetailsProfit;
    EXPECT_EQ(read(request, sheet).count("49.36"), 1) << "the bill itself has no discount";
}

TEST_F(ReportsOfAMonth, AgreeWithTheBalancesOfClientsAndAccounts)
{
    QStringList clients;
    for (const Client &client : shop.clients)
        clients.append(client.id);
    const QHash<QString, double> balances = readClientBalances(shop.db, clients), accounts = readFundBalances(shop.db);
    const PaperFrame sheet = frame(PageSize::A4Portrait);
    const QString statement = read(ReportKind::SummaryAccountStatement, sheet), debts = read(ReportKind::CustomersAccounts, sheet);
    TradeMonth::Thousandths owedToUs = 0;
    for (const Client &client : shop.clients) {
        const TradeMonth::Thousandths balance = shop.balances[client.id];
        EXPECT_EQ(text(balance), amountText(balances[client.id])) << client.name.toStdString();
        EXPECT_TRUE(statement.contains("Current balance: " + text(balance))) << client.name.toStdString();
        EXPECT_TRUE(debts.contains(text(std::abs(balance)))) << client.name.toStdString();
        owedToUs += std::max<TradeMonth::Thousandths>(-balance, 0);
    }
    EXPECT_TRUE(debts.contains("Total " + text(owedToUs))) << debts.toStdString();

    ReportRequest secondHalf{.kind = ReportKind::FinancialReportSummary};
    secondHalf.filter.from = shop.start.addDays(3);
    for (const ReportRequest &request : {ReportRequest{.kind = ReportKind::FinancialReportSummary}, secondHalf})
        for (const FundAccount &account : {shop.drawer, shop.safe}) {
            EXPECT_EQ(text(shop.accounts[account.id]), amountText(accounts[account.id]));
            EXPECT_TRUE(read(request, sheet).contains("Current balance " + text(shop.accounts[account.id]))) << account.title.toStdString();
        }
}

TEST_F(ReportsOfAMonth, TellAShiftFromTheOthers)
{
    const QDateTime first = shop.start.addDays(2), second = shop.start.addDays(6);
    for (const QDateTime &end : {first, second})
        shop.db.execute("INSERT INTO Shifts (id, number, hash, endDate, notes) VALUES (?1, ?2, 'x', ?3, 'quiet')",
                        QString::number(end.date().day()), end == first ? 1 : 2, end);
    shop.db.execute("UPDATE Shifts SET endDate = endDate || '987'"); // as old versions stored it
    const PaperFrame sheet = frame(PageSize::A4Portrait);
    const Shift shift = readRecords<Shift>(shop.db, "WHERE number = '2'").first();
    ReportRequest request{.kind = ReportKind::InvoicesProfit, .filter = documentsOfShift(shift.endDate)};
    const SalesSummary sales = readSalesSummary(shop.db, request.filter);
    const QString profits = read(request, sheet);
    EXPECT_TRUE(sales.documentsCount > 0 && sales.documentsCount < shop.confirmedSales);
    for (const QString &told : {QStringLiteral("Shift: 2"), QStringLiteral("quiet"), amountText(sales.profit)})
        EXPECT_TRUE(profits.contains(told)) << told.toStdString() << " is missing in " << profits.toStdString();

    request.kind = ReportKind::FinancialReportSummary;
    const QString money = read(request, sheet);
    for (const QDateTime &end : {first, second}) {
        const QString balance = amountText(readFundBalances(shop.db, {{}, end}).value(shop.drawer.id));
        EXPECT_TRUE(money.contains((end == first ? "Previous balance " : "Current balance ") + balance))
            << balance.toStdString() << money.toStdString();
    }
}

TEST_F(ReportsOfAMonth, CountWhatWentInAndOut)
{
    const QString quantities = read(ReportKind::TradedQuantitiesReport, frame(PageSize::A4Portrait)),
                  stock = read(ReportKind::InventoryReport, frame(PageSize::A4Portrait));
    for (const Item &item : shop.items) {
        const QString quantity = formatTrimmedDecimal(shop.traded[item.id]);
        EXPECT_TRUE(quantities.contains(item.name + ' ' + quantity)) << item.name.toStdString() << quantities.toStdString();
        EXPECT_TRUE(stock.contains(item.name + ' ' + quantity)) << item.name.toStdString() << stock.toStdString();
    }
}

TEST_F(ReportsOfAMonth, SayWhenThereIsNothing)
{
    for (const ReportKind kind : kinds()) {
        ReportRequest request{.kind = kind};
        request.filter.from = shop.start.addYears(1);
        request.filter.items = {shop.owner.id}; // there is no such item
        for (const PageSize size : {PageSize::Roll80, PageSize::A4Portrait})
            EXPECT_TRUE(read(request, frame(size)).contains("No data available.")) << enumText(request.kind).toStdString();
    }
}

TEST_F(ReportsOfAMonth, HideNothingFromThoseWithTheRightsToAllOfThem)
{
    for (const ReportKind kind : kinds()) {
        const QList<PermissionKey> rights = rightsToWhole(kind);
        const PaperFrame whole = frame(PageSize::A4Portrait);
        PaperFrame theirs = whole;
        theirs.showsCosts = rights.contains(PermissionKey::canShowCostPrices);
        theirs.showsPrices = rights.contains(PermissionKey::canShowSalePrices);
        theirs.showsBalances = rights.contains(PermissionKey::canShowClientsBalance);
        theirs.showsFunds = rights.contains(PermissionKey::canShowFundBalance);
        theirs.showsExpenses = rights.contains(PermissionKey::canShowExpensesValue);
        EXPECT_EQ(read(kind, theirs), read(kind, whole)) << enumText(kind).toStdString();
    }
}

TEST_F(ReportsOfAMonth, TellCostsAndBalancesToThoseWhoMayKnow)
{
    for (const PageSize size : {PageSize::Roll80, PageSize::A4Portrait}) {
        PaperFrame paper = frame(size);
        paper.showsCosts = paper.showsPrices = paper.showsBalances = paper.showsFunds = paper.showsExpenses = false;
        for (const ReportKind kind : kinds()) {
            const QString words = read(kind, paper);
            if (rulesOf(kind).group == ReportGroup::Expenses)
                EXPECT_FALSE(words.contains(paper.money(7.5))) << words.toStdString();
            if (kind == ReportKind::CustomersAccounts) {
                EXPECT_FALSE(words.contains("Ali"));
                continue;
            }
            for (const char *word : {"Cost", "cost", "sale price", "Sale value", "balance", "Total expenses"})
                EXPECT_FALSE(words.contains(word)) << word << " stands in " << enumText(kind).toStdString();
        }
    }
}

TEST_F(ReportsOfAMonth, AccountsDontTellWhatTheShopPays)
{
    PaperFrame paper = frame(PageSize::A4Portrait);
    paper.showsCosts = false;
    const QString statement = read(ReportKind::AccountStatement, paper), summary = read(ReportKind::SummaryAccountStatement, paper);
    int purchases = 0;
    for (const DocumentFigures &document : readDocumentFigures(shop.db, confirmedDocuments({DocumentType::Purchase})))
        if (!document.client.isEmpty()) {
            EXPECT_TRUE(statement.contains(documentLabel(document.type, document.number) + " -")) << statement.toStdString();
            ++purchases;
        }
    EXPECT_GT(purchases, 0);
    EXPECT_FALSE(summary.contains(qtTrId(rulesOf(DocumentType::Purchase).pluralKey))) << summary.toStdString();
    for (const QString &words : {statement, summary})
        EXPECT_FALSE(words.contains("balance")) << "it would tell the purchases beside it";
}
