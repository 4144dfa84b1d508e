#include "catalogue/cataloguelists.h"
#include "records/namedrecords.h"
#include "session/recordlists.h"
#include "session/sections.h"

void addCatalogueLists(RecordLists &lists)
{
    lists.addTable<Price>("prices", {.titleField = "name", .searchesStoredText = true, .addRight = "canAddPricesList", .editRight = "canEditPricesList",
                                     .deleteRight = "canDeletePricesList", .emptyText = QT_TRID_NOOP("no prices found"), .form = pageUrl("Catalogue/PriceForm")});
    lists.addTable<Unit>("units", {.titleField = "name", .addRight = "canAddUnits", .editRight = "canEditUnits", .deleteRight = "canDeleteUnits",
                                   .emptyText = QT_TRID_NOOP("no units found"), .form = pageUrl("Catalogue/UnitForm")});
}
