#include "data/languagesrepository.h"

Language LanguagesRepository::insert(DatabaseService &db, const Language &language) const
{
    Language known = language;
    Statement row = db.selectWithArguments("SELECT id FROM Languages WHERE name IS ? AND languageCode IS ? AND countryCode IS ?",
                                           language.name, language.languageCode, language.countryCode);
    if (!row.next())
        return Repository::insert(db, language);
    known.id = row.text(0);
    return update(db, known);
}
