#pragma once
#include "records/enumtexts.h"

/// The types of documents, in the order in which they are offered everywhere. The last five are only announced.
enum class DocumentType {
    Sale, Purchase, SaleReturn, PurchaseReturn, Inventory, Loss, MoneyTransfer, PaymentIn, PaymentOut, GoodsTransfer,
    CustomerTransfer, CashAdjustment, GoodsReceipt, GoodsDelivery, Manufacturing
};
template <> struct EnumTexts<DocumentType>
{
    static constexpr std::array texts{
        "Sale", "Purchase", "SaleReturn", "PurchaseReturn", "Inventory", "Loss", "MoneyTransfer", "PaymentIn", "PaymentOut", "GoodsTransfer",
        "CustomerTransfer", "CashAdjustment", "GoodsReceipt", "GoodsDelivery", "Manufacturing"};
    static constexpr const char *refusal = "unsupported document type";
};

/// The translation key of what a type is called.
inline QString documentTypeLabelKey(DocumentType type)
{
    static constexpr std::array keys{
        QT_TRID_NOOP("saleBill"), QT_TRID_NOOP("purchaseBill"), QT_TRID_NOOP("saleReturnBill"), QT_TRID_NOOP("purchaseReturnBill"),
        QT_TRID_NOOP("inventoryBill"), QT_TRID_NOOP("lossBill"), QT_TRID_NOOP("moneyTransferBill"), QT_TRID_NOOP("paymentIn"),
        QT_TRID_NOOP("paymentOut"), QT_TRID_NOOP("goodsTransferBill"), QT_TRID_NOOP("customerTransfer"), QT_TRID_NOOP("cashAdjustment"),
        QT_TRID_NOOP("goodsReceipt"), QT_TRID_NOOP("goodsDelivery"), QT_TRID_NOOP("manufacturing")};
    static_assert(keys.size() == EnumTexts<DocumentType>::texts.size());
    return QString::fromLatin1(keys[size_t(type)]);
}

/// Whether the program can make documents of a type.
inline bool isDocumentTypeAvailable(DocumentType type) { return type < DocumentType::GoodsTransfer; }
