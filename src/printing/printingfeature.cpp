#include "printing/printingfeature.h"
#include "lists/fixedlist.h"
#include "printing/printing.h"
#include "session/recordlists.h"

/// The printers that the system knows now. Their ids are their queues.
class PrintersList : public FixedList
{
public:
    PrintersList(const RecordKind &kind, Session &session) : FixedList(kind, {}), m_session(session) { m_loaded = false; }
    void load() override { launch(doLoad()); }

private:
    QCoro::Task<> doLoad()
    {
        setLoading(true);
        const auto [printers, error] = co_await whileLatest(this, &m_questions, outcomeOf(Printing::of(m_session).printers()));
        QList<Row> rows;
        for (const Printer &printer : printers)
            rows.append({printer.url, printer.name, toJson(printer).toVariant().toMap()});
        if (error.isEmpty())
            setRows(rows);
        setLoading(false, error);
    }

    Session &m_session;
    int m_questions = 0;
};

static QList<FixedList::Row> templateRows()
{
    QList<FixedList::Row> rows;
    for (const char *name : EnumTexts<PrintTemplate>::texts)
        rows.append({QLatin1String(name), QLatin1String(name)});
    return rows;
}

void addPrintingFeature(RecordLists &lists)
{
    RecordList *stations = lists.addTable<PrintStation>("printStations", {.titleField = "name",
                                                                          .translated = false,
                                                                          .addRight = "canAddPrintStations",
                                                                          .editRight = "canEditPrintStations",
                                                                          .deleteRight = "canDeletePrintStations",
                                                                          .showRight = "canShowPrintStations",
                                                                          .emptyText = QT_TRID_NOOP("no printStations found"),
                                                                          .form = pageUrl("Printing/PrintStationForm"),
                                                                          .row = pageUrl("Printing/PrintStationRow")});
    QObject::connect(stations, &RecordList::removed, lists.list("items"), &RecordList::load); // a new item would still begin with it
    QObject::connect(&lists.session(), &Session::stateChanged, &lists, [&session = lists.session()] {
        if (session.state() == Session::SignedIn && session.settings().enableKitchenConfirm)
            Printing::of(session).printWaitingOrders(); // the power may have failed before it came to that
    });
    lists.add("printTemplates",
              new FixedList({.titleField = "name", .emptyText = QT_TRID_NOOP("no printerTemplates found")}, templateRows()));
    lists.add("printers", new PrintersList(
                              {.titleField = "name", .translated = false, .emptyText = QT_TRID_NOOP("no printers found"), .idField = "url"},
                              lists.session()));
}
