#pragma once
#include "records/cash.h"
#include "records/catalogue.h"
#include "records/clients.h"
#include "records/documenttype.h"

// Bills, stock documents and vouchers: one value for all types. What a type doesn't have stays empty.

/// Who made something: what it takes to name them, and none of their rights.
struct Author : BaseRecord
{
    QString firstName, lastName, username;
    bool operator==(const Author &) const = default;

    Author() = default;
    explicit Author(const User &user) : BaseRecord(user), firstName(user.firstName), lastName(user.lastName), username(user.username) {}

    QString fullName() const { return QStringLiteral("%1 %2").arg(firstName, lastName).trimmed(); }

    static constexpr const char *table = "Users";
    static constexpr auto fields =
        storedFields(field("firstName", &Author::firstName), field("lastName", &Author::lastName), field("username", &Author::username));
};

/// An item on a bill or in a stock document, with the name, cost and price it has there.
struct Line : BaseRecord
{
    QString itemId;
    QString name;
    double costPrice = 0;
    Maybe<ItemPrice> price;   ///< for one unit; the line's own copy. None on stock documents; of no price list on purchases
    Maybe<Discount> discount; ///< on the whole line
    double quantity = 0;
    QDateTime countedAt; ///< in a count: when its quantity was typed
    double rounding = 0; ///< what it came to beside price and quantity when only the whole bill was rounded
    Inventory inventory; ///< where the goods come from or go to; in a transfer, where they come from
    QList<KitchenNote> kitchenNotes;
    Maybe<Item> item; ///< the item as the catalogue has it now; none once it is gone
    bool operator==(const Line &) const = default;

    /// The price of a purchase stands in no list, which its row says by an empty text.
    void complete()
    {
        if (price && price->price.id.isNull()) {
            ItemPrice own = *price;
            own.price.id = QLatin1String("");
            price = own;
        }
    }

    static constexpr const char *table = "DocumentItems";
    static constexpr std::array linkedFrom{Place{"DocumentItemsCosts", "itemId"}};
    static constexpr auto fields =
        storedFields(field("itemId", &Line::itemId, Required | WriteOnce), field("name", &Line::name), field("costPrice", &Line::costPrice),
                     reference("effectivePrice", &Line::price, Owned, "effectivePrice", "itemId"), field("discount", &Line::discount),
                     field("quantity", &Line::quantity, Required), field("countedAt", &Line::countedAt), field("rounding", &Line::rounding),
                     reference("inventory", &Line::inventory),
                     rows("billItemNotes", &Line::kitchenNotes, "BillItemKitchenNotes", "billItemId", "kitchenNoteId"),
                     field("item", &Line::item, MapOnly));
};

/// When the quantity of a count's line was typed. Drafts of earlier versions know only when the line was made.
inline QDateTime countTimeOf(const Line &line) { return line.countedAt.isValid() ? line.countedAt : objectIdTime(line.id); }

/// An amount of a voucher, paid by a method into an account or out of it.
struct Payment : BaseRecord
{
    double value = 0;
    PaymentMethod method;
    FundAccount fundAccount;
    bool operator==(const Payment &) const = default;

    static constexpr const char *table = "Payments";
    static constexpr std::array linkedFrom{Place{"PaymentsDetails", "paymentId"}};
    static constexpr auto fields = storedFields(field("value", &Payment::value, Required), reference("method", &Payment::method, Required),
                                                reference("fundAccount", &Payment::fundAccount));
};

/// The share of a payment that pays one bill.
struct PaymentDetail : BaseRecord
{
    double value = 0;
    Payment payment;
    bool operator==(const PaymentDetail &) const = default;

    static constexpr const char *table = "PaymentsDetails";
    static constexpr auto fields = undeletableFields(field("value", &PaymentDetail::value, Required),
                                                     reference("payment", &PaymentDetail::payment, Required, "paymentId"));
};

struct Document : BaseRecord
{
    QString key; ///< tells open documents apart, also before they are stored; becomes the id then
    DocumentType type = DocumentType::Sale;
    std::optional<int> number;      ///< within its type, given when it is first stored
    std::optional<int> orderNumber; ///< of a bill, within its type since the latest shift
    QString externalNumber, title, notes;
    QDateTime date;
    QDateTime submittedAt; ///< valid once it is confirmed
    Author by;
    QString original; ///< id of the confirmed document that it was copied from, and in whose place it may stand

