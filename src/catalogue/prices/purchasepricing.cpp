#include "catalogue/prices/purchasepricing.h"
#include "ledger/costs.h"
#include "session/recordlists.h"
#include "ui/forms.h"
#include "ui/messages.h"
#include <QCoroFuture>
#include <QPointer>

QList<PricingProposal> readPricingProposals(DatabaseService &db, const QStringList &documentIds, PricingOption preferred)
{
    QList<PricingProposal> proposals;
    for (const auto &[item, average, newest] : readItemCosts(db, documentIds)) {
        PricingProposal proposal{item.id, item.name, average, roundTo3Decimals(item.costPrice), newest};
        proposal.costPrice = preferred == PricingOption::AverageCost    ? proposal.averageCost
                             : preferred == PricingOption::PreviousCost ? proposal.previousCost
                                                                        : proposal.newCost;
        std::copy_if(item.salePriceList.begin(), item.salePriceList.end(), std::back_inserter(proposal.salePriceList),
                     [](const ItemPrice &price) { return !price.deletedAt.isValid(); });
        proposals.append(proposal);
    }
    return proposals;
}

static PriceRights priceRights()
{
    const Session &session = *Session::instance();
    return {session.hasPermission(PermissionKey::canEditItemCost), session.hasPermission(PermissionKey::canEditSalePrices), false};
}

static QCoro::Task<> openItemPricing(QStringList documentIds)
{
    Session &session = *Session::instance();
    // Who may not change costs sees the prices beside the one that stays.
    const PricingOption preferred = priceRights().editCost ? session.settings().defaultPricingOption : PricingOption::PreviousCost;
    const QList<PricingProposal> proposals = co_await whileAlive(
        &session.lists(),
        session.worker().readOnDatabaseWorker([=](DatabaseService &db) { return readPricingProposals(db, documentIds, preferred); }));
    if (proposals.isEmpty())
        co_return;
    QVariantList items;
    for (const PricingProposal &proposal : proposals)
        items.append(toJson(proposal).toVariant());
    Forms::instance()->show(QStringLiteral("Catalogue/ChangeItemPricingDialog"), {{QStringLiteral("items"), items}});
}

void offerItemPricing(const QStringList &documentIds)
{
    if (const PriceRights rights = priceRights(); !documentIds.isEmpty() && (rights.editCost || rights.editPrices))
        perform(openItemPricing(documentIds));
}

void PurchasePricing::setSaving(bool saving)
{
    m_saving = saving;
    emit savingChanged();
}

QCoro::Task<> PurchasePricing::doSave(QVariantList proposals)
{
    if (m_saving)
        co_return;
    setSaving(true);
    const QPointer self = this;
    QList<ItemPricing> changes;
    QStringList ids;
    QString error;
    try {
        for (const QVariant &map : std::as_const(proposals)) {
            const auto proposal = fromJson<PricingProposal>(Json::fromVariant(map));
            changes.append({proposal.itemId, proposal.costPrice, proposal.salePriceList});
            ids.append(proposal.itemId);
        }
        co_await Session::instance()->repository<ItemsRepository>().changePricing(changes, priceRights());
        Session::instance()->lists().list(QStringLiteral("items"))->refresh(ids);
    } catch (const std::exception &e) {
        error = messageOf(e);
    }
    if (!self)
        co_return;
    setSaving(false);
    if (error.isEmpty())
        emit saved();
    else
        emit failed(error);
}
