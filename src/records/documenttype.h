#pragma once
#include "records/enumtexts.h"
#include "records/printing.h"

/// The types of documents, in the order in which they are offered everywhere. The last five are only announced.
enum class DocumentType {
    Sale,
    Purchase,
    SaleReturn,
    PurchaseReturn,
    Inventory,
    Loss,
    MoneyTransfer,
    PaymentIn,
    PaymentOut,
    GoodsTransfer,
    CustomerTransfer,
    CashAdjustment,
    GoodsReceipt,
    GoodsDelivery,
    Manufacturing
};
template <> struct EnumTexts<DocumentType>
{
    static constexpr std::array texts{
        "Sale",       "Purchase",      "SaleReturn",       "PurchaseReturn", "Inventory",    "Loss",          "MoneyTransfer", "PaymentIn",
        "PaymentOut", "GoodsTransfer", "CustomerTransfer", "CashAdjustment", "GoodsReceipt", "GoodsDelivery", "Manufacturing"};
    static constexpr const char *refusal = "unsupported document type";
};

/// What documents hold: payments, or lines with a price of a price list, with a cost, or without any.
enum class DocumentRows { None, SoldLines, BoughtLines, StockLines, Payments };

/// With whom, or where to, a document deals beside its own shop.
enum class DocumentParty { None, Customer, Supplier, Client, FundAccount, Inventory };

enum class DocumentGroup { Trading, Financial, Inventory, Manufacturing };

/// What a quantity is that nobody has said yet.
inline constexpr double unsaid = std::numeric_limits<double>::quiet_NaN();

/// Everything in which the types of documents differ. Code asks this table, never for a type by name.
struct DocumentRules
{
    DocumentType type;
    DocumentGroup group;
    const char *labelKey; ///< one document
    const char *pluralKey;
    const char *kindKey; ///< what starting a new one offers
    const char *icon;
    DocumentRows rows = DocumentRows::None;
    DocumentParty party = DocumentParty::None;
    int clientSign = 0;     ///< what its total does to the client's balance, which is positive when the shop owes
    int stockSign = 0;      ///< what its lines do to the inventory that they name
    double newQuantity = 0; ///< of an item that is added to it, until somebody says another one
    bool canBeMade = false;
    bool setsStock = false; ///< its lines are what was counted, whatever was there before

    constexpr bool hasLines() const { return rows != DocumentRows::None && rows != DocumentRows::Payments; }
    constexpr bool isBill() const { return rows == DocumentRows::SoldLines || rows == DocumentRows::BoughtLines; }
    constexpr bool isVoucher() const { return rows == DocumentRows::Payments; }
    constexpr bool hasClient() const { return clientSign != 0; }
    /// What whoever it deals with is called.
    constexpr const char *partyKey() const { return party == DocumentParty::Supplier ? QT_TRID_NOOP("vendor") : QT_TRID_NOOP("client"); }
    constexpr bool isSaleOrReturn() const { return rows == DocumentRows::SoldLines; }
    constexpr bool needsStock() const { return isBill() && stockSign < 0; }           ///< goods must be there to leave
    constexpr bool changesCosts() const { return rows == DocumentRows::BoughtLines; } ///< prices are looked at after it
    constexpr PrintTemplate printTemplate() const { return isVoucher() ? PrintTemplate::Voucher : PrintTemplate::Invoice; }
};

