#include "data/sqlfunctions.h"
#include "base/numbers.h"
#include "base/searchtext.h"
#include "data/databaseservice.h"
#include "records/money.h"
#include "records/recordjson.h"
#include <QtDebug>

/// computePriceAfterDiscount(price, discount): the discount is the JSON text of its map, or NULL.
static void computePriceAfterDiscount(sqlite3_context *context, int, sqlite3_value **arguments)
{
    const double price = sqlite3_value_double(arguments[0]);
    if (sqlite3_value_type(arguments[1]) == SQLITE_NULL)
        return sqlite3_result_double(context, price);

    const QByteArray text(reinterpret_cast<const char *>(sqlite3_value_text(arguments[1])), sqlite3_value_bytes(arguments[1]));
    try {
        sqlite3_result_double(context, priceAfterDiscount(price, fromJson<Discount>(Json::parse(text))));
    } catch (const std::exception &error) {
        qWarning("computePriceAfterDiscount: %s in %s", error.what(), text.constData());
        sqlite3_result_double(context, price);
    }
}

static QByteArrayView utf8Of(sqlite3_value *value)
{
    const auto text = reinterpret_cast<const char *>(sqlite3_value_text(value)); // before its size: it may be converted
    return {text, text ? sqlite3_value_bytes(value) : 0};
}

/// containsText(text, typed): whether a search for what was typed finds the text.
static void containsText(sqlite3_context *context, int, sqlite3_value **arguments)
{
    auto typed = static_cast<SearchText *>(sqlite3_get_auxdata(context, 1));
    std::unique_ptr<SearchText> made;
    if (!typed) {
        made = std::make_unique<SearchText>(utf8Of(arguments[1]));
        typed = made.get();
    }
    sqlite3_result_int(context, sqlite3_value_type(arguments[0]) != SQLITE_NULL && typed->isIn(utf8Of(arguments[0])));
    if (made)
        sqlite3_set_auxdata(context, 1, made.release(), [](void *typed) { delete static_cast<SearchText *>(typed); });
}

/// codeSpellings(code): a list for `json_each`.
static void codeSpellings(sqlite3_context *context, int, sqlite3_value **arguments)
{
    const QByteArray list = Json::fromVariant(codeSpellings(QString::fromUtf8(utf8Of(arguments[0])))).toText();
    sqlite3_result_text(context, list.constData(), int(list.size()), SQLITE_TRANSIENT);
}

void registerSqlFunctions(DatabaseService &db)
{
    sqlite3_create_function_v2(db.connection(), "containsText", 2, SQLITE_UTF8 | SQLITE_DETERMINISTIC, nullptr, containsText, nullptr,
                               nullptr, nullptr);
    sqlite3_create_function_v2(db.connection(), "codeSpellings", 1, SQLITE_UTF8 | SQLITE_DETERMINISTIC, nullptr, codeSpellings, nullptr,
                               nullptr, nullptr);
    sqlite3_create_function_v2(db.connection(), "computePriceAfterDiscount", 2, SQLITE_UTF8 | SQLITE_DIRECTONLY | SQLITE_DETERMINISTIC,
                               nullptr, computePriceAfterDiscount, nullptr, nullptr, nullptr);
}
