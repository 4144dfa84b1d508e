/*
 * Registers smart scales and label scales as plain tables, under the same names that
 * addScalesFeature() uses but without form pages, a right to show them or any handling of removed
 * scales.
 */
#include "scales/scaleslists.h"
#include "records/scales.h"
#include "session/recordlists.h"

void addScalesLists(RecordLists &lists)
{
    lists.addTable<SmartScale>("smartScales", {.titleField = "name", .translated = false, .addRight = "canAddSmartScales", .editRight = "canEditSmartScales",
                                               .deleteRight = "canDeleteSmartScales", .emptyText = QT_TRID_NOOP("no smart_scales found")});
    // Added without LabelScalesList, so its translation between pattern and `layout` does not take
    // part here.
    lists.addTable<LabelScale>("labelScales", {.titleField = "name", .translated = false, .addRight = "canAddLabelScales", .editRight = "canEditLabelScales",
                                               .deleteRight = "canDeleteLabelScales", .emptyText = QT_TRID_NOOP("no label_scales found")});
}
