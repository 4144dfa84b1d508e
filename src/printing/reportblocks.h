#pragma once
#include "ledger/balances.h"
#include "printing/paperframe.h"
#include "records/documentfigures.h"

// What several reports say.

/// What kind of document it is, with the number that it has and the one that the customer waits for.
paper::Block documentTitleRow(const QString &title, std::optional<int> number, std::optional<int> order);

/// An amount below what it was before its discount, which is struck through. Alone where none was given.
paper::Block correctedAmount(double before, double after, const paper::TextStyle &style = {}, double struckSize = 8);
/// "25%", or "INF%" of something that has cost nothing.
QString percentText(double percent);

/// What a client owed or had before and after something.
paper::Block balanceRows(const BalanceChange &balance);

/// Cost, total, profit and margin of sales side by side. `before` is the total without the discounts that the rows above tell.
paper::Block profitRow(const Figures &sales, double before, const PaperFrame &frame, const paper::TextStyle &style = {});
/// What sales leave after their goods and the expenses, as a sum that can be followed line by line.
paper::Block netProfits(const Figures &sales, double expenses, const PaperFrame &frame);
