#pragma once
#include "ledger/shopwithdocuments.h"
#include "records/reminders.h"
#include <QRandomGenerator>

/// March 2026 in a small shop: sales, returns and purchases with all kinds of discounts, payments, transfers and expenses, with bills
/// that were deleted and some that nobody has confirmed. What it all comes to is reckoned here a second time, in whole thousandths
/// and by nothing that the program has.
struct TradeMonth : ShopWithDocuments
{
    using Thousandths = qint64;
    struct Sold
    {
        double quantity = 0;
        Thousandths total = 0, cost = 0;
    };
    Sold sales;
    QHash<QString, Sold> soldItems;
    QHash<QString, double> traded; ///< by item, what it did to the stock
    QHash<QString, Thousandths> balances, accounts;
    struct Bills
    {
        int all = 0, discounted = 0;
        Thousandths total = 0;
    };
    QHash<DocumentType, Bills> bills;
    Thousandths spent = 0;
    int confirmedSales = 0;

    QList<Item> items;
    QList<Client> clients;
    ExpenseCategory rent, storeRent;

    explicit TradeMonth(bool inArabic = false)
    {
        const QStringList goods = inArabic
                                      ? QStringList{"شاي أخضر", "قهوة عربية محمصة Arabic coffee مطحونة 250 غرام مع هيل", "حليب 1 L", "سكر"}
                                      : QStringList{"Tea", "Coffee", "Milk", "Sugar"};
        const QStringList people =
            inArabic ? QStringList{"علي محمد", "شركة الواحة للمواد الغذائية والتموين", "سالم"} : QStringList{"Ali", "Oasis Ltd", "Salem"};
        ItemGroup drinks;
        drinks.title = inArabic ? "مشروبات" : "Drinks";
        drinks = insertRecord(db, drinks);
        double cost = 1.25;
        for (const QString &name : goods) {
            Item one = item(name, cost *= 1.7);
            db.execute("UPDATE Items SET groupId = ? WHERE id = ?", items.size() < 3 ? drinks.id : QString(), one.id);
            items.append(one);
        }
        for (const QString &name : people)
            clients.append(client(name));
        rent = insertRecord(db, ExpenseCategory{{}, inArabic ? "إيجار" : "Rent"});
        storeRent = insertRecord(db, ExpenseCategory{{}, inArabic ? "المخزن" : "Store", rent});
        for (int i = 0; i < 120; ++i)
            trade();
    }

private:
    static Thousandths rounded(double money) { return qRound64(money * 1000 + std::copysign(1e-6, money)); } // 1.0005 is a half
    static Thousandths reduced(Thousandths sum, const Maybe<Discount> &discount)
    {
        if (!discount)
            return sum;
        return discount->type == AmountType::Percentage ? rounded(double(sum) * (100 - discount->value) / 100000)
                                                        : sum - rounded(discount->value);
    }
    int upTo(int most) { return int(random.bounded(most)); }
    Maybe<Discount> sometimesOff(int one, int in)
    {
        return upTo(in) >= one ? Maybe<Discount>() : upTo(2) ? percent(5 * (1 + upTo(4))) : amountOff(0.25 * (1 + upTo(3)));
    }

    void trade()
    {
        static constexpr std::array types{DocumentType::Sale,       DocumentType::Sale,     DocumentType::Sale,
                                          DocumentType::SaleReturn, DocumentType::Purchase, DocumentType::PurchaseReturn};
        switch (upTo(8)) {
        case 0:
            return pay(upTo(2) ? DocumentType::PaymentIn : DocumentType::PaymentOut, clients[upTo(int(clients.size()))],
                       rounded(5 + upTo(40)));
        case 1: return upTo(2) ? transfer() : spend();
        default: return sell(types[upTo(int(types.size()))]);
        }
    }

