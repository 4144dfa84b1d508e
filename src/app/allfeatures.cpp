#include "app/allfeatures.h"
#include "alerts/alertslists.h"
#include "cash/cashlists.h"
#include "catalogue/cataloguelists.h"
#include "clients/clientslists.h"
#include "documents/documentslists.h"
#include "printing/printinglists.h"
#include "scales/scaleslists.h"
#include "session/recordlists.h"
#include "settings/administrationlists.h"

void setUpFeatures()
{
    // The alerts come last: they listen to the lists of the others.
    RecordLists::setFeatures({addAdministrationLists, addCashLists, addCatalogueLists, addDocumentsLists, addClientsLists, addPrintingLists, addScalesLists, addAlertsLists});
}
