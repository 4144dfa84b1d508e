#pragma once
#include "base/soundcues.h"
#include "base/translator.h"
#include <QQmlEngine>

// What QML knows of src/base, under the same names.

struct TranslatorForQml
{
    Q_GADGET
    QML_FOREIGN(Translator)
    QML_NAMED_ELEMENT(Translator)
    QML_SINGLETON
public:
    static Translator *create(QQmlEngine *, QJSEngine *)
    {
        QJSEngine::setObjectOwnership(&Translator::instance(), QJSEngine::CppOwnership);
        return &Translator::instance();
    }
};

struct SoundCuesForQml
{
    Q_GADGET
    QML_FOREIGN(SoundCues)
    QML_NAMED_ELEMENT(SoundCues)
    QML_SINGLETON
public:
    static SoundCues *create(QQmlEngine *, QJSEngine *)
    {
        QJSEngine::setObjectOwnership(&SoundCues::instance(), QJSEngine::CppOwnership);
        return &SoundCues::instance();
    }
};
