#pragma once

/// Payment methods keep their icon as its code point in the Material Icons font.
enum PaymentIcon { MoneyIcon = 0xe227, CardIcon = 0xe870, BankIcon = 0xe84f, GiftCardIcon = 0xe8f6, ReceiptIcon = 0xe8b0 };

/// The icon of ours that shows it. An unknown one, and a method without any, is shown as money.
constexpr const char *paymentIconName(int codePoint)
{
    switch (codePoint) {
    case CardIcon: return "credit-card";
    case BankIcon: return "bank";
    case GiftCardIcon: return "gift";
    case ReceiptIcon: return "invoice";
    default: return "money";
    }
}
