#include "clients/clientsfeature.h"
#include "clients/clientslist.h"
#include "session/recordlists.h"

void addClientsFeature(RecordLists &lists)
{
    const auto &clients = lists.session().repository<ClientsRepository>();
    RecordList *list = lists.add("clients", new ClientsList(clients,
                                                            {.titleField = "name",
                                                             .translated = false,
                                                             .activeField = "isActive",
                                                             .inactiveText = QT_TRID_NOOP("inactive"),
                                                             .addRight = "canAddClients",
                                                             .editRight = "canEditClients",
                                                             .deleteRight = "canDeleteClients",
                                                             .showRight = "canShowClients",
                                                             .emptyText = QT_TRID_NOOP("no clients found"),
                                                             .viewTypes = {"list", "grid"},
                                                             .form = pageUrl("Clients/ClientForm"),
                                                             .row = pageUrl("Clients/ClientRow"),
                                                             .cell = pageUrl("Clients/ClientCell")},
                                                            dynamic_cast<DocumentsList &>(*lists.list("documents"))));
    RecordList *categories = lists.addTable<ClientsCategory>("clientCategories", {.titleField = "title",
                                                                                  .translated = false,
                                                                                  .addRight = "canShowClients",
                                                                                  .editRight = "canShowClients",
                                                                                  .deleteRight = "canDeleteClients",
                                                                                  .showRight = "canShowClients",
                                                                                  .emptyText = QT_TRID_NOOP("no categories found"),
                                                                                  .form = pageUrl("Ui/CategoryForm"),
                                                                                  .row = pageUrl("Ui/PathRow")});

    // Clients and the categories in one carry it with them.
    for (const auto change : {&RecordList::edited, &RecordList::removed})
        for (RecordList *carrier : {list, categories})
            QObject::connect(categories, change, carrier, &RecordList::load);
}
