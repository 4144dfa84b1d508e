#pragma once
#include <QObject>
#include <functional>

/// The short sounds that tell how something went, without a look at the screen.
class SoundCues : public QObject
{
    Q_OBJECT
public:
    enum SoundCue { Notify, Info, Success, Warning, Error, Danger };
    Q_ENUM(SoundCue)

    static SoundCues &instance();
    /// `volume` gives the shop's choice for a cue, from 0 to 1, whenever one is played. Until it is set all are silent.
    void setVolumeSource(std::function<double(SoundCue)> volume) { m_volume = std::move(volume); }

    Q_INVOKABLE void play(SoundCue cue) const;
    Q_INVOKABLE void play(SoundCue cue, double volume) const; ///< to try a volume out

private:
    std::function<double(SoundCue)> m_volume;
};

/// Plays "assets/" + path. Nobody is told of a failure but the log: a missed sound must not stop a sale.
void playAssetSound(const QString &path, double volume);
