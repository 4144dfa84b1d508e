#include "platform/sound.h"
#include "platform/plugin.h"
#include "platform/soundplugin.h"

void playSound(const QByteArray &wav, double volume) { loadPlugin<SoundPlugin>("talvoro-sound").play(wav, volume); }
