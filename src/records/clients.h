/*
 * Describes clients with their categories and contacts as plain values, together with the way they
 * are stored. A Client points to a shared category, has contacts and an address of its own, and
 * drops blank contacts in complete(), which therefore has to run before the contacts are checked
 * or written.
 */
#pragma once
#include "records/places.h"
#include <QStringList>

struct ClientsCategory : BaseRecord
{
    QString title;
    Maybe<ClientsCategory> parent;
    bool operator==(const ClientsCategory &) const = default;

    static constexpr const char *table = "ClientsCategory";
    static constexpr const char *editText = "edit ClientsCategory";
    static constexpr const char *notFoundText = "ClientsCategory not found";
    static constexpr const char *titleTakenText = "A Category with this title already exists";
    static constexpr auto fields =
        storedFields(field("title", &ClientsCategory::title, Required), reference("parent", &ClientsCategory::parent));
};

enum class ContactType { Phone, Email };
template <> struct EnumTexts<ContactType>
{
    // These texts are upper case, unlike the enumerators, and stand in the same order as they do.
    static constexpr std::array texts{"PHONE", "EMAIL"};
    static constexpr const char *refusal = "Invalid ContactType";
};

struct Contact : BaseRecord
{
    ContactType type = ContactType::Phone;
    QString value;
    bool operator==(const Contact &) const = default;

    static constexpr const char *table = "Contacts";
    static constexpr auto fields = storedFields(field("type", &Contact::type, Required), field("value", &Contact::value, Required));
};

/// A customer, a supplier or both.
struct Client : BaseRecord
{
    QString name;
    QString number;
    bool isActive = true, isCustomer = true, isSupplier = true;
    Maybe<ClientsCategory> category;
    QList<Contact> contacts;
    QStringList tags;
    Maybe<Address> address;
    QString profileImage;
    bool operator==(const Client &) const = default;

    void complete() ///< forms offer a contact that may stay empty
    {
        // Contact requires a value, so blank entries have to go first. Trimming only serves the
        // test: "  " is removed, while " 555 " stays with its spaces.
        contacts.removeIf([](const Contact &contact) { return contact.value.trimmed().isEmpty(); });
    }

    static constexpr const char *table = "Clients";
    static constexpr const char *editText = "edit client";
    static constexpr const char *notFoundText = "client not found";
    // Contacts name their client in clientId, a column that Contact itself doesn't list. The
    // address is Owned, whereas the category is an Optional reference that other clients can
    // share.
    static constexpr auto fields =
        storedFields(field("name", &Client::name, Required), field("number", &Client::number), field("isActive", &Client::isActive),
                     field("isCustomer", &Client::isCustomer), field("isSupplier", &Client::isSupplier),
                     reference("category", &Client::category, Optional, "categoryId"), children("contacts", &Client::contacts, "clientId"),
                     rows("tags", &Client::tags, "ClientTags", "clientId", "tagId", SharedTags),
                     reference("address", &Client::address, Owned, "addressId"), field("profileImage", &Client::profileImage, MediaPath));
};
