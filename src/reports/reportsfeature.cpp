#include "reports/reportsfeature.h"
#include "cash/shiftslist.h"
#include "mail/automatedreports.h"
#include "reports/reports.h"
#include "session/recordlists.h"

void addReportsFeature(RecordLists &lists)
{
    Session &session = lists.session();
    auto &shifts = dynamic_cast<ShiftsList &>(*lists.list(QStringLiteral("shifts"))); // the session has these lists only when all are made
    shifts.setReportsButton(pageUrl(QStringLiteral("Reports/ShiftReportsButton")));
    QObject::connect(&shifts, &ShiftsList::closed, &AutomatedReports::of(session), &AutomatedReports::shiftEnded);
    AutomatedReports::of(session).setMaker([&session](ReportKind kind) { return Reports::of(session).mailed(kind); });
}
