#pragma once
#include <QByteArray>
#include <QtPlugin>

/// What the sound plug-in offers. It is loaded at the first sound, because linking Qt Multimedia would make every start
/// of the program some milliseconds longer.
class SoundPlugin
{
public:
    virtual ~SoundPlugin() = default;
    virtual void play(const QByteArray &wav, double volume) = 0;
};
Q_DECLARE_INTERFACE(SoundPlugin, "talvoro.SoundPlugin")
