/*
 * Describes languages, countries and addresses as records whose field lists drive their storage
 * and their JSON form. They nest: an address may name a country, and a country must name a
 * language. The two code enums pair their values with texts by position, and a language joins
 * those texts into a locale name.
 */
#pragma once
#include "records/enumtexts.h"
#include "records/field.h"
#include <optional>

// Languages, countries and addresses.

enum class LanguageCode { Ar, En, Zu, Fr };
template <> struct EnumTexts<LanguageCode>
{
    // Positions match LanguageCode, so Fr is 3 and gives "fr". A new language needs its enumerator
    // and its text at the same place.
    static constexpr std::array texts{"ar", "en", "zu", "fr"};
    static constexpr bool anyCase = true;
    static constexpr const char *refusal = "Unsupported language code";
};

enum class CountryCode { Ly, Us, Sa, Uk };
template <> struct EnumTexts<CountryCode>
{
    static constexpr std::array texts{"LY", "US", "SA", "UK"};
    static constexpr bool anyCase = true;
    static constexpr const char *refusal = "Unsupported country code";
};

/// Both names are translation keys in the rows of a new installation.
struct Language : BaseRecord
{
    QString name;
    QString nativeName;
    // Ar also stands in when a language is read as a named reference that holds little more than
    // its id, since required fields are not demanded there.
    LanguageCode languageCode = LanguageCode::Ar;
    std::optional<CountryCode> countryCode;
    // Compares through equalButForRow, unlike Country and Address, which compare member by member.
    bool operator==(const Language &other) const { return equalButForRow(*this, other); }

    /// As the translator knows it: "ar", "ar_LY".
    QString locale() const { return enumText(languageCode) + (countryCode ? u'_' + enumText(*countryCode) : QString()); }

    static constexpr const char *table = "Languages";
    static constexpr const char *notFoundText = "language not found";
    static constexpr auto fields =
        storedFields(field("name", &Language::name, Required), field("nativeName", &Language::nativeName),
                     field("languageCode", &Language::languageCode, Required), field("countryCode", &Language::countryCode));
};

struct Country : BaseRecord
{
    QString name;
    // When a country comes from JSON, an object with an id is enough here, such as {"id": ...}.
    // Without an id the language must be complete, with name and languageCode.
    Language language;
    QString flag; ///< the code of the country whose flag is shown
    QString phoneCode;
    bool operator==(const Country &) const = default;

    static constexpr const char *table = "Countries";
    static constexpr const char *notFoundText = "country not found";
    static constexpr bool replacesOthers = true; // with the same name and language
    static constexpr auto fields =
        storedFields(field("name", &Country::name, Required), reference("language", &Country::language, Required),
                     field("flag", &Country::flag), field("phoneCode", &Country::phoneCode));
};

struct Address : BaseRecord
{
    // line1 starts as a non-null string while the others start null. A null string is written to
    // JSON as null, and a required field that is null is refused on reading, so a new address
    // could not be read back if line1 were null.
    QString line1{QLatin1String("")}, line2, city, state;
    Maybe<Country> country;
    QString postalCode;
    bool operator==(const Address &) const = default;

    static constexpr const char *table = "Addresses";
    static constexpr const char *notFoundText = "address not found";
    // The country may be absent and is then written as null.
    static constexpr auto fields =
        storedFields(field("line1", &Address::line1, Required), field("line2", &Address::line2), field("city", &Address::city),
                     field("state", &Address::state), reference("country", &Address::country, Optional, "countryId"),
                     field("postalCode", &Address::postalCode));
};
