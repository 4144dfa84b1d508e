#include "app/allfeatures.h"
#include "alerts/alertslists.h"
#include "cash/cashlists.h"
#include "catalogue/cataloguelists.h"
#include "clients/clientslists.h"
#include "documents/documentslists.h"
#include "mail/mailfeature.h"
#include "printing/printinglists.h"
#include "scales/scaleslists.h"
#include "session/recordlists.h"
#include "settings/administrationlists.h"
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
    RecordLists::setFeatures({addAdministrationLists, addCashLists, addCatalogueLists, addDocumentsLists, addClientsLists, addMailFeature,
                              addPrintingLists, addScalesLists, addAlertsLists, tellRefusals});
}
