#include "reports/reportsfeature.h"
#include "mail/automatedreports.h"
#include "reports/reports.h"
#include "session/recordlists.h"

void addReportsFeature(RecordLists &lists)
{
    Session &session = lists.session();
    AutomatedReports::of(session).setMaker([&session](ReportKind kind) { return Reports::of(session).mailed(kind); });
}
