#pragma once
#include "ledger/figures.h"
#include "ledger/names.h"
#include "reports/readreport.h"

// What stands below the heads of reports, by the families of their kinds. Each function reads all that its kind says, on a thread of the
// database; what comes back lays it out for any paper, and makes no block where there is nothing to say.

/// What a kind has to read from.
struct ReportSource
{
    DatabaseService &db;
    const ReportRequest &request;
    const Settings &settings;
    DocumentFilter filter; ///< that of the request, for documents that count
};
using ReportBody = std::function<paper::Block(const PaperFrame &)>;

ReportBody readItemsProfit(const ReportSource &source);
ReportBody readInvoicesProfit(const ReportSource &source);
ReportBody readInvoicesDetailsProfit(const ReportSource &source);
ReportBody readNetProfit(const ReportSource &source);

ReportBody readTradedQuantities(const ReportSource &source);
ReportBody readInventoryReport(const ReportSource &source);

ReportBody readCommercialTransactions(const ReportSource &source);
ReportBody readFinancialReport(const ReportSource &source);
ReportBody readCustomersAccounts(const ReportSource &source);
ReportBody readAccountStatement(const ReportSource &source);
ReportBody readSummaryAccountStatement(const ReportSource &source);

ReportBody readDocumentsReport(const ReportSource &source);

ReportBody readExpensesReport(const ReportSource &source);

/// Before every line of some documents is read: refuses more of them than fit on all the pages that a report can have.
void demandPrintable(qsizetype documents);

/// The oldest first. What was paid at once stands behind its bill, whose time it has.
void sortByTime(QList<DocumentFigures> &documents, QDateTime DocumentFigures::*time);
