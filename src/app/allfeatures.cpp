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
#include "ui/messages.h"

/// Whatever can't be deleted is said, from wherever it was tried.
static void tellRefusals(RecordLists &lists)
{
    for (RecordList *list : lists.all())
        QObject::connect(list, &RecordList::removeFailed, list,
                         [](const QString &reasons) { Messages::instance()->showErrorToast(reasons); });
}

void setUpFeatures()
{
    // The last ones listen to the lists of the others.
    RecordLists::setFeatures({addSettingsFeature, addCatalogueFeature, addDocumentsFeature, addCashFeature, addClientsFeature,
                              addMailFeature, addPrintingFeature, addScalesFeature, addAlertsFeature, addReportsFeature, tellRefusals});
}
