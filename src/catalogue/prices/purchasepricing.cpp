#include "catalogue/prices/purchasepricing.h"
#include "ledger/documentsrepository.h"
#include "ledger/ledgersql.h"
#include "ledger/stock.h"
#include "records/documentfigures.h"
#include "session/recordlists.h"
#include "ui/forms.h"
#include "ui/messages.h"
#include <QCoroFuture>
#include <QPointer>

/// A purchase or a return of an item. Moments are texts, which the database compares.
struct CostChange
{
    QString documentId, moment, confirmed, deleted;
};

/// All that has changed what an item costs, in the order in which its goods moved.
static QList<CostChange> readCostChanges(DatabaseService &db, const QString &itemId)
{
    static const QByteArray sql =
        "SELECT DISTINCT d.id, ifnull(d.inventoryDate, d.date) AS moment, d.submittedAt, d.deletedAt FROM"
        " DocumentItems l JOIN Documents d ON d.id = l.documentId WHERE l.itemId = ? AND d.submittedAt IS NOT NULL"
        " AND d.type IN " +
        typesSql(&DocumentRules::changesCosts) + " ORDER BY moment, d.submittedAt, d.rowid";
    QList<CostChange> changes;
    for (Statement row = db.selectWithArguments(sql, itemId); row.next();)
        changes.append({row.text(0), row.text(1), row.text(2), row.text(3)});
    return changes;
}

/// Leaves those out before which the item's cost is known: `changed` are all that have just come or gone. What was deleted or entered
/// later bent the costs that the others began with.
static QList<CostChange> since(const QStringList &changed, const QList<CostChange> &all)
{
    const auto isChanged = [&](const CostChange &change) { return changed.contains(change.documentId); };
    auto start = std::find_if(all.begin(), all.end(), isChanged);
    for (auto before = all.begin(); before != start;) {
        const QString first = std::min_element(start, all.end(), [](const CostChange &one, const CostChange &other) {
                                  return one.confirmed < other.confirmed;
                              })->confirmed;
        const auto isBending = [&](const CostChange &change) {
            return change.confirmed < first ? change.deleted > first : change.deleted.isEmpty();
        };
        before = std::find_if(all.begin(), start, isBending);
        start = before;
    }
    return QList<CostChange>(start, all.end());
}

/// What a piece of an item costs on average by all purchases that count: whatever was sold before a mistake is put right, that leaves
/// nothing of it. The cost stays where nothing is left to share it, or more went back than was paid for what lay there.
static double averageCost(DatabaseService &db, const Item &item, const QStringList &changed)
{
    const QList<CostChange> changes = since(changed, readCostChanges(db, item.id));
    QStringList ids;
    for (const CostChange &change : changes)
        ids.append(change.documentId);
    const QList<Document> documents = readDocuments(db, ids);
    const auto first = std::min_element(documents.begin(), documents.end(),
                                        [](const Document &one, const Document &other) { return one.submittedAt < other.submittedAt; });
    const auto lineOf = [&](const Document &document) {
        return *std::find_if(document.lines.begin(), document.lines.end(), [&](const Line &line) { return line.itemId == item.id; });
    };
    const bool isOne = documents.size() == 1 && !first->deletedAt.isValid(); // another one may have changed the cost while it was open
    double cost = isOne ? item.costPrice : lineOf(*first).costPrice;
    struct Goods
    {
        QString moment;
        double quantity = 0, sum = 0;
    };
    QList<Goods> goods;
    for (qsizetype i = 0; i < documents.size(); ++i) {
        Goods come{changes[i].moment};
        for (const Line &line : documents[i].lines)
            if (line.itemId == item.id && !documents[i].deletedAt.isValid()) {
                const double quantity = rulesOf(documents[i].type).stockSign * line.quantity;
                come.quantity += quantity;
                come.sum += quantity * unitPrice(line);
            }
        goods.append(come);
    }
    for (auto come = goods.begin(); come != goods.end(); ++come) {
        double stock =
            readTotalStock(db, {item.id}, momentBehind(come->moment)).value(item.id); // an item costs the same in every inventory
        for (auto later = come; later != goods.end() && later->moment == come->moment; ++later)
            stock -= later->quantity;
        stock = qMax(0.0, stock); // what was sold before it was entered has no cost to share
        if (const double left = stock + come->quantity, value = cost * stock + come->sum; left > 0 && value >= 0)
            cost = value / left;
    }
    return roundTo3Decimals(cost);
}

/// What an item has cost in the newest purchase that counts.
static std::optional<double> newestCost(DatabaseService &db, const QString &itemId)
{
    Statement row =
        db.selectWithArguments("SELECT d.id FROM DocumentItems JOIN Documents d ON d.id = documentId WHERE itemId = ? AND type IS ?"
                               " AND submittedAt IS NOT NULL AND d.deletedAt IS NULL ORDER BY submittedAt DESC LIMIT 1",
                               itemId, DocumentType::Purchase);
    if (!row.next())
        return std::nullopt;
    const QList<Line> lines = readDocuments(db, {row.text(0)}).first().lines;
    return unitPrice(*std::find_if(lines.begin(), lines.end(), [&](const Line &line) { return line.itemId == itemId; }));
}

QList<PricingProposal> readPricingProposals(DatabaseService &db, const QStringList &changed, PricingOption preferred)
{
    struct Price
    {
        QString itemId;
        std::optional<double> cost; ///< in the first that counts
    };
    QList<Price> prices;
    for (const Document &document : readDocuments(db, changed))
        for (const Line &line : document.lines) {
            auto price = std::find_if(prices.begin(), prices.end(), [&](const Price &price) { return price.itemId == line.itemId; });
            if (price == prices.end())
                price = prices.insert(prices.end(), {line.itemId, {}});
            if (!price->cost && !document.deletedAt.isValid())
                price->cost = unitPrice(line);
        }
    QList<PricingProposal> proposals;
    for (const Price &price : std::as_const(prices)) {
        const std::optional<Item> item = readById<Item>(db, price.itemId);
        if (!item) // it is gone from the catalogue
            continue;
        PricingProposal proposal{item->id, item->name};
        proposal.newCost = roundTo3Decimals(price.cost ? *price.cost : newestCost(db, item->id).value_or(item->costPrice));
        proposal.previousCost = roundTo3Decimals(item->costPrice); // another purchase may have changed it while this one was open
        proposal.averageCost = averageCost(db, *item, changed);
        proposal.costPrice = preferred == PricingOption::AverageCost    ? proposal.averageCost
                             : preferred == PricingOption::PreviousCost ? proposal.previousCost
                                                                        : proposal.newCost;
        std::copy_if(item->salePriceList.begin(), item->salePriceList.end(), std::back_inserter(proposal.salePriceList),
                     [](const ItemPrice &price) { return !price.deletedAt.isValid(); });
        proposals.append(proposal);
    }
    return proposals;
}

static QCoro::Task<> openItemPricing(QStringList changed)
{
    Session &session = *Session::instance();
    const PricingOption preferred = session.settings().defaultPricingOption;
    const QList<PricingProposal> proposals = co_await whileAlive(
        &session.lists(),
        session.worker().readOnDatabaseWorker([=](DatabaseService &db) { return readPricingProposals(db, changed, preferred); }));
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

void offerItemPricing(const QList<Document> &documents)
{
    QStringList changed;
    for (const Document &document : documents)
        if (rulesOf(document.type).changesCosts() && document.submittedAt.isValid())
            changed.append(document.id);
    if (const PriceRights rights = priceRights(); !changed.isEmpty() && (rights.editCost || rights.editPrices))
        perform(openItemPricing(changed));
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
