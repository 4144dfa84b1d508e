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

/// Nobody can have sent to themselves what they may not see.
class AutomatedReportsList : public ListHolder<AutomatedReport>
{
public:
    AutomatedReportsList(Session &session, const RecordKind &kind)
        : ListHolder(session.repository<Repository<AutomatedReport>>(), kind), m_reports(AutomatedReports::of(session))
    {
        connect(this, &RecordList::added, &m_reports, &AutomatedReports::reportSaved);
        connect(this, &RecordList::edited, &m_reports, &AutomatedReports::reportSaved);
    }

protected:
    AutomatedReport permitted(const AutomatedReport &report) const override
    {
        m_reports.demandRights(report.reports);
        return ListHolder::permitted(report);
    }

private:
    AutomatedReports &m_reports; // watches the clock from when somebody signs in
};

void addMailFeature(RecordLists &lists)
{
    const RecordKind kind{.titleField = "title",
                          .translated = false,
                          .activeField = "isActive",
                          .inactiveText = QT_TRID_NOOP("inactive"),
                          .addRight = "canAddAutomatedReports",
                          .editRight = "canEditAutomatedReports",
                          .deleteRight = "canDeleteAutomatedReports",
                          .showRight = "canShowAutomatedReports",
                          .emptyText = QT_TRID_NOOP("no automatedReports found"),
                          .form = pageUrl("Mail/AutomatedReportForm"),
                          .row = pageUrl("Mail/AutomatedReportRow")};
    lists.add("automatedReports", new AutomatedReportsList(lists.session(), kind));
    lists.add("reportKinds", new FixedList({.titleField = "name", .emptyText = QT_TRID_NOOP("no reports found")}, reportRows()));
}
