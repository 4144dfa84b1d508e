#include "items/fileitem.h"
#include "base/files.h"
#include "base/numbers.h"
#include "items/itemsrepository.h"
#include <QFileInfo>
#include <QRegularExpression>

static Failure refusal(const QString &value, const char *reason)
{
    return Failure({Failure::fixed(QStringLiteral("\u2068%1\u2069: ").arg(value)), Failure::key(QString::fromLatin1(reason))});
}

/// No number of an item can be below zero, or so large that its thousandths are lost.
static void demandSoundNumbers(const Json &json)
{
    static constexpr double tooMuch = 1e11;
    if (const auto *object = json.as<Json::Object>())
        for (const auto &[key, value] : *object)
            demandSoundNumbers(value);
    else if (const auto *array = json.as<Json::Array>())
        for (const Json &value : *array)
            demandSoundNumbers(value);
    else if (json.isNumber() && !(json.toDouble() >= 0 && json.toDouble() < tooMuch))
        throw refusal(shortestDecimal(json.toDouble()), QT_TRID_NOOP("number out of range"));
}

/// The prices of an item, and which of them it is sold for at first: the one that says the same as the file's default.
static void readPrices(Json &map, QList<Json> &priceLists)
{
    const QString listKey = QStringLiteral("price"), nameKey = QStringLiteral("name"), pricesKey = QStringLiteral("salePriceList"),
                  defaultKey = QStringLiteral("defaultSalePrice");
    const Json defaultPrice = map[defaultKey];
    const auto *given = map[pricesKey].as<Json::Array>();
    if (!given)
        refuseJson("salePriceList", map[pricesKey]);
    Json::Array prices;
    std::optional<size_t> same, sameList;
    for (const Json &price : *given) {
        priceLists.append(price[listKey]);
        if (priceLists.last().as<Json::Object>() && priceLists.last()[nameKey].isNull()) // of an older version that had lost it
            priceLists.last().set(nameKey, QStringLiteral("deleted price list"));
        if (price == defaultPrice)
            same = prices.size();
        if (!sameList && price[QStringLiteral("deletedAt")].isNull() && price[listKey][nameKey] == defaultPrice[listKey][nameKey])
            sameList = prices.size();
        Json own = price;
        own.set(QStringLiteral("id"), generateObjectId());
        own.set(listKey, Json::Object{{nameKey, QString(QLatin1String(""))}});
        prices.push_back(own);
    }
    const std::optional<size_t> first = same ? same : sameList;
    if (!first)
        throw Failure(QStringLiteral("Can't find defaultSalePrice in item.salePriceList"));
    map.set(defaultKey, prices[*first]);
    map.set(pricesKey, prices);
}

/// Gives a new item what its table doesn't say, and tells what that said.
static QStringList completeRow(Json &map)
{
    QStringList told;
    for (const auto &[key, value] : *map.as<Json::Object>())
        told.append(key);
    const QString pricesKey = QStringLiteral("salePriceList"), valueKey = QStringLiteral("value");
    if (!told.contains(pricesKey))
        map.set(pricesKey, Json::Array{Json::Object{{valueKey, 0.0}}});
    const Json price = map[pricesKey].as<Json::Array>()->front();
    for (const Json &amount : {map[QStringLiteral("costPrice")], price[valueKey]})
        if (const auto *text = amount.as<QString>())
            throw refusal(*text, QT_TRID_NOOP("amount can't be read"));
    static const QRegularExpression rounded(QStringLiteral("^\\d([.,]\\d+)?E\\+\\d+$"), QRegularExpression::CaseInsensitiveOption);
    for (const Json &code : *map[QStringLiteral("codes")].as<Json::Array>())
        if (const auto *text = code.as<QString>(); text && rounded.match(*text).hasMatch())
            throw refusal(*text, QT_TRID_NOOP("a spreadsheet has rounded this code"));
    map.set(QStringLiteral("defaultSalePrice"), price);
    if (!told.contains(QStringLiteral("isActive")))
        map.set(QStringLiteral("isActive"), true);
    map.set(QStringLiteral("isSalable"), true);
    map.set(QStringLiteral("isPriceFixed"), true);
    return told;
}

FileItem readFileItem(Json map, bool isOfTable)
{
    const QStringList told = isOfTable ? completeRow(map) : QStringList();
    demandSoundNumbers(map);
    const auto take = [&](const char *key) {
        Json value = map[QString::fromLatin1(key)];
        map.set(QString::fromLatin1(key), Json());
        return value;
    };
    FileItem read{{}, told, {}, take("group"), take("unit"), take("supportedPrintStations"), take("taxes"), take("media")};
    read.hasCost = !map[QStringLiteral("costPrice")].isNull();
    take("id");
    readPrices(map, read.priceLists);
    read.item = checkedItem(fromJson<Item>(map));
    return read;
}

void keepDefaultPrice(FileItem &read)
{
    QList<ItemPrice> &prices = read.item.salePriceList;
    for (qsizetype i = prices.size(); i-- > 0;)
        if (prices[i].id != read.item.defaultSalePrice.id) {
            prices.removeAt(i);
            read.priceLists.removeAt(i);
        }
}

Item withRow(const Item &stored, const Item &row, const QStringList &told)
{
    Item item = stored;
    forEachField<Item>([&](const auto &field) {
        if (told.contains(QLatin1String(field.key)))
            item.*field.member = row.*field.member;
    });
    item.deletedAt = {};
    item.codes = stored.codes;
    std::copy_if(row.codes.begin(), row.codes.end(), std::back_inserter(item.codes),
                 [&](const QString &code) { return !stored.codes.contains(code); });
    item.salePriceList = stored.salePriceList;
    if (!told.contains(QStringLiteral("salePriceList")))
        return item;
    const ItemPrice &price = row.defaultSalePrice;
    const auto same = std::find_if(item.salePriceList.begin(), item.salePriceList.end(),
                                   [&](const ItemPrice &other) { return !other.deletedAt.isValid() && other.price.id == price.price.id; });
    if (same != item.salePriceList.end())
        same->value = price.value;
    else
        item.salePriceList.append(price);
    return item;
}

QString newPicture(const QString &folder, const QString &extension, QStringList &written)
{
    makeFolder(folder); // a shop of an older version may lack it
    written.append(QStringLiteral("%1/%2.%3").arg(folder, generateObjectId(), extension));
    return written.last();
}

void unpackPictures(FileItem &read, const QString &folder, QStringList &written)
{
    const Json pictures = std::exchange(read.media, {});
    const auto *media = pictures.as<Json::Array>();
    if (!media)
        return;
    for (const Json &picture : *media) {
        if (const auto *address = picture.as<QString>()) { // a path may lead to anybody's files
            if (address->startsWith(QLatin1String("http")))
                read.item.media.append(*address);
            continue;
        }
        const auto *data = picture[QStringLiteral("data")].as<QString>();
        if (!data)
            continue;
        const auto *name = picture[QStringLiteral("name")].as<QString>();
        const QString extension = name && isPictureName(*name) ? QFileInfo(*name).suffix() : QStringLiteral("jpg");
        const QString path = newPicture(folder, extension, written);
        replaceFile(path, QByteArray::fromBase64(data->toLatin1()));
        read.item.media.append(path);
    }
}
