#pragma once
#include "base/numbers.h"
#include "records/enumtexts.h"
#include "records/field.h"
#include <QList>
#include <cmath>
#include <numeric>

// Currencies, discounts and their arithmetic: nothing else multiplies a price.
//
// A price is exact, with as many decimals as somebody typed. An amount - what a line, a discount, a bill or a payment comes to -
// is a whole number of thousandths, rounded when it arises and never again. That is why the amounts on a paper add up to its
// total, and why a payment equals what it pays.

struct Currency : BaseRecord
{
    QString name, symbol, code;
    bool operator==(const Currency &) const = default;

    /// The shortest text that tells it.
    const QString &sign() const { return !symbol.isEmpty() ? symbol : !code.isEmpty() ? code : name; }

    static constexpr auto fields =
        storedFields(field("name", &Currency::name), field("symbol", &Currency::symbol), field("code", &Currency::code));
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

    static constexpr auto fields = fieldList(field("type", &Discount::type, Required), field("value", &Discount::value, Required),
                                             field("currency", &Discount::currency));
};

// Prices

/// What a discount takes off a price.
inline double discountAmountOn(const Discount &discount, double price)
{
    return discount.type == AmountType::Percentage ? discount.value / 100 * price : discount.value;
}
inline double discountAmountOn(const Maybe<Discount> &discount, double price) { return discount ? discountAmountOn(*discount, price) : 0; }

inline double priceAfterDiscount(double price, const Maybe<Discount> &discount) { return price - discountAmountOn(discount, price); }

/// The price that comes to `net` after its discount. None does when the discount takes everything.
inline std::optional<double> priceForNet(double net, const Maybe<Discount> &discount)
{
    if (!discount || discount->type == AmountType::Value)
        return net + discountAmountOn(discount, net);
    return discount->value < 100 ? std::optional(net / (1 - discount->value / 100)) : std::nullopt;
}

/// What is earned on a cost, in percent of it: the markup of a price, the margin of sales. Infinite without a cost.
inline double markupOf(double price, double cost)
{
    return cost > 0 ? (price - cost) / cost * 100 : std::numeric_limits<double>::infinity();
}
inline double priceForMarkup(double markup, double cost) { return cost + cost * markup / 100; }

// Amounts

inline double toAmount(double money) { return roundTo3Decimals(money); }

/// What something comes to before and after its own discount.
struct Sum
{
    double gross = 0, net = 0;
    bool operator==(const Sum &) const = default;
};

/// `money` less a discount, which is for all of it and not for each piece.
inline Sum sumAfterDiscount(double money, const Maybe<Discount> &discount)
{
    const double gross = toAmount(money);
    return {gross, toAmount(priceAfterDiscount(gross, discount))};
}

/// The sum of amounts, of payments for example: sumOfAmounts(payments, &Payment::value).
template <class Values, class Value = std::identity> double sumOfAmounts(const Values &values, Value value = {})
{
    return toAmount(std::accumulate(std::begin(values), std::end(values), 0.0,
                                    [&](double sum, const auto &one) { return sum + std::invoke(value, one); }));
}

/// Divides a bill's discount among its lines by what each comes to. The shares add up to the discount.
inline QList<double> discountShares(double discount, const QList<double> &lines)
{
    const double total = sumOfAmounts(lines);
    QList<double> shares;
    double reached = 0, given = 0;
    for (const double line : lines) {
        reached += line;
        const double share = total == 0 ? 0 : toAmount(toAmount(discount * reached / total) - given);
        given += share;
        shares.append(share);
    }
    return shares;
}

/// How much of something makes a line come to `sum`. Nothing does at a price of 0, or when the line's discount takes everything.
inline std::optional<double> quantityFromSum(double sum, double unitPrice, const Maybe<Discount> &lineDiscount)
{
    const std::optional<double> gross = priceForNet(sum, lineDiscount);
    return gross && unitPrice != 0 ? std::optional(*gross / unitPrice) : std::nullopt;
}

// Texts

/// "12.5": every decimal that an amount can have, so that no shown sum differs from what is shown above it.
inline QString amountText(double amount) { return formatNumberTrimmed(amount, 3); }
