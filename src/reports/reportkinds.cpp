/*
 * Works out from the row of a kind in `reportRules` which rights show its report whole and which
 * title it bears.
 */
#include "reports/reportkinds.h"

QList<PermissionKey> rightsToWhole(ReportKind kind)
{
    using enum PermissionKey;
    static constexpr auto rightsTo = std::to_array<std::pair<ReportFigure, PermissionKey>>({{Costs, canShowCostPrices},
                                                                                            {SalePrices, canShowSalePrices},
                                                                                            {Balances, canShowClientsBalance},
                                                                                            {Funds, canShowFundBalance},
                                                                                            {Spending, canShowExpensesValue}});
    const ReportRules &rules = rulesOf(kind);
    QList<PermissionKey> rights{canShowReports, rules.right};
    // The figures are bits: Costs | Balances is 3, which adds canShowCostPrices and
    // canShowClientsBalance to the two basic rights.
    for (const auto &[figure, right] : rightsTo)
        if (rules.figures & figure)
            rights.append(right);
    return rights;
}

QString reportTitle(const ReportRequest &request)
{
    const ReportRules &rules = rulesOf(request.kind);
    // The title is tested first because `option` may be null; rows with a titleWithOption also set
    // an option.
    return qtTrId(rules.titleWithOption && request.*rules.option ? rules.titleWithOption : rules.title);
}
