#pragma once
#include "base/assetbundle.h"
#include "paper/pages.h"
#include <QFile>
#include <QFontDatabase>
#include <QProcess>
#include <QStandardPaths>
#include <QTemporaryDir>
#include <gtest/gtest.h>

/// Derive from this to print: papers need the program's own fonts.
class PaperTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        static const bool areThere = [] {
            for (const char *weight : {"Regular", "Bold"})
                QFontDatabase::addApplicationFontFromData(
                    AssetBundle::load(QStringLiteral("assets/fonts/Almarai-%1.ttf").arg(QLatin1String(weight))));
            return true;
        }();
        (void)areThere;
    }
    void SetUp() override
    {
#ifdef Q_OS_WIN
        if (QStandardPaths::findExecutable(QStringLiteral("pdftotext")).isEmpty())
            GTEST_SKIP() << "no pdftotext, which reads papers for tests";
#endif
    }
};

/// What a reader finds in a PDF file, page by page, with each line as it stands. Arabic letters come back in the forms that
/// they have side by side, and between marks of direction.
inline QStringList textsOfPdf(const QString &file, const QStringList &options = {QStringLiteral("-layout")})
{
    QProcess reader;
    reader.start(QStringLiteral("pdftotext"), options + QStringList{file, QStringLiteral("-")});
    EXPECT_TRUE(reader.waitForFinished(-1));
    QString text = QString::fromUtf8(reader.readAllStandardOutput()).normalized(QString::NormalizationForm_KC);
    for (const char16_t mark : {u'\u202A', u'\u202B', u'\u202C', u'\u200E', u'\u200F'})
        text.remove(QChar(mark));
    QStringList pages = text.split(u'\f');
    if (pages.size() > 1)
        pages.removeLast();
    return pages;
}

inline QStringList textsOf(const paper::Printout &printout, const QStringList &options = {QStringLiteral("-layout")})
{
    const QTemporaryDir folder;
    QFile file(folder.filePath(QStringLiteral("printout.pdf")));
    EXPECT_TRUE(file.open(QIODevice::WriteOnly));
    paper::writePdf(printout, file);
    file.close();
    return textsOfPdf(file.fileName(), options);
}
