#include "cash/cashfeature.h"
#include "cash/fundaccountslist.h"
#include "session/recordlists.h"
#include "session/sections.h"

void addCashFeature(RecordLists &lists)
{
    const auto &accounts = lists.session().repository<FundAccountsRepository>();
    lists.add("fundAccounts", new FundAccountsList(accounts,
                                                   {.titleField = "title",
                                                    .addRight = "canAddFundAccounts",
                                                    .editRight = "canEditFundAccounts",
                                                    .deleteRight = "canDeleteFundAccounts",
                                                    .emptyText = QT_TRID_NOOP("no fundAccounts found"),
                                                    .viewTypes = {"list", "grid"},
                                                    .form = pageUrl("Cash/FundAccountForm"),
                                                    .row = pageUrl("Cash/FundAccountRow"),
                                                    .cell = pageUrl("Cash/FundAccountCell")},
                                                   *lists.list("documents")));
    lists.addTable<PaymentMethod>("paymentMethods", {.titleField = "title",
                                                     .activeField = "enabled",
                                                     .inactiveText = QT_TRID_NOOP("disabled"),
                                                     .onlyActivePicked = true,
                                                     .addRight = "canAddPaymentMethods",
                                                     .editRight = "canEditPaymentMethods",
                                                     .deleteRight = "canDeletePaymentMethods",
                                                     .emptyText = QT_TRID_NOOP("no payment methods found"),
                                                     .viewTypes = {"list", "grid"},
                                                     .viewType = "grid",
                                                     .form = pageUrl("Cash/PaymentMethodForm"),
                                                     .row = pageUrl("Cash/PaymentMethodRow"),
                                                     .cell = pageUrl("Cash/PaymentMethodCell")});
}
