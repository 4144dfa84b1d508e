#pragma once
#include "records/money.h"
#include "records/recordjson.h"
#include "session/session.h"
#include <QVariantMap>

// A discount of nothing is none. While one is edited it may be 0, with its kind already chosen.

/// For a `DiscountField`; without one a discount of 0 in the shop's currency.
inline QVariantMap shownDiscount(const Maybe<Discount> &discount)
{
    const Settings &settings = Session::instance()->settings();
    return toJson(discount ? *discount : Discount{.currency = {{}, settings.currencyName, settings.currencySymbol, settings.currencyCode}})
        .toVariant()
        .toMap();
}

inline Maybe<Discount> discountIn(const Maybe<Discount> &edited) { return edited && edited->value != 0 ? edited : Maybe<Discount>(); }
