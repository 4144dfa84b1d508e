#pragma once
#include "data/heavyrecords.h"
#include "records/documentfigures.h"

/// A shop in memory, whose documents tests write one after the other.
struct ShopWithDocuments
{
    Document add(Document document)
    {
        if (document.by.id.isEmpty())
            document.by = owner;
        if (!document.date.isValid())
            document.date = document.inventoryDate = start.addSecs(3600 * ++hours);
        if (!document.inventoryDate.isValid())
            document.inventoryDate = document.date;
        if (!isDraft && !document.submittedAt.isValid())
            document.submittedAt = document.date;
        document.number = ++hours;
        return insertRecord(db, document);
    }
    Document add(DocumentType type, const QList<Line> &lines, const QDateTime &date = {})
    {
        Document document;
        document.type = type;
        document.lines = lines;
        document.date = date;
        return add(document);
    }
    Document pay(DocumentType type, const QList<Payment> &payments, const Maybe<Client> &client = {})
    {
        Document document;
        document.type = type;
        document.payments = payments;
        document.client = client;
        return add(document);
    }
    Line line(const Item &item, double quantity, double price = 0, const Maybe<Discount> &discount = {}) const
    {
        Line line;
        line.itemId = item.id;
        line.name = item.name;
        line.costPrice = item.costPrice;
        line.quantity = quantity;
        line.discount = discount;
        line.inventory = store;
        if (price != 0) {
            ItemPrice own;
            own.value = price;
            own.price = prices;
            line.price = own;
        }
        return line;
    }
    Payment payment(double value, const FundAccount &account) const
    {
        Payment payment;
        payment.value = value;
        payment.method = cash;
        payment.fundAccount = account;
        return payment;
    }
    Item item(const QString &name, double cost = 0, double minimumStock = 0)
    {
        Item item;
        item.name = name;
        item.costPrice = cost;
        item.minimumStock = minimumStock;
        ItemPrice price;
        price.price = prices;
        item.salePriceList = {price};
        item.defaultSalePrice = price;
        return insertRecord(db, item);
    }
    Client client(const QString &name)
    {
        Client client;
        client.name = name;
        return insertRecord(db, client);
    }

    DatabaseService db{QString()};
    const QDateTime start{QDate(2026, 3, 1), QTime(8, 0)};
    int hours = 0;
    bool isDraft = false;
    Price prices = insertRecord(db, Price{{}, "retail"});
    Inventory store = insertRecord(db, Inventory{{}, "store"}), cellar = insertRecord(db, Inventory{{}, "cellar"});
    FundAccount drawer = insertRecord(db, FundAccount{{}, "drawer"}), safe = insertRecord(db, FundAccount{{}, "safe"});
    PaymentMethod cash = insertRecord(db, PaymentMethod{{}, "cash"});
    Author owner = [this] {
        db.execute("INSERT INTO Users (id, firstName, username, password, role) VALUES ('0123456789abcdef01234567', 'Ali', 'ali', '', '')");
        return readById<Author>(db, QStringLiteral("0123456789abcdef01234567")).value();
    }();
};

inline Maybe<Discount> percent(double value) { return Discount{AmountType::Percentage, value, {}}; }
inline Maybe<Discount> amountOff(double value) { return Discount{AmountType::Value, value, {}}; }
