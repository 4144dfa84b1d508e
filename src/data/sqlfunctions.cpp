#include "data/sqlfunctions.h"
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

void registerSqlFunctions(DatabaseService &db)
{
    sqlite3_create_function_v2(db.connection(), "computePriceAfterDiscount", 2, SQLITE_UTF8 | SQLITE_DIRECTONLY | SQLITE_DETERMINISTIC,
                               nullptr, computePriceAfterDiscount, nullptr, nullptr, nullptr);
}
