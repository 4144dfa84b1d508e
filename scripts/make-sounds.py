#!/usr/bin/env python3
"""Makes the sound cues in assets/sounds.

They are struck notes, like those of a marimba: soft enough to be heard a hundred times a day, and kept between 200 and
1000 Hz, where a till's small loudspeaker carries without being shrill. What differs is the melody: good news rises, bad
news falls, a warning knocks, danger keeps on swinging.
"""
import array
import math
import pathlib
import wave

RATE = 22050  # Hz

WOOD = ((1, 1.0, 1.0), (4, 0.18, 0.25), (10, 0.03, 0.1))  # partials: frequency, loudness, length, each as a factor
BELL = ((1, 1.0, 1.0), (2, 0.35, 0.6), (3, 0.1, 0.3))
REED = ((1, 1.0, 1.0), (2, 0.5, 0.9), (3, 0.35, 0.8), (5, 0.1, 0.5))

C4, E4, F4, GIS4, C5, D5, E5, G5, A5 = 261.6, 329.6, 349.2, 415.3, 523.3, 587.3, 659.3, 784.0, 880.0

# each note: its start in s, its frequency in Hz, the time in s in which it fades to a third, the instrument
CUES = {
    "notify": ((0.00, A5, 0.12, BELL), (0.16, D5, 0.20, BELL)),
    "info": ((0.00, D5, 0.10, WOOD),),
    "success": ((0.00, C5, 0.09, WOOD), (0.08, E5, 0.09, WOOD), (0.16, G5, 0.16, WOOD)),
    "warning": ((0.00, F4, 0.07, WOOD), (0.17, F4, 0.10, WOOD)),
    "error": ((0.00, E4, 0.10, REED), (0.14, C4, 0.14, REED)),
    "danger": ((0.00, GIS4, 0.10, REED), (0.15, D5, 0.10, REED), (0.30, GIS4, 0.10, REED), (0.45, D5, 0.14, REED)),
}


def played(notes):
    """The notes as samples; the sound is over when the last has faded to a hundredth."""
    end = max(start + 4.6 * fade for start, _, fade, _ in notes)
    samples = [0.0] * int(end * RATE)
    for start, frequency, fade, partials in notes:
        first = int(start * RATE)
        for i in range(first, len(samples)):
            t = (i - first) / RATE
            samples[i] += min(1, t / 0.004) * sum(
                loudness * math.exp(-t / (fade * length)) * math.sin(2 * math.pi * frequency * factor * t)
                for factor, loudness, length in partials)
    rest = int(0.02 * RATE)  # the last 20 ms fade to silence, so that nothing clicks
    for i in range(rest):
        samples[-1 - i] *= i / rest
    return samples


def equally_loud(samples):
    """All cues at one loudness: that of their loudest 100 ms."""
    window = RATE // 10
    loudest = max(sum(s * s for s in samples[i:i + window]) / window for i in range(0, len(samples) - window, window // 2))
    return [s * 0.17 / math.sqrt(loudest) for s in samples]


folder = pathlib.Path(__file__).parent.parent / "assets/sounds"
folder.mkdir(exist_ok=True)
for name, notes in CUES.items():
    samples = equally_loud(played(notes))
    assert max(map(abs, samples)) < 0.5, f"{name} would be distorted when it is played twice at once"
    with wave.open(str(folder / f"{name}.wav"), "wb") as file:
        file.setparams((1, 2, RATE, 0, "NONE", None))
        file.writeframes(array.array("h", (round(s * 32767) for s in samples)).tobytes())
