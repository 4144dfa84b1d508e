#include "app/allfeatures.h"
#include "alerts/alertsfeature.h"
#include "cash/cashfeature.h"
#include "catalogue/cataloguefeature.h"
#include "clients/clientsfeature.h"
#include "documents/documentsfeature.h"
#include "mail/mailfeature.h"
#include "printing/printingfeature.h"
#include "reports/reportsfeature.h"
#include "scales/scalesfeature.h"
#include "session/recordlists.h"
#include "settings/settingsfeature.h"
#include "ui/deletions.h"

static void askBeforeAllDeletions(RecordLists &lists)
{
    for (RecordList *list : lists.all())
        askBeforeDeletions(*list);
}

void setUpFeatures()
{
    // The last ones listen to the lists of the others.
    RecordLists::setFeatures({addSettingsFeature, addCatalogueFeature, addDocumentsFeature, addCashFeature, addClientsFeature,
                              addMailFeature, addPrintingFeature, addScalesFeature, addAlertsFeature, addReportsFeature,
                              askBeforeAllDeletions});
}
