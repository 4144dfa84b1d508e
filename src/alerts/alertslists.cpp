#include "alerts/alertslists.h"
#include "alerts/shortageslist.h"
#include "alerts/shortagewatch.h"
#include "records/reminders.h"
#include "session/recordlists.h"

void addAlertsLists(RecordLists &lists)
{
    lists.addTable<Alert>("alerts", {.titleField = "title", .translated = false, .addRight = "canAddAlerts", .editRight = "canEditAlerts",
                                     .deleteRight = "canDeleteAlerts", .emptyText = QT_TRID_NOOP("no alerts found")});
    lists.addTable<Notification>("notifications", {.titleField = "title", .translated = false, .deleteRight = "canDeleteNotifications",
                                                   .emptyText = QT_TRID_NOOP("no notifications found")});
    auto *shortages = lists.add("shortages", new ShortagesList({.titleField = "title", .translated = false, .addRight = "canAddShortages", .editRight = "canEditShortages",
                                                                .deleteRight = "canDeleteShortages", .emptyText = QT_TRID_NOOP("no shortages found"),
                                                                .form = pageUrl("Alerts/ShortageForm"), .row = pageUrl("Alerts/ShortageRow")}, lists.session()));
    new ShortageWatch(lists, *shortages);
}
