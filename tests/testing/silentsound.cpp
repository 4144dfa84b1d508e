#include "platform/soundplugin.h"

/// Takes the place of the program's sound plug-in in the tests of pages: what a machine says about its loudspeakers is no
/// matter of theirs.
class SilentSoundPlugin : public QObject, public SoundPlugin
{
    Q_OBJECT
    Q_PLUGIN_METADATA(IID "talvoro.SoundPlugin")
    Q_INTERFACES(SoundPlugin)
public:
    void play(const QByteArray &, double) override {}
};

#include "silentsound.moc"
