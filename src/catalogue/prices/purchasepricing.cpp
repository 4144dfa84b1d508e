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
#include <numeric>

/// A purchase or a return. Moments are texts, which the database compares.
struct CostChange
{
    QString documentId, moment, confirmed, deleted;
};

/// Since when costs have to be reckoned again, because `changed` have come or gone: before that they are known. What was deleted or entered
/// later bent the costs that others began with. In the order in which the goods moved.
static QList<CostChange> readCostChanges(DatabaseService &db, const QStringList &changed)
{
    static const QByteArray sql = "SELECT id, ifnull(inventoryDate, date) AS moment, submittedAt, deletedAt FROM Documents WHERE type IN " +
                                  typesSql(&DocumentRules::changesCosts) +
                                  " AND submittedAt IS NOT NULL ORDER BY moment, submittedAt, rowid";
    QList<CostChange> all;
    for (Statement row = db.selectWithArguments(sql); row.next();)
        all.append({row.text(0), row.text(1), row.text(2), row.text(3)});
    auto start = std::find_if(all.cbegin(), all.cend(), [&](const CostChange &change) { return changed.contains(change.documentId); });
    for (auto known = all.cend(); known != start;) {
        known = start;
        const QString first = std::min_element(start, all.cend(), [](const CostChange &one, const CostChange &other) {
                                  return one.confirmed < other.confirmed;
                              })->confirmed;
        start = std::find_if(all.cbegin(), known, [&](const CostChange &change) {
            // What a copy has replaced may have gone in the moment in which that was confirmed.
            return change.confirmed < first ? change.deleted >= first : change.deleted.isEmpty();
        });
    }
    return QList<CostChange>(start, all.cend());
}

/// What a piece of an item costs on average by all purchases that count: whatever was sold before a mistake is put right, that leaves
/// nothing of it. The cost stays where nothing is left to share it, or more went back than was paid for what lay there.
///
/// `steps` gets what the catalogue has said since a moment, and what it would have said.
static double averageCost(DatabaseService &db, const Item &item, const QList<CostChange> &changes, const QString &since,
                          QList<CostStep> &steps)
{
    struct Goods
    {
        double quantity = 0, sum = 0;
    };
    QSet<QString> documents; // that have the item: a large shop has bought thousands of times, and most items a few
    for (Statement row = db.selectWithArguments("SELECT documentId FROM DocumentItems WHERE itemId = ?", item.id); row.next();)
        documents.insert(row.text(0));
    QHash<QString, Goods> goods; // by document
    const CostChange *first = nullptr;
    double cost = 0;
    for (const CostChange &change : changes) {
        if (!documents.contains(change.documentId))
            continue;
        const QList<Line> lines = readRecords<Line>(db, "WHERE documentId = ? AND itemId = ?", change.documentId, item.id);
        if (lines.isEmpty()) // damaged
            continue;
        if (!first || change.confirmed < first->confirmed) {
            first = &change;
            cost = lines.first().costPrice; // as it was before
        }
        for (const Line &line : lines) {
            goods[change.documentId].quantity += line.quantity;
            goods[change.documentId].sum += line.quantity * unitPrice(line);
        }
    }
    if (goods.size() == 1 && first->deleted.isEmpty())
        cost = item.costPrice; // another purchase may have changed it while this one was open

    // An item costs the same in every inventory.
    QHash<QString, double> stock;
    QList<std::pair<QString, StockMovement>> movements;
    for (const Inventory &inventory : readRecords<Inventory>(db)) {
        const StockHistory history =
            readStockHistory(db, inventory.id, item.id, parseDateTimeText(changes.first().moment), {}, Qt::AscendingOrder, {}, -1);
        stock[inventory.id] = history.initial;
        for (const StockMovement &movement : history.movements)
            movements.append({inventory.id, movement});
    }
    // Documents of one moment lie in each history as here: counts first, then as they were confirmed.
    const auto place = [](const StockMovement &movement) {
        return std::tuple(movement.date, !rulesOf(movement.type).setsStock, movement.submittedAt);
    };
    std::stable_sort(movements.begin(), movements.end(),
                     [&](const auto &one, const auto &other) { return place(one.second) < place(other.second); });
    QMap<QDateTime, double> costs{{QDateTime(), cost}}; // from when on
    for (const auto &[inventory, movement] : std::as_const(movements)) {
        if (goods.contains(movement.documentId)) {
            const int sign = rulesOf(movement.type).stockSign;
            const Goods come = goods.take(movement.documentId);
            // What was sold before it was entered has no cost to share.
            const double before = qMax(0.0, std::accumulate(stock.begin(), stock.end(), 0.0)), left = before + sign * come.quantity;
            if (const double value = cost * before + sign * come.sum; left > 0 && value >= 0)
                cost = value / left;
            costs.insert(movement.date, cost);
        }
        stock[inventory] = movement.balance;
    }
    static const QByteArray saidBefore =
        "SELECT submittedAt, l.costPrice FROM DocumentItems l CROSS JOIN Documents d ON d.id = l.documentId"
        " WHERE l.itemId = ? AND submittedAt >= ? AND type IN " +
        typesSql(&DocumentRules::changesCosts) + " GROUP BY submittedAt ORDER BY submittedAt";
    for (Statement row = db.selectWithArguments(saidBefore, item.id, since); row.next();) {
        if (!steps.isEmpty())
            steps.last().said = row.real(1);
        const double right = *std::prev(costs.upperBound(parseDateTimeText(row.text(0))));
        steps.append({row.text(0), item.costPrice, roundTo3Decimals(right)});
    }
    return roundTo3Decimals(cost);
}

