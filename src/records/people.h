#pragma once
#include "records/permissions.h"
#include "records/places.h"

/// A named set of rights. Every user has one.
struct Role : BaseRecord
{
    QString name;
    Permissions permissions;
    bool operator==(const Role &) const = default;

    static constexpr const char *table = "Roles";
    static constexpr const char *notFoundText = "role not found";
    static constexpr std::array usedBy{Place{"Users", "role"}};
    static constexpr const char *inUseText = "Cannot delete role";
    static constexpr const char *inUseReason = "because it is being used by existing users. Please reassign users to different roles first";
    static constexpr auto fields = storedFields(field("name", &Role::name, Required),
                                                rows("permissions", &Role::permissions, "Permissions", "roleId", "key", Required | RowIds));
};

/// Someone who can sign in. The password's digest stays in its column; no record carries it.
struct User : BaseRecord
{
    QString firstName, lastName;
    QString username;
    QString profileImageUri;
    bool isActive = true;
    Role role;
    int level = 1; ///< 1 to 100; the highest level authorises a database reset
    Maybe<Language> language;
    bool operator==(const User &) const = default;

    static constexpr const char *table = "Users";
    static constexpr const char *notFoundText = "user not found";
    static constexpr std::array usedBy{Place{"Documents", "by"}, Place{"Expenses", "by"}, Place{"Shortages", "updatedBy"}};
    static constexpr auto fields = storedFields(
        field("firstName", &User::firstName, Required), field("lastName", &User::lastName), field("username", &User::username, Required),
        field("profileImageUri", &User::profileImageUri, MediaPath), field("isActive", &User::isActive),
        reference("role", &User::role, Required), field("level", &User::level), reference("language", &User::language));
};
