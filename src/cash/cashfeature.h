/*
 * Declares the one call that adds the cash lists.
 */
#pragma once

class RecordLists;

void addCashFeature(RecordLists &lists);
