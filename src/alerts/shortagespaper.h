#pragma once
#include "printing/paperframe.h"
#include "records/reminders.h"

/// What to buy, to take along: a table on a sheet, entries below each other on a roll.
paper::Printout shortagesPrintout(const QList<Shortage> &shortages, const PaperFrame &frame);