inline constexpr std::array documentRules = [] {
    using enum DocumentRows;
    using enum DocumentType;
    using Group = DocumentGroup;
    using Party = DocumentParty;
    return std::to_array<DocumentRules>(
        {{Sale, Group::Trading, QT_TRID_NOOP("saleBill"), QT_TRID_NOOP("salesBills"), QT_TRID_NOOP("saleInvoice"), "cash-register",
          SoldLines, Party::Customer, -1, -1, 1, true},
         {Purchase, Group::Trading, QT_TRID_NOOP("purchaseBill"), QT_TRID_NOOP("purchasesBills"), QT_TRID_NOOP("purchaseInvoice"),
          "shopping-cart", BoughtLines, Party::Supplier, +1, +1, unsaid, true},
         {SaleReturn, Group::Trading, QT_TRID_NOOP("saleReturnBill"), QT_TRID_NOOP("salesReturnBills"), QT_TRID_NOOP("saleReturnInvoice"),
          "receipt-x", SoldLines, Party::Customer, +1, +1, 1, true},
         {PurchaseReturn, Group::Trading, QT_TRID_NOOP("purchaseReturnBill"), QT_TRID_NOOP("purchasesReturnBills"),
          QT_TRID_NOOP("purchaseReturnInvoice"), "key-return", BoughtLines, Party::Supplier, -1, -1, unsaid, true},
         {Inventory, Group::Inventory, QT_TRID_NOOP("inventoryBill"), QT_TRID_NOOP("inventoryBills"), QT_TRID_NOOP("inventoryInvoice"),
          "list-checks", StockLines, Party::None, 0, +1, unsaid, true, true},
         {Loss, Group::Inventory, QT_TRID_NOOP("lossBill"), QT_TRID_NOOP("lossBills"), "lossBill", "minus-circle", StockLines, Party::None,
          0, -1, unsaid, true},
         {MoneyTransfer, Group::Financial, QT_TRID_NOOP("moneyTransferBill"), QT_TRID_NOOP("moneyTransferBills"),
          QT_TRID_NOOP("internalTransferVoucher"), "arrows-left-right", Payments, Party::FundAccount, 0, 0, 0, true},
         {PaymentIn, Group::Financial, QT_TRID_NOOP("paymentIn"), QT_TRID_NOOP("paymentsIn"), QT_TRID_NOOP("receiptVoucher"),
          "arrow-down-left", Payments, Party::Client, +1, 0, 0, true},
         {PaymentOut, Group::Financial, QT_TRID_NOOP("paymentOut"), QT_TRID_NOOP("paymentsOut"), QT_TRID_NOOP("paymentVoucher"),
          "arrow-up-right", Payments, Party::Client, -1, 0, 0, true},
         {GoodsTransfer, Group::Inventory, QT_TRID_NOOP("goodsTransferBill"), QT_TRID_NOOP("goodsTransferBills"), "goodsTransferBill",
          "swap", StockLines, Party::Inventory, 0, -1, unsaid},
         {CustomerTransfer, Group::Financial, QT_TRID_NOOP("customerTransfer"), "customerTransfer", "customerTransfer", "user-switch"},
         {CashAdjustment, Group::Financial, QT_TRID_NOOP("cashAdjustment"), "cashAdjustment", "cashAdjustment", "sliders-horizontal"},
         {GoodsReceipt, Group::Inventory, QT_TRID_NOOP("goodsReceipt"), "goodsReceipt", "goodsReceipt", "tray-arrow-down"},
         {GoodsDelivery, Group::Inventory, QT_TRID_NOOP("goodsDelivery"), "goodsDelivery", "goodsDelivery", "truck"},
         {Manufacturing, Group::Manufacturing, QT_TRID_NOOP("manufacturing"), "manufacturing", "manufacturing", "hard-hat"}});
}();
static_assert(isTableOf(documentRules, &DocumentRules::type));

constexpr const DocumentRules &rulesOf(DocumentType type) { return documentRules[size_t(type)]; }

/// How the picker of types shows a group of them.
struct DocumentGroupLook
{
    const char *labelKey;
    const char *icon;
    const char *color;
};
inline constexpr std::array documentGroupLooks{DocumentGroupLook{QT_TRID_NOOP("tradingVouchers"), "storefront", "#1976D2"},
                                               DocumentGroupLook{QT_TRID_NOOP("financialVouchers"), "wallet", "#2E7D32"},
                                               DocumentGroupLook{QT_TRID_NOOP("inventoryVouchers"), "package", "#EF6C00"},
                                               DocumentGroupLook{QT_TRID_NOOP("manufacturingVouchers"), "factory", "#6A1B9A"}};

/// The types that a condition holds for, in their order: documentTypesWhere(&DocumentRules::isBill).
template <class Condition> QList<DocumentType> documentTypesWhere(Condition condition)
{
    QList<DocumentType> types;
    for (const DocumentRules &rules : documentRules)
        if (std::invoke(condition, rules))
            types.append(rules.type);
    return types;
}

/// The translation key of what a type is called.
inline QString documentTypeLabelKey(DocumentType type) { return QString::fromLatin1(rulesOf(type).labelKey); }

/// Whether the program can make documents of a type.
inline bool isDocumentTypeAvailable(DocumentType type) { return rulesOf(type).canBeMade; }
