#pragma once
#include "base/numbers.h"
#include "records/enumtexts.h"
#include "records/field.h"

// Currencies, discounts and their arithmetic. Nothing is rounded before it is shown or printed.

struct Currency : BaseRecord
{
    QString name, symbol, code;
    bool operator==(const Currency &) const = default;

    /// The shortest text that tells it.
    const QString &sign() const { return !symbol.isEmpty() ? symbol : !code.isEmpty() ? code : name; }

    static constexpr auto fields = storedFields(field("name", &Currency::name), field("symbol", &Currency::symbol), field("code", &Currency::code));
};

/// Whether a number is an amount of money or a part of another amount.
enum class AmountType { Value, Percentage };
template <> struct EnumTexts<AmountType>
{
    static constexpr std::array texts{"Value", "Percentage"};
    static constexpr const char *refusal = "Invalid value";
};

struct Discount
{
    AmountType type = AmountType::Value;
    double value = 0;
    Currency currency;
    bool operator==(const Discount &) const = default;

    static constexpr std::tuple fields{field("type", &Discount::type, Required), field("value", &Discount::value, Required), field("currency", &Discount::currency)};
};

/// What a discount takes off an amount.
inline double discountAmountOn(const Discount &discount, double amount)
{
    return discount.type == AmountType::Percentage ? discount.value / 100 * amount : discount.value;
}
inline double discountAmountOn(const Maybe<Discount> &discount, double amount) { return discount ? discountAmountOn(*discount, amount) : 0; }

inline double priceAfterDiscount(double price, const Maybe<Discount> &discount) { return price - discountAmountOn(discount, price); }

/// "12.50 د.ل"
inline QString amountText(double amount, const Currency &currency = {})
{
    const QString number = QString::number(amount, 'f', 2);
    return currency.sign().isEmpty() ? number : number + u' ' + currency.sign();
}

/// "Discount(10.0%)", "Discount(2.5 د.ل)"
inline QString discountText(const Discount &discount)
{
    const QString unit = discount.type == AmountType::Percentage ? QStringLiteral("%") : u' ' + discount.currency.sign();
    return QStringLiteral("Discount(%1%2)").arg(shortestDecimal(discount.value), unit);
}
