#pragma once

class RecordLists;

void addPrintingLists(RecordLists &lists);
