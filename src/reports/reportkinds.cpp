#include "reports/reportkinds.h"

QList<PermissionKey> rightsToWhole(ReportKind kind)
{
    using enum PermissionKey;
    using enum ReportKind;
    QList<PermissionKey> rights{canShowReports, rulesOf(kind).right};
    switch (kind) {
    case ItemsProfit:
    case InvoicesProfit: return rights << canShowCostPrices;
    case InvoicesDetailsProfit: return rights << canShowCostPrices << canShowClientsBalance;
    case NetProfit: return rights << canShowCostPrices << canShowExpensesValue;
    case TradedQuantitiesReport:
    case DetailedTradedQuantitiesReport: return rights;
    case InventoryReport: return rights << canShowCostPrices;
    case CommercialTransactions: return rights << canShowCostPrices;
    case FinancialReport:
    case FinancialReportSummary: return rights << canShowFundBalance;
    case CustomersAccounts: return rights << canShowClientsBalance;
    case AccountStatement:
    case SummaryAccountStatement: return rights << canShowCostPrices << canShowClientsBalance;
    case DocumentsReport:
    case DocumentsReportByClient:
    case DocumentsReportByType:
    case DocumentsReportByUser: return rights << canShowCostPrices << canShowClientsBalance;
    case ExpensesReport:
    case ExpensesReportByCategory: return rights << canShowExpensesValue;
    }
    Q_UNREACHABLE();
}

QString reportTitle(const ReportRequest &request)
{
    const ReportRules &rules = rulesOf(request.kind);
    return qtTrId(rules.titleWithOption && request.*rules.option ? rules.titleWithOption : rules.title);
}
