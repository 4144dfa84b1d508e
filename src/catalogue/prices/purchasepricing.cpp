#include "catalogue/prices/purchasepricing.h"
#include "ledger/documentsrepository.h"
#include "ledger/stock.h"
#include "records/documentfigures.h"
#include "session/recordlists.h"
#include "ui/forms.h"
#include "ui/messages.h"
#include <QCoroFuture>
#include <QPointer>

/// What a piece has cost on average, after `quantity` pieces for `sum` have come or, where these are negative, gone. It stays where
/// nothing is left to share the cost, or more went back than was paid for what lay there.
static double averageCost(double stock, double cost, double quantity, double sum)
{
    stock = qMax(0.0, stock); // what was sold before it was entered has no cost to share
    const double left = stock + quantity, value = cost * stock + sum;
    return roundTo3Decimals(left > 0 && value >= 0 ? value / left : cost);
}

/// What an item has cost in the newest purchase that counts.
static std::optional<double> newestCost(DatabaseService &db, const QString &itemId)
{
    Statement row = db.selectWithArguments("SELECT d.id FROM DocumentItems JOIN Documents d ON d.id = documentId WHERE itemId = ? AND type IS ?"
                                           " AND submittedAt IS NOT NULL AND d.deletedAt IS NULL ORDER BY submittedAt DESC LIMIT 1",
                                           itemId, DocumentType::Purchase);
    if (!row.next())
        return std::nullopt;
    const QList<Line> lines = readDocuments(db, {row.text(0)}).first().lines;
    return unitPrice(*std::find_if(lines.begin(), lines.end(), [&](const Line &line) { return line.itemId == itemId; }));
}

QList<PricingProposal> readPricingProposals(DatabaseService &db, const Document &document, PricingOption preferred)
{
    const int sign = document.type == DocumentType::PurchaseReturn ? -1 : 1;
    struct Bought
    {
        const Line *first = nullptr;
        double quantity = 0, sum = 0;
    };
    QHash<QString, Bought> bought;
    QStringList order;
    for (const Line &line : document.lines) {
        Bought &item = bought[line.itemId];
        if (!item.first) {
            item.first = &line;
            order.append(line.itemId);
        }
        item.quantity += sign * line.quantity;
        item.sum += sign * line.quantity * unitPrice(line);
    }
    const QHash<QString, double> stock = readTotalStock(db, order); // an item costs the same in every inventory

    QHash<QString, Item> items;
    for (const Item &item : readByIds<Item>(db, order))
        items.insert(item.id, item);
    QList<PricingProposal> proposals;
    for (const QString &id : std::as_const(order)) {
        const auto item = items.constFind(id);
        if (item == items.cend()) // it is gone from the catalogue
            continue;
        const Bought &bill = bought[id];
        PricingProposal proposal{id, item->name};
        const bool counts = bill.first->quantity >= 0;
        proposal.newCost = roundTo3Decimals(counts ? unitPrice(*bill.first) : newestCost(db, id).value_or(item->costPrice));
        proposal.previousCost = roundTo3Decimals(item->costPrice); // another purchase may have changed it while this one was open
        proposal.averageCost = averageCost(stock.value(id) - bill.quantity, item->costPrice, bill.quantity, bill.sum);
        proposal.costPrice = preferred == PricingOption::AverageCost    ? proposal.averageCost
                             : preferred == PricingOption::PreviousCost ? proposal.previousCost
                                                                        : proposal.newCost;
        std::copy_if(item->salePriceList.begin(), item->salePriceList.end(), std::back_inserter(proposal.salePriceList),
                     [](const ItemPrice &price) { return !price.deletedAt.isValid(); });
        proposals.append(proposal);
    }
    return proposals;
}

static QCoro::Task<> openItemPricing(Document document)
{
    Session &session = *Session::instance();
    const PricingOption preferred = session.settings().defaultPricingOption;
    const QList<PricingProposal> proposals = co_await whileAlive(
        &session.lists(),
        session.worker().readOnDatabaseWorker([=](DatabaseService &db) { return readPricingProposals(db, document, preferred); }));
    if (proposals.isEmpty())
        co_return;
    QVariantList items;
    for (const PricingProposal &proposal : proposals)
        items.append(toJson(proposal).toVariant());
    Forms::instance()->show(QStringLiteral("Catalogue/ChangeItemPricingDialog"), {{QStringLiteral("items"), items}});
}

static PriceRights priceRights()
{
    const Session &session = *Session::instance();
    return {session.hasPermission(PermissionKey::canEditItemCost), session.hasPermission(PermissionKey::canEditSalePrices), false};
}

void offerItemPricing(const Document &document)
{
    if (const PriceRights rights = priceRights(); rights.editCost || rights.editPrices)
        perform(openItemPricing(document));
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
        const QFuture<QList<Item>> saving = Session::instance()->repository<ItemsRepository>().changePricing(changes, priceRights());
        co_await saving;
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
