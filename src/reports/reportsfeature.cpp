/*
 * Ties the reports to the shifts list and to the automated reports: a closed shift is passed on to
 * AutomatedReports, which gets its files and its rights check from the callbacks set here.
 */
#include "reports/reportsfeature.h"
#include "cash/shifts/shiftslist.h"
#include "mail/automatedreports.h"
#include "reports/reportkinds.h"
#include "reports/reports.h"
#include "session/recordlists.h"

void addReportsFeature(RecordLists &lists)
{
    Session &session = lists.session();
    auto &shifts = dynamic_cast<ShiftsList &>(*lists.list(QStringLiteral("shifts"))); // the session has these lists only when all are made
    shifts.setReportsButton(pageUrl(QStringLiteral("Reports/ShiftReportsButton")));
    QObject::connect(&shifts, &ShiftsList::closed, &AutomatedReports::of(session), &AutomatedReports::shiftEnded);
    AutomatedReports &automated = AutomatedReports::of(session);
    automated.setMaker([&session](ReportKind kind) { return Reports::of(session).mailed(kind); });
    automated.setRightsCheck([&session](ReportKind kind) {
        const QList<PermissionKey> rights = rightsToWhole(kind);
        // A kind that needs no rights passes, as all_of is true for an empty list; otherwise a
        // single missing right refuses it.
        return std::all_of(rights.begin(), rights.end(), [&](PermissionKey right) { return session.hasPermission(right); });
    });
}