/// What an item has cost in the newest purchase that counts: the one whose goods came last, as an older one may have been put right since.
static std::optional<double> newestCost(DatabaseService &db, const QString &itemId)
{
    const QList<Line> lines =
        readRecords<Line>(db,
                          "WHERE itemId = ? AND documentId = (SELECT d.id FROM DocumentItems l JOIN Documents d ON d.id = l.documentId"
                          " WHERE l.itemId = ? AND type IS ? AND submittedAt IS NOT NULL AND d.deletedAt IS NULL"
                          " ORDER BY ifnull(inventoryDate, date) DESC, submittedAt DESC, d.rowid DESC LIMIT 1)",
                          itemId, itemId, DocumentType::Purchase);
    return lines.isEmpty() ? std::nullopt : std::optional(unitPrice(lines.first()));
}

QList<PricingProposal> readPricingProposals(DatabaseService &db, const QStringList &documentIds, PricingOption preferred)
{
    static const QByteArray sql = "SELECT d.id FROM json_each(?) AS asked JOIN Documents d ON d.id = asked.value WHERE d.type IN " +
                                  typesSql(&DocumentRules::changesCosts) + " AND d.submittedAt IS NOT NULL ORDER BY asked.key";
    QStringList changed;
    for (Statement row = db.selectWithArguments(sql, documentIds); row.next();)
        changed.append(row.text(0));
    struct Price
    {
        QString itemId;
        std::optional<double> cost; ///< for which it went back
    };
    QList<Price> prices;
    for (const Document &document : readDocuments(db, changed))
        for (const Line &line : document.lines) {
            auto price = std::find_if(prices.begin(), prices.end(), [&](const Price &price) { return price.itemId == line.itemId; });
            if (price == prices.end())
                price = prices.insert(prices.end(), {line.itemId, {}});
            if (!price->cost && !document.deletedAt.isValid() && rulesOf(document.type).stockSign < 0)
                price->cost = unitPrice(line);
        }
    QList<PricingProposal> proposals;
    if (prices.isEmpty())
        return proposals;
    const QList<CostChange> changes = readCostChanges(db, changed);
    QString since = QStringLiteral("~"); // the first that has come or gone
    for (const CostChange &change : changes)
        if (!change.deleted.isEmpty() || changed.contains(change.documentId))
            since = std::min(since, change.confirmed);
    for (const Price &price : std::as_const(prices)) {
        const std::optional<Item> item = readById<Item>(db, price.itemId);
        if (!item) // it is gone from the catalogue
            continue;
        PricingProposal proposal{item->id, item->name};
        proposal.newCost = roundTo3Decimals(price.cost ? *price.cost : newestCost(db, item->id).value_or(item->costPrice));
        proposal.previousCost = roundTo3Decimals(item->costPrice); // another purchase may have changed it while this one was open
        proposal.averageCost = averageCost(db, *item, changes, since, proposal.steps);
        proposal.costPrice = preferred == PricingOption::AverageCost    ? proposal.averageCost
                             : preferred == PricingOption::PreviousCost ? proposal.previousCost
                                                                        : proposal.newCost;
        std::copy_if(item->salePriceList.begin(), item->salePriceList.end(), std::back_inserter(proposal.salePriceList),
                     [](const ItemPrice &price) { return !price.deletedAt.isValid(); });
        proposals.append(proposal);
    }
    return proposals;
}

