// packassets <assets folder> <target folder> <key in Base64>
// Enciphers every file below the assets folder and lists them in <target folder>/assets.qrc.
#include "base/assetcipher.h"
#include <QDir>
#include <QDirIterator>
#include <QFile>
#include <cstdio>
#include <stdexcept>

static QByteArray read(const QString &path)
{
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly))
        throw std::runtime_error("cannot read " + path.toStdString());
    return file.readAll();
}

static void write(const QString &path, const QByteArray &data)
{
    QDir().mkpath(QFileInfo(path).path());
    QFile file(path);
    if (!file.open(QIODevice::WriteOnly) || file.write(data) != data.size())
        throw std::runtime_error("cannot write " + path.toStdString());
}

int main(int argc, char **argv)
{
    if (argc != 4) {
        std::fputs("packassets <assets folder> <target folder> <key in Base64>\n", stderr);
        return 2;
    }
    try {
        const QDir source(QString::fromLocal8Bit(argv[1])), target(QString::fromLocal8Bit(argv[2]));
        const QByteArray key = QByteArray::fromBase64(argv[3]);
        QByteArray list = "<RCC><qresource prefix=\"/\">\n";
        QStringList paths;
        for (QDirIterator files(source.path(), QDir::Files, QDirIterator::Subdirectories); files.hasNext();)
            paths.append(source.relativeFilePath(files.next()));
        paths.sort();
        for (const QString &path : std::as_const(paths)) {
            const QString enciphered = QStringLiteral("assets_encrypted/%1.enc").arg(path);
            write(target.filePath(enciphered), encipherAsset(read(source.filePath(path)), key));
            list += "<file>" + enciphered.toUtf8() + "</file>\n";
        }
        write(target.filePath(QStringLiteral("assets.qrc")), list + "</qresource></RCC>\n");
    } catch (const std::exception &error) {
        std::fprintf(stderr, "packassets: %s\n", error.what());
        return 1;
    }
}
