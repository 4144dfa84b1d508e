#pragma once
#include "records/permissions.h"
#include "reports/reportrequest.h"
#include <array>

/// How the page of reports brings them together.
enum class ReportGroup { Profits, Quantities, Financial, Documents, Expenses };
inline constexpr std::array reportGroupTitles{QT_TRID_NOOP("sales profits"), QT_TRID_NOOP("quantities"), QT_TRID_NOOP("financial reports"),
                                              QT_TRID_NOOP("documents reports"), QT_TRID_NOOP("expenses reports")};

/// What a kind can be narrowed by beside its period and its users.
enum ReportChoice : unsigned { ByClients = 1, ByTags = 2, ByGroups = 4, ByItems = 8, ByBills = 16, ByTypes = 32, ByExpenseCategories = 64 };

/// Everything in which the kinds of reports differ, but for what stands on their pages. Their own names are translation keys, too.
struct ReportRules
{
    ReportGroup group;
    PermissionKey right;
    const char *title;    ///< above the pages
    unsigned choices = 0; ///< of `ReportChoice`
    bool ReportRequest::*option = nullptr;
    const char *optionTitle = nullptr;
    const char *titleWithOption = nullptr; ///< where the option changes it
};

inline constexpr std::array reportRules = [] {
    using enum ReportGroup;
    using enum PermissionKey;
    constexpr unsigned trade = ByClients | ByTags | ByGroups | ByItems, goods = ByTags | ByGroups | ByItems | ByTypes,
                       people = ByClients | ByTypes;
    constexpr auto lines = &ReportRequest::showsLines, zeros = &ReportRequest::showsZeroStock, notes = &ReportRequest::showsDescriptions;
    constexpr const char *linesTitle = QT_TRID_NOOP("displayInvoicesDetails"),
                         *notesTitle = QT_TRID_NOOP("displayExpenseDescriptionsInReport");
    return std::array{
        ReportRules{Profits, canShowProfitsReports, QT_TRID_NOOP("ItemsProfits"), trade},
        ReportRules{Profits, canShowProfitsReports, QT_TRID_NOOP("InvoicesProfits"), ByClients | ByBills},
        ReportRules{Profits, canShowProfitsReports, QT_TRID_NOOP("InvoicesDetailsProfits"), ByClients | ByBills},
        ReportRules{Profits, canShowProfitsReports, QT_TRID_NOOP("netProfits"), ByClients | ByBills},
        ReportRules{Quantities, canShowQuantitiesReports, QT_TRID_NOOP("tradedQuantitiesReport"), goods},
        ReportRules{Quantities, canShowQuantitiesReports, QT_TRID_NOOP("detailedTradedQuantitiesReport"), goods},
        ReportRules{Quantities, canShowInventoryReports, QT_TRID_NOOP("inventoryReport"), ByGroups | ByItems, zeros,
                    QT_TRID_NOOP("Include all items")},
        ReportRules{Financial, canShowFinancialReports, QT_TRID_NOOP("commercialTransactions"), people},
        ReportRules{Financial, canShowFinancialReports, QT_TRID_NOOP("financialReport"), people},
        ReportRules{Financial, canShowFinancialReports, QT_TRID_NOOP("financialReportSummary"), people},
        ReportRules{Financial, canShowFinancialReports, QT_TRID_NOOP("customersAccounts (balances and debts)"), people},
        ReportRules{Financial, canShowFinancialReports, QT_TRID_NOOP("accountStatement"), people},
        ReportRules{Financial, canShowFinancialReports, QT_TRID_NOOP("summaryAccountStatement"), people},
        ReportRules{Documents, canShowDocumentsReports, QT_TRID_NOOP("documentsReport"), people, lines, linesTitle,
                    QT_TRID_NOOP("detailedDocumentsReport")},
        ReportRules{Documents, canShowDocumentsReports, QT_TRID_NOOP("documentsReportByClient"), people, lines, linesTitle,
                    QT_TRID_NOOP("detailedDocumentsReportByClient")},
        ReportRules{Documents, canShowDocumentsReports, QT_TRID_NOOP("documentsReportByType"), people, lines, linesTitle,
                    QT_TRID_NOOP("detailedDocumentsReportByType")},
        ReportRules{Documents, canShowDocumentsReports, QT_TRID_NOOP("documentsReportByUser"), people, lines, linesTitle,
                    QT_TRID_NOOP("detailedDocumentsReportByUser")},
        ReportRules{Expenses, canShowExpensesReports, QT_TRID_NOOP("expensesReport"), ByExpenseCategories, notes, notesTitle},
        ReportRules{Expenses, canShowExpensesReports, QT_TRID_NOOP("expensesReportByCategory"), ByExpenseCategories, notes, notesTitle}};
}();
static_assert(reportRules.size() == EnumTexts<ReportKind>::texts.size());

constexpr const ReportRules &rulesOf(ReportKind kind) { return reportRules[size_t(kind)]; }

/// What stands above the pages.
QString reportTitle(const ReportRequest &request);
