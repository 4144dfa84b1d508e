#pragma once
#include "records/enumtexts.h"
#include "records/field.h"

enum class ActivityStatus { Active, Inactive, NotSpecified };
template <> struct EnumTexts<ActivityStatus>
{
    static constexpr std::array texts{"active", "inactive", "notSpecified"};
    static constexpr const char *refusal = "Invalid activity";
};

enum class DeletedStatus { Deleted, Undeleted, NotSpecified };
template <> struct EnumTexts<DeletedStatus>
{
    static constexpr std::array texts{"deleted", "undeleted", "notSpecified"};
    static constexpr const char *refusal = "Invalid deleted";
};

/// Which items a list shows. The fields are what is kept for the user; a text typed into the search is not.
struct ItemFilter
{
    ActivityStatus activityStatus = ActivityStatus::Active;
    DeletedStatus deletedStatus = DeletedStatus::Undeleted;
    bool enableSmartSearch = false;
    bool searchInNames = true;
    bool searchInCodes = true;
    bool searchInNotes = false;
    bool searchInTags = false;
    bool searchInDescription = false;
    bool hideServices = false;
    bool operator==(const ItemFilter &) const = default;

    static constexpr bool keepsDefaults = true;
    static constexpr auto fields =
        fieldList(field("activityStatus", &ItemFilter::activityStatus), field("deletedStatus", &ItemFilter::deletedStatus),
                  field("enableSmartSearch", &ItemFilter::enableSmartSearch), field("searchInNames", &ItemFilter::searchInNames),
                  field("searchInCodes", &ItemFilter::searchInCodes), field("searchInNotes", &ItemFilter::searchInNotes),
                  field("searchInTags", &ItemFilter::searchInTags), field("searchInDescription", &ItemFilter::searchInDescription),
                  field("hideServices", &ItemFilter::hideServices));
};
