/*
 * Checks that picture requests come back as small images, whatever the format or size of the
 * source. The tests write their own files into a temporary folder and ask PictureProvider for them
 * by an id made from the path, first without copies on disk and then with them. A damaged or
 * absent file must still give an image, and the program's own drawings follow the scale in their
 * id.
 */
#include "ui/assetimageprovider.h"
#include "ui/pictureprovider.h"
#include <QDir>
#include <QTemporaryDir>
#include <QUrl>
#include <gtest/gtest.h>

// Percent-encoding turns a # or an Arabic letter in the path into plain ASCII, so the only raw #
// in the id is the one appended here.
static QString idOf(const QString &path) { return QString::fromLatin1(QUrl::toPercentEncoding(path)) + "#c00000"; }

TEST(Pictures, OfAllKindsAndSizesBecomeSmallOnes)
{
    QTemporaryDir folder;
    QImage large(6000, 3000, QImage::Format_RGB32);
    large.fill(Qt::green);
    const auto write = [&](const char *name, const QImage &image) { EXPECT_TRUE(image.save(folder.filePath(name))) << name; };
    write("صورة 100%.png", large);
    write("b.jpg", large);
    write("c.webp", large.scaled(1200, 600));
    write("tiny.png", large.scaled(8, 4));
    write("thread.png", large.scaled(3000, 1));
    write("really a png.jpg", large.scaled(600, 300));
    QFile svg(folder.filePath("d.svg"));
    ASSERT_TRUE(svg.open(QIODevice::WriteOnly));
    svg.write("<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 20 10'><rect width='20' height='10' fill='#00ff00'/></svg>");
    svg.close();

    PictureProvider::setCopiesFolder(folder.filePath("copies"));
    for (int time = 0; time < 2; ++time) // the second time from the copies
        for (const char *name : {"صورة 100%.png", "b.jpg", "c.webp", "d.svg", "really a png.jpg"}) {
            QSize size;
            const QImage image = PictureProvider().requestImage(idOf(folder.filePath(name)), &size, {200, 100});
            EXPECT_EQ(size, QSize(256, 128)) << name;
            EXPECT_GT(image.pixelColor(100, 50).green(), 240) << name;
            EXPECT_LT(image.pixelColor(100, 50).red(), 20) << name;
        }
    EXPECT_FALSE(QDir(folder.filePath("copies")).isEmpty());
    EXPECT_EQ(readSmallPicture(folder.filePath("tiny.png"), 256).size(), QSize(8, 4));
    // 3000 by 1 shrunk to a width of 256 would be 0.085 high; the height must stop at 1.
    EXPECT_EQ(readSmallPicture(folder.filePath("thread.png"), 256).size(), QSize(256, 1));
    // The copies folder is a static setting that would outlast this test, while the temporary
    // folder is deleted with it.
    PictureProvider::setCopiesFolder({});
}

TEST(Pictures, ThatAreDamagedShowASign)
{
    QTemporaryDir folder;
    QFile file(folder.filePath("damaged.png"));
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    file.write("\x89PNG\r\n\x1a\n and then nothing");
    file.close();
    for (const char *name : {"damaged.png", "missing.png", "."})
        EXPECT_FALSE(PictureProvider().requestImage(idOf(folder.filePath(name)), nullptr, {64, 64}).isNull()) << name;
}

TEST(Pictures, OfTheProgramAreDrawnAtTheScaleThatTheyName)
{
    QSize size;
    AssetImageProvider().requestImage("vectors/shadow.svg@1.25", &size, {});
    EXPECT_EQ(size, QSize(160, 160));
}
