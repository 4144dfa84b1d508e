#include "reports/reportkinds.h"

QString reportTitle(const ReportRequest &request)
{
    const ReportRules &rules = rulesOf(request.kind);
    return qtTrId(rules.titleWithOption && request.*rules.option ? rules.titleWithOption : rules.title);
}
