#include "alerts/alertsfeature.h"
#include "alerts/alertslist.h"
#include "alerts/alertwatch.h"
#include "alerts/notificationslist.h"
#include "alerts/shortageslist.h"
#include "alerts/shortagewatch.h"
#include "records/reminders.h"
#include "session/recordlists.h"

void addAlertsFeature(RecordLists &lists)
{
    const RecordKind alerts{.titleField = "title",
                            .translated = false,
                            .addRight = "canAddAlerts",
                            .editRight = "canEditAlerts",
                            .deleteRight = "canDeleteAlerts",
                            .showRight = "canShowAlerts",
                            .emptyText = QT_TRID_NOOP("no alerts found"),
                            .form = pageUrl("Alerts/AlertForm"),
                            .row = pageUrl("Alerts/AlertCard")};
    lists.add("alerts", new AlertsList(lists.session().repository<AlertsRepository>(), alerts));
    const RecordKind notifications{.titleField = "title",
                                   .translated = false,
                                   .beginsAtEnd = true,
                                   .deleteRight = "canDeleteNotifications",
                                   .showRight = "canShowNotifications",
                                   .emptyText = QT_TRID_NOOP("no notifications found"),
                                   .row = pageUrl("Alerts/NotificationRow")};
    lists.add("notifications", new NotificationsList(notifications, lists.session()));
    auto *shortages = lists.add("shortages", new ShortagesList({.titleField = "title",
                                                                .translated = false,
                                                                .addRight = "canAddShortages",
                                                                .editRight = "canEditShortages",
                                                                .deleteRight = "canDeleteShortages",
                                                                .showRight = "canShowShortages",
                                                                .emptyText = QT_TRID_NOOP("no shortages found"),
                                                                .form = pageUrl("Alerts/ShortageForm"),
                                                                .row = pageUrl("Alerts/ShortageRow")},
                                                               lists.session()));
    new ShortageWatch(lists, *shortages);
    new AlertWatch(lists);
}
