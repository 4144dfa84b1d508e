#pragma once
#include "records/permissions.h"
#include "reports/reportbodies.h"
#include <array>

/// How the page of reports brings them together.
enum class ReportGroup { Profits, Quantities, Financial, Documents, Expenses };

/// What a kind can be narrowed by beside its period and its users.
enum ReportChoice : unsigned {
    ByClients = 1,
    ByTags = 2,
    ByGroups = 4,
    ByItems = 8,
    ByBills = 16,
    ByTypes = 32,
    ByExpenseCategories = 64,
    KeepsChoices = 128, ///< the form of the next report begins with what was chosen for this one
    TellsToday = 256    ///< without a period it shows what is there now, not what all days have moved
};

/// The figures that only some users may see.
enum ReportFigure : unsigned { Costs = 1, Balances = 2, Funds = 4, Spending = 8, SalePrices = 16 };

/// What has a row of its own on the pages.
enum class ReportRows { Few, Documents, Lines, SoldItems, AllItems };

/// Everything in which the kinds of reports differ.
struct ReportRules
{
    ReportKind kind;
    ReportBody (*read)(const ReportSource &source); ///< what stands on the pages
    ReportGroup group;
    PermissionKey right;
    unsigned figures;     ///< of `ReportFigure`; they are left out for those who may not see them
    const char *title;    ///< above the pages
    unsigned choices = 0; ///< of `ReportChoice`
    ReportRows rows = ReportRows::Few;
    bool ReportRequest::*option = nullptr;
    const char *optionTitle = nullptr;
    const char *titleWithOption = nullptr; ///< where the option changes it
};

inline constexpr std::array reportRules = [] {
    using enum ReportKind;
    using enum ReportGroup;
    using enum PermissionKey;
    constexpr unsigned trade = ByClients | ByTags | ByGroups | ByItems, goods = ByTags | ByGroups | ByItems | ByTypes | KeepsChoices,
                       people = ByClients | ByTypes;
    constexpr auto lines = &ReportRequest::showsLines, zeros = &ReportRequest::showsZeroStock, notes = &ReportRequest::showsDescriptions;
    constexpr const char *linesTitle = QT_TRID_NOOP("displayInvoicesDetails"),
                         *notesTitle = QT_TRID_NOOP("displayExpenseDescriptionsInReport");
    return std::to_array<ReportRules>(
        {{ItemsProfit, readItemsProfit, Profits, canShowProfitsReports, Costs, QT_TRID_NOOP("ItemsProfits"), trade, ReportRows::SoldItems},
         {InvoicesProfit, readInvoicesProfit, Profits, canShowProfitsReports, Costs, QT_TRID_NOOP("InvoicesProfits"), ByClients | ByBills,
          ReportRows::Documents},
         {InvoicesDetailsProfit, readInvoicesDetailsProfit, Profits, canShowProfitsReports, Costs | Balances,
          QT_TRID_NOOP("InvoicesDetailsProfits"), ByClients | ByBills, ReportRows::Lines},
         {NetProfit, readNetProfit, Profits, canShowProfitsReports, Costs | Spending, QT_TRID_NOOP("netProfits"), ByClients | ByBills},
         {TradedQuantitiesReport, readTradedQuantities, Quantities, canShowQuantitiesReports, 0, QT_TRID_NOOP("tradedQuantitiesReport"),
          goods},
         {DetailedTradedQuantitiesReport, readTradedQuantities, Quantities, canShowQuantitiesReports, 0,
          QT_TRID_NOOP("detailedTradedQuantitiesReport"), goods, ReportRows::SoldItems},
         {InventoryReport, readInventoryReport, Quantities, canShowInventoryReports, Costs | SalePrices, QT_TRID_NOOP("inventoryReport"),
          ByGroups | ByItems | TellsToday, ReportRows::AllItems, zeros, QT_TRID_NOOP("Include all items")},
         {CommercialTransactions, readCommercialTransactions, Financial, canShowFinancialReports, Costs,
          QT_TRID_NOOP("commercialTransactions"), people},
         {FinancialReport, readFinancialReport, Financial, canShowFinancialReports, Funds, QT_TRID_NOOP("financialReport"), people},
         {FinancialReportSummary, readFinancialReport, Financial, canShowFinancialReports, Funds, QT_TRID_NOOP("financialReportSummary"),
          people},
         {CustomersAccounts, readCustomersAccounts, Financial, canShowFinancialReports, Balances,
          QT_TRID_NOOP("customersAccounts (balances and debts)"), people | TellsToday},
         {AccountStatement, readAccountStatement, Financial, canShowFinancialReports, Costs | Balances, QT_TRID_NOOP("accountStatement"),
          people, ReportRows::Documents},
         {SummaryAccountStatement, readSummaryAccountStatement, Financial, canShowFinancialReports, Costs | Balances,
          QT_TRID_NOOP("summaryAccountStatement"), people},
         {DocumentsReport, readDocumentsReport, Documents, canShowDocumentsReports, Costs | Balances, QT_TRID_NOOP("documentsReport"),
          people, ReportRows::Documents, lines, linesTitle, QT_TRID_NOOP("detailedDocumentsReport")},
         {DocumentsReportByClient, readDocumentsReport, Documents, canShowDocumentsReports, Costs | Balances,
          QT_TRID_NOOP("documentsReportByClient"), people, ReportRows::Documents, lines, linesTitle,
          QT_TRID_NOOP("detailedDocumentsReportByClient")},
         {DocumentsReportByType, readDocumentsReport, Documents, canShowDocumentsReports, Costs | Balances,
          QT_TRID_NOOP("documentsReportByType"), people, ReportRows::Documents, lines, linesTitle,
          QT_TRID_NOOP("detailedDocumentsReportByType")},
         {DocumentsReportByUser, readDocumentsReport, Documents, canShowDocumentsReports, Costs | Balances,
          QT_TRID_NOOP("documentsReportByUser"), people, ReportRows::Documents, lines, linesTitle,
          QT_TRID_NOOP("detailedDocumentsReportByUser")},
         {ExpensesReport, readExpensesReport, Expenses, canShowExpensesReports, Spending, QT_TRID_NOOP("expensesReport"),
          ByExpenseCategories, ReportRows::Few, notes, notesTitle},
         {ExpensesReportByCategory, readExpensesReport, Expenses, canShowExpensesReports, Spending,
          QT_TRID_NOOP("expensesReportByCategory"), ByExpenseCategories, ReportRows::Few, notes, notesTitle}});
}();
static_assert(isTableOf(reportRules, &ReportRules::kind));

constexpr const ReportRules &rulesOf(ReportKind kind) { return reportRules[size_t(kind)]; }

/// The rights that somebody needs to find all of its figures in a report.
QList<PermissionKey> rightsToWhole(ReportKind kind);

/// What stands above the pages.
QString reportTitle(const ReportRequest &request);
