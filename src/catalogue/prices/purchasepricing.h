#pragma once
#include "base/flow.h"
#include "items/itemsrepository.h"
#include "records/document.h"
#include "records/shop.h"
#include <QObject>
#include <qqmlintegration.h>

/// What a bought item may cost from now on, and its sale prices.
struct PricingProposal
{
    QString itemId, name;
    double averageCost = 0, previousCost = 0, newCost = 0;
    double costPrice = 0; ///< the one that the shop's settings prefer
    QList<ItemPrice> salePriceList;

    static constexpr auto fields =
        fieldList(field("itemId", &PricingProposal::itemId), field("name", &PricingProposal::name),
                  field("averageCost", &PricingProposal::averageCost), field("previousCost", &PricingProposal::previousCost),
                  field("newCost", &PricingProposal::newCost), field("costPrice", &PricingProposal::costPrice),
                  field("salePriceList", &PricingProposal::salePriceList));
};

/// One for each item of the purchases and purchase returns among documents that were just confirmed, deleted or restored. Runs on a thread
/// of the database.
QList<PricingProposal> readPricingProposals(DatabaseService &db, const QStringList &documentIds, PricingOption preferred);

/// Asks what the items of such documents cost from now on: the costs of a purchase that no longer counts would stay else, for every later
/// sale. Nothing opens for a user who may change neither costs nor prices.
void offerItemPricing(const QStringList &documentIds);

/// Stores what was answered to that: all or none.
class PurchasePricing : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(bool saving READ isSaving NOTIFY savingChanged)
public:
    using QObject::QObject;

    bool isSaving() const { return m_saving; }
    /// The proposals as the user has changed them. Ends with `saved` or `failed`.
    Q_INVOKABLE void save(const QVariantList &proposals) { launch(doSave(proposals)); }

signals:
    void savingChanged();
    void saved();
    void failed(const QString &message);

private:
    void setSaving(bool saving);
    QCoro::Task<> doSave(QVariantList proposals);

    bool m_saving = false;
};
