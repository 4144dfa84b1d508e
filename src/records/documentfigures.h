#pragma once
#include "records/document.h"

/// What a document comes to, or a line of it, or many documents together.
struct Figures
{
    double quantity = 0;
    double gross = 0;    ///< before the discounts of lines and bill; prices stand after their own
    double subtotal = 0; ///< after the discounts of the lines
    double total = 0;    ///< after all discounts. Of a voucher, what its payments add up to
    double cost = 0;
    double listed = 0; ///< before all discounts, also those that the prices have themselves
    bool operator==(const Figures &) const = default;

    double billDiscount() const { return toAmount(subtotal - total); }
    double profit() const { return toAmount(total - cost); }
    /// In percent of the cost; infinite without one. What was brought back has lost what its sale had earned.
    double margin() const { return cost < 0 ? -markupOf(-total, -cost) : markupOf(total, cost); }

    /// With sign -1, takes a return off the sales.
    Figures &add(const Figures &other, int sign = +1)
    {
        quantity += sign * other.quantity;
        gross = toAmount(gross + sign * other.gross);
        subtotal = toAmount(subtotal + sign * other.subtotal);
        total = toAmount(total + sign * other.total);
        cost = toAmount(cost + sign * other.cost);
        listed = toAmount(listed + sign * other.listed);
        return *this;
    }
};

/// The price of one unit, after the discount that this price has.
inline double unitPrice(const Line &line) { return line.price ? priceAfterDiscount(line.price->value, line.price->discount) : 0; }

inline Sum lineSum(const Line &line) { return sumAfterDiscount(unitPrice(line) * line.quantity + line.rounding, line.discount); }

/// Whether its discounts take more than it comes to. Such a line would pay for others.
inline bool isBelowZero(const Line &line) { return toAmount(unitPrice(line)) < 0 || lineSum(line).net < 0; }

/// Whether a line that comes to `net` is sold for less than its item may be. What the catalogue itself offers for less is fine.
inline bool isBelowMinimum(const Line &line, double net)
{
    if (!line.item || !line.item->defaultSalePrice.minPrice || line.quantity <= 0)
        return false;
    const ItemPrice &usual = line.item->defaultSalePrice;
    return net < toAmount(std::min(*usual.minPrice, priceAfterDiscount(usual.value, usual.discount)) * line.quantity);
}

/// Of a line alone, without its share of the bill's discount.
inline Figures figuresOf(const Line &line)
{
    const Sum sum = lineSum(line);
    return {line.quantity,
            sum.gross,
            sum.net,
            sum.net,
            toAmount(line.costPrice * line.quantity),
            line.price ? toAmount(line.price->value * line.quantity) : 0};
}

inline Figures figuresOf(const Document &document)
{
    Figures figures;
    for (const Line &line : document.lines)
        figures.add(figuresOf(line));
    if (rulesOf(document.type).isVoucher())
        figures.gross = figures.subtotal = figures.listed = sumOfAmounts(document.payments, &Payment::value);
    figures.total = sumAfterDiscount(figures.subtotal, document.discount).net;
    return figures;
}

/// Each line with its share of the bill's discount: together they come to what the bill comes to.
inline QList<Figures> figuresOfLines(const Document &document)
{
    QList<Figures> figures;
    QList<double> nets;
    for (const Line &line : document.lines) {
        figures.append(figuresOf(line));
        nets.append(figures.last().total);
    }
    const QList<double> shares = discountShares(figuresOf(document).billDiscount(), nets);
    for (qsizetype i = 0; i < figures.size(); ++i)
        figures[i].total = toAmount(figures[i].total - shares[i]);
    return figures;
}

/// What a document does to its client's balance.
inline double signedTotal(const Document &document) { return rulesOf(document.type).clientSign * figuresOf(document).total; }

/// What is left to pay of a bill; negative when too much was paid.
inline double unpaidOf(const Document &bill)
{
    return toAmount(figuresOf(bill).total - sumOfAmounts(bill.paymentDetails, &PaymentDetail::value));
}
