#include "catalogue/cataloguefeature.h"
#include "catalogue/groups/itemgroupslist.h"
#include "catalogue/items/itemslist.h"
#include "records/namedrecords.h"
#include "session/recordlists.h"

void addCatalogueFeature(RecordLists &lists)
{
    Session &session = lists.session();
    RecordList *items = lists.add("items", new ItemsList({.titleField = "name",
                                                          .translated = false,
                                                          .activeField = "isActive",
                                                          .inactiveText = QT_TRID_NOOP("inactive"),
                                                          .addRight = "canAddItems",
                                                          .editRight = "canEditItems",
                                                          .deleteRight = "canDeleteItems",
                                                          .showRight = "canShowItems",
                                                          .emptyText = QT_TRID_NOOP("no items found"),
                                                          .form = pageUrl("Catalogue/ItemForm"),
                                                          .table = pageUrl("Catalogue/ItemsTable"),
                                                          .picker = pageUrl("Catalogue/ItemsField")},
                                                         session));
    RecordList *groups = lists.add("itemGroups", new ItemGroupsList(session.repository<ItemGroupsRepository>(),
                                                                    {.titleField = "title",
                                                                     .translated = false,
                                                                     .addRight = "canAddItems",
                                                                     .editRight = "canEditItems",
                                                                     .deleteRight = "canDeleteItems",
                                                                     .showRight = "canShowItems",
                                                                     .emptyText = QT_TRID_NOOP("no itemGroups found"),
                                                                     .where = {{"deletedAt", QVariant::fromValue(nullptr)}},
                                                                     .form = pageUrl("Catalogue/ItemGroupForm"),
                                                                     .row = pageUrl("Catalogue/ItemGroupRow")}));
    groups->setPermissionCheck([&session, &kind = groups->kind()](const QString &right) { // whoever enters or changes items sorts them
        return session.hasPermission(right) ||
               (right != kind.deleteRight && (session.hasPermission(kind.addRight) || session.hasPermission(kind.editRight)));
    });
    RecordList *prices = lists.addTable<Price>("prices", {.titleField = "name",
                                                          .addRight = "canAddPricesList",
                                                          .editRight = "canEditPricesList",
                                                          .deleteRight = "canDeletePricesList",
                                                          .showRight = "canShowPricesList",
                                                          .emptyText = QT_TRID_NOOP("no prices found"),
                                                          .form = pageUrl("Catalogue/PriceForm")});
    RecordList *units = lists.addTable<Unit>("units", {.titleField = "name",
                                                       .addRight = "canAddUnits",
                                                       .editRight = "canEditUnits",
                                                       .deleteRight = "canDeleteUnits",
                                                       .showRight = "canShowUnits",
                                                       .emptyText = QT_TRID_NOOP("no units found"),
                                                       .form = pageUrl("Catalogue/UnitForm")});

    // Items show what they name, and go with their group.
    for (RecordList *list : {groups, prices, units})
        for (const auto change : {&RecordList::added, &RecordList::edited, &RecordList::removed})
            QObject::connect(list, change, items, &RecordList::load);
}
