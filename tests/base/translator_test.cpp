/*
 * Checks that one translator supplies the texts for qtTrId, for Qt's own dialogs and for QML, and
 * that switching its locale also moves the layout direction and the default QLocale. The fixture
 * works on small test translations, while two tests load those of the program. Where a locale has
 * no text for a key, another one steps in, and at the end the key itself is shown.
 */
#include "base/assetbundle.h"
#include "base/localetext.h"
#include "base/translator.h"
#include "testing/printing.h"
#include <QGuiApplication>
#include <QQmlComponent>
#include <QQmlEngine>
#include <gtest/gtest.h>

class Translations : public testing::Test
{
protected:
    // Runs before the first fixture object is made, so the resource is registered by the time the
    // member below is constructed.
    static void SetUpTestSuite() { Q_INIT_RESOURCE(base_test_assets); }

    Translator translator{QStringLiteral("assets/testing/translations")};
};

TEST_F(Translations, FindTheTextOfEveryLocale)
{
    struct Case
    {
        const char *locale, *key, *text;
    };
    // ar_LY has its own word for bread, while ar_EG gets that of ar. fr_CA and zu get the English
    // one, and setLocale still reports success for them.
    for (const auto &[locale, key, text] : {Case{"ar", "bread", "خبز"},
                                            {"ar_LY", "bread", "خبزة"},
                                            {"ar_LY", "sale", "بيع"},
                                            {"ar_EG", "bread", "خبز"},
                                            {"en_UK", "bread", "Bread"},
                                            {"fr_CA", "bread", "Bread"},
                                            {"zu", "bread", "Bread"},
                                            {"ar", "languages.arabic", "العربية"},
                                            {"ar", "no such key", "no such key"},
                                            {"ar", "not translated", "not translated"}}) {
        ASSERT_TRUE(translator.setLocale(locale));
        EXPECT_EQ(qtTrId(key), QString::fromUtf8(text)) << locale;
    }
    for (const QString &locale : supportedLocales())
        EXPECT_TRUE(translator.setLocale(locale)) << locale.toStdString();
}

TEST(Translator, SpeaksForQtsFileWindow)
{
    Translator translator(QStringLiteral("assets/translations"));
    ASSERT_TRUE(translator.setLocale(QStringLiteral("ar")));
    // Qt asks with a context and an English text, not with a key, yet must get the same word as
    // the program's own key.
    EXPECT_EQ(QCoreApplication::translate("QPlatformTheme", "Cancel"), qtTrId("cancel"));
    EXPECT_EQ(QCoreApplication::translate("FileDialog", "File name"), QStringLiteral("اسم الملف"));
    EXPECT_EQ(QCoreApplication::translate("FileDialog", "no such text"), QStringLiteral("no such text"));
}

TEST_F(Translations, FollowOneSwitchEverywhere)
{
    QQmlEngine engine;
    // The engine evaluates qsTrId bindings again only when told to; without this the page would
    // keep its first text.
    QObject::connect(&translator, &Translator::localeChanged, &engine, &QQmlEngine::retranslate);
    QQmlComponent component(&engine);
    component.setData(
        "import QtQuick\nItem { property string text: qsTrId('sale'); property bool mirrored: Qt.application.layoutDirection === Qt.RightToLeft }",
        {});
    // Declared after the engine and the component, so it is destroyed before them.
    const std::unique_ptr<QObject> page(component.create());
    ASSERT_TRUE(page) << component.errorString().toStdString();

    struct Case
    {
        const char *locale;
        bool works;
        const char *text;
        bool mirrored;
        const char *rules;
    };
    // The rows build on each other: de is refused and must leave everything as en_UK set it.
    // `rules` is the default QLocale, which is en_GB for en_UK and ar_LY for plain ar.
    for (const auto &[locale, works, text, mirrored, rules] : {Case{"ar_LY", true, "بيع", true, "ar_LY"},
                                                               {"en_UK", true, "Sale", false, "en_GB"},
                                                               {"de", false, "Sale", false, "en_GB"},
                                                               {"ar", true, "بيع", true, "ar_LY"}}) {
        SCOPED_TRACE(locale);
        EXPECT_EQ(translator.setLocale(locale), works);
        EXPECT_EQ(page->property("text").toString(), QString::fromUtf8(text));
        EXPECT_EQ(page->property("mirrored").toBool(), mirrored);
        EXPECT_EQ(QLocale().name(), rules);
    }
    QGuiApplication::setLayoutDirection(Qt::LeftToRight); // a user who wants the other direction keeps it
    translator.setLocale(QStringLiteral("ar_LY"));
    EXPECT_EQ(page->property("mirrored").toBool(), false);
    // With the automatic direction Qt asks the installed translators again, so the page turns
    // without another setLocale.
    QGuiApplication::setLayoutDirection(Qt::LayoutDirectionAuto);
    EXPECT_EQ(page->property("mirrored").toBool(), true);
}

TEST_F(Translations, StartInTheSavedLocaleOrInArabic)
{
    struct Case
    {
        const char *saved, *started;
    };
    // Nothing saved starts in ar, but a saved locale that isn't supported starts in ar_LY and must
    // not keep en_US from the row before.
    for (const auto &[saved, started] : {Case{"", "ar"}, {"en_US", "en_US"}, {"de", "ar_LY"}}) {
        translator.start(saved);
        EXPECT_EQ(translator.locale(), started);
    }
}

TEST(InsertedTexts, KeepTheirDirection)
{
    // U+2068 and U+2069 isolate the text, so that its direction and that of the sentence around it
    // don't disturb each other. Empty text gets no marks.
    EXPECT_EQ(Translator::isolated("12-AB/7"), QString::fromUtf8("\u206812-AB/7\u2069"));
    EXPECT_EQ(Translator::isolated(""), "");
    // Inserted text isn't searched again: the name "{code}" stays as it is although `code` has a
    // value. A place without a value, {other}, stays too.
    EXPECT_EQ(Translator::filled("{code} of {name}, {name}{other}", {{"name", "{code}"}, {"code", 7}}),
              QString::fromUtf8("\u20687\u2069 of \u2068{code}\u2069, \u2068{code}\u2069{other}"));
    Translator translator(QStringLiteral("assets/translations"));
    // The separator of a list follows the language, here the Arabic comma, so the locale has to be
    // set first.
    translator.setLocale(QStringLiteral("ar"));
    EXPECT_EQ(Translator::filled("{names}.", {{"names", QStringList{"A", "B"}}}), QString::fromUtf8("\u2068A\u2069، \u2068B\u2069."));
}
