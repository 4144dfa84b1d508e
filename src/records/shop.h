/*
 * Describes the shop itself: a company record for its papers, and the settings of a point of sale
 * with the enums they choose from. Both records put themselves right in `complete()`, the one by
 * supplying a missing address, the other by bringing the window scale back within its bounds.
 * Their field lists tie the members to names and flags, and so also tell apart what belongs to the
 * stored row and what is filled from elsewhere.
 */
#pragma once
#include "records/places.h"
#include "records/printing.h"
#include <QStringList>
#include <algorithm>

/// What the shop says about itself on its papers.
struct Company : BaseRecord
{
    // Starts as an empty text that is not null, where a plain `QString` member would start as
    // null. The field is listed as required.
    QString name{QLatin1String("")};
    QString logoUri;
    // May be absent by its type, but a new record begins with a blank address, and `complete()`
    // restores one where it is missing.
    Maybe<Address> address = Address();
    QString tel, email, website;
    bool operator==(const Company &) const = default;

    // Only an absent address is replaced; one that is there stays as it is, even if it is blank.
    void complete()
    {
        if (!address)
            address = Address();
    }

    static constexpr const char *table = "Company";
    static constexpr const char *notFoundText = "company not found";
    static constexpr auto fields =
        storedFields(field("name", &Company::name, Required, "Name"), field("logoUri", &Company::logoUri, MediaPath),
                     reference("address", &Company::address, Owned), field("tel", &Company::tel), field("email", &Company::email),
                     field("website", &Company::website));
};

/// The page on which a signed-in user starts.
enum class MainPage { PosPage, Dashboard, Documents, Clients };
template <> struct EnumTexts<MainPage>
{
    // The texts stand in the order of the enumerators. A new page needs its text at the same
    // position.
    static constexpr std::array texts{"posPage", "dashboard", "documents", "clients"};
};

/// How the cost of an item follows from its purchases.
enum class PricingOption { AverageCost, PreviousCost, NewCost };
template <> struct EnumTexts<PricingOption>
{
    // In the order of the enumerators, as above; `AverageCost` is what new settings start with.
    static constexpr std::array texts{"averageCost", "previousCost", "newCost"};
};

/// The settings of one point of sale: the only row of its table. What differs only in its row is equal.
struct Settings : BaseRecord
{
    QString posName;
    QString currentPOS;  ///< the profile in use; from the profiles' own file
    QStringList posList; ///< all profiles; from the same file
    // `standardFont()` is called anew for each `Settings` that is made without a font of its own,
    // not once for the program.
    QString defaultFont = standardFont();
    MainPage mainPage = MainPage::PosPage;
    // This and the other defaults marked `IdText` below hold the id of a record as text, not the
    // record. `defaultPrinter` differs: it holds a whole `Printer`, or nothing.
    QString defaultLanguageId, defaultPrice;
    QString currencyName, currencyCode, currencySymbol;
    QString defaultInventory, defaultPrintStation;
    Maybe<Printer> defaultPrinter;
    QString defaultFundAccount, defaultPaymentMethod, defaultSmartScale;
    QString cashDrawerCommand; ///< bytes as decimal numbers
    QString version;           ///< of the program that runs
    // A factor, where 1 changes nothing. `complete()` keeps it between `smallestScale` and
    // `largestScale`.
    double appScale = 1;
    double notificationSounds = 1, infoSounds = 1, successSounds = 1, warningSounds = 1, errorSounds = 1, dangerousSounds = 1; ///< volumes
    QDateTime createdAt;
    bool enableKitchenConfirm = true, showBillNumber = true, showOrderNumber = true, printBillDirectly = true, showSuccessMessage = true;
    bool enableDrawerButton = true, showItemsQuantities = true, askForNegativeQuantitySales = true, debtAllowed = true;
    PricingOption defaultPricingOption = PricingOption::AverageCost;
    bool numberItemsInReports = true;
    // Written by hand because a defaulted comparison, as `Company` has it, would also compare the
    // base record.
    bool operator==(const Settings &other) const { return equalButForRow(*this, other); }

    // The smallest must stay no greater than the largest, since `std::clamp` is undefined
    // otherwise.
    static constexpr double smallestScale = 0.5, largestScale = 1.5;
    // A scale of 3 becomes 1.5 and one of 0.1 becomes 0.5, while 1.2 stays.
    void complete() { appScale = std::clamp(appScale, smallestScale, largestScale); } ///< else nobody could use the window to mend it

    static constexpr const char *table = "Settings";
    static constexpr const char *notFoundText = "No settings found to update!!!";
    // `currentPOS`, `posList` and `version` are marked `MapOnly`: they are the members whose
    // values come from the profiles' file or the running program. `createdAt` is marked
    // `WriteOnce` besides being required. A new setting needs its member above and its entry here.
    static constexpr auto fields = undeletableFields(
        field("posName", &Settings::posName), field("currentPOS", &Settings::currentPOS, MapOnly),
        field("posList", &Settings::posList, MapOnly), field("defaultFont", &Settings::defaultFont), field("mainPage", &Settings::mainPage),
        field("defaultLanguageId", &Settings::defaultLanguageId, Required | IdText), field("defaultPrice", &Settings::defaultPrice, IdText),
        field("currencyName", &Settings::currencyName), field("currencyCode", &Settings::currencyCode),
        field("currencySymbol", &Settings::currencySymbol), field("defaultInventory", &Settings::defaultInventory, IdText),
        field("defaultPrintStation", &Settings::defaultPrintStation, IdText), field("defaultPrinter", &Settings::defaultPrinter),
        field("defaultFundAccount", &Settings::defaultFundAccount, IdText),
        field("defaultPaymentMethod", &Settings::defaultPaymentMethod, IdText),
        field("defaultSmartScale", &Settings::defaultSmartScale, IdText), field("cashDrawerCommand", &Settings::cashDrawerCommand),
        field("version", &Settings::version, MapOnly), field("appScale", &Settings::appScale, Required),
        field("notificationSounds", &Settings::notificationSounds, Required), field("infoSounds", &Settings::infoSounds, Required),
        field("successSounds", &Settings::successSounds, Required), field("warningSounds", &Settings::warningSounds, Required),
        field("errorSounds", &Settings::errorSounds, Required), field("dangerousSounds", &Settings::dangerousSounds, Required),
        field("createdAt", &Settings::createdAt, Required | WriteOnce), field("enableKitchenConfirm", &Settings::enableKitchenConfirm),
        field("showBillNumber", &Settings::showBillNumber), field("showOrderNumber", &Settings::showOrderNumber),
        field("printBillDirectly", &Settings::printBillDirectly), field("showSuccessMessage", &Settings::showSuccessMessage),
        field("enableDrawerButton", &Settings::enableDrawerButton), field("showItemsQuantities", &Settings::showItemsQuantities),
        field("askForNegativeQuantitySales", &Settings::askForNegativeQuantitySales), field("debtAllowed", &Settings::debtAllowed),
        field("defaultPricingOption", &Settings::defaultPricingOption), field("numberItemsInReports", &Settings::numberItemsInReports));
};
