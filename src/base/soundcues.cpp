#include "base/soundcues.h"
#include "base/assetbundle.h"
#include "platform/sound.h"
#include <QMetaEnum>
#include <QtDebug>
#include <algorithm>

SoundCues &SoundCues::instance()
{
    static SoundCues cues;
    return cues;
}

void SoundCues::play(SoundCue cue) const { play(cue, m_volume ? m_volume(cue) : 0); }

void SoundCues::play(SoundCue cue, double volume) const
{
    const QString name = QString::fromLatin1(QMetaEnum::fromType<SoundCue>().valueToKey(cue)).toLower();
    playAssetSound(QStringLiteral("sounds/%1.wav").arg(name), volume);
}

void playAssetSound(const QString &path, double volume)
{
    if (!(volume > 0))
        return;
    try {
        playSound(AssetBundle::load(QStringLiteral("assets/") + path), std::min(volume, 1.0));
    } catch (const std::exception &error) {
        static QSet<QByteArray> logged; // once each: a till plays hundreds of sounds a day
        const QByteArray message = "Error playing sound (" + path.toUtf8() + "): " + error.what();
        if (!logged.contains(message))
            qCritical("%s", message.constData());
        logged.insert(message);
    }
}
