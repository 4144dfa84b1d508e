#pragma once
#include "records/field.h"

// Records that are nothing but a name.

struct Unit : BaseRecord
{
    QString name;
    bool operator==(const Unit &) const = default;

    static constexpr const char *table = "Units";
    static constexpr const char *notFoundText = "unit not found";
    static constexpr auto fields = storedFields(field("name", &Unit::name, Required));
};
