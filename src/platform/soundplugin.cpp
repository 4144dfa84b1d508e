#include "platform/soundplugin.h"
#include <QAudioDevice>
#include <QAudioSink>
#include <QBuffer>
#include <QMediaDevices>
#include <QTimer>
#include <QtEndian>
#include <stdexcept>

/// Plays each sound through a sink of its own, so that they overlap.
class MultimediaSoundPlugin : public QObject, public SoundPlugin
{
    Q_OBJECT
    Q_PLUGIN_METADATA(IID "talvoro.SoundPlugin")
    Q_INTERFACES(SoundPlugin)
public:
    void play(const QByteArray &wav, double volume) override
    {
        constexpr int headerSize = 44;
        if (wav.size() < headerSize || !wav.startsWith("RIFF") || wav.sliced(36, 4) != "data")
            throw std::runtime_error("not a plain WAV file");
        const QAudioDevice loudspeaker = QMediaDevices::defaultAudioOutput();
        if (loudspeaker.isNull())
            return;

        QAudioFormat format;
        format.setSampleFormat(QAudioFormat::Int16);
        format.setChannelCount(qFromLittleEndian<quint16>(wav.constData() + 22));
        format.setSampleRate(qFromLittleEndian<qint32>(wav.constData() + 24));
        auto *sink = new QAudioSink(loudspeaker, format, this);
        auto *samples = new QBuffer(sink);
        samples->setData(wav.sliced(headerSize));
        samples->open(QIODevice::ReadOnly);
        sink->setVolume(volume);
        connect(sink, &QAudioSink::stateChanged, sink, [sink](QAudio::State state) {
            if (state == QAudio::IdleState || state == QAudio::StoppedState)
                QTimer::singleShot(1000, sink, &QObject::deleteLater); // its buffer still holds the end of the sound
        });
        sink->start(samples);
        if (sink->state() == QAudio::StoppedState) // the loudspeaker can't be opened, which changes no state
            sink->deleteLater();
    }
};

#include "soundplugin.moc"
