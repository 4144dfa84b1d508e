#include "data/repository.h"
#include "records/catalogue.h"
#include "records/clients.h"
#include "testing/printing.h"
#include <gtest/gtest.h>

static int countRows(DatabaseService &db, const QByteArray &from)
{
    Statement row = db.selectWithArguments("SELECT count(*) FROM " + from);
    row.next();
    return int(row.integer(0));
}

TEST(Changes, LeaveAloneWhatOthersSavedMeanwhile)
{
    DatabaseWorker worker;
    worker.openPosDatabase({}, {});
    const Repository<Client> clients(worker);
    Client ali{{}, "Ali", "7"};
    ali.contacts = {{{}, ContactType::Phone, "091"}, {{}, ContactType::Email, "a@x"}, {{}, ContactType::Phone, "092"}};
    const Client loaded = clients.save(ali).result();

    Client theirs = loaded;
    theirs.number = "8";
    theirs.contacts[0].value = "0911";
    theirs.contacts.removeAt(2);
    theirs.contacts.append({{}, ContactType::Phone, "093"});
    const Client stored = clients.save(theirs).result();

    Client ours = loaded;
    ours.name = "Ali Omar";
    ours.contacts[1].value = "b@x";
    Client expected = stored;
    expected.name = "Ali Omar";
    expected.contacts[1].value = "b@x";
    EXPECT_EQ(clients.saveChanges(ours, loaded).result(), expected);
}

TEST(Changes, KeepTheRowsAndTheOrderOfChildren)
{
    DatabaseService db{QString()};
    Client client{{}, "Ali"};
    for (const char *value : {"a", "b", "c", "d"})
        client.contacts.append({{}, ContactType::Phone, value});
    client = insertRecord(db, client);

    for (const QString order : {"bacd", "dxacb", "ydc", "cdyzw"}) {
        QList<Contact> contacts;
        for (const QChar value : order) {
            const auto known = std::find_if(client.contacts.begin(), client.contacts.end(),
                                            [&](const Contact &contact) { return contact.value == value; });
            contacts.append(known != client.contacts.end() ? *known : Contact{{}, ContactType::Phone, value});
        }
        client.contacts = contacts;
        const Client stored = updateRecord(db, client);
        QString read;
        for (qsizetype i = 0; i < stored.contacts.size(); ++i) {
            read += stored.contacts[i].value;
            if (!contacts[i].id.isEmpty())
                EXPECT_EQ(stored.contacts[i].id, contacts[i].id);
        }
        EXPECT_EQ(read, order);
        client = stored;
    }
    EXPECT_EQ(countRows(db, "Contacts"), 5);
}

TEST(Changes, WriteOnlyTheColumnsThatDiffer)
{
    DatabaseService db{QString()};
    Client client = insertRecord(db, Client{{}, "Ali"});
    // What an old program wrote, and what can't be read, stays as it is.
    db.execute("UPDATE Clients SET deletedAt = '2020-01-02T03:04:05.123456', categoryId = 'gone' WHERE id IS ?", client.id);
    client = readById<Client>(db, client.id).value();
    client.name = "Omar";
    updateRecord(db, client);
    EXPECT_EQ(countRows(db, "Clients WHERE name = 'Omar' AND deletedAt = '2020-01-02T03:04:05.123456' AND categoryId = 'gone'"), 1);
}

TEST(Changes, SayInWordsWhoHasACodeAlready)
{
    DatabaseService db{QString()};
    const Price retail = insertRecord(db, Price{{}, "retail"});
    const auto item = [&](const char *name, const char *code) {
        Item item;
        item.name = name;
        item.codes = {code};
        ItemPrice price;
        price.price = retail;
        item.salePriceList = {price};
        item.defaultSalePrice = price;
        return item;
    };
    insertRecord(db, item("شاي", "123"));
    try {
        db.inTransaction([&] { insertRecord(db, item("coffee", "123")); });
        FAIL();
    } catch (const Failure &failure) {
        EXPECT_STREQ(failure.what(), "code already exists (\u2068123\u2069, \u2068شاي\u2069)");
    }
    EXPECT_EQ(countRows(db, "Items"), 1);
}

TEST(Categories, HaveTitlesOfTheirOwn)
{
    DatabaseService db{QString()};
    ClientsCategory vip = insertRecord(db, ClientsCategory{{}, "VIP"});
    ClientsCategory others = insertRecord(db, ClientsCategory{{}, "others", vip});
    EXPECT_THROW(insertRecord(db, ClientsCategory{{}, "vip", others}), Failure);
    others.title = "Vip";
    EXPECT_THROW(updateRecord(db, others), Failure);
    vip.title = "vip";
    EXPECT_EQ(updateRecord(db, vip), vip) << "its own title doesn't count";
}

TEST(Changes, AreRefusedWithTooFewOrTooManyArguments)
{
    DatabaseService db{QString()};
    EXPECT_THROW(db.execute("UPDATE Units SET name = ? WHERE id IS ?", "x"), DatabaseError);
    EXPECT_THROW(db.execute("DELETE FROM Units", "x"), DatabaseError);
}
