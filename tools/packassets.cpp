// packassets <assets folder> <list> <key in Base64>
// Enciphers every file below the assets folder, into a folder beside the list, a .qrc file.
// A country's translations hold only what differs from its language's; here they become whole.
#include "base/assetcipher.h"
#include <QDir>
#include <QDirIterator>
#include <QFile>
#include <QJsonDocument>
#include <QJsonObject>
#include <cstdio>
#include <stdexcept>

// Each path found below the source folder goes through translations() or read(), then
// encipherAsset() and write(), and its enciphered name is added to the list. The list is written
// last, so a failure on any asset leaves the previous list as it was. The helpers report failure
// by throwing, which main turns into a message and exit status 1; a wrong argument count gives 2.
static QByteArray read(const QString &path)
{
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly))
        throw std::runtime_error("cannot read " + path.toStdString());
    return file.readAll();
}

static void write(const QString &path, const QByteArray &data)
{
    // Opening a QFile for writing does not create missing folders, so assets in subfolders need
    // this first.
    QDir().mkpath(QFileInfo(path).path());
    QFile file(path);
    if (!file.open(QIODevice::WriteOnly) || file.write(data) != data.size())
        throw std::runtime_error("cannot write " + path.toStdString());
}

/// The texts of ar.json, or of ar-LY.json: those of ar.json and, in their place, what differs.
static QByteArray translations(const QString &path)
{
    const QFileInfo file(path);
    const QString locale = file.completeBaseName();
    // "ar-LY" gives "ar"; "ar" gives itself, and then only one file is read.
    const QString language = locale.section(u'-', 0, 0);
    QJsonObject texts;
    // The language must come first, because insert() replaces an existing key and the later file
    // wins.
    for (const QString &name : language == locale ? QStringList{locale} : QStringList{language, locale}) {
        const QString source = QStringLiteral("%1/%2.json").arg(file.path(), name);
        QJsonParseError error;
        const QJsonDocument document = QJsonDocument::fromJson(read(source), &error);
        // True for malformed JSON, and also for valid JSON whose top level is an array.
        if (!document.isObject())
            throw std::runtime_error(QStringLiteral("%1: %2 at byte %3").arg(source, error.errorString()).arg(error.offset).toStdString());
        const QJsonObject found = document.object();
        // Values that are not strings read as empty and are dropped too. An empty text in
        // ar-LY.json leaves the one from ar.json standing.
        for (auto text = found.begin(); text != found.end(); ++text)
            if (!text->toString().isEmpty()) // a key without text shows itself
                texts.insert(text.key(), *text);
    }
    return QJsonDocument(texts).toJson(QJsonDocument::Compact);
}

int main(int argc, char **argv)
{
    if (argc != 4) {
        std::fputs("packassets <assets folder> <list> <key in Base64>\n", stderr);
        return 2;
    }
    try {
        const QDir source(QString::fromLocal8Bit(argv[1]));
        const QString listPath = QString::fromLocal8Bit(argv[2]);
        // Paths in a .qrc file are resolved against its own folder, so the output goes there.
        const QDir target = QFileInfo(listPath).dir();
        const QByteArray key = QByteArray::fromBase64(argv[3]);
        QByteArray list = "<RCC><qresource prefix=\"/\">\n";
        QStringList paths;
        for (QDirIterator files(source.path(), QDir::Files, QDirIterator::Subdirectories); files.hasNext();)
            paths.append(source.relativeFilePath(files.next()));
        // Directory iteration has no guaranteed order; sorting keeps the list stable between runs.
        paths.sort();
        for (const QString &path : std::as_const(paths)) {
            const QString enciphered = QStringLiteral("assets_encrypted/%1.enc").arg(path);
            const bool isTranslation = path.endsWith(u".json") && path.contains(u"translations/");
            // ar-LY.json needs ar.json beside it, or read() throws and the run stops.
            const QByteArray plain = isTranslation ? translations(source.filePath(path)) : read(source.filePath(path));
            write(target.filePath(enciphered), encipherAsset(plain, key));
            list += "<file>" + enciphered.toUtf8() + "</file>\n";
        }
        write(listPath, list + "</qresource></RCC>\n");
    } catch (const std::exception &error) {
        std::fprintf(stderr, "packassets: %s\n", error.what());
        return 1;
    }
}
