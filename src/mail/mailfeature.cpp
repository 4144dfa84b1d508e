#include "mail/mailfeature.h"
#include "lists/fixedlist.h"
#include "mail/automatedreports.h"
#include "session/recordlists.h"

static QList<FixedList::Row> reportRows()
{
    QList<FixedList::Row> rows;
    for (const char *name : EnumTexts<ReportKind>::texts)
        rows.append({QLatin1String(name), QLatin1String(name)});
    return rows;
}

void addMailFeature(RecordLists &lists)
{
    lists.addTable<AutomatedReport>("automatedReports", {.titleField = "title",
                                                         .translated = false,
                                                         .activeField = "isActive",
                                                         .inactiveText = QT_TRID_NOOP("inactive"),
                                                         .addRight = "canAddAutomatedReports",
                                                         .editRight = "canEditAutomatedReports",
                                                         .deleteRight = "canDeleteAutomatedReports",
                                                         .emptyText = QT_TRID_NOOP("no automatedReports found"),
                                                         .form = pageUrl("Mail/AutomatedReportForm"),
                                                         .row = pageUrl("Mail/AutomatedReportRow")});
    lists.add("reportKinds", new FixedList({.titleField = "name", .emptyText = QT_TRID_NOOP("no reports found")}, reportRows()));
    AutomatedReports::of(lists.session()); // watches the clock from when somebody signs in
}
