#pragma once
#include "data/repository.h"
#include "records/places.h"

/// The languages. Adding one that is there already changes its row instead.
class LanguagesRepository : public Repository<Language>
{
public:
    using Repository::Repository;
    Language insert(DatabaseService &db, const Language &language) const override;
};