    Maybe<Client> client;                ///< of bills, incoming and outgoing payments
    QList<Line> lines;                   ///< of bills and stock documents
    QDateTime inventoryDate;             ///< when the lines count for stock; in a draft only what its user has chosen
    Maybe<Discount> discount;            ///< on a whole bill
    QList<PaymentDetail> paymentDetails; ///< what has been paid of a bill
    QList<Payment> payments;             ///< of vouchers
    Inventory inventory;                 ///< where a goods transfer goes to
    FundAccount toFundAccount;           ///< where a money transfer goes to
    bool operator==(const Document &) const = default;

    /// One that is stored is known by its id. What its type doesn't have says nothing.
    void complete()
    {
        if (!id.isEmpty())
            key = id;
        const DocumentRules &rules = rulesOf(type);
        if (!rules.hasClient())
            client = {};
        if (!rules.isBill()) {
            orderNumber.reset();
            discount = {};
            paymentDetails.clear();
        }
        if (!rules.hasLines()) {
            lines.clear();
            inventoryDate = {};
        }
        if (!rules.isVoucher())
            payments.clear();
        if (rules.party != DocumentParty::Inventory)
            inventory = {};
        if (rules.party != DocumentParty::FundAccount)
            toFundAccount = {};
    }

    static constexpr const char *table = "Documents";
    static constexpr const char *notFoundText = "document not found";
    static constexpr const char *onConflict = "OR ABORT "; // the table would delete the older document of the same number
    static constexpr std::array linkedFrom{Place{"DocumentsCosts", "documentId"}};
    static constexpr auto fields = storedFields(
        field("key", &Document::key, MapOnly), field("type", &Document::type, Required | WriteOnce), field("number", &Document::number),
        field("orderNumber", &Document::orderNumber), field("externalNumber", &Document::externalNumber), field("title", &Document::title),
        field("notes", &Document::notes), field("date", &Document::date), field("submittedAt", &Document::submittedAt),
        reference("by", &Document::by), field("original", &Document::original), reference("client", &Document::client),
        children("items", &Document::lines, "documentId"), field("inventoryDate", &Document::inventoryDate),
        field("discount", &Document::discount), children("paymentDetails", &Document::paymentDetails, "referenceId"),
        children("payments", &Document::payments, "voucherId"), reference("inventory", &Document::inventory),
        reference("toFundAccount", &Document::toFundAccount));
};

/// A document of a type that isn't stored yet. Without a date it gets that of its first saving.
inline Document newDocument(DocumentType type, const Author &by, const QDateTime &now = {})
{
    Document document;
    document.key = generateObjectId();
    document.type = type;
    document.by = by;
    document.date = now;
    return document;
}

/// A new document that says the same. It is neither confirmed nor paid, and its lines and payments are records of their own. What was
/// counted was so when the source counted.
inline Document copyOf(const Document &source, const QDateTime &now)
{
    Document copy = newDocument(source.type, source.by, now);
    if (source.submittedAt.isValid())
        copy.original = source.id;
    copy.title = source.title;
    copy.notes = source.notes;
    copy.client = source.client;
    copy.discount = source.discount;
    copy.inventory = source.inventory;
    if (!source.toFundAccount.title.isEmpty()) // else it is gone
        copy.toFundAccount = source.toFundAccount;
    copy.lines = source.lines;
    for (Line &line : copy.lines) {
        if (rulesOf(source.type).setsStock)
            line.countedAt = source.inventoryDate.isValid() ? source.inventoryDate.addMSecs(1) : countTimeOf(line); // behind the source
        line.id = generateObjectId();
        line.rounding = 0;
        if (line.item)
            line.costPrice = line.item->costPrice; // of today, as in every draft
    }
    copy.payments = source.payments;
    for (Payment &payment : copy.payments)
        payment.id = generateObjectId();
    return copy;
}

/// "Sale bill (5)"
inline QString documentLabel(DocumentType type, std::optional<int> number)
{
    const QString name = qtTrId(rulesOf(type).labelKey);
    return number ? QStringLiteral("%1 (%2)").arg(name, QString::number(*number)) : name;
}

/// What lists and tabs call a document: its title, else its type with its number.
inline QString documentTitle(const Document &document)
{
    return document.title.isEmpty() ? documentLabel(document.type, document.number) : document.title;
}
