#pragma once
#include <QKeyEvent>

/// When a key was pressed or let go, in ms from any moment, however long the program was busy before it got to it. To be asked once
/// for each press and release that is no repetition, in their order, but not for the press of Shift.
qint64 timeOf(const QKeyEvent &key);

/// Whether the press only says that a key is still held down.
bool isRepetition(const QKeyEvent &press);

/// The place of a key on the keyboard, as PCs have always numbered them: 2 for "1", 16 for "Q".
int placeOf(const QKeyEvent &key);

/// Whether the active layout has Latin letters.
bool writesLatin(const QKeyEvent &press);

/// Whether it only brings the next letter of the key before: Windows tells the letters of one key one by one.
bool isNextLetter(const QKeyEvent &key);

/// To be called before the first of them.
void watchKeyTimes();
