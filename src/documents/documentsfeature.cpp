#include "documents/documentsfeature.h"
#include "documents/lists/documentslist.h"
#include "documents/stock/inventoriesrepository.h"
#include "lists/fixedlist.h"
#include "records/documenttype.h"
#include "session/recordlists.h"

static QList<FixedList::Row> documentTypeRows()
{
    QList<FixedList::Row> rows;
    for (const DocumentType type : documentTypesWhere(&DocumentRules::canBeMade))
        rows.append({enumText(type), documentTypeLabelKey(type)});
    return rows;
}

void addDocumentsFeature(RecordLists &lists)
{
    lists.add("documents", new DocumentsList({.titleField = "title",
                                              .addRight = "canAddDocuments",
                                              .editRight = "canEditDocuments",
                                              .deleteRight = "canDeleteDocuments",
                                              .showRight = "canShowDocuments",
                                              .emptyText = QT_TRID_NOOP("no documents found"),
                                              .filterForm = pageUrl("Documents/DocumentFilters"),
                                              .row = pageUrl("Documents/DocumentRow")},
                                             lists.session()));
    lists.add("documentTypes",
              new FixedList({.titleField = "name", .emptyText = QT_TRID_NOOP("no documentTypes found")}, documentTypeRows()));
    lists.addTable<KitchenNote, KitchenNotesRepository>("kitchenNotes", {.titleField = "value", .translated = false})
        ->setPermissionCheck({}); // part of selling
    lists.addTable<Inventory, InventoriesRepository>("inventories", {.titleField = "name",
                                                                     .addRight = "canAddInventories",
                                                                     .editRight = "canEditInventories",
                                                                     .showRight = "canShowInventories",
                                                                     .emptyText = QT_TRID_NOOP("no inventories found"),
                                                                     .viewTypes = {"list", "grid"},
                                                                     .viewType = "grid",
                                                                     .form = pageUrl("Documents/InventoryForm")});
}