    void sell(DocumentType type)
    {
        Document bill;
        bill.type = type;
        bill.discount = sometimesOff(1, 3);
        if (upTo(3))
            bill.client = clients[upTo(int(clients.size()))];
        QList<Thousandths> nets;
        for (int i = upTo(4); i >= 0; --i) {
            Line sold = line(items[upTo(int(items.size()))], upTo(4) ? 1 + upTo(5) : 0.375, 3 + 0.5 * upTo(20), sometimesOff(1, 4));
            ItemPrice price = *sold.price;
            price.discount = sometimesOff(1, 4);
            sold.price = price;
            bill.lines.append(sold);
            const double off = !price.discount                                  ? 0
                               : price.discount->type == AmountType::Percentage ? price.value * price.discount->value / 100
                                                                                : price.discount->value;
            nets.append(reduced(rounded((price.value - off) * sold.quantity), sold.discount));
        }
        const Thousandths subtotal = std::accumulate(nets.begin(), nets.end(), Thousandths(0)), total = reduced(subtotal, bill.discount);
        isDraft = upTo(10) == 0;
        const bool isDeleted = upTo(10) == 0;
        bill = add(bill);
        if (isDeleted)
            db.execute("UPDATE Documents SET deletedAt = ? WHERE id = ?", bill.date, bill.id);
        if (!std::exchange(isDraft, false) && !isDeleted)
            count(bill, nets, subtotal, total);
    }

    void count(const Document &bill, const QList<Thousandths> &nets, Thousandths subtotal, Thousandths total)
    {
        const bool leaves = bill.type == DocumentType::Sale || bill.type == DocumentType::PurchaseReturn;
        const bool isSale = bill.type == DocumentType::Sale || bill.type == DocumentType::SaleReturn;
        const int sign = leaves ? +1 : -1;
        Bills &sum = bills[bill.type];
        ++sum.all;
        sum.discounted += total < subtotal;
        sum.total += total;
        if (bill.client)
            balances[bill.client->id] -= sign * total;
        for (qsizetype i = 0; i < bill.lines.size(); ++i) {
            const Line &line = bill.lines[i];
            traded[line.itemId] -= sign * line.quantity;
            if (!isSale)
                continue;
            const Thousandths cost = rounded(line.costPrice * line.quantity);
            Sold &item = soldItems[line.itemId];
            item.quantity += sign * line.quantity;
            item.total += sign * qRound64(double(nets[i]) * double(total) / double(subtotal));
            item.cost += sign * cost;
            sales.cost += sign * cost;
        }
        if (!isSale)
            return;
        sales.total += sign * total;
        ++confirmedSales;
        if (bill.type == DocumentType::Sale && upTo(2)) // paid at once
            pay(DocumentType::PaymentIn, bill.client, total);
    }

    void pay(DocumentType type, const Maybe<Client> &client, Thousandths amount)
    {
        ShopWithDocuments::pay(type, {payment(double(amount) / 1000, drawer)}, client);
        const int sign = type == DocumentType::PaymentIn ? +1 : -1;
        if (client)
            balances[client->id] += sign * amount;
        accounts[drawer.id] += sign * amount;
    }

    void transfer()
    {
        Document transfer;
        transfer.type = DocumentType::MoneyTransfer;
        transfer.payments = {payment(10, drawer)};
        transfer.toFundAccount = safe;
        add(transfer);
        accounts[drawer.id] -= 10000;
        accounts[safe.id] += 10000;
    }

    void spend()
    {
        const Document voucher = ShopWithDocuments::pay(DocumentType::PaymentOut, {payment(7.5, drawer)});
        Expense expense;
        expense.title = storeRent.title;
        expense.description = rent.title;
        expense.voucher = voucher.id;
        expense.createdAt = voucher.date;
        if (upTo(3))
            expense.category = upTo(2) ? rent : storeRent;
        expense.by.id = owner.id;
        insertRecord(db, expense);
        accounts[drawer.id] -= 7500;
        spent += 7500;
    }

    QRandomGenerator random{7};
};