static QCoro::Task<> openItemPricing(QStringList documentIds)
{
    Session &session = *Session::instance();
    const PricingOption preferred = session.settings().defaultPricingOption;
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

static PriceRights priceRights()
{
    const Session &session = *Session::instance();
    return {session.hasPermission(PermissionKey::canEditItemCost), session.hasPermission(PermissionKey::canEditSalePrices), false};
}

void offerItemPricing(const QStringList &documentIds)
{
    if (const PriceRights rights = priceRights(); !documentIds.isEmpty() && (rights.editCost || rights.editPrices))
        perform(openItemPricing(documentIds));
}

/// Gives all documents since a purchase the cost that they would have without a mistake, the next purchases among them: from what these say
/// costs are reckoned again. Whoever chooses another cost than the average says so of what the item has cost until now.
static void correctCosts(DatabaseService &db, const PricingProposal &proposal, double cost)
{
    QList<CostStep> steps = proposal.steps;
    if (steps.isEmpty())
        return;
    steps.last().right = cost;
    if (cost != proposal.averageCost)
        steps = {steps.last()};
    // Sales wait meanwhile. Few documents are found by their time, and many among those that have the item.
    static constexpr char since[] =
        "SELECT l.id, submittedAt, costPrice FROM DocumentItems l CROSS JOIN Documents d ON d.id = documentId"
        " WHERE itemId = ?1 AND submittedAt > ?2 AND documentId >= (SELECT CASE WHEN count(*) < 256"
        " THEN ifnull(min(id), '~') ELSE '' END FROM (SELECT id FROM Documents WHERE submittedAt > ?2 LIMIT 256))";
    QList<std::pair<QString, double>> wrong;
    for (Statement line = db.selectWithArguments(since, proposal.itemId, steps.first().since); line.next();) {
        const auto next = std::lower_bound(steps.cbegin(), steps.cend(), line.text(1),
                                           [](const CostStep &step, const QString &time) { return step.since < time; });
        if (const CostStep &step = *std::prev(next); line.real(2) == step.said && step.right != step.said)
            wrong.append({line.text(0), step.right});
    }
    for (const auto &[id, right] : std::as_const(wrong))
        db.execute("UPDATE DocumentItems SET costPrice = ? WHERE id = ?", right, id);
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
    QHash<QString, PricingProposal> answered;
    QString error;
    try {
        for (const QVariant &map : std::as_const(proposals)) {
            const auto proposal = fromJson<PricingProposal>(Json::fromVariant(map));
            changes.append({proposal.itemId, proposal.costPrice, proposal.salePriceList});
            ids.append(proposal.itemId);
            answered.insert(proposal.itemId, proposal);
        }
        const QFuture<QList<Item>> saving = Session::instance()->repository<ItemsRepository>().changePricing(
            changes, priceRights(),
            [answered](DatabaseService &db, const Item &item) { correctCosts(db, answered[item.id], item.costPrice); });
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
