/*
 * Writes the items of a shop as one JSON array, in portions of 200 so that they needn't all be in
 * memory at once. Each item loses its ids, and its stored pictures are packed into it. QSaveFile
 * writes to a temporary file that takes the place of the target only at the commit, so a failure
 * on the way leaves an older file as it was.
 */
#include "items/itemsexport.h"
#include "base/files.h"
#include "data/readrecords.h"
#include "records/catalogue.h"
#include <QFileInfo>
#include <QSaveFile>

// Works at every depth: {"id": "a", "unit": {"id": "b", "name": "KG"}} becomes {"unit": {"name":
// "KG"}}.
static Json withoutIds(const Json &value)
{
    if (const auto *array = value.as<Json::Array>()) {
        Json::Array clean;
        for (const Json &element : *array)
            clean.push_back(withoutIds(element));
        return clean;
    }
    if (const auto *object = value.as<Json::Object>()) {
        Json::Object clean;
        for (const auto &[key, member] : *object)
            if (key != QLatin1String("id"))
                clean.emplace_back(key, withoutIds(member));
        return clean;
    }
    return value;
}

/// A picture with its content. Nothing when it is gone, or is no picture of the program: a stored path may lead anywhere.
static Json packed(const QString &picture, const QString &dataFolder)
{
    if (picture.startsWith(QLatin1String("http")))
        return picture;
    const QFileInfo file(picture);
    // The slash at the end keeps "/data/shop2" from passing as a part of "/data/shop". If the
    // folder doesn't exist, its canonical path is empty and only "/" is left, with which any
    // absolute path would begin; hence the test for a size below 2.
    const QString folder = QFileInfo(dataFolder).canonicalFilePath() + u'/';
    if (!isPictureName(picture) || !file.isFile() || folder.size() < 2 || !file.canonicalFilePath().startsWith(folder))
        return {};
    return Json::Object{{QStringLiteral("name"), file.fileName()},
                        {QStringLiteral("data"), QString::fromLatin1(readFile(picture).toBase64())}};
}

static QByteArray exportedText(const Item &item, const QString &dataFolder, bool hasCosts)
{
    Json map = withoutIds(toJson(item));
    Json::Array media;
    for (const QString &picture : item.media)
        if (Json content = packed(picture, dataFolder); !content.isNull())
            media.push_back(std::move(content));
    map.set(QStringLiteral("media"), media);
    if (!hasCosts)
        map.set(QStringLiteral("costPrice"), Json());
    const QByteArray array = Json(Json::Array{map}).toText(2); // "[\n  {…}\n]"
    // Cuts off the brackets of the array, which `exportItems` writes itself. As the slice starts
    // at 1, the index of the last brace is also its length: in "[\n  {}\n]" that is 5, which
    // leaves "\n  {}".
    return array.sliced(1, array.lastIndexOf('}'));
}

void exportItems(DatabaseService &db, const QString &path, Progress &progress, bool hasCosts)
{
    Statement count = db.selectWithArguments("SELECT count(*) FROM Items");
    count.next();
    progress.total = int(count.integer(0));
    if (progress.total == 0)
        throw Failure(QStringLiteral("No items found to export"));

    QSaveFile file(path);
    const auto check = [&](bool succeeded) {
        if (!succeeded)
            throw pathFailure("file cannot be written", path, file.errorString());
    };
    check(file.open(QIODevice::WriteOnly));
    qint64 last = 0;
    char before = '[';
    for (;;) {
        QStringList ids;
        // The step of the loop runs after the body and before the next row is fetched, so `last`
        // ends up as the rowid of the last row, and the next portion starts behind it.
        for (Statement row = db.selectWithArguments("SELECT id, rowid FROM Items WHERE rowid > ? ORDER BY rowid LIMIT 200", last);
             row.next(); last = row.integer(1))
            ids.append(row.text(0));
        if (ids.isEmpty())
            break;
        for (const Item &item : readRecords<Item>(db, "WHERE id IN (SELECT value FROM json_each(?)) ORDER BY rowid", ids)) {
            progress.step();
            const QByteArray text = before + exportedText(item, db.dataFolder(), hasCosts);
            check(file.write(text) == text.size());
            // The first item follows the opening bracket, each later one a comma.
            before = ',';
        }
    }
    check(file.write("\n]\n") == 3 && file.flush() && file.commit()); // see replaceFile()
}
