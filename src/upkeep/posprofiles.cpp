/*
 * Keeps the list of shops and the current one in "settings.json", and compares it with the folders
 * that are really there. Nothing is cached: each call reads the file again, and a change sets its
 * keys in the object that was read and writes the whole back. `repairSettings` should run first,
 * because the other readers throw on a damaged file. A new shop goes through `createPosProfile`,
 * then gets its database, and is named by `setCurrentPos` last.
 */
#include "upkeep/posprofiles.h"
#include "base/files.h"
#include "data/databaseworker.h"
#include "upkeep/datafolder.h"
#include <QDir>

// Keeps the order and drops whatever is no usable id: ["POS-1", 5, "a/b", "POS-1"] gives only
// "POS-1". A value that is no list gives an empty one.
static QStringList posIds(const Json &list)
{
    QStringList ids;
    if (const auto array = list.as<Json::Array>())
        for (const Json &entry : *array)
            if (const auto id = entry.as<QString>(); id && isPosId(*id) && !ids.contains(*id))
                ids.append(*id);
    return ids;
}

// An unusable id counts as none, so callers only have to test for empty.
static QString posId(const Json &value)
{
    const auto id = value.as<QString>();
    return id && isPosId(*id) ? *id : QString();
}

Json PosProfiles::readLocalSettings() const
{
    const QString path = localSettingsJsonPath(m_dataFolder);
    // A missing or blank file counts as empty settings and not as damage. Valid JSON that isn't an
    // object is refused below.
    const QByteArray text = QFile::exists(path) ? readFile(path).trimmed() : QByteArray();
    const Json settings = text.isEmpty() ? Json(Json::Object{}) : Json::parse(text);
    if (!settings.as<Json::Object>())
        throw Failure(QStringLiteral("Invalid JSON"));
    return settings;
}

void PosProfiles::writeLocalSettings(const Json &settings) const { replaceFile(localSettingsJsonPath(m_dataFolder), settings.toText(2)); }

QStringList PosProfiles::posList() const { return posIds(readLocalSettings()[QStringLiteral("posList")]); }
QString PosProfiles::currentPos() const { return posId(readLocalSettings()[QStringLiteral("currentPOS")]); }

QString PosProfiles::createPosProfile() const
{
    const auto idOf = [](qint64 number) { return QStringLiteral("POS-%1").arg(number); };
    // A number is taken when its folder exists, even if that shop was never finished. Making the
    // pictures folder also makes the shop's folder above it, which reserves the id;
    // "settings.json" isn't touched yet.
    const QString id = idOf(freeTimeNumber([&](qint64 number) { return QFile::exists(posFolder(m_dataFolder, idOf(number))); }));
    makeFolder(posPicturesFolder(m_dataFolder, id));
    return id;
}

void PosProfiles::setCurrentPos(const QString &posId) const
{
    posFolder(m_dataFolder, posId); // refuses an id that is no folder's name
    Json settings = readLocalSettings();
    QStringList ids = posIds(settings[QStringLiteral("posList")]);
    if (!ids.contains(posId))
        ids.append(posId);
    settings.set(QStringLiteral("posList"), Json::Array(ids.begin(), ids.end()));
    settings.set(QStringLiteral("currentPOS"), posId);
    writeLocalSettings(settings);
}

QStringList PosProfiles::foldersWithDatabase() const
{
    QStringList ids = QDir(m_dataFolder).entryList({QStringLiteral("POS-*")}, QDir::Dirs, QDir::Name);
    // The size is 0 for a missing file as well as for an empty one, so folders whose setting up
    // never got as far as a database are left out.
    ids.removeIf([&](const QString &id) { return QFileInfo(posDatabasePath(m_dataFolder, id)).size() == 0; });
    return ids;
}

std::optional<Failure> PosProfiles::repairSettings() const
{
    const QString path = localSettingsJsonPath(m_dataFolder);
    Json settings{Json::Object{}};
    QString keptAs;
    if (QFile::exists(path)) {
        const QByteArray text = readFile(path); // a file that cannot be read at all is not damaged: this throws
        try {
            // If this throws, `settings` remains the empty object from above, and everything below
            // rebuilds it from the folders.
            settings = readLocalSettings();
        } catch (const Failure &failure) {
            qWarning("settings.json is damaged: %s", failure.what());
            keptAs = QStringLiteral("%1.damaged-%2").arg(path).arg(QDateTime::currentMSecsSinceEpoch());
            // The damaged text is put aside before the file itself is overwritten further down.
            replaceFile(keptAs, text);
        }
    }
    // Listed shops keep their places and found ones follow: with "POS-2" listed and folders for
    // both, the result is "POS-2", "POS-1". A listed shop stays even when its database isn't
    // found.
    const QStringList found = foldersWithDatabase(), listed = posIds(settings[QStringLiteral("posList")]);
    QStringList ids = listed;
    for (const QString &id : found)
        if (!ids.contains(id))
            ids.append(id);
    settings.set(QStringLiteral("posList"), Json::Array(ids.begin(), ids.end()));

    // After damage the settings are empty, so this branch is only taken with a file that could be
    // read. Shops that were merely added are no reason for a message.
    if (!posId(settings[QStringLiteral("currentPOS")]).isEmpty()) {
        if (ids != listed) // a shop that was put there, or whose setting up was cut short at its end
            writeLocalSettings(settings);
        return {};
    }
    if (found.isEmpty() && keptAs.isEmpty())
        return {}; // nothing is set up yet

    // The shop that was open last is the one whose database changed last.
    const auto lastChange = [&](const QString &id) {
        const QString path = posDatabasePath(m_dataFolder, id);
        return std::max(QFileInfo(path).lastModified(),
                        QFileInfo(path + QStringLiteral("-wal")).lastModified()); // a crash leaves the last changes there
    };
    // Without any shop this is `end()`, and no current one is set. That happens when the file was
    // damaged before a shop existed; it is still written anew and reported.
    const auto current =
        std::max_element(found.begin(), found.end(), [&](const QString &a, const QString &b) { return lastChange(a) < lastChange(b); });
    if (current != found.end())
        settings.set(QStringLiteral("currentPOS"), *current);
    writeLocalSettings(settings);

    // Names the copy of the damaged file, or "settings.json" itself when only the current shop was
    // missing from it.
    return pathFailure("The list of points of sale was damaged and has been rebuilt", keptAs.isEmpty() ? path : keptAs);
}

static QString readPosNameOfDatabase(const QString &path)
{
    QString name;
    try {
        // Opened for reading only, so that listing the names changes no shop's database.
        const auto db = DatabaseService::openReadOnly(path);
        Statement row = db->selectWithArguments("SELECT posName FROM Settings");
        if (row.next())
            name = row.text(0);
        if (row.next())
            name.clear(); // more than one row: none of them is the shop's
    } catch (const DatabaseError &error) {
        qWarning("%s has no readable name: %s", qUtf8Printable(path), error.what());
    }
    return name.isEmpty() ? QStringLiteral("---") : name;
}

QFuture<QStringList> PosProfiles::loadPosNames(const QStringList &posIds, DatabaseWorker &worker) const
{
    // The paths are built before the task starts, so an invalid id throws here and not through the
    // future. The task holds only these paths and doesn't need this object to live on.
    QStringList paths;
    for (const QString &id : posIds)
        paths.append(posDatabasePath(m_dataFolder, id));
    return worker.sendWorkerTask([paths](DatabaseService *) {
        QStringList names;
        for (const QString &path : paths)
            names.append(readPosNameOfDatabase(path));
        return names;
    });
}
