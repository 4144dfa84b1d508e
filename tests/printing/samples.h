/*
 * Builds the stations, frames, lines and documents that tests print, mostly with Arabic texts and
 * some mixed with Latin ones. Dates, numbers and amounts are fixed, so tests can expect exact
 * figures. document() puts the other pieces together as the rules of its type allow; nothing here
 * is stored in a database.
 */
#pragma once
#include "printing/documentpapers.h"
#include "printing/itemlabel.h"
#include <QLocale>

/// Documents as a shop makes them.
namespace samples {

inline PrintStation station(PageSize size)
{
    PrintStation station;
    station.name = QStringLiteral("المطبخ");
    station.pageSize = size;
    station.header = QStringLiteral("أهلاً وسهلاً");
    station.footer = QStringLiteral("البضاعة المباعة ترد خلال 3 أيام مع الفاتورة");
    // A sheet gets wide margins and every other size narrow ones. Tests that measure a printer's
    // own edges set them to zero.
    station.left = station.right = size == PageSize::A4Portrait ? 40 : 5;
    station.top = station.bottom = size == PageSize::A4Portrait ? 30 : 5;
    return station;
}

inline PaperFrame frame(PageSize size, const QString &locale = QStringLiteral("ar"))
{
    Company company;
    company.name = QStringLiteral("متجر الواحة");
    Address address;
    address.line1 = QStringLiteral("شارع الجمهورية 12");
    address.line2 = QStringLiteral("طرابلس");
    company.address = address;
    company.tel = QStringLiteral("+218 91 234 5678");
    Settings settings;
    settings.currencySymbol = QStringLiteral("د.ل");
    return {company, settings, station(size), QStringLiteral("سالم علي"), locale, QDateTime(QDate(2026, 5, 1), QTime(13, 5))};
}

inline Discount off(AmountType type, double value)
{
    Discount discount;
    discount.type = type;
    discount.value = value;
    return discount;
}

inline ItemPrice price(double value, const Maybe<Discount> &discount = {})
{
    ItemPrice price;
    price.value = value;
    price.discount = discount;
    price.price.name = QStringLiteral("سعر البيع");
    return price;
}

inline Line line(const QString &name, double quantity, double unitPrice, const Maybe<Discount> &priceDiscount = {},
                 const Maybe<Discount> &discount = {})
{
    Line line;
    // The name serves as the item's id too, so lines with equal names are the same item. Changing
    // the name afterwards leaves the id as it was.
    line.itemId = name;
    line.name = name;
    line.quantity = quantity;
    line.price = price(unitPrice, priceDiscount);
    line.discount = discount;
    line.inventory.name = QStringLiteral("المخزن الرئيسي");
    return line;
}

// Fills only the parts that the rules of the type ask for, so one function serves every type.
// There is no id set here; tests that send orders give each one their own.
inline Document document(DocumentType type)
{
    Author by;
    by.firstName = QStringLiteral("سالم");
    by.lastName = QStringLiteral("علي");
    Document document = newDocument(type, by, QDateTime(QDate(2026, 5, 1), QTime(12, 59)));
    document.number = 15;
    document.notes = QStringLiteral("التسليم قبل المساء");
    const DocumentRules &rules = rulesOf(type);
    if (rules.hasClient()) {
        Client client;
        client.name = QStringLiteral("محمد (أبو علي)");
        document.client = client;
    }
    if (rules.hasLines())
        document.lines = {line(QStringLiteral("شاي أخضر"), 2, 3.5),
                          line(QStringLiteral("Coca-Cola (330 ml)"), 12, 1.25, off(AmountType::Percentage, 20)),
                          line(QStringLiteral("قهوة عربية محمصة Arabic coffee مطحونة 250 g"), 1.5, 18, {}, off(AmountType::Value, 2))};
    PaymentDetail paid;
    // A part payment: a sale comes to 43, so 23 stay open.
    paid.value = 20;
    paid.payment.method.title = QStringLiteral("نقداً");
    paid.payment.fundAccount.title = QStringLiteral("الصندوق");
    if (rules.isBill()) {
        document.orderNumber = 7;
        document.discount = off(AmountType::Value, 1);
        document.paymentDetails = {paid};
    }
    if (rules.isVoucher()) {
        // A voucher lists payments without the bill's detail around them, so the amount has to be
        // set on the payment itself. Two of them make 40.
        paid.payment.value = 20;
        document.payments = {paid.payment, paid.payment};
        document.toFundAccount.title = QStringLiteral("المصرف");
    }
    document.inventory.name = QStringLiteral("الفرع");
    return document;
}

// The two balances differ by 43, the total of the sample sale.
inline DocumentFacts facts() { return {BalanceChange{143, 100}, {{{QString(), QStringLiteral("شاي أخضر")}, 7}}}; }

inline LabelContent label()
{
    // A price with a discount: 20 less 10% is 18.
    return {QStringLiteral("قهوة عربية محمصة مطحونة 250 غرام"), QStringLiteral("6291001234561"),
            price(20, off(AmountType::Percentage, 10))};
}

}
