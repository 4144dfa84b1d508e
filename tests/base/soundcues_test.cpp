/*
 * Checks that every cue can be played without a critical message, and that a missing sound is
 * reported once, however often it is asked for.
 */
#include "base/assetbundle.h"
#include "base/soundcues.h"
#include "testing/printing.h"
#include <QMetaEnum>
#include <gtest/gtest.h>

// Stands outside the test because a message handler is a plain function pointer, so the lambda
// can't capture anything.
static QStringList errors;

/// Also on a machine without a loudspeaker, as most that run this are.
TEST(SoundCues, AreHeardOrMissedInSilence)
{
    const auto previous = qInstallMessageHandler([](QtMsgType type, const QMessageLogContext &, const QString &text) {
        if (type == QtCriticalMsg)
            errors.append(text);
    });
    SoundCues cues;
    cues.setVolumeSource([](auto) { return 0.5; });
    const QMetaEnum all = QMetaEnum::fromType<SoundCues::SoundCue>();
    EXPECT_EQ(all.keyCount(), 6);
    for (int i = 0; i < all.keyCount(); ++i)
        cues.play(SoundCues::SoundCue(all.value(i)));
    EXPECT_EQ(errors, QStringList());

    playAssetSound("sounds/none.wav", 0); // silent: nothing is even looked for
    EXPECT_EQ(errors, QStringList());
    for (int i = 0; i < 3; ++i)
        playAssetSound("sounds/none.wav", 1.7);
    // Comes before the assertion, which would leave the test on failure with the handler still
    // installed.
    qInstallMessageHandler(previous);
    ASSERT_EQ(errors.size(), 1);
    EXPECT_TRUE(errors[0].startsWith("Error playing sound (sounds/none.wav): "));
}
