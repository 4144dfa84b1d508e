#pragma once
#include "printing/paperframe.h"
#include "records/cash.h"
#include "records/documentfigures.h"

// What several reports say.

/// What kind of document it is, with the number that it has and the one that the customer waits for.
paper::Block documentTitleRow(const QString &title, std::optional<int> number, std::optional<int> order);
/// A bill among others: its title row and its client.
paper::Block billHead(const Document &bill, const Settings &settings);

/// What sales come to, less what was brought back.
Figures salesFigures(const QList<Document> &documents);
/// Their cost, total, profit and margin side by side.
paper::Block profitRow(const QList<Document> &documents);

/// What expenses have cost, as far as `documents` hold the vouchers that paid them.
double paidExpenses(const QList<Expense> &expenses, const QList<Document> &documents);
/// What sales leave after their goods and the expenses, as a sum that can be followed line by line.
paper::Block netProfits(const QList<Document> &documents, const QList<Expense> &expenses);
