/*
 * Declares `addCashLists`; a forward declaration of `RecordLists` suffices for a reference.
 */
#pragma once

class RecordLists;

void addCashLists(RecordLists &lists);
