/*
 * Enumerates the kinds of report and gives each its text. Enum and texts are two separate lists
 * matched by position alone, so they must be changed together. Other records, such as automated
 * reports, hold these values and exchange them as text.
 */
#pragma once
#include "records/enumtexts.h"

/// The reports that the program makes. Their names are stored with those that are sent by themselves, and are translation keys.
enum class ReportKind {
    // Values start at 0 and end at 18 for ExpensesReportByCategory. A number read from JSON is
    // taken as such a position and clamped, so 25 would give the last kind.
    ItemsProfit,
    InvoicesProfit,
    InvoicesDetailsProfit,
    NetProfit,
    TradedQuantitiesReport,
    DetailedTradedQuantitiesReport,
    InventoryReport,
    CommercialTransactions,
    FinancialReport,
    FinancialReportSummary,
    CustomersAccounts,
    AccountStatement,
    SummaryAccountStatement,
    DocumentsReport,
    DocumentsReportByClient,
    DocumentsReportByType,
    DocumentsReportByUser,
    ExpensesReport,
    ExpensesReportByCategory
};
template <> struct EnumTexts<ReportKind>
{
    // The length is deduced from the entries, so the compiler does not notice a text left out; the
    // later kinds would then take their neighbour's name.
    static constexpr std::array texts{"itemsProfit",
                                      "invoicesProfit",
                                      "invoicesDetailsProfit",
                                      "netProfit",
                                      "tradedQuantitiesReport",
                                      "detailedTradedQuantitiesReport",
                                      "inventoryReport",
                                      "commercialTransactions",
                                      "financialReport",
                                      "financialReportSummary",
                                      "customersAccounts",
                                      "accountStatement",
                                      "summaryAccountStatement",
                                      "documentsReport",
                                      "documentsReportByClient",
                                      "documentsReportByType",
                                      "documentsReportByUser",
                                      "expensesReport",
                                      "expensesReportByCategory"};
    static constexpr const char *refusal = "Invalid report kind";
};
