#pragma once
#include <QByteArray>

/// Starts a sound (a plain WAV file of 16 bits) and returns at once; sounds may overlap. Without a loudspeaker nothing
/// happens. Throws when the sound cannot be played for another reason.
void playSound(const QByteArray &wav, double volume);
